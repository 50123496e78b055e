#pragma once

#include "platform/clip.h"

class profile_critter;

/// Puts a still picture of a critter into a holder, in place of the one before.
clip* show_Picture(clip& holder, double maxHeight, double maxWidth, const profile_critter& who);

/// Fills the slot of a critter, as the menus show it: picture on the ground line, level, held item and gender.
void show_Critter(clip& slot, const profile_critter& who);
