#pragma once

#include "platform/clip.h"

/// A knob on a rail that the pointer drags. It handles its own presses: the game hears of them without a target.
/// The art "slider" brings the rail, the filling up to the knob and the knob itself.
class slider : public clip {
public:
    /// `snap` is the step between two values, `tick` the distance of the marks along the rail.
    slider(double minimum, double maximum, double snap, double tick, double value);

    double get_Value() const { return value; }
    void set_Value(double wanted);
    /// A twentieth of the way up or down.
    void step(int side) { set_Value(value + side * (maximum - minimum) / 20); }
    /// Puts the knob under a point of the slider's own coordinates.
    void drag_To(point inside);

private:
    std::unique_ptr<shape> marksBelow;
    double minimum;
    double maximum;
    double snap;
    double value = 0;
    /// The two ends of the knob's way.
    double left = 0;
    double right = 0;
};
