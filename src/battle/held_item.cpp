/*
 * Runs an item in the hands of its holder. Taking it up puts its factors on the record and
 * dropping it takes them off again, so the two must alternate. The holder's updates count down to
 * a look at whether its moment has come; use then goes through the refusals to the mega evolution,
 * the question about evolving or the rule of the row. Apart from that, it answers questions of its
 * holder and can pass to another critter, who gets a new object.
 */
#include "battle/held_item.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/held_item_row.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {
/// The item looks whether its moment has come in the first update and then every 31.
constexpr int period = 30;
/// The species whose type follows the plate that it holds.
constexpr int plateSpecies = 493;
} // namespace

bool held_item_row::makes_Evolve(const profile_critter& who) const {
    return std::ranges::find(evolves, who.num) != std::end(evolves) && (!only_If || only_If(who));
}

held_item::held_item(const held_item_row& what, int num, critter& holder) : row(what), myNum(num), myCritter(holder) {}

void held_item::init() {
    profile_critter& record = myCritter.myProfile;
    qualify = row.mega != 0 ? record.num == row.species : row.makes_Evolve(record);
    // Only the first type is replaced; a second one stays.
    if (is_Kept())
        record.change_Types(&row, [type = row.type](std::vector<int>& types) { types[0] = type; });
    record.mod_Accuracy *= row.accuracy;
    record.mod_Normal_Damage *= row.normalDamage;
    record.causeFlinch += row.flinch;
}

// Undoes exactly what `init` put on the record, which is why the factors for accuracy and normal
// damage must not be 0.
void held_item::drop_Item() {
    dropped = true;
    profile_critter& record = myCritter.myProfile;
    record.mod_Accuracy /= row.accuracy;
    record.mod_Normal_Damage /= row.normalDamage;
    record.causeFlinch -= row.flinch;
}

bool held_item::is_Kept() const {
    return row.plate && myCritter.myProfile.num == plateSpecies;
}

void held_item::run_Cooldown() {
    if (dropped)
        return;
    if (currentCooldown != 0) {
        --currentCooldown;
        return;
    }
    // Set before the look, so one that finds nothing waits just as long.
    currentCooldown = period;
    if (!is_Time())
        return;
    // Before anybody can refuse the berry.
    if (is_Berry())
        myCritter.myAbility->tell(used_Berry, {.what = myNum});
    myCritter.use_Held_Item();
}

bool held_item::is_Time() {
    if (row.does && row.usedUp) {
        // With 100 life in all, the holder eats at 33 or less, unless something scales that limit.
        const int third = to_Int(myCritter.totalLife / 3.0);
        return myCritter.life <= to_Int(myCritter.scale(berry_Use_Percentage, third, {.what = myNum}));
    }
    // A stone may ask from the bench; a mega evolution waits until its holder is in play.
    return qualify && !hasActed && (row.mega == 0 || myCritter.inPlay);
}

bool held_item::use_Me() {
    if (dropped || !myCritter.alive || !myCritter.ask(on_Try_Use_Item, {.what = myNum}))
        return false;
    // On the bench it eats in peace.
    if (is_Berry() && ((myCritter.inPlay && myCritter.under(aura::berry_block)) ||
                       myCritter.find_Effect<effects_stamp>("berry_block")))
        return false;
    if (!do_Actual())
        return false;
    // Only a use that changed something gets here; a failed one leaves the wait and the item as
    // they were.
    currentCooldown = period;
    if (row.usedUp)
        remove_Me();
    return true;
}

bool held_item::do_Actual() {
    if (row.mega != 0) {
        // The form lasts until the level ends; once is enough.
        if (!qualify || std::exchange(hasActed, true))
            return false;
        myCritter.myProfile.megaWhich = row.mega;
        myCritter.myLevel.do_Mega_Evolve(myCritter);
        return true;
    }
    if (row.evolves[0] != 0) {
        // Whoever waits for another dialog already asks again later. The dialog uses the item up; if the player stops
        // it there, it asks no more by itself, but can still be pressed.
        if (qualify && myCritter.myLevel.check_Level_Up(myCritter, myNum))
            hasActed = true;
        // The answer is no even when the dialog opens, or `use_Me` would take the item for used.
        return false;
    }
    return do_Actual_To_Other(myCritter);
}

bool held_item::do_Actual_To_Other(critter& who) {
    return row.does && row.does(*new_Attack(who), who);
}

bool held_item::go_To(critter& thief) {
    profile_critter& owner = myCritter.myProfile;
    // An item stolen before still counts as one that comes back, whoever holds it now.
    const bool comesBack = isStolen || owner.yourCritter;
    myCritter.drop_Held_Item();
    held_item* const own = thief.get_Held_Item();
    if (comesBack && thief.myProfile.yourCritter) {
        // Its owner still has it, knocked off, and takes it up again. With anybody else there would be two of it.
        if (own && own->dropped && own->myNum == myNum) {
            own->dropped = false;
            // Puts back the factors that the drop had taken off.
            own->init();
            thief.set_CritterStats();
        }
        return true;
    }
    if (own)
        thief.remove_Held_Item(*own);
    std::unique_ptr<held_item> taken = thief.find_Held_Item(myNum);
    taken->isStolen = comesBack;
    // An item that comes back stays in its owner's record, as that is how it is had again after
    // the level.
    if (!comesBack)
        owner.set_HeldItem(0);
    return thief.add_Held_Item(std::move(taken));
}

bool held_item::give_To(critter& who) {
    // Asked as no attack, so the holder's own refusal to be robbed does not count here.
    if (isStolen || !can_Lose_Item(false) || who.get_Held_Item())
        return false;
    myCritter.remove_Held_Item(*this);
    return who.add_Held_Item(who.find_Held_Item(myNum));
}

void held_item::remove_Me() {
    // An item knocked off has had its factors removed already; doing it twice would leave the
    // record wrong.
    if (!dropped)
        drop_Item();
    myCritter.remove_Held_Item(*this);
}

bool held_item::evolves_Holder() const {
    return qualify && !dropped && row.evolves[0] != 0;
}

// A row with `lasts` goes on answering after the item was knocked off. A type or species of 0 in
// the row fits everybody.
bool held_item::answers(hook which, const question& about) const {
    return row.answers == which && (row.lasts || !dropped) && (row.type == 0 || row.type == about.what) &&
           (row.species == 0 || row.species == myCritter.myProfile.num);
}

bool held_item::ask(hook which, bool answer, const question& about) {
    // The place of the hook in its list decides: from `first_No` on the item makes the answer
    // true, before it false.
    return answers(which, about) ? which >= first_No : answer;
}

double held_item::scale(hook which, double x, const question& about) {
    if (!answers(which, about))
        return x;
    if (row.plate)
        show_Item_Name();
    // A rule of the row takes the place of the plain factor: 50 times 1.2 gives 60 only where
    // `get` is not set.
    return row.get ? row.get(*this, x) : x * row.times;
}

bool held_item::can_Lose_Item(bool byAttack) const {
    return !dropped && !is_Kept() && (!byAttack || myCritter.ask(can_Steal_Item, {.what = myNum}));
}

// Without the item list, or for a number it does not know, the answer is no.
bool held_item::is_Berry(int number) {
    const bag_item* item = utilities::ITEM_UTILITY ? utilities::ITEM_UTILITY->get_Items(number) : nullptr;
    return item && item->category == CATEGORY_BERRIES;
}

void held_item::show_Item_Name() {
    if (const bag_item* item = utilities::ITEM_UTILITY ? utilities::ITEM_UTILITY->get_Items(myNum) : nullptr)
        show_Name_Over(myCritter, item->name);
}
