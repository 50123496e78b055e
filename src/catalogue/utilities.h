#pragma once

#include "catalogue/critter_utility.h"
#include "catalogue/graphic_utility.h"
#include "items/item_utility.h"

#include <memory>

/// The three catalogues, created once at the start. `critter` derives from this, so that they are also known as
/// critter::CRITTER_INFO_UTILITY and so on.
struct utilities {
    static inline std::unique_ptr<_critter_utility> CRITTER_INFO_UTILITY;
    static inline std::unique_ptr<_graphic_utility> GRAPHIC_UTILITY;
    static inline std::unique_ptr<_item_utility> ITEM_UTILITY;
};
