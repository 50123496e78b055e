#pragma once

#include <string>

class attack;
class critter;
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
    void drop_Item() { dropped = true; }
    /// Does what the item does and answers whether that changed anything. A used-up item leaves its holder.
    bool use_Me();
    /// What a berry does to the critter that ate it away from its holder.
    bool do_Actual_To_Other(critter& who);
    void remove_Me();

    /// Asked whenever the holder has the item, dropped or not.
    bool on_Confused() const;
    bool on_Trapped() const;
    bool stops_Evolution() const;
    bool stops_Experience() const;
    double mod_Attack(const attack& whichAttack);
    double mod_SP_Attack(const attack& whichAttack) const;
    double mod_SP_Defense(const attack& whichAttack) const;
    /// These end when the item is knocked off.
    double mod_Accuracy() const;
    double mod_Evasion() const;
    double mod_Crit() const;
    double mod_Normal_Damage() const;
    /// Percent of the holder's hits that make the target flinch.
    int get_Flinch_Chance() const;

    /// False for what nobody can take from its holder; every way of taking an item asks this.
    bool can_Lose_Item(bool byAttack) const;
    bool is_Berry() const;
    void show_Item_Name(const std::string& whichName);

    const held_item_row& row;
    const int myNum;
    critter& myCritter;
    int currentCooldown = 0;
    bool dropped = false;
    /// The holder is of a kind that the item serves.
    bool qualify = false;
    /// One number that rows with a rule of their own may keep.
    int memory = 0;

private:
    bool is_Time();
    bool do_Actual();
    bool serves_Holder() const;
};
