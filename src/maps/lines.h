#pragma once

#include "platform/geometry.h"

#include <cstdint>
#include <string>
#include <vector>

/// Roads, shores, hedges: all that runs over a map is a row of points.
using line = std::vector<point>;

/// For looks alone: the same seed gives the same meadow on every machine, whatever the rules draw.
class dice {
public:
    explicit dice(unsigned seed) : state(seed * 2654435761u + 12345) {}
    double roll(double from, double to) {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return from + (to - from) * (state / 4294967296.0);
    }

private:
    std::uint32_t state;
};

inline point operator+(point a, point b) {
    return {a.x + b.x, a.y + b.y};
}
inline point operator-(point a, point b) {
    return {a.x - b.x, a.y - b.y};
}
inline point operator*(point a, double f) {
    return {a.x * f, a.y * f};
}
double length(point a);

rect get_Box(const line& points);
bool is_Inside(point p, const line& closed);
/// Turned so that all closed lines run the same way round.
void turn_Round(line& closed);

/// Corners become bends, and the line gets a point every few steps.
line bend(const line& corners, double radius, double step);
/// The outline of a way: both sides at half the width, wandering a little. With a taper the ends run out like those of
/// a brush stroke.
line widen(const line& way, double half, double wander, dice& chance, double taper = 0);
/// The corners of a closed line rounded off, as a line of its own.
line soften(const line& closed);
/// Points at equal distances along a line, the first one and the last one too.
line space(const line& way, double apart);
/// To the right-hand side of a line at one of its points, one pixel long.
point get_Side(const line& way, std::size_t i);

/// The path of a drawing with straight steps.
std::string draw_Line(const line& points, point moved = {});
/// A soft curve through the middles of the sides of a closed line.
std::string draw_Curve(const line& closed);

/// A long line that quickly says how far a place is from it.
class near_line {
public:
    explicit near_line(line way);
    /// `most` where it is farther away than that.
    double get_Distance(point p, double most) const;

private:
    struct part {
        std::size_t first;
        std::size_t last;
        rect box;
    };
    line points;
    std::vector<part> parts;
};
/// A closed line that also knows what lies in it.
class near_area {
public:
    explicit near_area(line closed);
    bool contains(point p) const { return box.contains(p) && is_Inside(p, outline); }
    double get_Distance(point p, double most) const { return border.get_Distance(p, most); }

private:
    line outline;
    near_line border;
    rect box;
};
