#pragma once

#include "platform/clip.h"

#include <string>

/// All that is drawn, also where it reaches out of the bodies that the rules know.
rect get_Drawn_Bounds(const clip& shown, const matrix& place = {});

/// Draws one picture of a clip into a PNG file, `scale` pixels for each of its units; false when that fails.
/// The part that is drawn is given in the clip's own coordinates.
bool write_Shot(const clip& what, const rect& part, double scale, const std::string& file, rgb ground);

/// Shows any clip of the game by its name, on a frame by number or label.
bool show_Clip(const std::string& name, const std::string& frame, double scale, const std::string& file);
