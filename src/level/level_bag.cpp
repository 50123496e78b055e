/*
 * Carries the chosen bag item through one drag, from the button to the drop. The item_Select
 * methods read the position of itemDrag, so they need a drag under way. An enemy under the ball is
 * moved from the map into the level itself; lastSelectedEnemy and liftedFrom remember who it is
 * and where it stood, until returnEnemyToBG puts it back.
 */
#include "battle/critter_tower.h"
#include "catalogue/item_utility.h"
#include "level/critter_block.h"
#include "level/items.h"
#include "level/screen_level.h"
#include "platform/text_field.h"
#include "records/profile_story.h"

#include <algorithm>

void screen_Level::set_Item(int which) {
    itemSelected = which;
    clip& button = gfx_UI->get_Clip("items");
    button.stop_At(which);
    button.get_Clip("picture").stop_At(which);
    // Null when the bag has no entry for it; the button then shows x0.
    const profile_story::inventory_entry* held = currentProfile->get_Item_Object(which);
    button.get_Text("howMuch").text = which == ITEM_CRITTERBALL ? "" : "x" + std::to_string(held ? held->quantity : 0);
}

void screen_Level::create_Drag_Item() {
    itemDrag = make_Drag_Item(*this, itemSelected);
    if (!itemDrag)
        return;
    add_Child(*itemDrag);
    move_Drags();
}

void screen_Level::remove_Drag_Item(bool used) {
    if (!itemDrag)
        return;
    // Read before the move below, which leaves itemDrag null.
    const int number = itemDrag->num;
    returnEnemyToBG();
    // It may be in the middle of its own drop.
    endedDrag = std::move(itemDrag);
    remove_Child(*endedDrag);
    // The bag is touched only after a drop that worked; when use_Item answers true for the
    // selected item, the selection is cleared as well.
    if (used && currentProfile->use_Item(number) && itemSelected == number)
        itemSelected = 0;
    set_items();
}

critter_Tower* screen_Level::item_Select_Tower() const {
    const auto find = [this](auto test) -> critter_Tower* {
        const auto& party = myBattle.get_Tower_List();
        const auto found = std::ranges::find_if(party, test);
        return found == party.end() ? nullptr : *found;
    };
    const auto is_Over = [this](const clip& part) {
        return part.get_Stage_Bounds().contains({itemDrag->x, itemDrag->y});
    };
    if (critter_Tower* who = find([&](const auto* one) { return is_Over(get_Block(one)->block); }))
        return who;
    // Nobody means whom a panel or the bag hides.
    if (is_Over(gfx_UI->get_Clip("items")))
        return nullptr;
    // On a small map the item touches more than the one under the pointer.
    if (critter_Tower* who = find([&](const auto* one) { return one->inPlay && is_Over(*one->myGfx); }))
        return who;
    // Last resort, by the whole picture of the item: if it touches several, the first in the party
    // list wins, not the nearest.
    return find([dragged = itemDrag->get_Stage_Bounds()](const auto* one) {
        return one->inPlay && one->myGfx->get_Stage_Bounds().overlaps(dragged);
    });
}

critter* screen_Level::item_Select_Enemy() {
    const critter_list enemies = myBattle.get_Enemy_List();
    const auto found = std::ranges::find_if(enemies, [this](const critter* who) {
        return who->weakened && who->myGfx->get_Stage_Bounds().contains({itemDrag->x, itemDrag->y});
    });
    critter* target = found == enemies.end() ? nullptr : *found;
    // Also covers null after null. An enemy that is already lifted must not be lifted again, or
    // liftedFrom would take its place on the stage for its place on the map.
    if (target == lastSelectedEnemy)
        return target;
    returnEnemyToBG();
    if (!target)
        return nullptr;
    // Above everything and in full size, so that the ball does not hide whom it is about to catch.
    add_Child(*target);
    lastSelectedEnemy = target;
    // Saved before show_Lifted_Enemy overwrites x and y.
    liftedFrom = {target->x, target->y};
    show_Lifted_Enemy();
    return target;
}

void screen_Level::show_Lifted_Enemy() {
    // Starts from the saved place and not from x and y, so that repeated calls do not add up.
    const point shown = myBattle.getGlobal(liftedFrom);
    lastSelectedEnemy->x = shown.x;
    lastSelectedEnemy->y = shown.y;
}

void screen_Level::returnEnemyToBG() {
    if (!lastSelectedEnemy)
        return;
    critter& who = *lastSelectedEnemy;
    lastSelectedEnemy = nullptr;
    myBG->add_Child(who);
    who.x = liftedFrom.x;
    who.y = liftedFrom.y;
}
