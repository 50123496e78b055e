#pragma once

// The highest numbers there are. Whoever adds a row behind the last one raises them; the checks say so.

enum last_number : int { LAST_SPECIES = 2508, LAST_ATTACK = 714, LAST_ABILITY = 190, LAST_ITEM = 140 };

/// Who can be caught and kept. The other numbers are people, things and bosses.
constexpr bool is_Species(int num) {
    return (num >= 1 && num <= 721) || num == 776 || num == 1010 || (num >= 2500 && num <= LAST_SPECIES);
}
