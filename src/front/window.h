#pragma once

#include "platform/stage.h"

/// Opens the window and plays until it is closed; the value is for the shell. With `once`, it closes after the first
/// picture and prints when that was there, in seconds of the steady clock.
int run_Window(stage& shown, bool once);
