#pragma once

#include "menus/list_pages.h"
#include "menus/menu_screen.h"
#include "platform/tween.h"

#include <memory>
#include <vector>

class profile_critter;
class profile_story;

/// Everything about one owned critter, and what the player can change in it.
class screen_Critter_Select : public menu_screen {
public:
    screen_Critter_Select(_obj* parent, profile_critter& whichCritter, int page = 1);
    ~screen_Critter_Select() override;

    void init() override;

    /// Shows the critter and the strip of the others afresh.
    void show_Changes();

protected:
    void run_Screen() override;
    std::string get_BG_GFX() const override { return "gfx_screen_critter_check_popup"; }
    void mouse_Down_Screen(const mouse_event& event) override;

private:
    void set_Critter_Info();
    void set_Your_Critter();
    void show_Attacks();
    void show_Abilities();
    void choose_Attack(int slot);
    void choose_Ability(int slot);
    bool press_Strip(const mouse_event& event);
    void go_Back();
    void show_Items();
    void show_Relearn();
    void show_TM();
    void show_Release();

    profile_story& profile;
    profile_critter* critterShown;
    /// Those that were owned when the screen opened.
    std::vector<profile_critter*> stripList;
    list_pages pages{7, "btn_"};
    std::unique_ptr<clip> strip;
    /// The one shown could remember a stronger attack, and the button that does it hops.
    bool hasForgotten = false;
    hopping rememberHops;
};
