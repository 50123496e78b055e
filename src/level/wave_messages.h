#pragma once

#include "level/wave.h"
#include "shell/message.h"

#include <memory>

class screen_Level;

struct get_wave_message : message_of<MSG_GET_WAVE> {
    screen_Level& level;
    std::unique_ptr<wave> script;
};

struct get_secret_wave_message : message_of<MSG_GET_SECRET_WAVE> {
    screen_Level& level;
    int secret;
    std::unique_ptr<wave> script;
};

/// The wave script of the level being played, whose parent is the given level.
std::unique_ptr<wave> get_Wave(_obj& from, screen_Level& level);
std::unique_ptr<wave> get_Secret_Wave(_obj& from, screen_Level& level, int secret);
