#pragma once

class critter;
class profile_critter;

/// Where critters learn attacks: the level, and the relearn dialog of the menus. The dialogs of learning talk to it.
class _critter_move_learn_parent {
public:
    virtual void hide_UI() = 0;
    virtual void show_UI() = 0;
    virtual void pause_Level_Music() = 0;
    virtual void resume_Level_Music() = 0;
    /// Opens the choice of the attack to give up. No critter outside a level.
    virtual void show_Replace_Move(critter* who, profile_critter& record, int attack) = 0;
    virtual void changed_Move_Update() = 0;

protected:
    ~_critter_move_learn_parent() = default;
};
