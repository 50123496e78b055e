/*
 * Describes the levels as rows of one table and builds, previews and checks them from it. The
 * profile says which level is played; find_Level turns that into a row, and campaign_Level answers
 * the questions of screen_Level from the row. The party functions read the same row, so the rule a
 * level asks for and the one it is checked against are the same. check_Levels compares the table
 * with maps, waves and lessons and reports what does not agree.
 */
#include "campaign/level_utility.h"

#include "battle/critter.h"
#include "campaign/wave_utility.h"
#include "catalogue/constants.h"
#include "catalogue/texts.h"
#include "field/volcano.h"
#include "level/level_map.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "records/account.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <map>
#include <set>

namespace {

using member_list = std::vector<const profile_critter*>;

constexpr int dayTime = 100;
constexpr int nightTime = 180;

/// What makes a level different from the others. A new level is a row here, a map of that name in assets/maps, and its
/// enemies in one of the files waves_*.cpp.
struct level_row {
    // Unique only together with training: both kinds count from 1.
    int number;
    bool training = false;
    // The map must hold candy_1 up to this number; check_Levels reports those that it does not
    // find.
    int candies = 1;
    /// How often the zoom-out button is pressed before the player sees the map, and how far it goes.
    int zoomedOut = 0;
    // Together with zoomedOut this gives the first scale: 2 steps of 0.25 lead to 0.5, 12 steps of
    // 0.05 to 0.4.
    double zoomStep = 0.25;
    /// Where the map lies, seen from its home.
    point offset{};
    int time = dayTime;
    bool canPause = true;
    /// Critters up to this level learn more here.
    int bonusLevel = 0;
    /// Such a party meets the secret wave, in some levels only after the level has been won.
    bool (*findsSecret)(const member_list& members) = nullptr;
    // When set, get_Level_Wave asks findsSecret only if the completed level is at least this
    // number.
    bool secretAfterWin = false;
    /// So many enemies may still stand when the level is won.
    int mayStay = 0;
    /// A friend walks for the candies, and the level lives and falls with it.
    bool hasEscort = false;
    bool hasVolcano = false;
    /// The map of another training level.
    int mapOf = 0;
    party_rule party{};
};

bool have_2_Starter_Critters(const member_list& members) {
    return std::ranges::count(members, 172, &profile_critter::num) > 1;
}

/// True when one of them is of an elemental variant of these types.
template <int... types>
bool have_Elemental(const member_list& members) {
    // An elemental variant is stored in shiny as 2 plus its type, and the fold compares it with
    // each type of the list. One such member is enough. The pointers are followed unchecked, so
    // the list must hold no null.
    return std::ranges::any_of(members, [](const auto* who) { return ((who->shiny == 2 + types) || ...); });
}

bool have_Only_Critters_252_To_386(const member_list& members) {
    // Both ends of the range count, and one member outside it spoils the result. An empty list
    // gives true.
    return std::ranges::all_of(members, [](const auto* who) { return who->num >= 252 && who->num <= 386; });
}

bool has_Type(const profile_critter& who, int type) {
    return std::ranges::count(who.get_Type_List(), type) > 0;
}

bool have_Poison_Type(const member_list& members) {
    return have_Elemental<POISON>(members) ||
           std::ranges::any_of(members, [](const auto* who) { return has_Type(*who, POISON); });
}

bool have_All_Water_Types(const member_list& members) {
    return std::ranges::all_of(members, [](const auto* who) { return has_Type(*who, WATER); });
}

// Small steps reach scales between those of the usual step: twelve of them take off 0.6, where two
// of 0.25 take off 0.5.
constexpr double fine = 0.05;

constexpr level_row levels[] = {
    {.number = 1, .candies = 7, .findsSecret = have_2_Starter_Critters},
    {.number = 2, .time = nightTime, .findsSecret = have_Elemental<ROCK, GROUND>},
    {.number = 3, .zoomedOut = 1, .offset = {-80, -130}, .mayStay = 1},
    {.number = 4, .candies = 5, .zoomedOut = 2, .hasEscort = true},
    {.number = 5,
     .zoomedOut = 12,
     .zoomStep = fine,
     .offset = {-30, 100},
     .findsSecret = have_Elemental<BUG, GRASS, ICE, STEEL>,
     .party = {.asks = {{139, 2}}}},
    {.number = 6, .zoomedOut = 1},
    {.number = 7, .candies = 7, .zoomedOut = 2, .offset = {0, 25}},
    {.number = 8, .offset = {-30, 100}, .canPause = false, .party = {.size = 1}},
    {.number = 9, .offset = {-30, 100}, .canPause = false, .party = {.size = 2, .asks = {{84, 2}, {38, 2}}}},
    {.number = 10, .zoomedOut = 1, .offset = {-30, 100}, .canPause = false, .party = {.size = 3, .asks = {{84, 2}}}},
    {.number = 11,
     .zoomedOut = 1,
     .offset = {0, 220},
     .findsSecret = have_Only_Critters_252_To_386,
     .party = {.evolves = 172, .asks = {{407, 2}}}},
    {.number = 12, .candies = 3, .zoomedOut = 2, .offset = {0, 367}, .party = {.staysHome = 3, .asks = {{139, 3}}}},
    {.number = 13,
     .candies = 5,
     .zoomedOut = 12,
     .zoomStep = fine,
     .offset = {170, 150},
     .hasVolcano = true,
     .party = {.asks = {{67, 6}}}},
    {.number = 14, .zoomedOut = 1, .offset = {0, 380}, .party = {.asks = {{155, 3}, {67, 3}}}},
    {.number = 15,
     .candies = 5,
     .zoomedOut = 2,
     .offset = {0, 185},
     .findsSecret = have_Poison_Type,
     .secretAfterWin = true,
     .party = {.asks = {{155, 4}}}},
    {.number = 16, .candies = 5, .zoomedOut = 2, .offset = {0, 185}, .party = {.asks = {{645, 1}}}},
    {.number = 17, .candies = 5, .zoomedOut = 2, .offset = {0, 185}, .party = {.asks = {{645, 3}}}},
    {.number = 18,
     .zoomedOut = 12,
     .zoomStep = fine,
     .offset = {0, 185},
     .findsSecret = have_All_Water_Types,
     .secretAfterWin = true,
     .party = {.asks = {{645, 4}}}},
    {.number = 19, .zoomedOut = 12, .zoomStep = fine, .offset = {0, 150}, .party = {.asks = {{37, 1}, {112, 2}}}},
    {.number = 1, .training = true, .bonusLevel = 10},
    {.number = 2, .training = true, .bonusLevel = 15},
    {.number = 3, .training = true, .zoomedOut = 2, .bonusLevel = 20},
    {.number = 4, .training = true, .zoomedOut = 2, .bonusLevel = 25},
    {.number = 5, .training = true, .zoomedOut = 2, .bonusLevel = 30},
    {.number = 6, .training = true, .zoomedOut = 12, .zoomStep = fine, .offset = {170, 150}, .bonusLevel = 35},
    {.number = 7, .training = true, .zoomedOut = 2, .offset = {0, 185}, .bonusLevel = 40},
    {.number = 8, .training = true, .zoomedOut = 2, .offset = {0, 185}, .bonusLevel = 45, .mapOf = 7},
};

/// The level that the story plays; the first one of its kind for a number without a level.
const level_row& find_Level(const profile_story& story) {
    const auto find = [&](int number) {
        return std::ranges::find_if(levels, [&](const level_row& one) {
            return one.number == number && one.training == story.playingTrainingLevel;
        });
    };
    const auto found = find(story.currentPlayingLevel);
    // The search for 1 must succeed, because its result is used untested: keep a row with number 1
    // for the story and one for training.
    return found == std::end(levels) ? *find(1) : *found;
}

std::string get_Map(const level_row& row) {
    // Training level 8 has mapOf 7 and so gets "gfx_level_training_7_bg"; a row without mapOf uses
    // its own number.
    return (row.training ? "gfx_level_training_" : "gfx_level_") +
           std::to_string(row.mapOf != 0 ? row.mapOf : row.number) + "_bg";
}

/// The level of a row.
class campaign_Level : public screen_Level {
public:
    // Only a reference to the row is kept, which holds because the rows live in a constant table
    // as long as the program.
    campaign_Level(const level_row& which, _obj* parent) : screen_Level(parent), row(which) {}

