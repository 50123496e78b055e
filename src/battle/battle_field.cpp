/*
 * Keeps the list of abilities in play that act on others, and tells abilities as critters come and
 * go. Entering and leaving both change the critter's entered flag before they rebuild the list
 * through reset_Auras, which reads that flag. The aura questions use the list as it was last
 * built. Strong weather hangs on it too and ends once its holder has dropped out.
 */
#include "battle/battle_field.h"

#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/path_effect.h"

#include <algorithm>

critter_list _battle_field::get_Everybody_List() const {
    critter_list all = get_Friendly_List();
    const critter_list enemies = get_Enemy_List();
    all.insert(all.end(), enemies.begin(), enemies.end());
    return all;
}

void _battle_field::tell_Entered(critter& who) {
    if (who.entered)
        return;
    who.entered = true;
    reset_Auras();
    who.myAbility->enter_Field();
    who.myAbility->look_At_State();
    // A copy, since a reset_Auras during a welcome would clear the vector under the loop.
    const std::vector<ability*> reaching = auras;
    for (ability* one : reaching)
        one->welcome(who);
    for (critter* foe : get_Other_Side(who)) {
        if (foe->is_There())
            foe->myAbility->tell(on_Meeting, {.other = &who, .first = true});
    }
}

void _battle_field::tell_Left(critter& who) {
    if (!who.entered)
        return;
    who.entered = false;
    who.myAbility->tell(on_Removed_From_Stage);
    who.myAbility->leave_Field();
    for (int slot = 1; slot <= 4; ++slot) {
        if (attack* one = who.get_Attack(slot))
            one->owner_Left();
    }
    reset_Auras();
}

void _battle_field::reset_Auras() {
    auras.clear();
    for (critter* who : get_Everybody_List()) {
        if (who->entered && who->myAbility->gives_Aura())
            auras.push_back(who->myAbility);
    }
    // Compares addresses without looking into the holder. A holder whose gives_Aura is false would
    // lose its weather here.
    if (strongWeather && std::ranges::find(auras, strongWeather) == auras.end()) {
        strongWeather = nullptr;
        remove_Weathers();
    }
    if (has_Aura(aura::air_lock))
        remove_Weathers();
}

void _battle_field::remove_Weathers() {
    if (path_effect* present = find_Path_Effect(&is_Weather))
        present->remove_Me();
}

void _battle_field::set_Strong_Weather(const ability& holder, bool isRain) {
    strongWeather = &holder;
    strongIsRain = isRain;
}

bool _battle_field::is_Under(const critter& who, aura which) const {
    return std::ranges::any_of(auras, [&](const ability* one) { return one->gives(which) && one->reaches(who); });
}

bool _battle_field::has_Aura(aura which) const {
    // Unlike is_Under, this does not ask whom the aura reaches.
    return std::ranges::any_of(auras, [&](const ability* one) { return one->gives(which); });
}
