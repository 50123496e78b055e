#pragma once

#include "battle/questions.h"

struct held_item_row;

/// The item that a critter holds, bound to that critter for good: whoever receives an item gets a new object. A dropped
/// one was knocked off; it stays attached until the level ends, but neither ticks nor can be used.
class held_item {
public:
    held_item(const held_item_row& what, int num, critter& holder);

    /// The holder has taken it.
    void init();
    /// Once in each update of the holder: the item looks whether its moment has come, and uses itself.
    void run_Cooldown();
    void drop_Item();
    /// Does what the item does and answers whether that changed anything. A used-up item leaves its holder.
    bool use_Me();
    /// What a berry does to the critter that ate it away from its holder.
    bool do_Actual_To_Other(critter& who);
    void remove_Me();
    /// It is a stone in its hands, and its holder of a species that evolves by it.
    bool evolves_Holder() const;

    /// What it makes of the answer that its holder would give without it; see `critter::ask`.
    bool ask(hook which, bool answer, const question& about);
    double scale(hook which, double x, const question& about);

    /// It is knocked off, and the thief has one like it in place of its own. What one of the player's has lost like
    /// that it can take back, or has again after the level: nobody else of the player's gets it until then.
    bool go_To(critter& thief);
    /// For good, into empty hands.
    bool give_To(critter& who);
    /// Its holder is of the species that takes the type of the plate, and lets go of it only in a trade of its own.
    bool is_Kept() const;
    /// False for what nobody can take from its holder, and for what it has dropped already.
    bool can_Lose_Item(bool byAttack) const;
    bool is_Berry() const { return is_Berry(myNum); }
    static bool is_Berry(int number);
    void show_Item_Name();

    const held_item_row& row;
    const int myNum;
    critter& myCritter;
    int currentCooldown = 0;
    bool dropped = false;
    /// Its owner, one of the player's, has it again after the level. So the record of its holder does not name it, and
    /// nothing is left of it to be found when it is used up.
    bool isStolen = false;
    /// The holder is of a kind that the item serves.
    bool qualify = false;
    /// It has changed its holder, or asked the player once whether it may.
    bool hasActed = false;
    /// One number that rows with a rule of their own may keep.
    int memory = 0;

private:
    bool is_Time();
    bool do_Actual();
    bool answers(hook which, const question& about) const;
};
