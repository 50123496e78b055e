/*
 * Answers yes or no to whether an attack has what it needs, from the life, items, types, stages
 * and effects of its user and target. All the questions share one signature, so those about the
 * user alone leave the target unnamed. `can_Strike_First` and `can_Snatch` ask the borrowing
 * functions, so that they go by the same rules for what can be taken.
 */
#include "attacks/rules.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/held_item.h"
#include "battle/holds.h"
#include "battle/stages.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {
// A dropped item can still be what `get_Held_Item` returns, so it is sorted out here. Null means
// that there is nothing to use.
held_item* get_Item_In_Use(const critter& who) {
    held_item* item = who.get_Held_Item();
    return item && !item->dropped ? item : nullptr;
}

// Any value but 0 counts, so a lowered stage answers yes as well, also for the two questions about
// raised stages.
bool has_Any_Stage(const critter& who, std::initializer_list<battle_stat> which) {
    return std::ranges::any_of(which, [&](battle_stat one) { return who.get_Stage(one) != 0; });
}
} // namespace

bool can_Be_Sown(row_attack&, critter& target) {
    return !target.myProfile.is_Type(GRASS) && !target.find_Effect<effects_Interval_Damage>("drain_seed");
}

// Reads the key of the row's first change, so a row that asks this must have its mark in that
// place.
bool is_Unmarked(row_attack& my, critter& target) {
    return !target.find_Effect<effects>(my.row.does[0].key);
}

bool is_Higher_Level(row_attack& my, critter& target) {
    return my.myParent->myProfile.get_Level() > target.myProfile.get_Level(true);
}

// Exactly half counts: 50 of 100 is yes here and no in `has_More_Than_Half`, so the two are never
// true together.
bool has_Half_Its_Life(row_attack& my, critter&) {
    return my.myParent->life <= my.myParent->totalLife / 2.0;
}

bool has_More_Than_Half(row_attack& my, critter&) {
    return my.myParent->life > my.myParent->totalLife / 2.0;
}

bool has_All_Its_Life(row_attack& my, critter&) {
    return my.myParent->life >= my.myParent->totalLife;
}

bool is_Asleep_Itself(row_attack& my, critter&) {
    return my.myParent->find_Effect<effects_Sleep>() != nullptr;
}

bool is_Target_Asleep(row_attack&, critter& target) {
    return target.find_Effect<effects_Sleep>() != nullptr;
}

bool has_Company(row_attack& my, critter&) {
    return my.myParent->myLevel.get_Own_Side(*my.myParent).size() > 1;
}

// Compares shares, not points: 30 of 100 is less than 20 of 40.
bool has_Less_Life(row_attack& my, critter& target) {
    return my.myParent->get_Life_Share() < target.get_Life_Share();
}

bool has_Berry(row_attack&, critter& target) {
    const held_item* item = target.get_Held_Item();
    return item && item->is_Berry();
}

// -1 stands for no item lost.
bool has_Lost_Item(row_attack& my, critter&) {
    return my.myParent->recycleItem != -1;
}

bool has_Item_To_Throw(row_attack& my, critter&) {
    return my.myParent->get_Held_Item() != nullptr;
}

// The user's item must be in use, but the target's hands must be empty altogether: even a dropped
// item that it still has makes this false. `can_Rob` is the same with the roles exchanged.
bool has_Item_To_Give(row_attack& my, critter& target) {
    return get_Item_In_Use(*my.myParent) && !target.get_Held_Item();
}

bool has_Item_To_Swap(row_attack& my, critter& target) {
    return get_Item_In_Use(*my.myParent) || get_Item_In_Use(target);
}

bool can_Rob(row_attack& my, critter& target) {
    return get_Item_In_Use(target) && !my.myParent->get_Held_Item();
}

bool can_Charm(row_attack& my, critter& target) {
    return my.can_Infatuate(target);
}

bool can_Be_Selected(row_attack&, critter& target) {
    return target.myProfile.cantSelect == 0;
}

bool shares_Type(row_attack& my, critter& target) {
    return std::ranges::any_of(my.myParent->myProfile.get_Type_List(),
                               [&](int type) { return target.myProfile.is_Type(type); });
}

bool is_Of_Grass(row_attack&, critter& target) {
    return target.myProfile.is_Type(GRASS);
}

bool is_Free_To_Go(row_attack& my, critter&) {
    return my.myParent->trapped == 0;
}

bool has_Stages(row_attack&, critter& target) {
    return has_Any_Stage(target, {STAT_ATTACK, STAT_DEFENSE, STAT_SPECIAL_ATTACK, STAT_SPECIAL_DEFENSE, STAT_SPEED,
                                  STAT_ACCURACY, STAT_EVASION});
}

// Looks for the effect behind stages, whatever its stat, where `has_Stages` reads the values of
// seven stats.
bool has_Any_Stage_At_All(row_attack&, critter& target) {
    return target.find_Effect<effects_stack>() != nullptr;
}

bool has_Charge(row_attack& my, critter&) {
    return get_Charges(*my.myParent) > 0;
}

bool one_Has_Attacks_Raised(row_attack& my, critter& target) {
    return has_Any_Stage(target, {STAT_ATTACK, STAT_SPECIAL_ATTACK}) ||
           has_Any_Stage(*my.myParent, {STAT_ATTACK, STAT_SPECIAL_ATTACK});
}

bool one_Has_Defenses_Raised(row_attack& my, critter& target) {
    return has_Any_Stage(target, {STAT_DEFENSE, STAT_SPECIAL_DEFENSE}) ||
           has_Any_Stage(*my.myParent, {STAT_DEFENSE, STAT_SPECIAL_DEFENSE});
}

bool one_Has_Stages(row_attack& my, critter& target) {
    return target.find_Effect<effects_stack>() || my.myParent->find_Effect<effects_stack>();
}

// Equal speed is not enough. Speed is compared first, so the other attack is fetched only for a
// faster user; here it is merely tested for null and let go.
bool can_Strike_First(row_attack& my, critter& target) {
    return my.myParent->get_Effective_Speed() > target.get_Effective_Speed() &&
           stronger_Attack_Of_Target(my, target) != nullptr;
}

// The target needs an attack in hand that can be snatched, and its selected number must be one to
// borrow, which rules out imitators and rows with a script.
bool can_Snatch(row_attack&, critter& target) {
    return target.myAttack && target.myAttack->affectedBySnatch && get_Number_To_Borrow(target) != 0;
}

// `take_Decoy` checks neither of these itself. Exactly a quarter is too little: of 100 in all, 25
// fails and 26 will do.
bool can_Have_Decoy(row_attack& my, critter&) {
    const critter& user = *my.myParent;
    return !user.find_Effect<effects_substitute>() && user.life > user.totalLife / 4;
}
