#pragma once

#include "battle/path_effect.h"

class text_field;

/// A number or a word that hops out of a critter, or out of its panel, stands for a moment, rises and fades. It is
/// there to be read: whatever the game speed, it takes its time in ticks, and a dialog does not hold it.
class path_effect_simple_text : public path_effect {
public:
    path_effect_simple_text(critter& who, const std::string& text, int size, rgb colour, bool isCrit,
                            bool onPanel = false);

    bool isCollision(const critter&) const override { return false; }
    /// Takes it off the field once it has faded.
    bool run() override;
    void advance() override;

private:
    void appear();
    /// A text such as "+12xp" goes into one of its kind that is still fresh.
    bool join_Another();
    bool is_Crowded() const;
    void end();

    /// Who loses, gains or misses. It is only compared.
    const critter* const whose;
    const bool overPanel;
    /// On the map, or on the stage over a panel.
    const point place;
    text_field* letters;
    /// Ticks that it stands, and ticks since it came.
    const int standing;
    int age = 0;
    double size = 1;
    double speed = 0;
    double drift = 0;
    bool ended = false;
};
