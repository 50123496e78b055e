#pragma once

#include <cstdint>
#include <string_view>

/// A colour as 0xRRGGBB.
using rgb = std::uint32_t;

/// A colour on the way from one to another: the first at 0, the second at 1.
rgb mix(rgb from, rgb to, double share);
/// The colour that these digits write, such as "FFC93C"; black where there is none.
rgb read_Hex(std::string_view digits);

struct point {
    double x = 0;
    double y = 0;
};

/// An upright rectangle; one without width and height is empty and touches nothing.
struct rect {
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    point middle() const { return {x + width / 2, y + height / 2}; }
    bool empty() const { return width <= 0 || height <= 0; }
    bool contains(point p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
    bool overlaps(const rect& other) const {
        // Most are apart: that is asked first.
        return x < other.right() && other.x < right() && y < other.bottom() && other.y < bottom() && !empty() &&
               !other.empty();
    }
    /// The smallest rectangle that holds both; an empty one adds nothing.
    rect joined(const rect& other) const;
    bool operator==(const rect&) const = default;
};

/// An affine transform: x' = a x + c y + tx, y' = b x + d y + ty.
struct matrix {
    double a = 1;
    double b = 0;
    double c = 0;
    double d = 1;
    double tx = 0;
    double ty = 0;

    point apply(point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    /// The upright rectangle round the transformed one.
    rect apply(const rect& r) const;
    /// First this transform, then the outer one.
    matrix inside(const matrix& outer) const;
    /// The transform back; the identity where there is none (a scale of 0).
    matrix inverse() const;

    static matrix from_Pose(double x, double y, double scaleX, double scaleY, double degrees);
};
