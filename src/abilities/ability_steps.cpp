/*
 * Carries out what abilities do beyond changing a number: they add or end effects, start weather,
 * strike back, move items and change stats, types and forms. Each step gets the ability and the
 * question and reports by its bool whether something came of it, though a few that merely take a
 * note return false. What must last between calls sits in the ability's memory, whose meaning
 * differs from step to step, or in an effect found again by its class or key. The functions at the
 * end return numbers that rows put in place of a value.
 */
#include "abilities/ability_steps.h"

#include "abilities/ability_tests.h"
#include "battle/becomes.h"
#include "battle/conditions.h"
#include "battle/held_item.h"
#include "battle/holds.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "catalogue/texts.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>

namespace {

/// The holder looks like another critter until this ends.
class effects_disguise : public effect_kind<effects_disguise, effects> {
public:
    effects_disguise(critter& host, const profile_critter& model) : effect_kind(host), looksLike(model) {}

    // The fields have to be filled before reset_Graphic, so that the new picture can follow them.
    void init() override {
        profile_critter& record = critterParent.myProfile;
        record.illusion = 1;
        record.illusionNum = looksLike.num;
        record.illusionShiny = looksLike.shiny;
        record.illusionGender = looksLike.gender;
        critterParent.reset_Graphic();
        effects::init();
    }

protected:
    void do_At_Remove() override {
        // Clearing the flag is enough: the copied number, shininess and gender stay in the record
        // and are overwritten by the next disguise.
        critterParent.myProfile.illusion = 0;
        critterParent.reset_Graphic();
    }

private:
    // A reference, not a copy, so the model's record must still exist when init reads it. After
    // that it is not used again.
    const profile_critter& looksLike;
};

class effects_slow_start : public effect_kind<effects_slow_start, effects> {
public:
    using effect_kind::effect_kind;

protected:
    void do_At_Remove() override {
        // Leaving the stage also ends the effect, and then nothing must be announced; the two
        // conditions keep the text for a holder that is still there and has stayed a while.
        if (critterParent.is_There() && critterParent.myAbility->stay > 0)
            show_Name_Over(critterParent, "Started!");
    }
};

/// Stronger for as long as the sun shines. Whoever leaves the one that shares it loses it.
class effects_shared_sun : public effect_kind<effects_shared_sun, effects> {
public:
    effects_shared_sun(critter& host, const critter& by) : effect_kind(host), sharer(by) {}

    void init() override {
        // The factors are filed under this effect, so do_At_Remove can take back exactly these two
        // and leave those of other effects alone.
        for (const battle_stat which : {STAT_ATTACK, STAT_SPECIAL_DEFENSE})
            critterParent.add_Factor(this, which, 1.5);
        effects::init();
    }
    void run() override {
        const path_effect_weather* present = find_Weather(critterParent.myLevel);
        // The wearer has left when it is out of play while the sharer is still there. The sharer
        // itself does not lose the effect this way, and if the sharer is gone, the others keep
        // theirs until the sun ends.
        const bool hasLeft = !critterParent.inPlay && &sharer != &critterParent && sharer.is_There();
        if (hasLeft || !present || present->myWeather != weather::sun)
            remove_Me();
    }

protected:
    void do_At_Remove() override { critterParent.remove_Factors(this); }

private:
    // Its address is compared and its state asked in each run, so the sharer must live as long as
    // this effect.
    const critter& sharer;
};

// take_Over_Ability puts the effect on under this key and forget_Ability ends it by the same one.
constexpr std::string_view copiedAbility = "copied_ability";

/// How often they answer a blow that need not answer each.
constexpr double rarely = 0.3;

} // namespace

// --- the other side --------------------------------------------------------------------------------------------------

template <int Type>
bool trap_By(ability& my, const question& about) {
    critter& who = *about.other;
    // A factor of 0 means the type cannot reach the target, so it is not held. GROUND makes an
    // exception for a critter that has been knocked down, even if its type would be immune.
    const bool reached = new_Attack(my.critterParent, Type)->check_Weakness(Type, who) > 0 ||
                         (Type == GROUND && who.find_Effect<effects_stamp>("knocked_down"));
    if (reached)
        who.add_Effect(std::make_unique<effects_Trap_Critter>(who, &my.critterParent, "trap_aura"));
    return reached;
}
// The templates are defined in a source file, so each version used by a row must be instantiated
// here; a new type without its line fails at linking.
template bool trap_By<GROUND>(ability& my, const question& about);
template bool trap_By<PHYSIC>(ability& my, const question& about);
template bool trap_By<STEEL>(ability& my, const question& about);

