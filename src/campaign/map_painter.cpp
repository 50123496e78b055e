/*
 * Paints a map as one SVG text, from the ground up to the marks that the level looks for by name.
 * The constructor first turns paths and waters into the outlines of roads and shores; paint then
 * writes layer after layer into one stream, where later things cover earlier ones. Plants and
 * small marks ask get_Room for free ground. Everything random comes from one dice, so a draw that
 * is added or moved changes whatever is drawn after it. The origin is the middle of the map, and y
 * grows downwards.
 */
#include "campaign/map_painter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>
#include <sstream>
#include <utility>

namespace {

using line = std::vector<point>;

// Half the width: a road is 48 wide before its edges wander. get_Room and mark_Gate measure with
// the same value.
constexpr double roadHalf = 24;
/// Trodden ground for those who stand and fight: flat, unlike all other things.
constexpr std::string_view arena = "arena";
// The radius that get_Room keeps free around an arena of scale 1; it grows with the scale of the
// ring.
constexpr double arenaHalf = 64;

/// Colours of the meadow and what they become in other lands: one table, so that every drawing changes its land at
/// once.
using colour_change = std::pair<std::string_view, std::string_view>;
// The first colour of a pair is looked for, the second takes its place. The result of one pair
// must not be the first colour of a later pair in the same land: begin runs the pairs over the
// text in turn and would change it twice, while get_Hue stops at the first match.
const std::map<std::string, std::vector<colour_change>, std::less<>> lands = {
    {"meadow", {}},
    {"shore",
     {{"8ECF63", "F2DCA2"},
      {"9FD869", "F9EBC0"},
      {"80C65F", "E9CC8E"},
      {"5DAE58", "8DB870"},
      {"B4E374", "D6E79A"},
      {"62B158", "C3B071"},
      {"A5765A", "B98A66"},
      {"E6C389", "EFC084"},
      {"F5DDAA", "F9D9A4"},
      {"4F9E55", "CFAE74"},
      {"9FDB72", "F6E4B4"},
      {"B7E67C", "FDF1CF"}}},
    {"snow",
     {{"8ECF63", "E4EEF8"},
      {"9FD869", "F6FAFE"},
      {"80C65F", "CFDFF0"},
      {"5DAE58", "9FBFD8"},
      {"B4E374", "FFFFFF"},
      {"62B158", "A9C4DC"},
      {"1F7467", "2F6E86"},
      {"35995F", "6FA9BE"},
      {"72C455", "D5E9F4"},
      {"BDE56B", "FFFFFF"},
      {"1C6A66", "2B6480"},
      {"37A067", "7FB4C6"},
      {"8FD45F", "FFFFFF"},
      {"A5765A", "8B80A8"},
      {"E6C389", "BDB4D4"},
      {"F5DDAA", "D9D2E8"},
      {"4F9E55", "A7C3DC"},
      {"9FDB72", "EFF6FC"},
      {"B7E67C", "FFFFFF"}}},
    {"cave",
     {{"8ECF63", "75679A"},
      {"9FD869", "8374A8"},
      {"80C65F", "695B8C"},
      {"5DAE58", "5E8F9E"},
      {"B4E374", "9FE3D8"},
      {"62B158", "8B7DB2"},
      {"1F7467", "3A3266"},
      {"35995F", "5A4E94"},
      {"72C455", "8A7BC8"},
      {"BDE56B", "C8B9F6"},
      {"1C6A66", "3A3266"},
      {"37A067", "6A5CA6"},
      {"8FD45F", "B9A9EE"},
      {"A5765A", "463A68"},
      {"E6C389", "A596C2"},
      {"F5DDAA", "BEB0D6"},
      {"4F9E55", "564A80"},
      {"9FDB72", "8F80B4"},
      {"B7E67C", "A394C6"}}},
    {"volcano",
     {{"8ECF63", "8C5A5E"}, {"9FD869", "9C6864"}, {"80C65F", "784A54"}, {"5DAE58", "B0604A"}, {"B4E374", "FFB45E"},
      {"62B158", "A8706A"}, {"1F7467", "4C3040"}, {"35995F", "7C4648"}, {"72C455", "B8644A"}, {"BDE56B", "FFB45E"},
      {"1C6A66", "4C3040"}, {"37A067", "84504C"}, {"8FD45F", "E0844E"}, {"A5765A", "4A2E3E"}, {"E6C389", "C4957C"},
      {"F5DDAA", "DDB294"}, {"4F9E55", "5E3A46"}, {"9FDB72", "A8746C"}, {"B7E67C", "BC8678"}, {"2B86BC", "C23A1C"},
      {"45AFD8", "F5752E"}, {"74CFE4", "FFC85A"}, {"5BBFE0", "FF9638"}, {"D6F7F2", "FFF0A8"}, {"8A5F5A", "3C2436"}}},
    {"town",
     {{"8ECF63", "A9CF7E"},
      {"9FD869", "B9DA8A"},
      {"80C65F", "9AC276"},
      {"A5765A", "85749A"},
      {"E6C389", "D3C8DC"},
      {"F5DDAA", "E8E0EC"},
      {"B68C66", "9C8CAE"}}},
};

/// For looks alone: the same seed gives the same meadow on every machine, whatever the rules draw.
class dice {
public:
    // The multiplication spreads seeds that lie close together and may wrap. The added number
    // gives seed 0 a state other than 0, which the shifts in roll could never leave.
    explicit dice(unsigned seed) : state(seed * 2654435761u + 12345) {}
    // Moves the state on by three shifts and scales it, so from can be reached or nearly reached
    // while to is not: roll(1, 5) cast to int gives 1 to 4.
    double roll(double from, double to) {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return from + (to - from) * (state / 4294967296.0);
    }

private:
    std::uint32_t state;
};

point operator+(point a, point b) {
    return {a.x + b.x, a.y + b.y};
}
point operator-(point a, point b) {
    return {a.x - b.x, a.y - b.y};
}
point operator*(point a, double f) {
    return {a.x * f, a.y * f};
}
double length(point a) {
    return std::hypot(a.x, a.y);
}

double distance(point p, point from, point to) {
    const point along = to - from;
    const double size = along.x * along.x + along.y * along.y;
    const point off = p - from;
    // Where the nearest point lies on the segment, from 0 to 1. For a segment from 0,0 to 10,0 and
    // the point 13,4 the raw value is 1.3; it is held at 1, and the distance to 10,0 is 5. A
    // segment without length counts as its first point.
    const double part = size > 0 ? std::clamp((off.x * along.x + off.y * along.y) / size, 0.0, 1.0) : 0;
    return length(off - along * part);
}

double distance(point p, const line& way) {
    // Also the answer for a line with fewer than two points, which has no segment: far away from
    // everything.
    double least = 1e9;
    for (std::size_t i = 0; i + 1 < way.size(); ++i)
        least = std::min(least, distance(p, way[i], way[i + 1]));
    return least;
}

bool is_Inside(point p, const line& shore) {
    bool inside = false;
    // Counts how often a ray to the right of the point crosses the outline; an odd number means
    // inside. j begins at the last point, so the closing side is included without repeating the
    // first point.
    for (std::size_t i = 0, j = shore.size() - 1; i < shore.size(); j = i++) {
        // One end must be above p.y and the other not. That leaves out level sides, whose height
        // of 0 would otherwise be the divisor below, and counts a corner shared by two sides once.
        if ((shore[i].y > p.y) != (shore[j].y > p.y) &&
            p.x < (shore[j].x - shore[i].x) * (p.y - shore[i].y) / (shore[j].y - shore[i].y) + shore[i].x)
            inside = !inside;
    }
    return inside;
}

/// A soft curve through the middles of the sides of a closed line.
std::string close_Curve(const line& points) {
    std::ostringstream d;
    d.precision(1);
    d << std::fixed;
    const std::size_t n = points.size();
    const auto middle = [&](std::size_t i) { return (points[i % n] + points[(i + 1) % n]) * 0.5; };
    // Starts in the middle of the side from the last point to the first and returns there with the
    // last bend. The given points only pull the curve and are in general not touched by it. At
    // least one point is needed, as the index is taken modulo n.
    d << 'M' << middle(n - 1).x << ',' << middle(n - 1).y;
    for (std::size_t i = 0; i < n; ++i)
        d << 'Q' << points[i].x << ',' << points[i].y << ' ' << middle(i).x << ',' << middle(i).y;
    d << 'z';
    return d.str();
}

/// Corners become bends, and the line gets a point every few steps.
line bend(const line& corners, double radius, double step) {
    line out;
    // Writes the points from the start up to, but not including, the end, because the next piece
    // begins with that one. A length of 100 at a step of 14 gives 7 parts.
    const auto walk = [&out, step](point from, point to) {
        const int parts = std::max(1, static_cast<int>(length(to - from) / step));
        for (int i = 0; i < parts; ++i)
            out.push_back(from + (to - from) * (1.0 * i / parts));
    };
    point last = corners.front();
    for (std::size_t i = 1; i + 1 < corners.size(); ++i) {
        const point in = corners[i] - corners[i - 1];
        const point on = corners[i + 1] - corners[i];
        // No bend takes more than half of a side, so the bends at both ends of a short side meet
        // at most in its middle. Neighbouring corners must differ, or the lengths below divide by
        // 0.
        const double r = std::min({radius, length(in) / 2, length(on) / 2});
        const point from = corners[i] - in * (r / length(in));
        const point to = corners[i] + on * (r / length(on));
        walk(last, from);
        for (int k = 0; k < 4; ++k) {
            const double t = k / 4.0;
            // A quadratic curve from one cut to the other, pulled by the corner, at t = 0, 0.25,
            // 0.5 and 0.75. The point at t = 1 is the first one of the next walk.
            out.push_back((from * (1 - t) + corners[i] * t) * (1 - t) + (corners[i] * (1 - t) + to * t) * t);
        }
        last = to;
    }
    walk(last, corners.back());
    out.push_back(corners.back());
    return out;
}

/// The outline of a way: both sides at half the width, wandering a little.
line widen(const line& way, double half, double wander, dice& chance, double taper = 0) {
    line left, right;
    double sway = 0;
    for (std::size_t i = 0; i < way.size(); ++i) {
        // The direction comes from the neighbours on both sides, at the ends from the one there
        // is. This turns the sides evenly through a bend.
        const point along = way[std::min(i + 1, way.size() - 1)] - way[i == 0 ? 0 : i - 1];
        const double size = std::max(length(along), 0.001);
        const point side{-along.y / size, along.x / size};
        // The ends of a brush stroke run out.
        const double part = 1.0 * i / (way.size() - 1);
        // With a taper of 0.3 the width grows over the first 30 percent and shrinks over the last:
        // at 0.15 it is half, at the ends 0. Without a taper it stays whole.
        const double thin = taper > 0 ? std::min(1.0, std::min(part, 1 - part) / taper) : 1;
        // Each step keeps 0.6 of the last sway, so the left edge swings slowly instead of
        // trembling. It stays below 1.75 times wander: 0.7 / (1 - 0.6). The right edge draws
        // afresh each time and moves by at most half of wander.
        sway = 0.6 * sway + chance.roll(-wander, wander) * 0.7;
        left.push_back(way[i] + side * (half * thin + sway * thin));
        right.push_back(way[i] - side * (half * thin + chance.roll(-wander, wander) * 0.5 * thin));
    }
    // The right side is added backwards, so that the outline runs around the way once.
    left.insert(left.end(), right.rbegin(), right.rend());
    return left;
}

// Good for one picture: paint adds to the stream and to nothing else that could be reset. The map
// and the scenery are held by reference and have to outlive the painter.
class painter {
public:
    painter(const map_source& source, const std::string& scenery)
        : map(source), kit(scenery), chance(source.seed), left(-source.width / 2), top(-source.height / 2) {
        // One decimal for all coordinates keeps the text short. A method that needs more has to
        // set it back, as use does.
        out.precision(1);
        out << std::fixed;
        for (const map_source::path& path : map.paths) {
            if (path.hasRoad)
                roads.push_back(bend(run_On(path), 26, 14));
        }
        // A width above 0 means the middle line of a river, which is widened; otherwise the line
        // is the outline itself. There is one shore for each water, in the same order, and
        // paint_Water relies on that when it looks up the width by index.
        for (const map_source::water& water : map.waters)
            shores.push_back(water.width > 0 ? widen(bend(water.line, 60, 18), water.width / 2, 7, chance)
                                             : water.line);
    }

