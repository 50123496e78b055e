/*
 * Decides which spot each of the player's critters stands on. Spots are judged by the length of
 * road in reach, by where the foes will soon be, and by the damage a critter does to foes that
 * stand still. move_One rebuilds ways first, and rate_Spot reads them, also for callers that come
 * later, such as place_Waiting. choose_Hunters and stop_Ball set aside critters in hunters and
 * guard, which move_One then leaves alone. Moves that succeed are counted in out.moves.
 */
#include "battle/effects.h"
#include "field/field_object.h"
#include "hand.h"

#include <cmath>
#include <functional>
#include <string>

// Keeps up to the wanted number of critters on the first foe that stands still. Hunters chosen
// earlier stay, and the strongest of the others fill the gaps. The list is emptied when no such
// foe is there or when it is the only foe.
void hand::choose_Hunters() {
    // The dead go first, so that their places in the count are free again.
    std::erase_if(hunters, [](const critter_Tower* who) { return !who->alive; });
    const auto boss = std::ranges::find_if(foes, [](const critter* foe) { return foe->is_Still(); });
    const int most = has_Lord() ? besideLord : how.hunters;
    if (most == 0 || boss == foes.end() || std::ssize(foes) < 2) {
        hunters.clear();
        return;
    }
    const std::map<std::vector<int>, double> aim = {{get_Look(**boss), 1}};
    const auto rate = [&](const critter_Tower* who) {
        double best = 0;
        for (int slot = 1; slot <= 4; ++slot)
            best = std::max(best, rate_Attack(who->myProfile, who->myProfile.get_Move(slot), aim, attacks, 1));
        return best;
    };
    std::vector<critter_Tower*> ready = get_Ready();
    std::ranges::sort(ready, std::greater(), rate);
    for (critter_Tower* who : ready) {
        if (std::ssize(hunters) < most && !is_Hunter(who))
            hunters.push_back(who);
    }
    // Everybody whose place reaches it has found it; the others go there.
    for (critter_Tower* who : hunters) {
        const auto hits = [&](const spot& where) { return reaches(where, **boss); };
        if (who == guard || who->trapped > 0 || (who->currentSpot && hits(*who->currentSpot)))
            continue;
        for (const auto& one : level->myBattle.get_Spot_List()) {
            // A spot held by another hunter is left to it, while one held by anybody else may be
            // taken.
            const bool isOthers = one->is_Full() && std::ranges::any_of(hunters, [&](const critter_Tower* other) {
                                      return other == one->myCritter;
                                  });
            if (!one->check_Limited(who->myProfile) || !hits(*one) || isOthers || is_Hot(*one))
                continue;
            if (level->myBattle.put_In_Spot(*who, *one)) {
                ++out.moves;
                // One spot is enough for this hunter; the next one may still move in the same
                // call.
                break;
            }
        }
    }
}

// An empty list of spots means that the foe can be hit from all of them. Otherwise a square
// reaching REACH to each side of the spot has to overlap the body; edges that merely touch do not
// count.
bool hand::reaches(const spot& from, const critter& foe) {
    const std::vector<int>& spots = foe.myProfile.canHitMeFromAnyRangeInTheseSpots;
    if (foe.myProfile.canHitMeFromAnyRange &&
        (spots.empty() || std::ranges::find(spots, from.get_Spot_Number()) != spots.end()))
        return true;
    const rect body = foe.get_Body();
    return from.gfx.x + critter::REACH > body.x && from.gfx.x - critter::REACH < body.x + body.width &&
           from.gfx.y + critter::REACH > body.y && from.gfx.y - critter::REACH < body.y + body.height;
}

// Gives the best damage of the four moves against a still foe in reach, or 0 when there is none.
// With a focus set, other foes count a tenth: 30 against another is worth 3 and loses to 5 against
// the focus.
double hand::get_Duel(const spot& from, const critter& who) const {
    double best = 0;
    for (const critter* foe : foes) {
        if (!foe->alive || !foe->is_Still() || !reaches(from, *foe))
            continue;
        const std::map<std::vector<int>, double> aim = {{get_Look(*foe), 1}};
        const double patience = foe == focus || !focus ? 1 : 0.1;
        for (int slot = 1; slot <= 4; ++slot)
            best = std::max(best, patience * rate_Attack(who.myProfile, who.myProfile.get_Move(slot), aim, attacks, 1));
    }
    return best;
}