template <weather Which>
bool bring_Weather(ability& my, const question&) {
    critter& me = my.critterParent;
    const path_effect_weather* present = find_Weather(me.myLevel);
    // The first time it drives any other weather away; later it only fills a clear sky.
    // Only hail starts over.
    const bool isThere = present && present->myWeather == Which && Which != weather::hail;
    // With the memory at 0, rain gives way to sun; with it at 1, any present weather makes the
    // step stop. Hail is left out of isThere, so a first call under hail starts it afresh.
    if (!can_Start_Weather(me.myLevel) || isThere || (present && my.memory != 0))
        return false;
    // Set after the checks, so a refused attempt does not use up the first time.
    my.memory = 1;
    // Hail is handed an ICE attack that lives until the end of this statement; the other weathers
    // get null.
    start_Weather(me, Which, Which == weather::hail ? new_Attack(me, ICE).get() : nullptr);
    return true;
}
template bool bring_Weather<weather::sun>(ability& my, const question& about);
template bool bring_Weather<weather::rain>(ability& my, const question& about);
template bool bring_Weather<weather::sand>(ability& my, const question& about);
template bool bring_Weather<weather::hail>(ability& my, const question& about);

template <weather Which>
bool bring_Strong_Weather(ability& my, const question&) {
    critter& me = my.critterParent;
    if (!me.inPlay || !can_Start_Weather(me.myLevel))
        return false;
    start_Weather(me, Which);
    // The flag tells rain from everything else, so a third strong weather would need more than
    // another instantiation.
    me.myLevel.set_Strong_Weather(my, Which == weather::rain);
    return true;
}
template bool bring_Strong_Weather<weather::sun>(ability& my, const question& about);
template bool bring_Strong_Weather<weather::rain>(ability& my, const question& about);

bool notice_Item(ability& my, const question& about) {
    // The list holds plain pointers in the order of meeting and does not own the critters.
    if (about.other->get_Held_Item())
        my.waiting.push_back(about.other);
    return false;
}

bool show_Next_Item(ability& my, const question&) {
    // `memory` counts down to the next look.
    if (my.memory > 0) {
        --my.memory;
        return false;
    }
    // The upper bound of integer is left out, as one_Up_Another_Down relies on too, so the wait is
    // 121 to 179 calls. It is set before the list is looked at, so an empty list waits as well.
    my.memory = 120 + Rndm::integer(1, 60);
    // Whoever comes back is noticed anew.
    std::erase_if(my.waiting, [](const critter* who) { return !who->is_There(); });
    if (my.waiting.empty())
        return false;
    // The item may have been lost since it was noticed. Its owner then leaves the list without a
    // name being shown.
    held_item* const item = my.waiting.front()->get_Held_Item();
    my.waiting.erase(my.waiting.begin());
    if (item)
        item->show_Item_Name();
    return item != nullptr;
}

bool disguise(ability& my, const question&) {
    critter& me = my.critterParent;
    const bool isEnemy = me.myLevel.is_Enemy(me);
    const critter* model = nullptr;
    // The last of the party, which may be the holder itself; an enemy takes after the one that came before it.
    for (const critter* other : me.myLevel.get_Own_Side(me)) {
        // An enemy ends with the last other critter in the list. For the player the highest slot
        // wins: slots 0, 2, 1 give the one in 2. The start value 0 means that slot 0 alone yields
        // no model.
        if (isEnemy ? other != &me : other->partySlot > (model ? model->partySlot : 0))
            model = other;
    }
    // A player's holder in the highest slot finds itself, has the same number and stays
    // undisguised.
    if (!model || model->myProfile.num == me.myProfile.num || me.find_Effect<effects_disguise>())
        return false;
    auto mask = std::make_unique<effects_disguise>(me, model->myProfile);
    mask->myType = ability::wornMark;
    me.add_Effect(std::move(mask));
    return true;
}

bool drop_Disguise(ability& my, const question&) {
    return my.critterParent.end_Effect<effects_disguise>();
}

bool note_Leave(ability& my, const question&) {
    my.memory = 1;
    return false;
}

