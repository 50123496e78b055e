/*
 * Turns bodies made of balls, drums and tubes into flat outlines. A silhouette projects its solids
 * for one yaw and keeps them as flat parts, whose distances operator() blends into a single field,
 * negative inside. trace() walks along the zero line of that field; its points can be thinned by
 * simplify() and joined by smooth() or lines(). Angles are degrees in way() and on_Ball() but
 * radians for yaw, and the flat y axis points down.
 */
#include "painter/space.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace painting {

namespace {
constexpr double degree = std::numbers::pi / 180;
const double pitchSine = std::sin(13 * degree);
const double pitchCosine = std::cos(13 * degree);
} // namespace

place operator+(place a, place b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
place operator*(place a, double k) {
    return {a.x * k, a.y * k, a.z * k};
}
place cross(place a, place b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
double size(place a) {
    return std::hypot(a.x, a.y, a.z);
}

// A zero vector comes back as it is, since it has no direction and its length cannot divide.
place unit(place a) {
    const double length = size(a);
    return length > 0 ? a * (1 / length) : a;
}

place way(double azimuth, double elevation) {
    const double a = azimuth * degree;
    const double e = elevation * degree;
    return {std::sin(a) * std::cos(e), std::sin(e), std::cos(a) * std::cos(e)};
}

// Turns about the upright axis first and tilts afterwards; `near` is the depth before the tilt, so
// height has no part in it. At yaw 0 the place (0, 10, 4) gives y = 4 * 0.225 - 10 * 0.974, about
// -8.84.
seen project(place p, double yaw) {
    const double c = std::cos(yaw);
    const double s = std::sin(yaw);
    const double near = p.z * c + p.x * s;
    return {p.x * c - p.z * s, near * pitchSine - p.y * pitchCosine, near};
}

solid ball(place middle, double rx, double ry, double rz) {
    return {solid::kind::ball, middle, {rx, ry, rz}, 0, {}};
}

solid ball(place middle, double radius) {
    return ball(middle, radius, radius, radius);
}

solid drum(place middle, double rx, double ry, double rz, double corner) {
    return {solid::kind::drum, middle, {rx, ry, rz}, corner, {}};
}

// Lays a Catmull-Rom spline through the knots, with the radius as a fourth coordinate. There must
// be at least one knot.
solid tube(const std::vector<knot>& knots) {
    solid made{solid::kind::tube, knots.front().at(), {}, 0, {}};
    // Beyond either end the end knot is given again, so that the outer spans also have four knots.
    const auto at = [&knots](std::ptrdiff_t i) {
        return knots[static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(i, 0, std::ssize(knots) - 1))];
    };
    for (std::ptrdiff_t i = 0; i + 1 < std::ssize(knots); ++i) {
        const knot a = at(i - 1), b = at(i), c = at(i + 1), d = at(i + 2);
        // t = 1 is left out because it is t = 0 of the next span. Three knots thus give 2 * 5 + 1
        // = 11, the last one being added after the loop.
        for (const double t : {0.0, 0.2, 0.4, 0.6, 0.8}) {
            const auto mix = [t](double p, double q, double r, double s) {
                return 0.5 * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t +
                              (3 * q - p - 3 * r + s) * t * t * t);
            };
            made.knots.push_back(
                {mix(a.x, b.x, c.x, d.x), mix(a.y, b.y, c.y, d.y), mix(a.z, b.z, c.z, d.z), mix(a.r, b.r, c.r, d.r)});
        }
    }
    made.knots.push_back(knots.back());
    return made;
}

place on_Ball(const solid& b, double azimuth, double elevation, double k) {
    const place w = way(azimuth, elevation);
    return b.middle + place{b.radii.x * w.x * k, b.radii.y * w.y * k, b.radii.z * w.z * k};
}

