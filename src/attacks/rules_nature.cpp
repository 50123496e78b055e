#include "attacks/rules.h"
#include "battle/becomes.h"
#include "battle/critter.h"
#include "battle/held.h"
#include "catalogue/texts.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {
/// Another nature, worn as a colour.
std::unique_ptr<effects> new_Types(critter& who, std::vector<int> types, const char* key, rgb colour, double strength) {
    auto changed = std::make_unique<effects_change_type_completely>(who, std::move(types), key);
    changed->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, colour, strength, true));
    return changed;
}

void change_Types(critter& who, std::vector<int> types, const char* key, rgb colour, double strength) {
    who.add_Effect(new_Types(who, std::move(types), key, colour, strength));
}

/// Somebody else wears something for as long as this lasts.
class effects_lent : public effect_kind<effects_lent, effects> {
public:
    effects_lent(critter& host, critter& wearer, std::unique_ptr<effects> what)
        : effect_kind(host), lent(wearer, std::move(what)) {}

    void run() override {
        if (!lent.is_On())
            remove_Me();
    }

protected:
    void do_At_Remove() override { lent.end(); }

private:
    held lent;
};
} // namespace

bool set_Type(attack&, critter& who, const change& what) {
    change_Types(who, {what.amount}, what.key, what.colour, what.strength);
    return true;
}

bool add_Type(attack& with, critter& who, const change& what) {
    std::vector<int> types = who.myProfile.get_Type_List();
    if (std::ranges::find(types, what.amount) == types.end())
        types.push_back(what.amount);
    // It is haunted until the user falls.
    with.myParent->add_Effect(std::make_unique<effects_lent>(
        *with.myParent, who, new_Types(who, std::move(types), what.key, what.colour, what.strength)));
    return true;
}

bool copy_Types(attack& with, critter& who, const change& what) {
    const std::vector<int>& types = who.myProfile.get_Type_List();
    change_Types(*with.myParent, types, what.key, get_Type_Color(types.empty() ? 0 : types[0]), 0.5);
    return true;
}

bool take_Type_Of_Attack(attack& with, critter& who, const change&) {
    if (!who.myAttack)
        return false;
    const int type = who.myAttack->get_Move_Type();
    change_Types(*with.myParent, {type}, "", get_Type_Color(type), 0.7);
    return true;
}

bool take_Resistant_Type(attack& with, critter& who, const change&) {
    if (!who.myAttack)
        return false;
    const int type = attack::get_Resistant_Type(who.myAttack->get_Move_Type());
    change_Types(*with.myParent, {type}, "", get_Type_Color(type), 0.7);
    return true;
}

bool electrify_Attacks(attack&, critter& who, const change& what) {
    auto charged = new_Timer(who, what.frames, std::make_unique<effects_move_type>(who, ELECTRIC), what.key);
    charged->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, what.colour, what.strength, true));
    who.add_Effect(std::move(charged));
    return true;
}

bool set_Ability(attack& with, critter& who, const change& what) {
    if (who.find_Effect<effects_change_ability>(what.key))
        return false;
    wear_Ability(who, what.amount, what.amount ? get_Ability_Text(what.amount).name : with.myName, what.key);
    return true;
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
