#pragma once

#include "battle/ability.h"
#include "battle/battle_field.h"
#include "battle/effects_enabled.h"
#include "battle/stat.h"
#include "records/changed.h"

#include <limits>
#include <memory>
#include <string>
#include <utility>

class effects_stack;

/// Switches of one damage computation.
struct damage_rule {
    /// 0 asks the attack for its power.
    int movePower = 0;
    /// A raised defence counts as an ordinary one; a lowered one stays.
    bool ignoreDefenseMod = false;
    /// A special attack is measured against the target's defence.
    bool usePhysicalDefense = false;
    /// The damage does not look at the effectiveness; `attackType` still gets it.
    bool ignoreWeakness = false;
    bool ignoreStab = false;
    /// False makes no draw for a critical hit.
    bool canCrit = true;
    int critFactor = 1;
    /// Strikes with the target's own attacking stat.
    bool useTargetAttack = false;
    /// A second type that counts for the effectiveness as well.
    int secondType = 0;
};

/// What kind of attack it is: settled when it is made, for good.
struct attack_traits {
    /// The number of the attack, 0 for a plain one.
    const int num = 0;
    /// The user attacks itself, without a target.
    const bool onSelf = false;
    const bool cantMiss = false;
    const bool soundBased = false;
    const bool makesContact = false;
    const bool affectedByProtect = false;
    const bool affectedByMagicCoat = false;
    const bool affectedBySnatch = false;
    /// Its changes are secondary effects, which the target's ability may refuse.
    const bool secondaryEffect = false;
    const bool isPunchAttack = false;
    const bool isRecoilAttack = false;
    const bool isBittingAttack = false;
    const bool isThrownAttack = false;
    const bool ignoreRange = false;
    /// Works whatever cools down, and while frozen, flinching, asleep or infatuated.
    const bool alwaysAttack = false;
    const bool ignoreTargetEvasionMod = false;
    const bool faceTarget = true;
    const bool ignoreSpeedChangesOnCooldown = false;
    /// Usable while its user sleeps.
    const bool worksAsleep = false;
};

/// An attack of one critter: the common rules of all attacks. The table of attacks overrides its questions. The critter
/// shares it with whatever the attack has launched, which may arrive when the slot holds another one. Abilities, items
/// and effects make plain ones (`new_Attack`) in the name of a critter, just to call the operations.
class attack : public attack_traits, public std::enable_shared_from_this<attack> {
public:
    /// Most cooldowns and durations are multiples of it.
    static constexpr int ATTACK_TIME = 18;

    attack(critter* who, std::string name, int type, int initial = 0, int regular = 18, int accuracy = 100,
           const attack_traits& what = {});
    virtual ~attack() = default;
    attack(const attack&) = delete;
    attack& operator=(const attack&) = delete;

    /// None for an attack that is only asked for its name and settings.
    critter* const myParent;
    const std::string myName;
    /// The type that its row gives it; `get_Move_Type` tells what it has become.
    const int myType;
    const int myAccuracy;

    // --- its state --------------------------------------------------------------------------------------------------
    int regularCooldown;
    int myCooldown;
    /// How long the running cooldown was when it began.
    int lastCooldown;
    /// Effectiveness of the last damage computation; not a number before the first.
    double attackType = std::numeric_limits<double>::quiet_NaN();
    bool isCrit = false;
    double powerMultiplier = 1;
    int disabled = 0;
    /// One number that attacks with a rule of their own may keep.
    int memory = 0;

    // --- questions that the table answers ---------------------------------------------------------------------------
    /// The user took damage and lives.
    virtual void parent_Took_Damage() {}
    virtual void missed_Attack() {}
    virtual int get_Accurary();
    /// False tries every critter in reach.
    virtual bool single_Target() { return true; }
    /// Holders of such an effect are not tried.
    virtual effect_test one_Per_Target() { return nullptr; }
    /// Only those who are in a trap with that key are tried.
    virtual mark_key mustHave() { return {}; }
    /// False for a critter (none for an attack on the user itself) on which the attack could do nothing now. Aimed at
    /// that one it stays ready, but it does not look for another.
    virtual bool can_Do_Something(critter* /*target*/) { return true; }
    /// The stage by which targets are ordered: lowest first when `positive_Stack`, else highest first.
    virtual battle_stat stack_Per_Target() { return NO_STAT; }
    virtual bool positive_Stack() { return true; }
    virtual bool is_Physical() { return true; }
    /// 0 for an attack without damage. No target when somebody merely asks.
    virtual int get_Move_Power(critter* /*target*/ = nullptr) { return 0; }
    /// What an effect has made of its type, else the type of the attack itself.
    int get_Move_Type();
    void change_Type(const void* by, int type) {
        changedType.change(by, [type](int& now) { now = type; });
    }
    void end_Type(const void* by) { changedType.end(by); }
    /// Shown on the user, and handed to a target with the damage.
    virtual std::unique_ptr<effects> get_My_Attack_Animation();
    /// The same while it can do nothing and stays ready: asked for in each update.
    virtual std::unique_ptr<effects> get_Waiting_Animation();
    virtual std::unique_ptr<effects> get_Target_Hit_Animation(critter& target);
    virtual void run();
    /// The user has left the field, or the slot holds another attack now: what the attack still holds is let go.
    virtual void owner_Left() {}
    /// The user attacks itself now, without a target.
    virtual bool acts_On_Self() { return onSelf; }
    /// Strikes a target; none for an attack on the user itself.
    virtual void do_Attack(critter* target);

