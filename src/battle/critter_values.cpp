/*
 * Combines what changes a critter's stats into the factors that the battle uses. A temporary
 * factor is filed under its source, so that everything from one source can be taken back together.
 * get_Factor multiplies afresh on each call, but the walking speed is stored, so changes here must
 * be followed by set_Speed.
 */
#include "battle/ability.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/held_item.h"
#include "battle/stages.h"
#include "records/profile_critter.h"

#include <algorithm>

void critter::add_Factor(const void* source, battle_stat which, double factor) {
    profile_critter& p = myProfile;
    // The value of which is the index, so the order must follow battle_stat. Evasion, crit and
    // NO_STAT have no entry and must not be passed.
    changed_factor* const factors[] = {&p.mod_Attack_2,          &p.mod_Defense_2, &p.mod_Special_Attack_2,
                                       &p.mod_Special_Defense_2, &p.mod_Speed_2,   &p.mod_Accuracy_2};
    factors[which]->change(source, factor);
    if (which == STAT_SPEED)
        set_Speed();
}

void critter::remove_Factors(const void* source) {
    profile_critter& p = myProfile;
    for (changed_factor* factor : {&p.mod_Attack_2, &p.mod_Defense_2, &p.mod_Special_Attack_2, &p.mod_Special_Defense_2,
                                   &p.mod_Speed_2, &p.mod_Accuracy_2})
        factor->end(source);
    // The source may have changed the speed among others, so it is worked out again each time.
    set_Speed();
}

bool critter::ask(hook which, const question& about) const {
    const bool answer = myAbility->ask(which, about);
    // The held item receives the ability's answer and has the last word.
    return myHeldItem ? myHeldItem->ask(which, answer, about) : answer;
}

double critter::scale(hook which, double x, const question& about) const {
    x = myAbility->scale(which, x, about);
    return myHeldItem ? myHeldItem->scale(which, x, about) : x;
}

double critter::get_Factor(battle_stat which) const {
    const profile_critter& p = myProfile;
    switch (which) {
    case STAT_ATTACK:
        // With 1.5 in mod_Attack, 2 in mod_Attack_2 and a hook that leaves 1 alone, the result is
        // 3. The bare name given to scale is the hook, not the field.
        return p.mod_Attack * p.mod_Attack_2 * scale(mod_Attack_2, 1);
    case STAT_DEFENSE:
        return p.mod_Defense * p.mod_Defense_2 * scale(mod_Defense_2, 1);
    case STAT_SPECIAL_ATTACK:
        return p.mod_Special_Attack * p.mod_Special_Attack_2 * scale(mod_Special_Attack_2, 1);
    case STAT_SPECIAL_DEFENSE:
        return p.mod_Special_Defense * p.mod_Special_Defense_2 * scale(mod_Special_Defense_2, 1);
    case STAT_SPEED:
        return p.mod_Speed * p.mod_Speed_2 * scale(mod_Speed_2, 1);
    case STAT_ACCURACY:
        return p.mod_Accuracy * p.mod_Accuracy_2 * (under(aura::team_accuracy_aura) ? 1.1 : 1);
    case STAT_EVASION:
        return p.mod_Evasion;
    case STAT_CRIT:
        return p.crit_Chance;
    case NO_STAT:
        break;
    }
    return 1;
}

effects_stack* critter::get_Stack(battle_stat which) const {
    return find_Effect<effects_stack>(effects_stack::get_Key(which));
}

int critter::get_Stage(battle_stat which) const {
    const effects_stack* stage = get_Stack(which);
    return stage ? stage->stackNum : 0;
}