    // The order is the order of covering. It also carries data: plant has to run before
    // paint_Light, which looks for the cottages that it leaves in planted.
    std::string paint() {
        begin();
        paint_Ground();
        paint_Water();
        paint_Roads();
        // Arenas lie flat on the ground, so they are painted before cliffs and plants; plant
        // leaves them out when it draws the other things.
        for (const map_source::thing& ring : map.things) {
            if (ring.kind == arena)
                use(ring.kind, ring.at, ring.scale);
        }
        paint_Cliffs();
        strew();
        plant();
        paint_Light();
        paint_Entrances();
        paint_Cloths();
        for (const map_source::spot& spot : map.spots)
            use(get_Base(spot.type), spot.at, 1, get_Colour(spot.type));
        // Closes the group that is clipped to the picture, so the marks that follow are not cut at
        // its edge.
        out << "</g>\n";
        add_Play_Marks();
        out << "</svg>\n";
        return out.str();
    }

private:
    /// The road goes on over the edge of the picture where a path begins or ends near it.
    line run_On(const map_source::path& path) const {
        line points = path.get_Points();
        const auto extend = [this](point& end, point from) {
            const point along = end - from;
            const double size = length(along);
            // On a map 800 wide, an end at x = -390 is less than 30 from the edge. If the path
            // comes level from x = -300, the end moves 70 further out to -460, and the rounded end
            // of the road lies outside the picture. Ends deeper inside stay where they are.
            if (!is_Inside_Map(end, 30) && size > 0)
                end = end + along * (70 / size);
        };
        extend(points.front(), points[1]);
        extend(points.back(), points[points.size() - 2]);
        return points;
    }

