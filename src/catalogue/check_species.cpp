/*
 * Walks the whole species catalogue and adds a line to the fault list for each rule that a row
 * breaks. `check_Species` makes a `row_check` for each data file, so that a fault names the file
 * and the species number, and hands it to the helpers for bodies and learned attacks. Nothing
 * stops at a fault; one run reports them all.
 */
#include "attacks/attack_utility.h"
#include "catalogue/constants.h"
#include "catalogue/finder_critter_info.h"
#include "painter/critter_clips.h"
#include "records/profile_critter.h"
#include "shell/check.h"

#include <algorithm>
#include <array>
#include <set>

namespace {

// An ability above this is reported, so it rises together with `LAST_ABILITY`, which has the same
// value.
constexpr int lastAbility = 190;

// Copies are cheap to pass by value and still report into the same list, which must outlive them.
class row_check {
public:
    row_check(fault_list& all, const char* file, int num) : faults(all), where(file + (" " + std::to_string(num))) {}

    void need(bool holds, const std::string& what) {
        if (!holds)
            faults.add(where, what);
    }
    void range(int value, int low, int high, const std::string& what) {
        need(value >= low && value <= high, what + " is " + std::to_string(value));
    }
    // Relies on type 0 as the answer for a number that is no attack.
    void attack(int number) { need(get_Attack_Type(number) != 0, "there is no attack " + std::to_string(number)); }

private:
    fault_list& faults;
    std::string where;
};

void check_Body(row_check check, const species_body& body, std::size_t abilityCount) {
    for (const int ability : body.abilities)
        check.range(ability, 0, lastAbility, "an ability");
    // The chosen ability is kept by its place when the form changes.
    check.need(body.abilities.empty() || body.abilities.size() == abilityCount, "forms differ in how many abilities");
    check.need(body.types.size() <= 2, "more than two types");
    // Absent stats count as five zeros and pass.
    for (const int stat : body.stats.value_or(std::array<int, 5>{}))
        check.range(stat, 0, 1000, "a stat");
}

void check_Learned(row_check check, const std::vector<learned_attack>& learned) {
    for (const learned_attack& one : learned) {
        check.attack(one.atk);
        // Level 1 is a fault, because 0 already stands for known from the start; 2 to 100 pass.
        check.need(one.lvl == 0 || (one.lvl >= 2 && one.lvl <= MAX_LEVEL),
                   "learns at level " + std::to_string(one.lvl));
    }
}

} // namespace

void check_Species(fault_list& faults) {
    finder_Critter_Info catalogue;
    std::set<std::string> names;
    for (const auto& [num, kind] : catalogue.get_All()) {
        row_check row(faults, "species.txt", num);
        row.need(!kind.name.empty(), "has no name");
        // `insert` answers false for a name already in the set. "Executive" is let through before
        // it gets there and may repeat.
        row.need(kind.name == "Executive" || names.insert(kind.name).second, "\"" + kind.name + "\" is there twice");
        row.need(!kind.body.types.empty(), "has no type");
        row.need(kind.life > 0, "has no life");
        row.need(kind.body.height > 0 && kind.body.weight > 0, "has no size");
        check_Body(row, kind.body, kind.body.abilities.size());
        for (const auto& [form, body] : kind.forms)
            check_Body({faults, "forms.txt", num}, body, kind.body.abilities.size());

        check_Learned({faults, "learned.txt", num}, kind.learned);
        for (const auto& [form, learned] : kind.learnedByForm)
            check_Learned({faults, "learned.txt", num}, learned);

        row_check taught(faults, "taught.txt", num);
        profile_critter who;
        who.num = num;
        std::set<int> seen;
        for (const learned_attack& one : catalogue.get_Critter_Info(who, {.TM = true})) {
            taught.attack(one.atk);
            taught.need(seen.insert(one.atk).second, "can be taught " + std::to_string(one.atk) + " twice");
        }

        // Tries the hints in turn and stops at the first that leads to another number; only when
        // none does is the species the last of its line.
        const bool isLast = std::ranges::none_of(std::array{0, 18, 26}, [&who](int hint) {
            who.whichStone = hint;
            return who.get_Evolution() != who.num;
        });
        // With `evolveLevel` 16 some hint must lead elsewhere, while 10000 passes in any case.
        row.need(kind.evolveLevel > MAX_LEVEL || !isLast, "evolves into nothing");
        row.need(painting::has_Look(num), "has no row in looks.txt");
    }
}
