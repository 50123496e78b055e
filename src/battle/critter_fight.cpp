/*
 * Decides in each update whether a critter may attack, whom it tries and whether it hits.
 * checkEnemy handles attacks on others and do_Attack_On_Self those on the critter itself; both ask
 * check_If_Able_To_Attack and start the pause before anything else. checkEnemy then narrows the
 * enemies down to an ordered list, which attack_All walks through, rolling for each target. The
 * attack may be replaced or its owner felled along the way, so the attack is held by a shared
 * pointer and the owner's state is checked before each target.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/battle_text.h"
#include "battle/conditions.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "records/account.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

// --- readiness -------------------------------------------------------------------------------------------------------

void critter::run_Cooldown() {
    // The total is cleared only in the update in which the count reaches 0.
    if (myCooldown != 0 && --myCooldown == 0)
        totalCooldown = 0;
    // Each filled slot runs, not just the chosen one.
    for (int slot = 1; slot <= 4; ++slot) {
        if (attack* one = get_Attack(slot))
            one->run();
    }
}

bool critter::check_If_Attack_Enabled() const {
    return myProfile.canAttackTowers;
}

// alwaysAttack goes past the cooldowns, the disabled counters and the pauses, but not past being
// alive and in play. Otherwise the critter's own counters and those of its attack all have to be
// 0.
bool critter::check_If_Able_To_Attack() const {
    if (!inPlay || !alive || !myAttack)
        return false;
    if (myAttack->alwaysAttack)
        return true;
    if (disabled != 0 || myCooldown != 0 || myAttack->myCooldown != 0 || myAttack->disabled != 0)
        return false;
    // Whatever stops an attack stops the walk as well, so that most critters need not be searched.
    return stopped == 0 ||
           !(find_Effect<effects_Pause_Critter>("frozen") || find_Effect<effects_Pause_Critter>("flinch") ||
             (!myAttack->worksAsleep && find_Effect<effects_Sleep>()));
}

// Starts from 0, so there is no pause unless something adds to it. It is set before targets are
// sought, so an update without a target or with a miss costs it too. Callers must have made sure
// that myAttack is there.
void critter::begin_Pause() {
    if (!myAttack->alwaysAttack)
        myCooldown = to_Int(scale(add_Global_Cooldown, 0));
}

// --- the attack step -------------------------------------------------------------------------------------------------

void critter::checkEnemy(const critter_list& enemies) {
    if (!check_If_Attack_Enabled() || !myAttack || myAttack->acts_On_Self() || !check_If_Able_To_Attack())
        return;
    begin_Pause();
    // The slot may be refilled in the middle of the attack.
    const std::shared_ptr<attack> with = myAttack;
    if (infatuated != 0 && !with->alwaysAttack && Rndm::integer(1, 100) <= 50) {
        do_Miss();
        return;
    }
    // Attacks can make others attack, but nobody twice at a time.
    critter_list targets = std::move(candidates);
    targets.assign(enemies.begin(), enemies.end());
    get_Near_Targets(targets);
    filter(targets);
    if (!targets.empty()) {
        if (with->ignoreRange)
            with->sort_Targets(targets);
        if (!hits_Itself_Confused())
            attack_All(targets, *with);
    }
    candidates = std::move(targets);
}

// Asked right before each try and not once for the whole list, because hits on earlier targets can
// change who is there and what they carry. An attack without one_Per_Target or mustHave sets no
// such condition.
bool critter::can_Be_Tried(critter& who, attack& with) const {
    if (!who.is_There())
        return false;
    if (myProfile.onlyAttackNonTowerFriendly && who.is_Tower())
        return false;
    const effect_test without = with.one_Per_Target();
    const std::string_view trap = with.mustHave();
    return (!without || !who.find_Effect(without, {})) && (trap.empty() || who.find_Effect<effects_Trap_Critter>(trap));
}

// When it returns true, the turn is used up: the attack's cooldown starts anew and the callers do
// nothing more.
bool critter::hits_Itself_Confused() {
    if (myProfile.cantConfuse)
        return false;
    auto* confusion = find_Effect<effects_Confusion>();
    if (!confusion || !confusion->isConfused())
        return false;
    if (myAttack)
        myAttack->reset_Cooldown();
    return true;
}

void critter::attack_All(const critter_list& targets, attack& with) {
    critter* struck = nullptr;
    bool acted = false;
    bool goOn = true;
    // Answers to a hit can fell the attacker or take it off the stage, which ends the walk.
    for (std::size_t i = 0; i < targets.size() && goOn && alive && inPlay; ++i) {
        critter& target = *targets[i];
        if (!can_Be_Tried(target, with))
            continue;
        // Only a target that is really tried uses up the single try; those passed over above do
        // not. A miss does use it up.
        goOn = !with.single_Target();
        if (!roll_Hit(target, with)) {
            do_Miss();
            continue;
        }
        // Entered before the attack acts, so that the attacker has its share of experience if this
        // very hit fells the target.
        target.new_Hit_Me(*this);
        const bool reflected = with.affectedByMagicCoat && reflects(target, with);
        if (reflected)
            goOn = false;
        // A reflected attack acts on the attacker, yet struck and lastTarget still name the
        // original target, so the attacker turns towards that one.
        critter* const hit = reflected ? this : &target;
        struck = &target;
        // It stays ready and tries the same one again in the next update, so nobody is told of it.
        if (!with.can_Do_Something(hit))
            continue;
        acted = true;
        myAbility->tell(on_Do_Attack, {.other = &target, .with = &with, .what = with.get_Move_Type()});
        lastTarget = &target;
        with.do_Attack(hit);
    }
    if (struck && alive && with.num != TEMP_ATTACK && with.faceTarget) {
        // While it waits, it goes on moving where it looks there already.
        if (acted || (myGfx && myGfx->get_Label() != get_Face_Direction(*struck)))
            get_Direction(*struck);
        add_Effect(acted ? with.get_My_Attack_Animation() : with.get_Waiting_Animation());
    }
}

// Example: accuracy 90, accuracy factor 1 and evasion 1.5 give a chance of 60, so rolls from 1 to
// 60 hit. is_Wonder_Skin would halve that to 30.
bool critter::roll_Hit(critter& target, attack& with) {
    int roll = Rndm::integer(1, 100);
    const int accuracy = to_Int(with.get_Accurary() * scale(on_Move_Accuracy, 1, {.other = &target, .with = &with}));
    double evasion = 1;
    if (!with.ignoreTargetEvasionMod) {
        evasion = target.scale(evasion_Extra, target.get_Factor(STAT_EVASION), {.other = this, .with = &with});
    }
    double chance = accuracy * (get_Factor(STAT_ACCURACY) / evasion);
    if (auto* sure = find_Effect<effects_CountDown>("sure_hit_count")) {
        sure->use_Me();
        // Below the lowest real roll, so it hits even with a chance of 0. The count is used for
        // each target rolled for.
        roll = 0;
    }
    if (with.affectedByMagicCoat && !with.cantMiss && target.ask(is_Wonder_Skin, {.other = this, .with = &with}))
        chance *= 0.5;
    return roll <= chance || with.cantMiss || ask(is_No_Guard, {.other = &target, .with = &with}) ||
           target.ask(is_No_Guard, {.other = this, .with = &with});
}

bool critter::reflects(critter& target, attack& with) {
    // With is_Magic_Bounce, the attacker's isMoldBreaker has the last word. The stamp is looked
    // for only without that ability.
    if (target.ask(is_Magic_Bounce, {.other = this, .with = &with}))
        return !ask(isMoldBreaker, {.other = &target, .with = &with});
    return target.find_Effect<effects_stamp>("status_bounce") != nullptr;
}

void critter::do_Miss() {
    if (const std::shared_ptr<attack> missed = myAttack) {
        missed->missed_Attack();
        missed->reset_Cooldown();
    }
    if (account::SHOW_BATTLE_TEXT)
        add_Path_Effect(*this, std::make_unique<path_effect_simple_text>(*this, "MISS", 25, 0xFF9900, true), true);
}

void critter::do_Attack_On_Self() {
    const std::shared_ptr<attack> with = myAttack;
    if (!with || !with->acts_On_Self() || !check_If_Able_To_Attack())
        return;
    begin_Pause();
    if (hits_Itself_Confused())
        return;
    // The null target stands for the critter itself. If there is nothing to do, it shows its
    // waiting animation and leaves the attack's cooldown alone.
    if (!with->can_Do_Something(nullptr)) {
        add_Effect(with->get_Waiting_Animation());
        return;
    }
    myAbility->tell(on_Do_Attack, {.with = with.get(), .what = with->get_Move_Type()});
    add_Effect(with->get_My_Attack_Animation());
    with->do_Attack(nullptr);
}

// --- facing ----------------------------------------------------------------------------------------------------------

std::string critter::get_Face_Direction(const critter& who) const {
    const point there = who.get_Place();
    const double across = there.x - x;
    const double down = there.y - y;
    // The longer distance decides, and a tie goes to the vertical: 30 across and -20 down gives
    // right, 30 and 30 gives front. Since y grows downwards, front means that the other one stands
    // lower.
    if (std::abs(across) > std::abs(down))
        return across > 0 ? "right" : "left";
    return down > 0 ? "front" : "back";
}

void critter::get_Direction(const critter& who) {
    // A walker keeps its way; only one that stands turns its picture.
    if (is_Still() && myGfx)
        myGfx->play_From(get_Face_Direction(who));
}
