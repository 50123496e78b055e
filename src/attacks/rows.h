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
