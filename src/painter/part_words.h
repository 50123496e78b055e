#pragma once

#include "painter/creature.h"
#include "painter/kit.h"

#include <string>
#include <vector>

namespace painting {

/// Solids in units of R round a place; `side` -1 mirrors them, k grows them from their root.
std::vector<solid> make_Solids(const std::vector<solid_row>& rows, place from, double R, int side = 1, double k = 1,
                               place root = {});
/// An oval on a ball.
mark make_Patch(const std::string& fill, const solid& on, double azimuth, double elevation, double width,
                double height);

} // namespace painting
