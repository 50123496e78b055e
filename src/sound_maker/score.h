#pragma once

#include "sound_maker/wave.h"

#include <stdexcept>
#include <string>

/// A line of a score or recipe that cannot be read, with its number.
class score_fault : public std::runtime_error {
public:
    score_fault(int line, const std::string& what) : std::runtime_error("line " + std::to_string(line) + ": " + what) {}
};

/// Plays a piece of music; docs/sounds.md tells how one is written.
wave play_Score(const std::string& text);

/// Plays a short sound put together from tones, hisses, voices and notes.
wave play_Recipe(const std::string& text);

/// The pitch of a note such as "c4", "f#5" or "bb3"; 0 when it is none.
double get_Hertz(const std::string& note);
