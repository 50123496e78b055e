/*
 * Builds outlines and lists of drawing acts as plain data and works out where they lie; nothing is
 * painted here. The outline methods append one step each and return the same outline, so calls can
 * be chained, and box and ellipse are such chains. A step stores only where it ends, so get_Bounds
 * has to follow the pen from step to step. The drawing methods likewise append acts in the order
 * of the calls, and each act owns its shape and paint.
 */
#include "platform/drawing.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

bool picture::is_Hit(point p) const {
    // The bounds come first, so a hit box that sticks out of them has no effect there.
    if (!bounds.contains(p))
        return false;
    return hitBoxes.empty() || std::ranges::any_of(hitBoxes, [p](const rect& box) { return box.contains(p); });
}

outline& outline::move(double x, double y) {
    steps.push_back({step_kind::move, {x, y}, {}, {}});
    return *this;
}

outline& outline::line(double x, double y) {
    steps.push_back({step_kind::line, {x, y}, {}, {}});
    return *this;
}

outline& outline::curve(point control1, point control2, point to) {
    steps.push_back({step_kind::curve, to, control1, control2});
    return *this;
}

outline& outline::close() {
    // The point of a close step stays 0,0 and means nothing; whoever walks the steps must take the
    // start of the figure instead.
    steps.push_back({step_kind::close, {}, {}, {}});
    return *this;
}

namespace {
// A quarter of a circle as one curve: how far the control points stand from the ends, for radius 1.
constexpr double quarterArc = 0.5523;
} // namespace

outline outline::box(const rect& r, double corner) {
    outline o;
    // A corner never takes more than half of the shorter side: 20 on a box of 30 by 10 becomes 5.
    // At 0 or less the box gets four plain corners.
    const double c = std::min({corner, r.width / 2, r.height / 2});
    if (c <= 0)
        return o.move(r.x, r.y).line(r.right(), r.y).line(r.right(), r.bottom()).line(r.x, r.bottom()).close();
    // How far the control points stand from the sharp corner: for a corner of 10 it is 10 *
    // 0.4477, about 4.48.
    const double k = c * (1 - quarterArc);
    return o.move(r.x + c, r.y)
        .line(r.right() - c, r.y)
        .curve({r.right() - k, r.y}, {r.right(), r.y + k}, {r.right(), r.y + c})
        .line(r.right(), r.bottom() - c)
        .curve({r.right(), r.bottom() - k}, {r.right() - k, r.bottom()}, {r.right() - c, r.bottom()})
        .line(r.x + c, r.bottom())
        .curve({r.x + k, r.bottom()}, {r.x, r.bottom() - k}, {r.x, r.bottom() - c})
        .line(r.x, r.y + c)
        .curve({r.x, r.y + k}, {r.x + k, r.y}, {r.x + c, r.y})
        .close();
}

outline outline::ellipse(point m, double rx, double ry) {
    const double kx = rx * quarterArc;
    const double ky = ry * quarterArc;
    return outline()
        .move(m.x - rx, m.y)
        .curve({m.x - rx, m.y - ky}, {m.x - kx, m.y - ry}, {m.x, m.y - ry})
        .curve({m.x + kx, m.y - ry}, {m.x + rx, m.y - ky}, {m.x + rx, m.y})
        .curve({m.x + rx, m.y + ky}, {m.x + kx, m.y + ry}, {m.x, m.y + ry})
        .curve({m.x - kx, m.y + ry}, {m.x - rx, m.y + ky}, {m.x - rx, m.y})
        .close();
}

namespace {

/// Where a curve turns back between its ends, from 0 to 1; values outside don't count.
std::array<double, 2> find_Turns(double from, double control1, double control2, double to) {
    // These are the factors of the curve's slope, divided by 3, as a t² + b t + c; the curve turns
    // where that is 0. For 0, 10, 10, 0 they are 0, -20 and 10.
    const double a = to - 3 * control2 + 3 * control1 - from;
    const double b = 2 * (control2 - 2 * control1 + from);
    const double c = control1 - from;
    // Without a square term the slope is a straight line with one zero, above at -10 / -20 = 0.5.
    // Dividing by such a small value below would give useless results. The -1 stands for no turn.
    if (std::abs(a) < 1e-12)
        return {b != 0 ? -c / b : -1, -1};
    const double under = b * b - 4 * a * c;
    if (under < 0)
        return {-1, -1};
    const double root = std::sqrt(under);
    return {(-b + root) / (2 * a), (-b - root) / (2 * a)};
}

double get_Curve_Place(double from, double control1, double control2, double to, double at) {
    const double rest = 1 - at;
    return rest * rest * rest * from + 3 * rest * rest * at * control1 + 3 * rest * at * at * control2 +
           at * at * at * to;
}

} // namespace

rect outline::get_Bounds() const {
    bool any = false;
    double left = 0, top = 0, right = 0, bottom = 0;
    // The first point sets all four sides; otherwise 0,0 would count as part of every outline.
    const auto take = [&](point p) {
        left = any ? std::min(left, p.x) : p.x;
        right = any ? std::max(right, p.x) : p.x;
        top = any ? std::min(top, p.y) : p.y;
        bottom = any ? std::max(bottom, p.y) : p.y;
        any = true;
    };
    point at, start;
    for (const step& s : steps) {
        // Closing leads the pen back to the last move, where a curve that follows would begin.
        if (s.kind == step_kind::close) {
            at = start;
            continue;
        }
        take(s.to);
        if (s.kind == step_kind::curve) {
            const auto take_Turn = [&](double turn) {
                // The ends are taken as points of their own. Control points are not, as the curve
                // need not reach them: 0, 10, 10, 0 gets only to 7.5.
                if (turn > 0 && turn < 1)
                    take({get_Curve_Place(at.x, s.control1.x, s.control2.x, s.to.x, turn),
                          get_Curve_Place(at.y, s.control1.y, s.control2.y, s.to.y, turn)});
            };
            std::ranges::for_each(find_Turns(at.x, s.control1.x, s.control2.x, s.to.x), take_Turn);
            std::ranges::for_each(find_Turns(at.y, s.control1.y, s.control2.y, s.to.y), take_Turn);
        }
        // Only now, since the curve above still needed the place where it began.
        at = s.to;
        if (s.kind == step_kind::move)
            start = s.to;
    }
    return {left, top, right - left, bottom - top};
}

void drawing::fill(outline shape, paint colour) {
    acts.push_back({act_kind::fill, std::move(shape), std::move(colour), 0, {}});
}

void drawing::fill_Even_Odd(outline shape, paint colour) {
    acts.push_back({act_kind::fill_even_odd, std::move(shape), std::move(colour), 0, {}});
}

void drawing::stroke(outline shape, paint colour, double width) {
    acts.push_back({act_kind::stroke, std::move(shape), std::move(colour), width, {}});
}

void drawing::push(const matrix& place) {
    acts.push_back({act_kind::push, {}, 0, 0, place});
}

void drawing::clip(outline shape) {
    acts.push_back({act_kind::clip, std::move(shape), 0, 0, {}});
}

void drawing::pop() {
    acts.push_back({act_kind::pop, {}, 0, 0, {}});
}
