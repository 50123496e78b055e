#pragma once

#include "platform/geometry.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// What a shape on the display list shows. The game knows only where it is; the front knows how to draw each kind.
class picture {
public:
    virtual ~picture() = default;

    rect bounds;
    /// Where the pointer hits it, finer than the bounds; none means the bounds themselves.
    std::vector<rect> hitBoxes;
    /// For a page of a flip-book: the one before it, and for the first the last. Where there is no time to draw a page,
    /// an older one is shown a moment longer.
    std::weak_ptr<const picture> pageBefore;

    bool is_Hit(point p) const;
};

/// A line of straight and curved steps, closed or open.
class outline {
public:
    enum class step_kind : std::uint8_t { move, line, curve, close };
    struct step {
        step_kind kind;
        point to;
        point control1;
        point control2;
    };
    std::vector<step> steps;

    outline& move(double x, double y);
    outline& line(double x, double y);
    outline& curve(point control1, point control2, point to);
    outline& close();
    /// Adds steps in the notation of vector drawings, such as "M0,0L10-5q4,4 8,0z"; false when it cannot be read.
    [[nodiscard]] bool add_Path(std::string_view written);

    static outline box(const rect& r, double corner = 0);
    static outline ellipse(point middle, double radiusX, double radiusY);
    static outline circle(point middle, double radius) { return ellipse(middle, radius, radius); }

    /// The rectangle that just holds the line.
    rect get_Bounds() const;
};

/// Plain colour, or a straight blend between two places when `stops` has entries.
struct paint {
    struct stop {
        double at;
        rgb colour;
        double alpha = 1;
    };
    rgb colour = 0;
    double alpha = 1;
    std::vector<stop> stops;
    point from;
    point to;

    paint(rgb plain, double strength = 1) : colour(plain), alpha(strength) {}
};

/// A picture made by code: fills, lines, clips and transforms, in the order in which they are laid.
class drawing {
public:
    enum class act_kind : std::uint8_t { fill, fill_even_odd, stroke, clip, push, pop };
    struct act {
        act_kind kind;
        outline shape;
        paint colour = 0;
        double width = 0;
        matrix place;
    };
    std::vector<act> acts;

    void fill(outline shape, paint colour);
    void fill_Even_Odd(outline shape, paint colour);
    /// Lines have round ends and joins.
    void stroke(outline shape, paint colour, double width);
    /// Until the matching pop, everything is placed by the transform.
    void push(const matrix& place);
    /// Until the pop of the push before it, only what lies inside the shape is seen.
    void clip(outline shape);
    void pop();
};

/// A drawing that is made when it is first shown, so that a thousand possible pictures cost nothing.
class drawn_picture : public picture {
public:
    std::function<drawing()> draw;

    drawn_picture(const rect& box, std::function<drawing()> maker) : draw(std::move(maker)) { bounds = box; }
};
