/*
 * Writes runs to a stream as lines of numbers, reads them back, and boils the runs of many careers
 * down to a table with a row per level. Each run given to add goes on the account of its seed, and
 * a win or a wall also on its level. A career's runs have to come in the order in which they were
 * played, because tries and training pile up until the next win or wall closes them. Runs of
 * different seeds may be mixed, as each seed has its own account.
 */
#include "curve.h"

#include "records/finder_critter_info.h"

#include <algorithm>
#include <cstdio>
#include <istream>
#include <ostream>
#include <string>
#include <utility>

// The order of the values is the whole format, as nothing names them: a new field has to go to the
// same place here and in the reading operator. The size of the party comes before its members, so
// that the reader knows how many follow.
std::ostream& operator<<(std::ostream& to, const run_note& run) {
    for (const int value : {run.seed, run.level, int(run.isPractice), int(run.isWall), int(run.won), run.wave,
                            run.waves, run.candies, run.candiesLeft, run.lowestFoe, run.highestFoe})
        to << value << ' ';
    to << run.slowSeconds << ' ' << run.fastSeconds << ' ' << run.party.size();
    for (const run_note::member& one : run.party)
        to << ' ' << one.species << ' ' << one.level << ' ' << one.attack;
    return to << '\n';
}

std::istream& operator>>(std::istream& from, run_note& run) {
    std::size_t size = 0;
    from >> run.seed >> run.level >> run.isPractice >> run.isWall >> run.won >> run.wave >> run.waves >> run.candies >>
        run.candiesLeft >> run.lowestFoe >> run.highestFoe >> run.slowSeconds >> run.fastSeconds >> size;
    // After a failed read the size means nothing, so the party is emptied and the loop below has
    // nothing to fill. The stream stays failed, which ends a loop that reads run after run.
    run.party.resize(from ? size : 0);
    for (run_note::member& one : run.party)
        from >> one.species >> one.level >> one.attack;
    return from;
}

// A lost try of 600 fast seconds, practice of 1200 and a win of 300 give a win with 2 tries, 20
// minutes of training and 0.58 fast hours. The hours run on over all levels, while tries and
// training start again.
void curve::add(const run_note& run) {
    spent& career = careers[run.seed];
    career.slow += run.slowSeconds;
    career.fast += run.fastSeconds;
    // Asked first, so a wall counts neither as a try nor as training. It clears both, or the next
    // level won would carry the training spent on this one.
    if (run.isWall) {
        ++levels[run.level].walls;
        career.trained = 0;
        career.tries[run.level] = 0;
    } else if (run.isPractice) {
        career.trained += run.fastSeconds;
    } else {
        int& tries = career.tries[run.level];
        ++tries;
        if (!run.won)
            return;
        levels[run.level].wins.push_back(
            {run, std::exchange(tries, 0), career.trained / 60, career.slow / 3600, career.fast / 3600});
        career.trained = 0;
    }
}

namespace {

/// The middle one, and the largest.
template <class win, class getter>
std::pair<double, double> summarize(const std::vector<win>& wins, getter get) {
    std::vector<double> values;
    for (const win& one : wins)
        values.push_back(get(one));
    std::ranges::sort(values);
    // With 5 values both indices are 2, with 4 they are 1 and 2, and their mean is the middle.
    // There has to be at least one win, which print sees to.
    return {(values[(values.size() - 1) / 2] + values[values.size() / 2]) / 2, values.back()};
}

/// The species that stands in most of the winning parties, and in how many of a hundred.
template <class win>
std::pair<std::string, int> find_Favourite(const std::vector<win>& wins) {
    std::map<int, int> counts;
    for (const win& one : wins) {
        std::vector<int> kinds;
        for (const run_note::member& member : one.run.party)
            kinds.push_back(member.species);
        std::ranges::sort(kinds);
        // A species that stands in a party twice counts once, so the share can't pass 100.
        kinds.erase(std::ranges::unique(kinds).begin(), kinds.end());
        for (const int kind : kinds)
            ++counts[kind];
    }
    const auto most = std::ranges::max_element(counts, {}, [](const auto& entry) { return entry.second; });
    const finder_Critter_Info catalogue;
    const species* kind = catalogue.find(most->first);
    return {kind ? kind->name : "", most->second * 100 / static_cast<int>(wins.size())};
}

} // namespace

void curve::print(std::ostream& to) const {
    to << "level  won      tries    party  foes     candies  minutes    training   hours 1/4    most often in the "
          "party\n";
    for (const auto& [level, story] : levels) {
        const std::vector<win>& wins = story.wins;
        char line[200];
        // A level gets its entry by a win or a wall, so one without wins has walls to show. The
        // summaries below need at least one win.
        if (wins.empty()) {
            std::snprintf(line, sizeof line, "%5d  nobody of %d\n", level, story.walls);
            to << line;
            continue;
        }
        const auto [tries, mostTries] = summarize(wins, [](const win& one) { return one.tries; });
        const auto [trained, mostTrained] = summarize(wins, [](const win& one) { return one.trained; });
        const auto [minutes, mostMinutes] = summarize(wins, [](const win& one) { return one.run.slowSeconds / 60; });
        const double left = summarize(wins, [](const win& one) { return one.run.candiesLeft; }).first;
        const double slow = summarize(wins, [](const win& one) { return one.slowHours; }).first;
        const double fast = summarize(wins, [](const win& one) { return one.fastHours; }).first;
        const double strength = summarize(wins, [](const win& one) {
                                    double sum = 0;
                                    for (const run_note::member& member : one.run.party)
                                        sum += member.level;
                                    // An empty party gives 0 here instead of a division by zero.
                                    return sum / static_cast<double>(std::max<std::size_t>(1, one.run.party.size()));
                                }).first;
        const auto [name, share] = find_Favourite(wins);
        const run_note& first = wins.front().run;
        std::snprintf(line, sizeof line,
                      "%5d  %2zu of %2zu  %4.3g (%2.0f)  %5.0f  %3d-%-3d  %3.3g of %d  %4.1f (%2.0f)  %4.0f (%3.0f)  "
                      "%5.1f/%-5.1f  %s %d %%\n",
                      level, wins.size(), wins.size() + static_cast<std::size_t>(story.walls), tries, mostTries,
                      strength, first.lowestFoe, first.highestFoe, left, first.candies, minutes, mostMinutes, trained,
                      mostTrained, slow, fast, name.c_str(), share);
        to << line;
    }
}
