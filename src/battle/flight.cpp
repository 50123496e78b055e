/*
 * Moves one or several clips from a user to a target, update by update, and lands the hit on
 * arrival. Positions are kept beside the place of the user and turned into map positions only for
 * showing. Each update snaps a clip to the target when it is near or else moves it a step; an
 * arrival hits at once or first plays out a bite or strike. The first hit also brings healing,
 * payload and recoil. Speed, climb, arrival and blow count are shared by all clips of one effect.
 */
#include "battle/flight.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "platform/services.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr int launchEvery = 3;
} // namespace

// The geometric mean, so a squash that keeps the area cancels out: 1.25 by 0.8 gives 1.
double get_Shown_Size(const critter& who) {
    return std::sqrt(who.figure.scaleX * who.figure.scaleY);
}

// The angle grows from the x axis towards positive y: the way (0, 10) gives 90.
double get_Heading(point way) {
    return std::atan2(way.y, way.x) * 180 / std::numbers::pi;
}

effects_projectile::effects_projectile(critter& target, critter& user, attack& by, int damage, maker picture, int speed)
    : effect_kind(user, nullptr, true, 1, &by, by.attackType), targetCritter(target), totalDamage(damage),
      projectileSpeed(speed), makePicture(std::move(picture)), originalProjectileSpeed(speed) {
    // Copied now, since the attack may be used again before the clips land.
    isCrit = by.isCrit;
}

effects_projectile::~effects_projectile() = default;

void effects_projectile::init() {
    // Several clips are made one by one in `launch_Next` instead.
    if (numProjectile == 1 && makePicture)
        effectGfx = makePicture();
    effects_simple_ani::init();
    // The climb borrows the speed; `run_Projectile` puts the original one back when it is over.
    if (riseSpeed > 0)
        projectileSpeed = riseSpeed;
    // Both the target point and the lift must be known before `dress`, which already shows the
    // clip by them.
    set_Target_Point();
    startLift = critterParent.figure.y;
    if (!effectGfx)
        return;
    place = dress(*effectGfx);
    if (needAngle)
        effectGfx->rotation = get_Heading(targetPoint);
    // A scratch is added only on arrival.
    if (extraMC && !isScratch)
        effectGfx->add_Child(*extraMC);
}

void effects_projectile::set_Target_Point() {
    const point from = critterParent.get_Place();
    targetPoint = {targetCritter.x - from.x, targetCritter.y - from.y};
}

// The position that the picture came with is its offset from the user. It is returned for the
// caller to keep, because `show_At` overwrites it with the position on the map.
point effects_projectile::dress(clip& gfx) {
    gfx.colour = projectileTint;
    gfx.alpha = projectileAlpha;
    const point at{gfx.x, gfx.y - startAbove};
    if (clip* const map = critterParent.get_Holder())
        map->add_Child(gfx);
    show_At(gfx, at);
    return at;
}

// The lift slides from that of the user at the start to that of the target. With -40 and -10, a
// clip half way is shown at -25. The share is held at 1 for a clip farther off than the whole way,
// which also avoids dividing by a way of 0.
void effects_projectile::show_At(clip& gfx, point at) const {
    const double whole = std::hypot(targetPoint.x, targetPoint.y);
    const double left = std::hypot(targetPoint.x - at.x, targetPoint.y - at.y);
    const point from = critterParent.get_Place();
    gfx.x = from.x + at.x;
    gfx.y = from.y + at.y + std::lerp(targetCritter.figure.y, startLift, left < whole ? left / whole : 1);
}

void effects_projectile::run() {
    if (numProjectile > 1) {
        run_Several();
        return;
    }
    if (!targetCritter.is_There() || !effectGfx) {
        remove_Me();
        return;
    }
    if (run_Projectile(*effectGfx, place) == way::done)
        remove_Me();
    // The hit itself may have ended this effect, too.
    if (removed)
        return;
    show_At(*effectGfx, place);
    effects_simple_ani::run();
}

void effects_projectile::launch_Next() {
    std::unique_ptr<clip> made = makePicture();
    create_Graphic(*made);
    point at = dress(*made);
    // The shift goes into the kept position: one made on the clip would be lost at the next
    // `show_At`.
    if (doRandomProjectile) {
        auto& looks = get_Services().random_For_Looks;
        made->scaleX = made->scaleY = looks() + 0.2;
        at.x += 7 * looks();
        at.y += 7 * looks();
    }
    projectileList.push_back({std::move(made), at});
    ++currentProjectiles;
}

// `step` runs 0, 1, 2, so four clips start in the updates 0, 3, 6 and 9, as long as one is still
// flying.
void effects_projectile::run_Several() {
    if (step == 0 && currentProjectiles < numProjectile)
        launch_Next();
    step = (step + 1) % launchEvery;
    // A target so near that all have arrived gets no more of them.
    if (projectileList.empty() || !targetCritter.is_There()) {
        remove_Me();
        return;
    }
    for (auto& [gfx, at] : projectileList) {
        run_Graphic(*gfx);
        const bool isDone = run_Projectile(*gfx, at) == way::done;
        if (removed)
            return;
        // Only emptied here; taking it out of the list would upset the loop that is running.
        if (isDone)
            gfx.reset();
        else
            show_At(*gfx, at);
    }
    std::erase_if(projectileList, [](const flyer& one) { return !one.gfx; });
    effects::run();
}

