/*
 * Moves two kinds of shot that hurt opponents: one flies straight on until it is too far from its
 * start, the other turns toward one critter as it goes and ends at its first hit or just after it
 * has caught up. The straight one needs its picture flags set before launch(), which reads them
 * and fixes start and speed for run(). Its repeated touches are weighed by
 * get_Target_Percentage().
 */
#include "field/field_projectile.h"

#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double farSideways = 900;
constexpr double farUpDown = 580;
constexpr double homingShare = 0.6;
} // namespace

path_effect_projectile::path_effect_projectile(critter& user, attack& by, std::unique_ptr<clip> picture)
    : path_effect(user.myLevel, std::move(picture), -1, &user), whichAttack(by.shared_from_this()),
      attackName("shot_hit_" + std::to_string(by.num)) {
    touch_Opponents();
}

void path_effect_projectile::launch(point goal, double vel, double angleChange) {
    initial = {moveUser->x, moveUser->y};
    x = initial.x;
    y = initial.y;
    const double heading = std::atan2(goal.y - y, goal.x - x) + angleChange * std::numbers::pi / 180;
    xSpeed = vel * std::cos(heading);
    ySpeed = vel * std::sin(heading);
    if (!isCritterGfx)
        effectGfx->stop_At(1);
    if (effectNeedRotation) {
        effectGfx->rotation = heading * 180 / std::numbers::pi;
        // Turned to the left, the picture would stand on its head, and mirroring it sets it
        // upright. Another launch to the left would mirror it back, so launch a shot once.
        if (isCritterGfx && xSpeed < 0)
            effectGfx->scaleY = -effectGfx->scaleY;
    }
}

bool path_effect_projectile::run() {
    if (std::abs(x - initial.x) > farSideways || std::abs(y - initial.y) > farUpDown) {
        remove_Me();
        return true;
    }
    if (!isCritterGfx && effectGfx->get_Frame() < effectGfx->get_Total_Frames())
        effectGfx->step();
    x += xSpeed;
    y += ySpeed;
    return true;
}

double path_effect_projectile::get_Target_Percentage(critter& who) {
    // One count for all victims together: 1, 0.9, 0.8 and so on down to 0.1, where it stays.
    if (fades) {
        const double now = tenths / 10.0;
        tenths = std::max(tenths - 1, 1);
        return now;
    }
    const auto touched = std::ranges::find(targetList, &who, &std::pair<critter*, int>::first);
    if (touched == targetList.end()) {
        targetList.emplace_back(&who, 1);
        return 1;
    }
    // Compares the old count and then raises it: 1 gives a quarter, 2 or more gives nothing.
    return touched->second++ == 1 ? 0.25 : 0;
}

void path_effect_projectile::onCollision(critter& who) {
    // Has to come before the share is asked, since get_Target_Percentage() counts each call as a
    // touch: the updates in which the first hit still shows would use up the quarter.
    if (who.find_Effect<effects_wTimer>(attackName))
        return;
    const double share = get_Target_Percentage(who);
    if (share == 0)
        return;
    const int damage = figure ? figure(who) : whichAttack->get_Damage(who);
    who.new_Hit_Me(*moveUser);
    who.take_Damage(moveUser, to_Int(damage * share), new_Hit_Effect(who, attackName), whichAttack->attackType,
                    whichAttack.get(), whichAttack->isCrit);
    // Gets the damage before the share: when 80 is cut to 20 at the second touch, this is still
    // given 80.
    if (payload)
        payload(who, damage);
}

path_effect_homing_projectile::path_effect_homing_projectile(critter& user, attack& by, critter& chased,
                                                             std::unique_ptr<clip> picture,
                                                             std::unique_ptr<clip> lockOn)
    : path_effect(user.myLevel, std::move(picture), -1, &user), whichAttack(by.shared_from_this()), target(chased) {
    touch_Opponents();
    auto mark = std::make_unique<effects_simple_ani>(target, std::move(lockOn));
    mark->myType = "homing_lock";
    target.add_Effect(std::move(mark));
}

bool path_effect_homing_projectile::run() {
    // Ends one update after it has reached the target, so that a touch at that place can still
    // strike.
    if (reachedSpot)
        remove_Me();
    else
        run_Projectile();
    return true;
}

void path_effect_homing_projectile::run_Projectile() {
    const bool thereX = std::abs(x - target.x) < vel;
    const bool thereY = std::abs(y - target.y) < vel;
    if (thereX)
        x = target.x;
    if (thereY)
        y = target.y;
    if (thereX && thereY) {
        reachedSpot = true;
    } else {
        const double heading = std::atan2(target.y - y, target.x - x);
        effectGfx->rotation = heading * 180 / std::numbers::pi;
        x += vel * std::cos(heading);
        y += vel * std::sin(heading);
    }
    // Has no upper limit: from 1 it takes 200 updates to reach 2.
    vel += 0.005;
}

void path_effect_homing_projectile::onCollision(critter& who) {
    who.take_Damage(moveUser, to_Int(who.totalLife * homingShare), new_Hit_Effect(who), whichAttack->attackType,
                    whichAttack.get(), whichAttack->isCrit);
    remove_Me();
}

void path_effect_homing_projectile::remove_Me() {
    // Only at the first removal. The lock is found by its name, so a second call could take one
    // that belongs to another shot.
    if (effects_simple_ani* mark = removed ? nullptr : target.find_Effect<effects_simple_ani>("homing_lock"))
        mark->remove_Me();
    path_effect::remove_Me();
}