bool heal_On_Return(ability& my, const question& about) {
    critter& me = my.critterParent;
    // When first is not set, the exchange is not reached and the note from note_Leave is kept.
    // Otherwise it is cleared on reading, so one leave pays for one healing; with 250 total life
    // that is 25.
    if (!about.first || std::exchange(my.memory, 0) == 0)
        return false;
    me.take_Healing(&me, to_Int(me.totalLife / 10.0));
    return true;
}

bool copy_Foe(ability& my, const question&) {
    critter& me = my.critterParent;
    const critter_list foes = me.myLevel.get_Other_Side(me);
    const auto first = std::ranges::find_if(foes, &critter::is_There);
    // Without a foe on the stage the memory stays 0, so row 84 tries again at its next run.
    if (my.memory != 0 || first == foes.end())
        return false;
    // Set before the change is tried, so there is no second attempt even if do_Transform fails.
    my.memory = 1;
    return new_Attack(me)->do_Transform(me, **first);
}

bool take_Over_Ability(ability& my, const question& about) {
    critter& me = my.critterParent;
    const critter_list foes = me.myLevel.get_Other_Side(me);
    if (!about.first || foes.empty())
        return about.first;
    const int number = Rndm::one_Of(foes)->myProfile.get_Ability();
    wear_Ability(me, number, get_Ability_Text(my.get_Num()).name, copiedAbility);
    return true;
}

bool forget_Ability(ability& my, const question&) {
    return my.critterParent.end_Effect<effects_change_ability>(copiedAbility);
}

bool spread_Ability(ability& my, const question& about) {
    critter& who = *about.other;
    // Two critters with the same ability would otherwise put it on each other at every touch.
    if (who.myAbility->get_Num() == my.get_Num())
        return false;
    wear_Ability(who, my.get_Num(), get_Ability_Text(my.get_Num()).name, "contact_ability_spread");
    return true;
}

// --- the attacker ----------------------------------------------------------------------------------------------------

bool strike_Back(ability& my, const question& about) {
    // Measured by the holder's own total life, not the attacker's: a holder with 240 strikes back
    // for 30.
    my.critterParent.hit_Back(*about.other, to_Int(my.critterParent.totalLife / 8.0));
    return true;
}

bool strike_Back_Falling(ability& my, const question& about) {
    critter& who = *about.other;
    who.take_Damage(&my.critterParent, to_Int(my.critterParent.totalLife / 4.0), nullptr, -1);
    // Its holder has no place any more over which the name could float.
    show_Name_Over(who, get_Ability_Text(my.get_Num()).name);
    return false;
}

bool give_Some_Status(ability& my, const question& about) {
    if (!Rndm::boolean(rarely))
        return false;
    // Draws 1 to 100: up to 27 is poison, 28 to 60 paralysis, 61 to 100 sleep. With the 0.3 before
    // it, that makes 8.1, 9.9 and 12 percent for each touch.
    const int which = Rndm::integer(1, 101);
    const auto with = new_Attack(my.critterParent, POISON);
    if (which <= 27)
        return with->do_Poison(*about.other, 100, false);
    return which <= 60 ? with->do_Paralyze(*about.other, 100, false) : with->do_Sleep(*about.other, 100, false);
}

bool disable_Attack(ability&, const question& about) {
    critter& who = *about.other;
    // An attacker that is already disabled is passed over, so the time is not extended.
    if (!Rndm::boolean(rarely) || who.find_Effect<effects_Disable>())
        return false;
    who.add_Effect(std::make_unique<effects_Disable>(who, 20 * attack::ATTACK_TIME));
    return true;
}

bool slow_Attacker(ability&, const question& about) {
    // This changes the attack itself and no step here takes it back, so ten blows make its
    // cooldown ten longer.
    ++about.with->regularCooldown;
    return true;
}

bool steal_Item(ability& my, const question& about) {
    held_item* const item = about.other->get_Held_Item();
    // The checks run from left to right and go_To, which moves the item, comes last. Rows 151 and
    // 155 share this: other is the attacker in one and the target in the other.
    return item && !my.critterParent.get_Held_Item() && item->can_Lose_Item(false) && item->go_To(my.critterParent);
}