    bool is_Inside_Map(point p, double margin) const {
        // With a positive margin the border strip of that width counts as outside, with 0 only
        // what is beyond the edge or on it.
        return std::abs(p.x) < map.width / 2 - margin && std::abs(p.y) < map.height / 2 - margin;
    }

    /// How far a place is from everything that must stay free; below 0 on the road or in the water.
    double get_Room(point p) const {
        // The smallest distance wins. Each kind of thing has its own free strip taken off, so one
        // number can be compared with the size of a plant: 34 around a spot, 40 around a candy, 14
        // along the foot of a cliff.
        double room = 1e9;
        for (const line& road : roads)
            room = std::min(room, distance(p, road) - roadHalf);
        for (const line& shore : shores) {
            line closed = shore;
            // distance takes a line as open, so the first point is repeated to include the closing
            // side. is_Inside closes the outline itself and gets the shore as it is.
            closed.push_back(shore.front());
            const double off = distance(p, closed);
            room = std::min(room, is_Inside(p, shore) ? -off : off);
        }
        for (const map_source::spot& spot : map.spots)
            room = std::min(room, length(p - spot.at) - 34);
        for (const point& candy : map.candies)
            room = std::min(room, length(p - candy) - 40);
        for (const auto& cliff : map.cliffs)
            room = std::min(room, distance(p, cliff) - 14);
        for (const map_source::thing& ring : map.things) {
            if (ring.kind == arena)
                room = std::min(room, length(p - ring.at) - arenaHalf * ring.scale);
        }
        return room;
    }

