#pragma once

#include "catalogue/critter_utility.h"
#include "catalogue/graphic_utility.h"
#include "catalogue/item_utility.h"

#include <memory>
#include <string>

/// What the whole game reaches, set once at the start: the three catalogues, where its services are, and its edition.
struct utilities {
    static inline std::unique_ptr<_critter_utility> CRITTER_INFO_UTILITY;
    static inline std::unique_ptr<_graphic_utility> GRAPHIC_UTILITY;
    static inline std::unique_ptr<_item_utility> ITEM_UTILITY;
    static inline std::string SERVER_URL;
    static inline std::string MG_URL;
    static inline int GAME_VER = 0;
};
