#pragma once

#include "shell/check.h"

#include <memory>

class _obj;
class screen_Level;

/// Builds the level that the current story plays.
class levelUtility {
public:
    /// None for a number without a level.
    static std::unique_ptr<screen_Level> get_Level(_obj* parent);
};

/// Holds the rows of all levels against their maps and waves.
void check_Levels(fault_list& faults);