    void use(std::string_view what, point at, double scale = 1, std::string_view colour = {}) {
        out << "<use xlink:href=\"#" << what << "\" transform=\"translate(" << at.x << ',' << at.y << ')';
        if (scale != 1) {
            // One decimal is too coarse for a scale: 0.85 would lose its last digit. The precision
            // goes back to 1 at once, because all coordinates share the stream.
            out.precision(2);
            out << " scale(" << scale << ')';
            out.precision(1);
        }
        out << '"';
        if (!colour.empty())
            out << " color=\"" << colour << '"';
        out << "/>\n";
    }

    void begin() {
        // Takes the part of the scenery from its style element to the end of its definitions, the
        // 7 being the length of the closing tag. Both must be in the text; without the first,
        // substr throws.
        std::string defs = kit.substr(kit.find("<style>"));
        defs = defs.substr(0, defs.find("</defs>") + 7);
        // Recolours the copied definitions, while get_Hue does the same for colours written by the
        // painter. The land has to be in the table, since the result of the search is used
        // untested; is_Land answers that.
        for (const auto& [from, to] : lands.find(map.land)->second) {
            // Goes on behind the text just put in, so a replacement is not searched again for the
            // same colour.
            for (std::size_t at = 0; (at = defs.find(from, at)) != std::string::npos; at += to.size())
                defs.replace(at, from.size(), to);
        }
        out << "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" width=\""
            << map.width << "\" height=\"" << map.height << "\" viewBox=\"" << left << ' ' << top << ' ' << map.width
            << ' ' << map.height << "\" data-body=\"" << left << ' ' << top << ' ' << map.width << ' ' << map.height
            << "\">\n"
            << defs << "\n<clipPath id=\"picture\"><rect x=\"" << left << "\" y=\"" << top << "\" width=\"" << map.width
            << "\" height=\"" << map.height << "\"/></clipPath>\n<g clip-path=\"url(#picture)\">\n";
    }

    std::string_view get_Hue(std::string_view meadow) const {
        for (const auto& [from, to] : lands.find(map.land)->second) {
            if (from == meadow)
                return to;
        }
        // A colour that the land does not list stays as it is, so in the meadow, whose list is
        // empty, nothing changes.
        return meadow;
    }

    void fill(std::string_view colour, const std::string& path, std::string_view more = {}) {
        out << "<path fill=\"#" << get_Hue(colour) << "\" " << more << " d=\"" << path << "\"/>\n";
    }

    void paint_Ground() {
        out << "<rect x=\"" << left << "\" y=\"" << top << "\" width=\"" << map.width << "\" height=\"" << map.height
            << "\" fill=\"#" << get_Hue("8ECF63") << "\"/>\n";
        // A map of 1200 by 700 gives 20 + 3 = 23, and so 46 patches, by turns dark and light.
        const int swells = static_cast<int>(map.width * map.height / 42000) + 3;
        for (int i = 0; i < 2 * swells; ++i) {
            // The braces fix the order of the two draws, x before y. As arguments in round
            // brackets their order would be open, and one seed could give different pictures.
            const point middle{chance.roll(left, -left), chance.roll(top, -top)};
            const double wide = chance.roll(60, 150);
            line swell;
            const int corners = 9;
            for (int k = 0; k < corners; ++k) {
                const double turn = 2 * std::numbers::pi * k / corners;
                const double reach = chance.roll(0.65, 1.2);
                // Points on an ellipse 0.42 as high as it is wide, each pulled in or pushed out by
                // its own reach, so that no patch is regular.
                swell.push_back(middle + point{std::cos(turn) * wide * reach, std::sin(turn) * wide * 0.42 * reach});
            }
            fill(i % 2 ? "80C65F" : "9FD869", close_Curve(swell));
        }
    }

    void paint_Water() {
        if (shores.empty())
            return;
        // Layer by layer for all waters together, so that a river runs into its pond without a seam.
        out << "<clipPath id=\"water\">";
        for (const line& shore : shores)
            out << "<path d=\"" << close_Curve(shore) << "\"/>";
        out << "</clipPath>\n";
        for (const line& shore : shores)
            fill("8A5F5A", close_Curve(shore));
        out << "<g clip-path=\"url(#water)\">\n";
        // The blue layers are moved down by 8 and 14 but clipped to the unmoved shore, so strips
        // of the bank and of the darker water stay visible along the upper edge.
        for (const line& shore : shores)
            fill("2B86BC", close_Curve(shore), "transform=\"translate(0,8)\"");
        for (const line& shore : shores)
            fill("45AFD8", close_Curve(shore), "transform=\"translate(0,14)\"");
        for (std::size_t i = 0; i < shores.size(); ++i) {
            // The box around the shore, grown point by point from the first one; ripples are
            // thrown inside it.
            rect box{shores[i][0].x, shores[i][0].y, 1, 1};
            for (const point& p : shores[i])
                box = box.joined({p.x, p.y, 1, 1});
            // Only waters given by their outline get a shoal; a river has a width.
            if (map.waters[i].width == 0)
                paint_Shoal(box);
            // The opening move to 0,0 draws nothing and keeps the path valid when no ripple passes
            // the test.
            out << "<path fill=\"none\" stroke=\"#" << get_Hue("D6F7F2")
                << "\" stroke-width=\"2.5\" stroke-linecap=\"round\" d=\"M0,0";
            // A box of 300 by 200 gives 43 tries, of which those that miss the water are dropped.
            const int ripples = static_cast<int>(box.width * box.height / 1500) + 3;
            for (int k = 0; k < ripples; ++k) {
                const point p{chance.roll(box.x, box.right()), chance.roll(box.y + 18, box.bottom())};
                // Tests the start, a point 18 above it and one 16 to the right. As a ripple is
                // less than 15 long, it keeps away from the upper bank and ends before the right
                // one.
                if (is_Inside(p, shores[i]) && is_Inside(p + point{0, -18}, shores[i]) &&
                    is_Inside(p + point{16, 0}, shores[i]))
                    out << 'M' << p.x << ',' << p.y << 'h' << chance.roll(5, 15);
            }
            out << "\"/>\n";
        }
        out << "</g>\n";
    }

