/*
 * Takes, drops, blocks, trades, gives and recovers held items. Rules that take something from the
 * other critter first ask get_Loose_Item, where null means there is nothing to take; block_Item
 * and give_Item go without that question.
 */
#include "attacks/rules.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/held_item.h"

namespace {
/// The item that an attack can take from a critter, or none. Its ability is asked last, since it tells its name then.
held_item* get_Loose_Item(const critter& who, bool berry = false) {
    held_item* item = who.get_Held_Item();
    return item && (!berry || item->is_Berry()) && item->can_Lose_Item(true) ? item : nullptr;
}
} // namespace

bool take_Berry(attack& with, critter& who, const change&) {
    held_item* item = get_Loose_Item(who, true);
    if (!item)
        return false;
    // The berry acts on the user before its holder drops it, since the pointer comes from that
    // holder.
    item->do_Actual_To_Other(*with.myParent);
    return who.drop_Held_Item();
}

bool drop_Item(attack&, critter& who, const change&) {
    return get_Loose_Item(who) && who.drop_Held_Item();
}

bool block_Item(attack&, critter& who, const change& what) {
    // The lock is added even when nothing fell; the result speaks only of the item.
    const bool fell = who.drop_Held_Item();
    auto lock = new_Mark(who, "gfx_disable", false);
    lock->myType = what.key;
    who.add_Effect(std::move(lock));
    return fell;
}

bool swap_Items(attack& with, critter& who, const change&) {
    held_item* its = get_Loose_Item(who);
    return its && its->go_To(*with.myParent);
}

bool give_Item(attack& with, critter& who, const change&) {
    held_item* mine = with.myParent->get_Held_Item();
    return mine && mine->give_To(who);
}

bool find_Item(attack&, critter& who, const change&) {
    if (!who.add_Held_Item(who.find_Held_Item(who.recycleItem)))
        return false;
    // Cleared only after success, so a failed try keeps the number.
    who.recycleItem = -1;
    return true;
}
