/*
 * Constant tables set out who appears in these levels, and one table at the end gathers them. The
 * lists of a level are joined by number alone: a `who` in a group, swarm or draw has its row among
 * the enemies of the same entry. Where a level has both a story and a secret entry, `kind` tells
 * them apart. The span at the end is the way in for other code, since all the rest is local.
 */
#include "campaign/wave_rows.h"

/// Who comes in the story levels 15 to 19.

namespace {

// --- 15 to 17: the trials -------------------------------------------------------------------------------------------

constexpr group_row trial_Of(int boss) {
    // The four trial groups share these values and differ in the boss alone, so a change here
    // reaches 15, its secret twin, 16 and 17 together.
    return {.wave = 1, .count = 1, .who = boss, .every = 20, .then = 20, .path = "3", .scale = 2.5};
}

constexpr group_row groups_15[] = {trial_Of(42)};
// Named fields must stand in the order in which the struct declares them, or the table does not
// compile. Fields left out keep their defaults: row 41 has no `.level`, while the entry in `table`
// sets 60 and 69 as bounds.
constexpr enemy_row enemies_15[] = {
    {.who = 41, .moves = {107, 38}, .life = 20, .canCapture = false, .roams = true},
    {.who = 42,
     .level = 100,
     .moves = {711},
     .life = 20,
     .canCapture = false,
     .stays = true,
     .roams = true,
     .cantConfuse = true,
     .takesOne = true},
};
// The second number is a `who` from the enemy rows above: 41, the one that is not the boss.
constexpr swarm_row swarms_15[] = {{6, 41}};

constexpr group_row groups_15_secret[] = {trial_Of(317)};
// The boss row repeats that of 42 under another number. Row 316 leaves `.canCapture` at its
// default, where 41 turns it off.
constexpr enemy_row enemies_15_secret[] = {
    {.who = 316, .moves = {48, 340}, .life = 20, .roams = true},
    {.who = 317,
     .level = 100,
     .moves = {711},
     .life = 20,
     .canCapture = false,
     .stays = true,
     .roams = true,
     .cantConfuse = true,
     .takesOne = true},
};
constexpr swarm_row swarms_15_secret[] = {{6, 316}};

constexpr group_row groups_16[] = {trial_Of(356)};
// Within each trial the boss and the swarm have equal `.life`: 20 in both lists of 15, 110 here,
// 80 in 17.
constexpr enemy_row enemies_16[] = {
    {.who = 355, .moves = {307, 43}, .life = 110, .roams = true},
    {.who = 356,
     .level = 100,
     .moves = {712},
     .life = 110,
     .canCapture = false,
     .stays = true,
     .roams = true,
     .cantConfuse = true,
     .takesOne = true},
};
constexpr swarm_row swarms_16[] = {{6, 355}};

constexpr group_row groups_17[] = {trial_Of(351)};
// This boss stands at 101, one above the other trial bosses and above `MAX_LEVEL`.
constexpr enemy_row enemies_17[] = {
    {.who = 554, .moves = {1}, .life = 80, .speed = 0.3, .roams = true},
    {.who = 535, .moves = {11, 5}, .life = 80, .speed = 0.3, .roams = true, .ability = 1},
    {.who = 582, .moves = {369}, .life = 80, .speed = 0.3, .roams = true},
    {.who = 351,
     .level = 101,
     .moves = {713},
     .life = 80,
     .speed = 0.3,
     .canCapture = false,
     .stays = true,
     .roams = true,
     .cantConfuse = true,
     .takesOne = true},
};
// Each row of `enemies_17` except the boss is named once; a further species needs an entry in both
// lists.
constexpr swarm_row swarms_17[] = {{3, 554}, {6, 535}, {9, 582}};

// --- 18: the master of the waves ------------------------------------------------------------------------------------

constexpr group_row groups_18[] = {{.wave = 1, .count = 1, .who = 382, .every = 100, .then = 100, .scale = 3}};
// The boss 382 is named by the group and again by `.boss` in `table`, so a new number must go into
// all three places. The other four rows are reached through the draws.
constexpr enemy_row enemies_18[] = {
    {.who = 382,
     .level = 111,
     .moves = {714},
     .life = 370,
     .speed = 0.3,
     .canCapture = false,
     .stays = true,
     .cantConfuse = true},
    {.who = 226, .moves = {11}, .life = 40, .speed = 0.3, .roams = true},
    {.who = 580, .moves = {31}, .life = 40, .speed = 0.3, .roams = true, .ability = 2},
    {.who = 339, .moves = {217}, .life = 40, .speed = 0.3, .roams = true, .ability = 2},
    {.who = 423, .moves = {217}, .life = 40, .speed = 0.3, .roams = true, .ability = 1},
};
// The first numbers of a draw add up to 100, here 50 and 50; the second ones are species.
constexpr draw_row draw_18_1[] = {{50, 226}, {50, 580}};
constexpr draw_row draw_18_2[] = {{50, 339}, {50, 423}};
// Both entries of level 18 use these rounds, so 226, 580, 339 and 423 need a row in the story list
// and in the secret one.
constexpr round_row rounds_18[] = {{"2", draw_18_1}, {"3", draw_18_2}};

// The boss already holds 382 in the secret list, so the child has a number that `is_Species`
// rejects and names its species separately.
constexpr int child = 1000;
// Every `.life` is 2 above its story counterpart: 372 against 370, and 42 against 40. The child
// has no counterpart and is named by `.last` in `table`.
constexpr enemy_row enemies_18_secret[] = {
    {.who = 382,
     .level = 111,
     .moves = {714},
     .life = 372,
     .speed = 0.3,
     .canCapture = false,
     .stays = true,
     .playerElement = true,
     .cantConfuse = true},
    {.who = 226, .moves = {11}, .life = 42, .speed = 0.3, .roams = true},
    {.who = 580, .moves = {31}, .life = 42, .speed = 0.3, .roams = true, .ability = 2},
    {.who = 339, .moves = {217}, .life = 42, .speed = 0.3, .roams = true, .ability = 2},
    {.who = 423, .moves = {217}, .life = 42, .speed = 0.3, .roams = true, .ability = 1},
    {.who = child, .species = 382, .life = 42, .speed = 0.3, .roams = true, .playerElement = true, .startMoves = true},
};

// --- 19: the masters of the fire ------------------------------------------------------------------------------------

constexpr int firstMaster = 1000;
// The three numbers must differ within `enemies_19`; that 1000 is also `child` does not matter
// there, as the two stand in different lists.
constexpr int secondMaster = 1001;
constexpr int thirdMaster = 1002;

// Waves 1 to 6 alternate 21 of a species with the one master of that species. Waves 7 to 9 bring
// 11 of each, and 10 to 12 the masters again.
constexpr group_row groups_19[] = {
    {.wave = 1, .count = 21, .who = 776, .every = 100, .then = 500},
    {.wave = 2, .count = 1, .who = firstMaster, .every = 500},
    {.wave = 3, .count = 21, .who = 6, .every = 100, .then = 500},
    {.wave = 4, .count = 1, .who = secondMaster, .every = 500},
    {.wave = 5, .count = 21, .who = 485, .every = 100, .then = 500},
    {.wave = 6, .count = 1, .who = thirdMaster, .every = 500},
    {.wave = 7, .count = 11, .who = 776, .every = 100},
    {.wave = 8, .count = 11, .who = 6, .every = 100, .then = 500},
    {.wave = 9, .count = 11, .who = 485, .every = 100, .then = 500},
    {.wave = 10, .count = 1, .who = firstMaster, .every = 500},
    {.wave = 11, .count = 1, .who = secondMaster, .every = 500},
    {.wave = 12, .count = 1, .who = thirdMaster, .every = 500},
};
// A master takes the `.species` and speed of its followers but has a row of its own, with level
// 111 against 90 and more life, such as 200 against 70.
constexpr enemy_row enemies_19[] = {
    {.who = 776, .level = 90, .moves = {1}, .life = 70, .speed = 0.3},
    {.who = 6, .level = 90, .moves = {10}, .life = 40, .speed = 0.4},
    {.who = 485, .level = 90, .moves = {105}, .life = 50, .speed = 0.3},
    {.who = firstMaster, .level = 111, .moves = {83}, .species = 776, .life = 200, .speed = 0.3, .canCapture = false},
    {.who = secondMaster, .level = 111, .moves = {30}, .species = 6, .life = 150, .speed = 0.4, .canCapture = false},
    {.who = thirdMaster, .level = 111, .moves = {30}, .species = 485, .life = 175, .speed = 0.3, .canCapture = false},
};

// Entries whose enemy rows lack a `.level` set `.lowest` and `.highest`. Level 19 gives every row
// its level and leaves both out.
constexpr script_row table[] = {
    {.level = 15,
     .kind = script_kind::story,
     .groups = groups_15,
     .enemies = enemies_15,
     .lowest = 60,
     .highest = 69,
     .every = 5,
     .then = 130,
     .swarms = swarms_15},
    {.level = 15,
     .kind = script_kind::secret,
     .groups = groups_15_secret,
     .enemies = enemies_15_secret,
     .lowest = 60,
     .highest = 69,
     .every = 5,
     .then = 130,
     .swarms = swarms_15_secret},
    {.level = 16,
     .kind = script_kind::story,
     .groups = groups_16,
     .enemies = enemies_16,
     .lowest = 60,
     .highest = 69,
     .every = 5,
     .then = 130,
     .swarms = swarms_16},
    {.level = 17,
     .kind = script_kind::story,
     .groups = groups_17,
     .enemies = enemies_17,
     .lowest = 60,
     .highest = 69,
     .every = 5,
     .then = 220,
     .swarms = swarms_17},
    {.level = 18,
     .kind = script_kind::story,
     .groups = groups_18,
     .enemies = enemies_18,
     .lowest = 70,
     .highest = 79,
     .boss = 382,
     .rounds = rounds_18,
     .every = 80,
     .then = 250},
    {.level = 18,
     .kind = script_kind::secret,
     .groups = groups_18,
     .enemies = enemies_18_secret,
     .lowest = 70,
     .highest = 79,
     .boss = 382,
     .rounds = rounds_18,
     .every = 80,
     .then = 250,
     .last = child},
    {.level = 19, .kind = script_kind::story, .groups = groups_19, .enemies = enemies_19},
};

} // namespace

// The span copies nothing and takes its length from `table`, so a new entry there is enough.
const std::span<const script_row> scripts_15 = table;
