#pragma once

#include "battle/effects.h"

#include <functional>
#include <optional>

/// A clip drawn from the user to the target for 15 updates. At the 5th and the 11th the target takes half of the
/// damage, and so does every opponent that the clip touches.
class effects_beam : public effect_kind<effects_beam, effects_simple_ani> {
public:
    effects_beam(critter& target, critter& user, attack& by, int damage, std::unique_ptr<clip> beam);

    critter& targetCritter;
    int totalDamage;
    /// From the user to the place that it is meant for, where it does not point at the target. Such a beam reaches at
    /// least a little past that.
    std::optional<point> direction;
    /// Who stands there, if anybody: it points at the body as that is seen.
    const critter* marked = nullptr;
    /// Looks at everybody on the field.
    bool targetAll = false;
    /// A share of their own total life instead of the damage, for the player's side and for the enemies.
    double damagePercFriendly = -1;
    double damagePercEnemy = -1;
    /// Heals the enemies, and takes a tenth of the life of all others for the user.
    bool isLifeBeam = false;
    /// The damage against others than the target; the attack's own when left out.
    std::function<int(critter& who)> figure;
    /// Called for every critter hit, at each pulse.
    std::function<void(critter& who)> payload;

    void init() override;
    void run() override;

protected:
    void do_At_Remove() override;

private:
    void aim();
    void follow_User();
    void pulse();
    void strike(critter& who);
    void touch_With_Life(critter& who);
    bool touches_Beam(const critter& who) const;

    clip holder;
    double startLift = 0;
    double originalType = 1;
    int lifeTaken = 0;
};
