/*
 * Looks up the wave script of the level being played, gathers the paths that a level's enemies
 * take and checks the script tables for faults. All of this reads one shared list of pointers to
 * the rows of the five script tables. Play picks a single row by level and kind and hands it to
 * the make_Wave of wave_scripts.h, while paths and checks walk the whole list.
 */
#include "campaign/wave_utility.h"

#include "attacks/attack_utility.h"
#include "battle/attack.h"
#include "campaign/wave_rows.h"
#include "campaign/wave_scripts.h"
#include "level/wave.h"
#include "records/account.h"
#include "records/finder_critter_info.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <numeric>
#include <set>
#include <utility>

namespace {

// Built on the first call and then kept. The pointers lead into the script tables themselves, so
// the rows must stay where they are while the program runs.
const std::vector<const script_row*>& get_Scripts() {
    static const std::vector<const script_row*> all = [] {
        std::vector<const script_row*> found;
        for (const auto& part : {scripts_01, scripts_06, scripts_11, scripts_15, scripts_training}) {
            for (const script_row& row : part)
                found.push_back(&row);
        }
        return found;
    }();
    return all;
}

// The first match wins: a second row with the same level and kind would never be played. Null if
// there is none.
const script_row* find_Script(int level, script_kind kind) {
    const auto found = std::ranges::find_if(
        get_Scripts(), [=](const script_row* one) { return one->level == level && one->kind == kind; });
    return found == get_Scripts().end() ? nullptr : *found;
}

std::unique_ptr<wave> make_Wave(_waves_enabled& level, script_kind kind) {
    // A level without a row of this kind plays that of level 1, so level 1 must have a row for
    // each kind asked for.
    const script_row* row = find_Script(account::playerProfile->currentPlayingLevel, kind);
    return make_Wave(level, row ? *row : *find_Script(1, kind));
}

void add_Paths(std::set<std::string>& paths, const script_row& row) {
    for (const group_row& group : row.groups) {
        for (const char* path : {group.path, group.otherPath, group.besidePath}) {
            if (path && group.who != nobody)
                paths.insert(path);
        }
    }
    for (const round_row& round : row.rounds)
        paths.insert(round.path);
    if (row.last != nobody)
        paths.insert(row.lastPath);
    // Swarm rows are not asked for paths; a single swarm brings in the whole list.
    if (!row.swarms.empty())
        paths.insert({"p", "p2", "p3", "p4", "2", "22", "23", "24"});
}

std::string get_Name(const script_row& row) {
    const char* kind = row.kind == script_kind::story    ? "waves of level "
                       : row.kind == script_kind::secret ? "secret waves of level "
                                                         : "waves of training level ";
    return kind + std::to_string(row.level);
}

// An empty draw passes. Chances may be percent, as in draw_5 with 5 + 5 + 7 + 7 + 4 * 19 = 100, or
// per mille, as in draw_11.
void check_Draw(fault_list& faults, const script_row& row, std::span<const draw_row> draw) {
    const int sum =
        std::accumulate(draw.begin(), draw.end(), 0, [](int all, const draw_row& one) { return all + one.chance; });
    if (!draw.empty() && sum != 100 && sum != 1000)
        faults.add(get_Name(row), "the chances make neither 100 nor 1000");
}

/// A chosen ability has to be there, also when the critter has grown by then.
void check_Ability(fault_list& faults, const script_row& row, const enemy_row& enemy,
                   const finder_Critter_Info& catalogue) {
    profile_critter who;
    who.num = enemy.species != 0 ? enemy.species : enemy.who;
    for (const species* kind = catalogue.find(who.num); kind; kind = catalogue.find(who.num)) {
        // Abilities count from zero, so ability 1 needs at least two entries.
        if (enemy.ability != 0 && std::cmp_less_equal(kind->body.abilities.size(), enemy.ability))
            faults.add(get_Name(row), kind->name + " has no ability " + std::to_string(enemy.ability));
        // Follows the evolutions only as far as the row's highest level reaches: with 34, a form
        // that evolves at 34 is followed and one that evolves at 35 is not.
        if (!row.evolves || kind->evolveLevel > row.highest)
            break;
        who.num = who.get_Evolution();
    }
}

void check_Script(fault_list& faults, const script_row& row, const finder_Critter_Info& catalogue) {
    // The numbers nobody and drawn stand for no single enemy and so need no enemy row.
    const auto expect = [&](int who) {
        if (who != nobody && who != drawn && std::ranges::find(row.enemies, who, &enemy_row::who) == row.enemies.end())
            faults.add(get_Name(row), "there is no enemy " + std::to_string(who));
    };
    for (const group_row& group : row.groups)
        expect(group.who);
    for (const swarm_row& swarm : row.swarms)
        expect(swarm.who);
    expect(row.last);
    check_Draw(faults, row, row.draw);
    for (const round_row& round : row.rounds) {
        check_Draw(faults, row, round.draw);
        for (const draw_row& one : round.draw)
            expect(one.species);
    }
    // The draw of a training row may name species that its enemy list lacks.
    if (row.kind != script_kind::training) {
        for (const draw_row& one : row.draw)
            expect(one.species);
    }
    for (const enemy_row& enemy : row.enemies) {
        // An enemy without a level of its own depends on the level range of the row.
        if (enemy.level == 0 && row.highest == 0)
            faults.add(get_Name(row), "enemy " + std::to_string(enemy.who) + " has no level");
        for (const int move : enemy.moves) {
            if (move != 0 && !attack_Utility::get_Attack(move, nullptr))
                faults.add(get_Name(row), "there is no attack " + std::to_string(move));
        }
        check_Ability(faults, row, enemy, catalogue);
    }
}

} // namespace

std::unique_ptr<wave> waveUtility::get_Wave(_waves_enabled& level) {
    return make_Wave(level, account::playerProfile->playingTrainingLevel ? script_kind::training : script_kind::story);
}

std::unique_ptr<wave> waveUtility::get_Secret_Wave(_waves_enabled& level) {
    return make_Wave(level, script_kind::secret);
}

// With training false, both story and secret rows match. Unlike make_Wave, a level without rows
// does not fall back to level 1 but gives an empty list.
std::vector<std::string> get_Wave_Paths(int level, bool training) {
    std::set<std::string> paths;
    for (const script_row* row : get_Scripts()) {
        if (row->level == level && (row->kind == script_kind::training) == training)
            add_Paths(paths, *row);
    }
    return {paths.begin(), paths.end()};
}

void check_Waves(fault_list& faults) {
    const finder_Critter_Info catalogue;
    for (const script_row* row : get_Scripts())
        check_Script(faults, *row, catalogue);
}
