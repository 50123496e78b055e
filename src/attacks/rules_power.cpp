/*
 * Works out the power, type, accuracy, look and final damage of attacks, one small function for
 * each rule. Power rules that read the target accept null and then return the plain power of the
 * row. Several rules keep state in my.memory: the growing ones count steps there, and
 * take_Plate_Type stores a type for get_Plate_Type. One attack can therefore use that field for
 * one purpose only. The damage rules at the end take a real target and replace or adjust the usual
 * amount.
 */
#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/held_item.h"
#include "battle/held_item_row.h"
#include "catalogue/formulas.h"
#include "field/weather.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
int doubled(const row_attack& my, bool when) {
    return when ? my.row.power * 2 : my.row.power;
}

// Lowered stages count as 0 and do not offset raised ones: +2, -1 and +3 make 5.
int sum_Raised(critter& who) {
    int sum = 0;
    for (int which = 0; which < NO_STAT; ++which)
        sum += std::max(who.get_Stage(static_cast<battle_stat>(which)), 0);
    return sum;
}

bool is_Curled_Up(const row_attack& my) {
    return my.myParent->find_Effect<effects_stamp>("curled_up") != nullptr;
}

/// Counts from 1 to the last step and begins anew, one on whenever anybody asks for the power.
int take_Step(row_attack& my, int last) {
    // With last at 5, memory goes 0, 1, 2, 3, 4, 5, 1 and so on. The result is never 0, which the
    // callers rely on when they multiply or shift by it.
    return my.memory = my.memory % last + 1;
}

bool knows(const critter& who, int number) {
    for (int slot = 1; slot <= 4; ++slot)
        if (who.myProfile.get_Move(slot) == number)
            return true;
    return false;
}

/// Of the twins each doubles while anybody on the field knows the other.
bool has_Twin(const row_attack& my) {
    const int twin = my.num == 420 ? 421 : 420;
    return std::ranges::any_of(my.myParent->myLevel.get_Everybody_List(),
                               [twin](const critter* who) { return knows(*who, twin); });
}

// 0 stands for empty hands, which double_Without_Item and by_Held_Treasure test for.
int get_Item_Number(const critter& who) {
    return who.get_Held_Item() ? who.get_Held_Item()->myNum : 0;
}

/// 0 when it has no berry that gives one.
int get_Type_Of_Berry(const critter& who) {
    const held_item* item = who.get_Held_Item();
    return item && item->is_Berry() ? item->row.type : 0;
}
} // namespace

int less_If_Walking_Back(row_attack& my, critter* target) {
    // Integer halving: 75 becomes 37.
    return target && target->turnedAround ? my.row.power / 2 : my.row.power;
}

int by_Weight(row_attack& my, critter* target) {
    if (!target)
        return my.row.power;
    const double weight = target->get_Effective_Weight();
    // Tested from the heaviest down, with each limit belonging to the higher band: 100 gives 100,
    // and 99.9 gives 80.
    return weight >= 200 ? 120 : weight >= 100 ? 100 : weight >= 50 ? 80 : weight >= 25 ? 60 : weight >= 10 ? 40 : 20;
}

int by_Weight_Ratio(row_attack& my, critter* target) {
    if (!target)
        return my.row.power;
    const double own = my.myParent->get_Effective_Weight();
    const double other = target->get_Effective_Weight();
    // The target's weight in percent of the user's: 50 against 200 is 25 and gives 100. A user
    // without weight would divide by zero, so it gets 1000, which ends at 40, or 0 for a negative
    // target weight.
    const double share = own == 0 ? (other < 0 ? 0 : 1000) : 100 * (other / own);
    return share <= 20 ? 120 : share <= 25 ? 100 : share <= 33 ? 80 : share <= 50 ? 60 : 40;
}

int by_Speed_Ratio(row_attack& my, critter* target) {
    if (!target)
        return my.row.power;
    // The floor of 0.001 keeps a target with no speed from dividing by zero. Exactly 4 still gives
    // 120; only more than that gives 150.
    const double ratio = my.myParent->get_Effective_Speed() / std::max(target->get_Effective_Speed(), 0.001);
    return ratio > 4 ? 150 : ratio >= 3 ? 120 : ratio >= 2 ? 80 : ratio >= 1 ? 60 : 40;
}

