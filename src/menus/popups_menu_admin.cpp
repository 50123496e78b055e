#include "menus/popups_menu_admin.h"

#include "menus/hot_spots.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "records/options.h"
#include "shell/messages.h"

#include <cmath>

namespace {

std::unique_ptr<slider> add_Slider(clip& background, double y, double value) {
    auto made = std::make_unique<slider>(0, 1, 0.01, 0.1, value);
    made->x = 350;
    made->y = y;
    background.add_Child(*made);
    return made;
}

} // namespace

void popups_Menu_Admin::init() {
    screen_Popup::init();
    set_Up_Sound();
}

void popups_Menu_Admin::set_Up_Sound() {
    musicSlider = add_Slider(*myBG, 175, account::MUSIC_VOLUME);
    effectSlider = add_Slider(*myBG, 219, account::EFFECTS_VOLUME);
    musicSlider->name = "musicSlider";
    effectSlider->name = "effectSlider";
    myBG->get_Clip("damage_on").stop_At(account::SHOW_BATTLE_TEXT ? "checked" : "unchecked");
    myBG->get_Clip("damage_off").stop_At(account::SHOW_BATTLE_TEXT ? "unchecked" : "checked");
}

void popups_Menu_Admin::run_Screen() {
    const auto show = [this](const char* name, const slider& of) {
        myBG->get_Text(name).text = std::to_string(std::lround(of.get_Value() * 100));
    };
    show("musicValue", *musicSlider);
    show("effectValue", *effectSlider);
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
    set_Up_Sound();
}

void popups_Menu_Admin::remove_Me() {
    account::MUSIC_VOLUME = musicSlider->get_Value();
    account::EFFECTS_VOLUME = effectSlider->get_Value();
    save_Options();
    stop_Sound(*this);
    play_Sound(*this, "music_intro", "", SOUND_MUSIC_TYPE, 10);
    screen_Popup::remove_Me();
}
