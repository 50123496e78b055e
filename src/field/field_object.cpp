/*
 * Carries out the objects that attacks send over the field, each driven by a row of data that
 * picks its course, its look and whom it touches. Once sent, run() steps the clip, moves the
 * object and calls the hooks of the row, while onCollision() hands a touched critter to the row's
 * own function or to strike(). A hit goes from strike() through hurt() to mark(), whose keyed
 * effect is what is_Spared() looks for at the next touch.
 */
#include "field/field_object.h"

#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr double degree = std::numbers::pi / 180;
/// Beneath the critters of the map.
constexpr int floorDepth = 3;

std::unique_ptr<clip> get_Picture(const object_row& what, std::unique_ptr<clip> picture) {
    return picture || !what.clip ? std::move(picture) : new_Clip(what.clip);
}

// Falls back to the form of key that path_effect_projectile uses: for attack 7 both have
// "shot_hit_7" and spare each other's victims. With neither key nor attack it stays empty, and
// then nobody is spared.
std::string get_Key(const hit& load, const attack* by) {
    const std::string_view own = load.key;
    return own.empty() && by ? "shot_hit_" + std::to_string(by->num) : std::string(own);
}
} // namespace

path_effect_object::path_effect_object(const object_row& what, _battle_field& level, critter* user, attack* by,
                                       point to, critter* aimedAt, std::unique_ptr<clip> picture)
    : path_effect(level, get_Picture(what, std::move(picture)), what.lasts, user), row(what),
      with(by ? by->shared_from_this() : nullptr), target(aimedAt), goal(to), speed(what.speed), growth(what.growth),
      key(get_Key(what.load, by)) {
    if (effectGfx) {
        figure.add_Child(*effectGfx);
        add_Child(figure);
    }
    const bool byEnemy = !user || level.is_Enemy(*user);
    affectTower = row.meets == reach::aimed || reaches(row.meets, false, !byEnemy);
    affectTowerOnly = row.meets != reach::aimed && !reaches(row.meets, false, byEnemy);
    everywhere = row.everywhere;
    scaleX = scaleY = row.scale;
    if (row.lasts == 0 && effectGfx)
        duration = effectGfx->get_Total_Frames();
    if (effectGfx && effectGfx->has_Label("storm"))
        effectGfx->stop_At("storm");
    else if (effectGfx && !row.plays)
        effectGfx->stop();
    if (row.mark && target)
        worn = held(*target, std::make_unique<effects_simple_ani>(*target, new_Mark(level, row.mark)));
}

// --- its way ---------------------------------------------------------------------------------------------------------

bool path_effect_object::run() {
    // The && keeps lain from counting before arrival. With lies 3 the object ends in the third
    // update after the one in which it arrived, with 0 or 1 in the next, so it can still touch
    // somebody at its goal.
    if (spent || (arrived && ++lain >= std::max(row.lies, 1))) {
        // Called before the removal, so that it can still leave() something at this position.
        if (row.last)
            row.last(*this);
        worn.end();
        if (landed)
            landed();
        remove_Me();
        return false;
    }
    if (row.aim && step == 0)
        show_Aim();
    step_Clip();
    if (!arrived)
        move();
    if (!removed && row.each && row.each(*this))
        remove_Me();
    return !removed && path_effect::run();
}

void path_effect_object::show_Aim() {
    // It meets only the aimed one and gets no target, so the mark touches nobody. It has no end of
    // its own either: remove_Me() ends it through landingMark.
    const object_row mark{.way = course::lies, .meets = reach::aimed, .under = true};
    auto made = std::make_unique<path_effect_object>(mark, myLevel, moveUser, nullptr, goal, nullptr,
                                                     new_Mark(myLevel, row.aim));
    made->x = goal.x;
    made->y = goal.y;
    landingMark = made.get();
    myParent->add_path_effect(std::move(made), false, floorDepth);
}