    void paint_Shoal(const rect& water) {
        // A little left of the middle and below it, by shares of the size of the water.
        const point middle = water.middle() + point{-water.width * 0.06, water.height * 0.08};
        // The large patch comes first, so that the smaller and paler one lies on top of it.
        for (const double size : {0.33, 0.16}) {
            line pale;
            for (int k = 0; k < 11; ++k) {
                const double turn = 2 * std::numbers::pi * k / 11;
                pale.push_back(middle + point{std::cos(turn) * water.width * size * chance.roll(0.7, 1.2),
                                              std::sin(turn) * water.height * size * 0.7 * chance.roll(0.7, 1.2)});
            }
            fill(size > 0.3 ? "5BBFE0" : "74CFE4", close_Curve(pale));
        }
    }

    void paint_Roads() {
        std::vector<line> outlines;
        outlines.reserve(roads.size());
        // Widened once and kept: widen draws from the dice, so a second call would give other
        // edges, and the clip, the rim and the surface would no longer match.
        for (const line& road : roads)
            outlines.push_back(widen(road, roadHalf, 3.5, chance));
        out << "<clipPath id=\"road\">";
        for (const line& outline : outlines)
            out << "<path d=\"" << close_Curve(outline) << "\"/>";
        out << "</clipPath>\n";
        for (const line& outline : outlines)
            fill("A5765A", close_Curve(outline));
        out << "<g clip-path=\"url(#road)\">\n";
        // Moved by 2 and 5 inside the unmoved clip, the light surface leaves a dark rim at the
        // upper and left edges.
        for (const line& outline : outlines)
            fill("E6C389", close_Curve(outline), "transform=\"translate(2,5)\"");
        for (const line& road : roads) {
            // The worn middle: long strokes with gaps between them.
            for (std::size_t at = 0; at + 6 < road.size();) {
                // A stroke covers 14 to 25 points of the road, fewer at its end.
                const std::size_t end = std::min(road.size(), at + static_cast<std::size_t>(chance.roll(14, 26)));
                const line part(road.begin() + static_cast<std::ptrdiff_t>(at),
                                road.begin() + static_cast<std::ptrdiff_t>(end));
                if (part.size() > 5) {
                    line moved;
                    for (const point& p : part)
                        moved.push_back(p + point{1, 3});
                    fill("F5DDAA", close_Curve(widen(moved, 10, 2, chance, 0.3)));
                }
                // The next stroke starts two points before the end of this one. Both are tapered
                // to nothing at their ends, so the place looks like a gap although they overlap. A
                // stroke that did not reach the end of the road had at least 14 points, so the
                // loop moves on by 12 or more.
                at = end > 2 ? end - 2 : end;
                if (end == road.size())
                    break;
            }
        }
        strew_Marks("mPebble", map.width * map.height / 9000, [this](point p) {
            // Keeps pebbles 6 away from the edge of the road.
            return std::ranges::any_of(roads, [p](const line& road) { return distance(p, road) < roadHalf - 6; });
        });
        out << "</g>\n";
    }

