/*
 * Holds what attacks have in common: cooldown, accuracy, type, choice of targets, shields and
 * chances. run counts the cooldown down, do_Attack deals damage and then resets it, and
 * scale_Cooldown fits a running one to a new speed by comparing with lastCooldown. Numbers that an
 * ability may alter go through the scale of myParent, which must therefore be set.
 */
#include "battle/attack.h"

#include "battle/ability.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
/// In the room that turns speed round, each of these factors counts as the other one of its pair.
constexpr std::pair<double, double> reversedSpeeds[] = {{2.5, 0.5}, {2.3, 0.55}, {2, 0.6},
                                                        {1.8, 0.7}, {1.7, 0.8},  {1.6, 0.9}};

// Factors are compared exactly, so only the listed values swap: 2.5 gives 0.5 and 0.5 gives 2.5,
// while 1 stays 1.
double reverse_Speed(double factor) {
    for (const auto& [slow, fast] : reversedSpeeds) {
        if (factor == slow)
            return fast;
        if (factor == fast)
            return slow;
    }
    return factor;
}
} // namespace

attack::attack(critter* who, std::string name, int type, int initial, int regular, int accuracy,
               const attack_traits& what)
    : attack_traits(what), myParent(who), myName(std::move(name)), myType(type), myAccuracy(accuracy),
      regularCooldown(regular), myCooldown(initial), lastCooldown(initial) {}

std::shared_ptr<attack> new_Attack(critter& owner, int type) {
    return std::make_shared<attack>(&owner, std::string(), type);
}

int attack::get_Accurary() {
    return myAccuracy + to_Int(myParent->scale(on_Accuracy_Change, 0, {.with = this}));
}

int attack::get_Move_Type() {
    const int changed = changedType.get();
    return changed ? changed : get_Own_Type();
}

std::unique_ptr<effects> attack::get_My_Attack_Animation() {
    return nullptr;
}

std::unique_ptr<effects> attack::get_Waiting_Animation() {
    return nullptr;
}

std::unique_ptr<effects> attack::get_Target_Hit_Animation(critter&) {
    return nullptr;
}

std::unique_ptr<effects> attack::add_Stack_Gfx(effects_stack&, critter&) {
    return nullptr;
}

void attack::run() {
    if (myCooldown > 0)
        --myCooldown;
}

void attack::do_Attack(critter* target) {
    // Damage and animation are worked out in no fixed order, so neither may rely on the other.
    // Without a target the cooldown is still reset.
    if (target)
        do_Damage(*target, get_Damage(*target), get_Target_Hit_Animation(*target));
    reset_Cooldown();
}

int attack::get_coolDown() {
    if (ignoreSpeedChangesOnCooldown)
        return regularCooldown;
    // A greater factor means a longer wait: a regular 100 at 0.5 gives 50, but 250 while a room
    // reverses speed.
    double factor = myParent->modAttackSpeed;
    if (myParent->myLevel.reverseRooms > 0)
        factor = reverse_Speed(factor);
    return to_Int(regularCooldown * factor);
}

void attack::scale_Cooldown() {
    if (ignoreSpeedChangesOnCooldown)
        return;
    const int length = get_coolDown();
    // Squared: a change of speed is felt at once, not with the next attack.
    if (myCooldown > 0 && length != lastCooldown) {
        // With 100 before, 50 now and 40 left, the ratio 0.5 counts twice and leaves 10. The test
        // for 0 avoids dividing by it.
        const double ratio = lastCooldown == 0 ? 0 : 1.0 * length / lastCooldown;
        myCooldown = to_Int(myCooldown * ratio * ratio);
    }
    lastCooldown = length;
}

void attack::sort_Targets(critter_list& list) {
    if (list.empty())
        return;
    // The drawn target goes to the front and the rest keep their order: 2 drawn for A, B, C, D
    // gives C, A, B, D.
    const int drawn = Rndm::integer(0, static_cast<int>(list.size()));
    std::rotate(list.begin(), list.begin() + drawn, list.begin() + drawn + 1);
}

bool attack::check_Protect(critter& target) {
    if (&target == myParent)
        return false;
    auto* shield = target.find_Effect<effects_Protect>();
    if (!shield)
        return false;
    // These two kinds let attacks without power pass, and use_Me is reached only when the shield
    // really blocks.
    if ((shield->myType == "shield_contact_weaken" || shield->myType == "shield_damage_only") && get_Move_Power() == 0)
        return false;
    if (!affectedByProtect)
        return false;
    shield->use_Me();
    return true;
}

int attack::random_5() {
    const double roll = Rndm::Float(1, 100);
    // A roll of 20 gives 4 hits, 50 gives 3 and 80 gives 2, before abilities alter the number.
    const int hits = roll <= 12.5 ? 5 : roll <= 25 ? 4 : roll <= 62.5 ? 3 : 2;
    return to_Int(myParent->scale(change_My_Multi_Hit_Amount, hits, {.with = this}));
}

double attack::get_Secondary_Chance() {
    return myParent->scale(change_My_Secondary_Chance, secondaryEffectChance, {.with = this});
}

double attack::get_Change_Chance() {
    // 0 means that no chance was set, so the change is certain and no ability is asked.
    return secondaryEffectChance == 0 ? 100 : get_Secondary_Chance();
}

void attack::show_Dialog(const std::string& text) {
    std::unique_ptr<clip> bubble = new_Clip("do_dialog");
    bubble->get_Text("actual/dialog").text = text;
    myParent->add_Effect(new_Clip_Timer(*myParent, std::move(bubble)));
}

int attack::get_Resistant_Type(int type) {
    if (type == SHADOW)
        return SHADOW;
    int best = 0;
    double least = 10;
    for (const int candidate : {NORMAL, FIGHT, FLYING, POISON, GROUND, ROCK, BUG, GHOST, STEEL, FIRE, WATER, GRASS,
                                ELECTRIC, PHYSIC, ICE, DRAGON, DARK}) {
        const double value = check_Types(type, candidate);
        // Strictly less, so of equal types the first listed wins; 0 comes back if none is below
        // 10.
        if (value < least) {
            least = value;
            best = candidate;
        }
    }
    return best;
}
