/*
 * Decides which numbers become held items, what these do and whom they suit. A constexpr table
 * holds the effects as data, and small makers fill the rows that differ only in number, type or
 * species. find_Row serves both get_Items, which hands row and wearer to a new held_item, and
 * get_Use, which weighs the row against a critter's record. For numbers without a row, get_Items
 * falls back on the bag catalogue in ITEM_UTILITY.
 */
#include "attacks/attack_utility.h"
#include "battle/critter.h"
#include "battle/held_item.h"
#include "battle/held_item_row.h"
#include "catalogue/constants.h"
#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "items/finder_held_items.h"
#include "records/finder_critter_info.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <array>

namespace {

/// Each hit beats the one before, up to twice the power; then it starts anew.
double wind_Up(held_item& my, double power) {
    // The memory counts the hits so far: 0 gives the plain power, 5 gives 1.5 times and 10 gives
    // twice as much. After that eleventh hit the remainder sets it back to 0.
    const double factor = 1 + 0.1 * my.memory;
    my.memory = (my.memory + 1) % 11;
    return power * factor;
}

// Only species 361 has to be a girl; for every other number this asks for a boy. Item 26, which
// uses it, lists just 281 and 361.
bool girl_361_Or_Boy_281(const profile_critter& who) {
    return who.gender == (who.num == 361 ? profile_critter::GIRL : profile_critter::BOY);
}

// Form 1 is looked up as "mega" and form 2 as "mega2" in check_Held_Items; species 6 has a locket
// for each, 82 and 95.
constexpr held_item_row locket(int num, int species, int form = 1) {
    return {.num = num, .species = species, .mega = form};
}

// get_Use finds such a row of use only to a critter with a damaging attack of that type.
constexpr held_item_row tassel(int num, int type) {
    return {.num = num, .answers = mod_Attack, .times = 1.2, .lasts = true, .type = type};
}

constexpr held_item_row saucer(int num, int type) {
    held_item_row row = tassel(num, type);
    row.plate = true;
    return row;
}

/// What items do in a battle. To add one: a row in the order of the numbers. What a critter can hold at all is decided
/// by its page of the bag; items without a row here can be held and do nothing.
constexpr held_item_row held_item_rows[] = {
    {.num = 11, .does = {heal_Points, 100}, .usedUp = true, .type = POISON},
    {.num = 12, .normalDamage = 0.5, .type = NORMAL},
    {.num = 13, .answers = stops_Evolution, .lasts = true, .thrown = 30},
    {.num = 14, .answers = stops_Experience, .lasts = true, .thrown = 30},
    {.num = 17, .evolves = {42, 113, 133, 172, 173, 174, 175, 298, 349, 427, 446, 447, 527, 541}, .thrown = 30},
    {.num = 18, .evolves = {37, 58, 133, 513}, .thrown = 30},
    {.num = 19, .evolves = {61, 90, 120, 133, 271, 515}, .thrown = 30},
    {.num = 20, .evolves = {25, 133, 603}, .thrown = 30},
    {.num = 21, .evolves = {30, 33, 35, 39, 300, 517}, .thrown = 30},
    {.num = 22, .evolves = {44, 70, 102, 274, 511}},
    {.num = 23, .evolves = {198, 200, 608, 680}, .thrown = 80},
    {.num = 25, .answers = mod_Attack, .times = 1.2, .lasts = true, .type = STEEL, .thrown = 30},
    {.num = 26, .evolves = {281, 361}, .only_If = girl_361_Or_Boy_281, .thrown = 80},
    {.num = 27, .evolves = {44, 191, 546, 548, 694}},
    {.num = 32, .flinch = 1},
    {.num = 34, .evolves = {176, 315, 572, 670}},
    tassel(35, NORMAL),
    {.num = 36, .accuracy = 1.1},
    {.num = 37, .accuracy = 1.2},
    {.num = 38, .answers = can_Be_Trapped, .lasts = true},
    tassel(39, FIRE),
    tassel(40, GRASS),
    tassel(41, WATER),
    {.num = 42, .answers = on_Confusion, .lasts = true},
    {.num = 43, .answers = mod_Attack, .lasts = true, .get = wind_Up},
    locket(53, 310),
    tassel(54, WATER),
    tassel(55, WATER),
    {.num = 56, .answers = evasion_Extra, .times = 1.1},
    tassel(59, PHYSIC),
    tassel(60, ROCK),
    tassel(61, GRASS),
    {.num = 69, .answers = mod_Crit, .times = 1.3},
    {.num = 70, .flinch = 1},
    locket(71, 142),
    locket(72, 9),
    locket(73, 181),
    locket(74, 3),
    locket(75, 382),
    locket(76, 383),
    {.num = 77, .answers = mod_SP_Attack, .times = 2, .lasts = true, .species = 366},
    {.num = 78, .answers = mod_SP_Defense, .times = 2, .lasts = true, .species = 366},
    locket(80, 15),
    locket(81, 150),
    locket(82, 6),
    locket(83, 445),
    locket(85, 384),
    locket(86, 460),
    locket(87, 359),
    locket(88, 306),
    locket(89, 65),
    locket(90, 334),
    locket(91, 531),
    locket(92, 354),
    locket(93, 257),
    locket(94, 323),
    locket(95, 6, 2),
    locket(96, 719),
    locket(97, 475),
    locket(98, 282),
    locket(99, 94),
    locket(100, 362),
    locket(101, 130),
    locket(102, 214),
    locket(103, 229),
    locket(104, 115),
    locket(105, 380),
    locket(106, 381),
    locket(107, 428),
    locket(108, 448),
    locket(109, 303),
    locket(110, 308),
    locket(111, 376),
    locket(112, 150, 2),
    locket(113, 18),
    locket(114, 127),
    locket(115, 302),
    locket(116, 373),
    locket(117, 254),
    locket(118, 212),
    locket(119, 319),
    locket(120, 80),
    locket(121, 208),
    locket(122, 260),
    locket(123, 248),
    saucer(124, DRAGON),
    saucer(125, DARK),
    saucer(126, GROUND),
    saucer(127, FIGHT),
    saucer(128, FIRE),
    saucer(129, ICE),
    saucer(130, BUG),
    saucer(131, STEEL),
    saucer(132, GRASS),
    saucer(133, PHYSIC),
    saucer(134, FAIRY),
    saucer(135, FLYING),
    saucer(136, WATER),
    saucer(137, GHOST),
    saucer(138, ROCK),
    saucer(139, POISON),
    saucer(140, ELECTRIC),
};

// With less_equal a row may not even equal the one before it, so a number that is there twice
// stops the build just like a wrong order. find_Row needs this: its binary search would miss rows
// in an unsorted table.
static_assert(std::ranges::is_sorted(held_item_rows, std::less_equal(), &held_item_row::num));
static_assert(std::rbegin(held_item_rows)->num <= LAST_ITEM);

// The search gives the first row whose number is not smaller: 15 ends at the row of 17, so the
// number has to be compared once more. Beyond the last row it gives the end, which must not be
// read.
const held_item_row* find_Row(int num) {
    const auto* row = std::ranges::lower_bound(held_item_rows, num, {}, &held_item_row::num);
    return row != std::end(held_item_rows) && row->num == num ? row : nullptr;
}

bool can_Be_Held(int num) {
    const bag_item* item = utilities::ITEM_UTILITY ? utilities::ITEM_UTILITY->get_Items(num) : nullptr;
    return item && (item->category == CATEGORY_BERRIES || item->category == CATEGORY_ITEMS);
}

} // namespace

