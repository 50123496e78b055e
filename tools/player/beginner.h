#pragma once

#include "hand.h"

#include <set>

/// Somebody who plays for the first time and does only what the game has said by then: puts friends on the stumps next
/// to the road and leaves them there with the attack that is lit. The scene before level 2 tells of the ball, the one
/// before level 3 of the rings.
class beginner : public hand {
public:
    using hand::hand;

private:
    void look() override;
    void dodge() override;
    void place(critter_Tower& who);
    void throw_Ball();

    std::map<const spot*, double> distances;
    std::set<const critter_Tower*> ringed;
};
