/*
 * Turns an item number into the thing that is dragged over a level, and decides on whom it may be
 * dropped. make_Drag_Item picks the class. While the drag lasts, run asks the level for a target
 * and shows the answer in the picture; mouse_Up asks again and acts. Items for the party report
 * whether they did anything, which tells the level whether to take one from the bag, while a ball
 * that finds its target hands over to capture_Critter.
 */
#include "level/items.h"

#include "battle/critter_tower.h"
#include "battle/held_item.h"
#include "catalogue/item_utility.h"
#include "catalogue/utilities.h"
#include "items/item_uses.h"
#include "level/screen_level.h"
#include "platform/library.h"

namespace {

std::unique_ptr<clip> make_Picture(int number) {
    auto picture = new_Clip("item_icon");
    picture->stop_At(number);
    picture->scaleX = picture->scaleY = 1.7;
    return picture;
}

class items_used : public items {
public:
    items_used(screen_Level& level, int number) : items(level, number, make_Picture(number)) {}

protected:
    bool use_On(critter_Tower& who) override { return use_Up(num, who); }
};

/// Gives a critter something to hold, if its hands are empty.
class items_give_held : public items {
public:
    items_give_held(screen_Level& level, int number) : items(level, number, make_Picture(number)) {}

protected:
    bool use_On(critter_Tower& who) override {
        // Tested from left to right: nothing is looked up or added for a critter that is dead or
        // already holds something.
        return who.alive && !who.get_Held_Item() && who.add_Held_Item(who.find_Held_Item(num));
    }
};

} // namespace

items::items(screen_Level& level, int number, std::unique_ptr<clip> picture)
    : num(number), levelParent(level), myGraphic(std::move(picture)) {
    takesMouse = false;
    add_Child(*myGraphic);
}

bool items::run() {
    const bool isOver = levelParent.item_Select_Tower() != nullptr;
    myGraphic->alpha = isOver ? 1 : 0.5;
    return isOver;
}

void items::mouse_Up() {
    critter_Tower* target = levelParent.item_Select_Tower();
    // Without a target use_On is not called, and the drag ends as unused.
    levelParent.remove_Drag_Item(target && use_On(*target));
}

items_critterball::items_critterball(screen_Level& level)
    : items(level, ITEM_CRITTERBALL, new_Clip("gfx_critterball")) {
    myGraphic->stop_At(1);
}

bool items_critterball::run() {
    const bool isOver = levelParent.item_Select_Enemy() != nullptr;
    myGraphic->stop_At(isOver ? 2 : 1);
    return isOver;
}

void items_critterball::mouse_Up() {
    critter* target = levelParent.item_Select_Enemy();
    if (!target) {
        levelParent.remove_Drag_Item(false);
        return;
    }
    myGraphic->stop_At(1);
    levelParent.capture_Critter(*target);
}

std::unique_ptr<items> make_Drag_Item(screen_Level& level, int number) {
    if (number == ITEM_CRITTERBALL)
        return std::make_unique<items_critterball>(level);
    // Asked before the category, so a berry that can be used up is used and not given to hold.
    if (can_Be_Used_Up(number))
        return std::make_unique<items_used>(level, number);
    const bag_item* item = utilities::ITEM_UTILITY->get_Items(number);
    if (item && (item->category == CATEGORY_BERRIES || item->category == CATEGORY_ITEMS))
        return std::make_unique<items_give_held>(level, number);
    return nullptr;
}
