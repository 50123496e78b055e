#pragma once

#include "battle/change.h"
#include "battle/questions.h"

class held_item;
class profile_critter;

/// What one item does on a critter. Its name, text and page of the bag stand in the list of items. To add one, write
/// its row into the table of held items, in the order of the numbers.
struct held_item_row {
    int num = 0;
    /// The question that it answers for its holder: yes in place of no and the other way round, or a number times
    /// `times`.
    hook answers = hook_Count;
    double times = 1;
    /// Changes its holder when it is taken, until it falls or is used up: whoever gives it away keeps the change for
    /// the level. The next stage of accuracy replaces the first.
    double accuracy = 1;
    double normalDamage = 1;
    int flinch = 0;
    /// Goes on answering when it is knocked off.
    bool lasts = false;
    /// Eaten when its holder is down to a third of its life; used up by that.
    change does = {};
    bool usedUp = false;
    /// Species that evolve by it, if the condition holds as well.
    int evolves[14] = {};
    bool (*only_If)(const profile_critter& who) = nullptr;
    bool makes_Evolve(const profile_critter& who) const;
    /// The only species that it serves (0: all), and the mega form that this one takes.
    int species = 0;
    int mega = 0;
    /// The only type of attacks for which it answers (0: all); also what a plate or a berry makes of some attacks.
    int type = 0;
    /// Gives its type to the one species that cannot lose it, and shows its name when it helps.
    bool plate = false;
    /// Power of an attack that throws it.
    int thrown = 10;
    /// Answers in place of `times`.
    double (*get)(held_item& my, double x) = nullptr;
};
