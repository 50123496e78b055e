#pragma once

#include <string>

/// Says why the game cannot start or go on: on the console, and in a window for whoever started it from the desktop.
void complain(const std::string& why);