    void init() override {
        screen_Level::init();
        for (int i = 0; i < row.zoomedOut; ++i)
            zoom_Out();
        if (!row.canPause)
            disable_Pause();
        if (row.hasVolcano)
            myBattle.add_path_effect(std::make_unique<path_effect_volcano>(myBattle), true);
    }

    std::string say_Why_Lost() const override {
        return row.hasEscort ? "The baker's legs won't carry him." : screen_Level::say_Why_Lost();
    }

    int count_Asked(std::string_view lesson) const override {
        int friends = 0;
        // Adds up the friends of each asked attack that the lesson names: in level 14 a lesson
        // with both names gives 3 + 3 = 6. An entry that is not used has 0 friends and adds
        // nothing.
        for (const asked_attack& one : row.party.asks) {
            if (lesson.find(get_Attack_Text(one.number).name) != std::string_view::npos)
                friends += one.friends;
        }
        return friends;
    }

    critter* add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path, int point,
                                          double scale) override {
        // Remembers the critter added last, without owning it; check_If_All_Fainted watches it in
        // levels with an escort.
        return escort = screen_Level::add_Friendly_Critter_on_Path(std::move(who), path, point, scale);
    }

protected:
    std::string get_BG_GFX() const override { return get_Map(row); }
    int get_Total_Candy() const override { return row.candies; }
    int critter_Bonus_Level() const override { return row.bonusLevel; }
    double get_Zoom_Step() const override { return row.zoomStep; }

