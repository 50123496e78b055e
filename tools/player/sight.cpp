/*
 * Judges what strikes whom, how well an attack type does, and where a walker is going. A way_Ahead
 * copies position, speed and the remaining corners when it is built, so its answers do not follow
 * the critter afterwards; each walks the legs from that position in order.
 */
#include "sight.h"

#include "battle/attack.h"
#include "battle/effects.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>
#include <utility>

bool is_In_Reach(point from, point at) {
    // A walker is struck as soon as its edge comes near.
    constexpr double most = critter::REACH + 18;
    // A square rather than a circle, with its border outside.
    return std::abs(from.x - at.x) < most && std::abs(from.y - at.y) < most;
}

std::vector<int> get_Look(const critter& who) {
    static constexpr std::pair<const char*, int> potions[] = {
        {"resistGrass", GRASS}, {"resistPoison", POISON}, {"resistWater", WATER}, {"resistFire", FIRE},
        {"resistSteel", STEEL}, {"resistRock", ROCK},     {"resistIce", ICE},     {"resistGround", GROUND}};
    std::vector<int> look = who.myProfile.get_Type_List();
    // Potions count only for those that stand still; a walker's look is just its types.
    if (who.is_Still()) {
        for (const auto& [stamp, type] : potions) {
            if (who.find_Effect<effects_stamp>(stamp))
                look.push_back(-type);
        }
    }
    return look;
}

double get_Effectiveness(int type, const std::vector<int>& look) {
    double product = 1;
    // A matching potion makes the whole product 0, while potions against other types leave it
    // alone.
    for (const int one : look)
        product *= one > 0 ? attack::check_Types(type, one) : one == -type ? 0 : 1;
    return product;
}

way_Ahead::way_Ahead(const critter& who) : at{who.x, who.y}, speed(std::hypot(who.xSpeed, who.ySpeed)) {
    const int step = who.turnedAround ? -1 : 1;
    // Starts beyond the current point and ends at the first missing index: from 3 it looks for 4,
    // 5 and so on, or 2, 1 when turned around.
    for (int i = who.currentPoint + step;; i += step) {
        const auto found = std::ranges::find(who.walkList, i, &walk_point::index);
        if (found == who.walkList.end())
            break;
        corners.push_back({found->x, found->y});
    }
}

point way_Ahead::after(double updates) const {
    double left = speed * updates;
    point here = at;
    for (const point& corner : corners) {
        const double leg = std::hypot(corner.x - here.x, corner.y - here.y);
        if (leg >= left) {
            // With no way left and a leg of length 0, the division would give NaN.
            if (leg > 0) {
                here.x += (corner.x - here.x) / leg * left;
                here.y += (corner.y - here.y) / leg * left;
            }
            return here;
        }
        left -= leg;
        here = corner;
    }
    // Whoever would get past the last corner stays there.
    return here;
}

double way_Ahead::length() const {
    double sum = 0;
    point here = at;
    for (const point& corner : corners) {
        sum += std::hypot(corner.x - here.x, corner.y - here.y);
        here = corner;
    }
    return sum;
}

double way_Ahead::distance_To(point goal) const {
    double sum = 0;
    point here = at;
    for (const point& corner : corners) {
        // On a leg along an axis this is the nearest place to the goal: from (0,0) to (100,0),
        // goal (60,30) gives (60,0), 30 away, so the answer is 60.
        const double x = std::clamp(goal.x, std::min(here.x, corner.x), std::max(here.x, corner.x));
        const double y = std::clamp(goal.y, std::min(here.y, corner.y), std::max(here.y, corner.y));
        if (std::hypot(goal.x - x, goal.y - y) < 45)
            return sum + std::hypot(x - here.x, y - here.y);
        sum += std::hypot(corner.x - here.x, corner.y - here.y);
        here = corner;
    }
    return -1;
}
