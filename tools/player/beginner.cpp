#include "beginner.h"

#include "attacks/attack_utility.h"
#include "battle/effects.h"
#include "campaign/level_utility.h"
#include "level/popups_learn_move.h"
#include "shell/rndm.h"
#include "team.h"

#include <cmath>
#include <string>

void beginner::answer_Dialog() {
    auto* const full = dynamic_cast<popups_Replace_Move*>(level->get_Popup());
    if (full && full->get_BG()->get_Label() == "end_replace_move") {
        // What hurts more takes the place of the first one that hurts less.
        clip& dialog = full->get_BG()->get_Clip("actual");
        const int better = get_Attack_Strength(dialog.get_Clip("learn_Attack").get_Frame());
        for (int slot = 1; slot <= 4; ++slot) {
            clip& had = dialog.get_Clip("change_Move_screen/attack_" + std::to_string(slot));
            if (get_Attack_Strength(had.get_Frame()) < better) {
                mouse_event press;
                press.target = &had;
                full->mouse_Down(press);
                break;
            }
        }
    }
    hand::answer_Dialog();
}

void beginner::look() {
    if (!level->is_Level_Playing())
        return;
    foes = level->myBattle.get_Enemy_List();
    if (story.get_Level_Completed() >= 1) // "For a ball of yarn, any of them would stay."
        throw_Ball();
    if (level->get_Popup())
        return;
    lastProgress = out.updates;
    if (isBursting)
        return;
    const int where = story.get_Story_Level();
    for (critter_Tower* who : get_Ready()) {
        if (!who->inPlay)
            place(*who);
    }
    if (where == 16) // "Let everybody have a go!"
        feed_Boss();
    if (where == 5 || where == 7) // "it stays until it falls: keep three friends beside it!"
        go_For_Boss(3);
    if (has_Lord())
        go_For_Boss(besideLord);
    if (where == 7) // "Whoever your helper wraps in a bubble can stop it: drag that one in front of the sweet!"
        stop_Ball();
    if (where >= 8 && where <= 10) // "Stand where you reach one of them,"
        move_To_Duel();
    const bool isBeach = where == 6;
    const bool isLast = foes.size() == 1 && out.wave == out.waves;
    // Whoever slows goes on doing so.
    const bool isSlowing = where == 14;
    if (!isSlowing && (!isBeach || isLast))
        light_Attacks();
    if (story.get_Level_Completed() >= 1) // "If a thief runs off with it, drag your friend ahead of it!"
        stop_Thief(isLast && where >= 6); // "... the last as big as the bay: follow it round the castle!"
    // "In a level, click the card of a friend on a stump: it can go for thieves first."
    if (story.get_Level_Completed() >= 3 || (where == 3 && known.tries > 1))
        choose_Targets();
}

void beginner::go_For_Boss(std::size_t most) {
    std::erase_if(hunters, [](const critter_Tower* who) { return !who->alive; });
    const auto boss = std::ranges::find_if(foes, [](const critter* foe) { return foe->is_Still(); });
    if (boss == foes.end()) {
        for (critter_Tower* who : hunters) {
            if (has_Lord() && who->inPlay && who->trapped == 0)
                place(*who);
        }
        hunters.clear();
        return;
    }
    std::vector<critter_Tower*> ready = get_Ready();
    std::ranges::stable_sort(ready, std::greater(), [this](const critter_Tower* who) {
        const int attack = who->myProfile.get_Move(who->myProfile.moveSelected);
        return get_Attack_Strength(attack) * (is_Feared(attack, story.currentPlayingLevel) ? 2 : 1);
    });
    for (critter_Tower* who : ready) {
        if (hunters.size() < most && !is_Hunter(who))
            hunters.push_back(who);
    }
    for (critter_Tower* who : hunters) {
        if (!who->inPlay || who->trapped > 0 || !who->currentSpot || reaches(*who->currentSpot, **boss))
            continue;
        for (const auto& one : level->myBattle.get_Spot_List()) {
            if (one->check_Limited(who->myProfile) && reaches(*one, **boss) &&
                std::ranges::find(hunters, one->myCritter) == hunters.end() &&
                level->myBattle.put_In_Spot(*who, *one)) {
                ++out.moves;
                return;
            }
        }
    }
}

void beginner::stop_Thief(bool isLast) {
    for (const critter* foe : foes) {
        // Whoever can be hit from everywhere need not be followed.
        if (!foe->alive || !foe->inPlay || foe->myProfile.canHitMeFromAnyRange || (!foe->myCandy && !isLast))
            continue;
        const point ahead = way_Ahead(*foe).after(60);
        const auto get_Distance = [&ahead](const spot* one) {
            return std::hypot(one->gfx.x - ahead.x, one->gfx.y - ahead.y);
        };
        // Whoever is nearest of those that cannot strike there, and then the next one.
        spot* where = nullptr;
        for (const auto& one : level->myBattle.get_Spot_List()) {
            if (!one->is_Full() && is_In_Reach({one->gfx.x, one->gfx.y}, ahead) &&
                (!where || get_Distance(one.get()) < get_Distance(where)))
                where = one.get();
        }
        if (!where)
            continue;
        critter_Tower* nearest = nullptr;
        for (critter_Tower* who : get_Ready()) {
            if (who->inPlay && who->currentSpot && who->trapped == 0 && !is_Hunter(who) &&
                where->check_Limited(who->myProfile) && !is_In_Reach({who->x, who->y}, ahead) &&
                (!nearest || get_Distance(who->currentSpot) < get_Distance(nearest->currentSpot)))
                nearest = who;
        }
        if (nearest && level->myBattle.put_In_Spot(*nearest, *where)) {
            ++out.moves;
            return;
        }
    }
}

