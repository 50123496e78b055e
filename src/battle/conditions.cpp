/*
 * Makes the lasting conditions of critters and runs them update by update. The new_ functions at
 * the end put a condition together from parts: one that acts or keeps the time, a mark or colour
 * that shows it, and others that stop or weaken the critter. Parts that alter the critter do so in
 * init() and take back the same in do_At_Remove(), through a counter or under their own address,
 * so several can overlap. The ailment table in changes.cpp finds burn, poison and frost by the
 * keys given here, so the two must agree.
 */
#include "battle/conditions.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/change.h"
#include "battle/critter.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

namespace {
// At an ATTACK_TIME of 18 a tick is due after 36 updates.
constexpr int tickTime = 2 * attack::ATTACK_TIME;
// Room for six ticks: 216 updates at an ATTACK_TIME of 18.
constexpr int sickTime = 6 * tickTime;
constexpr int frozenTime = 10 * attack::ATTACK_TIME;
constexpr int infatuationTime = 20 * attack::ATTACK_TIME;

/// Counts one update on; true on the one on which the effect acts, if it is in luck.
bool comes_Round(int& interval, int intervalTime, double chance) {
    // With an intervalTime of 36, the 36th call starts the count over and then draws, so bad luck
    // costs the whole round. An intervalTime of 0 is not met, as the count is already 1 at the
    // first comparison.
    if (++interval != intervalTime)
        return false;
    interval = 0;
    return Rndm::integer(1, 100) <= chance;
}
} // namespace

effects_Interval_Damage::effects_Interval_Damage(critter& host, int endTime, int every, int damage,
                                                 std::string_view hitClip, attack* by, double effectiveness)
    : effect_kind(host, endTime, by, effectiveness), intervalTime(every), totalDamage(damage), hitClass(hitClip) {}

void effects_Interval_Damage::run() {
    // Out of play the timer stands still too: the condition neither hurts nor runs out.
    if (!critterParent.inPlay)
        return;
    effects_wTimer::run();
    // The timer has run already, but its end is not asked for, so a tick due on that same update
    // still comes.
    if (comes_Round(interval, intervalTime, chance))
        do_Tick();
}

void effects_Interval_Damage::do_Tick() {
    // Where indirect damage is not allowed, the hit still goes through with 0 and its clip, and
    // the user below gains or loses 0 as well.
    const int amount = critterParent.ask(allow_Indirect_Damage) ? totalDamage : 0;
    critterParent.take_Damage(&critterParent, amount, new_Clip_Timer(critterParent, new_Clip(hitClass)), 1,
                              myAttack.get());
    // A condition without an attack has no user, and then only the critter itself is concerned.
    critter* const user = myAttack ? myAttack->myParent : nullptr;
    if (user && healOriginal)
        user->take_Healing(user, amount, myAttack.get());
    else if (user && damageOriginal)
        user->take_Damage(user, amount, nullptr, attackType, myAttack.get());
}

effects_Interval_Healing::effects_Interval_Healing(critter& host, int endTime, int every, int healing, attack* by)
    : effect_kind(host, endTime, by), intervalTime(every), totalHealing(healing) {}

void effects_Interval_Healing::run() {
    if (!critterParent.inPlay)
        return;
    effects_wTimer::run();
    if (comes_Round(interval, intervalTime, chance))
        critterParent.take_Healing(&critterParent, totalHealing, myAttack.get());
}

// The flinches go through tempAttack, made for the host, and not through the attack that caused
// the paralysis.
effects_Paralysis::effects_Paralysis(critter& host, attack* by) : effect_kind(host, by), tempAttack(new_Attack(host)) {
    myType = "paralysis";
    add_Stacking_Effect(new_Mark(host, "gfx_paralysis"));
}

void effects_Paralysis::init() {
    effects::init();
    // Speed drops to a quarter under this effect's address. set_Speed() has to follow whenever the
    // factor changes, here and at the end.
    critterParent.myProfile.mod_Speed_2.change(this, 0.25);
    critterParent.set_Speed();
}

void effects_Paralysis::run() {
    // Acts on the update after the count has reached INTERVAL_DURATION, so a round is one update
    // longer than that: a value of 10 would mean each 11th. The flinch then has a chance of 25.
    if (interval == INTERVAL_DURATION) {
        interval = 0;
        tempAttack->do_Flinch(critterParent, tickTime, 25, false);
    } else {
        ++interval;
    }
    effects::run();
}

void effects_Paralysis::do_At_Remove() {
    critterParent.myProfile.mod_Speed_2.end(this);
    critterParent.set_Speed();
}

effects_Pause_Critter::effects_Pause_Critter(critter& host, std::string_view key) : effect_kind(host) {
    myType = key;
}

void effects_Pause_Critter::init() {
    effects::init();
    // A counter and not a flag: a critter that is frozen and flinches has 2, and when the flinch
    // ends the 1 that is left still holds it.
    ++critterParent.stopped;
    critterParent.set_Speed();
}

void effects_Pause_Critter::do_At_Remove() {
    --critterParent.stopped;
    critterParent.set_Speed();
}

