#include "battle/battle_text.h"

#include "battle/critter.h"
#include "battle/critter_block.h"
#include "platform/library.h"
#include "platform/services.h"
#include "platform/text_field.h"

#include <algorithm>

namespace {
/// Updates before the pop, twice as many for a critical one, and from there to the end.
constexpr int still = 3;
constexpr int flight = 15;

/// The line round the letters is white for dark ones and ink for the rest.
rgb get_Outline(rgb letters) {
    const rgb light = (3 * (letters >> 16) + 6 * (letters >> 8 & 0xFF) + (letters & 0xFF)) / 10;
    return light < 150 ? 0xFFFFFF : 0x33194A;
}
} // namespace

path_effect_simple_text::path_effect_simple_text(critter& who, const std::string& text, int size, rgb colour,
                                                 bool isCrit, bool onPanel)
    : path_effect(who.myLevel, new_Clip("damageText_actual"), (isCrit ? 2 : 1) * still + flight), overPanel(onPanel),
      place(onPanel ? who.myBlock->get_Text_Place() : point{who.x, who.y}), standing(duration - flight) {
    art_item::text_place line;
    line.text = text;
    line.style.size = size;
    line.style.colour = colour;
    line.style.align = text_align::middle;
    line.style.outlineWidth = 4;
    line.style.outlineColour = get_Outline(colour);
    // Wide enough for any letters.
    const double wide = size * (1.0 + static_cast<double>(text.size()));
    line.box = {-wide / 2, -size * 0.75, wide, size * 1.5};
    effectGfx->add_Child(std::make_unique<text_field>(line));
    // A faint shade as large as the text, most of which is digits; it is drawn 100 pixels wide and high.
    clip& shade = effectGfx->get_Clip("bg");
    shade.scaleX = 0.006 * size * static_cast<double>(text.size());
    shade.scaleY = 0.01 * size;
}

void path_effect_simple_text::enter_Field() {
    const auto& looks = get_Services().random_For_Looks;
    const point at = overPanel ? place : myParent->getGlobal(place);
    x = at.x + looks() * 6 - 3;
    y = at.y + looks() * 6 - 3;
    drift = (1 + looks() * 4) * (looks() < 0.5 ? -1 : 1);
}

bool path_effect_simple_text::run() {
    // Whatever comes later, critical ones stay on top.
    if (standing > still)
        get_Holder()->add_Child(*this);
    const int flown = step - standing;
    if (flown >= 0) {
        effectGfx->scaleX = effectGfx->scaleY = 0.5;
        effectGfx->alpha = std::min(7 + flown, 14 - flown) / 10.0;
        x += drift;
        y += flown - 7;
    }
    return path_effect::run();
}