    void reset_Map_Position() override {
        screen_Level::reset_Map_Position();
        // The offset is added to the position that the base call has set, so that call has to come
        // first.
        get_BG()->x += row.offset.x;
        get_BG()->y += row.offset.y;
    }

    std::unique_ptr<wave> get_Level_Wave() override {
        member_list members;
        // Empty slots are left out here because the findsSecret functions follow every pointer
        // they get.
        for (const profile_critter* who : get_Profile().partyList) {
            if (who)
                members.push_back(who);
        }
        // In level 15, for example, a party with a poison type finds the secret only once
        // get_Level_Completed gives 15 or more.
        const bool mayFind = !row.secretAfterWin || get_Profile().get_Level_Completed() >= row.number;
        // Has to be decided before the base call below builds the wave. Rows without findsSecret
        // always give false.
        isSecret = mayFind && row.findsSecret && row.findsSecret(members);
        return screen_Level::get_Level_Wave();
    }

    bool check_If_Enemy_Is_Defeated() const override {
        // Needs a wave that has finished coming, and no more enemies than may stay: level 3 is won
        // with one still on the map.
        return get_Wave() && get_Wave()->is_Finished() &&
               myBattle.get_Enemy_Count() <= static_cast<std::size_t>(row.mayStay);
    }
    bool check_If_All_Fainted() const override {
        // Before the escort has been added the pointer is null, and the level is not lost.
        // Afterwards only the escort counts here, not the party.
        return row.hasEscort ? escort && !escort->alive : screen_Level::check_If_All_Fainted();
    }
    bool check_For_End_Of_Game() override {
        // The escort brings them home.
        if (row.hasEscort && myBattle.candyCaptured()) {
            i_Win();
            return true;
        }
        return screen_Level::check_For_End_Of_Game();
    }

private:
    const level_row& row;
    critter* escort = nullptr;
};

} // namespace

int levelUtility::count_Levels(bool isTraining) {
    return static_cast<int>(std::ranges::count(levels, isTraining, &level_row::training));
}

std::unique_ptr<screen_Level> levelUtility::get_Level(_obj* parent) {
    profile_story& story = *account::playerProfile;
    const level_row& row = find_Level(story);
    // The time goes into the profile before the level is built.
    story.set_Time(row.time);
    return std::make_unique<campaign_Level>(row, parent);
}

void levelUtility::expect_Level(clip& screen) {
    const level_row& row = find_Level(*account::playerProfile);
    clip& map = screen.add_Child(new_Clip(get_Map(row)));
    map.visible = false;
    map.isExpected = true;
    // Works out the scale that the level reaches after its zoom steps, but not below the smallest
    // zoom. Change it together with campaign_Level::init, or the map is prepared at a size that is
    // not the one shown.
    map.scaleX = map.scaleY = std::max(level_map::smallestZoom, 1 - row.zoomedOut * row.zoomStep);
}

