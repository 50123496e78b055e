#pragma once

#include "effects/path_effect.h"

#include <utility>
#include <vector>

/// A shot that an attack sends across the field. It flies straight on and hurts every opponent on its way: in full at
/// the first touch, at a quarter when it still touches later, and then no more. Whoever was hit by a shot of the same
/// attack a moment ago is spared.
class path_effect_projectile : public path_effect {
public:
    /// `turns` points the picture along the line of flight, `angle` is added to it in degrees. The picture of a critter
    /// (`isCritter`) plays by itself and never flies head down.
    path_effect_projectile(critter& user, attack& by, const critter& target, std::unique_ptr<clip> picture,
                           double speed = 15, double angle = 0, bool turns = false, bool isCritter = false);

    double vel;
    std::shared_ptr<attack> whichAttack;
    /// The key of the hit marks; shots with the same one spare each other's victims.
    std::string attackName;

    bool run() override;
    void onCollision(critter& who) override;

protected:
    /// One hit with the given share of the damage.
    virtual void do_Collision(critter& who, double share);

    double xSpeed = 0;
    double ySpeed = 0;

private:
    double get_Target_Percentage(critter& who);

    double initialX;
    double initialY;
    bool isCritterGfx;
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
