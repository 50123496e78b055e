/*
 * Holds the enemies of two story levels, each with a secret script, and the draws of two trainings
 * as constant tables. A script row joins a table of groups with the table of enemies that their
 * `who` numbers refer to. Both functions return views of static arrays, so the spans stay valid
 * for the whole run and nothing is copied.
 */
#include "campaign/wave_rows.h"

#include <iterator>

// To add a level: its enemies, its groups in the order in which they come, and a row in `scripts`.

namespace {

// --- story level 1 --------------------------------------------------------------------------------------------------

constexpr group_row groups_1[] = {
    {.wave = 1, .count = 2, .who = 19, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 19, .every = 100, .then = 200},
    {.wave = 3, .count = 5, .who = 19, .every = 70},
};
// The level is fixed, the two unnamed move slots stay 0, and the base HP is multiplied by 4.
constexpr enemy_row enemies_1[] = {{.who = 19, .level = 3, .moves = {1, 3}, .life = 4}};

// The first of wave 2 comes 300 updates after the first of wave 1: 100 between the two, then 200.
constexpr group_row groups_1_secret[] = {
    {.wave = 1, .count = 2, .who = 172, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 172, .every = 100, .then = 200},
    {.wave = 3, .count = 5, .who = 172, .every = 70},
};
constexpr enemy_row enemies_1_secret[] = {{.who = 172, .level = 12, .moves = {22, 456}, .life = 5}};

// --- story level 2 --------------------------------------------------------------------------------------------------

constexpr group_row groups_2[] = {
    {.wave = 1, .count = 2, .who = 41, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 41, .every = 100, .then = 200},
    {.wave = 3, .count = 4, .who = 41, .every = 70},
    {.wave = 3, .count = 1, .who = 74, .every = 70},
};
// Each `who` in the groups needs its row here. The second enemy uses slot 2, move 25, instead of
// the usual slot 1.
constexpr enemy_row enemies_2[] = {
    {.who = 41, .level = 4, .moves = {54, 38}, .life = 4},
    {.who = 74, .level = 4, .moves = {1, 25}, .selected = 2, .life = 4},
};

constexpr group_row groups_2_secret[] = {
    {.wave = 1, .count = 2, .who = 74, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 74, .every = 100, .then = 200},
    {.wave = 3, .count = 5, .who = 74, .every = 70},
};
constexpr enemy_row enemies_2_secret[] = {{.who = 74, .level = 12, .moves = {1, 25}, .life = 4}};

constexpr script_row scripts[] = {
    {1, false, groups_1, enemies_1},
    {1, true, groups_1_secret, enemies_1_secret},
    {2, false, groups_2, enemies_2},
    {2, true, groups_2_secret, enemies_2_secret},
};

// --- training levels ------------------------------------------------------------------------------------------------

constexpr draw_row draw_1[] = {{35, 19}, {35, 16}, {15, 29}, {15, 32}};
// The chances add up to 100: rolls 1 to 30 give 41, 31 to 50 give 74, 51 to 80 give 13, 81 to 90
// give 4 and the rest 58.
constexpr draw_row draw_2[] = {{30, 41}, {20, 74}, {30, 13}, {10, 4}, {10, 58}};

constexpr training_row trainings[] = {
    {1, 6, 12, draw_1},
    {2, 12, 17, draw_2},
};

} // namespace

std::span<const script_row> get_Scripts() {
    return scripts;
}

std::span<const training_row> get_Trainings() {
    return trainings;
}