effects_Sleep::effects_Sleep(critter& host, int endTime, attack* by) : effect_kind(host, endTime, by) {
    myType = "sleep";
    add_Stacking_Effect(new_Mark(host, "sleep"));
    // This pause does the stopping. It is not given the key of frost, so a search for frost does
    // not take a sleeper for a frozen critter.
    add_Stacking_Effect(std::make_unique<effects_Pause_Critter>(host));
}

effects_Confusion::effects_Confusion(critter& host, int damage, int endTime, attack* by, double effectiveness)
    : effect_kind(host, endTime, by, effectiveness), totalDamage(damage) {
    myType = "confusion";
    add_Stacking_Effect(new_Mark(host, "confused"));
}

bool effects_Confusion::isConfused() {
    // Asking has consequences: each call draws anew and, on a result up to 25, hurts the critter
    // before it answers true.
    if (Rndm::integer(1, 101) > 25)
        return false;
    do_Damage(&critterParent, critterParent, totalDamage, new_Hit_Effect(critterParent));
    return true;
}

effects_Infatuation::effects_Infatuation(critter& host, critter* partner, attack* by)
    : effect_kind(host, by), infatuatedWith(partner) {
    myType = "infatuation";
    add_Stacking_Effect(new_Mark(host, "infatuation"));
}

void effects_Infatuation::init() {
    effects::init();
    // Counted, so that the end of one infatuation does not cancel another.
    ++critterParent.infatuated;
}

void effects_Infatuation::run() {
    // The partner can leave the field at any time, so this is asked at each update. Without a
    // partner the effect ends at its first one.
    if (!infatuatedWith || !infatuatedWith->is_There())
        remove_Me();
    else
        effects::run();
}

void effects_Infatuation::do_At_Remove() {
    --critterParent.infatuated;
}

effects_Attack_2::effects_Attack_2(double factor, critter& host) : effect_kind(host), change(factor) {}

void effects_Attack_2::init() {
    effects::init();
    critterParent.myProfile.mod_Attack_2.change(this, change);
}

void effects_Attack_2::do_At_Remove() {
    critterParent.myProfile.mod_Attack_2.end(this);
}

effects_safeguard::effects_safeguard(critter& host, std::string_view key) : effect_kind(host) {
    myType = key;
}

void effects_safeguard::run() {
    // Ailments are not kept from taking hold but ended at the next update. The default leaves
    // confusion alone.
    end_Ailments(critterParent);
    effects::run();
}

std::unique_ptr<effects_simple_ani> new_Mark(critter& who, std::string_view clipName, bool loops) {
    auto mark = std::make_unique<effects_simple_ani>(who, new_Clip(clipName), loops);
    // All marks share this name, whichever clip they show, so a mark can be recognised without
    // knowing its condition.
    mark->get_Gfx()->name = signOfCondition;
    return mark;
}

std::unique_ptr<effects> new_Burn(critter& who, int damage, double attackFactor, attack* by) {
    auto burn = std::make_unique<effects_Interval_Damage>(who, sickTime, tickTime, damage, "hit_Burn", by);
    // The key set below tells this from poison, which uses the same class. The weaker attack is a
    // part of its own, with its own factor.
    burn->myType = "burn";
    burn->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, 0xFF0000, 0.5, true));
    burn->add_Stacking_Effect(std::make_unique<effects_Attack_2>(attackFactor, who));
    return burn;
}

std::unique_ptr<effects> new_Poison(critter& who, int amount, bool heals, attack* by) {
    std::unique_ptr<effects> poison;
    // Poison that heals is of another class but has the same key, time, rhythm and colour; the
    // amount is then life gained at each tick.
    if (heals)
        poison = std::make_unique<effects_Interval_Healing>(who, sickTime, tickTime, amount, by);
    else
        poison = std::make_unique<effects_Interval_Damage>(who, sickTime, tickTime, amount, "hit_Poison", by);
    poison->myType = "poison";
    poison->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, 0x990099, 0.5, true));
    return poison;
}

std::unique_ptr<effects> new_Freeze(critter& who) {
    // The timer only keeps the time. The pause inside has the key by which frost is found.
    auto freeze = new_Timer(who, frozenTime, std::make_unique<effects_Pause_Critter>(who, "frozen"));
    freeze->add_Stacking_Effect(new_Mark(who, "frozen", false));
    return freeze;
}

std::unique_ptr<effects> new_Flinch(critter& who, int updates) {
    // Built like frost but under another key, so cures for frost pass it by.
    auto flinch = new_Timer(who, updates, std::make_unique<effects_Pause_Critter>(who, "flinch"));
    flinch->add_Stacking_Effect(new_Mark(who, "gfx_alert", false));
    return flinch;
}

std::unique_ptr<effects> new_Infatuation(critter& who, critter& partner, attack* by) {
    // Two things can end it: this timer, or the effect itself once the partner is gone.
    return new_Timer(who, infatuationTime, std::make_unique<effects_Infatuation>(who, &partner, by));
}
