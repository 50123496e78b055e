#pragma once

#include "battle/path_effect.h"

/// A number or a word on the screen, over a critter or its panel. It stands for a moment, pops to half its size, flies
/// aside and fades.
class path_effect_simple_text : public path_effect {
public:
    /// A critical one stands twice as long.
    path_effect_simple_text(critter& who, const std::string& text, int size, rgb colour, bool isCrit,
                            bool onPanel = false);

    void enter_Field() override;
    bool run() override;

private:
    bool meets(const critter&) const override { return false; }

    const bool overPanel;
    /// On the map, or on the stage over a panel.
    const point place;
    /// Updates before the pop.
    const int standing;
    /// Pixels an update, to one side.
    double drift = 0;
};