void path_effect_object::step_Clip() {
    if (!effectGfx)
        return;
    if (!row.plays && (row.loops || effectGfx->get_Frame() < effectGfx->get_Total_Frames()))
        effectGfx->step();
    effectGfx->rotation += row.spin;
    if (growth > 0)
        scaleX = scaleY = std::min(scaleX + growth, row.fullSize);
}

// Waits for the first move, since senders set the place and the angle after the object is built.
void path_effect_object::launch() {
    launched = true;
    start = {x, y};
    startLift = moveUser ? moveUser->figure.y : 0;
    if (row.way == course::along) {
        const double way = std::atan2(goal.y - y, goal.x - x) + angle * degree;
        heading = {std::cos(way), std::sin(way)};
        point_Along(way);
    }
}

void path_effect_object::move() {
    if (!launched)
        launch();
    const point aim = target ? point{target->x, target->y} : goal;
    switch (row.way) {
    case course::to:
        fly_To(goal);
        break;
    case course::after:
        fly_To(aim);
        break;
    case course::hunts:
        if (!leaves_Bounds())
            fly_To(aim);
        // fly_To() sets this when it catches up. Left true, it would make run() count the object
        // as lying and end the hunt.
        arrived = false;
        break;
    case course::along:
        if (!leaves_Bounds())
            fly_On();
        rise();
        break;
    case course::lies:
        break;
    }
}

bool path_effect_object::leaves_Bounds() {
    // Measured on each axis from the start, not from the edge of the field: from x = 100 with wide
    // 900, x = 1000 is still inside.
    if (std::abs(x - start.x) > row.wide || std::abs(y - start.y) > row.high)
        remove_Me();
    return removed;
}

// Snaps each axis by itself once it is nearer than one step, so the object does not swing to and
// fro about its goal. From (0, 0) to (12, 3) at speed 5 without gain, y is 3 at once, x goes 5,
// 10, 12, and the third update arrives.
void path_effect_object::fly_To(point where) {
    const auto snap = [this](double& at, double to) {
        if (std::abs(at - to) >= speed)
            return false;
        at = to;
        return true;
    };
    const bool thereX = snap(x, where.x);
    const bool thereY = snap(y, where.y);
    arrived = thereX && thereY;
    if (!arrived) {
        const double way = std::atan2(where.y - y, where.x - x);
        point_Along(way);
        if (row.byAxis) {
            x += thereX ? 0 : std::copysign(speed, where.x - x);
            y += thereY ? 0 : std::copysign(speed, where.y - y);
        } else {
            x += speed * std::cos(way);
            y += speed * std::sin(way);
        }
    }
    speed = std::min(speed + row.gain, row.top);
}

void path_effect_object::fly_On() {
    // Gains before it moves, where fly_To() gains after: speed 4 with gain 1 makes a first step of
    // 5.
    speed = std::min(speed + row.gain, row.top);
    x += speed * heading.x;
    y += speed * heading.y;
}

/// From body to body as these are seen, and on at that height.
void path_effect_object::rise() {
    const double whole = std::hypot(goal.x - start.x, goal.y - start.y);
    const double done = std::hypot(x - start.x, y - start.y);
    // A quarter of the way brings a quarter of the change in height. Past the goal the share stays
    // 1, and the same test keeps a way of length 0 out of the division.
    if (target)
        figure.y = std::lerp(startLift, target->figure.y, done < whole ? done / whole : 1);
}

void path_effect_object::point_Along(double way) {
    if (effectGfx && row.aimed)
        effectGfx->rotation = way / degree;
}

void path_effect_object::remove_Me() {
    // A hit, the bounds or the row's hooks can end the object too, not just run(), so whatever
    // hangs on it is ended here.
    worn.end();
    if (path_effect_object* mark = landingMark.get())
        mark->remove_Me();
    path_effect::remove_Me();
}

