#pragma once

#include "battle/path_effect.h"

/// Throws lava on some of the spots every now and then, and each time on one where somebody stands. Whoever has not
/// left its spot when the lava comes down falls.
class path_effect_volcano : public path_effect {
public:
    explicit path_effect_volcano(_battle_field& level) : path_effect(level, nullptr, -1) {}

    bool run() override;

private:
    bool meets(const critter&) const override { return false; }
    void erupt();

    int cooldown = 100;
    /// How many spots the next eruption strikes, and how many eruptions have struck so many.
    int spots = 3;
    int eruptions = 0;
};
