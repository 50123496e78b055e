#pragma once

#include "shell/check.h"

class critter;

/// False for what merely lies in the bag or is given to hold.
bool can_Be_Used_Up(int item);
/// Uses it on a critter of the party; false when that changes nothing, and nothing leaves the bag.
bool use_Up(int item, critter& who);

/// Looks for medicines and battle items that do nothing.
void check_Item_Uses(fault_list& faults);
