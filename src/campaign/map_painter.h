#pragma once

#include "campaign/map_source.h"

#include <string>

/// Turns a map into a finished picture with its walk points, spots and candies: an SVG drawing like those in
/// assets/art. `scenery` is the text of assets/maps/scenery.svg, which holds the drawings of trees, spots and all other
/// things.
std::string paint_Map(const map_source& map, const std::string& scenery);

/// True when there are colours for such a land.
bool is_Land(const std::string& name);
