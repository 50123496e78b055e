/*
 * Carries out the changes that tables list as function pointers, and answers what ails a critter.
 * Conditions and stages pass their numbers on to the do_ methods of the attack, while healing,
 * hurting, curing and wearing act on the critter itself. is_Ill(), end_Ailments(), take_Status()
 * and is_Condition() share ailment_rows, so that one row serves to find an ailment, to end it and
 * to give it to somebody else.
 */
#include "battle/attack.h"
#include "battle/becomes.h"
#include "battle/change.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/movement.h"
#include "catalogue/formulas.h"

#include <algorithm>

namespace {
/// Everything that can ail somebody: what gives it, and the effect by which it is found. To add one: a value of
/// `ailment` and a row. Whatever asks for illness, cures it or hands it over goes by this table.
struct ailment_row {
    ailment which;
    // What take_Status() answers, ready to be used on another critter.
    change gives;
    effect_test test;
    const char* key = "";
};
// take_Status() searches in this order. Burn and poison are of one class, and frost shares
// effects_Pause_Critter with flinching and sleep, so those rows need the key to tell them apart.
// The 1 makes paralyze() pass true, so that a paralysis handed over does not depend on the type of
// the attack that passes it on.
constexpr ailment_row ailment_rows[] = {
    {AIL_BURN, {burn}, &is_Effect<effects_Interval_Damage>, "burn"},
    {AIL_FROST, {freeze}, &is_Effect<effects_Pause_Critter>, "frozen"},
    {AIL_SLEEP, {put_To_Sleep}, &is_Effect<effects_Sleep>},
    {AIL_PARALYSIS, {paralyze, 1}, &is_Effect<effects_Paralysis>},
    {AIL_POISON, {poison}, &is_Effect<effects_Interval_Damage>, "poison"},
    {AIL_CONFUSION, {confuse}, &is_Effect<effects_Confusion>},
};
} // namespace

bool is_Ill(const critter& who, int ailments) {
    return std::ranges::any_of(ailment_rows, [&](const ailment_row& one) {
        // ailments is a sum of bits: 9 asks for burn (1) and sleep (8). The default is -33, which
        // has all bits set but the 32 of confusion.
        return (ailments & one.which) && who.find_Effect(one.test, one.key);
    });
}

bool end_Ailments(critter& who, int ailments) {
    bool ended = false;
    for (const ailment_row& one : ailment_rows) {
        effects* const found = ailments & one.which ? who.find_Effect(one.test, one.key) : nullptr;
        if (found)
            found->remove_Me();
        // The loop goes on after a find, so one call can end several ailments, one effect for each
        // row.
        ended |= found != nullptr;
    }
    return ended;
}

change take_Status(critter& who) {
    // end_Ailments() is the test and the cure in one, called for a single row at a time. A critter
    // with frost and poison loses the frost, the answer is the change with freeze, and the poison
    // stays.
    for (const ailment_row& one : ailment_rows)
        if (one.which != AIL_CONFUSION && end_Ailments(who, one.which))
            return one.gives;
    // Without a function the change counts as false, which is how cure_One() learns that there was
    // nothing to cure.
    return {};
}

bool is_Condition(const change& what) {
    // Only the functions are compared, so paralyze counts with and without an amount. flinch has
    // no row, which keeps it out of illness and cures, and is therefore named here.
    return what.make == flinch ||
           std::ranges::any_of(ailment_rows, [&](const ailment_row& one) { return one.gives.make == what.make; });
}

