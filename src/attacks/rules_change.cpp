#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/critter.h"
#include "battle/held_item.h"
#include "catalogue/formulas.h"
#include "effects/conditions.h"
#include "effects/effects.h"
#include "records/profile_critter.h"

namespace {
/// The item that an attack can take from a critter, or none.
held_item* get_Loose_Item(critter& who, attack& by) {
    held_item* item = who.get_Held_Item();
    return item && !item->dropped && item->can_Lose_Item(true) &&
                   who.myAbility->ask(can_Steal_Item, {.other = by.myParent, .with = &by})
               ? item
               : nullptr;
}
} // namespace

bool mark(attack&, critter& who, const change& what) {
    if (who.find_Effect<effects>(what.key))
        return false;
    std::unique_ptr<effects> left = std::make_unique<effects_stamp>(who, what.key);
    if (what.strength > 0)
        left->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, what.colour, what.strength, true));
    if (what.frames > 0)
        left = new_Timer(who, what.frames, std::move(left));
    who.add_Effect(std::move(left));
    return true;
}

bool sow_Seed(attack& with, critter& who, const change& what) {
    critter& user = *with.myParent;
    const bool hurts = who.myAbility->ask(damage_On_Drain, {.other = &user, .with = &with});
    auto seed = std::make_unique<effects_Interval_Damage>(who, 216, 54, to_Int(user.totalLife / 8.0),
                                                          hurts ? "gfx_hit" : "hit_Seed", &with, with.attackType);
    seed->myType = what.key;
    seed->healOriginal = !hurts;
    seed->damageOriginal = hurts;
    seed->add_Stacking_Effect(std::make_unique<effects_simple_ani>(who, new_Clip("atk_9_bind"), false));
    who.add_Effect(std::move(seed));
    return true;
}

bool take_Berry(attack& with, critter& who, const change&) {
    held_item* item = get_Loose_Item(who, with);
    if (!item || !item->is_Berry())
        return false;
    item->do_Actual_To_Other(*with.myParent);
    return who.drop_Held_Item();
}

bool drop_Item(attack& with, critter& who, const change&) {
    return get_Loose_Item(who, with) && who.drop_Held_Item();
}

bool bring_Down(attack&, critter& who, const change&) {
    effects* high = who.find_Effect<effects_stamp>("levitating");
    if (high)
        high->remove_Me();
    return high != nullptr;
}

bool confuse_At_Every(attack& with, critter& who, const change& what) {
    if (++with.memory < what.amount)
        return false;
    with.memory = 0;
    return with.do_confusion(who, 100, false);
}