    // --- cooldown and choice of target ------------------------------------------------------------------------------
    void reset_Cooldown() { myCooldown = lastCooldown = get_coolDown(); }
    /// The length of a cooldown at the user's present speed.
    int get_coolDown();
    /// The speed has changed: one that runs changes with it.
    void scale_Cooldown();
    void add_Disable() { ++disabled; }
    void remove_Disable() { disabled -= disabled > 0; }
    /// Moves one drawn critter to the front.
    void sort_Targets(critter_list& list);
    bool check_Protect(critter& target);
    /// How often an attack of several blows hits.
    int random_5();
    double get_Secondary_Chance();
    /// Percent for the conditions among its changes: the secondary chance, or 100 where there is none.
    virtual double get_Change_Chance();
    void set_Secondary_Chance(double chance) { secondaryEffectChance = chance; }
    void show_Dialog(const std::string& text);

    // --- damage -----------------------------------------------------------------------------------------------------
    int get_Damage(critter& target, const damage_rule& rule = {});
    /// Hands the damage to the target as it was last computed; the answer is what the target took.
    int do_Damage(critter& who, int howMuch, std::unique_ptr<effects> newEffect = nullptr, bool makeSound = true);
    double check_Stab(int type) const;
    /// Effectiveness of a type against the target, with everything that changes it.
    double check_Weakness(int moveType, critter& target);
    /// Effectiveness by the types alone; with a target its marks for ground attacks count.
    static double check_Type_Weakness(int moveType, const critter& target, bool marksCount);
    static double check_Types(int attackingType, int defendingType);
    /// The type that resists an attack of that type best.
    static int get_Resistant_Type(int type);
    /// The life that damage over time is measured by: that of an untouched critter of the same kind and level.
    static int get_Total_Life(const critter& who);

    // --- stages: false when nothing changed, and also for one that is back at 0 --------------------------------------
    bool do_Change(battle_stat which, critter& target, int change, bool secondary = false);
    bool do_Change_Attack(critter& who, int change, bool sec = false) {
        return do_Change(STAT_ATTACK, who, change, sec);
    }
    bool do_Change_Defense(critter& who, int change, bool sec = false) {
        return do_Change(STAT_DEFENSE, who, change, sec);
    }
    bool do_Change_Special_Attack(critter& who, int change, bool sec = false) {
        return do_Change(STAT_SPECIAL_ATTACK, who, change, sec);
    }
    bool do_Change_Special_Defense(critter& who, int change, bool sec = false) {
        return do_Change(STAT_SPECIAL_DEFENSE, who, change, sec);
    }
    bool do_Change_Speed(critter& who, int change, bool sec = false) { return do_Change(STAT_SPEED, who, change, sec); }
    bool do_Change_Accuracy(critter& who, int change, bool sec = false) {
        return do_Change(STAT_ACCURACY, who, change, sec);
    }
    bool do_Change_Evasion(critter& who, int change, bool sec = false) {
        return do_Change(STAT_EVASION, who, change, sec);
    }
    bool do_Change_Crit(critter& who, int change, bool sec = false) { return do_Change(STAT_CRIT, who, change, sec); }

    // --- conditions: chances in percent, false when nothing came of it ----------------------------------------------
    /// The draw for them, which passes in so many of 99 cases.
    static bool roll(double chance);
    /// True for paralysis, frost, sleep, a burn or a poison; nobody gets a second one of these.
    static bool have_Status(const critter& target);
    bool do_Paralyze(critter& target, double chance, bool secondary, bool ignoreWeakness = false);
    bool do_Flinch(critter& target, int frames, double chance, bool secondary);
    bool do_Freeze(critter& target, double chance, bool secondary);
    bool do_Sleep(critter& target, double chance, bool secondary, int duration = -1);
    bool can_Infatuate(critter& target);
    bool do_Infatuate(critter& target, double chance, bool secondary);
    bool do_Burn(critter& target, double chance, bool secondary);
    bool do_Poison(critter& target, double chance, bool secondary, double multiplier = 1);
    bool do_confusion(critter& target, double chance, bool secondary);
    bool do_Drop_Candy(critter& target, double chance, bool secondary);
    bool do_Transform(critter& who, critter& into);

protected:
    virtual int get_Own_Type() { return myType; }
    /// What a stage that moved away from 0 shows on the critter, besides its own clip.
    virtual std::unique_ptr<effects> add_Stack_Gfx(effects_stack& stage, critter& target);
    /// The last word of an attack on its damage, before the abilities.
    virtual int damage_Mod(int damage, critter&) { return damage; }

private:
    void show_Stage(effects_stack& stage, int change, critter& target);
    int roll_Crit(critter& target, int damage, int critFactor);
    /// What the target's ability says to a change; without a hook only whether secondary effects reach it.
    bool allows(critter& target, hook which, bool secondary, double value = 0);

    double secondaryEffectChance = 0;
    changed_value<int> changedType;
};

/// A plain attack of a type in the name of a critter.
std::shared_ptr<attack> new_Attack(critter& owner, int type = 1);
