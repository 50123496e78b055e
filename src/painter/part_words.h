#pragma once

#include "painter/creature.h"

#include <string>
#include <string_view>
#include <vector>

// How the entries of creature-parts.txt are read.

namespace painting {

/// Numbers parted by commas.
std::vector<double> read_Numbers(const std::string& text);
/// Pieces of an entry, parted by " ; " or " + ".
std::vector<std::string> split_At(std::string_view text, std::string_view between);
/// Solids from text in units of R round a place; `side` -1 mirrors them, k grows them from their root.
std::vector<solid> read_Solids(const std::string& text, place from, double R, int side = 1, double k = 1,
                               place root = {});
/// An oval on a ball.
mark make_Patch(const std::string& fill, const solid& on, double azimuth, double elevation, double width,
                double height);

} // namespace painting
