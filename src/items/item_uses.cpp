#include "items/item_uses.h"

#include "battle/attack.h"
#include "battle/change.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/constants.h"
#include "items/finder_items.h"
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

/// What an item does to the party critter on which it is dropped. It leaves the bag only if anything has changed. The
/// fallen can be cured and strengthened as well: what they have waits until they are revived.
struct use_row {
    int num;
    change does;
    state on = state::either;
};

constexpr use_row uses[] = {
    {3, {heal_Points, 200}, state::living},
    {4, {cure, AIL_POISON}},
    {5, {cure, AIL_PARALYSIS}},
    {10, {raise_Level}},
    {28, {cure, AIL_SLEEP}},
    {29, {def, 1}},
    {30, {atk, 1}},
    {31, {speed, 1}},
    {33, {heal_Points, 500}, state::living},
    {44, {revive, 50}, state::fainted},
    {45, {cure, ALL_AILMENTS}},
    {46, {cure, AIL_BURN}},
    {47, {cure, AIL_FROST}},
    {48, {spatk, 1}},
    {49, {spdef, 1}},
    {50, {acc, 1}},
    {51, {guard_Team, 0, 900}},
    {52, {crit, 2}},
};

const use_row* find_Use(int item) {
    const auto* const use = std::ranges::find(uses, item, &use_row::num);
    return use == std::end(uses) ? nullptr : use;
}

} // namespace

bool can_Be_Used_Up(int item) {
    return find_Use(item) != nullptr;
}

bool use_Up(int item, critter& who) {
    const use_row* const use = find_Use(item);
    if (!use || (use->on != state::either && who.alive != (use->on == state::living)))
        return false;
    const std::shared_ptr<attack> hand = new_Attack(who);
    return use->does(*hand, who);
}

void check_Item_Uses(fault_list& faults) {
    const finder_Items catalogue;
    for (const auto& [number, item] : catalogue.get_All()) {
        const bool isUsedUp = item.category == CATEGORY_MEDICINE || item.category == CATEGORY_BATTLE;
        if (isUsedUp && !find_Use(number))
            faults.add("items.txt, item " + std::to_string(number),
                       "does nothing: it has no row in src/items/item_uses.cpp");
    }
}
