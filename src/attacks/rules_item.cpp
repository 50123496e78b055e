#include "attacks/rules.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/held_item.h"

namespace {
/// The item that an attack can take from a critter, or none. Its ability is asked last, since it tells its name then.
held_item* get_Loose_Item(const critter& who, bool berry = false) {
    held_item* item = who.get_Held_Item();
    return item && (!berry || item->is_Berry()) && item->can_Lose_Item(true) ? item : nullptr;
}

/// Takes the item off its holder and answers its number.
int take_Off(critter& who, held_item& item) {
    const int number = item.myNum;
    return who.remove_Held_Item(item) ? number : 0;
}

bool put_On(critter& who, int number) {
    return number != 0 && who.add_Held_Item(who.find_Held_Item(number));
}

/// In place of its own it has somebody else's until the level ends.
void lend_Item(critter& who, int own, int other) {
    if (who.swappedItem == 0)
        who.swappedItem = own;
    who.borrowedItem = other;
    put_On(who, other);
}
} // namespace

bool take_Berry(attack& with, critter& who, const change&) {
    held_item* item = get_Loose_Item(who, true);
    if (!item)
        return false;
    item->do_Actual_To_Other(*with.myParent);
    return who.drop_Held_Item();
}

bool drop_Item(attack&, critter& who, const change&) {
    return get_Loose_Item(who) && who.drop_Held_Item();
}

bool drop_Berry(attack&, critter& who, const change&) {
    return get_Loose_Item(who, true) && who.drop_Held_Item();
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
    held_item* its = get_Loose_Item(who);
    // Nothing is thrown away: without something to get, the user keeps its own.
    if (!its || (mine && !mine->can_Lose_Item(false)))
        return false;
    if (!mine)
        return its->go_To(user);
    const int given = take_Off(user, *mine);
    const int taken = take_Off(who, *its);
    lend_Item(user, given, taken);
    lend_Item(who, taken, given);
    return true;
}

bool give_Item(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    held_item* mine = user.get_Held_Item();
    return mine && !mine->dropped && mine->can_Lose_Item(false) && !who.get_Held_Item() &&
           put_On(who, take_Off(user, *mine));
}

bool find_Item(attack&, critter& who, const change&) {
    if (!put_On(who, who.recycleItem))
        return false;
    who.recycleItem = -1;
    return true;
}
