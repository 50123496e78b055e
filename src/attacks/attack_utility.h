#pragma once

#include <memory>

class attack;
class critter;
class fault_list;

/// The one place where attacks come from their numbers.
struct attack_Utility {
    /// A new object each time; none for 0 and for numbers without an attack. Without an owner it only serves to be
    /// read.
    static std::shared_ptr<attack> get_Attack(int attackID, critter* who);
};

/// 0 for numbers without an attack.
int get_Attack_Type(int number);

void check_Attacks(fault_list& faults);