bool take_Type(ability& my, const question& about) {
    critter& me = my.critterParent;
    if (me.myProfile.is_Type(about.what))
        return false;
    for (auto* worn : me.check_Effects<effects_change_type>()) {
        // Effects that replace the type make way for the new one; those that add a type are kept.
        if (!worn->adds)
            worn->remove_Me();
    }
    me.add_Effect(std::make_unique<effects_change_type>(me, std::vector{about.what}));
    return true;
}

// The giver suffers in its own name: two with this ability would else pass a condition to and fro without end.
bool burn_Back(ability&, const question& about) {
    new_Attack(*about.other)->do_Burn(*about.other, 100, false);
    return true;
}

bool poison_Back(ability&, const question& about) {
    new_Attack(*about.other)->do_Poison(*about.other, 100, false);
    return true;
}

bool paralyze_Back(ability&, const question& about) {
    new_Attack(*about.other)->do_Paralyze(*about.other, 100, false, true);
    return true;
}

template <battle_stat Which>
bool raise_Twice(ability& my, const question& about) {
    // The value of a drop is negative, so the product is a rise: -1 gives +2 and -2 gives +4.
    new_Attack(my.critterParent)->do_Change(Which, my.critterParent, to_Int(-2 * about.value));
    return true;
}
template bool raise_Twice<STAT_ATTACK>(ability& my, const question& about);
template bool raise_Twice<STAT_SPECIAL_ATTACK>(ability& my, const question& about);

bool raise_By_Weaker_Defense(ability& my, const question& about) {
    const critter& who = *about.other;
    // Base values count together with their present factors: 80 * 1 against 60 * 1.5 = 90 makes
    // defense the weaker one and raises STAT_ATTACK. On a tie STAT_SPECIAL_ATTACK rises.
    const bool weaker = who.myProfile.base_Defense * who.get_Factor(STAT_DEFENSE) <
                        who.myProfile.base_Special_Defense * who.get_Factor(STAT_SPECIAL_DEFENSE);
    new_Attack(my.critterParent)->do_Change(weaker ? STAT_ATTACK : STAT_SPECIAL_ATTACK, my.critterParent, 1);
    return true;
}

bool remember_Fire(ability& my, const question&) {
    my.memory = 1;
    return true;
}

bool give_Up_Side_Effects(ability&, const question& about) {
    // Read before the next line sets it to 0, or the result would be false each time.
    const bool hadOne = about.with->get_Secondary_Chance() > 0;
    about.with->set_Secondary_Chance(0);
    return hadOne;
}

// --- from time to time -----------------------------------------------------------------------------------------------

bool one_Up_Another_Down(ability& my, const question&) {
    constexpr std::array order = {STAT_ACCURACY, STAT_ATTACK,          STAT_DEFENSE,       STAT_SPEED,
                                  STAT_EVASION,  STAT_SPECIAL_DEFENSE, STAT_SPECIAL_ATTACK};
    const int up = Rndm::integer(1, 8);
    int down = Rndm::integer(1, 8);
    // Draws again until the two differ, so one stat is not both raised and lowered.
    while (down == up)
        down = Rndm::integer(1, 8);
    const auto with = new_Attack(my.critterParent);
    // Draws run from 1 to 7 and the array starts at 0, so an up of 2 picks STAT_ATTACK.
    with->do_Change(order[static_cast<std::size_t>(up - 1)], my.critterParent, 2);
    with->do_Change(order[static_cast<std::size_t>(down - 1)], my.critterParent, -1);
    return true;
}

bool cure_Ally(ability& my, const question&) {
    critter& me = my.critterParent;
    const auto with = new_Attack(me);
    // any_of stops at the first success, so one run cures at most one ally.
    return std::ranges::any_of(me.myLevel.get_Own_Side(me),
                               [&](critter* who) { return who != &me && who->alive && cure_One(*with, *who, {}); });
}

bool share_Sun(ability& my, const question&) {
    bool anybody = false;
    for (critter* who : my.critterParent.myLevel.get_Own_Side(my.critterParent)) {
        // Whoever already wears the effect is skipped, so running at each update, or having two
        // sharers, does not stack the factor.
        if (!who->is_There() || who->find_Effect<effects_shared_sun>())
            continue;
        who->add_Effect(std::make_unique<effects_shared_sun>(*who, my.critterParent));
        anybody = true;
    }
    return anybody;
}

