/*
 * Carries out any attack that is described by an attack_row, reading its fields and calling its
 * optional functions where the usual rule does not do. do_Attack asks whether the attack can work
 * at all, then either borrows another attack or goes through act. act delivers the blow and hands
 * one outcome on to the changes, the drain and the cost, with the cooldown restarted at one of
 * three moments. sentChance is set only while do_Changes runs, so that get_Change_Chance answers
 * with the chance that came with the outcome.
 */
#include "attacks/row_attack.h"

#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/then.h"
#include "catalogue/formulas.h"
#include "catalogue/texts.h"
#include "shell/rndm.h"

#include <algorithm>
#include <stdexcept>

namespace {
/// Borrowed attacks can borrow in their turn, but not for ever.
constexpr int deepestLoan = 3;
// The 8.0 matters: with two integers this would be 0.
constexpr double crashShare = 1 / 8.0;

/// What somebody who lives on the attack does not get. Frost bites all the same.
bool is_Absorbed(const change& what) {
    // The exception for freeze belongs to the first test alone. The other two makers are named one
    // by one, whatever is_Condition says of them.
    return (is_Condition(what) && what.make != freeze) || what.make == sleep_By_Aim ||
           what.make == one_Of_Five_Conditions;
}

// There is no default case, so a compiler can warn when a new state is not handled. none ends in
// nullptr, which means no search.
effect_test get_Search(state which) {
    switch (which) {
    case state::none:
        break;
    case state::asleep:
        return &is_Effect<effects_Sleep>;
    case state::paralysed:
        return &is_Effect<effects_Paralysis>;
    case state::confused:
        return &is_Effect<effects_Confusion>;
    case state::disabled:
        return &is_Effect<effects_Disable>;
    case state::trapped:
        return &is_Effect<effects_Trap_Critter>;
    case state::turned:
        return &is_Effect<effects_TurnedAround>;
    case state::marked:
        return &is_Effect<effects_fake_out>;
    }
    return nullptr;
}

attack_traits read_Traits(const attack_row& row) {
    // Only the first slot is looked at, so a row must fill its scripts from the front.
    const bool hasScripts = row.scripts[0] != nullptr;
    // A scripted row counts as acting on its user unless it says that it aims, as the rows of
    // boss_trio do. By default it also cannot miss, is not stopped by protection and attacks
    // always.
    const bool onSelf = row.target == aim::self || (hasScripts && !row.aims);
    return {.num = row.num,
            .onSelf = onSelf,
            .cantMiss = row.cantMiss || hasScripts,
            .soundBased = row.sound,
            .makesContact = row.contact,
            .affectedByProtect = row.protect.value_or(!onSelf && !hasScripts),
            .affectedByMagicCoat = row.magicCoat,
            .affectedBySnatch = row.snatch,
            .secondaryEffect = row.secondary,
            .isPunchAttack = row.punch,
            .isRecoilAttack = row.recoil > 0 || row.crash,
            .isBittingAttack = row.bite,
            .isThrownAttack = row.thrown,
            .ignoreRange = row.anyRange,
            .alwaysAttack = hasScripts && !row.tires,
            .ignoreTargetEvasionMod = row.ignoreEvasion,
            .faceTarget = row.faceTarget,
            .ignoreSpeedChangesOnCooldown = row.steady,
            .worksAsleep = row.worksAsleep};
}
} // namespace

const row_attack& get_Row_Attack(const attack& of) {
    if (const auto* row = dynamic_cast<const row_attack*>(&of))
        return *row;
    // A wrong kind of attack is a mistake in the table, so it throws rather than returning
    // something empty.
    throw std::logic_error("Only an attack of the table can do this!");
}

row_attack::row_attack(const attack_row& what, critter* who)
    : attack(who, get_Attack_Text(what.num).name, what.type, what.initialCooldown, what.regularCooldown, what.accuracy,
             read_Traits(what)),
      row(what) {
    // A fixed chance stays out of the base class; get_Change_Chance then reads it straight from
    // the row.
    if (!row.fixedChance)
        set_Secondary_Chance(row.chance);
}

std::string row_attack::get_Clip_Name(const char* role) const {
    return "atk_" + std::to_string(num) + "_" + role;
}

// --- what it is asked ------------------------------------------------------------------------------------------------

int row_attack::get_Accurary() {
    const int accuracy = attack::get_Accurary();
    return row.get_Accurary ? row.get_Accurary(*this, accuracy) : accuracy;
}

effect_test row_attack::one_Per_Target() {
    return get_Search(row.skip);
}

int row_attack::get_Move_Power(critter* target) {
    const int power = row.get_Power ? row.get_Power(*this, target) : row.power;
    // The increase is applied last, so it also covers a power that the row's own function has
    // worked out.
    return row.pulse ? to_Int(myParent->scale(pulse_Increase, power, {.with = this})) : power;
}

int row_attack::get_Own_Type() {
    return row.get_Type ? row.get_Type(*this) : myType;
}

