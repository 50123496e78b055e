/*
 * Decides whether a change of stage or a condition takes hold, and puts it on the target if so.
 * Most methods pass a row of gates: protection, what the target already has, its types, the draw,
 * the answer of its ability through `allows`, and for some the mist. The first gate that refuses
 * ends the attempt with false and leaves the target without the new effect. Past the gates an
 * effect is made and handed to the target, which owns it from then on. The order of the gates
 * settles whether a draw is made and whether the ability is asked at all.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/change.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "battle/weather_mark.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

namespace {
// With an `ATTACK_TIME` of 18 these are 360, 180 and 1800.
constexpr int sleepUpdates = 20 * attack::ATTACK_TIME;
constexpr int confusionUpdates = 10 * attack::ATTACK_TIME;
constexpr int transformUpdates = 100 * attack::ATTACK_TIME;
} // namespace

bool attack::roll(double chance) {
    // A chance of 100 always passes, and one below 1 never does, as the lowest draw is 1.
    return Rndm::integer(1, 100) <= chance;
}

// Two questions in a row: whether secondary effects reach the target, which is skipped for what
// the user does to itself, and then the hook of the condition. `hook_Count` stands for no such
// hook.
bool attack::allows(critter& target, hook which, bool secondary, double value) {
    const question about{.other = myParent, .with = this, .value = value, .what = get_Move_Type()};
    if (secondary && &target != myParent && !target.ask(on_Secondary_Effect, about))
        return false;
    return which == hook_Count || target.ask(which, about);
}

// --- stages ----------------------------------------------------------------------------------------------------------

bool attack::do_Change(battle_stat which, critter& target, int change, bool secondary) {
    if (check_Protect(target))
        return false;
    // Settled by the change as it was asked for, before `stat_Change_Amount` may alter it. The
    // team's guard also stops what a critter would lower on itself; the ability and the veil only
    // stop others.
    const bool drop = change < 0;
    const bool other = &target != myParent;
    if (drop && target.find_Effect<effects_wTimer>("team_stat_guard"))
        return false;
    if (!allows(target, hook_Count, secondary))
        return false;
    if (drop && other && which != STAT_CRIT &&
        !target.ask(on_Lower, {.other = myParent, .with = this, .value = 1.0 * change, .what = which}))
        return false;
    // Whoever ignores shields says so, veil or not.
    if (drop && other && !myParent->ask(ignore_Shields, {.other = &target, .with = this}) &&
        target.find_Effect<effects_stamp>("stat_drop_veil"))
        return false;
    change = to_Int(myParent->scale(stat_Change_Amount, change,
                                    {.other = &target, .with = this, .value = 1.0 * change, .what = which}));
    // A stage is made at the first change and found again afterwards. The plain pointer outlives
    // the move, which passes on the ownership and not the object.
    effects_stack* stage = target.get_Stack(which);
    if (!stage) {
        auto made = std::make_unique<effects_stack>(target, which, this);
        stage = made.get();
        target.add_Effect(std::move(made));
    }
    if (!stage->stack(change))
        return false;
    show_Stage(*stage, change, target);
    return true;
}

void attack::show_Stage(effects_stack& stage, int change, critter& target) {
    const auto get_Key = [](int number) { return "stackGfx_" + std::to_string(number); };
    // On its way back a stage loses the clip of the one that it leaves; tints stay until it ends.
    if (change * stage.stackNum < 0) {
        if (auto* old = stage.check_Me<effects_simple_ani>(get_Key(stage.stackNum - change)))
            stage.remove_Stacked_Effect(*old);
    } else if (std::unique_ptr<effects> shown = add_Stack_Gfx(stage, target)) {
        // The key has to be set, since the way back finds the clip by it.
        shown->myType = get_Key(stage.stackNum);
        stage.add_Stacking_Effect(std::move(shown));
    }
}

// --- conditions ------------------------------------------------------------------------------------------------------

bool attack::have_Status(const critter& target) {
    return is_Ill(target);
}

bool attack::do_Paralyze(critter& target, double chance, bool secondary, bool ignoreWeakness) {
    // The types alone decide here, without the marks for ground attacks: ELECTRIC cannot paralyze
    // GROUND unless the caller ignores the weakness.
    if (check_Protect(target) || have_Status(target) ||
        (!ignoreWeakness && check_Type_Weakness(get_Move_Type(), target, false) == 0))
        return false;
    if (!roll(chance) || !allows(target, on_Paralyze, secondary) || is_Under_Weather(target, weather::mist))
        return false;
    target.add_Effect(std::make_unique<effects_Paralysis>(target, this));
    return true;
}

bool attack::do_Flinch(critter& target, int frames, double chance, bool secondary) {
    // Not one of the conditions that exclude each other, so `have_Status` is not asked, nor does
    // mist prevent it.
    if (check_Protect(target) || !roll(chance) || !allows(target, on_Flinch, secondary))
        return false;
    target.add_Effect(new_Flinch(target, frames));
    return true;
}

bool attack::do_Freeze(critter& target, double chance, bool secondary) {
    if (check_Protect(target) || have_Status(target) || target.myProfile.is_Type(ICE))
        return false;
    if (!roll(chance) || !allows(target, on_Freeze, secondary) || is_Under_Weather(target, weather::mist))
        return false;
    target.add_Effect(new_Freeze(target));
    return true;
}

bool attack::do_Sleep(critter& target, double chance, bool secondary, int duration) {
    if (check_Protect(target) || !roll(chance) || have_Status(target))
        return false;
    if (!allows(target, on_Sleep, secondary) || is_Under_Weather(target, weather::mist))
        return false;
    // -1 asks for the usual 360. The target's hooks may change any duration, and one that ends up
    // at 0 means no sleep at all.
    duration = to_Int(
        target.scale(sleep_Duration, duration == -1 ? sleepUpdates : duration, {.other = myParent, .with = this}));
    if (duration == 0)
        return false;
    target.add_Effect(std::make_unique<effects_Sleep>(target, duration, this));
    return true;
}

bool attack::can_Infatuate(critter& target) {
    const int mine = myParent->myProfile.gender;
    const int its = target.myProfile.gender;
    // Needs two different genders, neither of them genderless. The hook is written with its scope
    // because the method of the same name hides it here.
    return mine != profile_critter::GENDERLESS && its != profile_critter::GENDERLESS && mine != its &&
           target.ask(hook::can_Infatuate, {.other = myParent, .with = this});
}

bool attack::do_Infatuate(critter& target, double chance, bool secondary) {
    if (!roll(chance) || !can_Infatuate(target) || check_Protect(target) || target.find_Effect<effects_Infatuation>())
        return false;
    // `can_Infatuate` has asked the ability's own hook already, so only the question about
    // secondary effects is left.
    if (!allows(target, hook_Count, secondary))
        return false;
    target.add_Effect(new_Infatuation(target, *myParent, this));
    return true;
}

bool attack::do_Burn(critter& target, double chance, bool secondary) {
    if (check_Protect(target) || have_Status(target) || target.myProfile.is_Type(FIRE) || !roll(chance))
        return false;
    // Measured by the life of the user, not of the target: 160 gives 20. The ability hears this
    // number before it answers.
    const int tick = to_Int(get_Total_Life(*myParent) / 8.0);
    if (!allows(target, on_Burn, secondary, tick) || is_Under_Weather(target, weather::mist))
        return false;
    const double factor = target.scale(on_Burn_Attack_2_Change, 0.5, {.other = myParent, .with = this});
    target.add_Effect(new_Burn(target, tick, factor, this));
    return true;
}

bool attack::do_Poison(critter& target, double chance, bool secondary, double multiplier) {
    if (target.myProfile.is_Type(POISON) || target.myProfile.is_Type(STEEL) || have_Status(target) ||
        check_Protect(target) || !roll(chance))
        return false;
    // The eighth is cut to a whole number before the multiplier: a life of 160 gives 20, and 1.5
    // makes it 30.
    const int tick = to_Int(to_Int(get_Total_Life(*myParent) / 8.0) * multiplier);
    if (!allows(target, on_Poison, secondary, tick) || is_Under_Weather(target, weather::mist))
        return false;
    // The poison comes either way and carries the answer with it.
    const bool heals = target.ask(poison_heal, {.other = myParent, .with = this});
    target.add_Effect(new_Poison(target, tick, heals, this));
    return true;
}

bool attack::do_confusion(critter& target, double chance, bool secondary) {
    if (target.find_Effect<effects_Confusion>() || check_Protect(target) || !roll(chance))
        return false;
    if (!allows(target, on_Confusion, secondary))
        return false;
    // What it will do to itself is settled now, whatever happens to its stats.
    const int damage = new_Attack(target)->get_Damage(
        target, {.movePower = 40, .ignoreWeakness = true, .ignoreStab = true, .canCrit = false});
    target.add_Effect(std::make_unique<effects_Confusion>(target, damage, confusionUpdates, this, attackType));
    return true;
}

bool attack::do_Drop_Candy(critter& target, double chance, bool secondary) {
    // There is no hook for this one; the ability can only refuse it as a secondary effect.
    if (check_Protect(target) || !roll(chance) || !allows(target, hook_Count, secondary))
        return false;
    target.add_Effect(new_Timer(target, ATTACK_TIME, std::make_unique<effects_drop_candy>(target)));
    return true;
}

bool attack::do_Transform(critter& who, critter& into) {
    // No gate and no draw: whoever calls it has decided already, and the answer is always true.
    who.add_Effect(new_Timer(who, transformUpdates, std::make_unique<effects_transform>(who, into)));
    return true;
}
