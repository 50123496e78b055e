#include "attacks/rules.h"
#include "battle/critter.h"
#include "battle/stages.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

namespace {
/// Each may be refused or changed like any other stage, so the first ones may wear out a shield for the others.
bool put_On(attack& with, critter& who, const stage_list& stages, int times = 1) {
    constexpr battle_stat order[] = {STAT_ATTACK,   STAT_SPECIAL_ATTACK, STAT_DEFENSE, STAT_SPECIAL_DEFENSE,
                                     STAT_ACCURACY, STAT_CRIT,           STAT_EVASION, STAT_SPEED};
    bool moved = false;
    for (const battle_stat which : order)
        if (const int stage = stages[static_cast<std::size_t>(which)])
            moved |= with.do_Change(which, who, stage * times);
    return moved;
}

constexpr const char* chargeKeys[] = {"", "stored_charge_1", "stored_charge_2", "stored_charge_3"};
constexpr int mostCharges = 3;

void set_Charges(critter& who, int count) {
    if (auto* old = who.find_Effect<effects_Color_Change>(chargeKeys[get_Charges(who)]); old && get_Charges(who) > 0)
        old->remove_Me();
    if (count == 0)
        return;
    auto stored = std::make_unique<effects_Color_Change>(who, 0x6600FF, 0.3 * count, true);
    stored->myType = chargeKeys[count];
    who.add_Effect(std::move(stored));
}
} // namespace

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

bool copy_Stages(attack& with, critter& who, const change&) {
    stage_list stages{};
    for (int which = 0; which < STAT_CRIT; ++which)
        stages[static_cast<std::size_t>(which)] = who.get_Stage(static_cast<battle_stat>(which));
    return put_On(with, *with.myParent, stages);
}

bool swap_Stages(attack& with, critter& who, const change& what) {
    const stage_list mine = take_Off_Stages(*with.myParent, what.amount);
    const stage_list its = take_Off_Stages(who, what.amount);
    const bool given = put_On(with, who, mine);
    return put_On(with, *with.myParent, its) || given;
}

bool pass_Stages(attack& with, critter& user, const change&) {
    const stage_list mine = take_Off_Stages(user);
    bool moved = false;
    for (critter* who : user.myLevel.get_Own_Side(user))
        if (who != &user && who->is_There())
            moved |= put_On(with, *who, mine);
    return moved;
}

bool turn_Stages(attack& with, critter& who, const change&) {
    return put_On(with, who, take_Off_Stages(who), -1);
}

bool grow_In_Sun(attack& with, critter& who, const change& what) {
    const int stages = what.amount * (who.find_Effect<effects_stamp>("sun_weather") ? 2 : 1);
    const bool stronger = with.do_Change_Attack(who, stages);
    return with.do_Change_Special_Attack(who, stages) || stronger;
}

bool raise_One(attack& with, critter& who, const change& what) {
    static constexpr battle_stat drawn[] = {STAT_ACCURACY,        STAT_ATTACK, STAT_DEFENSE, STAT_SPECIAL_ATTACK,
                                            STAT_SPECIAL_DEFENSE, STAT_SPEED,  STAT_EVASION};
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
    const int count = get_Charges(who);
    spend_Charge(with, who, what);
    return who.take_Healing(&who, who.totalLife / (count == 3 ? 1 : count == 2 ? 2 : 4), &with) > 0;
}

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
    if (!with.do_Change_Speed(who, what.amount))
        return false;
    who.myProfile.change_Weight -= 100;
    return true;
}

bool raise_Reward(attack& with, critter& who, const change&) {
    who.myProfile.base_Experience += with.myParent->myProfile.get_Level(true) / 2;
    return true;
}
