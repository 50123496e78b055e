/*
 * Holds attacks that need more than a table row: two effects chosen by type, a borrowed attack, a
 * blow prepared one use earlier, or values drawn by chance. They override single steps of
 * row_attack and fall back on its do_Attack where an ordinary strike is wanted. Some keep state
 * between calls, so the order in which the attack and its animation are asked for matters.
 */
#include "attacks/special_attacks.h"

#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/flight.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {
// The interval of the doom effect; doom lets it last one longer, 73, so that the full interval
// fits in.
constexpr int doomTime = 72;
constexpr int presentOfHealth = 800;
} // namespace

attack_280::attack_280(const attack_row& what, critter* who)
    : row_attack(what, who), isCurse(!who || who->myProfile.is_Type(GHOST)) {
    if (!isCurse)
        regularCooldown = 6 * ATTACK_TIME;
}

void attack_280::do_Attack(critter* target) {
    critter& user = *myParent;
    reset_Cooldown();
    // Without a target even a ghost gets the stat changes.
    if (!target || !user.myProfile.is_Type(GHOST)) {
        do_Change_Speed(user, -1);
        do_Change_Attack(user, 1);
        do_Change_Defense(user, 1);
        return;
    }
    // With 300 total life the user pays 150, and the target takes 75 at each of the eight
    // intervals that fit into the time.
    const int price = user.totalLife / 2;
    user.take_Damage(&user, price, new_Hit_Effect(user), 1, this);
    target->add_Effect(
        std::make_unique<effects_Interval_Damage>(*target, 16 * ATTACK_TIME, 2 * ATTACK_TIME, price / 2));
}

bool attack_324::can_Do_Something(critter*) {
    return !didAttack;
}

void attack_324::doom(critter& who) {
    who.add_Effect(
        std::make_unique<effects_Interval_Damage>(who, doomTime + 1, doomTime, who.totalLife, get_Clip_Name("hit")));
    who.add_Effect(new_Tint(who, ATTACK_TIME, 0xFF0000, 0.7));
}

// Dooms a target of the user's level or lower. It has to run before the animation is asked for,
// since that sets didAttack.
void attack_324::do_Attack(critter* target) {
    if (didAttack || !target || target->myProfile.get_Level(true) > myParent->myProfile.get_Level())
        return;
    doom(*target);
    reset_Cooldown();
}

std::unique_ptr<effects> attack_324::get_My_Attack_Animation() {
    if (didAttack)
        return nullptr;
    // Set first, so that asking again neither dooms the user twice nor plays the clip again.
    didAttack = true;
    doom(*myParent);
    return new_Clip_Timer(*myParent, new_Own_Clip(*this, "cast"));
}

int attack_342::get_Move_Power(critter* target) {
    const std::shared_ptr<attack> other = myOtherAttack.lock();
    // The comparison with this keeps the call from running in circles; without another attack the
    // row's own power counts.
    return other && other.get() != this ? other->get_Move_Power(target) : row.power;
}

std::unique_ptr<effects> attack_342::get_My_Attack_Animation() {
    const std::shared_ptr<attack> other = myOtherAttack.lock();
    return other && other.get() != this ? other->get_My_Attack_Animation() : nullptr;
}

void attack_342::do_Attack(critter* target) {
    // Whoever borrows it has to sleep as well.
    if (!row.only_If(*this, *myParent))
        return;
    std::vector<std::shared_ptr<attack>> others;
    for (const std::shared_ptr<attack>& one :
         {myParent->attack1, myParent->attack2, myParent->attack3, myParent->attack4})
        if (one && one->num != num)
            others.push_back(one);
    if (!others.empty() && target) {
        const std::shared_ptr<attack>& drawn = Rndm::one_Of(others);
        // Remembered before lending, so that power and animation already follow the drawn attack.
        myOtherAttack = drawn;
        lend(*drawn, *target);
    }
    reset_Cooldown();
}

// The first use only charges; the next one with a target strikes. A charged use without a target
// charges anew and notes the life again.
void attack_478::do_Attack(critter* target) {
    if (charged && target) {
        charged = false;
        row_attack::do_Attack(target);
        return;
    }
    charged = true;
    memory = myParent->life;
    myParent->add_Effect(new_Tint(*myParent, 3 * ATTACK_TIME, 0xFF0000, 0.9));
    reset_Cooldown();
}

int life_Lost(row_attack& my, critter&) {
    // With 200 life noted and 140 left this gives 60; a critter healed above the noted life gives
    // 0.
    return std::max(my.memory - my.myParent->life, 0);
}

// Type 0 means not drawn yet. Both are drawn together, types 1 to 17 and powers 30 to 70, and stay
// the same whichever is asked for first.
void attack_480::draw() {
    if (drawnType != 0)
        return;
    drawnType = Rndm::integer(1, 18);
    drawnPower = Rndm::integer(30, 71);
}

int attack_480::get_Move_Power(critter*) {
    draw();
    return drawnPower;
}

int attack_480::get_Own_Type() {
    draw();
    return drawnType;
}

void attack_538::do_Attack(critter* target) {
    reset_Cooldown();
    for (critter* ally : get_Reached(reach::side, *myParent)) {
        const int damage = get_Figure(*target);
        ally->add_Effect(new_Dash(*target, *ally, *this, damage, row.fly.speed));
    }
}

void attack_562::do_Attack(critter* target) {
    // Of the 101 possible numbers 90 strike, and the other 11 send a present.
    if (Rndm::integer(0, 101) < 90) {
        row_attack::do_Attack(target);
        return;
    }
    // Somebody on the bench may be drawn as well, whom it doesn't reach.
    const critter_list side = myParent->myLevel.get_Own_Side(*myParent);
    critter& ally = *Rndm::one_Of(side);
    auto present = std::make_unique<effects_projectile>(
        ally, *myParent, *this, 1, [this] { return new_Own_Clip(*this, "shot"); }, row.fly.speed);
    present->doDamage = false;
    present->payload = [this](critter& who) { who.take_Healing(myParent, presentOfHealth, this); };
    myParent->add_Effect(std::move(present));
    reset_Cooldown();
}
