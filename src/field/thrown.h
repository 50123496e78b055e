#pragma once

#include "battle/path_effect.h"

#include <functional>

/// How one kind of object flies and what it does to whom it touches.
struct thrown_row {
    const char* clip;
    /// Whoever still shows a hit with this key is spared.
    const char* hitKey;
    /// Pixels an update: at first, what it gains in each, and the most.
    double speed = 1;
    double gain = 0;
    double top = 1000;
    /// Share of the victim's total life: as a rule, when it resists the type, and when the type cannot touch it.
    double share = 0;
    double resisted = -1;
    double immune = -1;
    /// Follows its target instead of flying to a place.
    bool chases = false;
    /// Hurts nobody but its target.
    bool onlyTarget = false;
    /// Ends with its first hit.
    bool once = false;
    /// Grows from its first update on, and touches nobody before this one.
    int armedAt = 0;
    bool grows = false;
    /// Touches nobody on its way, but lies for so many updates where it arrives.
    int lies = 0;
    double scale = 1;
};

/// A rock, a sting or a wave that a boss throws at the player's critters. It outlives its thrower and hits in its name.
class path_effect_thrown : public path_effect {
public:
    path_effect_thrown(const thrown_row& what, critter& user, attack& by, point goal, critter* aimedAt = nullptr);

    /// In place of the share of life.
    std::function<int(critter& who)> figure;
    /// In place of any damage.
    std::function<void(critter& who)> strike;
    /// Asked in each update once it is armed; true ends it.
    std::function<bool(path_effect_thrown& me)> snatches;
    std::function<void()> atEnd;

    bool run() override;
    void onCollision(critter& who) override;
    void remove_Me() override;

private:
    int get_Damage(critter& who);

    const thrown_row& row;
    std::shared_ptr<attack> whichAttack;
    point goal;
    critter* target;
    double speed;
    int lain = 0;
};
