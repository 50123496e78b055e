#include "catalogue/formulas.h"

#include <cmath>
#include <limits>

int get_Exp_To_Level(int level) {
    return to_Int(1.0 * level * level * level * 0.7);
}

int to_Int(double value) {
    constexpr int most = std::numeric_limits<int>::max();
    constexpr int least = std::numeric_limits<int>::min();
    if (std::isnan(value))
        return 0;
    if (value >= most)
        return most;
    if (value <= least)
        return least;
    return static_cast<int>(value);
}
