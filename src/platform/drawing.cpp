#include "platform/drawing.h"

#include <algorithm>
#include <utility>

bool picture::is_Hit(point p) const {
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
    steps.push_back({step_kind::close, {}, {}, {}});
    return *this;
}

namespace {
// A quarter of a circle as one curve: how far the control points stand from the ends, for radius 1.
constexpr double quarterArc = 0.5523;
} // namespace

outline outline::box(const rect& r, double corner) {
    outline o;
    const double c = std::min({corner, r.width / 2, r.height / 2});
    if (c <= 0)
        return o.move(r.x, r.y).line(r.right(), r.y).line(r.right(), r.bottom()).line(r.x, r.bottom()).close();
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

rect outline::get_Bounds() const {
    bool any = false;
    double left = 0, top = 0, right = 0, bottom = 0;
    const auto take = [&](point p) {
        left = any ? std::min(left, p.x) : p.x;
        right = any ? std::max(right, p.x) : p.x;
        top = any ? std::min(top, p.y) : p.y;
        bottom = any ? std::max(bottom, p.y) : p.y;
        any = true;
    };
    for (const step& s : steps) {
        if (s.kind == step_kind::close)
            continue;
        take(s.to);
        if (s.kind == step_kind::curve) {
            take(s.control1);
            take(s.control2);
        }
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
