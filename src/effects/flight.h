#pragma once

#include "effects/effects.h"

#include <functional>
#include <optional>

class path_effect;

/// How most attacks land: clips that fly from the user to the target and strike there. The attack has worked out the
/// damage before; it fills this in, adds it to its user and forgets it.
class effects_projectile : public effect_kind<effects_projectile, effects_simple_ani> {
public:
    /// Makes the pictures that fly: one for a single shot, a new one for each of several.
    using maker = std::function<std::unique_ptr<clip>()>;

    effects_projectile(critter& target, critter& user, attack& by, int damage, maker picture, int speed = 15);
    ~effects_projectile() override;

    critter& targetCritter;
    int totalDamage;

    // --- how it flies
    // -------------------------------------------------------------------------------------------------
    /// Pixels an update, and how near is near enough.
    double projectileSpeed;
    /// Above 1, a clip starts every third update.
    int numProjectile = 1;
    /// First rises straight up, `projectileSpeed` being the speed at the start.
    bool launches = false;
    /// Flies there instead of to the target.
    std::optional<point> overrideLocation;
    /// At the end the user stands there.
    bool moveParent = false;
    bool needAngle = false;
    bool needDirection = true;
    bool dirOpposite = false;
    bool doRotation = false;
    double rotationAmount = 30;
    bool doSpin = false;
    /// Each of several clips has a size of its own.
    bool doRandomProjectile = false;
    tint projectileTint;
    double projectileAlpha = 1;
    /// A clip that rides on the flying one, or that plays on arrival: from "bite" to "end", or from its first frame
    /// with blows at "a1", "a2" ... and "end".
    std::unique_ptr<clip> extraMC;
    bool isBite = false;
    bool isScratch = false;
    int doMultiple = 0;

    // --- what it does
    // -------------------------------------------------------------------------------------------------
    bool doDamage = true;
    /// How many arrivals hurt; -1 all.
    int numberOfProjectilesHit = -1;
    /// Percent of what was taken from the target, which comes back on the user.
    int recoilPercent = 0;
    /// Called once, at the first arrival, unless the attack had no effect at all. `absorbed` tells that the target
    /// lives on attacks of this type and only the harmless part is left.
    std::function<void(critter& target, bool absorbed)> payload;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    enum class stage_of_flight : std::uint8_t { flying, held, done };

    void set_Target_Point();
    void dress(clip& gfx) const;
    void launch_Next();
    stage_of_flight run_Projectile(clip& gfx);
    stage_of_flight arrive(clip& gfx);
    void face(clip& gfx, double xStep, double yStep);
    void spin(clip& gfx) const;
    void set_Angle(clip& gfx) const;
    void projectile_Hit();

    maker makePicture;
    double originalProjectileSpeed;
    point targetPoint;
    std::vector<std::unique_ptr<clip>> projectileList;
    int currentProjectiles = 0;
    std::string lastDir;
    bool gotThere = false;
    int currentHit = 0;
    bool hadMultiple = false;
    bool firstHit = false;
    bool absorbs = false;
};

/// A clip drawn from the user to the target for 15 updates. At the 5th and the 11th the target takes half of the
/// damage, and so does every opponent that the clip touches.
class effects_beam : public effect_kind<effects_beam, effects_simple_ani> {
public:
    effects_beam(critter& target, critter& user, attack& by, int damage, std::unique_ptr<clip> beam);

    critter& targetCritter;
    int totalDamage;
    /// The direction, when it does not point at the target.
    std::optional<point> direction;
    /// Points at the target anew in every update.
    bool followTarget = false;
    /// Looks at everybody on the field.
    bool targetAll = false;
    /// A share of the own total life instead of the damage, for those on the player's side and for the enemies.
    double damagePercFriendly = -1;
    double damagePercEnemy = -1;
    /// Heals the enemies and takes a tenth of the life of others for the user.
    bool isLifeBeam = false;
    /// Called for every critter hit, at each pulse.
    std::function<void(critter& target)> payload;

    void init() override;
    void run() override;

private:
    void aim();
    void pulse();
    void strike(critter& who);
    void touch_With_Life(critter& who);
    bool touches_Beam(const critter& who) const;

    point targetPoint;
    double originalType = 1;
    int lastLife = 0;
};