double row_attack::get_Change_Chance() {
    // The chance that came with the outcome goes before everything else, even a fixed one.
    if (sentChance)
        return *sentChance;
    // A row without a chance means certainty, not never.
    if (row.chance == 0)
        return 100;
    return row.fixedChance ? row.chance : get_Secondary_Chance();
}

int row_attack::damage_Mod(int damage, critter& target) {
    return row.damage_Mod ? row.damage_Mod(*this, damage, target) : damage;
}

void row_attack::missed_Attack() {
    // The user pays by its whole life, not by what is left: 30 of 240.
    if (row.crash)
        myParent->take_Damage(myParent, to_Int(myParent->totalLife * crashShare), nullptr, attackType, this);
}

bool row_attack::works_On(critter& who) {
    if (row.only_If && !row.only_If(*this, who))
        return false;
    // Whoever already has the first change is no use to a row that waits. An empty key skips the
    // search.
    if (row.waits && *row.does[0].key && who.find_Effect<effects>(row.does[0].key))
        return false;
    // Last: abilities that change the answer show their names.
    return !row.typeTest || check_Weakness(get_Move_Type(), who) != 0;
}

bool row_attack::can_Do_Something(critter* target) {
    // No target means the user itself.
    critter& aimed = target ? *target : *myParent;
    if (row.waits && row.on == reach::aimed)
        return works_On(aimed);
    // One critter in reach on whom it works is enough.
    if (row.waits)
        return std::ranges::any_of(get_Reached(row.on, aimed), [this](critter* who) { return works_On(*who); });
    // What is meant for the other side waits until it has somebody, if only on the bench. A blast never waits.
    return row.on != reach::foes || row.by == delivery::area || !myParent->myLevel.get_Other_Side(*myParent).empty();
}

critter_list row_attack::get_Reached(reach whom, critter& aimed) const {
    // Returned without asking whether it is still there, unlike the list below.
    if (whom == reach::aimed)
        return {&aimed};
    critter& user = *myParent;
    critter_list list = user.myLevel.get_Everybody_List();
    std::erase_if(list, [&](critter* who) {
        return !who->is_There() || !reaches(whom, who == &user, user.myLevel.same_Side(user, *who));
    });
    return list;
}

critter* row_attack::draw(const critter_list& from) {
    return from.empty() ? nullptr : Rndm::one_Of(from);
}

// --- one use ---------------------------------------------------------------------------------------------------------

void row_attack::do_Attack(critter* target) {
    // The slot that holds the attack may be filled anew by what it does.
    const std::shared_ptr<attack> me = shared_from_this();
    // An attack that cannot do anything ends below without restarting its cooldown. One that
    // merely does not work on its target does restart it, but is not counted as a use.
    critter& aimed = target ? *target : *myParent;
    // Whoever borrows it has not asked.
    if (!can_Do_Something(target))
        return;
    if (row.on == reach::aimed && !works_On(aimed)) {
        reset_Cooldown();
        return;
    }
    ++uses;
    if (row.pick)
        borrow(aimed);
    else
        act(aimed);
}

bool row_attack::does_Damage() const {
    return row.by != delivery::none && !row.harmless && (row.power > 0 || row.get_Power || row.get_Figure);
}

int row_attack::get_Figure(critter& target) {
    return row.get_Figure ? row.get_Figure(*this, target) : get_By_Formula(target);
}

int row_attack::get_By_Formula(critter& target, int power) {
    // A copy, so that the power set here does not stay in the row.
    damage_rule rule = row.rule;
    rule.movePower = power;
    return get_Damage(target, rule);
}

void row_attack::act(critter& aimed) {
    restart_Cooldown(moment::launch);
    outcome how;
    deliver(aimed, how);
    // With need::figure, a blow that came to nothing brings no changes at launch either.
    if (is_Loaded(aimed) && (row.effectsNeed != need::figure || how.figure != 0)) {
        for (critter* who : get_Reached(row.on, aimed))
            do_Changes(*who, moment::launch, how);
    }
    restart_Cooldown(moment::landing);
    change_User(moment::landing);
    // Here only a direct hit lands on its target. An attack without a delivery lands on everybody
    // in reach below.
    if (row.by == delivery::hit)
        land(aimed, how);
    if (row.by == delivery::none) {
        if (row.place)
            row.place(*this, aimed);
        // do_Attack has already asked works_On about a single target. Asking again could show the
        // name of an ability twice.
        for (critter* who : get_Reached(row.on, aimed))
            if (row.on == reach::aimed || works_On(*who))
                land(*who, how);
        pay_Cost();
    }
    restart_Cooldown(moment::end);
}

void row_attack::restart_Cooldown(moment now) {
    const moment usual = row.by == delivery::hit ? moment::landing : moment::end;
    // act calls this at all three moments and just one matches: launch for a bind or a row that
    // restarts first, landing for a hit, end for the rest.
    if (now == (row.restartsFirst || row.by == delivery::bind ? moment::launch : usual))
        reset_Cooldown();
}