    void paint_Cliffs() {
        for (const line& foot : map.cliffs) {
            // The given line is the foot of the cliff. The lip lies about 36 above it and the
            // ground on top another 9; all three have the same number of points, so an index means
            // the same place in each.
            const line edge = bend(foot, 30, 24);
            line lip, high;
            for (const point& p : edge) {
                lip.push_back(p + point{chance.roll(-2, 2), -36 + chance.roll(-3, 3)});
                high.push_back(lip.back() + point{0, -9});
            }
            // The shadow is the strip between the foot and a copy of it moved by 18 and 12.
            out << "<path class=\"cast\" d=\"M" << edge.front().x << ',' << edge.front().y;
            for (const point& p : edge)
                out << 'L' << p.x + 18 << ',' << p.y + 12;
            out << 'L' << edge.back().x << ',' << edge.back().y << "z\"/>\n";
            constexpr std::array<std::string_view, 4> facets{"B9B0C8", "8F86A8", "7C7197", "5E5480"};
            for (std::size_t i = 0; i + 1 < edge.size(); ++i) {
                // Light comes from the upper left: what looks left is bright, what looks right is dark.
                const double slope = (edge[i + 1].y - edge[i].y) / std::max(1.0, std::abs(edge[i + 1].x - edge[i].x));
                // Index of a facet, 0 being the brightest. Without the random part a slope of 1
                // gives 0.4 and so 0, a level piece 1.6 and so 1, a slope of -1 gives 2.8 and so
                // 2. The limits keep the index inside the four colours.
                const auto shade =
                    static_cast<std::size_t>(std::clamp(1.6 - slope * 1.2 + chance.roll(-0.9, 0.9), 0.0, 3.0));
                std::ostringstream face;
                // The right side reaches 0.5 too far, under the next face, so that no hairline
                // opens between them.
                face << 'M' << lip[i].x << ',' << lip[i].y << 'L' << lip[i + 1].x + 0.5 << ',' << lip[i + 1].y << 'L'
                     << edge[i + 1].x + 0.5 << ',' << edge[i + 1].y << 'L' << edge[i].x << ',' << edge[i].y << 'z';
                fill(facets[shade], face.str());
            }
            std::ostringstream grass;
            grass << 'M' << high.front().x << ',' << high.front().y - 6;
            for (const point& p : high)
                grass << 'L' << p.x << ',' << p.y - 4;
            // The way back goes from point to point in relative curves whose middles are pulled
            // down by 15 to 21, which makes the grass hang over the lip in tufts.
            for (std::size_t i = high.size() - 1; i > 0; --i)
                grass << 'q' << (high[i - 1].x - high[i].x) / 2 << ',' << 15 + chance.roll(0, 6) << ' '
                      << high[i - 1].x - high[i].x << ',' << high[i - 1].y - high[i].y;
            fill("4F9E55", grass.str() + 'z');
            std::ostringstream shine;
            shine << 'M' << high.front().x << ',' << high.front().y;
            for (const point& p : high)
                shine << 'L' << p.x << ',' << p.y;
            // Counts down to 0 inclusive; the test before the decrement keeps the unsigned index
            // from wrapping inside the loop. The sine gives a ragged upper rim, between 7 and 17
            // above the line, without a draw from the dice.
            for (std::size_t i = high.size(); i-- > 0;)
                shine << 'L' << high[i].x << ',' << high[i].y - 12 - 5 * std::sin(i * 1.3);
            fill("9FDB72", shine.str() + 'z');
        }
    }

    /// One thing on every corner of a line that is never drawn itself.
    template <class test>
    void strew_Marks(std::string_view marker, double count, test fits) {
        // A middle marker is drawn on each corner except the first and the last. That is why the
        // line begins and ends with 0,0: these two corners show nothing, and the line is valid
        // even when no place fits.
        out << "<polyline class=\"strew\" marker-mid=\"url(#" << marker << ")\" points=\"0,0";
        for (int i = 0; i < count; ++i) {
            // Loose groups of up to four.
            const point middle{chance.roll(left, -left), chance.roll(top, -top)};
            const int group = static_cast<int>(chance.roll(1, 5));
            for (int k = 0; k < group; ++k) {
                // The place is drawn before it is tested, so a rejected one uses up the same draws
                // as an accepted one.
                const point p = middle + point{chance.roll(-15, 15), chance.roll(-9, 9)};
                if (fits(p))
                    out << ' ' << p.x << ',' << p.y;
            }
        }
        out << " 0,0\"/>\n";
    }

    void strew() {
        const double area = map.width * map.height * map.growth;
        // Only a band from 2 inside to 12 outside of whatever get_Room keeps free, so the tufts
        // follow roads, shores and the rest as a fringe. Blades and flowers take the open ground
        // behind it.
        strew_Marks("mTuft", area / 1500, [this](point p) {
            const double room = get_Room(p);
            return room > -2 && room < 12;
        });
        strew_Marks("mBlade", area / 9000, [this](point p) { return get_Room(p) > 4; });
        strew_Marks("mFlower", area / 14000, [this](point p) { return get_Room(p) > 10; });
    }

    /// Trees, bushes and rocks in groups, thick at the borders and thin in the middle, never before a road or a spot.
    void plant() {
        // Begins with the things that the map sets itself, so the random ones below keep their
        // distance from them. fits sees the list by reference and so also what has been planted
        // since.
        std::vector<map_source::thing> things = map.things;
        const auto fits = [&](point p, double wide, double high) {
            // Tests the height as well as the foot, in steps of 12: an oak of scale 1 needs room
            // at 0, 12, 24, 36 and 48 above its foot. Otherwise its crown would cover a road or
            // spot that lies behind it.
            for (double up = 0; up <= high; up += 12) {
                if (get_Room(p + point{0, -up}) < wide)
                    return false;
            }
            return std::ranges::none_of(things, [p](const map_source::thing& other) {
                return length(p - other.at) < (other.kind == "cottage" ? 52 : 21);
            });
        };
        const int groups = static_cast<int>(map.width * map.height / 4200 * map.growth);
        for (int i = 0; i < groups; ++i) {
            // Feet may lie up to 30 below the picture, as the crowns still reach into it, but not
            // above its upper edge.
            const point middle{chance.roll(left - 10, 10 - left), chance.roll(top, 30 - top)};
            const double edge = std::min(map.width / 2 - std::abs(middle.x), map.height / 2 - std::abs(middle.y));
            // Less than 60 from the border every group stays, as a roll is below 1. Up to 110
            // about 45 percent stay, further in about 14.
            if (chance.roll(0, 1) > (edge < 60 ? 1 : edge < 110 ? 0.45 : 0.14))
                continue;
            for (int k = 0; k < 3; ++k) {
                const point p = middle + point{chance.roll(-38, 38), chance.roll(-18, 18)};
                const double scale = chance.roll(0.6, 1);
                const double pick = chance.roll(0, 1);
                // The tests run on when one fails: a pick of 0.2 without room for an oak may still
                // become a pine, then a bush, then a rock, each needing less height than the one
                // before or a narrower strip.
                if (pick < 0.36 && fits(p, 20 * scale, 56 * scale))
                    things.push_back({"oak", p, scale});
                else if (pick < 0.7 && fits(p, 12 * scale, 60 * scale))
                    things.push_back({"pine", p, scale});
                else if (pick < 0.9 && fits(p, 16 * scale, 14))
                    things.push_back({"bush", p, scale});
                else if (fits(p, 14 * scale, 10))
                    things.push_back({"rock", p, scale * 0.85});
            }
        }
        // What stands lower in the picture is nearer and is drawn later, over the things behind
        // it. Equal heights keep their order.
        std::ranges::stable_sort(things, {}, [](const map_source::thing& t) { return t.at.y; });
        for (const map_source::thing& t : things) {
            if (t.kind != arena)
                use(t.kind, t.at, t.scale);
        }
        planted = std::move(things);
    }

