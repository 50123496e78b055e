#pragma once

#include "platform/drawing.h"

#include <array>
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

std::vector<std::string> split_Words(std::string_view text);
rgb mix(rgb a, rgb b, double t);
palette get_Palette(const design& how, variant which);

/// Shapes, parts, faces and colours that all creatures are made of, from assets/data/creature-parts.txt.
class kit {
public:
    static const kit& get();

    const std::string& find(std::string_view section, std::string_view name) const;
    const std::map<std::string, std::string, std::less<>>& get_Section(std::string_view name) const;
    /// A flat shape: points across and along it.
    const std::vector<point>& get_Cutout(std::string_view name) const;
    /// The first of the words that names an entry of the section, or the usual one.
    std::string pick(std::string_view section, const std::vector<std::string>& words,
                     std::string_view usual = {}) const;

    /// One shape of an eye, in a box of 24 by 24.
    struct eye_shape {
        outline line;
        /// Keys of colours: i eye, k ink, m main, w white; 0 for none.
        char fill = 0;
        char stroke = 0;
        double width = 1;
        double alpha = 1;
        /// Moves to the lit side by this much.
        double toLight = 0;
    };
    const std::vector<eye_shape>& get_Eye(std::string_view name) const;

private:
    kit();
    std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>> sections;
    std::map<std::string, std::vector<point>, std::less<>> cutouts;
    std::map<std::string, std::vector<eye_shape>, std::less<>> eyes;
};

} // namespace painting
