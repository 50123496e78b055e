#include "attacks/attack_utility.h"

#include "attacks/row_attack.h"

std::shared_ptr<attack> attack_Utility::get_Attack(int attackID, critter* who) {
    const attack_row* row = find_Attack_Row(attackID);
    if (!row)
        return nullptr;
    return row->make ? row->make(*row, who) : std::make_shared<row_attack>(*row, who);
}

int get_Attack_Type(int number) {
    const attack_row* row = find_Attack_Row(number);
    return row ? row->type : 0;
}