int by_Slowness(row_attack& my, critter* target) {
    if (!target)
        return my.row.power;
    const double own = my.myParent->get_Effective_Speed();
    const double other = target->get_Effective_Speed();
    // A speed of 0 on either side gives 1 and avoids the division. Otherwise a user at 50 against
    // 100 gets 50, and from six times the speed on the limit of 150 holds.
    return own == 0 || other == 0 ? 1 : std::clamp(to_Int(25 * (other / own)), 1, 150);
}

int double_If_Faster(row_attack& my, critter* target) {
    // Equal speeds do not double.
    return doubled(my, target && my.myParent->get_Effective_Speed() > target->get_Effective_Speed());
}

int double_Against_Half_Life(row_attack& my, critter* target) {
    return doubled(my, target && target->life <= target->totalLife / 2.0);
}

int double_Against_Status(row_attack& my, critter* target) {
    return doubled(my, target && attack::have_Status(*target));
}

int double_Against_Poison(row_attack& my, critter* target) {
    // Asks for the damaging kind of effect, so some other kind under the same key does not count.
    return doubled(my, target && target->find_Effect<effects_Interval_Damage>("poison"));
}

int double_Against_Shrunk(row_attack& my, critter* target) {
    return doubled(my, target && target->find_Effect<effects_stamp>("shrunk"));
}

int double_Against_Attacker(row_attack& my, critter* target) {
    return doubled(my, target && my.myParent->check_If_He_Hit_Me(*target));
}

int double_At_Own_Half_Life(row_attack& my, critter*) {
    return doubled(my, my.myParent->life <= my.myParent->totalLife / 2.0);
}

int double_With_Own_Status(row_attack& my, critter*) {
    return doubled(my, is_Ill(*my.myParent, AIL_BURN + AIL_POISON + AIL_PARALYSIS));
}

int double_Without_Item(row_attack& my, critter*) {
    return doubled(my, get_Item_Number(*my.myParent) == 0);
}

int by_Load(row_attack& my, critter* target) {
    constexpr int candle = 17;
    // Item 17 fixes the power at 10, before the question of empty hands is asked.
    return get_Item_Number(*my.myParent) == candle ? 10 : double_Without_Item(my, target);
}

int double_With_Chorus(row_attack& my, critter*) {
    // Only the player's side sings, also for an enemy.
    const critter& user = *my.myParent;
    // An ally counts only while its current attack has the same number; the user itself is left
    // out, or it would always find its own.
    return doubled(my, std::ranges::any_of(user.myLevel.get_Friendly_List(), [&](const critter* who) {
                       return who != &user && who->myAttack && who->myAttack->num == my.num;
                   }));
}

int double_After_A_Loss(row_attack& my, critter*) {
    // The enemies have always lost somebody.
    const critter& user = *my.myParent;
    return doubled(my,
                   user.myLevel.is_Enemy(user) || std::ranges::any_of(user.myLevel.get_Friendly_List(),
                                                                      [](const critter* who) { return !who->alive; }));
}

int double_With_Twin(row_attack& my, critter*) {
    return doubled(my, has_Twin(my));
}

int by_Own_Life(row_attack& my, critter*) {
    // Multiplying before dividing keeps the fraction: 150 * 50 / 200 is 37, while 50 / 200 alone
    // would be 0.
    return my.row.power * my.myParent->life / my.myParent->totalLife;
}

int by_Own_Life_Share(row_attack& my, critter*) {
    return to_Int(my.row.power * my.myParent->get_Life_Share());
}

int by_Life_Of_Target(row_attack& my, critter* target) {
    // The added 1 keeps the power above 0 for a nearly beaten target; at full life 120 becomes
    // 121.
    return target ? to_Int(my.row.power * target->get_Life_Share()) + 1 : my.row.power;
}

int by_Little_Life(row_attack& my, critter*) {
    const double share = 100 * my.myParent->get_Life_Share();
    // The less life is left, the stronger: a share of 0.3 is 30 and gives 80, and below 5 it gives
    // 200.
    return share >= 71 ? 20 : share >= 36 ? 40 : share >= 21 ? 80 : share >= 11 ? 100 : share >= 5 ? 150 : 200;
}

int by_Little_Life_In_48ths(row_attack& my, critter*) {
    // Life in 48ths as a fraction, not rounded: 100 of 200 is 24 and gives 40.
    const double part = 48.0 * my.myParent->life / my.myParent->totalLife;
    return part > 32 ? 20 : part >= 17 ? 40 : part >= 10 ? 80 : part >= 5 ? 100 : part >= 2 ? 150 : 200;
}

