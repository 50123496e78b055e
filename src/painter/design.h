#pragma once

#include "platform/drawing.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace painting {

/// The row that says how a species looks; docs/looks.md explains the columns.
struct design {
    int stage = 1;
    std::string plan = "blob";
    std::vector<int> types;
    std::string coat = "a";
    /// Girth, head and limbs, 5 being usual and each step a tenth.
    std::string build = "555";
    std::vector<std::string> parts;
    std::vector<std::string> pattern;
    std::vector<std::string> face;
    /// How high it stands on the map; its line gets thinner the higher it is.
    double px = 60;

    /// Grown beyond its last stage for a while.
    bool isMega = false;
    /// The type that it is charged with, or 0.
    int charge = 0;
};

enum class variant { regular, shiny, shadow };

/// The colours of one creature. Everything is mixed from its main, soft and accent colour: no pure black, no grey
/// shadow.
struct palette {
    std::map<std::string, rgb, std::less<>> colours;
    rgb operator[](std::string_view name) const;
};

/// True for the name of a colour that every palette has.
bool is_Colour(std::string_view name);

std::vector<std::string> split_Words(std::string_view text);
/// The faces of a row, which are parted by commas.
std::vector<std::string_view> split_Faces(std::string_view text);
palette get_Palette(const design& how, variant which);

} // namespace painting