    void paint_Light() {
        const bool isDay = map.light == "day";
        // The light of the map is used as the name of a fill in the scenery, so both have to
        // agree.
        out << "<rect class=\"" << (isDay ? "day" : "light") << "\" x=\"" << left << "\" y=\"" << top << "\" width=\""
            << map.width << "\" height=\"" << map.height << "\" fill=\"url(#" << map.light << ")\"/>\n";
        if (map.light != "night")
            return;
        for (const map_source::thing& t : planted) {
            if (t.kind == "cottage") {
                // The place of the window is measured from the foot of the cottage and scaled with
                // it: at 100,50 and scale 1 it is 118.5,39. The glow and the pane keep their size.
                const point window = t.at + point{18.5, -11} * t.scale;
                out << "<circle cx=\"" << window.x << "\" cy=\"" << window.y << "\" r=\"44\" fill=\"url(#lamp)\"/>"
                    << "<rect x=\"" << window.x - 5 << "\" y=\"" << window.y - 4
                    << "\" width=\"10\" height=\"9\" fill=\"#FFE58A\"/>\n";
            }
        }
    }

    /// Brambles and posts where a path comes in, posts alone where it only goes out. On maps that are first seen from
    /// afar all is half as large again.
    void paint_Entrances() {
        const double scale = map.width > 1200 ? 1.5 : 1;
        for (const map_source::path& path : map.paths) {
            if (!path.hasRoad)
                continue;
            // Takes the points as given, not those of run_On, because mark_Gate has to see where
            // the path itself ends.
            const line points = path.get_Points();
            mark_Gate(points[0], points[1], "gate", scale);
            if (path.isThrough)
                mark_Gate(points.back(), points[points.size() - 2], "post", scale);
        }
    }

    void mark_Gate(point end, point inner, std::string_view post, double scale) {
        // A path that ends inside the map, 30 or more from its edge, gets no gate. The two points
        // must differ, or the step below divides by 0.
        if (is_Inside_Map(end, 30))
            return;
        const point along = inner - end;
        const point step = along * (1 / length(along));
        // From the end of the path to the edge of the picture, then a little way in.
        const point edge{std::clamp(end.x, left, -left), std::clamp(end.y, top, -top)};
        // True for a path that runs exactly level: its posts then stand above and below it. For
        // any other direction they stand left and right.
        const bool across = step.y == 0;
        const double off = roadHalf + 4;
        const point near = edge + step * 42;
        const point far = edge + step * 6;
        const point side = across ? point{0, off} : point{off + 4, 0};
        if (post == "gate") {
            // On a level path the upper side is drawn before the lower one, so that the nearer
            // post and bramble cover the others.
            use("thicket", far - side * (across ? 1.3 : 1.6), scale);
            use(post, near - side, scale);
            use("thicket", far + side * (across ? 1.7 : 1.6), scale * 1.1);
            use(post, near + side + (across ? point{3, 2} : point{}), scale);
        } else {
            use(post, near - side, scale);
            use(post, near + side + (across ? point{3, 2} : point{}), scale);
        }
    }

    void paint_Cloths() {
        constexpr double apart = 120;
        std::vector<line> heaps;
        for (const point& c : map.candies) {
            // Compares with the first candy of a heap, not with the nearest, so the order of the
            // candies can decide who shares a cloth.
            const auto near =
                std::ranges::find_if(heaps, [&](const line& heap) { return length(heap.front() - c) < apart; });
            (near == heaps.end() ? heaps.emplace_back() : *near).push_back(c);
        }
        for (const line& heap : heaps)
            paint_Cloth(heap);
    }

