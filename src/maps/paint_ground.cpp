/*
 * Writes the lowest layers of the map as SVG: a meadow with light and dark swells, pieces of other
 * ground, and then the waters. Outlines come from the layout while kind and width come from the
 * map, matched by index, so both lists must keep the same order. Uneven shapes draw on the shared
 * dice in on.chance, so one roll more or less changes what is rolled after it.
 */
#include "maps/map_layers.h"

#include <cmath>
#include <numbers>

namespace {

/// An uneven round shape; `roll` says how far each corner reaches.
template <class roller>
line grow_Round(point middle, double wide, double high, int corners, roller roll) {
    line shape;
    for (int k = 0; k < corners; ++k) {
        const double turn = 2 * std::numbers::pi * k / corners;
        // Width and height have a factor each, so a corner stays on its ray only if the roller
        // returns the same number twice.
        const point reach = roll();
        shape.push_back(middle + point{std::cos(turn) * wide * reach.x, std::sin(turn) * high * reach.y});
    }
    return shape;
}

void paint_Shoal(map_canvas& on, const rect& water) {
    const point middle = water.middle() + point{-water.width * 0.06, water.height * 0.08};
    const auto roll = [&on] {
        const double x = on.chance.roll(0.7, 1.2);
        const double y = on.chance.roll(0.7, 1.2);
        return point{x, y};
    };
    // In a box 200 by 100 the patches reach about 66 by 23 and 32 by 11. The inner one reaches at
    // most 0.16 * 1.2 = 0.192, less than the least 0.33 * 0.7 = 0.231 of the outer, so its corners
    // stay nearer the middle.
    for (const double size : {0.33, 0.16})
        on.out.fill(size > 0.3 ? "5BBFE0" : "74CFE4",
                    draw_Curve(grow_Round(middle, water.width * size, water.height * size * 0.7, 11, roll)));
}

void paint_Ripples(map_canvas& on, const line& shore, const rect& box) {
    std::ostringstream ripples;
    ripples.precision(1);
    // A bare move draws nothing, but keeps the path data valid when no ripple fits.
    ripples << std::fixed << "M0,0";
    const int count = static_cast<int>(box.width * box.height / 1500) + 3;
    for (int k = 0; k < count; ++k) {
        const double x = on.chance.roll(box.x, box.right());
        const double y = on.chance.roll(box.y + 18, box.bottom());
        const point p{x, y};
        // The test 18 higher keeps ripples off the bank and the dark strip, which end 14 below the
        // upper shore. The test 16 to the right covers the longest stroke of 15.
        if (is_Inside(p, shore) && is_Inside(p + point{0, -18}, shore) && is_Inside(p + point{16, 0}, shore))
            ripples << 'M' << p.x << ',' << p.y << 'h' << on.chance.roll(5, 15);
    }
    on.out.stroke("D6F7F2", 2.5, ripples.str(), "stroke-linecap=\"round\"");
}

} // namespace

void paint_Ground(map_canvas& on) {
    const map_source& map = on.map;
    std::ostringstream all;
    all << 'M' << on.get_Left() << ',' << on.get_Top() << 'h' << map.width << 'v' << map.height << 'h' << -map.width
        << 'z';
    on.out.fill("8ECF63", all.str());
    const auto roll = [&on] {
        const double reach = on.chance.roll(0.65, 1.2);
        return point{reach, reach};
    };
    // A map of 800 by 580 gives 11 + 3 = 14, so 14 light and 14 dark swells in turn.
    const int swells = static_cast<int>(map.width * map.height / 42000) + 3;
    for (int i = 0; i < 2 * swells; ++i) {
        const point middle = on.roll_Place();
        const double wide = on.chance.roll(60, 150);
        on.out.fill(i % 2 ? "80C65F" : "9FD869", draw_Curve(grow_Round(middle, wide, wide * 0.42, 9, roll)));
    }
    for (std::size_t i = 0; i < map.grounds.size(); ++i) {
        const std::string shape = draw_Line(on.layout.grounds[i]) + 'z';
        on.out << "<path fill=\"#17505C\" fill-opacity=\".3\" transform=\"translate(1,5)\" d=\"" << shape << "\"/>\n"
               << "<path fill=\"url(#g_" << map.grounds[i].kind << ")\" d=\"" << shape << "\"/>\n";
    }
}

void paint_Waters(map_canvas& on) {
    if (on.layout.shores.empty())
        return;
    std::vector<std::string> shores;
    for (const line& shore : on.layout.shores)
        shores.push_back(draw_Curve(shore));
    // Layer by layer for all waters together, so that a river runs into its pond without a seam.
    on.out << "<clipPath id=\"water\">";
    for (const std::string& shore : shores)
        on.out << "<path d=\"" << shore << "\"/>";
    on.out << "</clipPath>\n";
    for (const std::string& shore : shores)
        on.out.fill("8A5F5A", shore);
    on.out << "<g clip-path=\"url(#water)\">\n";
    // The shifted copies leave strips along the upper shore: 8 of bank, then 6 of deep water, then
    // the surface. The clip cuts off what they push out below.
    for (const std::string& shore : shores)
        on.out.fill("2B86BC", shore, "transform=\"translate(0,8)\"");
    for (const std::string& shore : shores)
        on.out.fill("45AFD8", shore, "transform=\"translate(0,14)\"");
    for (std::size_t i = 0; i < shores.size(); ++i) {
        const rect box = get_Box(on.layout.shores[i]);
        // Width 0 means a closed shore, a pond; a river gets no shoal.
        if (on.map.waters[i].width == 0)
            paint_Shoal(on, box);
        paint_Ripples(on, on.layout.shores[i], box);
    }
    on.out << "</g>\n";
}
