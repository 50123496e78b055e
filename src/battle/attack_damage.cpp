/*
 * Works out what one blow does. `get_Damage` gathers the power, the effectiveness and the
 * attacking and defending numbers of both critters, puts them through a formula that is cut to
 * whole numbers after nearly every step, and lets hooks of both sides change the values on the
 * way. The effectiveness starts from a type chart built at compile time, which marks and hooks
 * then correct. `attackType` and `isCrit` keep the outcome, and `do_Damage` passes them on with
 * the number, so an attack on several targets has to compute and deal for one before it computes
 * for the next.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/constants.h"
#include "catalogue/critter_utility.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <array>

namespace {
/// How an attack type does against others; those that are not named take it as it is.
struct matchup {
    int type;
    // Five and seven places just hold the longest rows, such as GROUND and GRASS; a longer one
    // does not compile. What a shorter row leaves open is 0.
    std::array<int, 5> strong;
    std::array<int, 7> weak;
    int none = 0;
};
constexpr matchup matchups[] = {
    {GRASS, {WATER, ROCK, GROUND}, {GRASS, POISON, FIRE, FLYING, BUG, STEEL, DRAGON}},
    {POISON, {GRASS, FAIRY}, {POISON, GHOST, ROCK, GROUND}, STEEL},
    {WATER, {FIRE, ROCK, GROUND}, {GRASS, WATER, DRAGON}},
    {FIRE, {GRASS, BUG, STEEL, ICE}, {WATER, FIRE, ROCK, DRAGON}},
    {NORMAL, {}, {STEEL, ROCK}, GHOST},
    {FLYING, {GRASS, BUG, FIGHT}, {STEEL, ROCK, ELECTRIC}},
    {BUG, {GRASS, DARK, PHYSIC}, {POISON, FIRE, FLYING, GHOST, STEEL, FIGHT, FAIRY}},
    {GHOST, {GHOST, PHYSIC}, {DARK}, NORMAL},
    {STEEL, {ROCK, ICE, FAIRY}, {WATER, FIRE, STEEL, ELECTRIC}},
    {ROCK, {FIRE, FLYING, BUG, ICE}, {STEEL, FIGHT, GROUND}},
    {ELECTRIC, {WATER, FLYING}, {GRASS, ELECTRIC, DRAGON}, GROUND},
    {ICE, {GRASS, FLYING, GROUND, DRAGON}, {WATER, FIRE, STEEL, ICE}},
    {FIGHT, {NORMAL, STEEL, ROCK, ICE, DARK}, {POISON, FLYING, BUG, PHYSIC, FAIRY}, GHOST},
    {GROUND, {POISON, FIRE, STEEL, ROCK, ELECTRIC}, {GRASS, BUG}, FLYING},
    {DRAGON, {DRAGON}, {STEEL}, FAIRY},
    {DARK, {GHOST, PHYSIC}, {FIGHT, DARK, FAIRY}},
    {PHYSIC, {POISON, FIGHT}, {STEEL, PHYSIC}, DARK},
    {SHADOW, {}, {}},
    {FAIRY, {FIGHT, DRAGON, DARK}, {POISON, STEEL, FIRE}},
};

// Every number up to this one needs a row above: without it the line in the chart stays 0 and its
// attacks touch nobody.
constexpr int types = 19;
using type_chart = std::array<std::array<double, types + 1>, types + 1>;

constexpr type_chart make_Chart() {
    type_chart chart{};
    for (const matchup& row : matchups) {
        std::array<double, types + 1>& line = chart[static_cast<std::size_t>(row.type)];
        // Shadow strikes everybody hard.
        line.fill(row.type == SHADOW ? 2 : 1);
        // The 0 that fills up a short row only reaches column 0, which `check_Types` never reads.
        for (const int type : row.strong)
            line[static_cast<std::size_t>(type)] = type ? 2 : 1;
        for (const int type : row.weak)
            line[static_cast<std::size_t>(type)] = type ? 0.5 : 1;
        if (row.none)
            line[static_cast<std::size_t>(row.none)] = 0;
    }
    return chart;
}
constexpr type_chart chart = make_Chart();

/// The four numbers that a blow is worked out from.
struct measures {
    int attack = 0;
    double attackFactor = 1;
    int defense = 0;
    double defenseFactor = 1;
};

// A swap exchanges the base numbers, not the factors: a user with swapped stats strikes with its
// base defence but the factor of its attack. The target's borrowed attack goes before that swap
// and takes the user's factor as well. In a swap room the target defends with special defence,
// base and factor, and its own swap is not looked at.
measures measure_Physical(const critter& user, const critter& target, bool swapRoom, bool useTargetAttack) {
    const profile_critter& A = user.myProfile;
    const profile_critter& D = target.myProfile;
    measures m{A.base_Attack, user.get_Factor(STAT_ATTACK), D.base_Defense, target.get_Factor(STAT_DEFENSE)};
    if (useTargetAttack)
        m.attack = D.base_Attack;
    else if (user.find_Effect<effects_stamp>("attack_defense_swapped"))
        m.attack = A.base_Defense;
    if (swapRoom) {
        m.defense = D.base_Special_Defense;
        m.defenseFactor = target.get_Factor(STAT_SPECIAL_DEFENSE);
    } else if (target.find_Effect<effects_stamp>("attack_defense_swapped")) {
        m.defense = D.base_Attack;
    }
    return m;
}

measures measure_Special(const critter& user, const critter& target, bool usePhysicalDefense, bool useTargetAttack) {
    const profile_critter& A = user.myProfile;
    const profile_critter& D = target.myProfile;
    measures m{useTargetAttack ? D.base_Special_Attack : A.base_Special_Attack, user.get_Factor(STAT_SPECIAL_ATTACK),
               D.base_Special_Defense, target.get_Factor(STAT_SPECIAL_DEFENSE)};
    // Base and factor change together here, and `mod_SP_Defense` is left out because special
    // defence plays no part.
    if (usePhysicalDefense) {
        m.defense = D.base_Defense;
        m.defenseFactor = target.get_Factor(STAT_DEFENSE);
    } else {
        m.defenseFactor = target.scale(mod_SP_Defense, m.defenseFactor);
    }
    m.attackFactor = user.scale(mod_SP_Attack, m.attackFactor);
    return m;
}

/// A base stat grown with the level and changed by its factor.
int grow(int base, int level, double factor) {
    // Base 80 at level 50 gives 80 * 2 * 50 / 100 = 80, with the 5 added 85, and a factor of 2
    // makes it 170: the 5 is multiplied too.
    int value = to_Int(base * 2.0 * level / 100);
    value += 5;
    return to_Int(value * factor);
}
} // namespace

// More than a question: it uses up a charge, may draw for a critical hit, overwrites `attackType`
// and `isCrit` and tells the user's ability. Call it once for each blow.
int attack::get_Damage(critter& target, const damage_rule& rule) {
    critter& user = *myParent;
    const auto about = [&](double value, int what) {
        return question{.other = &target, .with = this, .value = value, .what = what};
    };

    // `ownType` decides about the charge and is what most hooks are told; `type` only serves the
    // bonus for the user's own type and the effectiveness.
    int ownType = get_Move_Type();
    // Some abilities strike with another type than the attack keeps.
    const int type = to_Int(user.scale(on_My_Attack_Type, ownType, about(ownType, ownType)));
    int power = rule.movePower != 0 ? rule.movePower : get_Move_Power(&target);
    power = to_Int(user.scale(on_My_Attack, power, about(power, ownType)));
    if (ownType == ELECTRIC) {
        if (auto* charge = user.find_Effect<effects_CountDown>("charged_next_electric")) {
            charge->use_Me();
            power *= 2;
        }
    }
    power = to_Int(power * powerMultiplier);

    double stab = check_Stab(type);
    stab = user.scale(change_Stab_Amount, stab, about(stab, type));
    if (rule.ignoreStab)
        stab = 1;
    // Kept even when the rule ignores it, since `do_Damage` reports it to the target. The formula
    // goes by `effectiveness` instead.
    attackType = check_Weakness(type, target);
    if (rule.secondType != 0)
        attackType *= check_Weakness(rule.secondType, target);
    const double effectiveness = rule.ignoreWeakness ? 1 : attackType;

    const double statChange = user.scale(on_Attack_Power_Change, 1, about(power, ownType));
    // Crosswise: a user that ignores changes cancels the target's defence factor, and a target
    // that does so cancels the user's attack factor, whether they help or harm.
    const bool ownerIgnores = user.ask(ignore_Stat_Changes, {.other = &target, .with = this, .first = true});
    const bool targetIgnores = target.ask(ignore_Stat_Changes, {.other = &user, .with = this});
    const bool physical = is_Physical();
    const bool swapRoom = user.myLevel.swapRooms > 0;
    measures m = physical ? measure_Physical(user, target, swapRoom, rule.useTargetAttack)
                          : measure_Special(user, target, swapRoom || rule.usePhysicalDefense, rule.useTargetAttack);
    // Applied to the base, before the level and the 5 come in: 80 times 1.5 is 120 and grows to
    // 125 at level 50, while a factor would turn 85 into 127.5.
    if (statChange != 1)
        m.attack = to_Int(m.attack * statChange);
    // A blow that takes its type from an item has done so by now, which the rest of this one goes by.
    ownType = get_Move_Type();
    power = to_Int(user.scale(mod_Attack, power, about(power, ownType)));
    if (ownerIgnores || (rule.ignoreDefenseMod && m.defenseFactor > 1))
        m.defenseFactor = 1;
    if (targetIgnores)
        m.attackFactor = 1;

    const int level = user.myProfile.get_Level();
    const int a = grow(m.attack, level, m.attackFactor);
    // The lowest factor leaves 1 of the 5 that everybody has.
    const int d = std::max(grow(m.defense, target.myProfile.get_Level(), m.defenseFactor), 1);
    // Level 50, power 50 and equal numbers of 85: 20 + 2 = 22, times 85 * 50 / 85 is 1100, divided
    // by 50 is 22, plus 2 is 24. A bonus of 1.5 makes 36, double effectiveness 72. Cutting after
    // each step makes the order part of the result.
    int x = to_Int(2.0 * level / 5);
    x += 2;
    x = to_Int(1.0 * x * a * power / d);
    x = to_Int(x / 50.0);
    x += 2;
    x = to_Int(x * stab);
    x = to_Int(x * effectiveness);

    // Cleared here because the value of the last blow would otherwise survive a rule without
    // critical hits.
    isCrit = false;
    if (rule.canCrit)
        x = roll_Crit(target, x, rule.critFactor);
    const char* screen = physical ? "physical_screen" : "special_screen";
    if (target.find_Effect<effects_stamp>(screen) && !user.ask(ignore_Shields, about(0, ownType)))
        x = to_Int(x / 2.0);
    // A blow that is not without effect does at least 1 up to here. `damage_Mod` and the target's
    // hooks come later and may still bring it to 0.
    if (x == 0 && effectiveness != 0)
        x = 1;
    x = damage_Mod(x, target);
    x = to_Int(target.scale(take_Damage_From_Attack, x,
                            {.other = &user, .with = this, .value = 1.0 * x, .what = ownType, .first = true}));
    user.myAbility->tell(on_Do_Damage, about(x, ownType));
    return x;
}

int attack::roll_Crit(critter& target, int damage, int critFactor) {
    const int r = Rndm::integer(1, 100);
    critter& user = *myParent;
    // The stage's factor times `critFactor` is a percentage: 5 times 3 lets the draws from 1 to 15
    // through, unless `mod_Crit` changes it.
    if (r > user.scale(mod_Crit, user.get_Factor(STAT_CRIT) * critFactor))
        return damage;
    if (!target.ask(can_Opp_Crit, {.other = &user, .with = this}) &&
        !user.ask(isMoldBreaker, {.other = &target, .with = this}))
        return damage;
    // With a multiplier of 1 or less the blow does not count as critical, though the draw
    // succeeded.
    const int times = to_Int(user.scale(change_Crit_Amount, 2, {.other = &target, .with = this}));
    isCrit = times > 1;
    return to_Int(1.0 * damage * times);
}

int attack::do_Damage(critter& who, int howMuch, std::unique_ptr<effects> newEffect, bool makeSound) {
    return who.take_Damage(myParent, howMuch, std::move(newEffect), attackType, this, isCrit, makeSound);
}

double attack::check_Stab(int type) const {
    return myParent->myProfile.is_Type(type) ? 1.5 : 1;
}

double attack::check_Types(int attackingType, int defendingType) {
    const auto known = [](int type) { return type >= 1 && type <= types; };
    // Numbers outside the chart must not index it. An unknown attacker strikes with 2; an unknown
    // defender gets the SHADOW column, which no row names, so it holds the plain value of the
    // line.
    if (!known(attackingType))
        return 2;
    return known(defendingType)
               ? chart[static_cast<std::size_t>(attackingType)][static_cast<std::size_t>(defendingType)]
               : chart[static_cast<std::size_t>(attackingType)][SHADOW];
}

double attack::check_Type_Weakness(int moveType, const critter& target, bool marksCount) {
    const std::vector<int>& defending = target.myProfile.get_Type_List();
    // Answered once for the whole target; multiplied for each type, two types would make it 4.
    if (moveType == SHADOW)
        return defending.empty() || target.myProfile.shiny == TYPE_SHADOW ? 1 : 2;
    double product = 1;
    for (const int type : defending) {
        double factor = check_Types(moveType, type);
        if (marksCount && moveType == GROUND) {
            // Being knocked down only lifts the immunity, levitating sets it for any other type.
            // One 0 is enough to make the product 0.
            if (factor == 0)
                factor = target.find_Effect<effects_stamp>("knocked_down") ? 1 : 0;
            else if (target.find_Effect<effects_stamp>("levitating"))
                factor = 0;
        }
        product *= factor;
    }
    return product;
}

double attack::check_Weakness(int moveType, critter& target) {
    double value = check_Type_Weakness(moveType, target, true);
    // Marks that let an attack through to somebody whom it could not touch.
    const auto opened = [&](int type, const char* mark) {
        return target.myProfile.is_Type(type) && target.find_Effect<effects_stamp>(mark);
    };
    // The mark replaces the whole product: NORMAL against GHOST and ROCK is 0 * 0.5 = 0, and
    // becomes 1 rather than 0.5.
    if (value == 0 && ((moveType == NORMAL || moveType == FIGHT) && opened(GHOST, "ghost_exposed")))
        value = 1;
    if (value == 0 && (opened(DARK, "dark_exposed") || opened(FLYING, "flying_grounded")))
        value = 1;
    // The user's hooks come first, and the target's work on what they leave.
    value =
        myParent->scale(on_Check_Weakness, value, {.other = &target, .with = this, .value = value, .what = moveType});
    return target.scale(on_Weakness_Against_Me, value,
                        {.other = myParent, .with = this, .value = value, .what = moveType});
}

int attack::get_Total_Life(const critter& who) {
    // Only the kind and the level are taken over, so that boosts and changed stats of `who` do not
    // reach the damage of a burn or a poison.
    profile_critter untouched;
    untouched.num = who.myProfile.num;
    untouched.set_Level(who.myProfile.get_Level());
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(untouched, {.nameCost = true});
    untouched.base_HP *= 5;
    return calculate_HP(untouched);
}
