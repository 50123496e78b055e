#pragma once

#include "battle/effects.h"

/// Takes the damage in its critter's place; the damage intake of `critter` knows it.
class effects_substitute : public effect_kind<effects_substitute, effects> {
public:
    explicit effects_substitute(critter& host, attack* by = nullptr);

    /// What the critter has left when the decoy breaks.
    int endHealth = 0;
    int currentHealth = 0;

    void init() override;
};

/// Its critter has the shape, the attacks and the stats of another.
class effects_transform : public effect_kind<effects_transform, effects> {
public:
    effects_transform(critter& host, const critter& into) : effect_kind(host), target(into) {}

    void init() override;

protected:
    void do_At_Remove() override;

private:
    void show();

    const critter& target;
};

/// Keeps its critter from leaving the field or its spot while the attacker is on the field.
class effects_Trap_Critter : public effect_kind<effects_Trap_Critter, effects> {
public:
    effects_Trap_Critter(critter& host, critter* attacker, std::string_view key = {});

    critter* attacker;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;
};

/// The trap of the great ones: neither ability nor item frees from it.
class effects_Special_Trap_Critter : public effect_kind<effects_Special_Trap_Critter, effects> {
public:
    effects_Special_Trap_Critter(critter& host, critter* attacker);

    critter* attacker;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;
};

/// The attack that is selected when it starts cannot be used until it ends.
class effects_Disable : public effect_kind<effects_Disable, effects_wTimer> {
public:
    effects_Disable(critter& host, int endTime);

    void init() override;

protected:
    void do_At_Remove() override;

private:
    std::shared_ptr<attack> myTargetAttack;
};

/// Its critter uses no attack at all.
class effects_disable_attacks : public effect_kind<effects_disable_attacks, effects> {
public:
    explicit effects_disable_attacks(critter& host);

    void init() override;

protected:
    void do_At_Remove() override;
};

/// Nobody can aim at its critter.
class effects_can_select_critter : public effect_kind<effects_can_select_critter, effects> {
public:
    explicit effects_can_select_critter(critter& host);

    void init() override;

protected:
    void do_At_Remove() override;
};
