#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/held_item.h"

namespace {
/// The item that an attack can take from a critter, or none.
held_item* get_Loose_Item(critter& who, attack& by) {
    held_item* item = who.get_Held_Item();
    return item && !item->dropped && item->can_Lose_Item(true) &&
                   who.ask(can_Steal_Item, {.other = by.myParent, .with = &by})
               ? item
               : nullptr;
}

/// Takes the item off its holder and answers its number.
int take_Off(critter& who, held_item& item) {
    const int number = item.myNum;
    return who.remove_Held_Item(item) ? number : 0;
}

bool put_On(critter& who, int number) {
    return number != 0 && who.add_Held_Item(who.find_Held_Item(number));
}
} // namespace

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

bool drop_Berry(attack& with, critter& who, const change&) {
    const held_item* item = get_Loose_Item(who, with);
    return item && item->is_Berry() && who.drop_Held_Item();
}

bool block_Item(attack&, critter& who, const change& what) {
    const bool fell = who.drop_Held_Item();
    auto lock = std::make_unique<effects_simple_ani>(who, new_Clip("gfx_disable"), false);
    lock->myType = what.key;
    who.add_Effect(std::move(lock));
    return fell;
}

bool swap_Items(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    held_item* mine = user.get_Held_Item();
    held_item* its = who.get_Held_Item();
    // Both must be free to go: otherwise each keeps its own.
    if ((mine && (mine->dropped || !mine->can_Lose_Item(true))) || (its && !get_Loose_Item(who, with)) ||
        (!mine && !its))
        return false;
    const int given = mine ? take_Off(user, *mine) : 0;
    const int taken = its ? take_Off(who, *its) : 0;
    if (user.swappedItem == 0)
        user.swappedItem = given;
    if (who.swappedItem == 0)
        who.swappedItem = taken;
    put_On(user, taken);
    put_On(who, given);
    return true;
}

bool give_Item(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    held_item* mine = user.get_Held_Item();
    return mine && !mine->dropped && mine->can_Lose_Item(true) && !who.get_Held_Item() &&
           put_On(who, take_Off(user, *mine));
}

bool find_Item(attack&, critter& who, const change&) {
    if (!put_On(who, who.recycleItem))
        return false;
    who.recycleItem = -1;
    return true;
}
