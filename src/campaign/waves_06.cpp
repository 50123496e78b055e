/*
 * Holds the scripts of story levels 6 to 10 as constant tables, in three shapes. Level 6 draws its
 * enemies by chance over many waves, level 7 sets two fixed figures beside rounds that each have a
 * draw of their own, and the last three levels bring one, two and three strong enemies. Groups,
 * rounds and draws name enemies by number, and the enemy list of the same row must have them.
 */
#include "campaign/wave_rows.h"

/// Who comes in the story levels 6 to 10.

namespace {

// --- 6: thirty waves from the sea, and what drove them --------------------------------------------------------------

constexpr group_row groups_6[] = {
    {.wave = 1, .count = 10, .who = drawn, .every = 30, .then = 130, .waves = 29},
    {.wave = 30, .count = 9, .who = drawn, .every = 30},
    {.wave = 30, .count = 1, .who = 382, .every = 30},
};
// Enemies without a level rely on the row's range, 16 to 20 here. The last one has its own level
// 60 and is missing from the draw, so it comes only through its group in wave 30, where 9 drawn
// enemies and this one keep the ten of waves 1 to 29.
constexpr enemy_row enemies_6[] = {
    {.who = 83, .moves = {42, 2}, .life = 10, .roams = true},
    {.who = 7, .moves = {31, 18}, .life = 10, .roams = true},
    {.who = 98, .moves = {11, 269}, .life = 10, .roams = true},
    {.who = 118, .moves = {80, 3}, .life = 10, .roams = true},
    {.who = 116, .moves = {11, 17}, .life = 10, .roams = true},
    {.who = 60, .moves = {31, 110}, .life = 10, .roams = true},
    {.who = 90, .moves = {1, 18}, .life = 10, .roams = true},
    {.who = 170, .moves = {11, 23}, .life = 10, .roams = true},
    {.who = 72, .moves = {8, 201}, .life = 10, .roams = true},
    {.who = 382, .level = 60, .moves = {93, 114}, .life = 50, .canCapture = false, .roams = true},
};
// 2 * 5 + 6 * 12 + 18 = 100.
constexpr draw_row draw_6[] = {{5, 83},  {5, 7},   {12, 98},  {12, 118}, {12, 116},
                               {12, 60}, {12, 90}, {12, 170}, {18, 72}};

// --- 7: the ball player ---------------------------------------------------------------------------------------------

constexpr group_row groups_7[] = {
    {.wave = 1, .count = 1, .who = 130, .every = 700, .path = "1", .scale = 2},
    {.wave = 1, .count = 1, .who = 131, .every = 700, .then = 700, .path = "3", .scale = 2, .isFriend = true},
};
// The first two come through the groups, the other nine only through the draws of the rounds.
// Those nine have no level and take the range of the row, 20 to 29. Ability 1 counts from zero, so
// species 130 must have a second ability.
constexpr enemy_row enemies_7[] = {
    {.who = 130,
     .level = 60,
     .moves = {697},
     .life = 100,
     .speed = 0.25,
     .canCapture = false,
     .stays = true,
     .ability = 1,
     .element = 11},
    {.who = 131, .level = 67, .moves = {698}, .life = 50, .speed = 0.25, .canCapture = false, .stays = true},
    {.who = 52, .moves = {6, 5}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 27, .moves = {6, 25}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 104, .moves = {312, 5}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 23, .moves = {70, 43}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 109, .moves = {1, 334}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 88, .moves = {48, 14}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 66, .moves = {51, 43}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 96, .moves = {48, 110}, .life = 10, .speed = 0.25, .roams = true},
    {.who = 228, .moves = {10, 526}, .life = 10, .speed = 0.25, .roams = true},
};
// A draw with a single entry still needs the full 100 to pass the check.
constexpr draw_row draw_7_1[] = {{100, 52}};
constexpr draw_row draw_7_2[] = {{80, 27}, {20, 104}};
constexpr draw_row draw_7_3[] = {{40, 23}, {40, 109}, {20, 88}};
constexpr draw_row draw_7_4[] = {{40, 66}, {40, 96}, {20, 228}};
// Each draw is an array with a name of its own because a round only refers to it. The path of each
// round is gathered for the level along with those of the groups.
constexpr round_row rounds_7[] = {{"p", draw_7_1}, {"p", draw_7_2}, {"p", draw_7_3}, {"p", draw_7_4}};

// --- 8 to 10: the school, one, two and three at a time --------------------------------------------------------------

constexpr group_row groups_8[] = {{.wave = 1, .count = 1, .who = 256, .every = 0}};
constexpr enemy_row enemies_8[] = {
    {.who = 256,
     .level = 42,
     .moves = {699, 4},
     .life = 70,
     .speed = 0.75,
     .canCapture = false,
     .stays = true,
     .isInSight = true},
};

// Two groups of one wave on two paths; together stands on the first only, as the last of a set
// goes without.
constexpr group_row groups_9[] = {
    {.wave = 1, .count = 1, .who = 364, .every = 0, .then = together},
    {.wave = 1, .count = 1, .who = 299, .every = 0, .path = "1"},
};
// The spots 1 to 16 are split between the two, eight each, and none is given to both. Keep the
// lists apart when moving a number.
constexpr enemy_row enemies_9[] = {
    {.who = 364,
     .level = 42,
     .moves = {701, 4},
     .life = 100,
     .speed = 0.75,
     .canCapture = false,
     .stays = true,
     .isInSight = true,
     .fromSpots = {1, 2, 9, 10, 11, 12, 13, 14}},
    {.who = 299,
     .level = 42,
     .moves = {700, 4},
     .life = 100,
     .speed = 0.75,
     .canCapture = false,
     .stays = true,
     .isInSight = true,
     .fromSpots = {3, 4, 5, 6, 7, 8, 15, 16}},
};

// A set of three: together stands on the first two groups.
constexpr group_row groups_10[] = {
    {.wave = 1, .count = 1, .who = 344, .every = 0, .then = together},
    {.wave = 1, .count = 1, .who = 317, .every = 0, .then = together, .path = "1"},
    {.wave = 1, .count = 1, .who = 303, .every = 0, .path = "2"},
};
// Twelve spots in three lists of four without overlap. Each enemy has a life of 350, against 100
// in the level before.
constexpr enemy_row enemies_10[] = {
    {.who = 344,
     .level = 42,
     .moves = {702, 4},
     .life = 350,
     .speed = 0.75,
     .canCapture = false,
     .stays = true,
     .isInSight = true,
     .fromSpots = {1, 2, 3, 4}},
    {.who = 317,
     .level = 42,
     .moves = {703, 4},
     .life = 350,
     .speed = 0.75,
     .canCapture = false,
     .stays = true,
     .isInSight = true,
     .fromSpots = {9, 10, 11, 12}},
    {.who = 303,
     .level = 42,
     .moves = {704, 4},
     .life = 350,
     .speed = 0.75,
     .canCapture = false,
     .stays = true,
     .isInSight = true,
     .fromSpots = {5, 6, 7, 8}},
};

// In the row of level 6, the 16 and 20 after the draw are lowest and highest. Levels 8 to 10 can
// leave the range out because each of their enemies has a level. Named members must keep the order
// in which script_row declares them, or the row does not compile.
constexpr script_row table[] = {
    {6, script_kind::story, groups_6, enemies_6, draw_6, 16, 20},
    {.level = 7,
     .kind = script_kind::story,
     .groups = groups_7,
     .enemies = enemies_7,
     .lowest = 20,
     .highest = 29,
     .boss = 130,
     .rounds = rounds_7,
     .every = 80,
     .then = 350},
    {8, script_kind::story, groups_8, enemies_8},
    {9, script_kind::story, groups_9, enemies_9},
    {10, script_kind::story, groups_10, enemies_10},
};

} // namespace

// Joined with the other tables in get_Scripts, so a new row in the table is found without further
// steps.
const std::span<const script_row> scripts_06 = table;
