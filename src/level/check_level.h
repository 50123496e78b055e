#pragma once

#include "shell/check.h"

/// Holds the art of the level's interface and dialogs against what the code looks for in it.
void check_Level_Art(fault_list& faults);
