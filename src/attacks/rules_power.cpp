#include "attacks/rules.h"
#include "battle/critter.h"
#include "records/profile_critter.h"

int less_If_Walking_Back(row_attack& my, critter* target) {
    return target && target->turnedAround ? my.row.power / 2 : my.row.power;
}

int by_Weight(row_attack& my, critter* target) {
    if (!target)
        return my.row.power;
    const double weight = target->get_Effective_Weight();
    return weight >= 200 ? 120 : weight >= 100 ? 100 : weight >= 50 ? 80 : weight >= 25 ? 60 : weight >= 10 ? 40 : 20;
}

int double_Against_Half_Life(row_attack& my, critter* target) {
    return target && target->life <= target->totalLife / 2.0 ? my.row.power * 2 : my.row.power;
}

int double_At_Own_Half_Life(row_attack& my, critter*) {
    return my.myParent->life <= my.myParent->totalLife / 2.0 ? my.row.power * 2 : my.row.power;
}

int double_Against_Status(row_attack& my, critter* target) {
    return target && attack::have_Status(*target) ? my.row.power * 2 : my.row.power;
}

int double_Without_Item(row_attack& my, critter*) {
    return my.myParent->get_Held_Item() ? my.row.power : my.row.power * 2;
}

int all_Its_Life(row_attack&, critter& target) {
    return target.totalLife;
}