silhouette::silhouette(const std::vector<solid>& solids, double yaw, double melting) : k(melting) {
    const double c = std::cos(yaw);
    const double s = std::sin(yaw);
    double thickness = 0;
    const auto reach = [this](double x, double y, double a, double b) {
        bounds = bounds.joined({x - a, y - b, 2 * a, 2 * b});
    };
    for (const solid& one : solids) {
        part p{one.is, 0, 0, 0, 0, one.corner, {}, {}};
        if (one.is == solid::kind::tube) {
            for (const knot& q : one.knots) {
                const seen v = project(q.at(), yaw);
                p.at.push_back({v.x, v.y});
                // The spline can overshoot: radii 4, 0, 0, 4 dip to -0.48 between the middle two,
                // so a least radius is kept.
                p.radii.push_back(std::max(q.r, 0.1));
                reach(v.x, v.y, p.radii.back(), p.radii.back());
                thickness = std::max(thickness, p.radii.back());
            }
        } else {
            const seen v = project(one.middle, yaw);
            const place r = one.radii;
            // Half the depth after the turn. Radii of 3 in x and 4 in z give half width 3 and half
            // depth 4 at yaw 0, and the reverse after a quarter turn. The tilt then lets the depth
            // add to the height.
            const double deep = std::hypot(r.z * c, r.x * s);
            p.x = v.x;
            p.y = v.y;
            p.a = std::hypot(r.x * c, r.z * s);
            p.b = std::hypot(r.y * pitchCosine, deep * pitchSine);
            reach(p.x, p.y, p.a, p.b);
            thickness = std::max(thickness, std::min(p.a, p.b));
        }
        parts.push_back(std::move(p));
    }
    // The grid follows the thickest solid: a thickness of 8 gives 1, while 2 is held at 0.45 and
    // 20 at 1.5.
    step = std::clamp(thickness / 8, 0.45, 1.5);
}

// Parts are blended one by one, so where three or more meet their order can shift the result a
// little. Without parts it is 0, which does not count as inside.
double silhouette::operator()(double x, double y) const {
    double melted = 0;
    bool isFirst = true;
    for (const part& p : parts) {
        double off = 1e9;
        if (p.is == solid::kind::tube) {
            for (std::size_t i = 0; i + 1 < p.at.size(); ++i) {
                const double vx = p.at[i + 1].x - p.at[i].x;
                const double vy = p.at[i + 1].y - p.at[i].y;
                const double ux = x - p.at[i].x;
                const double uy = y - p.at[i].y;
                // The nearest place on the segment, from 0 at its start to 1 at its end. The 1e-9
                // avoids a division by zero when two knots project onto the same point.
                const double h = std::clamp((ux * vx + uy * vy) / (vx * vx + vy * vy + 1e-9), 0.0, 1.0);
                const double wx = ux - vx * h;
                const double wy = uy - vy * h;
                off = std::min(off, std::sqrt(wx * wx + wy * wy) - p.radii[i] - (p.radii[i + 1] - p.radii[i]) * h);
            }
        } else if (p.is == solid::kind::drum) {
            // Measures to a box shrunk by the corner and takes the corner off again. With a = b =
            // 5 and corner 1, a point 7 to the right of the middle gives 3 + 0 - 1 = 2.
            const double qx = std::abs(x - p.x) - p.a + p.corner;
            const double qy = std::abs(y - p.y) - p.b + p.corner;
            off = std::hypot(std::max(qx, 0.0), std::max(qy, 0.0)) + std::min(std::max(qx, qy), 0.0) - p.corner;
        } else {
            const double ux = (x - p.x) / p.a;
            const double uy = (y - p.y) / p.b;
            const double k0 = std::sqrt(ux * ux + uy * uy);
            const double k1 = std::sqrt(ux * ux / (p.a * p.a) + uy * uy / (p.b * p.b));
            // An estimate that is exact for circles: radius 4 at distance 6 gives 1.5 * 0.5 /
            // 0.375 = 2. In the very middle k1 is 0 and cannot divide.
            off = k1 > 1e-6 ? k0 * (k0 - 1) / k1 : -std::min(p.a, p.b);
        }
        if (isFirst) {
            melted = off;
        } else {
            // Only distances less than k apart melt. Where two edges cross, both 0, k = 4 gives
            // -16 / 4 / 4 = -1, so the joint swells. k must be above 0, as it divides.
            const double overlap = std::max(k - std::abs(melted - off), 0.0);
            melted = std::min(melted, off) - overlap * overlap / k / 4;
        }
        isFirst = false;
    }
    return melted;
}

