/*
 * Paints high ground as rock faces with grass on top: plateaus as closed blocks, cliffs as open
 * lines. Each is built from back to front, first the shadow, then the faces, then dark grass and
 * light grass over it, so the order of the fills decides what hides what. Plateaus take the foot
 * from the layout and the height from the map entry with the same index; cliffs are read from the
 * map alone.
 */
#include "maps/map_layers.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

/// Rock from lit to shaded. Light comes from the upper left: what looks left is bright, what looks right is dark.
constexpr std::array<std::string_view, 4> facets{"B9B0C8", "8F86A8", "7C7197", "5E5480"};

// A greater slope gives a lower index and so a brighter rock. The clamp comes before the cast,
// since a negative number has no valid unsigned value. Even 1.5, slope 1.1 and wander 0.8 give
// -0.4 to 1.2, so facet 0 or 1.
std::size_t pick_Facet(double even, double slope, double wander, dice& chance) {
    return static_cast<std::size_t>(std::clamp(even - slope + chance.roll(-wander, wander), 0.0, 3.0));
}

/// Grass that hangs over the edge between two places.
std::string draw_Lip(point from, point to, double above, double off, double hang) {
    // The curve goes only half way to its control point, so its middle lies (hang - off) / 2 below
    // the edge. With off 0 and hang 12 that is 6; with 3 and 3 it just touches the edge.
    std::ostringstream lip;
    lip << 'M' << from.x << ',' << from.y - above << 'L' << from.x << ',' << from.y - off << 'Q' << (from.x + to.x) / 2
        << ',' << (from.y + to.y) / 2 + hang << ' ' << to.x << ',' << to.y - off << 'L' << to.x << ',' << to.y - above
        << 'z';
    return std::move(lip).str();
}

void paint_Plateau(map_canvas& on, const line& foot, double height) {
    const point up{0, -height};
    on.out.shade(draw_Line(foot, {height * 0.5, height * 0.3}) + 'z');
    on.out.fill("5E5480", draw_Line(foot) + 'z');
    // The sides that look to the front show their rock.
    std::vector<std::pair<point, point>> fronts;
    for (std::size_t i = 0; i < foot.size(); ++i) {
        const point a = foot[i], b = foot[(i + 1) % foot.size()];
        const point middle = (a + b) * 0.5;
        // As y grows downwards, an edge with the inside just below it is at the back and hidden by
        // the top. This holds whichever way round the foot is drawn.
        if (is_Inside(middle + point{0, 1.5}, foot))
            continue;
        fronts.emplace_back(a, b);
        // The sign makes the result the same from either end: from 0,0 to 40,20 or back, it is
        // 0.5. The divisor of at least 2 keeps steep edges from dividing by zero.
        const double slope = (b.x > a.x ? 1 : -1) * (b.y - a.y) / std::max(2.0, std::abs(b.x - a.x));
        const std::size_t shade = pick_Facet(1.5, slope * 1.1, 0.8, on.chance);
        const point low = middle + point{on.chance.roll(-4, 4), 0};
        on.out.fill(facets[shade], draw_Line({a + up, b + up, b, a}) + 'z');
        // One more crack in every other face.
        if (i % 2 == 0)
            on.out.fill(facets[std::min<std::size_t>(shade + 1, 3)], draw_Line({middle + up, b + up, b, low}) + 'z');
    }
    // The top is the foot moved up by the height. It must follow the faces and precede the lips
    // that hang over them.
    on.out.fill("9FD869", draw_Line(foot, up) + 'z');
    std::string dark, light;
    for (std::size_t i = 0; i < fronts.size(); ++i) {
        const point a = fronts[i].first + up, b = fronts[i].second + up;
        dark += draw_Lip(a, b, 6, 0, 12 + 6 * std::sin(static_cast<double>(i) * 2.1));
        light += draw_Lip(a, b, 10, 3, 3);
    }
    on.out.fill("4F9E55", dark);
    on.out.fill("9FDB72", light);
}

} // namespace

void paint_Plateaus(map_canvas& on) {
    for (std::size_t i = 0; i < on.layout.feet.size(); ++i)
        paint_Plateau(on, on.layout.feet[i], on.map.plateaus[i].height);
}

void paint_Cliffs(map_canvas& on) {
    dice& chance = on.chance;
    for (const line& foot : on.map.cliffs) {
        const line edge = bend(foot, 30, 24);
        line lip, high;
        for (const point& p : edge) {
            const double x = chance.roll(-2, 2);
            const double y = -36 + chance.roll(-3, 3);
            lip.push_back(p + point{x, y});
            high.push_back(lip.back() + point{0, -9});
        }
        // The shadow runs out along the shifted edge and returns straight from the last point to
        // the first, so the edge must not be empty.
        line shadow{edge.front()};
        for (const point& p : edge)
            shadow.push_back(p + point{18, 12});
        shadow.push_back(edge.back());
        on.out.shade(draw_Line(shadow) + 'z');
        for (std::size_t i = 0; i + 1 < edge.size(); ++i) {
            const double slope = (edge[i + 1].y - edge[i].y) / std::max(1.0, std::abs(edge[i + 1].x - edge[i].x));
            // Each face reaches half a unit under the next, so that no hairline shows between
            // them.
            const point seam{0.5, 0};
            on.out.fill(facets[pick_Facet(1.6, slope * 1.2, 0.9, chance)],
                        draw_Line({lip[i], lip[i + 1] + seam, edge[i + 1] + seam, edge[i]}) + 'z');
        }
        std::ostringstream grass;
        grass << 'M' << high.front().x << ',' << high.front().y - 6;
        for (const point& p : high)
            grass << 'L' << p.x << ',' << p.y - 4;
        // Back from right to left in relative curves, each starting where the last one ended.
        // Between level points a tuft sags half of 15 to 21, so 7.5 to 10.5.
        for (std::size_t i = high.size() - 1; i > 0; --i)
            grass << 'q' << (high[i - 1].x - high[i].x) / 2 << ',' << 15 + chance.roll(0, 6) << ' '
                  << high[i - 1].x - high[i].x << ',' << high[i - 1].y - high[i].y;
        on.out.fill("4F9E55", grass.str() + 'z');
        line shine = high;
        // Counts down to 0 inclusive without an unsigned index passing below it. The strip is 7 to
        // 17 thick.
        for (std::size_t i = high.size(); i-- > 0;)
            shine.push_back(high[i] - point{0, 12 + 5 * std::sin(static_cast<double>(i) * 1.3)});
        on.out.fill("9FDB72", draw_Line(shine) + 'z');
    }
}
