/*
 * Declares the popup that trades items between the bag and one critter. It refers to that critter
 * and to the screen below without owning them, so both must outlive it.
 */
#pragma once

#include "menus/list_pages.h"
#include "shell/screen.h"

#include <vector>

class profile_critter;
class screen_Critter_Select;

/// Gives a critter something to hold, or takes it back into the bag.
class popup_Items : public screen_Popup {
public:
    popup_Items(profile_critter& whichCritter, screen_Critter_Select& owner);

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "popup_give_items"; }
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    // The art needs as many slots, "item_1" to "item_15".
    static constexpr int TOTAL_PER_PAGE = 15;
    struct usable_item {
        int num;
        int quantity;
    };

    clip& get_Actual() const { return myBG->get_Clip("actual"); }
    void refresh();
    void choose(int item);
    void show_Item(const std::string& panel, const char* button, int item);
    void take();
    void give();
    void close();

    profile_critter& who;
    screen_Critter_Select& checkScreen;
    // Runs over all pages, so a slot must add get_First() to find its entry.
    std::vector<usable_item> usable;
    list_pages pages{TOTAL_PER_PAGE, "butt_"};
    // An item number and not an index into usable; 0 while nothing is chosen.
    int currentItem = 0;
};
