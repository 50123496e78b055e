#pragma once

#include "platform/clip.h"

#include <memory>
#include <string>

class critter;
class profile_critter;

/// Makes the pictures of critters. One instance lives for the whole run, in `GRAPHIC_UTILITY`. Every answer is a new
/// clip, scaled by the size of the species.
class _graphic_utility {
public:
    virtual ~_graphic_utility() = default;
    /// A still front view that fits a box; small ones are enlarged only where `grow` says so.
    virtual std::unique_ptr<clip> get_UI_Critter_Graphic(double btnMaxHeight, double btnMaxWidth, int who,
                                                         int shiny = 0, bool grow = false,
                                                         const profile_critter* extra = nullptr) = 0;
    /// What a critter on the field looks like now.
    virtual std::unique_ptr<clip> get_Critter_Graphic(const critter& who) = 0;
    virtual std::unique_ptr<clip> get_Player_Graphic(int avatar, const std::string& direction, int action) = 0;
    /// A picture that plays its front view. It takes over the tint and the glows of the reference, if there is one.
    virtual std::unique_ptr<clip> get_Graphic_By_Num(int who, const clip* reference, int shiny = 0,
                                                     const profile_critter* extra = nullptr) = 0;
};
