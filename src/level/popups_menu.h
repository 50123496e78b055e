#pragma once

#include "level/popup_level.h"
#include "platform/slider.h"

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
    void run_Screen() override;

private:
    void set_Battle_Text(bool shown);

    std::unique_ptr<slider> musicSlider;
    std::unique_ptr<slider> effectSlider;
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
