/*
 * Carries out the changes that an attack makes to a critter, or to the attack that one has in
 * hand, and answers whether it counts as done. Most functions build an effect, hang a tint, a clip
 * or a timer on it, and then move it into the critter with `add_Effect`; nothing can be hung on it
 * through the local pointer after that. The key of a `change` is what ties them together, for a
 * later call finds or ends an effect by it. The last group works on cooldowns instead and adds no
 * effect.
 */
#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/weather_mark.h"

namespace {
/// One that stays for good gives way to brief ones.
void add_Tint(effects& to, critter& who, const change& what) {
    // A strength of 0 means no tint. The last argument is true for `frames` of 0, which is how a
    // row says that something has no end.
    if (what.strength > 0)
        to.add_Stacking_Effect(
            std::make_unique<effects_Color_Change>(who, what.colour, what.strength, what.frames == 0));
}
} // namespace

// Looks for the base class, so whatever effect bears the key stands in the way, while
// `toggle_Mark` and `end_Mark` end stamps alone.
bool mark(attack& with, critter& who, const change& what) {
    return !who.find_Effect<effects>(what.key) && mark_Again(with, who, what);
}

bool mark_Again(attack& with, critter& who, const change& what) {
    std::unique_ptr<effects> left = std::make_unique<effects_stamp>(who, what.key);
    add_Tint(*left, who, what);
    if (what.amount > 0)
        left->add_Stacking_Effect(new_Worn(who, with, who.myLevel.same_Side(who, *with.myParent) ? "shield" : "bind"));
    // The timer comes last because it takes over the stamp together with the tint and clip on it.
    // With 0 frames the stamp is added without one and stays.
    if (what.frames > 0)
        left = new_Timer(who, what.frames, std::move(left));
    who.add_Effect(std::move(left));
    return true;
}

bool mark_Itself(attack& with, critter& who, const change& what) {
    // Compares addresses, not numbers: a borrowed attack is an object of its own, so it is in none
    // of the four slots even if its number is.
    const auto isThis = [&](int slot) { return who.get_Attack(slot) == &with; };
    return (isThis(1) || isThis(2) || isThis(3) || isThis(4)) && mark(with, who, what);
}

bool lose_Candy(attack&, critter& who, const change&) {
    who.add_Effect(new_Timer(who, attack::ATTACK_TIME, std::make_unique<effects_drop_candy>(who)));
    return true;
}

bool toggle_Mark(attack& with, critter& who, const change& what) {
    // If a stamp was there, the `||` stops after ending it, and no new one is made in the same
    // call.
    return who.end_Effect<effects_stamp>(what.key) || mark(with, who, what);
}

bool end_Mark(attack&, critter& who, const change& what) {
    return who.end_Effect<effects_stamp>(what.key);
}

bool count_Uses(attack& with, critter& who, const change& what) {
    // The old counter goes first, so uses never add up: with 2 left and an `amount` of 5 there are
    // 5 afterwards, not 7.
    who.end_Effect<effects_CountDown>(what.key);
    auto counter = std::make_unique<effects_CountDown>(who, what.key, what.amount, &with);
    add_Tint(*counter, who, what);
    who.add_Effect(std::move(counter));
    return true;
}

bool endure(attack& with, critter& who, const change& what) {
    // With a single point of life left it refuses, and a counter that is already there stays as it
    // was.
    return who.life > 1 && count_Uses(with, who, what);
}

bool shield(attack& with, critter& who, const change& what) {
    auto made = std::make_unique<effects_Protect>(who, 10, &with);
    // The constructor takes no key, so it is set by hand. `break_Shield` asks for the class alone
    // and finds the shield under any key.
    made->myType = what.key;
    made->add_Stacking_Effect(std::make_unique<effects_wTimer>(who, what.frames));
    made->add_Stacking_Effect(new_Worn(who, with, "shield"));
    who.add_Effect(std::move(made));
    return true;
}

bool break_Shield(attack&, critter& who, const change&) {
    return who.end_Effect<effects_Protect>();
}

bool trap(attack& with, critter& who, const change& what) {
    critter& user = *with.myParent;
    // Whoever has sent it back holds its user.
    critter* const trapper = &who == &user ? user.lastTarget : &user;
    auto made = std::make_unique<effects_Trap_Critter>(who, trapper, what.key);
    add_Tint(*made, who, what);
    if (what.amount > 0)
        made->add_Stacking_Effect(new_Worn(who, with, "bind"));
    who.add_Effect(std::move(made));
    return true;
}

bool free_Itself(attack& with, critter&, const change&) {
    critter& user = *with.myParent;
    bool freed = false;
    // Works on the user, whoever is passed. A seed is tried only in a pass that finds no trap, and
    // the loop stops when neither is left, so several holds end in one call.
    while (user.end_Effect<effects_Trap_Critter>() || user.end_Effect<effects_Interval_Damage>("drain_seed"))
        freed = true;
    return freed;
}

