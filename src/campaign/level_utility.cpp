#include "campaign/level_utility.h"

#include "campaign/wave_utility.h"
#include "catalogue/constants.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "records/account.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <set>

namespace {

using party = std::vector<const profile_critter*>;

constexpr int dayTime = 100;
constexpr int nightTime = 180;

/// What makes a level different from the others. A new level is a row here, a map of that name in assets/maps, and its
/// enemies in wave_rows.cpp.
struct level_row {
    int number;
    bool training = false;
    int candies = 1;
    /// How often the zoom-out button is pressed before the player sees the map, and how far it goes.
    int zoomedOut = 0;
    double zoomStep = 0.25;
    /// Where the map lies, seen from its home.
    point offset{};
    int time = dayTime;
    bool canPause = true;
    /// Critters up to this level learn more here.
    int bonusLevel = 0;
    /// Such a party meets the secret wave.
    bool (*findsSecret)(const party& members) = nullptr;
};

bool have_2_Starter_Critters(const party& members) {
    return std::ranges::count(members, 172, &profile_critter::num) > 1;
}

bool have_Rock_Or_Ground_Elemental(const party& members) {
    return std::ranges::any_of(members,
                               [](const auto* who) { return who->shiny == 2 + ROCK || who->shiny == 2 + GROUND; });
}

constexpr level_row levels[] = {
    {.number = 1, .candies = 7, .findsSecret = have_2_Starter_Critters},
    {.number = 2, .time = nightTime, .findsSecret = have_Rock_Or_Ground_Elemental},
    {.number = 1, .training = true, .bonusLevel = 10},
    {.number = 2, .training = true, .bonusLevel = 15},
};

const level_row* find_Level(int number, bool training) {
    const auto found = std::ranges::find_if(
        levels, [=](const level_row& one) { return one.number == number && one.training == training; });
    return found == std::end(levels) ? nullptr : found;
}

std::string get_Map(const level_row& row) {
    return (row.training ? "gfx_level_training_" : "gfx_level_") + std::to_string(row.number) + "_bg";
}

/// The level of a row.
class campaign_Level : public screen_Level {
public:
    campaign_Level(const level_row& which, _obj* parent) : screen_Level(parent), row(which) {}

    void init() override {
        screen_Level::init();
        for (int i = 0; i < row.zoomedOut; ++i)
            zoom_Out();
        if (!row.canPause)
            disable_Pause();
    }

protected:
    std::string get_BG_GFX() const override { return get_Map(row); }
    int get_Total_Candy() const override { return row.candies; }
    int critter_Bonus_Level() const override { return row.bonusLevel; }
    double get_Zoom_Step() const override { return row.zoomStep; }

    void reset_Map_Position() override {
        screen_Level::reset_Map_Position();
        get_BG()->x += row.offset.x;
        get_BG()->y += row.offset.y;
    }

    std::unique_ptr<wave> get_Level_Wave() override {
        party members;
        for (const profile_critter* who : get_Profile().partyList) {
            if (who)
                members.push_back(who);
        }
        isSecret = row.findsSecret && row.findsSecret(members);
        return screen_Level::get_Level_Wave();
    }

private:
    const level_row& row;
};

} // namespace

std::unique_ptr<screen_Level> levelUtility::get_Level(_obj* parent) {
    profile_story& story = *account::playerProfile;
    const level_row* row = find_Level(story.currentPlayingLevel, story.playingTrainingLevel);
    if (!row)
        return nullptr;
    story.set_Time(row->time);
    return std::make_unique<campaign_Level>(*row, parent);
}

void check_Levels(fault_list& faults) {
    for (const level_row& row : levels) {
        const std::string map = get_Map(row);
        const auto art = library::get().find(map);
        if (!art) {
            faults.add(map, "there is no such map");
            continue;
        }
        std::set<std::string> names;
        for (const art_item& item : art->items)
            names.insert(item.name);
        for (int candy = 1; candy <= row.candies; ++candy) {
            if (!names.contains("candy_" + std::to_string(candy)))
                faults.add(map, "candy_" + std::to_string(candy) + " is missing");
        }
        for (const std::string& path : get_Wave_Paths(row.number, row.training)) {
            if (std::ranges::none_of(names,
                                     [&](const std::string& name) { return name.starts_with("w" + path + "_0_"); }))
                faults.add(map, "enemies come on path \"" + path + "\", which the map does not have");
        }
    }
}
