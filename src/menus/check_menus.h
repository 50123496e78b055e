#pragma once

#include "shell/check.h"

/// Holds the drawings of the menus against what their screens look for in them.
void check_Menus(fault_list& faults);
