#pragma once

#include "battle/path_effect.h"

#include <functional>

enum class hazard_kind : std::uint8_t { spikes, stones, toxic };

/// Lies on the ground for a minute and hurts the user's opponents that cross it: spikes and stones strike, each victim
/// once in 36 updates; a toxic floor poisons.
class path_effect_hazard : public path_effect {
public:
    path_effect_hazard(critter& user, hazard_kind what, attack& by);

    const hazard_kind kind;

    void onCollision(critter& who) override;

private:
    std::shared_ptr<attack> whichAttack;
};

/// Fills the whole field for a moment and acts once on everybody whom it touches.
class path_effect_flash : public path_effect {
public:
    /// Without an action it only shows. `touchesAll` reaches both sides.
    path_effect_flash(critter& user, std::string_view clipName, int duration, int actsAt = 0,
                      std::function<void(critter&)> what = nullptr, bool touchesAll = false);

    bool isCollision(const critter&) const override { return act != nullptr; }
    void onCollision(critter& who) override;

private:
    int actsAt;
    std::function<void(critter&)> act;
};

/// Rises, hovers and sinks again; then it heals the first one that touches it by half of its life.
class path_effect_delayed_heal : public path_effect {
public:
    explicit path_effect_delayed_heal(critter& user);

    bool run() override;
    void onCollision(critter& who) override;

private:
    int myTravelStep = 0;
    bool doHeal = false;
};
