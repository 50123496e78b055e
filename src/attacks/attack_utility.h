#pragma once

#include <memory>
#include <string>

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
/// How much an attack hurts, as the menus show it: 1 to 3, or 0 if it only changes, holds, heals or shields somebody.
int get_Attack_Strength(int number);
/// What it does, behind its type: that stands there in words, since colours alone don't tell it to everybody.
std::string get_Attack_Description(int number);

void check_Attacks(fault_list& faults);
