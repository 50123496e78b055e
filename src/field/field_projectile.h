#pragma once

#include "battle/path_effect.h"

#include <functional>
#include <utility>
#include <vector>

/// A shot that an attack sends across the field. It flies straight on and hurts every opponent on its way: in full at
/// the first touch, at a quarter when it still touches later, and then no more. Whoever was hit by a shot of the same
/// attack a moment ago is spared.
class path_effect_projectile : public path_effect {
public:
    path_effect_projectile(critter& user, attack& by, std::unique_ptr<clip> picture);

    std::shared_ptr<attack> whichAttack;
    /// The key of the hit marks; shots with the same one spare each other's victims.
    std::string attackName;
    /// The picture is a critter's: it plays by itself and never flies head down.
    bool isCritterGfx = false;
    bool effectNeedRotation = false;
    /// Hits everybody at every touch, a tenth weaker after each.
    bool fades = false;
    /// The damage against a critter; the attack's own when left out.
    std::function<int(critter& who)> figure;
    /// What a hit does besides, given that damage.
    std::function<void(critter& who, int damage)> payload;

    /// Starts at the user toward a place of the map; the angle is added in degrees.
    void launch(point goal, double vel = 15, double angleChange = 0);
    bool run() override;
    void onCollision(critter& who) override;

private:
    double get_Target_Percentage(critter& who);

    double xSpeed = 0;
    double ySpeed = 0;
    point initial;
    int tenths = 10;
    std::vector<std::pair<critter*, int>> targetList;
};

/// Chases one critter, faster and faster, and strikes the first one that it touches.
class path_effect_homing_projectile : public path_effect {
public:
    path_effect_homing_projectile(critter& user, attack& by, critter& target, std::unique_ptr<clip> picture,
                                  std::unique_ptr<clip> lockOn);

    double vel = 1;

    bool run() override;
    void onCollision(critter& who) override;
    void remove_Me() override;

private:
    void run_Projectile();

    std::shared_ptr<attack> whichAttack;
    critter& target;
    bool reachedSpot = false;
};
