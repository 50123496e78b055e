/*
 * Holds the scripts of story levels 11 to 14 and the secret waves of level 11, as constant tables
 * and one function. Levels 11 and 14 draw ten enemies at a time from a list of chances, while 12
 * and 13 follow a fixed order of armies and leaders. Ordinary enemies have no level and rely on
 * the range in their row; leaders bring their own. The function grow is not called here but handed
 * over in a row, as the change to make to a species.
 */
#include "campaign/wave_rows.h"
#include "shell/rndm.h"

/// Who comes in the story levels 11 to 14.

namespace {

// --- 11: forty waves of the woods -----------------------------------------------------------------------------------

constexpr group_row forty_Waves[] = {{.wave = 1, .count = 10, .who = drawn, .every = 40, .then = 130, .waves = 40}};

// One row for each number in the draw. The grown forms that grow can return, such as 267, need no
// row to pass check_Script, which looks only at the numbers that the tables name.
constexpr enemy_row enemies_11[] = {
    {.who = 290, .moves = {6, 14}, .life = 13, .roams = true},
    {.who = 300, .moves = {175, 5}, .life = 13, .roams = true},
    {.who = 276, .moves = {42, 5}, .life = 13, .roams = true},
    {.who = 278, .moves = {31, 5}, .life = 13, .roams = true},
    {.who = 333, .moves = {42, 5}, .life = 13, .roams = true},
    {.who = 263, .moves = {1, 5}, .life = 13, .roams = true},
    {.who = 293, .moves = {48}, .life = 13, .roams = true},
    {.who = 265, .moves = {1, 7}, .life = 13, .roams = true},
};
// Per mille instead of percent: 5 + 10 + 6 * 164 + 1 would fall short by none, as 5 + 10 + 5 * 164
// + 165 = 1000; the odd 165 makes up the last one.
constexpr draw_row draw_11[] = {{5, 290},   {10, 300},  {164, 276}, {164, 278},
                                {164, 333}, {165, 263}, {164, 293}, {164, 265}};

/// Some have grown already, whatever their level says.
int grow(int species) {
    // Asked for every species, also those that cannot grow, so the chance is rolled before the
    // kind is known.
    const bool hasGrown = Rndm::boolean(0.4);
    // This species has two lines of growth, so adding one is not enough. Wings win over hasGrown:
    // with wings it becomes 267 or 269, without them but grown 266 or 268, and otherwise it stays
    // 265. The value of isFirst picks the line.
    if (species == 265) {
        const bool hasWings = Rndm::boolean();
        const bool isFirst = Rndm::boolean();
        return hasWings ? (isFirst ? 267 : 269) : hasGrown ? (isFirst ? 266 : 268) : species;
    }
    // The bool counts as 0 or 1 in the sum, so a grown 276 becomes 277. This works only for
    // species whose next form has the next number; 290, 300 and 333 come back unchanged.
    const bool canGrow = species == 276 || species == 278 || species == 263 || species == 293;
    return species + (canGrow && hasGrown);
}

// Ability 1 has to exist in the later forms too, since this row evolves: check_Ability follows
// each species as far as level 34 allows.
constexpr enemy_row enemies_11_secret[] = {
    {.who = 252, .moves = {48, 43}, .life = 13, .roams = true},
    {.who = 261, .moves = {1}, .life = 13, .roams = true, .ability = 1},
    {.who = 270, .moves = {74}, .life = 13, .roams = true},
    {.who = 273, .moves = {478}, .life = 13, .roams = true},
    {.who = 285, .moves = {107, 1}, .life = 13, .roams = true, .ability = 1},
    {.who = 283, .moves = {11}, .life = 13, .roams = true, .ability = 1},
};
// 5 + 5 * 199 = 1000.
constexpr draw_row draw_11_secret[] = {{5, 252}, {199, 261}, {199, 270}, {199, 273}, {199, 285}, {199, 283}};

// --- 12: three armies and their leaders -----------------------------------------------------------------------------

constexpr int stinger = 2000;

// Three rounds of four waves: an army of ten on each of three paths, then one leader. Each leader
// takes the path of its own army, 306 that of 304, the stinger that of 336 and 332 that of 331.
// Wave 13 brings all three leaders as one set, with together on the first two groups.
constexpr group_row groups_12[] = {
    {.wave = 1, .count = 10, .who = 304, .every = 80, .then = 350},
    {.wave = 2, .count = 10, .who = 336, .every = 80, .then = 350, .path = "3"},
    {.wave = 3, .count = 10, .who = 331, .every = 80, .then = 350, .path = "2"},
    {.wave = 4, .count = 1, .who = 306, .every = 100, .scale = 2, .waits = true},
    {.wave = 5, .count = 10, .who = 304, .every = 80, .then = 350},
    {.wave = 6, .count = 10, .who = 336, .every = 80, .then = 350, .path = "3"},
    {.wave = 7, .count = 10, .who = 331, .every = 80, .then = 350, .path = "2"},
    {.wave = 8, .count = 1, .who = stinger, .every = 100, .path = "3", .scale = 2, .waits = true},
    {.wave = 9, .count = 10, .who = 304, .every = 80, .then = 350},
    {.wave = 10, .count = 10, .who = 336, .every = 80, .then = 350, .path = "3"},
    {.wave = 11, .count = 10, .who = 331, .every = 80, .then = 350, .path = "2"},
    {.wave = 12, .count = 1, .who = 332, .every = 100, .path = "2", .scale = 2, .waits = true},
    {.wave = 13, .count = 1, .who = 332, .every = 0, .then = together, .path = "2", .scale = 2},
    {.wave = 13, .count = 1, .who = stinger, .every = 0, .then = together, .path = "3", .scale = 2},
    {.wave = 13, .count = 1, .who = 306, .every = 0, .scale = 2},
};
// The stinger is of species 336, a number that its army already uses. As 2000 it can have level 71
// and life 37 while the soldiers keep life 18 and the range of the row. The other two leaders are
// species that come in no other role, so their own numbers do.
constexpr enemy_row enemies_12[] = {
    {.who = 304, .moves = {1, 14}, .life = 18, .speed = 0.2, .roams = true},
    {.who = 336, .moves = {70, 164}, .life = 18, .speed = 0.2, .roams = true},
    {.who = 331, .moves = {8, 43}, .life = 18, .speed = 0.2, .roams = true},
    {.who = 306, .level = 71, .moves = {165}, .life = 37, .speed = 0.2, .canCapture = false, .roams = true},
    {.who = 332, .level = 71, .moves = {705}, .life = 37, .speed = 0.2, .canCapture = false, .roams = true},
    {.who = stinger,
     .level = 71,
     .moves = {706},
     .species = 336,
     .life = 37,
     .speed = 0.2,
     .canCapture = false,
     .roams = true},
};

// --- 13: under the volcano ------------------------------------------------------------------------------------------

constexpr int shell = 2001;
// The same value as stinger, which does no harm: a number is matched only against the enemies of
// its own row.
constexpr int sun = 2000;

// Each army covers three waves, so the one that starts at 2 ends at 4 and the next leader comes at
// 5. The starts 1, 5, 9 and 13 for leaders and 2, 6, 10 and 14 for armies depend on that 3. Waves
// 17 to 20 bring the four leaders again in the same order.
constexpr group_row groups_13[] = {
    {.wave = 1, .count = 1, .who = shell, .every = 400, .scale = 2},
    {.wave = 2, .count = 10, .who = 324, .every = 90, .then = 300, .path = "2", .waves = 3},
    {.wave = 5, .count = 1, .who = 257, .every = 500, .scale = 2},
    {.wave = 6, .count = 10, .who = 255, .every = 90, .then = 300, .path = "2", .waves = 3},
    {.wave = 9, .count = 1, .who = 323, .every = 500, .scale = 2},
    {.wave = 10, .count = 10, .who = 322, .every = 90, .then = 300, .path = "2", .waves = 3},
    {.wave = 13, .count = 1, .who = sun, .every = 500, .scale = 2},
    {.wave = 14, .count = 10, .who = 338, .every = 90, .then = 300, .path = "2", .waves = 3},
    {.wave = 17, .count = 1, .who = shell, .every = 1100, .scale = 2},
    {.wave = 18, .count = 1, .who = 257, .every = 1100, .scale = 2},
    {.wave = 19, .count = 1, .who = 323, .every = 1100, .scale = 2},
    {.wave = 20, .count = 1, .who = sun, .every = 1100, .scale = 2},
};
// The shell and the sun are leaders of species 324 and 338, which also march as soldiers, hence
// numbers of their own. The leaders have level 81, far above the 36 to 44 that the row gives the
// soldiers.
constexpr enemy_row enemies_13[] = {
    {.who = 324, .moves = {10}, .life = 22, .roams = true},
    {.who = 255, .moves = {6, 5}, .life = 22, .roams = true},
    {.who = 322, .moves = {1, 10}, .life = 22, .roams = true},
    {.who = 338, .moves = {1, 14}, .life = 22, .roams = true},
    {.who = shell,
     .level = 81,
     .moves = {709},
     .species = 324,
     .life = 180,
     .speed = 0.3,
     .canCapture = false,
     .roams = true,
     .ability = 1,
     .cantConfuse = true},
    {.who = 257,
     .level = 81,
     .moves = {708},
     .life = 170,
     .speed = 0.3,
     .canCapture = false,
     .roams = true,
     .ability = 1,
     .cantConfuse = true},
    {.who = 323,
     .level = 81,
     .moves = {707},
     .life = 180,
     .speed = 0.3,
     .canCapture = false,
     .roams = true,
     .cantConfuse = true},
    {.who = sun,
     .level = 81,
     .moves = {710},
     .species = 338,
     .life = 180,
     .speed = 0.3,
     .canCapture = false,
     .roams = true,
     .cantConfuse = true},
};

// --- 14: pairs on two roads -----------------------------------------------------------------------------------------

constexpr group_row groups_14[] = {
    {.wave = 1, .count = 10, .who = drawn, .every = 40, .then = 130, .waves = 40, .besidePath = "2"},
};
// The row evolves up to level 49, so the ability 1 of 309 must also exist in each form that it can
// reach by then.
constexpr enemy_row enemies_14[] = {
    {.who = 258, .moves = {1, 5}, .life = 13, .roams = true},
    {.who = 280, .moves = {20, 5}, .life = 13, .roams = true},
    {.who = 287, .moves = {6, 340}, .life = 13, .roams = true},
    {.who = 296, .moves = {1, 12}, .life = 13, .roams = true},
    {.who = 299, .moves = {1, 14}, .life = 13, .roams = true},
    {.who = 302, .moves = {6, 43}, .life = 13, .roams = true},
    {.who = 303, .moves = {74, 140}, .life = 13, .roams = true},
    {.who = 309, .moves = {1, 23}, .life = 13, .roams = true, .ability = 1},
    {.who = 325, .moves = {498, 141}, .life = 13, .roams = true},
    {.who = 353, .moves = {131}, .life = 13, .roams = true},
};
// 5 + 140 + 155 + 7 * 100 = 1000.
constexpr draw_row draw_14[] = {{5, 258},   {140, 280}, {155, 287}, {100, 296}, {100, 299},
                                {100, 302}, {100, 303}, {100, 309}, {100, 325}, {100, 353}};

// Both rows of level 11 share the same forty waves but let their enemies grow in different ways:
// the story through grow, the secret one through evolves. For the paths of level 11 both rows
// count. A row with drawn groups needs a draw, and one whose enemies lack a level needs a highest
// level above zero.
constexpr script_row table[] = {
    {.level = 11,
     .kind = script_kind::story,
     .groups = forty_Waves,
     .enemies = enemies_11,
     .draw = draw_11,
     .lowest = 30,
     .highest = 34,
     .change = grow},
    {.level = 11,
     .kind = script_kind::secret,
     .groups = forty_Waves,
     .enemies = enemies_11_secret,
     .draw = draw_11_secret,
     .lowest = 30,
     .highest = 34,
     .evolves = true},
    {.level = 12, .kind = script_kind::story, .groups = groups_12, .enemies = enemies_12, .lowest = 36, .highest = 44},
    {.level = 13, .kind = script_kind::story, .groups = groups_13, .enemies = enemies_13, .lowest = 36, .highest = 44},
    {.level = 14,
     .kind = script_kind::story,
     .groups = groups_14,
     .enemies = enemies_14,
     .draw = draw_14,
     .lowest = 40,
     .highest = 49,
     .evolves = true},
};

} // namespace

// The one name here meant for other files; table itself is local, which is why each of these files
// can have its own.
const std::span<const script_row> scripts_11 = table;
