#pragma once

#include "attacks/row_attack.h"

#include <array>

// The functions that rows of the attack table name. Each answers one question, or does one thing, as its name says.
// `my` is the attack, its user is `my.myParent`.

// --- power; without a target somebody merely asks --------------------------------------------------------------------
int less_If_Walking_Back(row_attack& my, critter* target);
int by_Weight(row_attack& my, critter* target);
int by_Weight_Ratio(row_attack& my, critter* target);
int by_Speed_Ratio(row_attack& my, critter* target);
int by_Slowness(row_attack& my, critter* target);
int double_If_Faster(row_attack& my, critter* target);
int double_Against_Half_Life(row_attack& my, critter* target);
int double_Against_Status(row_attack& my, critter* target);
int double_Against_Poison(row_attack& my, critter* target);
int double_Against_Shrunk(row_attack& my, critter* target);
int double_Against_Attacker(row_attack& my, critter* target);
int double_At_Own_Half_Life(row_attack& my, critter* target);
int double_With_Own_Status(row_attack& my, critter* target);
int double_Without_Item(row_attack& my, critter* target);
/// The same, but hardly anything with a candle in its hands.
int by_Load(row_attack& my, critter* target);
int double_With_Chorus(row_attack& my, critter* target);
int double_After_A_Loss(row_attack& my, critter* target);
int double_With_Twin(row_attack& my, critter* target);
int by_Own_Life(row_attack& my, critter* target);
/// The same, but the share is worked out first, which now and then costs a point.
int by_Own_Life_Share(row_attack& my, critter* target);
int by_Life_Of_Target(row_attack& my, critter* target);
int by_Little_Life(row_attack& my, critter* target);
int by_Little_Life_In_48ths(row_attack& my, critter* target);
int by_Missing_Life(row_attack& my, critter* target);
int by_Own_Stages(row_attack& my, critter* target);
int by_Stages_Of_Target(row_attack& my, critter* target);
int by_Drawn_Size(row_attack& my, critter* target);
int by_Drawn_Gift(row_attack& my, critter* target);
int by_Aura(row_attack& my, critter* target);
int by_Charges(row_attack& my, critter* target);
int by_Thrown_Item(row_attack& my, critter* target);
int by_Held_Treasure(row_attack& my, critter* target);
int by_Held_Berry(row_attack& my, critter* target);
/// Takes the type of the plate in its user's hands: for the next blow, and for good.
int take_Plate_Type(row_attack& my, critter* target);
int by_Weather(row_attack& my, critter* target);
int by_Base_Attack(row_attack& my, critter* target);
int grows_Every_Third(row_attack& my, critter* target);
/// These go one step on whenever anybody asks, if only an ability.
int grows_To_Five(row_attack& my, critter* target);
int grows_While_Rolling(row_attack& my, critter* target);
int grows_By_Doubling(row_attack& my, critter* target);
int grows_To_Three(row_attack& my, critter* target);
int grows_To_A_Finale(row_attack& my, critter* target);

/// How many charges a critter has stored.
int get_Charges(const critter& who);

// --- type ------------------------------------------------------------------------------------------------------------
int get_Weather_Type(row_attack& my);
int get_Berry_Type(row_attack& my);
int get_Plate_Type(row_attack& my);

// --- accuracy --------------------------------------------------------------------------------------------------------
int sure_In_Rain(row_attack& my, int accuracy);

// --- the damage itself -----------------------------------------------------------------------------------------------
template <int Damage>
int always(row_attack&, int, critter&) {
    return Damage;
}
int twenty(row_attack& my, int damage, critter& target);
int own_Level(row_attack& my, int damage, critter& target);
int half_The_Smaller_Life(row_attack& my, int damage, critter& target);
int level_By_Luck(row_attack& my, int damage, critter& target);
int all_Its_Life(row_attack& my, critter& target);
int own_Whole_Life(row_attack& my, critter& target);
int quarter_Of_Own_Life(row_attack& my, critter& target);
int leaves_One_Life(row_attack& my, critter& target);
int fourfold_Against_Water(row_attack& my, critter& target);
/// Ends what ails the target, and then strikes twice as hard.
template <int Ailment>
int cure_And_Double(row_attack& my, critter& target) {
    const int times = end_Ailments(target, Ailment) ? 2 : 1;
    return my.get_Damage(target, {.movePower = my.row.power * times});
}
/// What would burn if the attack hurt.
int faint_Glow(row_attack& my, critter& target);

