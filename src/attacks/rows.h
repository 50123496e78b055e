#pragma once

#include "attacks/attack_row.h"

// The table of all attacks, in files of a hundred numbers or a few more.
extern const std::span<const attack_row> rows_001;
extern const std::span<const attack_row> rows_101;
extern const std::span<const attack_row> rows_201;
extern const std::span<const attack_row> rows_301;
extern const std::span<const attack_row> rows_401;
extern const std::span<const attack_row> rows_501;
extern const std::span<const attack_row> rows_601;
// Those of bosses stand with their scripts, in the `boss_*.cpp` files.
extern const std::span<const attack_row> boss_candies;
extern const std::span<const attack_row> boss_gym;
extern const std::span<const attack_row> boss_marks;
extern const std::span<const attack_row> boss_phases;
extern const std::span<const attack_row> boss_rams;
extern const std::span<const attack_row> boss_roads;
extern const std::span<const attack_row> boss_storms;
extern const std::span<const attack_row> boss_throwers;
extern const std::span<const attack_row> boss_trees;
extern const std::span<const attack_row> boss_trio;
