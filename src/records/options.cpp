#include "records/options.h"

#include "platform/services.h"
#include "platform/text_field.h"
#include "records/account.h"

#include <cmath>
#include <string>

options_sheet::~options_sheet() {
    if (!shownOn)
        return;
    take_Over();
    settings_store& store = *get_Services().settings;
    store.set("MusicVolume", account::MUSIC_VOLUME);
    store.set("EffectVolume", account::EFFECTS_VOLUME);
    store.set("ShowBattleText", account::SHOW_BATTLE_TEXT);
    store.flush();
}

std::unique_ptr<slider> options_sheet::add_Slider(const char* place, double value) {
    auto made = std::make_unique<slider>(0, 1, 0.01, 0.1, value);
    const clip& row = shownOn->get_Clip(place);
    made->x = row.x;
    made->y = row.y;
    made->name = std::string(place) + "Slider";
    shownOn->add_Child(*made);
    return made;
}

void options_sheet::show(clip& sheet) {
    shownOn = &sheet;
    musicSlider = add_Slider("music", account::MUSIC_VOLUME);
    effectSlider = add_Slider("effect", account::EFFECTS_VOLUME);
    set_Battle_Text(account::SHOW_BATTLE_TEXT);
    run();
}

void options_sheet::run() {
    const auto show_Value = [this](const char* name, const slider& of) {
        shownOn->get_Text(name).text = std::to_string(std::lround(of.get_Value() * 100));
    };
    show_Value("musicValue", *musicSlider);
    show_Value("effectValue", *effectSlider);
}

void options_sheet::set_Battle_Text(bool shown) {
    account::SHOW_BATTLE_TEXT = shown;
    shownOn->get_Clip("damage_on").stop_At(shown ? "checked" : "unchecked");
    shownOn->get_Clip("damage_off").stop_At(shown ? "unchecked" : "checked");
}

void options_sheet::take_Over() const {
    account::MUSIC_VOLUME = musicSlider->get_Value();
    account::EFFECTS_VOLUME = effectSlider->get_Value();
}
