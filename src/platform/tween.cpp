#include "platform/tween.h"

#include "platform/stage.h"

#include <algorithm>
#include <cmath>

tween::tween(double from, double to, double seconds)
    : start(from), end(to), total(std::max(1, static_cast<int>(std::lround(seconds * stage::ticksPerSecond)))) {}

double tween::get() const {
    if (is_Done())
        return end;
    const double left = 1 - 1.0 * ticks / total;
    return end - (end - start) * std::pow(left, 5);
}

void tween::run() {
    if (!is_Done())
        ++ticks;
}