// --- whether it can do something -------------------------------------------------------------------------------------
bool can_Be_Sown(row_attack& my, critter& target);
bool is_Unmarked(row_attack& my, critter& target);
bool is_Higher_Level(row_attack& my, critter& target);
bool has_Half_Its_Life(row_attack& my, critter& target);
bool has_More_Than_Half(row_attack& my, critter& target);
bool has_All_Its_Life(row_attack& my, critter& target);
bool is_Asleep_Itself(row_attack& my, critter& target);
bool is_Target_Asleep(row_attack& my, critter& target);
bool has_Company(row_attack& my, critter& target);
bool has_Less_Life(row_attack& my, critter& target);
bool has_Berry(row_attack& my, critter& target);
bool has_Lost_Item(row_attack& my, critter& target);
bool has_Item_To_Throw(row_attack& my, critter& target);
bool has_Item_To_Give(row_attack& my, critter& target);
bool has_Item_To_Swap(row_attack& my, critter& target);
bool can_Rob(row_attack& my, critter& target);
bool can_Charm(row_attack& my, critter& target);
bool can_Be_Selected(row_attack& my, critter& target);
bool shares_Type(row_attack& my, critter& target);
bool is_Of_Grass(row_attack& my, critter& target);
bool is_Free_To_Go(row_attack& my, critter& target);
bool has_Stages(row_attack& my, critter& target);
bool has_Any_Stage_At_All(row_attack& my, critter& target);
bool has_Charge(row_attack& my, critter& target);
bool one_Has_Attacks_Raised(row_attack& my, critter& target);
bool one_Has_Defenses_Raised(row_attack& my, critter& target);
bool one_Has_Stages(row_attack& my, critter& target);
bool can_Strike_First(row_attack& my, critter& target);
bool can_Snatch(row_attack& my, critter& target);
bool can_Have_Decoy(row_attack& my, critter& target);

// --- other attacks that act in place of this one ---------------------------------------------------------------------
/// What the record of a critter has selected, also while it is a copy; 0 for an empty slot.
int get_Selected_Number(const critter& who);
/// The same, but 0 also for what nobody can borrow.
int get_Number_To_Borrow(const critter& who);
std::shared_ptr<attack> attack_Of_Target(row_attack& my, critter& target);
std::shared_ptr<attack> stronger_Attack_Of_Target(row_attack& my, critter& target);
std::shared_ptr<attack> attack_Of_Ally(row_attack& my, critter& target);
std::shared_ptr<attack> one_Of_Eight(row_attack& my, critter& target);

// --- looks -----------------------------------------------------------------------------------------------------------
void grow_With_Uses(row_attack& my, critter& target, flight& way);
void grow_With_Twin(row_attack& my, critter& target, flight& way);
void glow_By_Power(row_attack& my, critter& target, flight& way);

// --- objects on the field --------------------------------------------------------------------------------------------
void rain(row_attack& my, critter& aimed);
void sunshine(row_attack& my, critter& aimed);
void hail(row_attack& my, critter& aimed);
void sandstorm(row_attack& my, critter& aimed);
void grass_Field(row_attack& my, critter& aimed);
void mist_Field(row_attack& my, critter& aimed);
void speed_Room(row_attack& my, critter& aimed);
void defense_Room(row_attack& my, critter& aimed);
void idle_Room(row_attack& my, critter& aimed);
void spikes(row_attack& my, critter& aimed);
void pointed_Stones(row_attack& my, critter& aimed);
void toxic_Floor(row_attack& my, critter& aimed);
void blinding_Flash(row_attack& my, critter& aimed);
void burning_Flash(row_attack& my, critter& aimed);
void clear_Fog(row_attack& my, critter& aimed);
void clearing_Cloud(row_attack& my, critter& aimed);
void cure_Cloud(row_attack& my, critter& aimed);
void guarding_Cloud(row_attack& my, critter& aimed);
void petal_Storm(row_attack& my, critter& aimed);
void falling_Wish(row_attack& my, critter& aimed);

// --- changes, beside those of battle/change.h ------------------------------------------------------------------------
/// Leaves a mark under the key, for so many updates or without end, coloured if the row gives a colour. With an
/// `amount` a clip is seen on it as long. Nobody carries the same one twice.
bool mark(attack& with, critter& who, const change& what);
/// The same beside one that is there already.
bool mark_Again(attack& with, critter& who, const change& what);
/// Marks whoever has the attack itself, but nobody who borrows it.
bool mark_Itself(attack& with, critter& who, const change& what);
/// Lets go of its candy, whatever protects it.
bool lose_Candy(attack& with, critter& who, const change& what);
/// On and off by turns.
bool toggle_Mark(attack& with, critter& who, const change& what);
/// Ends the mark of a key, with the timer round it.
bool end_Mark(attack& with, critter& who, const change& what);
/// A mark that others use up; a new one takes the place of the old.
bool count_Uses(attack& with, critter& who, const change& what);
bool endure(attack& with, critter& who, const change& what);
/// Stops ten attacks, for so many updates at most.
bool shield(attack& with, critter& who, const change& what);
bool break_Shield(attack& with, critter& who, const change& what);
/// With an `amount` the attack's own clip is seen on it as long.
bool trap(attack& with, critter& who, const change& what);
bool free_Itself(attack& with, critter& who, const change& what);
/// Cures all conditions for so many updates, with an `amount` under a clip.
bool guard_Health(attack& with, critter& who, const change& what);
bool block_Healing(attack& with, critter& who, const change& what);
bool disable(attack& with, critter& who, const change& what);
/// The same as for a trap.
bool draw_Attention(attack& with, critter& who, const change& what);
bool levitate(attack& with, critter& who, const change& what);
bool startle(attack& with, critter& who, const change& what);
/// A light touch beside the blow: it takes no life, but abilities answer it like the blow itself.
bool graze(attack& with, critter& who, const change& what);
/// With an `amount` whatever shields it.
bool turn_Around(attack& with, critter& who, const change& what);
/// In `amount` of 99 cases, and each critter once.
bool turn_Back_Once(attack& with, critter& who, const change& what);
bool take_Decoy(attack& with, critter& who, const change& what);
bool transform(attack& with, critter& who, const change& what);

