/*
 * Carries out what attacks do beyond plain damage: moving stat stages between critters, storing up
 * to three charges, averaging base values and changing weight or reward. The stage functions take
 * the stacks off first, keep their numbers in a stage_list, and put them on again through put_On,
 * so each step passes through the attack's do_Change. Charges have no counter of their own; the
 * count is read from the colour effect that hangs on the critter. The returned bool tells the
 * caller whether something was changed.
 */
#include "attacks/rules.h"
#include "battle/critter.h"
#include "battle/stages.h"
#include "battle/weather_mark.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <span>

namespace {
using stat_order = std::span<const battle_stat>;
// swap_Stages cuts this list by position: the first two have to stay the attacks and the next two
// the defenses.
constexpr battle_stat inPairs[] = {STAT_ATTACK,   STAT_SPECIAL_ATTACK, STAT_DEFENSE, STAT_SPECIAL_DEFENSE,
                                   STAT_ACCURACY, STAT_CRIT,           STAT_EVASION, STAT_SPEED};
// The order in which hand_On_Stages puts stages on; it matters when a shield wears out partway.
constexpr battle_stat byName[] = {STAT_ACCURACY,       STAT_ATTACK,          STAT_CRIT, STAT_DEFENSE, STAT_EVASION,
                                  STAT_SPECIAL_ATTACK, STAT_SPECIAL_DEFENSE, STAT_SPEED};

/// Each may be refused or changed like any other stage, so the first ones may wear out a shield for the others.
bool put_On(attack& with, critter& who, const stage_list& stages, stat_order order, int times = 1) {
    // Gathered with |= so that a refused stage doesn't keep the later ones from being tried.
    bool moved = false;
    for (const battle_stat which : order)
        if (const int stage = stages[static_cast<std::size_t>(which)])
            moved |= with.do_Change(which, who, stage * times);
    return moved;
}

constexpr const char* chargeKeys[] = {"", "stored_charge_1", "stored_charge_2", "stored_charge_3"};
constexpr int mostCharges = 3;

// Swaps the effect of the old count for that of the new one, so that a critter has one charge
// effect at a time. The count indexes the key table and therefore has to lie between 0 and 3.
void set_Charges(critter& who, int count) {
    if (auto* old = who.find_Effect<effects_Color_Change>(chargeKeys[get_Charges(who)]); old && get_Charges(who) > 0)
        old->remove_Me();
    if (count == 0)
        return;
    // The strength grows with the count: 0.3, 0.6 and 0.9.
    auto stored = std::make_unique<effects_Color_Change>(who, 0x6600FF, 0.3 * count, true);
    stored->myType = chargeKeys[count];
    who.add_Effect(std::move(stored));
}
} // namespace

// A sum of 0 takes off every stat's stages; otherwise only stats whose one_Stage bit is set in it.
// Stats left alone or without a stack stay 0 in the result, which is the only record of what was
// removed.
stage_list take_Off_Stages(critter& who, int sum) {
    stage_list taken{};
    for (std::size_t i = 0; i < taken.size(); ++i) {
        const auto which = static_cast<battle_stat>(i);
        effects_stack* stage = sum == 0 || (sum & one_Stage(which)) ? who.get_Stack(which) : nullptr;
        if (!stage)
            continue;
        taken[i] = stage->stackNum;
        stage->remove_Me();
    }
    return taken;
}

bool clear_Stages(attack&, critter& who, const change& what) {
    return take_Off_Stages(who, what.amount) != stage_list{};
}

// The target keeps its stages, and the user's own aren't taken off first. The loop ends before
// STAT_CRIT, so that stat and those after it aren't copied.
bool copy_Stages(attack& with, critter& who, const change&) {
    bool moved = false;
    for (int i = 0; i < STAT_CRIT; ++i) {
        const auto which = static_cast<battle_stat>(i);
        if (const int stage = who.get_Stage(which))
            moved |= with.do_Change(which, *with.myParent, stage);
    }
    return moved;
}

