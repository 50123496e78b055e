#pragma once

#include "battle/critter.h"
#include "platform/geometry.h"

#include <vector>

// What the eye of a player takes in.

/// True when a critter that stands at one place strikes walkers at the other.
bool is_In_Reach(point from, point at);

/// The types of a critter, and as negative numbers those against which it wears a potion.
std::vector<int> get_Look(const critter& who);
/// How well a type of attack does against such a look.
double get_Effectiveness(int type, const std::vector<int>& look);

/// Where a walker will be: on along its road at its present speed.
class way_Ahead {
public:
    explicit way_Ahead(const critter& who);

    point after(double updates) const;
    double length() const;
    /// How far it is to a place on the road, or -1 when the road does not lead there any more.
    double distance_To(point goal) const;
    double get_Speed() const { return speed; }

private:
    point at;
    double speed;
    std::vector<point> corners;
};
