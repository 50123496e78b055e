#include "records/options.h"

#include "platform/services.h"
#include "platform/text_field.h"
#include "records/account.h"

#include <cmath>
#include <string>
#include <variant>

namespace {

/// The key of an option in the settings, and where the game has it. A new one is a row here, and something on the
/// sheets by which the player changes it.
constexpr struct {
    const char* key;
    std::variant<double*, bool*> value;
} options[] = {
    {"MusicVolume", &account::MUSIC_VOLUME},
    {"EffectVolume", &account::EFFECTS_VOLUME},
    {"ShowBattleText", &account::SHOW_BATTLE_TEXT},
};

void keep_Options() {
    settings_store& store = *get_Services().settings;
    for (const auto& option : options)
        std::visit([&](const auto* value) { store.set(option.key, *value); }, option.value);
    store.flush();
}

} // namespace

void read_Options() {
    const settings_store& store = *get_Services().settings;
    bool isNew = false;
    for (const auto& option : options) {
        const auto kept = store.get(option.key);
        isNew = isNew || !kept;
        std::visit(
            [&kept](auto* value) {
                if (const auto* found = kept ? std::get_if<std::remove_pointer_t<decltype(value)>>(&*kept) : nullptr)
                    *value = *found;
            },
            option.value);
    }
    if (isNew)
        keep_Options();
}

options_sheet::~options_sheet() {
    if (!shownOn)
        return;
    take_Over();
    keep_Options();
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
