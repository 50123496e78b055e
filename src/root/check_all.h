#pragma once

#include "shell/check.h"

/// Walks every table and file and follows every reference. The game does this with `--check` and prints what it finds.
/// A folder with data of its own has a function void check_Something(fault_list&), which is called here.
fault_list check_All();

/// Reports every row of the species files that breaks a rule.
void check_Species(fault_list& faults);
