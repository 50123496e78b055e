#pragma once

#include "battle/effects.h"

#include <functional>

/// How large somebody is shown, also when a blow squashes it: a copy of its picture that flies is as large as that.
double get_Shown_Size(const critter& who);

/// Where a way leads, in degrees from the right.
double get_Heading(point way);

/// How most attacks land: clips that fly from the user to the target and strike there. The attack has worked out the
/// damage before; it fills this in, adds it to its user and forgets it. It flies on when its user is called back.
///
/// Its clips move beside the place of their user, as the rules reckon. They are shown on the map in front of everybody,
/// from body to body as these are seen, which may be higher than they are.
class effects_projectile : public effect_kind<effects_projectile, effects_simple_ani> {
public:
    /// Makes the pictures that fly, a new one for each.
    using maker = std::function<std::unique_ptr<clip>()>;

    effects_projectile(critter& target, critter& user, attack& by, int damage, maker picture, int speed = 15);
    ~effects_projectile() override;

    critter& targetCritter;
    int totalDamage;

    // --- how it flies -----------------------------------------------------------------------------------------------
    /// Pixels an update, and how near is near enough.
    double projectileSpeed;
    /// Above 1, a clip starts every third update.
    int numProjectile = 1;
    /// Above 0 it first climbs, that many pixels in the first update and 5 fewer in each that follows.
    double riseSpeed = 0;
    /// Points along its way, turns on and on.
    bool needAngle = false;
    /// With a clip that rides along, a copy of somebody turns to the side of its way, or to the other one.
    bool needDirection = true;
    bool dirOpposite = false;
    bool doSpin = false;
    double rotationAmount = 0;
    /// Each of several clips has a size of its own and starts a little aside.
    bool doRandomProjectile = false;
    double startAbove = 0;
    tint projectileTint;
    double projectileAlpha = 1;
    /// A clip that rides on the flying one. A bite plays from "bite" to "end" on arrival; a strike appears on arrival
    /// and plays to "end". The hit waits for that label.
    std::unique_ptr<clip> extraMC;
    bool isBite = false;
    bool isScratch = false;
    /// How many blows a strike has at "a1", "a2" ... before its last one.
    int doMultiple = 0;

    // --- what it does -----------------------------------------------------------------------------------------------
    bool doDamage = true;
    /// How many arrivals hurt; -1 all.
    int numberOfProjectilesHit = -1;
    /// The share of what was taken from the target that comes back on the user.
    double recoilPercent = 0;
    /// Set by the hit: its target lives on such attacks.
    bool absorbs = false;
    /// Called at the first arrival, unless the attack had no effect at all.
    std::function<void(critter& target)> payload;
    /// Called when all is over, whether anything hit or not.
    std::function<void()> atEnd;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    enum class way : std::uint8_t { on, held, done };

    /// One clip, and where it is beside the place of its user.
    struct flyer {
        std::unique_ptr<clip> gfx;
        point at;
    };

    void set_Target_Point();
    point dress(clip& gfx);
    void show_At(clip& gfx, point at) const;
    void launch_Next();
    void run_Several();
    way run_Projectile(clip& gfx, point& at);
    way arrive(clip& gfx);
    way strike();
    void face(clip& gfx, double xStep, double yStep) const;
    void projectile_Hit();

    maker makePicture;
    double originalProjectileSpeed;
    point targetPoint;
    /// Where the only clip is.
    point place;
    std::vector<flyer> projectileList;
    double startLift = 0;
    int currentProjectiles = 0;
    bool gotThere = false;
    int currentHit = 1;
    bool firstHit = false;
};
