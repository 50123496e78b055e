/*
 * Collects the tints and lights that effects put on a picture and shows them on whichever picture
 * is current. Both lists outlast a change of picture. Tints are kept as bare pointers, so an
 * effect has to be taken out with remove_Color before it is destroyed.
 */
#include "battle/picture_colours.h"

#include "battle/effects.h"

#include <algorithm>

void picture_colours::colour_Picture(clip& picture) {
    shown = &picture;
    // Must be read before show_Filters adds the lights of effects to the same list.
    ownGlows = picture.glows;
    show_Tint();
    show_Filters();
}

void picture_colours::change_Color(effects_Color_Change& newEffect) {
    colorChanges.push_back(&newEffect);
    // A lasting tint waits for a brief one.
    if (!currentColorChange || currentColorChange->longTerm || !newEffect.longTerm) {
        currentColorChange = &newEffect;
        show_Tint();
    }
}

void picture_colours::remove_Color(effects_Color_Change& oldEffect) {
    if (std::erase(colorChanges, &oldEffect) == 0 || currentColorChange != &oldEffect)
        return;
    // The tint added last among those left takes over, which is how a waiting one gets its turn.
    currentColorChange = colorChanges.empty() ? nullptr : colorChanges.back();
    show_Tint();
}

void picture_colours::add_Filter(const void* source, const glow& filter) {
    filterList.emplace_back(source, filter);
    show_Filters();
}

void picture_colours::remove_Filter(const void* source) {
    std::erase_if(filterList, [&](const auto& entry) { return entry.first == source; });
    show_Filters();
}

void picture_colours::show_Tint() {
    if (shown)
        shown->colour =
            currentColorChange ? tint{currentColorChange->whichColor, currentColorChange->alphaValue} : tint{};
}

void picture_colours::show_Filters() {
    if (!shown)
        return;
    // Built anew from the picture's own lights each time, so none is doubled and a removed one
    // vanishes.
    shown->glows = ownGlows;
    for (const auto& [source, filter] : filterList)
        shown->glows.push_back(filter);
}
