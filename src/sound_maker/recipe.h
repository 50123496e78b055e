#pragma once

#include "sound_maker/wave.h"

#include <string>

/// Plays a short sound put together from tones, hisses, voices and notes; docs/sounds.md tells how one is written.
wave play_Recipe(const std::string& text);