// An axis nearer than one step is put right on the goal: at speed 15 a rest of 12 snaps, a rest of
// 15 does not. Arrival is tested against the target point of the last update, and only a clip
// still on its way aims anew.
effects_projectile::way effects_projectile::run_Projectile(clip& gfx, point& at) {
    const auto snap = [this](double& now, double goal) {
        if (std::abs(now - goal) >= projectileSpeed)
            return false;
        now = goal;
        return true;
    };
    const bool thereX = snap(at.x, targetPoint.x);
    const bool thereY = snap(at.y, targetPoint.y);
    if (thereX && thereY)
        return arrive(gfx);

    set_Target_Point();
    // With a rest of (30, 40) and speed 15 the step is (9, 12). The angle is taken before the
    // snapping below, so an axis that snaps does not speed up the other.
    const double angle = std::atan2(targetPoint.y - at.y, targetPoint.x - at.x);
    double xStep = snap(at.x, targetPoint.x) ? 0 : projectileSpeed * std::cos(angle);
    double yStep = snap(at.y, targetPoint.y) ? 0 : projectileSpeed * std::sin(angle);
    if (needDirection && extraMC && (xStep != 0 || yStep != 0))
        face(gfx, xStep, yStep);
    if (doSpin)
        face(gfx, 0, 0);
    gfx.rotation += rotationAmount;
    // A rise of 20 climbs 20, 15, 10 and 5, then the flight goes on at its original speed.
    // `riseSpeed` only tells that the climb lasts.
    if (riseSpeed > 0) {
        xStep = 0;
        yStep = -projectileSpeed;
        projectileSpeed -= 5;
        if (projectileSpeed <= 0) {
            riseSpeed = 0;
            projectileSpeed = originalProjectileSpeed;
        }
    }
    at.x += xStep;
    at.y += yStep;
    if (needAngle)
        gfx.rotation = get_Heading(targetPoint);
    return way::on;
}

/// The facing of a way; without one, the next in a turn.
void effects_projectile::face(clip& gfx, double xStep, double yStep) const {
    // In this order two places on is the opposite side, which `dirOpposite` relies on.
    static constexpr const char* turn[] = {"front", "left", "back", "right"};
    int facing = 0;
    if (xStep == 0 && yStep == 0) {
        const auto* const now = std::ranges::find(turn, gfx.get_Label());
        if (now == std::end(turn))
            return;
        facing = static_cast<int>(now - turn) + 1;
    } else {
        // The longer part of the step decides, and sideways wins a tie. A step to the right gives
        // 3; turned round it is 5, which wraps to 1, "left".
        facing = std::abs(yStep) > std::abs(xStep) ? (yStep < 0 ? 2 : 0) : (xStep < 0 ? 1 : 3);
        facing += dirOpposite ? 2 : 0;
    }
    const char* const label = turn[facing % 4];
    if (gfx.has_Label(label) && gfx.get_Label() != label)
        gfx.stop_At(label);
}

effects_projectile::way effects_projectile::arrive(clip& gfx) {
    if (!extraMC || (!isBite && !isScratch)) {
        projectile_Hit();
        return way::done;
    }
    // The first arrival starts the picture and the later ones watch it. The target point stays as
    // it was meanwhile, so each update comes back here.
    if (!gotThere) {
        gotThere = true;
        if (isScratch)
            gfx.add_Child(*extraMC);
        if (isBite)
            extraMC->play_From("bite");
        else
            extraMC->play_From(1);
        return way::held;
    }
    return strike();
}

// With two extra blows, "a1" and "a2" each hit when their frame is reached, one an update at most.
// The next update lands the last blow without waiting for "end". Without extra blows only "end"
// brings the hit.
effects_projectile::way effects_projectile::strike() {
    const int blow = doMultiple > 0 ? extraMC->get_Art()->find_Frame("a" + std::to_string(currentHit)) : 0;
    // Its picture plays on while the battle waits: blows that were shown meanwhile land all the same.
    if (blow > 0 && extraMC->get_Frame() >= blow) {
        ++currentHit;
        --doMultiple;
        projectile_Hit();
        return way::held;
    }
    const bool allBlows = currentHit > 1 && doMultiple == 0;
    if (!allBlows && extraMC->get_Label() != "end")
        return way::held;
    projectile_Hit();
    return way::done;
}

void effects_projectile::projectile_Hit() {
    critter& user = critterParent;
    int recoil = 0;
    if (numberOfProjectilesHit != 0) {
        // Counts down only from above 0, so -1 never runs out.
        numberOfProjectilesHit -= numberOfProjectilesHit > 0;
        // Taken before the damage changes the life. 50 damage to a target with 80 of 200 life,
        // from a user with 100 in all, counts as 25; a larger user never gets more than the 50.
        recoil = std::min(totalDamage, targetCritter.life);
        recoil = std::min(recoil, to_Int(1.0 * recoil / targetCritter.totalLife * user.totalLife));
        absorbs |= targetCritter.feeds_On(*myAttack, &user);
        if (doDamage && !absorbs)
            do_Damage(&user, targetCritter, totalDamage, new_Hit_Effect(targetCritter));
    }
    // What follows happens once for the effect, however many clips or blows land.
    if (totalDamage == 0 || firstHit)
        return;
    firstHit = true;
    if (absorbs)
        targetCritter.take_Healing(&user, to_Int(targetCritter.totalLife * 0.25), myAttack.get());
    if (payload)
        payload(targetCritter);
    if (recoilPercent > 0 && !absorbs)
        user.take_Recoil_Damage(recoil, recoilPercent);
}

void effects_projectile::do_At_Remove() {
    // The clips themselves live as long as this does: one of them may be the one that just hit.
    for (const flyer& one : projectileList)
        if (one.gfx && one.gfx->get_Holder())
            one.gfx->get_Holder()->remove_Child(*one.gfx);
    effects_simple_ani::do_At_Remove();
    if (atEnd)
        atEnd();
}
