#pragma once

#include <string>

/// Says why the game cannot start or go on: on the console and, when somebody wants to play who does not read that, in
/// a window.
void complain(const std::string& why, bool isPlaying = true);
