#pragma once

#include "platform/slider.h"
#include "shell/screen.h"

#include <memory>

/// The options of the title screen: two volumes and whether battles show their texts.
class popups_Menu_Admin : public screen_Popup {
public:
    using screen_Popup::screen_Popup;

    void init() override;
    /// The dialog acts on the press.
    void mouse_Down(const mouse_event& event) override;
    void remove_Me() override;

protected:
    std::string get_BG_GFX() const override { return "popup_Menu_Main_gfx"; }
    void run_Screen() override;

private:
    /// Shows the stored options; a slider that was moved since goes back.
    void set_Up_Sound();
    void show_Battle_Text() { set_Battle_Text(true); }
    void hide_Battle_Text() { set_Battle_Text(false); }
    void set_Battle_Text(bool shown);
    void close() { remove_Me(); }

    std::unique_ptr<slider> musicSlider;
    std::unique_ptr<slider> effectSlider;
};
