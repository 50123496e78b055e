/*
 * Keeps the player's critters out of the way of things that fly or lie about on the battlefield.
 * watch_Objects matches the effects it finds now against those of the last look and so learns the
 * place, direction and width of each; dodge turns these into distances through get_Danger. It
 * therefore acts on what the last watch_Objects left in objects and throwers. A call of dodge
 * makes at most one move, and run_Away picks the refuge by weighing danger against the roads and
 * duel foes in reach there.
 */
#include "battle/effects.h"
#include "battle/path_effect.h"
#include "hand.h"

#include <cmath>

namespace {

/// The player looks at them in every second tick, at speed 4.
constexpr int updatesBetween = 8;

/// Flies or lies about and can hurt the party.
bool is_Danger(const path_effect& which) {
    // What fills the field cannot be dodged.
    constexpr double widest = 300;
    // An effect without a user does not count as ours, so it can still be a danger.
    const bool isOurs = which.moveUser && !which.myLevel.is_Enemy(*which.moveUser);
    return which.affectTower && !isOurs && which.get_Gfx() && which.get_Body().width < widest;
}

} // namespace

// Tells the kind of object by the name of its clip. An object that is not in the table leaves seen
// untouched.
void hand::know_Look(seen_object& seen, const path_effect& which) {
    static constexpr struct {
        const char* clip;
        const char* potion;
        bool chases;
    } looks[] = {{"do_rock_big", "resistRock", true},
                 {"do_ice_rock_big", "resistIce", true},
                 {"do_rock_ground_rotate", "resistGround", false},
                 {"do_rock_poison_rotate", "resistPoison", false},
                 {"do_rock_steel_rotate", "resistSteel", false}};
    if (!which.get_Gfx() || !which.get_Gfx()->get_Art())
        return;
    for (const auto& one : looks) {
        if (which.get_Gfx()->get_Art()->name == one.clip) {
            seen.potion = one.potion;
            seen.chases = one.chases;
        }
    }
}

void hand::watch_Objects() {
    std::vector<const path_effect*> found;
    level->myBattle.find_Path_Effect([&found](const path_effect& which) {
        if (is_Danger(which))
            found.push_back(&which);
        // Claiming no match lets the search go on to the other effects instead of ending at the
        // first.
        return false;
    });
    for (auto& [which, seen] : objects)
        seen.isThere = false;
    for (const path_effect* which : found) {
        auto known = std::ranges::find(objects, which, &std::pair<const path_effect*, seen_object>::first);
        // A new one may lie in memory where another one has ended since the last look.
        if (known != objects.end() && which->step <= updatesBetween) {
            // If the old entry stayed, the newcomer's way would be measured from where the other
            // one was last seen.
            objects.erase(known);
            known = objects.end();
        }
        if (known == objects.end())
            known = objects.insert(known, {which, {}});
        seen_object& seen = known->second;
        const point now{which->x, which->y};
        // A direction takes two looks. The way is what was covered between them, not a speed per
        // update.
        if (seen.looks == 0)
            know_Look(seen, *which);
        else
            seen.way = {now.x - seen.at.x, now.y - seen.at.y};
        seen.at = now;
        seen.isThere = true;
        seen.width = std::max(seen.width, which->get_Body().width / 2);
        // looks is raised only below, so 1 means the second look, and an object passes its place
        // on just once.
        if (seen.potion && seen.looks == 1)
            remember_Thrower(seen);
        ++seen.looks;
    }
    std::erase_if(objects, [](const auto& entry) { return !entry.second.isThere; });
}

// Keeps one entry for each potion: a later rock of the same kind moves the place and can only
// widen it.
void hand::remember_Thrower(const seen_object& thrown) {
    for (seen_object& one : throwers) {
        if (one.potion == thrown.potion) {
            one.at = thrown.at;
            one.width = std::max(one.width, thrown.width);
            return;
        }
    }
    throwers.push_back(thrown);
}

bool hand::is_Beside_Thrower(const spot& where, const critter* who) const {
    const double half = who && who->myGfx ? who->get_Body().width / 2 : 22;
    return std::ranges::any_of(throwers, [&](const seen_object& one) {
        return !is_Immune(who, one) && std::abs(one.at.x - where.gfx.x) < one.width + half &&
               std::abs(one.at.y - where.gfx.y) < one.width + half;
    });
}

bool hand::is_Immune(const critter* who, const seen_object& to) {
    return who && to.potion && who->find_Effect<effects_stamp>(to.potion);
}

// Gives the distance the object still has to go before it touches who: 0 when they touch already,
// 1e9 when it will miss. The offset is split into a part along the way and a part beside it. An
// object of half width 20 with way (10, 0) and a critter without a drawing at (100, 5) from it
// make a width of 10 + 20 + 22 = 52; 5 beside is a hit, and 100 - 52 leaves 48.
double hand::get_Danger(point where, const seen_object& from, const critter* who) {
    const double x = where.x - from.at.x;
    const double y = where.y - from.at.y;
    const double far = std::hypot(x, y);
    const double step = std::hypot(from.way.x, from.way.y);
    const double width = 10 + from.width + (who && who->myGfx ? who->get_Body().width / 2 : 22);
    if (far < width)
        return 0;
    // Without a clear direction nothing can be foretold, and a step of 0 would divide by zero
    // below.
    if (step < 0.3 || from.looks < 2)
        return 1e9;
    const double along = (x * from.way.x + y * from.way.y) / step;
    const double beside = std::abs(x * from.way.y - y * from.way.x) / step;
    return along > 0 && beside < width ? along - width : 1e9;
}

