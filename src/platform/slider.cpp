/*
 * Turns a value into the place of the knob and the width of the filling, and a pointer position
 * back into a value. The constructor measures the rail first, because set_Value needs both ends of
 * the way.
 */
#include "platform/slider.h"

#include "platform/library.h"

#include <algorithm>
#include <cmath>

slider::slider(double lowest, double highest, double step, double tick, double start)
    : clip(library::get().find("slider")), minimum(lowest), maximum(highest), snap(step) {
    const rect rail = get_Clip("rail").get_Bounds();
    // A rail from 0 to 100 with height 10 leaves the knob the way from 5 to 95.
    left = rail.x + rail.height / 2;
    right = rail.right() - rail.height / 2;
    if (tick > 0 && maximum > minimum) {
        const int marks = static_cast<int>(std::lround((maximum - minimum) / tick));
        drawing lines;
        for (int i = 0; i <= marks; ++i) {
            const double x = left + (right - left) * i / marks;
            lines.stroke(outline().move(x, rail.bottom() + 5).line(x, rail.bottom() + 8), paint(0x33194A, 0.4), 1.5);
        }
        const rect below{left - 1, rail.bottom() + 4, right - left + 2, 5};
        const auto look = std::make_shared<drawn_picture>(below, [lines] { return lines; });
        marksBelow = std::make_unique<shape>(look);
        add_Child_At(*marksBelow, 0);
    }
    set_Value(start);
}

void slider::set_Value(double wanted) {
    // Steps count from the minimum: from 10 to 20 by 4, a wanted 17 becomes 18. A wanted 20 rounds
    // to 22, so the clamp must follow.
    if (snap > 0)
        wanted = minimum + std::round((wanted - minimum) / snap) * snap;
    value = std::clamp(wanted, minimum, maximum);
    const double part = maximum > minimum ? (value - minimum) / (maximum - minimum) : 0;
    get_Clip("knob").x = left + (right - left) * part;
    get_Clip("filling").scaleX = part;
}

void slider::drag_To(point inside) {
    set_Value(minimum + (maximum - minimum) * (inside.x - left) / std::max(1.0, right - left));
}
