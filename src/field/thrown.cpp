/*
 * Flies a thrown object to a place or after a critter and takes a share of life from those it
 * touches. run() moves it first and then decides whether it ends; onCollision() reads the step and
 * the time it has lain to tell whether it may hurt yet. Function members let the sender replace
 * the damage or the whole hit.
 */
#include "field/thrown.h"

#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/formulas.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace {
constexpr double growth = 0.01;
constexpr double fullSize = 2.5;
} // namespace

// Keeps a reference to the row, not a copy, so the row has to outlive the object.
path_effect_thrown::path_effect_thrown(const thrown_row& what, critter& user, attack& by, point to, critter* aimedAt)
    : path_effect(user.myLevel, new_Clip(what.clip), -1, &user), row(what), whichAttack(by.shared_from_this()),
      goal(to), target(aimedAt), speed(what.speed) {
    const point from = user.get_Place();
    x = from.x;
    y = from.y;
    scaleX = scaleY = row.scale;
    affectTower = affectTowerOnly = true;
}

bool path_effect_thrown::run() {
    // Whoever left is sought where it was last seen.
    if (row.chases && target)
        goal = target->get_Place();
    const double across = goal.x - x;
    const double down = goal.y - y;
    const double way = std::hypot(across, down);
    // Also true at a distance of 0, which keeps that out of the division below. With 30 across, 40
    // down and speed 5, the step is 3 and 4.
    const bool arrived = way <= speed;
    x = arrived ? goal.x : x + across / way * speed;
    y = arrived ? goal.y : y + down / way * speed;
    speed = std::min(speed + row.gain, row.top);
    // Drawn heading right.
    if (effectGfx && !row.grows && way > 0)
        effectGfx->rotation = std::atan2(down, across) * 180 / std::numbers::pi;
    if (row.grows)
        scaleX = scaleY = std::min(scaleX + growth, fullSize);
    if (step >= row.armedAt && snatches && snatches(*this)) {
        remove_Me();
        return false;
    }
    lain += arrived;
    // With lies 3 it ends in its fourth update at the goal, with 0 in the first. A chaser stays
    // until its target is out of play.
    if (arrived && lain > row.lies && (!row.chases || !target->inPlay)) {
        remove_Me();
        return false;
    }
    return path_effect::run();
}

int path_effect_thrown::get_Damage(critter& who) {
    if (figure)
        return figure(who);
    double share = row.share;
    if (row.resisted >= 0) {
        const double effectiveness = whichAttack->check_Weakness(whichAttack->myType, who);
        if (effectiveness == 0)
            share = row.immune;
        else if (effectiveness < 1)
            share = row.resisted;
    }
    return to_Int(who.totalLife * share);
}

void path_effect_thrown::onCollision(critter& who) {
    if (step < row.armedAt || (row.lies > 0 && lain == 0) || (row.onlyTarget && &who != target))
        return;
    if (strike) {
        // Takes the place of the key check and the hit effect too, so it is called at each touch
        // that gets this far.
        strike(who);
    } else if (!who.find_Effect<effects_wTimer>(row.hitKey)) {
        who.new_Hit_Me(*moveUser);
        who.take_Damage(moveUser, get_Damage(who), new_Hit_Effect(who, row.hitKey),
                        std::numeric_limits<double>::quiet_NaN(), whichAttack.get(), false, false);
    }
    if (row.once)
        remove_Me();
}

void path_effect_thrown::remove_Me() {
    // While atEnd runs, removed is still false, so atEnd must not call remove_Me() itself, or the
    // two would call each other without end.
    if (!removed && atEnd)
        atEnd();
    path_effect::remove_Me();
}