// The neighbourhood of a thrower counts as 270. run_Away asks for 40 more than the present danger,
// so it accepts such a spot from somebody hit in 100 but not from somebody hit in 250.
double hand::get_Danger(const spot& where, const critter* who) const {
    double nearest = is_Beside_Thrower(where, who) ? 270 : 1e9;
    for (const auto& [which, seen] : objects) {
        if (!is_Immune(who, seen))
            nearest = std::min(nearest, get_Danger({where.gfx.x, where.gfx.y}, seen, who));
    }
    return nearest;
}

// Takes one critter off the field in each call while the burst lasts. It answers true even when
// nobody is left to take off, so that dodge does nothing else meanwhile.
bool hand::hide_From_Burst() {
    constexpr int burster = 323;
    const critter_list all = level->myBattle.get_Enemy_List();
    isBursting = story.get_Story_Level() == 13 && std::ranges::any_of(all, [](const critter* foe) {
                     return foe->myProfile.num == burster && foe->myProfile.cantSelect > 0;
                 });
    if (!isBursting)
        return false;
    for (critter_Tower* who : get_Ready()) {
        if (who->inPlay && who->trapped == 0 && who->specialTrapped == 0) {
            level->myBattle.remove_Tower_From_Level(*who);
            ++out.moves;
            return true;
        }
    }
    return true;
}

void hand::dodge() {
    if (hide_From_Burst())
        return;
    // Comes before the check for objects, since a remembered thrower matters with nothing in the
    // air. With 270 handed over, a refuge needs at least 310, which rules out the places beside a
    // thrower.
    for (critter_Tower* one : get_Ready()) {
        if (one->inPlay && one->currentSpot && one->trapped == 0 && is_Beside_Thrower(*one->currentSpot, one) &&
            run_Away(*one, 270))
            return;
    }
    if (objects.empty())
        return;
    struct threat {
        double soon;
        critter_Tower* who;
        seen_object* which;
    };
    std::vector<threat> threats;
    for (critter_Tower* one : get_Ready()) {
        if (!one->inPlay || !one->currentSpot || one->trapped > 0 || one == guard)
            continue;
        for (auto& [which, seen] : objects) {
            const double soon = get_Danger({one->currentSpot->gfx.x, one->currentSpot->gfx.y}, seen, one);
            if (soon < 260 && !is_Immune(one, seen))
                threats.push_back({soon, one, &seen});
        }
    }
    // The nearest hit comes first, and equal ones keep the order of get_Ready.
    std::ranges::stable_sort(threats, {}, &threat::soon);
    for (const threat& next : threats) {
        // What has been fled from twice follows its victim.
        seen_object& from = *next.which;
        if (!from.chases && from.fled < 3 && run_Away(*next.who, next.soon)) {
            ++from.fled;
            return;
        }
        if (from.potion) {
            // Somebody who wears the potion against it changes places with its victim in the last moment.
            critter_Tower* taker = nullptr;
            for (critter_Tower* other : get_Ready()) {
                if (other != next.who && other->inPlay && other->currentSpot && is_Immune(other, from))
                    taker = other;
            }
            if (taker) {
                // Until the object is within 12 the victim waits, and the next threat gets its
                // turn.
                if (next.soon > 12)
                    continue;
                if (level->myBattle.put_In_Spot(*next.who, *taker->currentSpot)) {
                    ++out.moves;
                    ++out.dodges;
                    return;
                }
            }
        }
        // Left for those that nobody could take over; this flight is not counted in fled.
        if (run_Away(*next.who, next.soon))
            return;
    }
}

// Moves who to the best free spot that is at least 40 less in danger than soon, and answers false
// when there is none or the move is refused. Danger counts up to 1000, the foes on their ways up
// to 100 and the duel up to 900. A spot out of all danger with a rating of 2 and half the
// strongest duel gets 1000 + 40 + 450 = 1490.
bool hand::run_Away(critter_Tower& who, double soon) {
    spot* best = nullptr;
    double most = 0;
    // Starts above 0 because the duel part is divided by it, even when no still foe is in reach.
    double strongest = 0.001;
    for (const auto& one : level->myBattle.get_Spot_List())
        strongest = std::max(strongest, get_Duel(*one, who));
    for (const auto& one : level->myBattle.get_Spot_List()) {
        if (one->is_Full() || !one->check_Limited(who.myProfile))
            continue;
        const double danger = std::min(get_Danger(*one, &who), 1000.0);
        if (danger < soon + 40)
            continue;
        const double worth = danger + 20 * std::min(5.0, rate_Spot(*one)) + 900 * get_Duel(*one, who) / strongest;
        if (worth > most) {
            most = worth;
            best = one.get();
        }
    }
    if (!best || !level->myBattle.put_In_Spot(who, *best))
        return false;
    ++out.moves;
    ++out.dodges;
    return true;
}
