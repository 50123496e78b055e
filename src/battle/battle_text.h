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
    rect get_Box() const;
    /// Another one that stands where this one would.
    path_effect_simple_text* find_In_Way() const;
    /// Above those of the same creature; false when the place belongs to somebody else.
    bool take_Room();
    void end();

    /// Who loses, gains or misses. It is only compared.
    const critter* const whose;
    const bool overPanel;
    /// On the map, or on the stage over a panel.
    const point place;
    text_field* letters;
    /// A critical blow, for instance. Experience on the map is not: the panel says it too.
    const bool matters;
    /// Ticks that it stands, and ticks since it came.
    const int standing;
    int age = 0;
    double size = 1;
    double speed = 0;
    double drift = 0;
    bool ended = false;
};
