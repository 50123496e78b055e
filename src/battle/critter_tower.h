#pragma once

#include "battle/critter.h"

/// A critter that stands on spots: one of the player's party, on the bench or on the field, or a friend that the level
/// placed. It lives as long as the level.
class critter_Tower : public critter {
public:
    critter_Tower(_battle_field& level, profile_critter& record);

    void run() override;
    void reset_Attack() override;
    void level_Up() override;

    bool add_Held_Item(std::unique_ptr<held_item> item) override;
    bool remove_Held_Item(held_item& item) override;
    bool drop_Held_Item() override;

    int take_Damage(critter* fromWho, int howMuch, std::unique_ptr<effects> newEffect, double effectiveness,
                    attack* whichAttack = nullptr, bool isCrit = false, bool makeSound = true) override;
    int take_Healing(critter* fromWho, int howMuch, attack* whichAttack = nullptr) override;
    bool receive_Experience(int amount) override;
    void revive(double share) override;
    void get_Direction(const critter& who) override;
    bool is_Tower() const override { return true; }

protected:
    bool check_If_Attack_Enabled() const override { return true; }
    void do_When_Fainted() override {}
    void send_Faint_Msg() override;
};
