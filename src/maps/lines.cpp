/*
 * Shapes and measures rows of points: it rounds corners, widens ways into outlines, spreads points
 * evenly, writes path data and finds distances. Open lines carry both ends, while closed ones
 * leave the way from the last point back to the first unwritten, and the functions for them wrap
 * round by index. Pieces of a curve leave out their end, because the next piece begins there.
 * `near_line` sorts the legs of a line into boxes so that far ones can be skipped, and `near_area`
 * builds on it.
 */
#include "maps/lines.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <utility>

double length(point a) {
    return std::hypot(a.x, a.y);
}

namespace {

double get_Distance(point p, point from, point to) {
    const point along = to - from;
    const double size = along.x * along.x + along.y * along.y;
    const point off = p - from;
    // The share of the leg at which the nearest point lies, held within its ends. From (0,0) to
    // (10,0), the place (13,4) gives 1.3, cut to 1, and a distance of 5. A leg without length
    // counts as its first point.
    const double part = size > 0 ? std::clamp((off.x * along.x + off.y * along.y) / size, 0.0, 1.0) : 0;
    return length(off - along * part);
}

} // namespace

rect get_Box(const line& points) {
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    for (const point& p : points) {
        left = std::min(left, p.x);
        top = std::min(top, p.y);
        right = std::max(right, p.x);
        bottom = std::max(bottom, p.y);
    }
    // The added 1 gives even a level line an area: from x 0 to 10 it is 11 wide and 1 high.
    return {left, top, right - left + 1, bottom - top + 1};
}

bool is_Inside(point p, const line& closed) {
    bool inside = false;
    for (std::size_t i = 0, j = closed.size() - 1; i < closed.size(); j = i++) {
        // Counts the sides that cross the level of `p` to its right; an odd number means inside.
        // The comparison of both ends skips level sides, which would divide by zero, and counts a
        // corner shared by two sides going the same way just once.
        if ((closed[i].y > p.y) != (closed[j].y > p.y) &&
            p.x < (closed[j].x - closed[i].x) * (p.y - closed[i].y) / (closed[j].y - closed[i].y) + closed[i].x)
            inside = !inside;
    }
    return inside;
}

void turn_Round(line& closed) {
    double area = 0;
    // Sums up twice the signed area: (0,0), (1,0), (1,1), (0,1) gives 2 and stays, the reverse
    // order gives -2 and is turned.
    for (std::size_t i = 0, j = closed.size() - 1; i < closed.size(); j = i++)
        area += closed[j].x * closed[i].y - closed[i].x * closed[j].y;
    if (area < 0)
        std::ranges::reverse(closed);
}

line bend(const line& corners, double radius, double step) {
    line out;
    const auto walk = [&out, step](point from, point to) {
        const int parts = std::max(1, static_cast<int>(length(to - from) / step));
        for (int i = 0; i < parts; ++i)
            out.push_back(from + (to - from) * (1.0 * i / parts));
    };
    point last = corners.front();
    for (std::size_t i = 1; i + 1 < corners.size(); ++i) {
        const point in = corners[i] - corners[i - 1];
        const point on = corners[i + 1] - corners[i];
        // No bend takes more than half of a leg, so neighbouring bends cannot overlap: legs of 100
        // and 30 with radius 20 give 15.
        const double r = std::min({radius, length(in) / 2, length(on) / 2});
        const point from = corners[i] - in * (r / std::max(length(in), 0.001));
        const point to = corners[i] + on * (r / std::max(length(on), 0.001));
        walk(last, from);
        for (int k = 0; k < 4; ++k) {
            const double t = k / 4.0;
            // A quadratic curve that the corner pulls towards itself without being touched.
            out.push_back((from * (1 - t) + corners[i] * t) * (1 - t) + (corners[i] * (1 - t) + to * t) * t);
        }
        last = to;
    }
    walk(last, corners.back());
    out.push_back(corners.back());
    return out;
}

line widen(const line& way, double half, double wander, dice& chance, double taper) {
    line left, right;
    double sway = 0;
    for (std::size_t i = 0; i < way.size(); ++i) {
        const point side = get_Side(way, i);
        // The way needs at least two points, or this divides zero by zero.
        const double part = 1.0 * static_cast<double>(i) / static_cast<double>(way.size() - 1);
        // With a taper of 0.25, a point a tenth of the way along has 0.4 of the width, and both
        // ends have none.
        const double thin = taper > 0 ? std::min(1.0, std::min(part, 1 - part) / taper) : 1;
        // Most of the last sway is kept, so the left side swings slowly, by at most 1.75 times
        // `wander`; the right side rolls afresh at each point. Changing the order or number of
        // rolls changes the outline for the same seed.
        sway = 0.6 * sway + chance.roll(-wander, wander) * 0.7;
        left.push_back(way[i] + side * (half * thin + sway * thin));
        right.push_back(way[i] - side * (half * thin + chance.roll(-wander, wander) * 0.5 * thin));
    }
    // Left side forwards, right side backwards: together they run once round the way.
    left.insert(left.end(), right.rbegin(), right.rend());
    return left;
}

