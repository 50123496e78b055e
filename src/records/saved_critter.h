#pragma once

#include "records/profile_critter.h"

#include <span>

/// The entries of a critter's change log. They stand in stored saves: none is ever changed or used again.
enum change_code : int {
    CAPTURED = 1,
    LEVEL_UP = 2,
    EXP = 3,
    MOVES = 4,
    ITEM = 5,
    EVOLVED = 6,
    NICKNAME = 7,
    POS = 8,
    TAG = 9,
    TRADE = 10,
    MOVE_SELECTED = 11,
    ABILITY_SELECTED = 12,
    EXTRA_1 = 13,
    EXTRA_2 = 14,
    RELEASED = 15,
    TARGETING = 16,
};

/// A value of a critter that may change between two saves: the mark that it has, the entry that tells it, and where it
/// is: here a number or a text, in the save service a column. Rows of one entry stand together. To add one: a row here,
/// and a step in the schema of the service.
struct saved_value {
    bool critter_save_info::*changed;
    change_code code;
    const char* column = nullptr;
    int profile_critter::*number = nullptr;
    std::string profile_critter::*text = nullptr;
};

class saved_critter {
public:
    /// In the order in which a save tells them.
    static std::span<const saved_value> get_Values();
};
