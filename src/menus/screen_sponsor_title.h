#pragma once

#include "menus/menu_screen.h"

/// The splash of a special edition, shown for five seconds before the title screen.
class screen_Sponsor_Title : public menu_screen {
public:
    using menu_screen::menu_screen;

protected:
    std::string get_BG_GFX() const override { return "bg_sponsor_hacked"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    static constexpr int TOTAL_COUNTER = 150;
    int counter = 0;
};
