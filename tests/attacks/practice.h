#pragma once

#include "attacks/attack_utility.h"
#include "battle/test_field.h"

/// The plain field with the real attacks.
class practice : public test_field {
public:
    using test_field::test_field;

    /// Gives a critter the attack of that number, ready for use.
    std::shared_ptr<attack> teach(critter& who, int number) {
        who.attack1 = who.myAttack = attack_Utility::get_Attack(number, &who);
        who.myAttack->myCooldown = 0;
        who.myCooldown = 0;
        return who.myAttack;
    }

    bool send_Message(message& what) override {
        auto* number = what.as<get_critter_attack_message>();
        if (!number)
            return test_field::send_Message(what);
        number->answer = attack_Utility::get_Attack(number->num, number->owner);
        return true;
    }
};
