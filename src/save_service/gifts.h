#pragma once

#include "records/profile_critter.h"

#include <memory>

/// The daily gift: the number of a bag item.
int draw_Gift_Item();
/// The weekly gift: a young critter of a rare variant, with the attacks of its level.
std::unique_ptr<profile_critter> draw_Gift_Critter();
