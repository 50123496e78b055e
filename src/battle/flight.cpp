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

double to_Degrees(double radians) {
    return radians * 180 / std::numbers::pi;
}
/// How far a beam goes past the place that it is meant for.
constexpr double pastIt = 60;

/// Hangs a clip in a holder that lies in front of everybody on the map.
void show_In_Front(clip& gfx, clip& holder, const critter& user) {
    holder.takesMouse = false;
    holder.add_Child(gfx);
    if (clip* const map = user.get_Holder())
        map->add_Child(holder);
}
} // namespace

double get_Shown_Size(const critter& who) {
    return std::sqrt(who.figure.scaleX * who.figure.scaleY);
}

effects_projectile::effects_projectile(critter& target, critter& user, attack& by, int damage, maker picture, int speed)
    : effect_kind(user, nullptr, true, 1, &by, by.attackType), targetCritter(target), totalDamage(damage),
      projectileSpeed(speed), makePicture(std::move(picture)), originalProjectileSpeed(speed) {
    isCrit = by.isCrit;
}

effects_projectile::~effects_projectile() = default;

void effects_projectile::init() {
    if (numProjectile == 1 && makePicture)
        effectGfx = makePicture();
    effects_simple_ani::init();
    if (riseSpeed > 0)
        projectileSpeed = riseSpeed;
    set_Target_Point();
    startLift = critterParent.figure.y;
    if (!effectGfx)
        return;
    dress(*effectGfx);
    if (needAngle)
        effectGfx->rotation = to_Degrees(std::atan2(targetPoint.y, targetPoint.x));
    if (extraMC && !isScratch)
        effectGfx->add_Child(*extraMC);
}

void effects_projectile::set_Target_Point() {
    const point from = critterParent.get_Place();
    targetPoint = {targetCritter.x - from.x, targetCritter.y - from.y};
}

void effects_projectile::dress(clip& gfx) {
    gfx.colour = projectileTint;
    gfx.alpha = projectileAlpha;
    gfx.y -= startAbove;
    show_In_Front(gfx, *holders.emplace_back(std::make_unique<clip>()), critterParent);
    follow_User(gfx);
}

void effects_projectile::follow_User(clip& gfx) const {
    clip* const holder = gfx.get_Holder();
    if (!holder)
        return;
    const double whole = std::hypot(targetPoint.x, targetPoint.y);
    const double left = std::hypot(targetPoint.x - gfx.x, targetPoint.y - gfx.y);
    const point from = critterParent.get_Place();
    holder->x = from.x;
    holder->y = from.y + std::lerp(targetCritter.figure.y, startLift, left < whole ? left / whole : 1);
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
    if (run_Projectile(*effectGfx) == way::done)
        remove_Me();
    follow_User(*effectGfx);
    if (!removed)
        effects_simple_ani::run();
}

void effects_projectile::launch_Next() {
    std::unique_ptr<clip> made = makePicture();
    create_Graphic(*made);
    dress(*made);
    if (doRandomProjectile) {
        auto& looks = get_Services().random_For_Looks;
        made->scaleX = made->scaleY = looks() + 0.2;
        made->x += 7 * looks();
        made->y += 7 * looks();
    }
    projectileList.push_back(std::move(made));
    ++currentProjectiles;
}

void effects_projectile::run_Several() {
    if (step == 0 && currentProjectiles < numProjectile)
        launch_Next();
    step = (step + 1) % launchEvery;
    // A target so near that all have arrived gets no more of them.
    if (projectileList.empty() || !targetCritter.is_There()) {
        remove_Me();
        return;
    }
    for (const std::unique_ptr<clip>& gfx : projectileList) {
        run_Graphic(*gfx);
        if (run_Projectile(*gfx) == way::done && gfx->get_Holder())
            gfx->get_Holder()->remove_Child(*gfx);
        if (removed)
            return;
        follow_User(*gfx);
    }
    std::erase_if(projectileList, [](const auto& gfx) { return !gfx->get_Holder(); });
    effects::run();
}

effects_projectile::way effects_projectile::run_Projectile(clip& gfx) {
    const auto snap = [this](double& at, double goal) {
        if (std::abs(at - goal) >= projectileSpeed)
            return false;
        at = goal;
        return true;
    };
    const bool thereX = snap(gfx.x, targetPoint.x);
    const bool thereY = snap(gfx.y, targetPoint.y);
    if (thereX && thereY)
        return arrive(gfx);

    set_Target_Point();
    const double angle = std::atan2(targetPoint.y - gfx.y, targetPoint.x - gfx.x);
    double xStep = snap(gfx.x, targetPoint.x) ? 0 : projectileSpeed * std::cos(angle);
    double yStep = snap(gfx.y, targetPoint.y) ? 0 : projectileSpeed * std::sin(angle);
    if (needDirection && extraMC && (xStep != 0 || yStep != 0))
        face(gfx, xStep, yStep);
    if (doSpin)
        face(gfx, 0, 0);
    gfx.rotation += rotationAmount;
    if (riseSpeed > 0) {
        xStep = 0;
        yStep = -projectileSpeed;
        projectileSpeed -= 5;
        if (projectileSpeed <= 0) {
            riseSpeed = 0;
            projectileSpeed = originalProjectileSpeed;
        }
    }
    gfx.x += xStep;
    gfx.y += yStep;
    if (needAngle)
        gfx.rotation = to_Degrees(std::atan2(targetPoint.y, targetPoint.x));
    return way::on;
}

