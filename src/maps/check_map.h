#pragma once

#include "maps/map_source.h"

#include <string>
#include <vector>

/// What is wrong with the places on a map, one text each: spots on a road, in the water or too close to each other,
/// candies that no path reaches, and things that stand before any of them.
std::vector<std::string> find_Map_Faults(const map_source& map, const scenery& kit);