/// Percent of the total life.
bool heal(attack& with, critter& who, const change& what);
bool heal_Half_Or_Quarter(attack& with, critter& who, const change& what);
bool heal_By_Weather(attack& with, critter& who, const change& what);
/// One part in `amount` of the total life every `frames` updates, without end.
bool regenerate(attack& with, critter& who, const change& what);
bool take_Root(attack& with, critter& who, const change& what);
bool rest_On_Perch(attack& with, critter& who, const change& what);
bool sleep_Well(attack& with, critter& who, const change& what);
bool even_Out_Life(attack& with, critter& who, const change& what);
/// At the throw: what the seed will take, and from whom.
bool choose_Seed(attack& with, critter& who, const change& what);
bool sow_Seed(attack& with, critter& who, const change& what);
bool wake_Up(attack& with, critter& who, const change& what);
/// Paralysis that some abilities turn away.
bool shock(attack& with, critter& who, const change& what);
bool hand_Over_Conditions(attack& with, critter& who, const change& what);
bool one_Of_Five_Conditions(attack& with, critter& who, const change& what);
/// At the throw: how likely sleep will be.
bool take_Aim(attack& with, critter& who, const change& what);
bool sleep_By_Aim(attack& with, critter& who, const change& what);
/// At every so many uses.
bool confuse_At_Every(attack& with, critter& who, const change& what);

/// What the stages of a critter are, in the order of `battle_stat`.
using stage_list = std::array<int, NO_STAT>;
/// Ends the stages that the sum names (see `one_Stage`), or all for 0, and answers what they were.
stage_list take_Off_Stages(critter& who, int sum = 0);
/// Gives somebody the stages of another one.
bool hand_On_Stages(attack& with, critter& who, const stage_list& stages);

/// Ends the stages that `amount` sums up (see `one_Stage`); 0 means all.
bool clear_Stages(attack& with, critter& who, const change& what);
bool copy_Stages(attack& with, critter& who, const change& what);
bool swap_Stages(attack& with, critter& who, const change& what);
bool pass_Stages(attack& with, critter& who, const change& what);
bool turn_Stages(attack& with, critter& who, const change& what);
bool grow_In_Sun(attack& with, critter& who, const change& what);
bool raise_One(attack& with, critter& who, const change& what);
bool store_Charge(attack& with, critter& who, const change& what);
bool spend_Charge(attack& with, critter& who, const change& what);
bool heal_By_Charges(attack& with, critter& who, const change& what);
bool share_Attacks(attack& with, critter& who, const change& what);
bool share_Defenses(attack& with, critter& who, const change& what);
bool lose_Weight(attack& with, critter& who, const change& what);
bool raise_Reward(attack& with, critter& who, const change& what);

/// All its types become the one of `amount`.
bool set_Type(attack& with, critter& who, const change& what);
bool add_Type(attack& with, critter& who, const change& what);
bool copy_Types(attack& with, critter& who, const change& what);
bool take_Type_Of_Attack(attack& with, critter& who, const change& what);
bool take_Resistant_Type(attack& with, critter& who, const change& what);
bool electrify_Attacks(attack& with, critter& who, const change& what);
/// At the throw: the shot leaves the ability of `amount` in the end, 0 for none that does anything.
bool set_Ability(attack& with, critter& who, const change& what);
bool give_Ability(attack& with, critter& who, const change& what);
bool copy_Ability(attack& with, critter& who, const change& what);
bool swap_Abilities(attack& with, critter& who, const change& what);

bool take_Berry(attack& with, critter& who, const change& what);
bool drop_Item(attack& with, critter& who, const change& what);
bool block_Item(attack& with, critter& who, const change& what);
bool swap_Items(attack& with, critter& who, const change& what);
bool give_Item(attack& with, critter& who, const change& what);
bool find_Item(attack& with, critter& who, const change& what);

/// What happens to the attack that the critter has selected.
bool delay_Attack(attack& with, critter& who, const change& what);
bool slow_Attack(attack& with, critter& who, const change& what);
bool restart_Attack(attack& with, critter& who, const change& what);
bool quicken_In_Sun(attack& with, critter& who, const change& what);

bool move_To_Any_Spot(attack& with, critter& who, const change& what);
bool move_To_Ally(attack& with, critter& who, const change& what);
bool trade_Places(attack& with, critter& who, const change& what);
bool leave_Field(attack& with, critter& who, const change& what);

/// The sum of these tells some of the stages of a critter.
constexpr int one_Stage(battle_stat which) {
    return 1 << which;
}

// --- classes of their own --------------------------------------------------------------------------------------------
template <class kind>
std::shared_ptr<attack> make_Attack(const attack_row& what, critter* who) {
    return std::make_shared<kind>(what, who);
}
