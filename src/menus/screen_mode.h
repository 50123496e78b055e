#pragma once

#include "menus/menu_screen.h"

/// The hub after the login: the stories, the community and the gifts.
class screen_Mode : public menu_screen {
public:
    using menu_screen::menu_screen;

protected:
    std::string get_BG_GFX() const override { return "bg_mode"; }
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    void show_Title();
    void show_Stories();
    void show_Center();
    void show_Gifts();
};

/// Leads to the community page.
class screen_Mode_Center : public menu_screen {
public:
    using menu_screen::menu_screen;

protected:
    std::string get_BG_GFX() const override { return "bg_mode_center"; }
    void mouse_Up_Screen(const mouse_event& event) override;

private:
    void go_Back();
    void open_Board();
};
