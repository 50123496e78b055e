/*
 * Leads one simulated player through the story levels, or replays a single level from a kept
 * story. Both ways go through attempt, which picks a party, plays the level, reports a note and
 * stores in memories what the next try at the same place builds on. After repeated defeats play
 * calls train, which uses attempt as well and picks its places by the experience they have yielded
 * per second. The regulars and the best parties are plain pointers to critters of the story, so
 * they must not outlast it.
 */
#include "career.h"

#include "campaign/level_utility.h"
#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "menus/screen_new_game_story_intro.h"
#include "shell/rndm.h"
#include "team.h"
#include "workshop/kept_story.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <stdexcept>

namespace {

/// Each of three ways once, then mostly the one that has led furthest.
style choose_Style(int tries, const memory& known = {}) {
    static constexpr style ways[] = {{60, 1, true}, {60, 2, true}, {40, 3, true}};
    const auto best = std::ranges::max_element(known.styles);
    // Tries 1 to 3 take ways 0, 1 and 2. Tries 4 and 5 take the best one so far, try 6 goes back
    // to way 2, and 7 and 8 take the best again. While no way has led anywhere, the plain rotation
    // goes on.
    const bool stays = tries > 3 && tries % 3 != 0 && *best > 0;
    const int way = stays ? static_cast<int>(best - known.styles.begin()) : (tries - 1) % 3;
    style how = ways[way];
    // attempt uses this as the index into memory::styles, so it has to match the row in ways.
    how.number = way;
    // Where a boss stands behind a crowd, some have to deal with it.
    if (known.standing > 0 && known.walking > 0 && tries > 1)
        how.hunters = (tries + 1) % 4;
    return how;
}

} // namespace

// The generator is shared by the whole program: building another career seeds it anew for this one
// too.
career::career(int seed, const attack_experience& experience, notebook notes, album* keepIn)
    : number(seed), attacks(experience), note(std::move(notes)), pictures(keepIn) {
    Rndm::seed(static_cast<std::uint32_t>(seed));
    begin_Story();
}

style career::choose_Way(int tries, const memory& known) const {
    // Without any attack experience the player counts as a beginner, whatever the try.
    return attacks.empty() ? style{.isBeginner = true} : choose_Style(tries, known);
}

/// What the last page of the introduction gives.
void career::begin_Story() {
    story.add_CritterBall();
    story.currentVersion = VERSION_FIRST;
    story.add_Critter(make_First_Friend(), false);
}

void career::play(int last, double mostHours, const std::filesystem::path& keepIn) {
    for (int level = story.get_Level_Completed() + 1; level <= last; ++level) {
        double spent = 0;
        for (int tries = 1; story.get_Level_Completed() < level; ++tries) {
            const result came = attempt(level, false, choose_Way(tries, memories[{level, false}]), false);
            // Training is added to the same sum, in seconds at the fast speed. With mostHours = 2
            // the limit is 7200, and it is looked at after a lost try, not during one.
            spent += came.secondsFast;
            if (came.won)
                break;
            // Somebody new follows the button that hops after the second defeat.
            if (tries % (attacks.empty() ? 2 : 4) == 0)
                spent += train();
            if (spent > mostHours * 3600) {
                // Nobody goes on from here. Let through, it shows the later levels all the same.
                note({.seed = number, .level = level, .isWall = true});
                // This also ends the inner loop, whose condition asks for the completed level.
                story.set_Level_Completed(level);
            }
        }
        if (!keepIn.empty())
            keep_Story(story, keepIn / (std::to_string(number) + "_" + std::to_string(level)));
    }
}

void career::take_Up(const std::filesystem::path& file) {
    // These point to critters of the story that is about to be replaced.
    regulars.clear();
    if (!take_Up_Story(story, file))
        throw std::runtime_error("no story was kept in " + file.string());
}

void career::examine(const std::filesystem::path& kept, int level, bool isTraining, int tries, int strength) {
    for (int i = 1; i <= tries; ++i) {
        memory& known = memories[{level, isTraining}];
        // Also pointers into the story that take_Up replaces. The rest of the memory stays, so
        // later tries still profit from earlier ones.
        known.bestParty.clear();
        take_Up(kept);
        if (!isTraining)
            story.set_Level_Completed(level - 1);
        for (const auto& one : story.critterList) {
            // Strength 0 leaves the critters as they were kept.
            if (strength == 0)
                continue;
            one->set_Level(strength);
            one->experience = 0;
            // One call evolves by one stage, so a high strength may need several. The second
            // condition stops at a critter whose evolution is itself, where the level alone would
            // never end the loop.
            while (utilities::CRITTER_INFO_UTILITY->get_Evolve_Level(one->num) <= strength &&
                   one->get_Evolution() != one->num)
                one->evolve();
        }
        // Each play stands for itself, so a lost one has no second try.
        if (!attempt(level, isTraining, choose_Way(i, known), false).won)
            note({.seed = number, .level = level, .isWall = true});
    }
}

