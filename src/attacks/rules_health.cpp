/*
 * Restores life at once or at intervals, sows seeds, and puts critters to sleep, wakes them or
 * passes conditions on. The rules take the attack, the critter concerned and the row with the
 * numbers, and answer with a bool for the outcome. Some work in pairs through with.memory:
 * choose_Seed has to run before sow_Seed, and take_Aim before sleep_By_Aim. confuse_At_Every keeps
 * its count in the same field, so it cannot share an attack with either pair.
 */
#include "attacks/rules.h"
#include "battle/ability.h"
#include "battle/becomes.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/holds.h"
#include "battle/weather_mark.h"
#include "catalogue/formulas.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
constexpr int healEvery = 2 * attack::ATTACK_TIME;

// Integer division sets the portion: 57 total life gives 5 each time, and less than 10 gives 0.
std::unique_ptr<effects_Interval_Healing> new_Tenths(attack& with, critter& who, int updates) {
    return std::make_unique<effects_Interval_Healing>(who, updates, healEvery, who.totalLife / 10, &with);
}
} // namespace

bool heal(attack& with, critter& who, const change& what) {
    // The amount is a percentage of the receiver's total life: 25 with 90 life is 22.5 before
    // to_Int.
    int amount = to_Int(who.totalLife * what.amount / 100.0);
    // Only a row_attack has the pulse flag; for other kinds the cast gives null and the amount
    // stays unscaled. The scaling asks the user, not the receiver.
    if (const auto* row = dynamic_cast<const row_attack*>(&with); row && row->row.pulse)
        amount = to_Int(with.myParent->scale(pulse_Increase, amount, {.with = &with}));
    return who.take_Healing(with.myParent, amount, &with) > 0;
}

bool heal_Half_Or_Quarter(attack& with, critter& who, const change&) {
    return who.take_Healing(with.myParent, who.totalLife / (&who == with.myParent ? 2 : 4), &with) > 0;
}

bool heal_By_Weather(attack& with, critter& who, const change&) {
    int amount = who.totalLife / 2;
    // Sand, hail and rain are tested before sun. With 120 total life they leave 30, sun gives 80,
    // and anything else 60.
    if (is_Under_Weather(who, weather::sand) || is_Under_Weather(who, weather::hail) ||
        is_Under_Weather(who, weather::rain))
        amount = to_Int(amount * 0.5);
    else if (is_Under_Weather(who, weather::sun))
        amount = to_Int(who.totalLife * 0.6666666666666666);
    return who.take_Healing(with.myParent, amount, &with) > 0;
}

bool regenerate(attack& with, critter& who, const change& what) {
    // Here what.amount is a divisor, not a percentage: 160 life with 16 heals 10 each time. It
    // must not be 0.
    auto ring = std::make_unique<effects_Interval_Healing>(who, -1, what.frames, who.totalLife / what.amount, &with);
    ring->myType = what.key;
    ring->add_Stacking_Effect(new_Worn(who, with, "bind"));
    who.add_Effect(std::move(ring));
    return true;
}

bool take_Root(attack& with, critter& who, const change& what) {
    regenerate(with, who, what);
    // The healing now belongs to the critter, so it is looked up again by its key before the trap
    // is hung on it.
    if (auto* roots = who.find_Effect<effects_Interval_Healing>(what.key))
        roots->add_Stacking_Effect(std::make_unique<effects_Trap_Critter>(who, &who));
    return true;
}

bool rest_On_Perch(attack& with, critter& who, const change& what) {
    // Tested before anything is built, so that a second use cannot stack another rest.
    if (who.find_Effect<effects_Interval_Healing>(what.key))
        return false;
    auto rest = new_Tenths(with, who, what.frames);
    rest->myType = what.key;
    rest->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, 0xFFFFFF, 0.5, true));
    // Only the first FLYING entry turns into NORMAL; other types stay, and a list without FLYING
    // is left as it is.
    rest->add_Stacking_Effect(std::make_unique<effects_change_type>(who, [](std::vector<int>& types) {
        if (const auto flying = std::ranges::find(types, FLYING); flying != types.end())
            *flying = NORMAL;
    }));
    who.add_Effect(std::move(rest));
    return true;
}

