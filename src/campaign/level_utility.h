#pragma once

#include "shell/check.h"

#include <memory>

class _obj;
class clip;
class screen_Level;

/// Builds the level that the current story plays.
class levelUtility {
public:
    /// None for a number without a level.
    static std::unique_ptr<screen_Level> get_Level(_obj* parent);
    /// Puts the map of that level, hidden, into a screen before it: drawing a large one takes a while, and so it is
    /// done when the level opens.
    static void expect_Level(clip& screen);
};

/// Holds the rows of all levels against their maps and waves.
void check_Levels(fault_list& faults);
