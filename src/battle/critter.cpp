/*
 * Builds a battlefield creature from its record and runs its update, and swaps its abilities,
 * attacks, held item and form. Abilities form a stack whose last entry is in force. The four
 * attack slots are refilled from the record, and myAttack shares one of them. What ends during an
 * update is parked in the ended lists, since it may still be running, and run() frees it at the
 * start of the next one.
 */
#include "battle/critter.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/critter_block.h"
#include "battle/effects.h"
#include "battle/held_item.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "records/profile_critter.h"
#include "shell/messages.h"
#include "shell/rndm.h"

critter::critter(_battle_field& level, profile_critter& record)
    : gameObj(&level.get_Bus()), myLevel(level), myProfile(record) {
    standsUpright = true;
    add_Child(figure);
    // Virtual calls don't reach a subclass from a constructor, so this is the version that runs
    // here in any case.
    critter::init();
}

critter::~critter() {
    // While it is whole: they may have put something on it.
    for (int slot = 1; slot <= 4; ++slot) {
        // Attacks are shared and may outlive their slots, so each is told that its owner is going.
        if (attack* one = get_Attack(slot))
            one->owner_Left();
    }
    free_All_Effects();
}

void critter::init() {
    sponsor = get_Sponsor(*this);
    // Has to come before any ability with a source: take_Ability never looks at index 0, and
    // use_Last_Ability needs at least one entry.
    put_Ability(nullptr, get_Critter_Ability(*this, *this));
    myHeldItem = find_Held_Item(myProfile.get_HeldItem());
    if (myHeldItem) {
        myHeldItem->init();
        myProfile.saveInfo.needItem = true;
    }
    reset_Total_Life();
    life = totalLife;
    critter::reset_Attack();
}

void critter::reset_Total_Life() {
    // Sets the total only and leaves life alone; init() fills life up afterwards. A base of 50
    // with mod_HP 1.5 gives 75.
    totalLife = to_Int(calculate_HP(myProfile) * myProfile.mod_HP);
}

void critter::run() {
    // Stands before the test of alive, so that a fainted critter still frees what has ended.
    free_Ended();
    if (!alive)
        return;
    if (lastTarget && !lastTarget->is_There())
        lastTarget = nullptr;
    // On false the rest of the update is skipped: no step, no cooldown, no attack, and the ability
    // isn't told.
    if (!run_Effects())
        return;
    // The step comes first, so candy and the path target are checked against the new position.
    x += xSpeed;
    y += ySpeed;
    if (const std::vector<candy*>* list = get_Candy_List(*this))
        check_Candy(*list);
    check_If_Hit_Target();
    run_Cooldown();
    run_Held_Item_Cooldown();
    do_Attack_On_Self();
    myAbility->tell(on_Run);
}

// --- ability ---------------------------------------------------------------------------------------------------------

void critter::put_Ability(const void* source, std::unique_ptr<ability> other) {
    // A new one of its own ends all that others have put over it, as new types do.
    for (; !source && !abilities.empty(); abilities.pop_back())
        endedAbilities.push_back(std::move(abilities.back().second));
    // Example: with its own A and a B from some source, a C without source moves both to
    // endedAbilities and stands alone at index 0.
    abilities.emplace_back(source, std::move(other));
    use_Last_Ability();
}

void critter::take_Ability(const void* source) {
    // Its own ability has no source and is only ever replaced.
    for (std::size_t i = 1; i < abilities.size(); ++i) {
        if (abilities[i].first != source)
            continue;
        // Only the oldest entry of that source goes; a source that put two has to take twice.
        endedAbilities.push_back(std::move(abilities[i].second));
        abilities.erase(abilities.begin() + static_cast<std::ptrdiff_t>(i));
        use_Last_Ability();
        return;
    }
}

void critter::use_Last_Ability() {
    // Compared by pointer: taking an entry from the middle of the stack leaves the one in force
    // undisturbed.
    ability* last = abilities.back().second.get();
    if (last == myAbility)
        return;
    // One that has ended is kept until the update is over.
    if (myAbility)
        myAbility->put_Aside();
    myAbility = last;
    // During init() it isn't in play yet, so the ability is only noted and neither auras nor speed
    // are worked out.
    if (!inPlay)
        return;
    myAbility->look_At_State();
    myLevel.reset_Auras();
    set_Speed();
}

// --- attacks ---------------------------------------------------------------------------------------------------------

attack* critter::get_Attack(int slot) const {
    const std::shared_ptr<attack>* slots[] = {&attack1, &attack2, &attack3, &attack4};
    return slot >= 1 && slot <= 4 ? slots[slot - 1]->get() : nullptr;
}

void critter::reset_Attack() {
    const profile_critter& p = myProfile;
    const int numbers[] = {p.transformed ? p.tmove1 : p.move1, p.transformed ? p.tmove2 : p.move2,
                           p.transformed ? p.tmove3 : p.move3, p.transformed ? p.tmove4 : p.move4};
    for (int slot = 1; slot <= 4; ++slot)
        set_Attack(slot, numbers[slot - 1]);
    set_My_Attack();
    // Added to what is left of the cooldown: 5 left and a draw of 7 make both values 12.
    myCooldown += Rndm::integer(18);
    totalCooldown = myCooldown;
}