int by_Missing_Life(row_attack& my, critter*) {
    // Three for each percent of life that is missing: at three quarters of life it is 75. Full
    // life would give 0, so 3 takes its place.
    const int power = to_Int((100 - 100 * my.myParent->get_Life_Share()) * 3);
    return power == 0 ? 3 : power;
}

int by_Own_Stages(row_attack& my, critter*) {
    // Nothing raised still gives 20, three stages give 60, and from ten on it stays at 200.
    return std::clamp(20 * sum_Raised(*my.myParent), 20, 200);
}

int by_Stages_Of_Target(row_attack& my, critter* target) {
    // Adds to the power of the row and has no upper limit here, unlike by_Own_Stages.
    return target ? my.row.power + 20 * sum_Raised(*target) : my.row.power;
}

int by_Drawn_Size(row_attack& my, critter* target) {
    if (!target)
        return my.row.power;
    const int drawn = Rndm::integer(0, 101);
    return drawn <= 5    ? 10
           : drawn <= 15 ? 30
           : drawn <= 35 ? 50
           : drawn <= 65 ? 70
           : drawn <= 85 ? 90
           : drawn <= 95 ? 110
                         : 150;
}

int by_Drawn_Gift(row_attack&, critter*) {
    const int drawn = Rndm::integer(0, 101);
    return drawn <= 37 ? 80 : drawn <= 54 ? 120 : 40;
}

int by_Aura(row_attack& my, critter*) {
    return to_Int(my.myParent->scale(aura_Increase, my.row.power, {.with = &my}));
}

int by_Charges(row_attack& my, critter* target) {
    // The charges are those of the user, though the target decides whether they are counted; with
    // none the power is 0.
    return target ? my.row.power * get_Charges(*my.myParent) : my.row.power;
}

int by_Thrown_Item(row_attack& my, critter*) {
    const held_item* item = my.myParent->get_Held_Item();
    return item ? item->row.thrown : 0;
}

int by_Held_Treasure(row_attack& my, critter*) {
    const int item = get_Item_Number(*my.myParent);
    return item == 0 ? 10 : item == 17 ? 130 : 100;
}

int by_Held_Berry(row_attack& my, critter*) {
    return get_Type_Of_Berry(*my.myParent) ? 60 : 20;
}

int take_Plate_Type(row_attack& my, critter* target) {
    const held_item* item = my.myParent->get_Held_Item();
    // The type is stored only when a target is given, so a mere question about the power leaves
    // the memory alone. The power itself never changes here.
    if (target && item && item->row.plate)
        my.memory = item->row.type;
    return my.row.power;
}

int by_Weather(row_attack& my, critter*) {
    // Looks at the type that the row's own rule gives, not at the weather, so the two must agree
    // in the row.
    return doubled(my, my.row.get_Type(my) != NORMAL);
}

int by_Base_Attack(row_attack& my, critter*) {
    return my.myParent->myProfile.base_Attack / 10 + 5;
}

int grows_Every_Third(row_attack& my, critter*) {
    // Uses 0 to 2 give 20, 3 to 5 give 40, and so on up to 160 for 21 to 23; use 24 begins again
    // at 20.
    return 20 * (std::max(my.uses, 1) / 3 % 8 + 1);
}

int grows_To_Five(row_attack& my, critter*) {
    return my.row.power * take_Step(my, 5);
}

int grows_While_Rolling(row_attack& my, critter*) {
    // Being curled up adds one whole step, so the factor runs from 2 to 6 instead of 1 to 5.
    return my.row.power * (take_Step(my, 5) + is_Curled_Up(my));
}

int grows_By_Doubling(row_attack& my, critter*) {
    // The step less one is the shift, so 30 grows to 60, 120, 240 and 480, and each is doubled
    // when curled up.
    return (my.row.power << (take_Step(my, 5) - 1)) * (is_Curled_Up(my) ? 2 : 1);
}

int grows_To_Three(row_attack& my, critter*) {
    return my.row.power * take_Step(my, 3);
}

int grows_To_A_Finale(row_attack& my, critter*) {
    // The first of all comes only once.
    static constexpr int powers[] = {40, 40, 50, 60, 80, 200};
    // Read before the step moves on. Memory 0 occurs only at the start, so the powers run 40, 40,
    // 50, 60, 80, 200 and then go on from the second 40.
    const int now = my.memory;
    take_Step(my, 5);
    return powers[now];
}

