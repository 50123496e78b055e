#pragma once

#include "hand.h"

#include <array>
#include <set>

/// Somebody who plays for the first time and does only what the game has said by then: puts friends on the stumps next
/// to the road and the sweets, and leaves them there with the attack that is lit. The scenes tell of the ball before
/// level 2, of the rings before level 3, and after it that one can get ahead of a thief. Whoever learns an attack is told
/// how to light it.
class beginner : public hand {
public:
    using hand::hand;

private:
    void answer_Dialog() override;
    void look() override;
    void dodge() override;
    void place(critter_Tower& who);
    void throw_Ball();
    /// Whoever is nearest waits where the thief must pass.
    void stop_Thief();
    /// Every description says when an attack doesn't hurt.
    bool hurts(int attack) const;
    void light_New_Attacks();

    std::map<const spot*, double> distances;
    std::set<const critter_Tower*> ringed;
    std::map<const critter_Tower*, std::array<int, 4>> attacksSeen;
};
