#pragma once

#include "shell/check.h"

/// Makes the maps of all levels known to the library: each file in assets/maps is a clip of its name, painted when it
/// is first shown.
void add_Map_Clips();

/// Holds every map against what the level and its waves need.
void check_Maps(fault_list& faults);
