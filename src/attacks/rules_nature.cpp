/*
 * Changes the types and abilities of critters, and the type of their attacks. Type changes are
 * effects with a colour stacked on them, so the new nature can be seen. Some rules alter the
 * critter that is hit, while others copy from it or from its current attack and alter the user. An
 * added type is tied to the user through effects_lent, and set_Ability waits for the end of the
 * shot.
 */
#include "attacks/rules.h"
#include "battle/becomes.h"
#include "battle/critter.h"
#include "battle/flight.h"
#include "battle/held.h"
#include "catalogue/texts.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <array>

namespace {
/// Another nature is worn as a colour.
void change_Types(critter& who, std::vector<int> types, const char* key, rgb colour, double strength) {
    auto changed = std::make_unique<effects_change_type>(who, std::move(types), key);
    changed->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, colour, strength, true));
    who.add_Effect(std::move(changed));
}

/// Somebody else wears something for as long as this lasts.
class effects_lent : public effect_kind<effects_lent, effects> {
public:
    effects_lent(critter& host, critter& wearer, std::unique_ptr<effects> what)
        : effect_kind(host), lent(wearer, std::move(what)) {}

    // The link works both ways: if the wearer has lost the effect, this one has nothing left to
    // hold and goes too.
    void run() override {
        if (!lent.is_On())
            remove_Me();
    }

protected:
    // Ends the effect on the wearer when the host loses this one.
    void do_At_Remove() override { lent.end(); }

private:
    held lent;
};

/// Brighter than the colours of the types, so that the new one is seen on whoever wears it. In the order of the types.
void wear_Type(critter& who, int type) {
    // The type is the index and is not checked, so it must lie between 0 and 19. A new type needs
    // its colour at the matching place.
    static constexpr std::array<rgb, 20> colours = {
        0xFFFFFF, 0x00CC33, 0x993366, 0x0099FF, 0xFF6600, 0xFFFFFF, 0xCC99CC, 0x999933, 0x660099, 0x999999,
        0xB8A038, 0xFFFF00, 0x66FFFF, 0x780808, 0xFFCC66, 0x3333FF, 0x532929, 0xFF00FF, 0x330033, 0xFFFFFF};
    change_Types(who, {type}, "", colours[static_cast<std::size_t>(type)], 0.7);
}
} // namespace

bool set_Type(attack&, critter& who, const change& what) {
    // The single type replaces the whole list, unlike add_Type, which keeps what is there.
    change_Types(who, {what.amount}, what.key, what.colour, what.strength);
    return true;
}

bool add_Type(attack& with, critter& who, const change& what) {
    const auto add = [type = what.amount](std::vector<int>& types) {
        // A type that is already in the list is not entered twice, though the colour and the
        // effect still come.
        if (std::ranges::find(types, type) == types.end())
            types.push_back(type);
    };
    auto haunted = std::make_unique<effects_change_type>(who, add, what.key);
    haunted->adds = true;
    haunted->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, what.colour, what.strength, true));
    // Until the user falls.
    with.myParent->add_Effect(std::make_unique<effects_lent>(*with.myParent, who, std::move(haunted)));
    return true;
}

bool copy_Types(attack& with, critter& who, const change& what) {
    // change_Types takes the list by value, so the user gets a copy and the other's profile is not
    // tied to it.
    const std::vector<int>& types = who.myProfile.get_Type_List();
    // The first type alone decides the colour. An empty list counts as NORMAL and so gives white,
    // as SHADOW and FAIRY do.
    const int first = types.empty() ? NORMAL : types[0];
    const bool isPlain = first == NORMAL || first == SHADOW || first == FAIRY;
    change_Types(*with.myParent, types, what.key, isPlain ? 0xFFFFFF : get_Type_Color(first), 0.5);
    return true;
}

bool take_Type_Of_Attack(attack& with, critter& who, const change&) {
    // Without a current attack there is no type to read, and the user stays as it was.
    if (!who.myAttack)
        return false;
    wear_Type(*with.myParent, who.myAttack->get_Move_Type());
    return true;
}

bool take_Resistant_Type(attack& with, critter& who, const change&) {
    if (!who.myAttack)
        return false;
    // Not the attack's own type, as in take_Type_Of_Attack, but the one that get_Resistant_Type
    // answers for it.
    wear_Type(*with.myParent, attack::get_Resistant_Type(who.myAttack->get_Move_Type()));
    return true;
}

bool electrify_Attacks(attack&, critter& who, const change& what) {
    auto charged = new_Timer(who, what.frames, std::make_unique<effects_move_type>(who, ELECTRIC), what.key);
    charged->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, what.colour, what.strength, false));
    who.add_Effect(std::move(charged));
    return true;
}

bool set_Ability(attack& with, critter& who, const change& what) {
    // Read before the shot gets the same key; otherwise the search could meet the shot itself when
    // the user is the target.
    const bool hasIt = who.find_Effect<effects>(what.key) != nullptr;
    // The shot has the same mark: whoever is sending such an ability gets none meanwhile.
    effects& shot = *with.myParent->check_Effects<effects_projectile>().back();
    // The last projectile in the user's list is taken for this shot, so the list must not be empty
    // when this runs.
    shot.myType = what.key;
    // The ability comes as an end effect of the shot, not at once. An amount of 0 has no ability
    // text to look up, so the attack's name stands in.
    if (!hasIt)
        shot.add_End_Effect(std::make_unique<effects_change_ability>(
            who, what.amount, what.amount ? get_Ability_Text(what.amount).name : with.myName, what.key));
    return !hasIt;
}

bool give_Ability(attack& with, critter& who, const change&) {
    wear_Ability(who, with.myParent->myProfile.get_Ability(), with.myName);
    return true;
}

bool copy_Ability(attack& with, critter& who, const change&) {
    wear_Ability(*with.myParent, who.myProfile.get_Ability(), with.myName);
    return true;
}

bool swap_Abilities(attack& with, critter& who, const change& what) {
    give_Ability(with, who, what);
    return copy_Ability(with, who, what);
}