line soften(const line& closed) {
    line out;
    const std::size_t n = closed.size();
    for (std::size_t i = 0; i < n; ++i) {
        const point from = (closed[(i + n - 1) % n] + closed[i]) * 0.5;
        const point to = (closed[i] + closed[(i + 1) % n]) * 0.5;
        // About one point for every 22 pixels between the middles, but at least 2 and at most 12.
        const int parts = std::clamp(static_cast<int>(length(to - from) / 22), 2, 12);
        for (int k = 0; k < parts; ++k) {
            const double t = 1.0 * k / parts;
            out.push_back((from * (1 - t) + closed[i] * t) * (1 - t) + (closed[i] * (1 - t) + to * t) * t);
        }
    }
    return out;
}

line space(const line& way, double apart) {
    double whole = 0;
    for (std::size_t i = 0; i + 1 < way.size(); ++i)
        whole += length(way[i + 1] - way[i]);
    // The distance gives way so that the parts come out even: 100 long at 30 apart makes 3 parts
    // of 33.3, hence 4 points.
    const int parts = std::max(1, static_cast<int>(whole / apart + 0.5));
    const double step = whole / parts;
    line out{way.front()};
    double gone = 0;
    for (std::size_t i = 0; i + 1 < way.size(); ++i) {
        const point along = way[i + 1] - way[i];
        const double size = length(along);
        // The number of points so far tells how far along the next one lies, so the count carries
        // over from leg to leg. The last point is left to the end, where rounding cannot miss it.
        for (double next = step * static_cast<double>(out.size());
             static_cast<int>(out.size()) < parts && next <= gone + size; next += step)
            out.push_back(way[i] + along * ((next - gone) / std::max(size, 0.001)));
        gone += size;
    }
    out.push_back(way.back());
    return out;
}

point get_Side(const line& way, std::size_t i) {
    // The direction runs from the neighbour before to the one after, which halves the turn at a
    // corner; at the ends the point itself stands in for the missing neighbour.
    const point along = way[std::min(i + 1, way.size() - 1)] - way[i == 0 ? 0 : i - 1];
    const double size = std::max(length(along), 0.001);
    return {-along.y / size, along.x / size};
}

std::string draw_Line(const line& points, point moved) {
    std::ostringstream d;
    d.precision(1);
    d << std::fixed << 'M' << points.front().x + moved.x << ',' << points.front().y + moved.y;
    for (std::size_t i = 1; i < points.size(); ++i)
        d << 'L' << points[i].x + moved.x << ',' << points[i].y + moved.y;
    return std::move(d).str();
}

std::string draw_Curve(const line& closed) {
    std::ostringstream d;
    d.precision(1);
    d << std::fixed;
    const std::size_t n = closed.size();
    const auto middle = [&](std::size_t i) { return (closed[i % n] + closed[(i + 1) % n]) * 0.5; };
    // Starts between the last corner and the first, where the final curve also ends. Needs at
    // least one corner, as the index is taken modulo their number.
    d << 'M' << middle(n - 1).x << ',' << middle(n - 1).y;
    for (std::size_t i = 0; i < n; ++i)
        d << 'Q' << closed[i].x << ',' << closed[i].y << ' ' << middle(i).x << ',' << middle(i).y;
    d << 'z';
    return std::move(d).str();
}

near_line::near_line(line way) : points(std::move(way)) {
    constexpr std::size_t atOnce = 12;
    for (std::size_t first = 0; first + 1 < points.size(); first += atOnce) {
        // Neighbouring parts share a point, so no leg falls between them: 30 points make 0 to 12,
        // 12 to 24 and 24 to 29.
        const std::size_t last = std::min(first + atOnce, points.size() - 1);
        parts.push_back({first, last,
                         get_Box(line(points.begin() + static_cast<std::ptrdiff_t>(first),
                                      points.begin() + static_cast<std::ptrdiff_t>(last) + 1))});
    }
}

double near_line::get_Distance(point p, double most) const {
    for (const part& one : parts) {
        const double x = std::max({one.box.x - p.x, p.x - one.box.right(), 0.0});
        const double y = std::max({one.box.y - p.y, p.y - one.box.bottom(), 0.0});
        // The larger gap to the box is never more than the true distance, so no nearer leg is
        // lost. As `most` shrinks with every find, later parts drop out sooner.
        if (std::max(x, y) >= most)
            continue;
        for (std::size_t i = one.first; i < one.last; ++i)
            most = std::min(most, ::get_Distance(p, points[i], points[i + 1]));
    }
    return most;
}

namespace {

line close_Line(line open) {
    // `near_line` knows only legs between neighbours; without the repeated point the closing side
    // would be missing.
    open.push_back(open.front());
    return open;
}

} // namespace

// Members are set up in the order of the class: `outline` copies before `closed` is moved away,
// and `box` reads the finished `outline`. Reordering them there would break this.
near_area::near_area(line closed) : outline(closed), border(close_Line(std::move(closed))), box(get_Box(outline)) {}