void beginner::light_Attacks() {
    const int where = story.get_Story_Level();
    const party_rule rule = levelUtility::get_Party_Rule(story);
    for (critter_Tower* who : get_Ready()) {
        const profile_critter& record = who->myProfile;
        const auto rate = [&](int slot) {
            const int attack = record.get_Move(slot);
            if (rule.asks_For(attack))
                return 100;
            const int strength = get_Attack_Strength(attack);
            return strength * (is_Feared(attack, where) ? 2 : 1);
        };
        int best = record.moveSelected;
        for (int slot = 1; slot <= 4; ++slot) {
            if (rate(slot) > rate(best))
                best = slot;
        }
        if (best == record.moveSelected)
            continue;
        key(static_cast<int>('1' + (std::ranges::find(story.partyList, &record) - story.partyList.begin())));
        key("ZXCV"[best - 1]);
        ++out.switches;
    }
}

double beginner::get_Duel(const spot& from, const critter& who) const {
    double best = 0;
    const int attack = who.myProfile.get_Move(who.myProfile.moveSelected);
    for (const critter* foe : foes) {
        if (!foe->alive || !foe->is_Still() || !reaches(from, *foe))
            continue;
        best = std::max(best, get_Effectiveness(get_Attack_Type(attack), get_Look(*foe)));
    }
    return best;
}

void beginner::throw_Ball() {
    const auto isTired = [](const critter* foe) {
        return foe->is_There() && foe->weakened && foe->myProfile.canCapture;
    };
    auto wanted = std::ranges::find_if(foes, [&](const critter* foe) { return isTired(foe) && foe->myCandy; });
    if (wanted == foes.end())
        wanted = std::ranges::find_if(foes, isTired);
    if (wanted == foes.end())
        return;
    ++out.catches;
    level->capture_Critter(**wanted);
}

void beginner::dodge() {
    if (story.get_Level_Completed() < 2)
        return;
    // "It throws burning stones at where you are. So be somewhere else!"
    if (story.get_Story_Level() >= 8) {
        hand::dodge();
        return;
    }
    // "A beam flies to the ring: all near its way go onto the grass, its wearer last!"
    const bool isBeam = story.get_Story_Level() == 5;
    for (critter_Tower* who : get_Ready()) {
        if (who->find_Effect<effects>("lockName")) {
            if (!ringed.insert(who).second || !isBeam || !who->inPlay || who->trapped > 0)
                continue;
            level->myBattle.remove_Tower_From_Level(*who);
            ++out.moves;
        } else if (ringed.erase(who) > 0 && who->inPlay) {
            place(*who);
        }
    }
}

bool beginner::is_Told_To_See_Roads() const {
    if (story.playingTrainingLevel)
        return false;
    switch (story.currentPlayingLevel) {
    case 11: // "Stand in the heart of the tangle. It sees four roads at once."
    case 12: // "... stand beside the middle road!"
    case 14: // "Stand in the middle of the slalom: everybody passes there four times!"
    case 19: // "Stand between the loops in the middle!"
        return true;
    case 15: // "Where the road turns back you strike twice."
        return known.tries > 0;
    default:
        return false;
    }
}

void beginner::place(critter_Tower& who) {
    if (distances.empty()) {
        for (const auto& one : level->myBattle.get_Spot_List()) {
            double& nearest = distances.try_emplace(one.get(), 1e9).first->second;
            for (const walk_points& road : get_Roads()) {
                for (std::size_t i = 0; i + 1 < road.size(); ++i) {
                    for (double t = 0; t <= 1; t += 0.05)
                        nearest = std::min(nearest, std::hypot(std::lerp(road[i].x, road[i + 1].x, t) - one->gfx.x,
                                                               std::lerp(road[i].y, road[i + 1].y, t) - one->gfx.y));
                }
            }
            double sweet = 1e9;
            for (const candy* guarded : level->myBattle.get_Candy_List())
                sweet = std::min(sweet, std::hypot(guarded->gfx.x - one->gfx.x, guarded->gfx.y - one->gfx.y));
            nearest += sweet;
        }
    }
    const bool seesRoads = is_Told_To_See_Roads();
    if (seesRoads && coverage.empty())
        coverage = get_Coverage();
    // The eye does not measure.
    spot* best = nullptr;
    double least = 1e12;
    for (const auto& one : level->myBattle.get_Spot_List()) {
        const double away = seesRoads ? 1e4 / (100 + coverage[one.get()]) : distances[one.get()];
        const double seen = away * Rndm::Float(0.8, 1.2);
        if (!one->is_Full() && one->check_Limited(who.myProfile) && seen < least) {
            least = seen;
            best = one.get();
        }
    }
    if (best && level->myBattle.put_In_Spot(who, *best))
        ++out.moves;
}
