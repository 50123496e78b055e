#pragma once

#include "sound_maker/wave.h"

#include <string>

/// Plays a piece of music; docs/sounds.md tells how one is written.
wave play_Score(const std::string& text);
