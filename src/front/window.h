#pragma once

#include "platform/stage.h"

/// Opens the window and plays until it is closed, or for one picture only; the value is for the shell.
int run_Window(stage& shown, bool once);
