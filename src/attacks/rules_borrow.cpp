#include "attacks/attack_utility.h"
#include "attacks/rules.h"
#include "battle/critter.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>

namespace {
/// Attacks that take over a target's attack take none of their own kind.
constexpr std::array imitators = {78, 214, 215};
constexpr double firstStrike = 1.5;

/// What a boss plays takes longer than one use.
bool can_Be_Borrowed(int number) {
    const attack_row* row = find_Attack_Row(number);
    return row && !row->scripts[0];
}
} // namespace

int get_Selected_Number(const critter& who) {
    const int slot = who.myProfile.moveSelected;
    return slot >= 1 && slot <= 4 ? who.myProfile.get_Move(slot) : 0;
}

int get_Number_To_Borrow(const critter& who) {
    const int number = get_Selected_Number(who);
    const bool imitates = std::ranges::find(imitators, number) != imitators.end();
    return can_Be_Borrowed(number) && !imitates ? number : 0;
}

std::shared_ptr<attack> attack_Of_Target(row_attack& my, critter& target) {
    const int number = get_Number_To_Borrow(target);
    return number ? attack_Utility::get_Attack(number, my.myParent) : nullptr;
}

std::shared_ptr<attack> stronger_Attack_Of_Target(row_attack& my, critter& target) {
    const std::shared_ptr<attack> other = attack_Of_Target(my, target);
    // Some have no power in these hands, and some grow by this question.
    if (!other || other->get_Move_Power() == 0)
        return nullptr;
    other->powerMultiplier *= firstStrike;
    return other;
}

std::shared_ptr<attack> attack_Of_Ally(row_attack& my, critter&) {
    const critter& user = *my.myParent;
    std::vector<std::vector<int>> known;
    // An enemy borrows from the player's party as well.
    for (const critter* who : user.myLevel.get_Friendly_List()) {
        std::vector<int> numbers;
        for (int slot = 1; slot <= 4 && who != &user; ++slot)
            if (const int number = who->myProfile.get_Move(slot); can_Be_Borrowed(number))
                numbers.push_back(number);
        if (std::ranges::any_of(numbers, [&my](int number) { return number != my.num; }))
            known.push_back(std::move(numbers));
    }
    if (known.empty())
        return nullptr;
    // A friend is drawn first, so that who knows a single attack is asked as often as the others. Whoever would ask in
    // its turn passes the question on.
    int number = my.num;
    while (number == my.num)
        number = Rndm::one_Of(Rndm::one_Of(known));
    return attack_Utility::get_Attack(number, my.myParent);
}

std::shared_ptr<attack> one_Of_Eight(row_attack& my, critter&) {
    static constexpr int numbers[] = {251, 179, 206, 159, 346, 471, 550, 142};
    if (my.memory == 0)
        my.memory = numbers[Rndm::integer(0, 8)];
    return attack_Utility::get_Attack(my.memory, my.myParent);
}
