#include "level/items.h"

#include "battle/critter.h"
#include "items/item_utility.h"
#include "level/screen_level.h"
#include "platform/library.h"

items::items(screen_Level& level, int number, std::unique_ptr<clip> picture)
    : num(number), levelParent(level), myGraphic(std::move(picture)) {
    takesMouse = false;
    myGraphic->stop_At(1);
    add_Child(*myGraphic);
}

items_critterball::items_critterball(screen_Level& level)
    : items(level, ITEM_CRITTERBALL, new_Clip("gfx_critterball")) {}

bool items_critterball::run() {
    const bool isOver = levelParent.item_Select_Enemy() != nullptr;
    myGraphic->stop_At(isOver ? 2 : 1);
    return isOver;
}

void items_critterball::mouse_Up() {
    critter* target = levelParent.item_Select_Enemy();
    levelParent.remove_Drag_Item(target != nullptr);
    if (target)
        levelParent.capture_Critter(*target);
}

std::unique_ptr<items> make_Drag_Item(screen_Level& level, int number) {
    return number == ITEM_CRITTERBALL ? std::make_unique<items_critterball>(level) : nullptr;
}