// This and the conditions below take their chance from the attack, not from the numbers in the
// change.
bool burn(attack& with, critter& who, const change&) {
    return with.do_Burn(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool poison(attack& with, critter& who, const change&) {
    return with.do_Poison(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool freeze(attack& with, critter& who, const change&) {
    return with.do_Freeze(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool paralyze(attack& with, critter& who, const change& what) {
    return with.do_Paralyze(who, with.get_Change_Chance(), with.secondaryEffect, what.amount != 0);
}

bool confuse(attack& with, critter& who, const change&) {
    return with.do_confusion(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool infatuate(attack& with, critter& who, const change&) {
    return with.do_Infatuate(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool drop_Candy(attack& with, critter& who, const change&) {
    return with.do_Drop_Candy(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool flinch(attack& with, critter& who, const change& what) {
    // 0 frames stand for a length left out, so a change cannot ask for a flinch of no length.
    return with.do_Flinch(who, what.frames ? what.frames : 2 * attack::ATTACK_TIME, with.get_Change_Chance(),
                          with.secondaryEffect);
}

bool put_To_Sleep(attack& with, critter& who, const change& what) {
    // -1 leaves the length to do_Sleep().
    return with.do_Sleep(who, with.get_Change_Chance(), with.secondaryEffect, what.frames ? what.frames : -1);
}

// No chance is handed on here or in the seven below, so whoever wants a draw has to make it before
// the call.
bool atk(attack& with, critter& who, const change& what) {
    return with.do_Change_Attack(who, what.amount, with.secondaryEffect);
}

bool def(attack& with, critter& who, const change& what) {
    return with.do_Change_Defense(who, what.amount, with.secondaryEffect);
}

bool spatk(attack& with, critter& who, const change& what) {
    return with.do_Change_Special_Attack(who, what.amount, with.secondaryEffect);
}

bool spdef(attack& with, critter& who, const change& what) {
    return with.do_Change_Special_Defense(who, what.amount, with.secondaryEffect);
}

bool speed(attack& with, critter& who, const change& what) {
    return with.do_Change_Speed(who, what.amount, with.secondaryEffect);
}

bool acc(attack& with, critter& who, const change& what) {
    return with.do_Change_Accuracy(who, what.amount, with.secondaryEffect);
}

bool eva(attack& with, critter& who, const change& what) {
    return with.do_Change_Evasion(who, what.amount, with.secondaryEffect);
}

bool crit(attack& with, critter& who, const change& what) {
    return with.do_Change_Crit(who, what.amount, with.secondaryEffect);
}

bool is_Stage_Change(const change& what) {
    // A new stage function has to be entered here as well, or it is not recognised as one.
    constexpr decltype(change::make) stages[] = {atk, def, spatk, spdef, speed, acc, eva, crit};
    return std::ranges::find(stages, what.make) != std::end(stages);
}

bool heal_Points(attack& with, critter& who, const change& what) {
    // At full life nothing happens and the answer is false, so the caller can tell that it had no
    // use.
    if (who.life >= who.totalLife)
        return false;
    // What is eaten while healing is blocked is gone all the same.
    who.take_Healing(with.myParent, what.amount, &with);
    return true;
}

bool heal_Part(attack& with, critter& who, const change& what) {
    // For an amount of 4 and 200 life this is 50. The amount is a divisor and must not be 0. The
    // answer goes by what take_Healing() returns, unlike that of heal_Points().
    return who.take_Healing(with.myParent, to_Int(1.0 * who.totalLife / what.amount), &with) > 0;
}

bool hurt_Part(attack&, critter& who, const change& what) {
    // The critter is named as the source of its own damage, and no attack is passed on.
    return who.take_Damage(&who, to_Int(1.0 * who.totalLife / what.amount), nullptr, 1) > 0;
}

bool cure(attack&, critter& who, const change& what) {
    // An amount of 3 ends burn and poison (1 + 2), and 32 ends confusion alone.
    return end_Ailments(who, what.amount ? what.amount : STATUS);
}

bool cure_One(attack&, critter& who, const change&) {
    return static_cast<bool>(take_Status(who));
}

bool wear_Form(attack&, critter& who, const change& what) {
    who.add_Effect(std::make_unique<effects_change_form>(who, what.amount, what.key));
    return true;
}

bool wear_Glow(attack&, critter& who, const change& what) {
    auto light = std::make_unique<effects_Glow>(who, what.colour);
    // Set before add_Effect(), so that the light already has its key when the critter receives it.
    light->myType = what.key;
    who.add_Effect(std::move(light));
    return true;
}