// The new object gets the same user and attack but no target: a row that meets only the aimed one
// would touch nobody, and one that goes after a critter flies to the given place.
path_effect_object& path_effect_object::leave(const object_row& what, point to) {
    auto made = std::make_unique<path_effect_object>(what, myLevel, moveUser, with.get(), to);
    path_effect_object& left = *made;
    left.x = x;
    left.y = y;
    myParent->add_path_effect(std::move(made), false, what.under ? floorDepth : -1);
    return left;
}

// --- whom it touches -------------------------------------------------------------------------------------------------

bool path_effect_object::meets(const critter& who) const {
    return step >= row.from && step <= row.until && (row.lies <= 0 || arrived) &&
           (row.meets == reach::aimed ? &who == target : &who != moveUser || reaches(row.meets, true, true));
}

void path_effect_object::onCollision(critter& who) {
    const int species = who.myProfile.num;
    // Unused places in spares hold 0, so a species of 0 must not be looked up, or it would match
    // them.
    if (species != 0 && std::ranges::find(row.load.spares, species) != row.load.spares.end())
        return;
    // A touch function replaces strike() along with its check, so it has to ask is_Spared() itself
    // where that matters.
    if (row.touch)
        row.touch(*this, who);
    else
        strike(who);
}

bool path_effect_object::is_Spared(const critter& who) const {
    return !row.load.always && !key.empty() && who.find_Effect<effects_wTimer>(key);
}

std::unique_ptr<clip> new_Mark(const _battle_field& level, const char* name) {
    std::unique_ptr<clip> made = new_Clip(name);
    made->scaleX = made->scaleY = level.labelSize;
    return made;
}

int get_Share(const hit& how, critter& who, attack& with) {
    double share = how.share;
    // A negative resisted switches this off. Zero is asked first, as it is below 1 too. With 200
    // life, share 0.5 and resisted 0.25, an effectiveness of 0.5 makes it 50 instead of 100.
    if (how.resisted >= 0) {
        const double effectiveness = with.check_Weakness(with.myType, who);
        if (effectiveness == 0)
            share = how.immune;
        else if (effectiveness < 1)
            share = how.resisted;
    }
    const int amount = to_Int(who.totalLife * share);
    return how.type ? to_Int(amount * with.check_Weakness(how.type, who)) : amount;
}

void path_effect_object::strike(critter& who, double times) {
    if (is_Spared(who))
        return;
    // Both branches use the attack, so an object made without one needs its own touch function or
    // must meet nobody.
    if (row.load.share > 0) {
        hurt(who, to_Int(get_Share(row.load, who, *with) * times));
    } else {
        const int damage = to_Int(with->get_Damage(who) * times);
        hurt(who, damage, with->attackType, with->isCrit);
    }
}

void path_effect_object::mark(critter& who) {
    struck.push_back(&who);
    who.add_Effect(new_Hit_Effect(who, key));
}

void path_effect_object::hurt(critter& who, int amount, double effectiveness, bool isCrit) {
    // No hit effect is passed here, because mark() adds it afterwards, and only to somebody who is
    // still there. The victim is noted in struck either way.
    who.take_Damage(moveUser, amount, nullptr, effectiveness, with.get(), isCrit);
    if (who.is_There())
        mark(who);
    else
        struck.push_back(&who);
    if (row.once)
        remove_Me();
}

// Ownership moves on with the object. The reference is there to set its angle, value or landed
// right after the call, before its first update.
path_effect_object& send_Object(attack& by, const object_row& what, point to, critter* after,
                                std::unique_ptr<clip> picture) {
    critter& user = *by.myParent;
    auto made = std::make_unique<path_effect_object>(what, user.myLevel, &user, &by, to, after, std::move(picture));
    path_effect_object& sent = *made;
    if (!what.everywhere) {
        const point from = user.get_Place();
        sent.x = from.x;
        sent.y = from.y;
    }
    add_Path_Effect(user, std::move(made), what.everywhere, what.under ? floorDepth : -1);
    return sent;
}
