/*
 * Draws a clip from the user towards a target and hurts critters in two pulses. init() puts the
 * clip into holder, aims once and places it at the user; run() then moves holder along with the
 * user, counts step and calls pulse() at 4 and 10. A pulse deals with the target first, touched or
 * not, then sends the others through strike() or touch_With_Life(), which ask touches_Beam(). A
 * hit can bring down the user and so remove the beam, which is why removed is tested between the
 * steps.
 */
#include "battle/beam.h"

#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter.h"
#include "battle/flight.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>

namespace {
/// How far it goes past the place that it is meant for.
constexpr double pastIt = 60;
} // namespace

effects_beam::effects_beam(critter& target, critter& user, attack& by, int damage, std::unique_ptr<clip> beam)
    : effect_kind(user, std::move(beam), true, 1, &by, by.attackType), targetCritter(target), totalDamage(damage) {}

void effects_beam::aim() {
    const point from = critterParent.get_Place();
    const point to = direction.value_or(point{targetCritter.x - from.x, targetCritter.y - from.y});
    // Taken once, at the start: follow_User() adds this same lift at each update, even if the
    // figure rises or sinks later.
    startLift = critterParent.figure.y;
    // What touches goes by the places alone; only what is seen is turned a little further.
    const critter* const seen = direction ? marked : &targetCritter;
    const double rises = seen ? seen->figure.y - startLift : 0;
    effectGfx->rotation = get_Heading(to);
    // For a target at (100, 0) from the user and rises of -20, effectGfx points at (100, 0) and
    // holder adds the rest of the turn, to (100, -20).
    holder.rotation = get_Heading({to.x, to.y + rises}) - effectGfx->rotation;
    const double width = effectGfx->get_Content_Bounds().width;
    // A place 240 away and a clip 100 wide give (240 + 60) / 100 = 3. A clip 400 wide would give
    // 0.75 and keeps its own length instead. The width is a divisor, so a clip without any is left
    // as it is.
    if (direction && width > 0)
        effectGfx->scaleX = std::max(1.0, (std::hypot(to.x, to.y) + pastIt) / width);
}

void effects_beam::init() {
    // strike() overwrites attackType for each victim, so every pulse has to start again from this
    // value.
    originalType = attackType;
    effects_simple_ani::init();
    holder.takesMouse = false;
    holder.add_Child(*effectGfx);
    if (clip* const map = critterParent.get_Holder())
        map->add_Child(holder);
    // Has to come before follow_User(), which needs startLift.
    aim();
    follow_User();
}

void effects_beam::do_At_Remove() {
    effects_simple_ani::do_At_Remove();
    // The map only refers to holder, which is a member and goes when the beam does, so it must
    // leave the map first.
    if (holder.get_Holder())
        holder.get_Holder()->remove_Child(holder);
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
    const point from = critterParent.get_Place();
    // These bounds leave out the turn and the lift of holder. They are an upright box, so a thin
    // beam 100 long at 45 degrees reaches whoever stands within about 71 by 71.
    const rect box = effectGfx->get_Bounds();
    return rect{from.x + box.x, from.y + box.y, box.width, box.height}.overlaps(who.get_Body());
}

void effects_beam::pulse() {
    critter& user = critterParent;
    _battle_field& level = user.myLevel;
    attackType = originalType;
    if (&targetCritter != &user) {
        // Without a share, a damage of 25 gives 12 at each pulse, 24 in all. A share is not
        // halved: it is taken in full at both.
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
        // A share of 0.1 takes 20 of 200 life at each pulse, so 40 in all.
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
        // Each victim overwrites this, nothing is summed up. After one with 200 life it is 20,
        // which pulse() gives to the user once more at the next pulse.
        lifeTaken = amount;
    }
}
