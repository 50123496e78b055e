#pragma once

#include "shell/check.h"

#include <cstdint>
#include <memory>

class critter;
class held_item;
class profile_critter;

/// What an item is to somebody who could hold it: nothing, as good as to others, or made for its species.
enum class item_use : std::uint8_t { none, common, own };

/// Makes held items from their numbers.
class finder_Held_Items {
public:
    /// A new object for that critter, which does not hold it yet; none for 0 and for what nobody can hold.
    static std::unique_ptr<held_item> get_Items(critter& who, int num);
    static item_use get_Use(int num, const profile_critter& who);
};

void check_Held_Items(fault_list& faults);
