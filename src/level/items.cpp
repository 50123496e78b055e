#include "level/items.h"

#include "battle/attack.h"
#include "battle/change.h"
#include "battle/critter_tower.h"
#include "battle/effects.h"
#include "battle/held_item.h"
#include "catalogue/constants.h"
#include "catalogue/item_utility.h"
#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {

/// A level more, whatever state the critter is in.
bool raise_Level(attack&, critter& who, const change&) {
    if (who.myProfile.get_Level(true) >= MAX_LEVEL)
        return false;
    who.alive = true;
    who.level_Up();
    return true;
}

bool revive(attack&, critter& who, const change& what) {
    who.revive(what.amount / 100.0);
    return true;
}

/// Nobody of the player's side on the field can be weakened for a while.
bool guard_Team(attack&, critter& who, const change& what) {
    bool anybody = false;
    for (critter* other : who.myLevel.get_Friendly_List()) {
        if (!other->is_There())
            continue;
        other->add_Effect(new_Timer(*other, what.frames,
                                    std::make_unique<effects_Color_Change>(*other, 0xFFFFFF, 0.5, true),
                                    "team_stat_guard"));
        anybody = true;
    }
    return anybody;
}

enum class state : std::uint8_t { living, fainted, either };

/// What an item does to the party critter on which it is dropped. It leaves the bag only if anything has changed.
struct use_row {
    int num;
    change does;
    state on = state::living;
};

constexpr use_row uses[] = {
    {3, {heal_Points, 200}},
    {4, {cure, AIL_POISON}},
    {5, {cure, AIL_PARALYSIS}},
    {10, {raise_Level}, state::either},
    {28, {cure, AIL_SLEEP}},
    {29, {def, 1}},
    {30, {atk, 1}},
    {31, {speed, 1}},
    {33, {heal_Points, 500}},
    {44, {revive, 50}, state::fainted},
    {45, {cure, ALL_AILMENTS}},
    {46, {cure, AIL_BURN}},
    {47, {cure, AIL_FROST}},
    {48, {spatk, 1}},
    {49, {spdef, 1}},
    {50, {acc, 1}},
    {51, {guard_Team, 0, 900}, state::either},
    {52, {crit, 2}},
};

std::unique_ptr<clip> make_Picture(int number) {
    auto picture = new_Clip("item_icon");
    picture->stop_At(number);
    picture->scaleX = picture->scaleY = 1.7;
    return picture;
}

class items_used : public items {
public:
    items_used(screen_Level& level, const use_row& what) : items(level, what.num, make_Picture(what.num)), row(what) {}

protected:
    bool use_On(critter_Tower& who) override {
        if (row.on != state::either && who.alive != (row.on == state::living))
            return false;
        const std::shared_ptr<attack> hand = new_Attack(who);
        return row.does(*hand, who);
    }

private:
    const use_row& row;
};

/// Gives a critter something to hold, if its hands are empty.
class items_give_held : public items {
public:
    items_give_held(screen_Level& level, int number) : items(level, number, make_Picture(number)) {}

protected:
    bool use_On(critter_Tower& who) override {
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
    const auto use = std::ranges::find(uses, number, &use_row::num);
    if (use != std::end(uses))
        return std::make_unique<items_used>(level, *use);
    const bag_item* item = utilities::ITEM_UTILITY->get_Items(number);
    if (item && (item->category == CATEGORY_BERRIES || item->category == CATEGORY_ITEMS))
        return std::make_unique<items_give_held>(level, number);
    return nullptr;
}

void check_Item_Uses(fault_list& faults) {
    const finder_Items catalogue;
    for (const auto& [number, item] : catalogue.get_All()) {
        const bool isUsedUp = item.category == CATEGORY_MEDICINE || item.category == CATEGORY_BATTLE;
        if (isUsedUp && std::ranges::find(uses, number, &use_row::num) == std::end(uses))
            faults.add("items.txt, item " + std::to_string(number),
                       "does nothing: it has no row in src/level/items.cpp");
    }
}
