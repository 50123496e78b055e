/*
 * Turns the number of an attack into an object or into what the menus tell about it, and checks
 * the table of rows for contradictions. Making an object and asking for type or strength start
 * with a search for the row, so a number without one ends there with none or 0. The check goes
 * through the rows by number and puts its findings into the caller's list without stopping at the
 * first.
 */
#include "attacks/attack_utility.h"

#include "attacks/boss.h"
#include "attacks/row_attack.h"
#include "catalogue/last_numbers.h"
#include "catalogue/texts.h"
#include "platform/library.h"
#include "records/profile_critter.h"
#include "shell/check.h"

#include <algorithm>
#include <string_view>

// A class of the row's own goes first, then a boss, then the plain attack. Only the first script
// slot is asked, so a row with scripts must fill that one, or it attacks like any other.
std::shared_ptr<attack> attack_Utility::get_Attack(int attackID, critter* who) {
    const attack_row* row = find_Attack_Row(attackID);
    if (!row)
        return nullptr;
    if (row->make)
        return row->make(*row, who);
    if (row->scripts[0])
        return std::make_shared<boss>(*row, who);
    return std::make_shared<row_attack>(*row, who);
}

int get_Attack_Type(int number) {
    const attack_row* row = find_Attack_Row(number);
    return row ? row->type : 0;
}

int get_Attack_Strength(int number) {
    const attack_row* row = find_Attack_Row(number);
    if (!row)
        return 0;
    if (row->hurts > 0)
        return row->hurts;
    // Some that merely hold or turn somebody have a power of 1.
    if (row->harmless || row->power <= 1)
        return 0;
    // What strikes several at once, or one several times, finds three on the average.
    const bool hitsMany = row->target == aim::all || row->by == delivery::beam || row->by == delivery::area ||
                          row->by == delivery::path || row->fly.blows == MULTI || row->fly.hits == MULTI;
    // Hits that divide the damage make up one blow together and count once. Undivided, two hits of
    // power 40 count as 80. MULTI is -1 and would give 1 here, which is why `hitsMany` is asked
    // first.
    const int blows = row->fly.share == split::whole ? std::max({1, row->fly.hits, row->fly.blows + 1}) : 1;
    // A fresh row supplies the usual cooldown. Power 60 at twice that cooldown gives 60 * 1 * 0.5
    // = 30 and so 1; with two undivided hits it gives 60 and so 2.
    const double share = 1.0 * attack_row().regularCooldown / std::max(1, row->regularCooldown);
    const double power = row->power * (hitsMany ? 3 : blows) * share;
    return power >= 70 ? 3 : power >= 35 ? 2 : 1;
}

std::string get_Attack_Description(int number) {
    return get_Type_Name(get_Attack_Type(number)) + ". " + get_Attack_Text(number).description;
}

namespace {
/// Attacks in one list of changes are shown to the check by their number.
std::string get_Place(const attack_row& row) {
    return "attack " + std::to_string(row.num);
}

void check_Clip_Name(fault_list& faults, const attack_row& row, const char* name) {
    const std::string_view text = name;
    // Empty names, "own" and "user" stand for no entry of the library and pass without a search.
    if (!text.empty() && text != "own" && text != "user" && !library::get().find(text))
        faults.add(get_Place(row), "there is no clip \"" + std::string(text) + "\"");
}

template <class changes>
void check_Marks(fault_list& faults, const attack_row& row, const changes& all) {
    for (const change& one : all) {
        if (*one.key && !is_Mark(one.key))
            faults.add(get_Place(row), "there is no mark \"" + std::string(one.key) + "\"");
    }
}

/// What arrives with a flight acts in a fixed order of groups: conditions before stages.
bool is_In_Order(const attack_row& row) {
    bool stageSeen = false;
    for (const change& one : row.does) {
        // A stage followed by a condition fails; the other way round passes, and so does a list
        // with only one of the two kinds.
        if (stageSeen && is_Condition(one))
            return false;
        stageSeen = stageSeen || is_Stage_Change(one);
    }
    return true;
}
} // namespace

void check_Attacks(fault_list& faults) {
    int last = 0;
    for (const attack_row* row : get_Attack_Rows()) {
        const auto fault = [&](const char* what) { faults.add(get_Place(*row), what); };
        // The rows come sorted, so this finds a number used twice, or a first one below 1.
        if (row->num <= last)
            fault("stands out of order");
        last = row->num;
        if (row->type < GRASS || row->type > FAIRY)
            fault("has no type");
        if (row->chance > 0 && row->does[0] && row->user[0])
            fault("has one chance for two lists of changes");
        if ((row->by == delivery::dash || row->by == delivery::shot) && !is_In_Order(*row))
            fault("changes stages before conditions");
        if (row->by == delivery::after && row->struck.as == form::none)
            fault("has no picture after which its damage could fall");
        if (row->struck.as != form::none && (row->by == delivery::dash || row->by == delivery::shot ||
                                             row->by == delivery::beam || row->by == delivery::path))
            fault("has a picture on its target that would never show");
        for (const char* name :
             {row->fly.clip, row->fly.rider, row->cast.clip, row->struck.clip, row->after.clip, row->stageShow.clip})
            check_Clip_Name(faults, *row, name);
        check_Marks(faults, *row, row->does);
        check_Marks(faults, *row, row->user);
    }
    if (last != LAST_ATTACK)
        faults.add("attack " + std::to_string(last),
                   "is the last one, but LAST_ATTACK says " + std::to_string(LAST_ATTACK));
}
