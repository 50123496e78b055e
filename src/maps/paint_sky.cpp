/*
 * Paints the sky of a scene: a gradient, a sun or a moon with stars, and two rows of hills before
 * them. One table row, picked by land or else by light, sets the colours and the body. All of it
 * is clipped to the strip of map.sky height along the upper edge, so shapes may run past the strip
 * and be cut. A map without sky returns before any dice are rolled.
 */
#include "maps/lands.h"
#include "maps/map_layers.h"

#include <algorithm>
#include <array>
#include <cstdio>

namespace {

struct sky_row {
    /// A light, or a land that has a sky of its own.
    std::string_view name;
    std::string_view high;
    // Also the air that the hills are mixed with, so that they fade towards the horizon colour.
    std::string_view low;
    /// What stands in it: "sun", "moon" or nothing.
    std::string_view body;
};
// Lands and lights share one column of names, so a name must not stand for both.
constexpr sky_row skies[] = {
    {"cave", "33295E", "8474B4", ""},       {"volcano", "5A2E48", "F0945E", ""},
    {"day", "4FA9E8", "E4F6EC", "sun"},     {"morning", "6FB8E8", "FFEFCF", "sun"},
    {"evening", "E88A78", "FFE2A0", "sun"}, {"dusk", "4A48A8", "F4B4A8", "moon"},
    {"night", "2E3A9C", "9C8CE0", "moon"},
};

const sky_row& get_Sky(const map_source& map) {
    const auto of_Land = std::ranges::find(skies, map.land, &sky_row::name);
    // The land wins: a cave at night keeps the cave sky. Otherwise the light must be in the table,
    // since the result is used without a test.
    return of_Land != std::end(skies) ? *of_Land : *std::ranges::find(skies, map.light, &sky_row::name);
}

std::string mix_Hex(std::string_view one, std::string_view other, double part) {
    std::array<char, 8> hex{};
    // Six digits and the closing zero fit into 8, and the padding keeps leading zeros, as in
    // "0000FF".
    std::snprintf(hex.data(), hex.size(), "%06X", mix(read_Hex(one), read_Hex(other), part));
    return hex.data();
}

/// Two rows of hills, the farther one paler.
void paint_Hills(map_canvas& on, std::string_view air) {
    const double left = on.get_Left(), foot = on.layout.get_Horizon();
    for (const double distance : {0.72, 0.42}) {
        // The far row is about 55 high and the near one 32, so the far hills show above the near
        // ones.
        const double high = distance * 76;
        // The outline starts 60 outside the picture and 40 below the horizon, which keeps its
        // rounded corners out of sight.
        line hills{{left - 60, foot + 40}, {left - 60, foot - high * 0.5}};
        // Each turn adds a peak and a dip and moves on by 50 to 110, until the row is 60 past the
        // right edge.
        for (double x = left; x < -left + 60;) {
            const double wide = on.chance.roll(50, 110);
            hills.push_back({x + wide / 2, foot - high * on.chance.roll(0.7, 1.4)});
            hills.push_back({x + wide, foot - high * on.chance.roll(0.3, 0.6)});
            x += wide;
        }
        hills.push_back({-left + 60, foot + 40});
        on.out << "<path fill=\"#" << mix_Hex(get_Hue(on.map.land, "5DAE58"), air, distance) << "\" d=\""
               << draw_Curve(hills) << "\"/>\n";
    }
}

} // namespace

void paint_Sky(map_canvas& on) {
    if (on.map.sky <= 0)
        return;
    const sky_row& sky = get_Sky(on.map);
    const double left = on.get_Left(), top = on.get_Top(), width = on.map.width, height = on.map.sky;
    on.out << "<linearGradient id=\"sky\" x2=\"0\" y2=\"1\"><stop offset=\"0\" stop-color=\"#" << sky.high
           << "\"/><stop offset=\"1\" stop-color=\"#" << sky.low
           << "\"/></linearGradient>\n<clipPath id=\"air\"><rect x=\"" << left << "\" y=\"" << top << "\" width=\""
           << width << "\" height=\"" << height << "\"/></clipPath>\n<g clip-path=\"url(#air)\"><rect x=\"" << left
           << "\" y=\"" << top << "\" width=\"" << width << "\" height=\"" << height << "\" fill=\"url(#sky)\"/>\n";
    // In a sky 800 wide and 200 high the body stands 160 from the left and 72 from the top.
    const point body{left + width * 0.2, top + height * 0.36};
    if (sky.body == "sun") {
        on.out << "<circle cx=\"" << body.x << "\" cy=\"" << body.y
               << "\" r=\"58\" fill=\"#FFF6CF\" fill-opacity=\".3\"/>"
               << "<circle cx=\"" << body.x << "\" cy=\"" << body.y << "\" r=\"34\" fill=\"#FFF6CF\"/>\n";
    } else if (sky.body == "moon") {
        std::string stars;
        for (int i = 0; i < 26; ++i) {
            const double x = on.chance.roll(left, -left), y = on.chance.roll(top, top + height * 0.8);
            // A line of 0.1 with round ends shows as a dot 3.5 wide.
            stars += draw_Line({{x, y}, {x + 0.1, y}});
        }
        on.out.stroke("FFF6CF", 3.5, stars, "stroke-linecap=\"round\"");
        // Two arcs join the same two points, a large one of radius 42 and a flatter return of 37,
        // which leaves a crescent.
        on.out << "<path fill=\"#FFF6CF\" transform=\"translate(" << body.x << ',' << body.y
               << ")\" d=\"M-21-27A42,42 0 1 0 21,27A37,37 0 0 1-21-27z\"/>\n";
    }
    // The hills come last, so that they cover what stands low in the sky.
    paint_Hills(on, sky.low);
    on.out << "</g>\n";
}
