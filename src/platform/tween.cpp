/*
 * Computes motion from tick counts: a value easing towards its goal, and small repeated hops above
 * a node's ground.
 */
#include "platform/tween.h"

#include "platform/node.h"
#include "platform/stage.h"

#include <algorithm>
#include <cmath>

tween::tween(double from, double to, double seconds)
    : start(from), end(to), total(std::max(1, static_cast<int>(std::lround(seconds * stage::ticksPerSecond)))) {}

double tween::get() const {
    if (is_Done())
        return end;
    const double left = 1 - 1.0 * ticks / total;
    // Halfway, left is 0.5 and its fifth power 1/32, so from 0 to 32 the value is already 31.
    return end - (end - start) * std::pow(left, 5);
}

void tween::run() {
    if (!is_Done())
        ++ticks;
}

double get_Hop(int tick) {
    constexpr int every = 45;
    constexpr int lasts = 10;
    constexpr double high = 6;
    // A hop fills the first 10 of 45 ticks; at tick 5, way is 0.5 and the height 6.
    const double way = 1.0 * (tick % every) / lasts;
    return way < 1 ? high * 4 * way * (1 - way) : 0;
}

void hopping::run(node& what, bool hops) {
    // The ground is taken once, so later outside changes to y are overwritten.
    if (ticks++ == 0)
        ground = what.y;
    what.y = ground - (hops ? get_Hop(ticks) : 0);
}
