#pragma once

#include "level/critter_move_learn_parent.h"
#include "shell/screen.h"

#include <string>

/// What the three dialogs of learning have in common. They open on any screen where critters learn, and take presses
/// once their opening has run.
class popups_Learn_Move : public screen_Popup {
public:
    void init() override;
    void mouse_Down(const mouse_event& event) override;
    void key_Down(const key_event& event) override;

protected:
    template <class host>
    popups_Learn_Move(profile_critter& who, host& where)
        : screen_Popup(static_cast<gameObj_Screen&>(where)), currentCritterProfile(who), moveParent(where) {}

    /// The label from which on presses count.
    virtual const char* get_Ready_Label() const = 0;
    virtual void press(const mouse_event& event) = 0;
    /// Enter agrees and Escape declines, where there is a choice.
    virtual void answer(bool /*yes*/) { close(); }
    clip& get_Actual() const { return myBG->get_Clip("actual"); }
    void show_Critter_And_Text(const std::string& text);
    void close();

    profile_critter& currentCritterProfile;
    _critter_move_learn_parent& moveParent;
};

/// An attack has found a free slot.
class popups_Learned_New_Move : public popups_Learn_Move {
public:
    template <class host>
    popups_Learned_New_Move(std::string name, profile_critter& who, host& where)
        : popups_Learn_Move(who, where), moveName(std::move(name)) {}

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "focus_New_Move"; }
    const char* get_Ready_Label() const override { return "end_learn_move"; }
    void press(const mouse_event&) override { close(); }

private:
    std::string moveName;
};

/// All four slots are taken: is one of them to make room?
class popups_Trying_New_Move : public popups_Learn_Move {
public:
    /// `fighter` is the critter on the field, or none outside a level.
    template <class host>
    popups_Trying_New_Move(std::string name, int number, critter* fighter, profile_critter& who, host& where)
        : popups_Learn_Move(who, where), moveName(std::move(name)), moveNum(number), currentCritter(fighter) {}

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "focus_Trying_New_Move"; }
    const char* get_Ready_Label() const override { return "end_trying_learn_move"; }
    void press(const mouse_event& event) override;
    void answer(bool yes) override { yes ? learn() : close(); }

private:
    void learn();

    std::string moveName;
    int moveNum;
    critter* currentCritter;
};

/// Each press on a slot exchanges its attack with the one that is to be forgotten.
class popups_Replace_Move : public popups_Learn_Move {
public:
    template <class host>
    popups_Replace_Move(int number, critter* fighter, profile_critter& who, host& where)
        : popups_Learn_Move(who, where), offered(number), moveNum(number), currentCritter(fighter) {}

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "focus_Replace_Move"; }
    const char* get_Ready_Label() const override { return "end_replace_move"; }
    void press(const mouse_event& event) override;
    void run_Screen() override { ++sinceExchange; }

private:
    void Replace_Move(int slot);
    void show_Candidate();
    clip& get_Slot(int slot) const {
        return get_Actual().get_Clip("change_Move_screen/attack_" + std::to_string(slot));
    }

    /// The new attack, and the one that is to be forgotten as things stand.
    const int offered;
    int moveNum;
    critter* currentCritter;
    int lastSlot = 0;
    int sinceExchange = 0;
};
