#include "battle/attack.h"
#include "battle/becomes.h"
#include "battle/change.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/movement.h"
#include "catalogue/formulas.h"

#include <algorithm>

namespace {
template <class kind>
bool end_Effect(critter& who, std::string_view key = {}) {
    effects* found = who.find_Effect<kind>(key);
    if (found)
        found->remove_Me();
    return found != nullptr;
}
} // namespace

bool burn(attack& with, critter& who, const change&) {
    return with.do_Burn(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool poison(attack& with, critter& who, const change&) {
    return with.do_Poison(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool freeze(attack& with, critter& who, const change&) {
    return with.do_Freeze(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool paralyze(attack& with, critter& who, const change&) {
    return with.do_Paralyze(who, with.get_Change_Chance(), with.secondaryEffect);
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
    return with.do_Flinch(who, what.frames ? what.frames : 2 * attack::ATTACK_TIME, with.get_Change_Chance(),
                          with.secondaryEffect);
}

bool put_To_Sleep(attack& with, critter& who, const change& what) {
    return with.do_Sleep(who, with.get_Change_Chance(), with.secondaryEffect, what.frames ? what.frames : -1);
}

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
    constexpr decltype(change::make) stages[] = {atk, def, spatk, spdef, speed, acc, eva, crit};
    return std::ranges::find(stages, what.make) != std::end(stages);
}

bool heal_Points(attack& with, critter& who, const change& what) {
    return who.take_Healing(with.myParent, what.amount, &with) > 0;
}

bool heal_Part(attack& with, critter& who, const change& what) {
    return who.take_Healing(with.myParent, to_Int(1.0 * who.totalLife / what.amount), &with) > 0;
}

bool hurt_Part(attack&, critter& who, const change& what) {
    return who.take_Damage(&who, to_Int(1.0 * who.totalLife / what.amount), nullptr, 1) > 0;
}

bool cure(attack&, critter& who, const change& what) {
    const int ailments = what.amount ? what.amount : ALL_SIX - AIL_CONFUSION;
    bool cured = false;
    if (ailments & AIL_BURN)
        cured |= end_Effect<effects_Interval_Damage>(who, "burn");
    if (ailments & AIL_POISON)
        cured |= end_Effect<effects_Interval_Damage>(who, "poison");
    if (ailments & AIL_PARALYSIS)
        cured |= end_Effect<effects_Paralysis>(who);
    if (ailments & AIL_SLEEP)
        cured |= end_Effect<effects_Sleep>(who);
    if (ailments & AIL_FROST)
        cured |= end_Effect<effects_Pause_Critter>(who, "frozen");
    if (ailments & AIL_CONFUSION)
        cured |= end_Effect<effects_Confusion>(who);
    return cured;
}

bool cure_One(attack& with, critter& who, const change&) {
    for (const int one : {AIL_BURN, AIL_FROST, AIL_SLEEP, AIL_PARALYSIS, AIL_POISON}) {
        if (cure(with, who, {.amount = one}))
            return true;
    }
    return false;
}

bool wear_Form(attack&, critter& who, const change& what) {
    who.add_Effect(std::make_unique<effects_change_form>(who, what.amount, what.key));
    return true;
}

bool wear_Glow(attack&, critter& who, const change& what) {
    auto light = std::make_unique<effects_Glow>(who, what.colour);
    light->myType = what.key;
    who.add_Effect(std::move(light));
    return true;
}
