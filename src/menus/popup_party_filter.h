#pragma once

#include "menus/screen_party_select.h"

/// Asks in which order the critters are to stand. Any press closes it.
class popup_Party_Filter : public screen_Popup {
public:
    popup_Party_Filter(screen_Party_Select& owner, screen_Party_Select::setting which)
        : screen_Popup(owner), myScreen(owner), whichType(which) {}

    void init() override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "gfx_popup_party_select"; }
    void mouse_Down_Screen(const mouse_event& event) override;

private:
    void sort(const mouse_event& event);
    void sort_Directed(bool descending);
    /// The number in the name of the pressed button, such as 7 for "type_7_btn", or -1.
    int find_Type(const mouse_event& event) const;

    screen_Party_Select& myScreen;
    screen_Party_Select::setting whichType;
};

/// Shows a new player how the party is put together.
class popup_First_Time_Party_Select : public screen_Popup {
public:
    using screen_Popup::screen_Popup;

protected:
    std::string get_BG_GFX() const override { return "popup_How_To_Select_Party"; }
    void mouse_Up_Screen(const mouse_event& event) override;
};
