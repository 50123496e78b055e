#pragma once

#include "platform/clip.h"

#include <utility>
#include <vector>

class effects_Color_Change;

/// What effects make of the colours of their critter's picture: one tint at a time, and all the lights round it. The
/// picture can be replaced meanwhile.
class picture_colours {
public:
    void change_Color(effects_Color_Change& newEffect);
    void remove_Color(effects_Color_Change& oldEffect);
    void add_Filter(const void* source, const glow& filter);
    void remove_Filter(const void* source);

protected:
    ~picture_colours() = default;

    /// To be called with each new picture. It keeps the lights with which it comes, those of a rare variant.
    void colour_Picture(clip& picture);

private:
    void show_Tint();
    void show_Filters();

    clip* shown = nullptr;
    std::vector<glow> ownGlows;
    std::vector<effects_Color_Change*> colorChanges;
    effects_Color_Change* currentColorChange = nullptr;
    std::vector<std::pair<const void*, glow>> filterList;
};
