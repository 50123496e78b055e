#pragma once

#include "shell/check.h"

/// Makes the maps of all levels known to the library: each file in assets/maps is a clip of its name, painted when it
/// is first asked for.
void add_Map_Clips();

/// Holds every map against the scenery and against what its level needs.
void check_Maps(fault_list& faults);