/// The facing of a way; without one, the next in a turn.
void effects_projectile::face(clip& gfx, double xStep, double yStep) const {
    static constexpr const char* turn[] = {"front", "left", "back", "right"};
    int facing = 0;
    if (xStep == 0 && yStep == 0) {
        const auto* const now = std::ranges::find(turn, gfx.get_Label());
        if (now == std::end(turn))
            return;
        facing = static_cast<int>(now - turn) + 1;
    } else {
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
        numberOfProjectilesHit -= numberOfProjectilesHit > 0;
        recoil = std::min(totalDamage, targetCritter.life);
        recoil = std::min(recoil, to_Int(1.0 * recoil / targetCritter.totalLife * user.totalLife));
        absorbs |= targetCritter.feeds_On(*myAttack, &user);
        if (doDamage && !absorbs)
            do_Damage(&user, targetCritter, totalDamage, new_Hit_Effect(targetCritter));
    }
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
    // The clips live as long as this does: one of them may be the one that just hit.
    for (const std::unique_ptr<clip>& gfx : projectileList)
        if (gfx->get_Holder())
            gfx->get_Holder()->remove_Child(*gfx);
    effects_simple_ani::do_At_Remove();
    if (atEnd)
        atEnd();
}

effects_beam::effects_beam(critter& target, critter& user, attack& by, int damage, std::unique_ptr<clip> beam)
    : effect_kind(user, std::move(beam), true, 1, &by, by.attackType), targetCritter(target), totalDamage(damage) {}

void effects_beam::aim() {
    const point to = direction.value_or(point{targetCritter.x - critterParent.x, targetCritter.y - critterParent.y});
    if (!effectGfx)
        return;
    startLift = critterParent.figure.y;
    const double rises = direction ? 0 : targetCritter.figure.y - startLift;
    const double angle = std::atan2(to.y, to.x);
    holder.rotation = to_Degrees(std::atan2(to.y + rises, to.x) - angle);
    effectGfx->rotation = to_Degrees(angle);
    const double width = effectGfx->get_Content_Bounds().width;
    if (direction && width > 0)
        effectGfx->scaleX = std::max(1.0, (std::hypot(direction->x, direction->y) + pastIt) / width);
}

void effects_beam::init() {
    originalType = attackType;
    effects_simple_ani::init();
    if (effectGfx)
        show_In_Front(*effectGfx, holder, critterParent);
    aim();
    follow_User();
}

void effects_beam::follow_User() {
    const point from = critterParent.get_Place();
    holder.x = from.x;
    holder.y = from.y + startLift;
}

void effects_beam::run() {
    follow_User();
    if (step == 4 || step == 10)
        pulse();
    if (step == 14)
        remove_Me();
    ++step;
    if (!removed)
        effects_simple_ani::run();
}

bool effects_beam::touches_Beam(const critter& who) const {
    if (!effectGfx)
        return false;
    const point from = critterParent.get_Place();
    const rect box = effectGfx->get_Bounds();
    return rect{from.x + box.x, from.y + box.y, box.width, box.height}.overlaps(who.get_Body());
}

void effects_beam::pulse() {
    critter& user = critterParent;
    _battle_field& level = user.myLevel;
    attackType = originalType;
    if (&targetCritter != &user) {
        const int amount =
            damagePercFriendly > 0 ? to_Int(targetCritter.totalLife * damagePercFriendly) : totalDamage / 2;
        do_Damage(&user, targetCritter, amount, new_Hit_Effect(targetCritter));
    }
    // Whoever fell at the first pulse can still be drunk from, but not by a user that falls from what comes back.
    if (payload && !removed)
        payload(targetCritter);
    // What the last pulse took works on.
    if (lifeTaken > 0)
        user.take_Healing(&user, lifeTaken, myAttack.get());

    const critter_list near = targetAll ? level.get_Everybody_List() : level.get_Other_Side(user);
    for (critter* who : near) {
        // The user may have fainted from what a victim did in return.
        if (removed)
            return;
        if (who == &targetCritter || who == &user || !who->is_There() || who->myProfile.cantSelect > 0)
            continue;
        if (isLifeBeam)
            touch_With_Life(*who);
        else
            strike(*who);
    }
}

void effects_beam::strike(critter& who) {
    const double share = critterParent.myLevel.is_Enemy(who) ? damagePercEnemy : damagePercFriendly;
    int amount = 0;
    if (share > 0) {
        amount = to_Int(who.totalLife * share);
        attackType = myAttack->check_Weakness(myAttack->myType, who);
    } else {
        // Worked out for everybody, touched or not: each one draws for a critical hit.
        amount = (figure ? figure(who) : myAttack->get_Damage(who)) / 2;
        attackType = myAttack->attackType;
    }
    if (!touches_Beam(who))
        return;
    who.new_Hit_Me(critterParent);
    do_Damage(&critterParent, who, amount, new_Hit_Effect(who), false);
    if (payload && !removed)
        payload(who);
}

void effects_beam::touch_With_Life(critter& who) {
    if (!touches_Beam(who))
        return;
    const int amount = to_Int(who.totalLife * 0.1);
    if (who.myProfile.num == TUNNEL) {
        send_Life_Beam_Tunnel(who, who, 1);
    } else if (critterParent.myLevel.is_Enemy(who)) {
        who.take_Healing(&critterParent, amount, myAttack.get());
    } else {
        do_Damage(&critterParent, who, amount, new_Hit_Effect(who), false);
        critterParent.take_Healing(&critterParent, amount, myAttack.get());
        lifeTaken = amount;
    }
}