result career::attempt(int level, bool isTraining, const style& how, bool isPractice) {
    story.choose_Level(level, isTraining);
    memory& known = memories[{level, isTraining}];
    // Marks critters of the avoided number as released before the team is chosen; those already
    // released stay so.
    for (const auto& one : story.critterList)
        one->released = one->released || one->num == avoided;
    if (!how.isBeginner)
        tidy_Storage(story, attacks);
    choose_Team(story, how, known, attacks, regulars, isPractice);
    levelUtility::prepare_Party(story);
    run_note run{.seed = number, .level = level, .isPractice = isPractice};
    for (profile_critter* member : story.partyList) {
        if (!member)
            continue;
        std::erase(regulars, member);
        // Moves the member to the front without doubling it. A party A to F ends up as F, E, D, C,
        // B, A, followed by older regulars.
        regulars.insert(regulars.begin(), member);
        run.party.push_back({member->num, member->get_Level(true), member->get_Move(member->moveSelected)});
    }
    // The minimum keeps a shorter list from being padded with null pointers.
    regulars.resize(std::min<std::size_t>(regulars.size(), 7));

    const result came = play_Level(story, how, known, attacks, 150000, pictures);
    double& led = known.styles[static_cast<std::size_t>(how.number)];
    led = std::max(led, came.damage);
    // With equal damage the earlier party stays.
    if (came.damage > known.most) {
        known.most = came.damage;
        known.bestParty.assign(story.partyList.begin(), story.partyList.end());
    }
    run.won = came.won;
    run.wave = came.wave;
    run.waves = came.waves;
    run.candies = came.candies;
    run.candiesLeft = came.candiesLeft;
    run.lowestFoe = came.lowestEnemy;
    run.highestFoe = came.highestEnemy;
    run.slowSeconds = came.secondsSlow;
    run.fastSeconds = came.secondsFast;
    note(run);
    return came;
}

/// Plays where there is most to learn until the party has clearly grown, for a quarter of an hour at most.
double career::train() {
    const int open = story.get_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED);
    double spent = 0;
    const double before = count_Strength();
    // Six critters of level 10 make 60, so training goes on until the sum reaches 65, the first
    // whole number from 64.8 on.
    for (int i = 1; count_Strength() < before * 1.08; ++i) {
        // Where the party has gained most, or somewhere new. Won levels with many wild ones serve as well.
        std::vector<std::pair<int, bool>> places;
        // Below each training stands from which level on its wild ones are.
        for (int level = std::max(1, open - 2); level <= open; ++level)
            places.push_back({level, true});
        for (const int level : {6, 11, 14, 17, 18}) {
            if (story.get_Level_Completed() >= level)
                places.push_back({level, false});
        }
        if (places.empty())
            return 0;
        const auto best = *std::ranges::max_element(places, {}, [this](const std::pair<int, bool>& place) {
            const auto& [gained, seconds] = gains[place];
            // A place not yet played ranks above the others, the highest level first; after that
            // the gain per second decides.
            return seconds == 0 ? 1e6 + place.first : gained / seconds;
        });
        constexpr double patience = 900;
        constexpr double usualRound = 300;
        const double round = gains[best].second > 0 ? gains[best].second : usualRound;
        // The first round is played however long it may take. Later, 700 seconds spent and 300
        // expected would exceed 900 and end the training.
        if (i > 1 && spent + round > patience)
            break;
        const double had = count_Experience();
        const result came = attempt(best.first, best.second, choose_Way(i), true);
        auto& [gained, seconds] = gains[best];
        // Halving both sums favours recent rounds: 400 gained in 200 seconds, then 100 in 200,
        // gives 300 / 300 = 1, where the plain average would be 1.25.
        gained = gained * 0.5 + count_Experience() - had;
        seconds = seconds * 0.5 + came.secondsFast;
        spent += came.secondsFast;
    }
    return spent;
}

/// The levels of the six highest together.
double career::count_Strength() const {
    std::vector<int> levels;
    for (const auto& one : story.critterList) {
        if (!one->released)
            levels.push_back(one->get_Level(true));
    }
    std::ranges::sort(levels, std::greater());
    // Sorting first makes this drop the lowest. With fewer than six it adds zeros, so levels 12
    // and 9 make 21.
    levels.resize(6);
    return std::accumulate(levels.begin(), levels.end(), 0.0);
}

double career::count_Experience() const {
    double all = 0;
    for (const auto& one : story.critterList) {
        // Turns the level into experience so that a level gained counts as well: level 10 is worth
        // 0.175 * 10000 = 1750, level 11 about 2562.
        if (!one->released)
            all += 0.7 / 4 * std::pow(one->get_Level(true), 4) + one->experience;
    }
    return all;
}