// Picks the foe that would fall soonest if everybody ready used the best move on it. With 300 life
// against 10 of damage a foe lasts 30 and goes before one with 200 life against 4, which lasts 50.
void hand::choose_Focus() {
    focus = nullptr;
    // One of the three ways of playing; without a crowd they differ in nothing else.
    if (!isDuelNow || how.number != 1)
        return;
    double soonest = 1e12;
    for (const critter* foe : foes) {
        const std::map<std::vector<int>, double> aim = {{get_Look(*foe), 1}};
        // Keeps the division below possible when no attack does anything to this foe.
        double all = 0.01;
        for (const critter_Tower* who : get_Ready()) {
            double best = 0;
            for (int slot = 1; slot <= 4; ++slot)
                best = std::max(best, rate_Attack(who->myProfile, who->myProfile.get_Move(slot), aim, attacks, 1));
            all += best;
        }
        if (foe->life / all < soonest) {
            soonest = foe->life / all;
            focus = foe;
        }
    }
}

double hand::get_Strength(const critter_Tower& who) const {
    double best = 0;
    for (int slot = 1; slot <= 4; ++slot)
        best = std::max(best, rate_Attack(who.myProfile, who.myProfile.get_Move(slot), known.types, attacks,
                                          known.is_Duel() ? 1 : known.crowd));
    return best;
}

// Collects the roads from the names of the map's items, each road once, with its points in order
// of index because get_Coverage joins neighbours.
std::vector<walk_points> hand::get_Roads() const {
    std::vector<std::string> names;
    for (const node* child : level->get_BG()->get_Children()) {
        const std::string& name = child->name;
        if (name.empty() || name.front() != 'w')
            continue;
        // Takes what stands between the w and the first underscore: wp_0_right_right gives p. A
        // name without an underscore gives all that follows the w.
        const std::string path = name.substr(1, name.find('_') - 1);
        if (std::ranges::find(names, path) == names.end())
            names.push_back(path);
    }
    std::vector<walk_points> roads;
    for (const std::string& name : names) {
        roads.push_back(level->myBattle.get_Walk_Points(name));
        std::ranges::sort(roads.back(), {}, &walk_point::index);
    }
    return roads;
}

// Estimates how much road each spot has in reach by testing a point every 10 along each stretch
// and adding 10 for a hit. A stretch of 800 gives 80 points; with 25 of them in reach a spot gets
// 250. Spots that reach nothing have no entry.
std::map<const spot*, double> hand::get_Coverage() const {
    std::map<const spot*, double> covered;
    for (const walk_points& points : get_Roads()) {
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            const double length = std::hypot(points[i + 1].x - points[i].x, points[i + 1].y - points[i].y);
            if (points.size() == 2 && length < 50)
                continue;
            // A stretch of length 0 never enters the loop, so t / length is not worked out for it.
            for (double t = 0; t < length; t += 10) {
                const point at{points[i].x + (points[i + 1].x - points[i].x) * t / length,
                               points[i].y + (points[i + 1].y - points[i].y) * t / length};
                for (const auto& one : level->myBattle.get_Spot_List()) {
                    if (is_In_Reach({one->gfx.x, one->gfx.y}, at))
                        covered[one.get()] += 10;
                }
            }
        }
    }
    return covered;
}