// A row is enough to make the item; the page of the bag is asked only where there is none.
std::unique_ptr<held_item> finder_Held_Items::get_Items(critter& who, int num) {
    if (const held_item_row* row = find_Row(num))
        return std::make_unique<held_item>(*row, num, who);
    static constexpr held_item_row plain{};
    return can_Be_Held(num) ? std::make_unique<held_item>(plain, num, who) : nullptr;
}

// The order matters: a match of species or evolution wins before anything is ruled out. Locket 53
// is "own" for species 310 and "none" for the rest. Tassel 39 is "common" for whoever has a fire
// attack with strength above 0, otherwise "none". Items without a row are "none" here, even if
// they can be held.
item_use finder_Held_Items::get_Use(int num, const profile_critter& who) {
    const held_item_row* row = find_Row(num);
    if (!row)
        return item_use::none;
    if (row->species == who.num || row->makes_Evolve(who))
        return item_use::own;
    const auto hits = [row](int attack) {
        return get_Attack_Type(attack) == row->type && get_Attack_Strength(attack) > 0;
    };
    // Unused places in evolves are 0, so the first one tells whether the item makes anybody
    // evolve.
    const bool isForOthers = row->species != 0 || row->evolves[0] != 0 ||
                             (row->answers == mod_Attack && row->type != 0 &&
                              std::ranges::none_of(std::array{who.move1, who.move2, who.move3, who.move4}, hits));
    return isForOthers ? item_use::none : item_use::common;
}

void check_Held_Items(fault_list& faults) {
    const finder_Critter_Info catalogue;
    for (const held_item_row& row : held_item_rows) {
        const species* const wearer = catalogue.find(row.species);
        // Rows without a mega form are passed over before the wearer matters, so a species that
        // was not found counts as a fault only for lockets.
        if (row.mega != 0 && !(wearer && wearer->forms.contains(row.mega == 2 ? "mega2" : "mega")))
            faults.add("item " + std::to_string(row.num),
                       "species " + std::to_string(row.species) + " has no such form in forms.txt");
    }
}
