/*
 * Declares a dialog that leaves most of its work to an options_sheet and adds the battle text
 * switch.
 */
#pragma once

#include "records/options.h"
#include "shell/screen.h"

/// The options of the title screen.
class popups_Menu_Admin : public screen_Popup {
public:
    using screen_Popup::screen_Popup;

    void init() override;
    /// The dialog acts on the press.
    void mouse_Down(const mouse_event& event) override;
    void remove_Me() override;

protected:
    std::string get_BG_GFX() const override { return "popup_Menu_Main_gfx"; }
    void run_Screen() override { options.run(); }

private:
    void show_Battle_Text() { set_Battle_Text(true); }
    void hide_Battle_Text() { set_Battle_Text(false); }
    void set_Battle_Text(bool shown);
    // Goes through remove_Me(), so the button also takes the options over and restarts the music.
    void close() { remove_Me(); }

    options_sheet options;
};
