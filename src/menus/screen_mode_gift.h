#pragma once

#include "menus/menu_screen.h"
#include "menus/service_request.h"

/// Asks the gift service for the gift of the day or of the week. What it gives arrives with the next profile.
class screen_Mode_Gift : public menu_screen {
public:
    using menu_screen::menu_screen;

    void init() override;

protected:
    std::string get_BG_GFX() const override { return "bg_mode_gift"; }
    void run_Screen() override;
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    void go_Back();
    void getDaily() { ask("daily"); }
    void getWeekly() { ask("weekly"); }
    void ask(const std::string& which);
    void received_Response();
    /// What the gift of the day is, if the service says so.
    void show_Item();

    service_request loader;
};
