#pragma once

#include "hand.h"

#include <set>

/// Somebody who plays for the first time and does only what the game has said by then: puts friends on the stumps next
/// to the road and the sweets, and leaves them there with the attack that is lit. Beside whatever else it knows stands
/// the sentence that told it. Whoever learns an attack, or catches somebody who uses a harmless one, is told how to
/// light another.
class beginner : public hand {
public:
    using hand::hand;

private:
    void answer_Dialog() override;
    void look() override;
    void dodge() override;
    double get_Duel(const spot& from, const critter& who) const override;
    /// Whether the words before the level, or after a defeat, name the places that see most of the roads.
    bool is_Told_To_See_Roads() const;
    void place(critter_Tower& who);
    void throw_Ball();
    /// So many stay beside the one that stands.
    void go_For_Boss(std::size_t most);
    /// Whoever is nearest waits where the thief must pass, or the last one, who takes his time.
    void stop_Thief(bool isLast);
    /// The dots beside the names tell which one hurts most.
    void light_Attacks();

    std::map<const spot*, double> distances;
    std::set<const critter_Tower*> ringed;
};
