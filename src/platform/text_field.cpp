/*
 * Builds a field from its place in the art, with caret, anchor and focus at their defaults.
 */
#include "platform/text_field.h"

text_field::text_field(const art_item::text_place& place)
    : text(place.text), box(place.box), style(place.style), isInput(place.isInput), isPassword(place.isPassword),
      longest(place.longest) {}
