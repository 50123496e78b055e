/*
 * Carries a hit from its raw amount to lost life, and on to fainting and revival. take_Damage runs
 * the course: guards and shield first, then take_Hit for type, marks and auras when an attack is
 * given, then lose_Life, and faint_From once life is 0. What a critter sends back goes through
 * hit_Back into take_Damage of the attacker, so calls nest and either side may fall in the middle
 * of the other's hit. The flags alive and fainting keep such nested calls from felling a critter
 * twice, so alive has to be read again after anything that can answer.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "platform/library.h"
#include "records/profile_critter.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
/// What marks on a critter do to the damage of an attack type, in the order in which they act. `stops` is a state of
/// the field in which nothing is left.
struct intake_rule {
    int type;
    const char* stamp;
    double factor;
    bool (_battle_field::*stops)() const = nullptr;
};
// Several rows can apply to one hit, and to_Int runs after each, so their order can change the
// result. A fire hit of 200 on a critter with fire_damped and sun_weather goes to 66 and then to
// 99. A factor of 0 wipes out the hit whatever the other rows do.
constexpr intake_rule intake_rules[] = {
    {ELECTRIC, "electric_damped", 0.33},
    {FIRE, "fire_damped", 0.33},
    {FIRE, "rain_weather", 0.5, &_battle_field::is_PrimordialSea},
    {FIRE, "sun_weather", 1.5},
    {FIRE, "resistFire", 0},
    {GRASS, "grass_field", 2},
    {GRASS, "resistGrass", 0},
    {DRAGON, "mist_field", 0.5},
    {GROUND, "resistGround", 0},
    {POISON, "resistPoison", 0},
    {STEEL, "resistSteel", 0},
    {ROCK, "resistRock", 0},
    {ICE, "resistIce", 0},
    {WATER, "rain_weather", 1.5},
    {WATER, "sun_weather", 0.5, &_battle_field::is_DesolateLand},
    {WATER, "resistWater", 0},
};

constexpr int flinchUpdates = 2 * attack::ATTACK_TIME;

// Types other than dark and fairy leave with 1, whatever power was picked for them. A dark hit of
// 1000 becomes 1333 under its aura, or 670 if the attacker is also under aura_reversal, which
// turns the gain into a loss.
double get_Aura_Factor(const critter& attacker, int type) {
    const aura power = type == DARK ? aura::dark_type_power_aura : aura::fairy_type_power_aura;
    if ((type != DARK && type != FAIRY) || !attacker.under(power))
        return 1;
    return attacker.under(aura::aura_reversal) ? 0.67 : 1.333;
}
} // namespace

// Returns the amount after guards and modifiers, not the life really lost: a decoy may have taken
// it, or less life may have been left. A refused hit gives 0, and newEffect is then dropped with
// the call.
int critter::take_Damage(critter* fromWho, int howMuch, std::unique_ptr<effects> newEffect, double effectiveness,
                         attack* whichAttack, bool isCrit, bool makeSound) {
    const bool fromOther = fromWho && fromWho != this;
    // Whoever is about to faint is not felled a second time by what its own fall sets off. The bench is no shield.
    if (!alive || fainting || (fromOther && has_Left()))
        return 0;
    int amount = myProfile.takeNoDamage ? 1 : howMuch;
    // The attacker's isMoldBreaker goes past this guard. Otherwise a hit of 100 goes on as 75.
    if (fromWho && under(aura::friend_guard) && !fromWho->ask(isMoldBreaker))
        amount = to_Int(amount * 0.75);
    if (fromOther && myAbility->answers(can_Be_Hit_By_Friendly) && myLevel.same_Side(*this, *fromWho) &&
        !ask(can_Be_Hit_By_Friendly, {.other = fromWho}))
        amount = 0;

    // The key is copied first, so that nothing below needs the shield itself once use_Me has run.
    std::string shieldKey;
    auto* shield = find_Effect<effects_Protect>();
    const bool shielded = shield != nullptr;
    if (shielded) {
        shieldKey = shield->myType;
        shield->use_Me();
    }
    if (whichAttack) {
        amount = to_Int(scale(
            take_Damage_From_Attack, amount,
            {.other = fromWho, .with = whichAttack, .value = 1.0 * amount, .what = whichAttack->get_Move_Type()}));
        if (shielded && whichAttack->affectedByProtect) {
            amount = 0;
            // What an earlier touch has left, such as a burn, touches nobody.
            if (fromOther && whichAttack->makesContact)
                punish_Contact(*fromWho, shieldKey);
        }
        // A hit that is already 0, for instance blocked by the shield, skips take_Hit, so it
        // neither heals an absorber nor causes flinching or return damage.
        if (amount != 0)
            amount = take_Hit(fromWho, amount, *whichAttack, isCrit);
        // Whoever falls from what comes back may take it along before the blow itself has counted.
        if (!alive)
            return amount;
    }
    lose_Life(amount);
    if (makeSound)
        play_Hit_Sound(effectiveness);
    // Ends here for the fallen: newEffect is not added and no number is shown.
    if (life == 0) {
        faint_From(fromWho, whichAttack, amount);
        return amount;
    }

    if (amount != 0) {
        // A critical hit adds 10 to the size its effectiveness gives, so one with effectiveness 2
        // is drawn at 40.
        const int size = effectiveness >= 2 ? 30 : effectiveness <= 0.5 ? 20 : 25;
        show_Battle_Text(std::to_string(amount), isCrit ? size + 10 : size, isCrit ? 0xFFFF00 : 0xFFFFFF, isCrit);
        // The local pointer keeps the attack alive through the call, even if the slot is refilled
        // meanwhile.
        if (const std::shared_ptr<attack> mine = myAttack)
            mine->parent_Took_Damage();
        // Drawn whether it sleeps or not.
        const bool wakes = Rndm::integer(1, 100) <= 50;
        if (effects_Sleep* sleep = wakes ? find_Effect<effects_Sleep>() : nullptr)
            sleep->remove_Me();
    }
    add_Effect(std::move(newEffect));
    update_Life();
    return amount;
}

// The answer is made with the defender's current attack, so a defender without one does not punish
// at all. The spikes take a tenth of the defender's own total life: with 250 it sends back 25.
void critter::punish_Contact(critter& attacker, const std::string& shieldKey) {
    const std::shared_ptr<attack> mine = myAttack;
    if (!mine)
        return;
    if (shieldKey == "shield_contact_weaken")
        mine->do_Change_Attack(attacker, -2);
    else if (shieldKey == "shield_contact_spikes")
        hit_Back(attacker, to_Int(attack::get_Total_Life(*this) / 10.0));
}

bool critter::feeds_On(attack& with, critter* from) const {
    const int type = with.get_Move_Type();
    return (type == ELECTRIC && ask(volt_absorb, {.other = from, .with = &with})) ||
           (type == WATER && ask(water_absorb, {.other = from, .with = &with}));
}

// Works on the amount in a fixed order: absorption, marks, the attacker's aura, the modifier for
// normal attacks. Only then does the attacker get its answer, so return damage is reckoned from
// what is left and not from the raw hit.
int critter::take_Hit(critter* fromWho, int amount, attack& with, bool isCrit) {
    const bool fromOther = fromWho && fromWho != this;
    if (fromOther && fromWho->myProfile.causeFlinch > 0 && Rndm::boolean(0.1))
        new_Attack(*fromWho)->do_Flinch(*this, flinchUpdates, 100, false);

    const int type = with.get_Move_Type();
    if (feeds_On(with, fromWho)) {
        amount = 0;
        // An absorbed hit heals a quarter of the total life, however strong it was. With 200 in
        // total that is up to 50.
        take_Healing(this, to_Int(totalLife * 0.25));
    }
    for (const intake_rule& rule : intake_rules) {
        // While the rule's field state holds, the hit is stopped outright and the factor is not
        // used.
        if (rule.type == type && find_Effect<effects_stamp>(rule.stamp))
            amount = rule.stops && (myLevel.*rule.stops)() ? 0 : to_Int(amount * rule.factor);
    }
    if (fromWho)
        amount = to_Int(amount * get_Aura_Factor(*fromWho, type));
    if (type == NORMAL)
        amount = to_Int(amount * myProfile.mod_Normal_Damage);
    if (fromOther)
        answer_Hit(*fromWho, amount, with, isCrit);
    return amount;
}

// These answers do not exclude one another. A physical hit of 40 with both return_damage_any and
// return_damage_physical sends back 60 and then 80. If the first fells the attacker, take_Damage
// refuses the second.
void critter::answer_Hit(critter& attacker, int amount, attack& with, bool isCrit) {
    if (isCrit)
        myAbility->tell(got_Crit, {.other = &attacker, .with = &with});
    // The base is 0, so without something that raises it there is no roll and no ability name is
    // shown.
    const double chance = scale(flinch_Chance_On_Hit, 0, {.other = &attacker, .with = &with});
    if (chance > 0 && Rndm::boolean(chance)) {
        new_Attack(*this)->do_Flinch(attacker, flinchUpdates, 100, false);
        myAbility->show_Ability_Name();
    }
    if (find_Effect<effects_stamp>("return_damage_any"))
        hit_Back(attacker, to_Int(amount * 1.5));
    if (with.is_Physical()) {
        if (find_Effect<effects_stamp>("return_damage_physical"))
            hit_Back(attacker, amount * 2, "hit_punch");
    } else if (find_Effect<effects_stamp>("return_damage_special")) {
        hit_Back(attacker, amount * 2);
    }
    if (find_Effect<effects_simple_ani>("boss_return_spin")) {
        hit_Back(attacker, amount * 2);
        send_Add_Darkness(*this, -5);
    }
    if (find_Effect<effects_simple_ani>("BossCounter"))
        hit_Back(attacker, amount * 2);
}

void critter::hit_Back(critter& attacker, int amount, const char* hitClip) {
    // Enters this critter on the attacker's list before the damage, because that damage may fell
    // the attacker, which hands out experience at once.
    attacker.new_Hit_Me(*this);
    attacker.take_Damage(this, amount, new_Clip_Timer(attacker, new_Clip(hitClip)), 1);
}

void critter::lose_Life(int amount) {
    // The decoy's health runs down to endHealth, not to 0, and life stays untouched until then.
    // With currentHealth 120 and endHealth 80, a hit of 30 leaves 90; another 30 leaves 60, so the
    // decoy goes and life is set to 80. What went beyond the decoy is not taken from life.
    if (auto* decoy = find_Effect<effects_substitute>()) {
        decoy->currentHealth -= amount;
        if (decoy->currentHealth <= decoy->endHealth) {
            life = decoy->endHealth;
            decoy->remove_Me();
        }
    } else {
        life -= amount;
    }
    life = std::max(life, 0);
    // Comes after the clamp to 0 and lifts life back to 1, so that take_Damage sees no fall. A use
    // is spent on each hit that gets here, lethal or not.
    if (auto* last = find_Effect<effects_CountDown>("survive_lethal_count")) {
        life = std::max(life, 1);
        last->use_Me();
    }
}

void critter::play_Hit_Sound(double effectiveness) {
    // A hit without an effectiveness makes no sound.
    const char* sound = effectiveness == 1     ? "regularHitSound"
                        : effectiveness >= 2   ? "superEffectiveSound"
                        : effectiveness <= 0.5 ? "ineffectiveHitSound"
                                               : nullptr;
    if (sound)
        play_Sound(*this, sound, "levelEffect", SOUND_EFFECT_TYPE);
}

// The result is the life really gained, while the text shows what was offered: with 90 of 100,
// healing 25 shows +25 and returns 10. A critter in the middle of fainting cannot be healed out of
// it.
int critter::take_Healing(critter*, int howMuch, attack*) {
    if (!alive || fainting || find_Effect<effects_Color_Change>("healing_blocked"))
        return 0;
    const int before = life;
    life = std::min(life + howMuch, totalLife);
    show_Battle_Text("+" + std::to_string(howMuch), 25, 0x00FFCC, false);
    update_Life();
    return life - before;
}

// The critter is its own source here, so the rules for hits from others do not apply. A total of
// 120 at 0.25 gives 30 before on_Recoil_Damage has its say.
void critter::take_Recoil_Damage(int totalDamage, double percentage) {
    int amount = to_Int(totalDamage * percentage);
    amount = to_Int(scale(on_Recoil_Damage, amount, {.value = 1.0 * amount}));
    if (amount == 0 || !ask(allow_Indirect_Damage))
        return;
    take_Damage(this, amount, new_Hit_Effect(*this), -1);
}

// --- fainting --------------------------------------------------------------------------------------------------------

void critter::faint_From(critter* fromWho, attack* whichAttack, int amount) {
    // Set until I_Fainted is through, since alive stays true for the first part. What the
    // abilities and the revenge below set off would otherwise start a second fall.
    fainting = true;
    if (fromWho) {
        if (whichAttack)
            myAbility->tell(foe_fainted_Me, {.other = fromWho, .with = whichAttack, .value = 1.0 * amount});
        if (fromWho != this)
            fromWho->myAbility->tell(I_Fainted_My_Target, {.other = this});
        if (!fixFallTogetherGrudge) {
            check_For_Fall_Together(*fromWho);
            check_For_Grudge(*fromWho);
        }
        send_Last_Attack_On_Me(*this, *this, *fromWho);
    }
    I_Fainted();
    fainting = false;
}

void critter::check_For_Fall_Together(critter& who) {
    // Only a foe of the same or a lower level is taken along: a faller of level 30 takes one of
    // 30, not one of 31. The blow equals the foe's total life but goes through take_Damage, so its
    // own guards still count.
    if (!find_Effect<effects_stamp>("fall_together"))
        fixFallTogetherGrudge = true;
    else if (who.myProfile.get_Level() <= myProfile.get_Level())
        who.take_Damage(this, who.totalLife, nullptr, 1, nullptr, true);
}

void critter::check_For_Grudge(critter& who) {
    if (!find_Effect<effects_stamp>("spite_on_fall")) {
        fixFallTogetherGrudge = true;
        return;
    }
    if (who.myAttack)
        who.myAttack->regularCooldown += 7 * attack::ATTACK_TIME;
    who.add_Effect(new_Tint(who, attack::ATTACK_TIME, 0x660099, 0.5));
}

void critter::I_Fainted() {
    // Has to come before remove_Graphic, which moves x and y off the stage, because the candy is
    // laid down where the critter stands.
    do_When_Fainted();
    alive = false;
    lastTarget = nullptr;
    remove_Graphic();
    end_All_Effects();
    play_Sound(*this, "faintSound", "levelEffect", SOUND_EFFECT_TYPE);
    send_Faint_Msg();
}

void critter::do_When_Fainted() {
    return_Candy();
    give_Exp_To_Those_Who_Hit_Me();
}

void critter::send_Faint_Msg() {
    send_Critter_Fainted(*this, *this);
}

// Brings back life and the flag only. The picture stays hidden until set_Graphic shows it again.
void critter::revive(double share) {
    alive = true;
    life = to_Int(totalLife * share);
    update_Life();
}
