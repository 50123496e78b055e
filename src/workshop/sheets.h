#pragma once

#include <string>

/// Draws the whole cast on contact sheets, a hundred to a picture, into a folder: regular, shiny and shadow ones, and
/// all forms. `kind` "" is regular, "s_" shiny, "ss_" shadow. False when a picture cannot be written.
[[nodiscard]] bool draw_Sheets(const std::string& folder, const std::string& kind, double height,
                               const std::string& frame);

/// Draws all maps on one sheet, each with the name that its file begins with.
[[nodiscard]] bool draw_Maps(const std::string& file, double width);