// --- type ------------------------------------------------------------------------------------------------------------

int get_Weather_Type(row_attack& my) {
    // No weather, and weather without a case below, both end as NORMAL, which by_Weather takes as
    // no reason to double.
    const path_effect_weather* now = find_Weather(my.myParent->myLevel);
    if (!now)
        return NORMAL;
    switch (now->myWeather) {
    case weather::sand:
        return ROCK;
    case weather::sun:
        return FIRE;
    case weather::rain:
        return WATER;
    case weather::hail:
        return ICE;
    default:
        return NORMAL;
    }
}

int get_Berry_Type(row_attack& my) {
    const int type = get_Type_Of_Berry(*my.myParent);
    return type ? type : NORMAL;
}

int get_Plate_Type(row_attack& my) {
    // 0 means that take_Plate_Type has stored nothing yet, and the attack keeps its own type.
    return my.memory ? my.memory : my.myType;
}

// --- accuracy and looks ----------------------------------------------------------------------------------------------

int sure_In_Rain(row_attack& my, int accuracy) {
    if (is_Under_Weather(*my.myParent, weather::sun))
        return accuracy / 2;
    return is_Under_Weather(*my.myParent, weather::rain) ? 10000 : accuracy;
}

void grow_With_Uses(row_attack& my, critter&, flight& way) {
    // The remainder turns step 5 into 0, because the next step is 1 again: memory 4 gives 2.2 and
    // memory 5 gives 1. Being curled up adds 0.3.
    way.scale = 1 + 0.3 * (my.memory % 5 + is_Curled_Up(my));
}

void grow_With_Twin(row_attack& my, critter&, flight& way) {
    way.scale = has_Twin(my) ? 1.5 : 1;
}

void glow_By_Power(row_attack& my, critter&, flight& way) {
    // This asks for the power, so it does not go with a rule that uses take_Step, which moves on
    // at each question. An unchanged power leaves the strength as it was.
    const int power = my.get_Move_Power();
    if (power != my.row.power)
        way.strength = power > my.row.power ? 0.7 : 0.05;
}

// --- the damage itself -----------------------------------------------------------------------------------------------

namespace {
/// Whatever has become of the type since.
bool is_Immune(const row_attack& my, const critter& target) {
    // Uses the attack's own myType, where level_By_Luck asks get_Move_Type and so follows a
    // changed type.
    return attack::check_Type_Weakness(my.myType, target, false) == 0;
}
} // namespace

int twenty(row_attack& my, int, critter& target) {
    return is_Immune(my, target) ? 0 : 20;
}

int own_Level(row_attack& my, int, critter& target) {
    return is_Immune(my, target) ? 0 : my.myParent->myProfile.get_Level();
}

// Lives of 90 and 31 give 45 and 15, so 15 is dealt. At least 1 is dealt unless the target is
// immune.
int half_The_Smaller_Life(row_attack& my, int, critter& target) {
    return is_Immune(my, target) ? 0 : std::max(std::min(my.myParent->life / 2, target.life / 2), 1);
}

int level_By_Luck(row_attack& my, int, critter& target) {
    if (my.check_Weakness(my.get_Move_Type(), target) == 0)
        return 0;
    const int drawn = Rndm::integer(0, 11);
    // At level 50 a draw of 0 gives 25 and a draw of 10 gives 75. The lower limit matters at level
    // 1, where a draw of 0 comes to only 0.5.
    return std::max(to_Int((drawn + 5) * (my.myParent->myProfile.get_Level() / 10.0)), 1);
}

int all_Its_Life(row_attack&, critter& target) {
    return target.totalLife;
}

int own_Whole_Life(row_attack& my, critter&) {
    return my.myParent->totalLife;
}

int quarter_Of_Own_Life(row_attack& my, critter&) {
    return my.myParent->totalLife / 4;
}

int leaves_One_Life(row_attack& my, critter& target) {
    // A target with 30 life takes 29 at most, and one with 1 life takes 0, so this rule alone
    // never brings it down.
    return std::min(my.get_Damage(target), target.life - 1);
}

int fourfold_Against_Water(row_attack& my, critter& target) {
    // The factor comes on top of whatever get_Damage has already worked out for this target.
    return my.get_Damage(target) * (target.myProfile.is_Type(WATER) ? 4 : 1);
}

int faint_Glow(row_attack& my, critter& target) {
    return my.get_Damage(target);
}
