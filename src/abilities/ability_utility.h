#pragma once

#include <memory>

class ability;
class critter;

/// Makes abilities from their numbers.
class ability_Utility {
public:
    /// The neutral ability for 0 and for every number without a row.
    static std::unique_ptr<ability> get_Ability(critter& who, int abilityNum);
};
