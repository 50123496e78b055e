#pragma once

#include "battle/effects.h"

/// Damage at regular times, such as that of a burn or a poison (found by the keys "burn" and "poison"). On the bench
/// nothing of it acts, and its time stands still.
class effects_Interval_Damage : public effect_kind<effects_Interval_Damage, effects_wTimer> {
public:
    effects_Interval_Damage(critter& host, int endTime, int intervalTime, int damage,
                            std::string_view hitClip = "gfx_hit", attack* by = nullptr, double effectiveness = 1);

    int intervalTime;
    int interval = 0;
    int totalDamage;
    /// Percent of the times on which it acts.
    double chance = 100;
    /// The user of the attack gets each amount as healing, or as damage.
    bool healOriginal = false;
    bool damageOriginal = false;
    std::string hitClass;

    void run() override;

private:
    void do_Tick();
};

/// Healing at regular times.
class effects_Interval_Healing : public effect_kind<effects_Interval_Healing, effects_wTimer> {
public:
    effects_Interval_Healing(critter& host, int endTime, int intervalTime, int healing, attack* by = nullptr);

    int intervalTime;
    int interval = 0;
    int totalHealing;
    double chance = 100;

    void run() override;
};

/// Slows its critter down and stops it now and then, until somebody cures it.
class effects_Paralysis : public effect_kind<effects_Paralysis, effects> {
public:
    explicit effects_Paralysis(critter& host, attack* by = nullptr);

    static constexpr int INTERVAL_DURATION = 180;
    int interval = 0;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    std::shared_ptr<attack> tempAttack;
};

/// Its critter stands still; with the keys "frozen" and "flinch" it cannot attack either.
class effects_Pause_Critter : public effect_kind<effects_Pause_Critter, effects> {
public:
    explicit effects_Pause_Critter(critter& host, std::string_view key = {});

    void init() override;

protected:
    void do_At_Remove() override;
};

class effects_Sleep : public effect_kind<effects_Sleep, effects_wTimer> {
public:
    effects_Sleep(critter& host, int endTime, attack* by = nullptr);
};

class effects_Confusion : public effect_kind<effects_Confusion, effects_wTimer> {
public:
    effects_Confusion(critter& host, int damage, int endTime, attack* by = nullptr, double effectiveness = 1);

    int totalDamage;
    /// Asked before every attack: true when the critter has hit itself instead.
    bool isConfused();
};

/// Spoils half of its critter's attacks while the partner is on the field. It stands in a timer.
class effects_Infatuation : public effect_kind<effects_Infatuation, effects> {
public:
    effects_Infatuation(critter& host, critter* partner, attack* by = nullptr);

    critter* infatuatedWith;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;
};

/// A factor on physical attack, such as that of a burn.
class effects_Attack_2 : public effect_kind<effects_Attack_2, effects> {
public:
    effects_Attack_2(double factor, critter& host);

    double change;

    void init() override;

protected:
    void do_At_Remove() override;
};

/// Cures its critter's conditions in every update.
class effects_safeguard : public effect_kind<effects_safeguard, effects> {
public:
    explicit effects_safeguard(critter& host, std::string_view key = {});

    void run() override;
};

/// The sign of a condition, for as long as that lasts. By the name of its clip the level finds it and shows it in front
/// of all creatures.
inline constexpr std::string_view signOfCondition = "condition";
std::unique_ptr<effects_simple_ani> new_Mark(critter& who, std::string_view clipName, bool loops = true);

// The conditions ready to be handed over. Whether somebody gets one is decided by the operations of `attack`.
std::unique_ptr<effects> new_Burn(critter& who, int damage, double attackFactor, attack* by);
std::unique_ptr<effects> new_Poison(critter& who, int amount, bool heals, attack* by);
std::unique_ptr<effects> new_Freeze(critter& who);
std::unique_ptr<effects> new_Flinch(critter& who, int updates);
std::unique_ptr<effects> new_Infatuation(critter& who, critter& partner, attack* by);
