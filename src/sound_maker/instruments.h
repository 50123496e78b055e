#pragma once

#include <string_view>
#include <vector>

/// One note of an instrument, as single-channel samples. `hertz` counts for pitched ones only, `seconds` is how long
/// the key is held, `strength` from 0 to 1 makes it louder and brighter. Empty when there is no such instrument.
std::vector<float> play_Note(std::string_view instrument, double hertz, double seconds, double strength);

/// One stroke of the drum kit: k kick, s snare, b brush, h hat, o open hat, w wood block, c clap, t tom, r shaker,
/// y cymbal, g triangle. Empty when there is no such drum.
std::vector<float> play_Drum(char which, double strength);

bool is_Instrument(std::string_view name);
