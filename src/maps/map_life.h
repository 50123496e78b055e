#pragma once

#include "maps/map_layers.h"
#include "maps/scenery.h"

#include <string>
#include <string_view>

/// A boat in the water: it is no part of the still picture.
bool is_Afloat(const map_canvas& on, const map_source::thing& thing);

/// What turns, smokes, burns and floats on a map: small clips over the finished picture, each in the light of its
/// place.
void add_Life(map_canvas& on);

/// The names of these clips begin with it.
constexpr std::string_view lifePrefix = "life.";
/// The drawing behind such a name.
std::string draw_Life(std::string_view name, const scenery& kit);
