#pragma once

#include "level/critter_move_learn_parent.h"
#include "menus/list_pages.h"
#include "platform/tween.h"
#include "shell/screen.h"

#include <array>
#include <string>
#include <vector>

class profile_critter;
class screen_Critter_Select;

/// What a critter could remember: an attack that the level before it asks for, or else the strongest one, if it knows
/// none that is as strong; else 0.
int find_Forgotten_Attack(const profile_critter& who);

/// Lets a critter learn again what its species knows at its level.
class popup_Relearn : public screen_Popup, public _critter_move_learn_parent {
public:
    popup_Relearn(profile_critter& whichCritter, screen_Critter_Select& owner);

    void init() override;

    void hide_UI() override {}
    void show_UI() override {}
    void pause_Level_Music() override {}
    void resume_Level_Music() override {}
    void show_Replace_Move(critter* whoFights, profile_critter& record, int attack) override;
    void changed_Move_Update() override { refresh(); }

protected:
    std::string get_BG_GFX() const override { return "popup_tm"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

    virtual const char* get_Heading() const { return "Remember"; }
    /// All that is on offer, known attacks included.
    virtual std::vector<int> get_Moves() const;

    profile_critter& who;

private:
    static constexpr int TOTAL_PER_PAGE = 20;

    clip& get_Actual() const { return myBG->get_Clip("actual"); }
    void refresh();
    /// Its place in the list, -1 for none.
    void choose(int entry);
    std::string get_Advice() const;
    void learn();
    void close();

    screen_Critter_Select& checkScreen;
    std::vector<int> moves;
    list_pages pages{TOTAL_PER_PAGE, "butt_"};
    /// 0 while there is nothing to learn.
    int currentMove = 0;
    /// What the party screen has named; it hops in the list.
    int advised = 0;
    std::array<hopping, TOTAL_PER_PAGE> hops;
};

/// The same for attacks that the player can teach.
class popup_TM : public popup_Relearn {
public:
    popup_TM(std::vector<int> list, profile_critter& whichCritter, screen_Critter_Select& owner)
        : popup_Relearn(whichCritter, owner), TMList(std::move(list)) {}

protected:
    const char* get_Heading() const override { return "Teach"; }
    std::vector<int> get_Moves() const override;

private:
    std::vector<int> TMList;
};
