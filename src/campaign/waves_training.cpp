/*
 * Eight script rows are built at compile time from one shared group and a draw list for each
 * level. The group names `drawn` instead of a species, and `train` leaves the enemy rows empty, so
 * the species stand in the draw lists alone.
 */
#include "campaign/wave_rows.h"

/// Who comes in the training levels: forty waves of ten wild ones, drawn anew each time.

namespace {

// All eight levels use this one row, so a change to its count or timing reaches every one of them.
constexpr group_row groups[] = {{.wave = 1, .count = 10, .who = drawn, .every = 40, .then = 130, .waves = 40}};

// The first numbers of each list add up to 100, here 35 + 35 + 15 + 15; a changed share has to be
// balanced within its list.
constexpr draw_row draw_1[] = {{35, 19}, {35, 16}, {15, 29}, {15, 32}};
constexpr draw_row draw_2[] = {{30, 41}, {20, 74}, {30, 13}, {10, 4}, {10, 58}};
constexpr draw_row draw_3[] = {{5, 129}, {5, 1}, {7, 120}, {7, 167}, {19, 46}, {19, 10}, {19, 69}, {19, 43}};
constexpr draw_row draw_4[] = {{1, 83},  {1, 7},  {2, 104}, {2, 88},  {3, 228}, {7, 52}, {7, 27},  {7, 98}, {7, 118},
                               {7, 116}, {7, 60}, {7, 90},  {7, 170}, {7, 72},  {7, 23}, {7, 109}, {7, 66}, {7, 96}};
constexpr draw_row draw_5[] = {{5, 290},  {5, 300},  {5, 123},  {5, 92},   {5, 54},  {13, 276},
                               {13, 278}, {13, 333}, {13, 263}, {13, 293}, {10, 265}};
constexpr draw_row draw_6[] = {{2, 126},  {2, 246},  {13, 324}, {14, 338}, {14, 322},
                               {14, 255}, {14, 331}, {14, 336}, {13, 304}};
constexpr draw_row draw_7[] = {{1, 151}, {1, 150}, {5, 142}, {5, 258}, {10, 63}, {10, 280}, {35, 355}, {33, 41}};
constexpr draw_row draw_8[] = {{5, 143},  {5, 137},  {12, 339}, {13, 582}, {13, 580},
                               {13, 226}, {13, 554}, {13, 535}, {13, 422}};

constexpr script_row train(int level, std::span<const draw_row> draw, int lowest) {
    // Each range ends where the next begins: level 1 runs from 6 to 12, level 2 from 12 to 17,
    // level 8 from 42 to 47. Level 1 needs the wider step to meet 12.
    const int highest = lowest + (level == 1 ? 6 : 5);
    return {.level = level,
            .kind = script_kind::training,
            .groups = groups,
            .enemies = {},
            .draw = draw,
            .lowest = lowest,
            .highest = highest,
            .evolves = true};
}

// The select for training writes these levels below its places.
constexpr script_row table[] = {
    train(1, draw_1, 6),  train(2, draw_2, 12), train(3, draw_3, 17), train(4, draw_4, 22),
    train(5, draw_5, 27), train(6, draw_6, 32), train(7, draw_7, 37), train(8, draw_8, 42),
};

} // namespace

const std::span<const script_row> scripts_training = table;
