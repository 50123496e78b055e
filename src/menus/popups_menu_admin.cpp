/*
 * Runs the options dialog of the title screen: the battle text buttons change a setting shared by
 * the whole program and have the sheet shown afresh.
 */
#include "menus/popups_menu_admin.h"

#include "records/account.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

void popups_Menu_Admin::init() {
    screen_Popup::init();
    options.show(*myBG);
}

void popups_Menu_Admin::mouse_Down(const mouse_event& event) {
    static constexpr hot_spot<popups_Menu_Admin> spots[] = {
        {"back_butt", &popups_Menu_Admin::close},
        {"damage_off_butt", &popups_Menu_Admin::hide_Battle_Text},
        {"damage_on_butt", &popups_Menu_Admin::show_Battle_Text},
    };
    click_Hot_Spots(*this, *myBG, event, spots);
}

void popups_Menu_Admin::set_Battle_Text(bool shown) {
    account::SHOW_BATTLE_TEXT = shown;
    options.show(*myBG);
}

void popups_Menu_Admin::remove_Me() {
    options.take_Over();
    stop_Sound(*this);
    // The sound calls name this dialog as their sender, so they come before the base class removes
    // it.
    play_Sound(*this, "music_intro", "", SOUND_MUSIC_TYPE, 10);
    screen_Popup::remove_Me();
}