void critter::set_My_Attack() {
    std::shared_ptr<attack>* slots[] = {&attack1, &attack2, &attack3, &attack4};
    const int selected = myProfile.transformed ? myProfile.tmoveSelected : myProfile.moveSelected;
    // A selection outside 1 to 4 keeps the old myAttack, while one of an empty slot makes it null.
    if (selected >= 1 && selected <= 4)
        myAttack = *slots[selected - 1];
}

bool critter::select_Attack(int slot) {
    if (!get_Attack(slot) || find_Effect<effects_stamp>("move_locked_in"))
        return false;
    if (myProfile.transformed) {
        // A choice made while transformed goes into its own field and isn't marked for saving.
        myProfile.tmoveSelected = slot;
    } else if (myProfile.moveSelected != slot) {
        myProfile.moveSelected = slot;
        myProfile.saveInfo.needMoveSelected = true;
    }
    set_My_Attack();
    return true;
}

void critter::set_Attack(int slot, int number) {
    std::shared_ptr<attack>* slots[] = {&attack1, &attack2, &attack3, &attack4};
    if (slot < 1 || slot > 4)
        return;
    std::shared_ptr<attack>& place = *slots[slot - 1];
    // Asked before the slot is overwritten. Without the first test, filling an empty slot while
    // nothing is selected would select it, as two null pointers are equal.
    const bool wasSelected = place && place == myAttack;
    if (place)
        place->owner_Left();
    place = get_Critter_Attack(*this, number, this);
    // An attack that was replaced is not to be used again.
    if (wasSelected)
        myAttack = place;
}

int critter::add_Attack(int number) {
    // The record picks the slot; at 0 nothing was learnt and the slots stay as they are.
    const int slot = myProfile.add_Attack(number);
    if (slot != 0) {
        set_Attack(slot, number);
        reset_Block_Attacks();
    }
    return slot;
}

void critter::reset_Block_Attacks() {
    if (myBlock)
        myBlock->set_Attacks();
}

// --- held item -------------------------------------------------------------------------------------------------------

std::unique_ptr<held_item> critter::find_Held_Item(int number) {
    return ::get_Held_Item(*this, *this, number);
}

bool critter::add_Held_Item(std::unique_ptr<held_item> item) {
    if (myHeldItem || !item)
        return false;
    myHeldItem = std::move(item);
    myHeldItem->init();
    // A stolen item is held in battle only; the record keeps its own entry.
    if (!myHeldItem->isStolen)
        myProfile.set_HeldItem(myHeldItem->myNum, true);
    set_CritterStats();
    return true;
}

bool critter::remove_Held_Item(held_item& item) {
    if (myHeldItem.get() != &item)
        return false;
    // An item often takes itself off in the middle of its use.
    endedItems.push_back(std::move(myHeldItem));
    // The object now lives in endedItems, so the reference can still be read.
    if (!item.isStolen)
        myProfile.set_HeldItem(0, true);
    set_CritterStats();
    return true;
}

bool critter::drop_Held_Item() {
    // A dropped item can stay in hand with its mark set, so a second drop is refused.
    if (!myHeldItem || myHeldItem->dropped)
        return false;
    myHeldItem->drop_Item();
    set_CritterStats();
    return true;
}

void critter::run_Held_Item_Cooldown() {
    if (myHeldItem)
        myHeldItem->run_Cooldown();
}

bool critter::use_Held_Item() {
    if (!myHeldItem)
        return false;
    const held_item& item = *myHeldItem;
    // use_Me may take the item off. The reference stays good until free_Ended, and comparing
    // addresses then shows whether it is gone.
    const int number = item.myNum;
    if (!myHeldItem->use_Me())
        return false;
    // Only what was really used is offered to the others, and only what is gone can come back.
    const bool isGone = myHeldItem.get() != &item && !item.isStolen;
    // The message stands first so that it is sent even when the item remains. A stolen item never
    // counts as gone, so recycleItem keeps its old number.
    if (!send_Used_Held_Item(*this, number, *this, isGone) && isGone)
        recycleItem = number;
    return true;
}

// --- evolution -------------------------------------------------------------------------------------------------------

void critter::evolve() {
    myProfile.evolve();
    // What its old species could make of the item is not for the new one.
    if (myHeldItem)
        myHeldItem->qualify = false;
    reset_Graphic(false);
    set_Direction(dir);
    if (myBlock)
        myBlock->update_Lvl();
    send_Evolved(*this, *this);
}

void critter::do_Mega_Evolve(bool activate) {
    myProfile.megaEvolve = activate;
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(myProfile, {.abilities = true, .nameCost = true});
    // Having no source, it also ends abilities that others have put on, when switching back as
    // well.
    put_Ability(nullptr, get_Critter_Ability(*this, *this));
    reset_Graphic(false);
}

// Not to be called from inside an effect, ability or item: it could destroy the very object that
// is running.
void critter::free_Ended() {
    free_Ended_Effects();
    endedAbilities.clear();
    endedItems.clear();
}