bool swap_Stages(attack& with, critter& who, const change& what) {
    // Both lists are taken before anything is put on; otherwise the second would already hold
    // stages that came from the first.
    const stage_list mine = take_Off_Stages(*with.myParent, what.amount);
    const stage_list its = take_Off_Stages(who, what.amount);
    bool moved = false;
    // The attacks of both, their defenses, and then the rest.
    const stat_order all = inPairs;
    for (const stat_order some : {all.first(2), all.subspan(2, 2), all.subspan(4)}) {
        moved |= put_On(with, who, mine, some);
        moved |= put_On(with, *with.myParent, its, some);
    }
    return moved;
}

bool hand_On_Stages(attack& with, critter& who, const stage_list& stages) {
    return put_On(with, who, stages, byName);
}

// Each ally that is there gets the full list, not a share of it. The user loses its stages even
// when nobody can take them, and the result is false then.
bool pass_Stages(attack& with, critter& user, const change&) {
    const stage_list mine = take_Off_Stages(user);
    bool moved = false;
    for (critter* who : user.myLevel.get_Own_Side(user))
        if (who != &user && who->is_There())
            moved |= hand_On_Stages(with, *who, mine);
    return moved;
}

// The stages are off before put_On starts, so 2 falls to 0 and then goes to -2.
bool turn_Stages(attack& with, critter& who, const change&) {
    return put_On(with, who, take_Off_Stages(who), inPairs, -1);
}

bool grow_In_Sun(attack& with, critter& who, const change& what) {
    const int stages = what.amount * (is_Under_Weather(who, weather::sun) ? 2 : 1);
    // Done before the return line, so both stats are tried even if the first one moves.
    const bool stronger = with.do_Change_Attack(who, stages);
    return with.do_Change_Special_Attack(who, stages) || stronger;
}

bool raise_One(attack& with, critter& who, const change& what) {
    static constexpr battle_stat drawn[] = {STAT_ACCURACY,        STAT_ATTACK, STAT_DEFENSE, STAT_SPECIAL_ATTACK,
                                            STAT_SPECIAL_DEFENSE, STAT_SPEED,  STAT_EVASION};
    // The upper bound is left out, so 0 to 6 index the seven stats; STAT_CRIT isn't among them.
    return with.do_Change(drawn[Rndm::integer(0, 7)], who, what.amount);
}

int get_Charges(const critter& who) {
    for (int count = mostCharges; count > 0; --count)
        if (who.find_Effect<effects_Color_Change>(chargeKeys[count]))
            return count;
    return 0;
}

bool store_Charge(attack&, critter& who, const change&) {
    const int count = get_Charges(who);
    if (count == mostCharges)
        return false;
    set_Charges(who, count + 1);
    return true;
}

bool spend_Charge(attack&, critter& who, const change&) {
    set_Charges(who, get_Charges(who) - 1);
    return true;
}

bool heal_By_Charges(attack& with, critter& who, const change& what) {
    // Read before spend_Charge lowers it. Of 400 total life, three charges heal 400, two heal 200
    // and one heals 100.
    const int count = get_Charges(who);
    spend_Charge(with, who, what);
    return who.take_Healing(&who, who.totalLife / (count == 3 ? 1 : count == 2 ? 2 : 4), &with) > 0;
}

// Writes the mean into both profiles instead of adding stages: 80 and 120 become 100 each.
bool share_Attacks(attack& with, critter& who, const change&) {
    profile_critter& mine = with.myParent->myProfile;
    profile_critter& its = who.myProfile;
    mine.base_Attack = its.base_Attack = (mine.base_Attack + its.base_Attack) / 2;
    mine.base_Special_Attack = its.base_Special_Attack = (mine.base_Special_Attack + its.base_Special_Attack) / 2;
    return true;
}

bool share_Defenses(attack& with, critter& who, const change&) {
    profile_critter& mine = with.myParent->myProfile;
    profile_critter& its = who.myProfile;
    mine.base_Defense = its.base_Defense = (mine.base_Defense + its.base_Defense) / 2;
    mine.base_Special_Defense = its.base_Special_Defense = (mine.base_Special_Defense + its.base_Special_Defense) / 2;
    return true;
}

bool lose_Weight(attack& with, critter& who, const change& what) {
    // The weight goes down only if the speed really changed.
    if (!with.do_Change_Speed(who, what.amount))
        return false;
    who.myProfile.change_Weight -= 100;
    return true;
}

bool raise_Reward(attack& with, critter& who, const change&) {
    who.myProfile.base_Experience += with.myParent->myProfile.get_Level(true) / 2;
    return true;
}
