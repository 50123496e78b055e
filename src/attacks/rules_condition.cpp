#include "attacks/rules.h"
#include "battle/critter.h"
#include "effects/conditions.h"
#include "records/profile_critter.h"

bool can_Be_Sown(row_attack&, critter& target) {
    return !target.myProfile.is_Type(GRASS) && !target.find_Effect<effects_Interval_Damage>("drain_seed");
}

bool is_Higher_Level(row_attack& my, critter& target) {
    return my.myParent->myProfile.get_Level() > target.myProfile.get_Level(true);
}

bool has_Half_Its_Life(row_attack& my, critter&) {
    return my.myParent->life <= my.myParent->totalLife / 2.0;
}