void row_attack::change_User(moment when) {
    // The first entry's moment stands for the whole list, so changes of different moments cannot
    // be mixed in one row.
    if (!row.user[0] || row.user[0].when != when)
        return;
    // One draw decides for all of the user's changes together.
    if (row.chance > 0 && !Rndm::boolean(get_Change_Chance() / 100))
        return;
    for (const change& one : row.user)
        if (one)
            one(*this, *myParent);
}

bool row_attack::do_Changes(critter& who, moment when, const outcome& how) {
    const bool flies = row.by == delivery::dash || row.by == delivery::shot || row.by == delivery::beam;
    bool took = false;
    // May be empty; then get_Change_Chance falls back to the row.
    sentChance = how.chance;
    for (const change& one : row.does) {
        if (!one || one.when != when || (how.absorbed && is_Absorbed(one)))
            continue;
        // A field shot has drawn for all that it changes.
        if (is_Stage_Change(one) && row.chance > 0 && row.by != delivery::path &&
            !Rndm::boolean(get_Change_Chance() / 100))
            continue;
        const bool changed = one(*this, who);
        // Only the first change counts for the answer, which land uses to choose whether to show
        // the hit.
        took |= changed && &one == &row.does[0];
        if (flies && one.make == acc && one.amount < 0)
            do_Drop_Candy(who, 100, secondaryEffect);
    }
    sentChance.reset();
    return took;
}

void row_attack::land(critter& who, const outcome& how) {
    // Whoever drinks from a blow does so whatever became of it.
    const bool drinks = row.drain > 0 && row.by == delivery::hit;
    // Under the usual rule a blow, a dash or a shot needs a figure other than 0; attacks without
    // delivery, beams and field shots do not.
    const bool always = drinks || row.effectsNeed == need::nothing ||
                        (row.effectsNeed == need::usual &&
                         (row.by == delivery::none || row.by == delivery::beam || row.by == delivery::path));
    if (!always && (row.effectsNeed == need::dealt ? how.dealt : how.figure) == 0)
        return;
    const bool took = do_Changes(who, moment::landing, how);
    // What was hit has shown it already.
    if (row.by == delivery::none && (took || !row.struck.changed))
        who.add_Effect(get_Target_Hit_Animation(who));
    if (row.drain > 0 && !how.absorbed)
        do_Drain(who, how);
}

bool row_attack::is_Bitter(critter& who) {
    return row.drain > 0 && !row.sureDrain && who.ask(damage_On_Drain, {.other = myParent, .with = this});
}

void row_attack::do_Drain(critter& who, const outcome& how) {
    // What drains in the moment of the blow works it out a second time, with a critical hit of its own.
    const bool strikes = row.by == delivery::hit;
    // sureDrain keeps to the figure that was dealt; other blows are worked out anew.
    const int figure = strikes && !row.sureDrain ? get_Figure(who) : how.figure;
    int amount = to_Int(figure * row.drain / 100.0);
    // A drain of 25 from a figure of 1 rounds to nothing and is raised to 1, except for a sure
    // drain in the blow itself.
    if (amount == 0 && figure > 0 && !(strikes && row.sureDrain))
        amount = 1;
    critter& user = *myParent;
    // A blow asks now whether the drain is bitter; the other deliveries bring the answer in the
    // outcome. Bitter means that the user loses the amount instead of gaining it.
    if (strikes ? is_Bitter(who) : how.isBitter)
        user.take_Damage(&user, amount, nullptr, attackType, this);
    else
        user.take_Healing(&user, amount, this);
}

void row_attack::pay_Cost() {
    if (row.cost == 0)
        return;
    // What comes after a dash is no attack any more, which a shield could stop. Else it is heard like the last blow.
    const bool isAttack = row.by != delivery::dash;
    // A share of the whole life: a cost of 25 takes 50 from a total of 200, however little is
    // left.
    myParent->take_Damage(myParent, to_Int(myParent->totalLife * row.cost / 100.0), nullptr, isAttack ? attackType : 1,
                          isAttack ? this : nullptr);
}

void row_attack::pay_After(effects& shown) {
    // Whoever was caught meanwhile has nothing to pay any more.
    if (row.cost > 0)
        shown.add_End_Effect(
            std::make_unique<effects_then>(*myParent, [this, me = shared_from_this()] { pay_Cost(); }));
}

void row_attack::lend(attack& other, critter& aimed) const {
    // Shared by all attacks, since a chain of loans runs through several of them. Three can be
    // nested; a fourth is dropped silently.
    static int depth = 0;
    if (depth == deepestLoan)
        return;
    ++depth;
    // An attack on its own user gets no target, which do_Attack reads as the user.
    other.do_Attack(other.acts_On_Self() ? nullptr : &aimed);
    --depth;
}

void row_attack::borrow(critter& aimed) {
    // pick may find nothing. The row's own changes and the cooldown below follow all the same.
    if (const std::shared_ptr<attack> other = row.pick(*this, aimed))
        lend(*other, aimed);
    // An empty outcome: no chance was sent and nothing was absorbed.
    do_Changes(aimed, moment::landing, {});
    reset_Cooldown();
}
