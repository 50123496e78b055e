// Prints what every species and form can do, one line each: its best attack at four levels, and how much life that takes
// in ten seconds from somebody of the same level who has no type and no weak side. Give numbers to see only those.
//
// Lines that begin with ! name what cannot be meant: a mega form that hits less than before, and a best attack that asks
// for the clearly lower of the two values. The program then ends with 1.

#include "catalogue/texts.h"
#include "practice.h"
#include "records/finder_critter_info.h"
#include "root/assets.h"

#include <algorithm>
#include <cstdio>
#include <set>

namespace {
constexpr int lastSpecies = 776;
constexpr int watched = 300;
constexpr int levels[] = {10, 30, 60, 100};
/// A value below that part of the other one is clearly lower.
constexpr double clearlyLower = 0.8;
/// Chance moves the figures by that much.
constexpr double luck = 0.97;

struct form {
    const char* name;
    bool mega = false;
    int megaWhich = 1;
};
constexpr form forms[] = {{""}, {"mega", true, 1}, {"mega2", true, 2}};

struct best_attack {
    int num = 0;
    int damage = 0;
};

profile_critter make_Record(finder_Critter_Info& catalogue, int num, const form& as, int level) {
    profile_critter who;
    who.num = num;
    who.megaEvolve = as.mega;
    who.megaWhich = as.megaWhich;
    who.gender = profile_critter::BOY;
    who.set_Level(level);
    catalogue.get_Critter_Info(who, {.abilities = true, .nameCost = true});
    return who;
}

/// The life that one attack takes; nothing where it costs the user its own.
int measure(const profile_critter& who, int number) {
    practice field(static_cast<std::uint32_t>(number) + 1);
    profile_critter& mine = field.new_Record(who.get_Level());
    mine = who;
    critter& user = field.add_Tower(0, 60, mine);
    field.give_Ability(user, who.abilityList[0]);
    critter& target = field.add_Standing();
    target.myProfile.set_Level(who.get_Level());
    target.myProfile.base_HP = target.myProfile.base_Defense = target.myProfile.base_Special_Defense = 75;
    target.myProfile.set_Types({});
    field.teach(target, 1)->disabled = 1;
    const int full = target.life = target.totalLife = 10 * calculate_HP(target.myProfile);
    field.teach(user, number);
    int taken = 0;
    for (int i = 0; i < watched; ++i) {
        field.update();
        if (!user.alive || !target.alive)
            return 0;
        taken += std::max(0, full - target.life);
        target.life = full;
    }
    return taken;
}

best_attack find_Best(finder_Critter_Info& catalogue, profile_critter who) {
    best_attack best;
    const std::vector<int> known = catalogue.relearn_Moves(who);
    for (const int number : std::set(known.begin(), known.end())) {
        const int damage = measure(who, number);
        if (damage > best.damage)
            best = {number, damage};
    }
    return best;
}

/// Whether the attack hits much less without the lower one of the two values.
bool asks_For_Weak_Side(profile_critter who, int number, int damage) {
    int& lower = who.base_Attack < who.base_Special_Attack ? who.base_Attack : who.base_Special_Attack;
    if (lower >= clearlyLower * std::max(who.base_Attack, who.base_Special_Attack))
        return false;
    lower = 0;
    return measure(who, number) < 0.75 * damage;
}
} // namespace

int main(int count, char** words) {
    open_Assets(KOVA3_ASSETS);
    finder_Critter_Info catalogue;
    int faults = 0;
    const auto complain = [&faults](int num, const species& kind, const char* what) {
        std::printf("! %d %s %s\n", num, kind.name.c_str(), what);
        ++faults;
    };
    for (int num = 1; num <= lastSpecies; ++num) {
        const species* kind = catalogue.find(num);
        const bool isAsked = count < 2 || std::any_of(words + 1, words + count,
                                                      [num](const char* word) { return std::atoi(word) == num; });
        if (!kind || !isAsked)
            continue;
        int before[std::size(levels)] = {};
        for (const form& as : forms) {
            if (as.mega && !kind->forms.contains(as.name))
                continue;
            std::printf("%d %s%s%s |", num, kind->name.c_str(), as.mega ? " " : "", as.name);
            double share = 0;
            int weakSide = 0;
            for (std::size_t i = 0; i < std::size(levels); ++i) {
                const profile_critter who = make_Record(catalogue, num, as, levels[i]);
                const best_attack best = find_Best(catalogue, who);
                std::printf(" %d: %s %d |", levels[i], get_Attack_Text(best.num).name.c_str(), best.damage);
                weakSide += best.num && asks_For_Weak_Side(who, best.num, best.damage);
                if (!as.mega)
                    before[i] = best.damage;
                else if (before[i])
                    share += 1.0 * best.damage / before[i] / std::size(levels);
            }
            std::printf("\n");
            if (as.mega && share < luck)
                complain(num, *kind, "hits less in its mega form");
            if (weakSide && kind->learned.size() > 1)
                complain(num, *kind, "has its best attack on its weak side");
        }
    }
    return faults ? 1 : 0;
}
