#pragma once

#include "attacks/attack_row.h"

class effects_projectile;
class effects_simple_ani;
class path_effect_object;

/// An attack whose row says all it does. One use goes step by step: whom it can work on, the damage, what flies or
/// falls, what changes on the user, the cooldown, and what changes on whoever is reached.
class row_attack : public attack {
public:
    row_attack(const attack_row& what, critter* who);

    const attack_row& row;
    /// How often it was used; a miss does not count.
    int uses = 0;

    int get_Accurary() override;
    bool single_Target() override { return row.target != aim::all; }
    effect_test one_Per_Target() override;
    mark_key mustHave() override { return row.mustHave; }
    bool can_Do_Something(critter* target) override;
    battle_stat stack_Per_Target() override { return row.first.by; }
    bool positive_Stack() override { return row.first.lowest; }
    bool is_Physical() override { return !row.special; }
    int get_Move_Power(critter* target = nullptr) override;
    double get_Change_Chance() override;
    std::unique_ptr<effects> get_My_Attack_Animation() override;
    std::unique_ptr<effects> get_Waiting_Animation() override;
    std::unique_ptr<effects> get_Target_Hit_Animation(critter& who) override;
    void missed_Attack() override;
    void do_Attack(critter* target) override;

    /// The damage against a critter, with all that the row says about it.
    int get_Figure(critter& target);
    /// Whom the row reaches, of those who are alive and in play.
    critter_list get_Reached(reach whom, critter& aimed) const;
    /// One of the list, drawn; none, without a draw, from an empty one.
    static critter* draw(const critter_list& from);
    /// The name of a clip of this attack: "atk_", its number, and what the clip is for.
    std::string get_Clip_Name(const char* role) const;
    /// The clip of that name, or for "" and "own" the attack's own one for the role.
    std::unique_ptr<clip> new_Picture(std::string_view name, const char* role, double scale = 1) const;

protected:
    /// Lets another attack act in place of this one. They can go on so, but not for ever.
    void lend(attack& other, critter& aimed) const;
    int get_Own_Type() override;
    int damage_Mod(int damage, critter& target) override;
    std::unique_ptr<effects> add_Stack_Gfx(effects_stack& stage, critter& who) override;

private:
    /// What came of a blow: the damage worked out, and what the critter lost. What flew to somebody brings what was
    /// settled at the throw as well, and whether that one lives on such attacks.
    struct outcome {
        int figure = 0;
        int dealt = 0;
        bool absorbed = false;
        /// Percent, in place of the present chance.
        std::optional<double> chance = {};
        /// Whoever drinks from it is hurt.
        bool isBitter = false;
    };

    bool works_On(critter& who);
    bool does_Damage() const;
    bool is_Loaded(critter& aimed) { return !row.loads_If || row.loads_If(*this, aimed); }
    /// Without a power the attack is asked for one.
    int get_By_Formula(critter& target, int power = 0);
    void act(critter& aimed);
    void deliver(critter& aimed, outcome& how);
    void fall_After(critter& aimed, int figure);
    void fly(critter& aimed, int figure);
    void send_Beam(critter& aimed, int figure);
    void send_Path(critter& aimed);
    /// What a shot that flies over the field does to whoever it meets.
    void strike_Passing(path_effect_object& shot, critter& who);
    void strike_Area(critter& aimed);
    void bind(critter& aimed, int figure);
    /// Three times in each use, of which one counts; see `restartsFirst`.
    void restart_Cooldown(moment now);
    void change_User(moment when);
    /// Answers whether the first of them took.
    bool do_Changes(critter& who, moment when, const outcome& how);
    void land(critter& who, const outcome& how);
    bool is_Bitter(critter& who);
    void do_Drain(critter& who, const outcome& how);
    void pay_Cost();
    /// The user pays when that is over.
    void pay_After(effects& shown);
    void borrow(critter& aimed);
    std::unique_ptr<clip> copy_Picture(critter& aimed, const flight& way) const;
    void set_Looks(effects_projectile& shot, critter& aimed, const flight& way, bool dashes) const;

    /// While something changes whomever it reached, the chance with which it was sent.
    std::optional<double> sentChance;
};

/// An attack in whose name something happens, which has to come from a row.
const row_attack& get_Row_Attack(const attack& of);

/// A copy of a critter's picture, of the same size, and with the facing if one is named.
std::unique_ptr<clip> new_Copy(const critter& who, const std::string& facing = {});
/// One that leaves its model, as large as that is shown.
std::unique_ptr<clip> new_Flying_Copy(const critter& who, const std::string& facing);
/// The attack's own clip for the role.
std::unique_ptr<clip> new_Own_Clip(const attack& of, const char* role);
/// The clip that `struck` names, played once, or else the attack's own one, which goes round. A critter wears it for as
/// long as the effect that it is put into lasts.
std::unique_ptr<effects_simple_ani> new_Worn(critter& who, const attack& of, const char* role);
/// A copy of somebody flies to the target in the name of the attack, and its model is dim meanwhile.
std::unique_ptr<effects_projectile> new_Dash(critter& target, critter& runner, row_attack& by, int damage,
                                             int speed = 15);

/// Shows the picture of a row on a critter. `role` names the attack's own clip, where the row names no other.
std::unique_ptr<effects> new_Show(const row_attack& with, const show& what, critter& who, const char* role);