    /// One cloth for all candies that lie together, with a pale ring under each.
    void paint_Cloth(const line& candies) {
        rect box;
        for (const point& c : candies)
            box = box.joined({c.x - 1, c.y - 1, 2, 2});
        const point m = box.middle();
        // Half of the width, as the drawing goes this far to either side. One candy gives a box 2
        // wide and 47.24, raised to 50; two that lie 60 apart give 62 * 0.62 + 46 = 84.44.
        const double wide = std::max(50.0, box.width * 0.62 + 46);
        const double high = std::max(31.0, box.height * 0.62 + 30);
        // The factor shrinks the cloth around its middle: 1 is the cloth and its shadow, 0.82 the
        // coloured line inside its edge.
        const auto diamond = [&](double f) {
            std::ostringstream d;
            d << 'M' << m.x - wide * f << ',' << m.y + 2 << 'Q' << m.x - wide * f * 0.5 << ',' << m.y - high * f * 0.42
              << ' ' << m.x - 4 << ',' << m.y - high * f << 'Q' << m.x + wide * f * 0.45 << ',' << m.y - high * f * 0.4
              << ' ' << m.x + wide * f << ',' << m.y - 1 << 'Q' << m.x + wide * f * 0.55 << ',' << m.y + high * f * 0.55
              << ' ' << m.x + 4 << ',' << m.y + high * f << 'Q' << m.x - wide * f * 0.45 << ',' << m.y + high * f * 0.5
              << ' ' << m.x - wide * f << ',' << m.y + 2 << 'z';
            return d.str();
        };
        out << "<path class=\"cast\" transform=\"translate(5,7)\" d=\"" << diamond(1) << "\"/>\n";
        out << "<path fill=\"#FFFAEF\" d=\"" << diamond(1) << "\"/>\n";
        out << "<path fill=\"none\" stroke=\"#6FD3C2\" stroke-width=\"3\" d=\"" << diamond(0.82) << "\"/>\n";
        for (const point& c : candies)
            out << "<ellipse fill=\"#BFEFE4\" cx=\"" << c.x << "\" cy=\"" << c.y + 3 << "\" rx=\"12\" ry=\"7.5\"/>\n";
    }

    // A type that is not listed, as well as none, falls back to the plain spot here and to the
    // last colour in get_Colour. A new type needs a line in both.
    static std::string_view get_Base(const std::string& type) {
        return type == "rock"     ? "spotRock"
               : type == "grass"  ? "spotGrass"
               : type == "flying" ? "spotSky"
               : type == "water"  ? "spotWater"
                                  : "spot";
    }

    static std::string_view get_Colour(const std::string& type) {
        return type == "rock"     ? "#B8A038"
               : type == "grass"  ? "#78C850"
               : type == "flying" ? "#A890F0"
               : type == "water"  ? "#6890F0"
                                  : "#B98AD0";
    }

    // Writes the attributes and the content as they come, without escaping, so callers pass
    // finished SVG text.
    void place(const std::string& name, point at, std::string_view more, std::string_view inside) {
        out << "<g data-name=\"" << name << "\" transform=\"translate(" << at.x << ',' << at.y << ")\" " << more << '>'
            << inside << "</g>\n";
    }

    /// What the level finds by name, above the picture.
    void add_Play_Marks() {
        out << "<g data-name=\"hl_spot\" data-hidden=\"yes\" data-mouse=\"no\">\n";
        for (std::size_t i = 0; i < map.spots.size(); ++i) {
            const map_source::spot& spot = map.spots[i];
            // Marks count from 1 like the names of the spots below, so mark_4 belongs to spot_4.
            out << "<g data-name=\"mark_" << i + 1 << "\">";
            use("spotHot", spot.at);
            use(get_Base(spot.type), spot.at, 1, get_Colour(spot.type));
            out << "</g>\n";
        }
        out << "</g>\n";
        for (const map_source::path& path : map.paths) {
            const line points = path.get_Points();
            const std::vector<std::string> names = get_Walk_Names(path);
            for (std::size_t i = 0; i < points.size(); ++i)
                place(names[i], points[i], "data-hidden=\"yes\" data-mouse=\"no\" data-body=\"-2 -2 4 4\"", "");
        }
        for (std::size_t i = 0; i < map.spots.size(); ++i) {
            const std::string& type = map.spots[i].type;
            // The parts that the class spot reads back: the number second, the type third. Without
            // a type the third part is left out altogether, since its presence alone makes a spot
            // limited.
            place("spot_" + std::to_string(i + 1) + (type.empty() ? "" : "_" + type), map.spots[i].at,
                  "data-hidden=\"yes\" data-mouse=\"no\" data-body=\"-28 -17 56 34\"", "");
        }
        for (std::size_t i = 0; i < map.candies.size(); ++i)
            place("candy_" + std::to_string(i + 1), map.candies[i], "data-mouse=\"no\"",
                  i % 2 ? "<use xlink:href=\"#candy\" transform=\"rotate(-12)\"/>"
                        : "<use xlink:href=\"#candy\" transform=\"rotate(9)\"/>");
    }

    const map_source& map;
    const std::string& kit;
    dice chance;
    const double left;
    const double top;
    std::vector<line> roads;
    std::vector<line> shores;
    // What plant has drawn or left to paint, arenas included, sorted by height in the picture;
    // empty until then.
    std::vector<map_source::thing> planted;
    std::ostringstream out;
};

} // namespace

bool is_Land(const std::string& name) {
    // To be asked before painting: begin and get_Hue use the entry of a land without testing that
    // there is one.
    return lands.contains(name);
}

std::string paint_Map(const map_source& map, const std::string& scenery) {
    // The painter lives only for this call, so its references to both arguments hold. The same map
    // and scenery give the same text again.
    return painter(map, scenery).paint();
}
