/*
 * Builds its picture on the first run after a hide, then places an arc of crumbs and a gliding
 * hand anew at each run, so both ends may move meanwhile.
 */
#include "level/drag_guide.h"

#include "platform/clip.h"
#include "platform/library.h"

#include <algorithm>
#include <cmath>
#include <string>

drag_Guide::drag_Guide() = default;
drag_Guide::~drag_Guide() = default;

void drag_Guide::hide() {
    picture.reset();
    age = 0;
}

void drag_Guide::run(clip& layer, point from, point to) {
    if (!picture) {
        picture = new_Clip("gfx_drag_guide");
        picture->takesMouse = false;
        layer.add_Child(*picture);
    }
    // As one throws a ball: the higher, the farther.
    const double far = std::hypot(to.x - from.x, to.y - from.y);
    const double high = 0.2 * far;
    const auto put = [&](const std::string& part, double way) {
        clip& shown = picture->get_Clip(part);
        shown.x = std::lerp(from.x, to.x, way);
        // The added height is zero at both ends and greatest halfway: with ends 200 apart it lifts
        // the middle by 40.
        shown.y = std::lerp(from.y, to.y, way) - high * 4 * way * (1 - way);
    };
    constexpr int crumbs = 11;
    for (int i = 1; i <= crumbs; ++i) {
        const std::string crumb = "crumb_" + std::to_string(i);
        put(crumb, 1.0 * i / (crumbs + 1));
        // They would cover what is only to be clicked.
        picture->get_Clip(crumb).visible = far > 40;
    }

    constexpr int grips = 12;
    constexpr int travels = 30;
    constexpr int rests = 18;
    // A loop of 60 ticks: at age 27 this gives (27 - 12) / 30 = 0.5, and from 42 to 59 the clamp
    // holds the hand at the goal.
    const double way = std::clamp(1.0 * (age++ % (grips + travels + rests) - grips) / travels, 0.0, 1.0);
    put("hand", way * way * (3 - 2 * way));
}