bool sleep_Well(attack& with, critter& who, const change& what) {
    if (!with.do_Sleep(who, 100, false))
        return false;
    // The healing hangs on the sleep effect, not directly on the critter.
    if (auto* sleep = who.find_Effect<effects_Sleep>())
        sleep->add_Stacking_Effect(new_Tenths(with, who, what.frames));
    return true;
}

bool even_Out_Life(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    // Both shares are read before either life changes; otherwise the healing would shift the mean.
    const double own = user.get_Life_Share();
    const double its = who.get_Life_Share();
    const double mean = (own + its) / 2;
    // With 100 total life for the user and shares of 0.2 and 0.8, the mean is 0.5: the user heals
    // 30 and the other is dealt 30. If the user has the larger share, both amounts are held at 0.
    user.take_Healing(&user, std::max(to_Int(user.totalLife * (mean - own)), 0), &with);
    with.do_Damage(who, std::max(to_Int(user.totalLife * (its - mean)), 0), new_Hit_Effect(who));
    return true;
}

bool choose_Seed(attack& with, critter& who, const change&) {
    critter& user = *with.myParent;
    with.memory = user.totalLife / 8;
    // The sign tells sow_Seed which kind of seed to make; the size stays an eighth of the user's
    // life.
    if (who.ask(damage_On_Drain, {.other = &user, .with = &with}))
        with.memory = -with.memory;
    return true;
}

bool sow_Seed(attack& with, critter& who, const change& what) {
    // A memory of -12 makes a seed of 12 with damageOriginal set; 12 makes one with healOriginal
    // set.
    const bool hurts = with.memory < 0;
    auto seed = std::make_unique<effects_Interval_Damage>(who, 216, 54, std::abs(with.memory),
                                                          hurts ? "gfx_hit" : "hit_Seed", &with, with.attackType);
    seed->myType = what.key;
    seed->healOriginal = !hurts;
    seed->damageOriginal = hurts;
    effects_simple_ani& shown = seed->add_Stacking_Effect(new_Worn(who, with, "bind"));
    if (who.myGfx)
        shown.get_Gfx()->y = -who.myGfx->get_Height() / 4;
    who.add_Effect(std::move(seed));
    return true;
}

bool wake_Up(attack& with, critter&, const change&) {
    bool woke = false;
    // The |= has no short circuit, so the loop goes on ending sleep after the first critter has
    // woken.
    for (critter* who : with.myParent->myLevel.get_Everybody_List())
        woke |= who->end_Effect<effects_Sleep>();
    return woke;
}

bool shock(attack& with, critter& who, const change&) {
    return who.ask(on_ThunderWave, {.other = with.myParent, .with = &with}) &&
           with.do_Paralyze(who, with.get_Change_Chance(), with.secondaryEffect);
}

bool hand_Over_Conditions(attack& with, critter& who, const change&) {
    const change its = take_Status(*with.myParent);
    if (its)
        its(with, who);
    return static_cast<bool>(its);
}

bool one_Of_Five_Conditions(attack& with, critter& who, const change& what) {
    static constexpr decltype(change::make) five[] = {paralyze, flinch, confuse, poison, put_To_Sleep};
    // Draws of 1 to 100 give indices 0 to 4, twenty draws to each: 1 to 20 paralyze, 81 to 100 put
    // to sleep.
    return five[(Rndm::integer(1, 101) - 1) / 20](with, who, what);
}

bool take_Aim(attack& with, critter&, const change&) {
    // Fixes the chance now, so later changes to the user's accuracy do not reach sleep_By_Aim.
    with.memory = to_Int(with.myAccuracy * with.myParent->get_Factor(STAT_ACCURACY));
    return true;
}

bool sleep_By_Aim(attack& with, critter& who, const change&) {
    return with.do_Sleep(who, with.memory, false);
}

bool confuse_At_Every(attack& with, critter& who, const change& what) {
    // With an amount of 3, two calls only count and the third tries to confuse. The count restarts
    // even if that try fails.
    if (++with.memory < what.amount)
        return false;
    with.memory = 0;
    return with.do_confusion(who, 100, false);
}
