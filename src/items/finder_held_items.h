#pragma once

#include "shell/check.h"

#include <memory>

class critter;
class held_item;

/// Makes held items from their numbers.
class finder_Held_Items {
public:
    /// A new object for that critter, which does not hold it yet; none for 0 and for what nobody can hold.
    static std::unique_ptr<held_item> get_Items(critter& who, int num);
};

void check_Held_Items(fault_list& faults);
