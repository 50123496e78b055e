/*
 * Holds the scripts of the first five story levels, and of some secret waves beside them, as
 * constant tables. Each row of the last table ties a list of groups, which say who comes in which
 * wave, to a list of enemies, which say what each of them is like. The two meet through the number
 * in who, so a group's number needs an enemy with the same number in the same row. Groups marked
 * drawn take their enemies from the row's draw instead. The span at the end is what the lookup in
 * wave_utility.cpp reads.
 */
#include "campaign/wave_rows.h"

/// Who comes in the story levels 1 to 5.

namespace {

// --- 1 and 2: the first raids ---------------------------------------------------------------------------------------

constexpr group_row groups_1[] = {
    {.wave = 1, .count = 2, .who = 19, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 19, .every = 100, .then = 200},
    {.wave = 3, .count = 5, .who = 19, .every = 70},
};
// The one enemy answers to all three groups through who = 19. This script also stands in for a
// story level that has no row.
constexpr enemy_row enemies_1[] = {{.who = 19, .level = 3, .moves = {1, 3}, .life = 4}};

// Same rhythm as the story groups with another enemy. It also plays as the secret wave of a level
// that has no secret row.
constexpr group_row groups_1_secret[] = {
    {.wave = 1, .count = 2, .who = 172, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 172, .every = 100, .then = 200},
    {.wave = 3, .count = 5, .who = 172, .every = 70},
};
constexpr enemy_row enemies_1_secret[] = {{.who = 172, .level = 12, .moves = {22, 456}, .life = 5}};

// Wave 3 has two groups, 4 of one enemy and 1 of the other, which keeps the five of level 1.
constexpr group_row groups_2[] = {
    {.wave = 1, .count = 2, .who = 41, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 41, .every = 100, .then = 200},
    {.wave = 3, .count = 4, .who = 41, .every = 70},
    {.wave = 3, .count = 1, .who = 74, .every = 70},
};
constexpr enemy_row enemies_2[] = {
    {.who = 41, .level = 4, .moves = {54, 38}, .life = 4},
    {.who = 74, .level = 4, .moves = {1, 25}, .selected = 2, .life = 4},
};

constexpr group_row groups_2_secret[] = {
    {.wave = 1, .count = 2, .who = 74, .every = 100, .then = 200},
    {.wave = 2, .count = 3, .who = 74, .every = 100, .then = 200},
    {.wave = 3, .count = 5, .who = 74, .every = 70},
};
// The same species as in the story enemies of this level, but at level 12 instead of 4.
constexpr enemy_row enemies_2_secret[] = {{.who = 74, .level = 12, .moves = {1, 25}, .life = 4}};

// --- 3: swarms under the eyes of their queen ------------------------------------------------------------------------

constexpr int queen = 1000;

// Groups with the same wave number belong to one wave: the third has 1 + 1 + 10 + 11 = 23 enemies
// on two paths. The nobody groups need no enemy row and add no path.
constexpr group_row groups_3[] = {
    {.wave = 1, .count = 1, .who = queen, .every = 450, .path = "3", .scale = 2},
    {.wave = 1, .count = 12, .who = 13, .every = 60},
    {.wave = 1, .count = 1, .who = nobody, .every = 10},
    {.wave = 2, .count = 13, .who = 13, .every = 60, .path = "2"},
    {.wave = 2, .count = 1, .who = nobody, .every = 10},
    {.wave = 3, .count = 1, .who = 14, .every = 70},
    {.wave = 3, .count = 1, .who = 14, .every = 70, .path = "2"},
    {.wave = 3, .count = 10, .who = 13, .every = 70},
    {.wave = 3, .count = 11, .who = 13, .every = 70, .path = "2"},
    {.wave = 3, .count = 1, .who = nobody, .every = 10},
    {.wave = 4, .count = 1, .who = 15, .every = 70, .path = "2", .scale = 1.5, .besidePath = "p"},
};
// The queen is of species 15, which also comes as an ordinary enemy in wave 4. Her own number 1000
// keeps the two apart, one with level 50 and life 100, the other with level 12 and life 8.
constexpr enemy_row enemies_3[] = {
    {.who = queen, .level = 50, .moves = {692}, .species = 15, .life = 100, .canCapture = false, .stays = true},
    {.who = 13, .level = 6, .moves = {8, 7}, .life = 4, .speed = 0.45},
    {.who = 14, .level = 8, .moves = {8, 7, 14}, .selected = 3, .life = 10, .speed = 0.25},
    {.who = 15, .level = 12, .moves = {21, 8}, .life = 8, .speed = 0.25, .canCapture = false},
};

// --- 4: an escort among hunters -------------------------------------------------------------------------------------

constexpr int hunter = 1;

// The four of number 167 form one set on four paths: the first three groups carry together and the
// last goes without, which closes the set. After it the hunter comes once in each of the waves 2
// to 5.
constexpr group_row groups_4[] = {
    {.wave = 1, .count = 1, .who = 2010, .every = 100, .isFriend = true},
    {.wave = 1, .count = 1, .who = 167, .every = 600, .then = together, .path = "3"},
    {.wave = 1, .count = 1, .who = 167, .every = 600, .then = together, .path = "4"},
    {.wave = 1, .count = 1, .who = 167, .every = 600, .then = together, .path = "5"},
    {.wave = 1, .count = 1, .who = 167, .every = 600, .path = "6"},
    {.wave = 1, .count = 1, .who = nobody, .every = 30},
    {.wave = 2, .count = 1, .who = hunter, .every = 400, .scale = 2, .waits = true},
    {.wave = 3, .count = 1, .who = hunter, .every = 400, .scale = 2, .waits = true},
    {.wave = 4, .count = 1, .who = hunter, .every = 400, .path = "2", .scale = 2, .waits = true},
    {.wave = 5, .count = 1, .who = hunter, .every = 400, .scale = 2, .besidePath = "2"},
};
// Here 1 is only the hunter's number within this script; what it is comes from species = 168. An
// enemy without a species, such as 167, is looked up by its own number.
constexpr enemy_row enemies_4[] = {
    {.who = 2010, .level = 30, .moves = {695, 1}, .life = 4, .speed = 0.8, .canCapture = false, .neverLeaves = true},
    {.who = hunter,
     .level = 18,
     .moves = {693},
     .species = 168,
     .life = 8,
     .speed = 0.6,
     .canCapture = false,
     .hunts = true},
    {.who = 167,
     .level = 18,
     .moves = {8, 7, 30, 201},
     .selected = 2,
     .life = 4,
     .speed = 0.6,
     .stays = true,
     .hunts = true},
};

// --- 5: the beam over the wood --------------------------------------------------------------------------------------

constexpr int elder = 1000;

// The second group starts at wave 2 and covers 9 waves, so it ends with wave 10. A further group
// would have to start at 11.
constexpr group_row groups_5[] = {
    {.wave = 1, .count = 1, .who = elder, .every = 100, .scale = 1.3},
    {.wave = 2, .count = 8, .who = drawn, .every = 15, .then = 380, .path = "2", .waves = 9, .otherPath = "3"},
};
// The elder is species 1 under number 1000, because the draw also brings an ordinary enemy with
// number 1. Each number in the draw needs its row here.
constexpr enemy_row enemies_5[] = {
    {.who = elder,
     .level = 30,
     .moves = {696, 1},
     .species = 1,
     .life = 15,
     .speed = 0.75,
     .canCapture = false,
     .stays = true},
    {.who = 43, .level = 15, .moves = {107, 76, 73}, .life = 10, .speed = 0.75, .roams = true},
    {.who = 120, .level = 15, .moves = {1, 14}, .life = 13, .speed = 0.3, .roams = true},
    {.who = 19, .level = 15, .moves = {1, 3}, .life = 10, .speed = 0.4, .roams = true},
    {.who = 10, .level = 15, .moves = {1, 7, 13}, .life = 10, .speed = 0.65, .roams = true},
    {.who = 69, .level = 15, .moves = {16}, .life = 10, .speed = 0.75, .roams = true},
    {.who = 46, .level = 15, .moves = {6, 37}, .life = 10, .speed = 0.99, .roams = true},
    {.who = 129, .level = 10, .moves = {141}, .life = 10, .speed = 0.75, .roams = true},
    {.who = 1, .level = 15, .moves = {1}, .life = 10, .speed = 0.75, .roams = true},
};
// Chance first, then species: {19, 46} gives species 46 a chance of 19, while {7, 19} gives
// species 19 a chance of 7. After a change the chances must still make 100 or 1000.
constexpr draw_row draw_5[] = {{5, 129}, {5, 1}, {7, 120}, {7, 19}, {19, 46}, {19, 10}, {19, 69}, {19, 43}};

// Twice the story's length: waves 2 to 10, then 11 to 20. If the 9 changes, the 11 has to follow
// it.
constexpr group_row groups_5_secret[] = {
    {.wave = 1, .count = 1, .who = elder, .every = 100, .scale = 1.3},
    {.wave = 2, .count = 8, .who = drawn, .every = 15, .then = 380, .path = "2", .waves = 9, .otherPath = "3"},
    {.wave = 11, .count = 8, .who = drawn, .every = 15, .then = 380, .path = "2", .waves = 10, .otherPath = "3"},
};
// The elder sets no speed here, unlike in the story, and so gets the default of enemy_row.
constexpr enemy_row enemies_5_secret[] = {
    {.who = elder, .level = 30, .moves = {696, 1}, .species = 1, .life = 15, .canCapture = false, .stays = true},
    {.who = 228, .level = 15, .moves = {10, 43}, .life = 10, .roams = true},
    {.who = 322, .level = 15, .moves = {1, 5}, .life = 13, .speed = 0.3, .roams = true},
    {.who = 218, .level = 15, .moves = {334, 340}, .life = 10, .roams = true},
    {.who = 77, .level = 15, .moves = {1, 5}, .life = 10, .roams = true},
    {.who = 58, .level = 15, .moves = {19}, .life = 10, .roams = true},
    {.who = 37, .level = 15, .moves = {10, 3}, .life = 10, .roams = true},
    {.who = 155, .level = 15, .moves = {1}, .life = 10, .roams = true},
    {.who = 4, .level = 15, .moves = {6}, .life = 10, .roams = true},
};
constexpr draw_row draw_5_secret[] = {{5, 155}, {5, 4}, {7, 37}, {7, 58}, {19, 77}, {19, 218}, {19, 322}, {19, 228}};

// Rows without names follow the member order: level, kind, groups, enemies, draw. C++ does not let
// one row mix both styles, so level 4, which skips the draw to set guards, names all its members.
// The rows of level 1 must stay, as make_Wave falls back on them.
constexpr script_row table[] = {
    {1, script_kind::story, groups_1, enemies_1},
    {1, script_kind::secret, groups_1_secret, enemies_1_secret},
    {2, script_kind::story, groups_2, enemies_2},
    {2, script_kind::secret, groups_2_secret, enemies_2_secret},
    {3, script_kind::story, groups_3, enemies_3},
    {.level = 4, .kind = script_kind::story, .groups = groups_4, .enemies = enemies_4, .guards = 167},
    {5, script_kind::story, groups_5, enemies_5, draw_5},
    {5, script_kind::secret, groups_5_secret, enemies_5_secret, draw_5_secret},
};

} // namespace

// Only a view: the rows stay in the table, which lasts as long as the program, so pointers to them
// may be kept.
const std::span<const script_row> scripts_01 = table;
