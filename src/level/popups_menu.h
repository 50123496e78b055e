/*
 * Declares the pause menu and the question that follows its exit button. The menu owns the options
 * sheet, runs it along with its own screen and passes the battle text buttons on to it. It
 * overrides `remove_Me` to finish with the sheet and the level on closing, while the question does
 * its own resuming in `stay`.
 */
#pragma once

#include "level/popup_level.h"
#include "records/options.h"

/// The pause menu: volumes, battle texts, and the way out.
class popups_Menu : public popup_Level {
public:
    using popup_Level::popup_Level;

    void init() override;
    void mouse_Down(const mouse_event& event) override;
    void key_Down(const key_event& event) override;
    void remove_Me() override;

protected:
    std::string get_BG_GFX() const override { return "popup_Menu_gfx"; }
    void run_Screen() override { options.run(); }

private:
    void ask_To_Leave();
    void show_Battle_Text() { options.set_Battle_Text(true); }
    void hide_Battle_Text() { options.set_Battle_Text(false); }

    options_sheet options;
};

/// Asks before a level is given up.
class popups_Exit_Confirm : public popup_Level {
public:
    using popup_Level::popup_Level;

    void init() override;
    void mouse_Down(const mouse_event& event) override;
    void key_Down(const key_event& event) override;

protected:
    std::string get_BG_GFX() const override { return "popup_Exit"; }

private:
    void leave();
    void stay();
};
