#pragma once

#include "battle/change.h"

#include <cstdint>

class held_item;

/// What an item spares its holder.
enum class spared : std::uint8_t { nothing, traps, confusion, evolution, experience };

/// What one item does on a critter. Its name, text and page of the bag stand in the list of items. To add one, write
/// its row into the table of held items, in the order of the numbers.
struct held_item_row {
    int num = 0;
    /// Eaten when its holder is down to a third of its life; used up by that.
    change does = {};
    bool usedUp = false;
    /// Species that evolve by it, if the condition holds as well.
    int evolves[14] = {};
    bool (*only_If)(const critter& holder) = nullptr;
    /// The only species that it serves (0: all), and the mega form that this one takes.
    int species = 0;
    int mega = 0;
    /// Type of the attacks that `mod_Attack` raises, or of the plate.
    int type = 0;
    /// Gives its type to the one species that cannot lose it.
    bool plate = false;
    /// These go on when the item is knocked off ...
    double mod_Attack = 1;
    double mod_SP_Attack = 1;
    double mod_SP_Defense = 1;
    spared stops = spared::nothing;
    /// ... and these end.
    double mod_Accuracy = 1;
    double mod_Evasion = 1;
    double mod_Crit = 1;
    double mod_Normal_Damage = 1;
    /// Percent of the holder's hits that make their target flinch.
    int causeFlinch = 0;
    /// Power of an attack that throws it.
    int thrown = 10;
    /// Answers in place of `mod_Attack`.
    double (*get_Power)(held_item& my, const attack& with) = nullptr;
};
