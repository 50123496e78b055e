/*
 * Small number rules, with `to_Int` as the guarded way from double to int.
 */
#include "catalogue/formulas.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

int get_Exp_To_Level(int level) {
    // The leading 1.0 makes the whole product a double, so the cube cannot overflow an int. Level
    // 5 gives 87.5, cut to 87.
    return to_Int(1.0 * level * level * level * 0.7);
}

double get_Height_On_Map(int num, double metres) {
    // These are long rather than high.
    constexpr std::array halved = {23, 24, 79, 162, 206, 336};
    const double h = std::ranges::find(halved, num) != halved.end() ? metres / 2 : metres;
    return h <= 3 ? 25.225 + 31.25 * h : 94.786 + 4.73 * h;
}

int to_Int(double value) {
    constexpr int most = std::numeric_limits<int>::max();
    constexpr int least = std::numeric_limits<int>::min();
    // NaN fails both comparisons below and would reach the cast, which is undefined for it.
    if (std::isnan(value))
        return 0;
    if (value >= most)
        return most;
    if (value <= least)
        return least;
    return static_cast<int>(value);
}