bool guard_Health(attack& with, critter& who, const change& what) {
    auto veil = new_Timer(who, what.frames, std::make_unique<effects_safeguard>(who, what.key));
    // The safeguard has already been moved into the timer, so the clip hangs on the timer.
    if (what.amount > 0)
        veil->add_Stacking_Effect(new_Worn(who, with, "shield"));
    who.add_Effect(std::move(veil));
    return true;
}

bool block_Healing(attack&, critter& who, const change& what) {
    // The colour itself bears the key here. `add_Tint` would make nothing at a strength of 0, and
    // then there would be nothing to find.
    auto grey = std::make_unique<effects_Color_Change>(who, what.colour, what.strength, true);
    grey->myType = what.key;
    who.add_Effect(new_Timer(who, what.frames, std::move(grey)));
    return true;
}

bool disable(attack&, critter& who, const change& what) {
    who.add_Effect(std::make_unique<effects_Disable>(who, what.frames));
    return true;
}

bool draw_Attention(attack& with, critter& who, const change& what) {
    if (who.find_Effect<effects_Jump>("draw_attention"))
        return false;
    auto bobbing = std::make_unique<effects_Jump>(who);
    bobbing->myType = "draw_attention";
    add_Tint(*bobbing, who, what);
    if (what.amount > 0)
        bobbing->add_Stacking_Effect(new_Worn(who, with, "bind"));
    who.add_Effect(std::move(bobbing));
    return true;
}

bool levitate(attack&, critter& who, const change& what) {
    if (who.find_Effect<effects_stamp>("levitating"))
        return false;
    // Comes after the check above, so a critter that already levitates keeps its other mark.
    who.end_Effect<effects_stamp>("knocked_down");
    auto high = std::make_unique<effects_stamp>(who, "levitating");
    high->add_Stacking_Effect(std::make_unique<effects_Jump>(who, 10, 6, 20));
    add_Tint(*high, who, what);
    who.add_Effect(std::move(high));
    return true;
}

bool startle(attack&, critter& who, const change&) {
    who.add_Effect(std::make_unique<effects_fake_out>(who));
    return true;
}

bool graze(attack& with, critter& who, const change&) {
    // The result is dropped; the call is made for what it sets off on its way. Stages of defense,
    // weakness, the bonus for a shared type and critical hits are all left out.
    with.get_Damage(
        who, {.movePower = 20, .ignoreDefenseMod = true, .ignoreWeakness = true, .ignoreStab = true, .canCrit = false});
    return true;
}

bool turn_Around(attack& with, critter& who, const change& what) {
    // With an `amount` the shield is not even asked.
    const bool turns = what.amount > 0 || !with.check_Protect(who);
    if (turns)
        who.turnAround(false, true);
    // Tried once, whatever came of it.
    who.add_Effect(std::make_unique<effects_TurnedAround>(who));
    return turns;
}

bool turn_Back_Once(attack& with, critter& who, const change& what) {
    critter& user = *with.myParent;
    if (&who != &user && !who.ask(do_TurnAround, {.other = &user, .with = &with}))
        return false;
    // The chance is scaled by the user before the roll. A failed roll leaves no stamp, so the same
    // critter can be tried again; only success puts on "turned", which has no timer and outlasts
    // the alert.
    const double chance = user.scale(change_My_Secondary_Chance, what.amount, {.with = &with});
    if (!attack::roll(chance) || who.find_Effect<effects_stamp>("turned"))
        return false;
    who.add_Effect(new_Timer(who, 3 * attack::ATTACK_TIME, new_Mark(who, "gfx_alert", false)));
    who.add_Effect(std::make_unique<effects_stamp>(who, "turned"));
    who.turnAround(false, true);
    return true;
}

bool take_Decoy(attack& with, critter& who, const change&) {
    who.add_Effect(std::make_unique<effects_substitute>(who, &with));
    return true;
}

bool transform(attack& with, critter& who, const change&) {
    return with.do_Transform(*with.myParent, who);
}

// --- the target's attack ---------------------------------------------------------------------------------------------

bool delay_Attack(attack&, critter& who, const change& what) {
    // Adds to the running cooldown only, whereas `slow_Attack` raises the regular one. There the
    // calls add up: two of 30 frames make it 60 longer.
    if (who.myAttack)
        who.myAttack->myCooldown += what.frames;
    return who.myAttack != nullptr;
}

bool slow_Attack(attack&, critter& who, const change& what) {
    if (who.myAttack)
        who.myAttack->regularCooldown += what.frames;
    return who.myAttack != nullptr;
}

bool restart_Attack(attack&, critter& who, const change&) {
    if (who.myAttack)
        who.myAttack->reset_Cooldown();
    return who.myAttack != nullptr;
}

bool quicken_In_Sun(attack& with, critter& who, const change&) {
    const bool sunny = is_Under_Weather(who, weather::sun);
    // Changes the attack itself, by the weather over `who`. The value is set anew and not
    // multiplied, so repeated calls cannot drift: one attack time in the sun, four without it.
    with.regularCooldown = (sunny ? 1 : 4) * attack::ATTACK_TIME;
    return sunny;
}
