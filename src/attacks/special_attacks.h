#pragma once

#include "attacks/row_attack.h"

// The attacks whose steps no row can tell. Each is named after its number.

/// Strengthens its user, or, used by a ghost, curses the target at a price. Which of both is settled when it is built.
class attack_280 : public row_attack {
public:
    attack_280(const attack_row& what, critter* who);
    bool acts_On_Self() override { return !isCurse; }
    void do_Attack(critter* target) override;

private:
    const bool isCurse;
};

/// Whoever hears it is doomed, the singer too. It is sung once.
class attack_324 : public row_attack {
public:
    using row_attack::row_attack;
    bool can_Do_Something(critter* target) override;
    void do_Attack(critter* target) override;
    /// Comes after the last listener, and is the singer's turn.
    std::unique_ptr<effects> get_My_Attack_Animation() override;

private:
    void doom(critter& who);
    bool didAttack = false;
};

/// Uses any other attack of its sleeping user.
class attack_342 : public row_attack {
public:
    using row_attack::row_attack;
    int get_Move_Power(critter* target = nullptr) override;
    std::unique_ptr<effects> get_My_Attack_Animation() override;
    void do_Attack(critter* target) override;

private:
    std::weak_ptr<attack> myOtherAttack;
};

/// Waits until it is charged, then gives back what its user has lost since.
class attack_478 : public row_attack {
public:
    using row_attack::row_attack;
    bool acts_On_Self() override { return !charged; }
    void do_Attack(critter* target) override;

private:
    bool charged = false;
};

/// A lot: its type and its power are drawn when somebody first asks for one of them.
class attack_480 : public row_attack {
public:
    using row_attack::row_attack;
    int get_Move_Power(critter*) override;

protected:
    int get_Own_Type() override;

private:
    void draw();
    int drawnType = 0;
    int drawnPower = 0;
};

/// Every ally on the field dashes at the target.
class attack_538 : public row_attack {
public:
    using row_attack::row_attack;
    void do_Attack(critter* target) override;
};

/// A present for the target, or now and then a healing one for somebody on the user's side.
class attack_562 : public row_attack {
public:
    using row_attack::row_attack;
    void do_Attack(critter* target) override;
};

/// The life that its user has lost since it was charged.
int life_Lost(row_attack& my, critter& target);
