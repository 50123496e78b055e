#include "level/popups_menu.h"

#include "platform/text_field.h"
#include "records/account.h"
#include "records/options.h"

#include <cmath>

void popups_Menu::init() {
    popup_Level::init();
    quiet_Level();
    const auto add_Slider = [this](const char* place, double value) {
        auto made = std::make_unique<slider>(0, 1, 0.01, 0.1, value);
        const clip& row = myBG->get_Clip(place);
        made->x = row.x;
        made->y = row.y;
        made->name = std::string(place) + "Slider";
        myBG->add_Child(*made);
        return made;
    };
    musicSlider = add_Slider("music", account::MUSIC_VOLUME);
    effectSlider = add_Slider("effect", account::EFFECTS_VOLUME);
    set_Battle_Text(account::SHOW_BATTLE_TEXT);
    run_Screen();
    pop_Up();
}

void popups_Menu::run_Screen() {
    myBG->get_Text("musicValue").text = std::to_string(std::lround(musicSlider->get_Value() * 100));
    myBG->get_Text("effectValue").text = std::to_string(std::lround(effectSlider->get_Value() * 100));
}

void popups_Menu::set_Battle_Text(bool shown) {
    account::SHOW_BATTLE_TEXT = shown;
    myBG->get_Clip("damage_on").stop_At(shown ? "checked" : "unchecked");
    myBG->get_Clip("damage_off").stop_At(shown ? "unchecked" : "checked");
}

void popups_Menu::mouse_Down(const mouse_event& event) {
    // The sliders deal with their own presses.
    if (!event.target)
        return;
    const auto pressed = [&](const char* name) { return event.is_Over(myBG->find(name)); };
    if (pressed("exit_butt")) {
        remove_Me();
        screenLevel.add_Popup(std::make_unique<popups_Exit_Confirm>(screenLevel));
    } else if (pressed("damage_on_butt") || pressed("damage_on")) {
        set_Battle_Text(true);
    } else if (pressed("damage_off_butt") || pressed("damage_off")) {
        set_Battle_Text(false);
    } else {
        remove_Me();
    }
}

void popups_Menu::key_Down(const key_event& event) {
    if (event.leads_On())
        remove_Me();
}

void popups_Menu::remove_Me() {
    account::MUSIC_VOLUME = musicSlider->get_Value();
    account::EFFECTS_VOLUME = effectSlider->get_Value();
    save_Options();
    resume_Level();
    popup_Level::remove_Me();
}

void popups_Exit_Confirm::init() {
    popup_Level::init();
    quiet_Level();
    pop_Up();
}

void popups_Exit_Confirm::mouse_Down(const mouse_event& event) {
    if (event.is_Over(myBG->find("butt_yes")))
        leave();
    else if (event.is_Over(myBG->find("butt_no")))
        stay();
}

void popups_Exit_Confirm::key_Down(const key_event& event) {
    if (event.code == KEY_ENTER)
        leave();
    else if (event.code == KEY_ESCAPE)
        stay();
}

void popups_Exit_Confirm::leave() {
    remove_Me();
    screenLevel.end_Level();
}

void popups_Exit_Confirm::stay() {
    resume_Level();
    remove_Me();
}