// Follows one closed edge, the first met from above in the column of the first solid. Holes and
// pieces that stand apart from it give no points.
std::vector<point> silhouette::trace() const {
    if (parts.empty())
        return {};
    // Values on a grid, worked out where the walk comes by.
    const double x0 = bounds.x - k - 2 * step;
    const double y0 = bounds.y - k - 2 * step;
    const int wide = static_cast<int>((bounds.width + 2 * k + 4 * step) / step) + 3;
    const int high = static_cast<int>((bounds.height + 2 * k + 4 * step) / step) + 3;
    std::vector<float> known(static_cast<std::size_t>(wide) * static_cast<std::size_t>(high),
                             std::numeric_limits<float>::quiet_NaN());
    const auto get = [&](int i, int j) -> double {
        // Cells beyond the grid count as outside, which keeps the walk from leaving it.
        if (i < 0 || j < 0 || i >= wide || j >= high)
            return 1;
        float& value =
            known[static_cast<std::size_t>(j) * static_cast<std::size_t>(wide) + static_cast<std::size_t>(i)];
        if (std::isnan(value))
            value = static_cast<float>((*this)(x0 + i * step, y0 + j * step));
        return value;
    };
    struct cell {
        int i, j;
        bool operator==(const cell&) const = default;
    };
    // From above the first solid down to its edge.
    const part& first = parts.front();
    const double startX = first.is == solid::kind::tube ? first.at.front().x : first.x;
    const int column = static_cast<int>((startX - x0) / step);
    int row = 0;
    while (row < high && get(column, row) >= 0)
        ++row;
    if (row >= high)
        return {};
    cell inside{column, row};
    cell outside{column, row - 1};
    const cell startInside = inside;
    const cell startOutside = outside;
    std::vector<point> out;
    // `inside` and `outside` stay neighbours on either side of the edge. The walk ends when the
    // first pair comes round again, or at 4000 points.
    do {
        const double a = get(inside.i, inside.j);
        const double b = get(outside.i, outside.j);
        // Where the value would be 0 on a straight line between the cells: -0.5 inside and 1.5
        // outside give 0.25 of the way outwards.
        const double t = a == b ? 0 : a / (a - b);
        out.push_back(
            {x0 + step * (inside.i + (outside.i - inside.i) * t), y0 + step * (inside.j + (outside.j - inside.j) * t)});
        // A quarter turn from the direction that points outside. At the start outside lies above,
        // which gives (1, 0), a step to the right and so clockwise.
        const int ei = inside.j - outside.j;
        const int ej = outside.i - inside.i;
        const cell nextInside{inside.i + ei, inside.j + ej};
        const cell nextOutside{outside.i + ei, outside.j + ej};
        // Asking the outer cell ahead first joins cells that touch only at a corner.
        if (get(nextOutside.i, nextOutside.j) < 0) {
            inside = nextOutside;
        } else if (get(nextInside.i, nextInside.j) < 0) {
            inside = nextInside;
            outside = nextOutside;
        } else {
            outside = nextInside;
        }
    } while ((inside != startInside || outside != startOutside) && out.size() < 4000);
    return out;
}

outline smooth(const std::vector<point>& p) {
    outline line;
    const std::size_t n = p.size();
    if (n == 0)
        return line;
    line.move(p[0].x, p[0].y);
    for (std::size_t i = 0; i < n; ++i) {
        const point a = p[(i + n - 1) % n], b = p[i], c = p[(i + 1) % n], d = p[(i + 2) % n];
        // A doubled point makes no curve of its own. For the curves beside it, it is its own
        // neighbour, so their handles point straight along them and the corner stays sharp.
        if (b.x == c.x && b.y == c.y)
            continue;
        line.curve({b.x + (c.x - a.x) / 6, b.y + (c.y - a.y) / 6}, {c.x - (d.x - b.x) / 6, c.y - (d.y - b.y) / 6}, c);
    }
    line.close();
    return line;
}

outline lines(const std::vector<point>& points, bool isClosed) {
    outline line;
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (i == 0)
            line.move(points[i].x, points[i].y);
        else
            line.line(points[i].x, points[i].y);
    }
    if (isClosed && !points.empty())
        line.close();
    return line;
}

// Splits at the point farthest from the line between the ends, until all lie close enough. (0, 0),
// (5, 3), (10, 0) stay three points with 2 allowed and become the two ends with 4. The list must
// not be empty.
std::vector<point> simplify(const std::vector<point>& points, double allowed) {
    const point a = points.front();
    const point b = points.back();
    const double length = std::hypot(b.x - a.x, b.y - a.y);
    std::size_t farthest = 0;
    double far = -1;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const point p = points[i];
        // Ends that nearly coincide, as in a closed outline, give no usable line, so the distance
        // from the first point counts.
        const double off = length > 0.01 ? std::abs((b.x - a.x) * (a.y - p.y) - (a.x - p.x) * (b.y - a.y)) / length
                                         : std::hypot(p.x - a.x, p.y - a.y);
        if (off > far) {
            far = off;
            farthest = i;
        }
    }
    // A split at either end would pass on the whole list again and never finish; points exactly on
    // the line with 0 allowed come here that way.
    if (far < allowed || farthest == 0 || farthest + 1 == points.size())
        return {a, b};
    const auto middle = points.begin() + static_cast<std::ptrdiff_t>(farthest);
    std::vector<point> first = simplify({points.begin(), middle + 1}, allowed);
    const std::vector<point> second = simplify({middle, points.end()}, allowed);
    // Both halves hold the point of the split, so one copy goes.
    first.pop_back();
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

} // namespace painting
