#pragma once

#include "maps/map_source.h"
#include "maps/scenery.h"

#include <string>

/// Turns a map into a finished picture with its walk points, spots and candies: an SVG drawing like those in
/// assets/art.
std::string paint_Map(const map_source& map, const scenery& kit);