bool party_rule::asks_For(int attack) const {
    // Entries that are not used have the number 0, so without the first test 0 would be found in a
    // rule that asks for less than two attacks.
    return attack != 0 && std::ranges::find(asks, attack, &asked_attack::number) != std::end(asks);
}

party_rule levelUtility::get_Party_Rule(const profile_story& story) {
    return find_Level(story).party;
}

namespace {
std::ptrdiff_t count_Fighting(int attack, const profile_story& story, const profile_critter* butFor = nullptr) {
    // The first staysHome slots are skipped: in level 12 these are slots 0 to 2, and only the
    // critters behind them count. Empty slots are passed over, and a critter counts by its
    // selected move alone, not by the others it knows.
    const auto awake = story.partyList.begin() + levelUtility::get_Party_Rule(story).staysHome;
    return std::count_if(awake, story.partyList.end(), [=](const profile_critter* who) {
        return who && who != butFor && who->get_Move(who->moveSelected) == attack;
    });
}
} // namespace

bool levelUtility::is_Missing(const asked_attack& what, const profile_story& story) {
    return count_Fighting(what.number, story) < what.friends;
}

bool levelUtility::is_Needed(const profile_critter& who, const profile_story& story) {
    const party_rule rule = get_Party_Rule(story);
    const int lit = who.get_Move(who.moveSelected);
    return std::ranges::any_of(rule.asks, [&](const asked_attack& one) {
        // Counts the others: if two are asked for and three fight with the attack, two remain and
        // nobody is needed; if two fight, one remains and each of them is needed. An unused entry
        // asks for 0 friends, and a count is never below that.
        return one.number == lit && count_Fighting(lit, story, &who) < one.friends;
    });
}

bool levelUtility::grows_Up(const profile_story& story, const profile_critter& who) {
    constexpr int staySmall[] = {13, 14};
    // In level 11 this is true for species 172, unless it holds item 13 or 14.
    return who.num == get_Party_Rule(story).evolves &&
           std::ranges::find(staySmall, who.get_HeldItem()) == std::end(staySmall);
}

void levelUtility::prepare_Party(profile_story& story) {
    // Comes before the evolving, so that those who stay home do not change. Only the slots are
    // emptied; the critters themselves are not deleted here.
    std::fill_n(story.partyList.begin(), get_Party_Rule(story).staysHome, nullptr);
    for (profile_critter* member : story.partyList) {
        if (member && grows_Up(story, *member))
            member->evolve();
    }
}

// Collects faults and goes on, so that one run reports as many as it can. Only a missing map ends
// the checks of its row, as the names in it are needed for the rest.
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
        const std::vector<std::string> paths = get_Wave_Paths(row.number, row.training);
        if (paths.empty())
            faults.add(map, "nobody comes here: the level has no waves");
        for (const std::string& path : paths) {
            // A path is there when its point 0 is: for path "1" some name has to begin with
            // "w1_0_". The closing separator keeps other indices such as 01 out.
            if (std::ranges::none_of(names,
                                     [&](const std::string& name) { return name.starts_with("w" + path + "_0_"); }))
                faults.add(map, "enemies come on path \"" + path + "\", which the map does not have");
        }
    }
    std::map<int, std::string> taught;
    check_Rows(faults, "lessons.txt", 2, [&taught](const row_check& check) {
        // Several rows may teach about one level; their texts are joined, and the last loop
        // searches the joined text.
        taught[check.number(check.row.cell(0), 0, levelUtility::count_Levels(false), "the level")] += check.row.cell(1);
        check.need(!check.row.cell(1).empty(), "says nothing");
    });
    // Starts at 0, so with 19 story levels there have to be 20 entries.
    for (int level = 0; level <= levelUtility::count_Levels(false); ++level) {
        if (!taught.contains(level))
            faults.add("lessons.txt", "a defeat in level " + std::to_string(level) + " teaches nothing");
    }
    for (const level_row& row : levels) {
        for (const asked_attack& one : row.party.asks) {
            if (taught[row.number].find(get_Attack_Text(one.number).name) == std::string::npos)
                faults.add("lessons.txt", "level " + std::to_string(row.number) + " asks for attack " +
                                              std::to_string(one.number) + ", and no defeat there names it");
        }
    }
}
