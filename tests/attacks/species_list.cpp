// Prints what every species and form can do, one line each: its best attack at four levels, and how much life that
// takes in ten seconds from somebody of the same level who has no type and no weak side. Give numbers to see only
// those.
//
// Lines that begin with ! name what cannot be meant: a mega form that hits less than before, a best attack that asks
// for the clearly lower of the two values, values that do not follow the level at which a stage is reached, a first
// attack that does not hurt, and a chance of a boy that changes along a line. The program then ends with 1. With --test
// it looks at level 60 alone and prints nothing else.

#include "attacks/attack_row.h"
#include "battle/held_item_row.h"
#include "catalogue/last_numbers.h"
#include "catalogue/texts.h"
#include "items/finder_held_items.h"
#include "platform/own_folder.h"
#include "practice.h"
#include "records/finder_critter_info.h"
#include "root/assets.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <set>
#include <span>

namespace {
constexpr int watched = 300;
constexpr int allLevels[] = {10, 30, 60, 100};
constexpr int testLevels[] = {60};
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
        field.run(1);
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
        const attack_row* row = find_Attack_Row(number);
        if (row->power == 0 && !row->pick)
            continue;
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

/// Last stages whose values do not follow their level, and why.
constexpr struct {
    int num;
    const char* why;
} special[] = {
    {221, "goes on when it has learned to"},
    {291, "is the fastest of all, and speed does not hit"},
    {317, "hits like a great one and bears nothing"},
    {344, "hits like a great one and bears nothing"},
    {705, "goes on in the rain"},
    {2502, "has the fixed values of the first three lines"},
    {2505, "has the fixed values of the first three lines"},
    {2508, "has the fixed values of the first three lines"},
};

/// Species that grow on by what they hold.
std::set<int> find_Item_Growers() {
    test_field field;
    critter& holder = field.add_Tower();
    std::set<int> growers;
    for (int item = 1; item <= LAST_ITEM; ++item) {
        const auto held = finder_Held_Items::get_Items(holder, item);
        if (held)
            growers.insert(std::begin(held->row.evolves), std::end(held->row.evolves));
    }
    return growers;
}

/// What the six values of the last of a line come to, by the level at which it is reached.
double expect_Sum(int level) {
    constexpr struct {
        double level, sum;
    } marks[] = {{0, 400}, {10, 400}, {25, 480}, {35, 510}, {55, 550}, {MAX_LEVEL, 550}};
    const auto* next = std::ranges::find_if(marks, [level](const auto& mark) { return level <= mark.level; });
    const auto* last = next == marks ? marks : next - 1;
    const double way = next == last ? 0 : (level - last->level) / (next->level - last->level);
    return std::lerp(last->sum, next->sum, way);
}

class examiner {
public:
    explicit examiner(bool asTest) : isTest(asTest) {}

    /// Prints what a species can do in each of its forms.
    void list(int num, const species& kind);
    /// Compares the last of a line with the level that its line needs.
    void check_Sums(const std::set<int>& growers);

    finder_Critter_Info catalogue;
    int faults = 0;

private:
    void complain(int num, const char* what) {
        std::printf("! %d %s %s\n", num, catalogue.find(num)->name.c_str(), what);
        ++faults;
    }

    bool isTest;
};

void examiner::list(int num, const species& kind) {
    const attack_row* first = kind.learned.empty() ? nullptr : find_Attack_Row(kind.learned.front().atk);
    if (first && kind.learned.front().lvl == 0 && first->power <= 1 && !first->pick)
        complain(num, "begins with an attack that does not hurt");
    const std::span<const int> levels = isTest ? std::span<const int>(testLevels) : std::span<const int>(allLevels);
    std::vector<int> before;
    for (const form& as : forms) {
        if (as.mega && !kind.forms.contains(as.name))
            continue;
        std::string line = std::to_string(num) + " " + kind.name + (as.mega ? " " : "") + as.name + " |";
        double share = 0;
        int weakSide = 0;
        for (std::size_t i = 0; i < levels.size(); ++i) {
            const profile_critter who = make_Record(catalogue, num, as, levels[i]);
            const best_attack best = find_Best(catalogue, who);
            line += " " + std::to_string(levels[i]) + ": " + get_Attack_Text(best.num).name + " " +
                    std::to_string(best.damage) + " |";
            weakSide += best.num && asks_For_Weak_Side(who, best.num, best.damage);
            if (!as.mega)
                before.push_back(best.damage);
            else if (before[i])
                share += 1.0 * best.damage / before[i] / static_cast<double>(levels.size());
        }
        if (!isTest)
            std::puts(line.c_str());
        if (as.mega && share < luck)
            complain(num, "hits less in its mega form");
        if (weakSide)
            complain(num, "has its best attack on its weak side");
    }
}

void examiner::check_Sums(const std::set<int>& growers) {
    for (const auto& [num, kind] : catalogue.get_All()) {
        if (!is_Species(num) || kind.evolveLevel > MAX_LEVEL)
            continue;
        std::set<int> next;
        for (const int way : {0, 18, 26}) {
            profile_critter who;
            who.num = num;
            who.whichStone = way;
            next.insert(who.get_Evolution());
        }
        for (const int last : next) {
            // Some ways are open to boys or girls alone.
            const double boys = catalogue.find(last)->boyChance;
            if (boys != kind.boyChance && boys != 0 && boys != 100)
                complain(last, "has another chance of a boy than its line");
            if (last == num || growers.contains(last) || catalogue.get_Evolve_Level(last) <= MAX_LEVEL)
                continue;
            const profile_critter who = make_Record(catalogue, last, {}, kind.evolveLevel);
            const int sum = who.base_HP + who.base_Attack + who.base_Defense + who.base_Special_Attack +
                            who.base_Special_Defense + who.speed;
            const double expected = expect_Sum(kind.evolveLevel);
            if (std::abs(sum - expected) <= 25)
                continue;
            const auto* excuse = std::ranges::find(special, last, [](const auto& one) { return one.num; });
            if (excuse == std::end(special))
                complain(last, "has values that do not follow its level");
            else if (!isTest)
                std::printf("%d %s: %d in place of %.0f, but it %s\n", last, who.name.c_str(), sum, expected,
                            excuse->why);
        }
    }
}
} // namespace

int main(int count, char** words) {
    open_Assets(find_Own_Folder("assets"));
    const std::set<std::string> asked(words + 1, words + count);
    const bool isTest = asked.contains("--test");
    examiner all(isTest);
    std::size_t listed = 0;
    for (int num = 1; num <= LAST_SPECIES; ++num) {
        const species* kind = is_Species(num) ? all.catalogue.find(num) : nullptr;
        if (kind && (isTest || asked.empty() || asked.contains(std::to_string(num)))) {
            all.list(num, *kind);
            ++listed;
        }
    }
    if (listed < asked.size()) {
        std::puts("There is no such species. A new one is known here after cmake --build build/test");
        return 1;
    }
    if (isTest || asked.empty())
        all.check_Sums(find_Item_Growers());
    return all.faults ? 1 : 0;
}