// Sends in everybody who is not in play, the strongest choosing first. Fullness is asked anew for
// each, so a spot just taken drops out for the next.
void hand::place_Waiting() {
    std::vector<critter_Tower*> waiting = get_Ready();
    std::erase_if(waiting, [](const critter_Tower* who) { return who->inPlay; });
    if (waiting.empty())
        return;
    // The roads are measured once and the result is kept as long as it is not empty.
    if (coverage.empty())
        coverage = get_Coverage();
    std::ranges::sort(waiting, std::greater(), [this](const critter_Tower* who) { return get_Strength(*who); });
    for (critter_Tower* who : waiting) {
        spot* best = nullptr;
        // Starts below 0 so that a spot worth nothing is still better than staying out.
        double most = -1;
        for (const auto& one : level->myBattle.get_Spot_List()) {
            if (one->is_Full() || !one->check_Limited(who->myProfile))
                continue;
            // With 400 for each point of rating, a spot with 300 of road and a rating of 0.5 gets
            // 500 and beats one with 450 of road and no foe coming.
            const double worth = coverage[one.get()] + 400 * rate_Spot(*one);
            if (worth > most) {
                most = worth;
                best = one.get();
            }
        }
        if (best && level->myBattle.put_In_Spot(*who, *best))
            ++out.moves;
    }
}

// Says how urgent a foe is. One that carries candy gets 4, or 9 when it needs fewer than 200
// updates to the end of its way: 300 left at speed 2 takes 150 and gives 9, at speed 1 it gives 4.
// Others count more when candy that is still free lies less than 250 ahead.
double hand::get_Weight(const critter& foe, const way_Ahead& way) const {
    if (foe.is_Still())
        return 0.7;
    if (foe.myCandy) {
        const double left = way.length() / std::max(0.1, way.get_Speed());
        return left < 200 ? 9 : 4;
    }
    double nearest = 1e9;
    for (const candy* one : level->myBattle.get_Candy_List()) {
        if (one->taken || one->captured)
            continue;
        const double far = way.distance_To({one->gfx.x, one->gfx.y});
        if (far >= 0)
            nearest = std::min(nearest, far);
    }
    // Still near the starting value, so no free candy lies on the way of this foe.
    if (nearest > 1e8)
        return foe.myProfile.freeRoam ? 0.25 : 0.8;
    return nearest < 250 ? 2 : 1;
}

// Looks at five moments, 0 to 80 updates ahead, and adds a fifth of a foe's weight for each at
// which it is in reach. A foe of weight 9 in reach at three of them adds 5.4.
double hand::rate_Spot(const spot& where) const {
    double sum = 0;
    const point here{where.gfx.x, where.gfx.y};
    for (const auto& [way, weight] : ways) {
        constexpr int steps = 5;
        constexpr double ahead = 20;
        for (int i = 0; i < steps; ++i)
            sum += is_In_Reach(here, way.after(i * ahead)) ? weight / steps : 0;
    }
    return sum;
}

// The caller has to make sure that who stands on a spot, as move_One does just before it asks.
bool hand::is_Guest(const critter_Tower* who) const {
    return story.get_Story_Level() == 16 && who->currentSpot->get_Spot_Number() == 3 && who->get_Stage(STAT_ATTACK) < 3;
}

// Keeps a critter on spot 3 until its attack stage is 3, then sends the strongest one that has not
// got there yet. is_Guest uses the same spot and stage, so move_One does not pull the guest away
// in between.
void hand::feed_Boss() {
    constexpr int table = 3;
    constexpr int strong = 3;
    const auto where = std::ranges::find(level->myBattle.get_Spot_List(), table,
                                         [](const auto& one) { return one->get_Spot_Number(); });
    if (where == level->myBattle.get_Spot_List().end())
        return;
    const auto isFed = [](const critter_Tower* who) { return who->get_Stage(STAT_ATTACK) >= strong; };
    critter_Tower* guest = nullptr;
    for (critter_Tower* who : get_Ready()) {
        if (who->currentSpot == where->get())
            guest = who;
    }
    // The guest is not done yet, so nobody takes its place.
    if (guest && !isFed(guest))
        return;
    critter_Tower* next = nullptr;
    for (critter_Tower* who : get_Ready()) {
        if (who->inPlay && who->currentSpot && who->trapped == 0 && !isFed(who) &&
            (!next || get_Strength(*who) > get_Strength(*next)))
            next = who;
    }
    if (next && level->myBattle.put_In_Spot(*next, **where))
        ++out.moves;
}

