/*
 * Does the arithmetic for colours, upright rectangles and affine transforms; every result is a new
 * value. A matrix comes from from_Pose, is carried into its surroundings by inside, and is turned
 * round by inverse.
 */
#include "platform/geometry.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

rgb mix(rgb from, rgb to, double share) {
    rgb mixed = 0;
    for (const int shift : {16, 8, 0}) {
        // Each channel is blended by itself: half way from 00 to FF is 127.5, rounded to 0x80. The
        // share must lie from 0 to 1, or a channel can spill into its neighbours.
        const double a = from >> shift & 0xFF, b = to >> shift & 0xFF;
        mixed |= static_cast<rgb>(std::lround(a + (b - a) * share)) << shift;
    }
    return mixed;
}

rgb read_Hex(std::string_view digits) {
    rgb colour = 0;
    // Reading stops at the first character that is no hex digit, so "#FFC93C" gives 0.
    std::from_chars(digits.data(), digits.data() + digits.size(), colour, 16);
    return colour;
}

rect rect::joined(const rect& other) const {
    if (other.empty())
        return *this;
    if (empty())
        return other;
    const double left = std::min(x, other.x);
    const double top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left, std::max(bottom(), other.bottom()) - top};
}

rect matrix::apply(const rect& r) const {
    // Without a turn two edges are enough. A negative scale swaps them: x 10 and width 5 under a =
    // -1 give left -15, still with width 5.
    if (b == 0 && c == 0) {
        const double left = a >= 0 ? a * r.x : a * r.right();
        const double top = d >= 0 ? d * r.y : d * r.bottom();
        return {left + tx, top + ty, std::abs(a) * r.width, std::abs(d) * r.height};
    }
    const point corners[] = {apply(point{r.x, r.y}), apply(point{r.right(), r.y}), apply(point{r.x, r.bottom()}),
                             apply(point{r.right(), r.bottom()})};
    const auto [left, right] = std::ranges::minmax(corners, {}, &point::x);
    const auto [top, bottom] = std::ranges::minmax(corners, {}, &point::y);
    return {left.x, top.y, right.x - left.x, bottom.y - top.y};
}

matrix matrix::inside(const matrix& outer) const {
    return {outer.a * a + outer.c * b,
            outer.b * a + outer.d * b,
            outer.a * c + outer.c * d,
            outer.b * c + outer.d * d,
            outer.a * tx + outer.c * ty + outer.tx,
            outer.b * tx + outer.d * ty + outer.ty};
}

matrix matrix::inverse() const {
    // At 0 the transform flattens everything to a line or a point, and there is no way back.
    const double size = a * d - b * c;
    if (size == 0)
        return {};
    return {d / size, -b / size, -c / size, a / size, (c * ty - d * tx) / size, (b * tx - a * ty) / size};
}

matrix matrix::from_Pose(double x, double y, double scaleX, double scaleY, double degrees) {
    if (degrees == 0)
        return {scaleX, 0, 0, scaleY, x, y};
    // A positive angle turns the x axis towards the y axis: at 90 degrees, 1,0 goes to 0,1.
    const double turn = degrees * std::numbers::pi / 180;
    const double cosine = std::cos(turn);
    const double sine = std::sin(turn);
    return {cosine * scaleX, sine * scaleX, -sine * scaleY, cosine * scaleY, x, y};
}
