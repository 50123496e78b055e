/*
 * Carries the player's options between the settings store, the variables of account and the
 * controls of a sheet. read_Options fills the variables, show builds sliders from them, and run
 * writes the figures beside the sliders. A moved slider reaches its variable only through
 * take_Over, while set_Battle_Text changes its own at once. Slider i belongs to row i of volumes,
 * so both must keep the same order.
 */
#include "records/options.h"

#include "platform/services.h"
#include "platform/text_field.h"
#include "records/account.h"

#include <cmath>
#include <string>
#include <variant>

namespace {

/// The key of an option in the settings, and where the game has it. A new one is a row here, and something on the
/// sheets by which the player changes it: for a volume, a row of the next table.
constexpr struct {
    const char* key;
    // The pointer also fixes the type that is kept: a stored value of another type leaves the
    // variable as it was.
    std::variant<double*, bool*> value;
} options[] = {
    {"MusicVolume", &account::MUSIC_VOLUME},
    {"EffectVolume", &account::EFFECTS_VOLUME},
    {"ShowBattleText", &account::SHOW_BATTLE_TEXT},
};

/// The sliders of the sheets, by the names of their places.
constexpr struct {
    const char* place;
    double* value;
} volumes[] = {
    {"music", &account::MUSIC_VOLUME},
    {"effect", &account::EFFECTS_VOLUME},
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
        // One missing key is enough to write all options back.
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
    // A sheet that was never shown has no sliders to read.
    if (!shownOn)
        return;
    // Must come first, as keep_Options reads the variables and not the sliders.
    take_Over();
    keep_Options();
}

std::vector<std::string> options_sheet::get_Parts() {
    std::vector<std::string> parts{"damage_on", "damage_off", "damage_on_butt", "damage_off_butt"};
    for (const auto& volume : volumes) {
        parts.emplace_back(volume.place);
        // The row "music" gives "music" and "musicValue"; run looks for the second.
        parts.push_back(std::string(volume.place) + "Value");
    }
    return parts;
}

void options_sheet::show(clip& sheet) {
    // Set before the calls below, since set_Battle_Text and run both use it.
    shownOn = &sheet;
    sliders.clear();
    for (const auto& volume : volumes) {
        slider& made = *sliders.emplace_back(std::make_unique<slider>(0, 1, 0.01, 0.1, *volume.value));
        const clip& row = sheet.get_Clip(volume.place);
        made.x = row.x;
        made.y = row.y;
        made.name = std::string(volume.place) + "Slider";
        sheet.add_Child(made);
    }
    set_Battle_Text(account::SHOW_BATTLE_TEXT);
    run();
}

void options_sheet::run() {
    for (std::size_t i = 0; i < sliders.size(); ++i) {
        // Rounds, because 0.29 * 100 is slightly below 29 and would be cut to 28.
        shownOn->get_Text(std::string(volumes[i].place) + "Value").text =
            std::to_string(std::lround(sliders[i]->get_Value() * 100));
    }
}

void options_sheet::set_Battle_Text(bool shown) {
    account::SHOW_BATTLE_TEXT = shown;
    shownOn->get_Clip("damage_on").stop_At(shown ? "checked" : "unchecked");
    shownOn->get_Clip("damage_off").stop_At(shown ? "unchecked" : "checked");
}

void options_sheet::take_Over() const {
    for (std::size_t i = 0; i < sliders.size(); ++i)
        *volumes[i].value = sliders[i]->get_Value();
}