// Chooses the guard anew in each call: a critter with ballProtection, sent to the spot nearest to
// the ball's goal. One that stands there already is kept without a move.
void hand::stop_Ball() {
    // Without an aimed ball nobody stays guard, and dodge and move_One may move that critter
    // again.
    guard = nullptr;
    const auto isAimed = [](const path_effect& which) {
        const auto* const object = dynamic_cast<const path_effect_object*>(&which);
        return object && object->row.aim;
    };
    const auto* const ball = dynamic_cast<const path_effect_object*>(level->myBattle.find_Path_Effect(isAimed));
    if (!ball)
        return;
    const auto& spots = level->myBattle.get_Spot_List();
    const auto front = std::ranges::min_element(spots, {}, [ball](const auto& one) {
        return std::hypot(one->gfx.x - ball->goal.x, one->gfx.y - ball->goal.y);
    });
    for (critter_Tower* who : get_Ready()) {
        if (!who->inPlay || who->trapped > 0 || !who->find_Effect<effects_simple_ani>("ballProtection"))
            continue;
        if (who->currentSpot == front->get()) {
            guard = who;
            return;
        }
        // A hunter is guard only until another candidate turns up.
        if (!guard || is_Hunter(guard))
            guard = who;
    }
    if (guard && level->myBattle.put_In_Spot(*guard, **front))
        ++out.moves;
}

// Makes the first move that brings a critter clearly more damage on the still foes. From 10 a spot
// must offer 13.01, so small differences do not send anybody to and fro; from 0 it must offer at
// least 0.01. The limit of 400 also shuts out the places beside a thrower, which count as 270.
bool hand::move_To_Duel() {
    for (critter_Tower* who : get_Ready()) {
        if (!who->inPlay || !who->currentSpot || who->trapped > 0)
            continue;
        const double now = get_Duel(*who->currentSpot, *who);
        for (const auto& one : level->myBattle.get_Spot_List()) {
            if (one->is_Full() || !one->check_Limited(who->myProfile) || get_Danger(*one, who) < 400 ||
                get_Duel(*one, *who) < now * 1.3 + 0.01)
                continue;
            if (level->myBattle.put_In_Spot(*who, *one)) {
                ++out.moves;
                return true;
            }
        }
    }
    return false;
}

// Makes at most one move: in a duel the one that move_To_Duel finds, otherwise the one with the
// greatest gain for the whole team.
bool hand::move_One() {
    ways.clear();
    for (const critter* foe : foes) {
        if (!foe->inPlay || !foe->alive || foe->myProfile.cantSelect > 0)
            continue;
        const way_Ahead way(*foe);
        const double weight = get_Weight(*foe, way);
        // A player who does not follow the crowd still reacts to foes that carry candy, whose
        // weight is 4 or 9, and to those that stand still.
        if (!how.follows && weight < 4 && !foe->is_Still())
            continue;
        ways.push_back({way, weight});
    }
    if (isDuelNow && move_To_Duel())
        return true;
    if (ways.empty() || isDuelNow)
        return false;
    struct {
        critter_Tower* who = nullptr;
        spot* to = nullptr;
        double gain = 0;
    } best;
    // Ratings do not depend on the critter, so each spot is rated once for all of them.
    std::map<const spot*, double> worth;
    for (const auto& one : level->myBattle.get_Spot_List())
        worth[one.get()] = rate_Spot(*one);
    for (critter_Tower* who : get_Ready()) {
        if (!who->inPlay || !who->currentSpot || who->trapped > 0 || is_Hunter(who) || is_Guest(who) || who == guard)
            continue;
        const double now = worth[who->currentSpot];
        const double power = get_Strength(*who);
        for (const auto& one : level->myBattle.get_Spot_List()) {
            if (one->is_Full() || !one->check_Limited(who->myProfile) || is_Hot(*one))
                continue;
            // The new spot must beat the old by a quarter and 0.6 more. From 2, a spot with 4
            // leaves 4 - 2.5 - 0.6 = 0.9 to multiply by the strength, while one with 3 falls below
            // 0 and is never chosen.
            const double gain = (worth[one.get()] - now * 1.25 - 0.6) * power;
            if (gain > best.gain)
                best = {who, one.get(), gain};
        }
    }
    if (!best.who || !level->myBattle.put_In_Spot(*best.who, *best.to))
        return false;
    ++out.moves;
    return true;
}
