#pragma once

#include "shell/game_obj.h"

#include <string>

/// A creature on the battlefield.
class critter : public gameObj {
public:
    using gameObj::gameObj;

    /// What the whole game reaches through this class; set once at the start.
    static inline std::string SERVER_URL;
    static inline std::string MG_URL;
    static inline int GAME_VER = 0;
};