bool shorten_Cooldowns(ability& my, const question&) {
    for (int slot = 1; slot <= 4; ++slot) {
        attack* const one = my.critterParent.get_Attack(slot);
        // Attacks that cannot miss, act on their user or have no power get a shorter cooldown,
        // which does not fall below 0.
        if (one && (one->cantMiss || one->acts_On_Self() || one->get_Move_Power() <= 0))
            one->regularCooldown = std::max(one->regularCooldown - attack::ATTACK_TIME, 0);
    }
    return true;
}

bool hurt_Sleepers(ability& my, const question&) {
    critter& me = my.critterParent;
    bool hurt = false;
    for (critter* who : me.myLevel.get_Other_Side(me)) {
        if (!who->is_There() || !who->find_Effect<effects_Sleep>())
            continue;
        // An eighth of the sleeper's total life, unlike strike_Back, which goes by the holder's.
        me.hit_Back(*who, to_Int(attack::get_Total_Life(*who) / 8.0));
        hurt = true;
    }
    return hurt;
}

bool draw_Sword(ability& my, const question& about) {
    constexpr int sheathes = 576;
    constexpr std::string_view key = "form_shift_attack";
    critter& me = my.critterParent;
    // Attack 576 ends the form that the lines below put on; the shared key links the two.
    if (about.with->num == sheathes)
        return me.end_Effect<effects_change_form>(key);
    if (me.myProfile.form != 0)
        return false;
    me.add_Effect(std::make_unique<effects_change_form>(me, 1, key));
    return true;
}

bool take_Weather_Form(ability& my, const question&) {
    critter& me = my.critterParent;
    // Sun is asked first, then rain, then hail. Under none of them the present form is kept, so
    // the end of a weather does not change the holder back.
    const int form = is_Under_Weather(me, weather::sun)    ? 2
                     : is_Under_Weather(me, weather::rain) ? 3
                     : is_Under_Weather(me, weather::hail) ? 4
                                                           : me.myProfile.form;
    if (form == me.myProfile.form)
        return false;
    constexpr std::string_view key = "form_shift_weather";
    // The old form effect goes before the new one comes, so that there are not two under one key.
    me.end_Effect<effects_change_form>(key);
    me.add_Effect(std::make_unique<effects_change_form>(me, form, key));
    return true;
}

// --- items -----------------------------------------------------------------------------------------------------------

bool pick_Up_Item(ability& my, const question& about) {
    critter& me = my.critterParent;
    return !me.get_Held_Item() && me.add_Held_Item(me.find_Held_Item(about.what));
}

bool note_Berry(ability& my, const question& about) {
    // A berry that cannot be found again is stored as 0, which grow_Berry must not be run with;
    // row 120 has remembers as its during.
    my.memory = about.first ? about.what : 0;
    return true;
}

bool grow_Berry(ability& my, const question&) {
    critter& me = my.critterParent;
    const int drawn = Rndm::integer(1, 101);
    // A draw of 50 grows the berry, 51 does so under sun alone. With a full hand the memory is
    // kept for a later run.
    if ((drawn > 50 && !is_Under_Weather(me, weather::sun)) || me.get_Held_Item())
        return false;
    return me.add_Held_Item(me.find_Held_Item(std::exchange(my.memory, 0)));
}

bool hand_Over_Item(ability& my, const question& about) {
    held_item* item = my.critterParent.get_Held_Item();
    return item && item->give_To(*about.other);
}

bool wear_Slow_Start(attack&, critter& who, const change& what) {
    auto worn = std::make_unique<effects_slow_start>(who);
    // The caller's key marks the effect before it is moved away; afterwards worn is empty.
    worn->myType = what.key;
    who.add_Effect(std::move(worn));
    return true;
}

// --- numbers ---------------------------------------------------------------------------------------------------------

double by_Gender(const ability& my, const question& about) {
    const int its = about.other->myProfile.gender;
    // Equality is tested first, so two genderless critters get 1.25. A genderless target gives 1
    // to a holder with a gender, and the remaining pairs 0.75.
    if (my.critterParent.myProfile.gender == its)
        return 1.25;
    return its == profile_critter::GENDERLESS ? 1 : 0.75;
}

double keep_One_Life(const ability& my, const question&) {
    return my.critterParent.totalLife - 1;
}

double three_Quarters(const ability&, const question& about) {
    // At least 1 damage remains: 100 becomes 75, but 1 would become 0.75 and is put back to 1.
    return std::max(about.value * 0.75, 1.0);
}
