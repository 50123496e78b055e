/*
 * Answers questions about one critter record and changes it, marking in saveInfo what the next
 * save must tell. Level, looks and life are worked out from the saved numbers together with the
 * battle_state part, which reset_Critter_Stats puts back without touching what is saved.
 */
#include "records/profile_critter.h"

#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "records/saved_critter.h"

#include <algorithm>

// A mark that is neither named here nor in the table of saved_critter asks for no save.
bool critter_save_info::need_Save() const {
    return needCaptured || needRelease ||
           std::ranges::any_of(saved_critter::get_Values(), [this](const auto& one) { return this->*one.changed; });
}

const std::string& get_Type_Name(int type) {
    static const std::array<std::string, 20> names = {
        "Invalid", "Grass",    "Poison", "Water",    "Fire",   "Normal", "Flying", "Bug",     "Ghost",  "Steel",
        "Rock",    "Electric", "Ice",    "Fighting", "Ground", "Dragon", "Dark",   "Psychic", "Shadow", "Fairy"};
    // Checked before the cast, so 0, 20 or a negative code gives "Invalid".
    return names[type >= 1 && type <= 19 ? static_cast<std::size_t>(type) : 0];
}

bool profile_critter::is_Type(int which) const {
    return std::ranges::find(types.get(), which) != types.get().end();
}

std::string profile_critter::get_Types() const {
    std::string names;
    for (const int type : types.get())
        names += (names.empty() ? "" : "/") + get_Type_Name(type);
    return names;
}

// Gives a reference, through which add_Attack writes. Any slot but 2 to 4 means the first.
int& profile_critter::get_Move(int slot) {
    switch (slot) {
    case 2:
        return move2;
    case 3:
        return move3;
    case 4:
        return move4;
    default:
        return move1;
    }
}

int profile_critter::get_Level(bool ignoreEffective) const {
    // -1 means no cap. With a cap of 20, level 27 counts as 20 and level 15 stays 15.
    return effectiveLevel != -1 && !ignoreEffective ? std::min(level, effectiveLevel) : level;
}

std::string profile_critter::describe_Level() const {
    const std::string text = "Lv. " + std::to_string(get_Level());
    return get_Level() == level ? text : text + " (" + std::to_string(level) + ")";
}

void profile_critter::level_Up() {
    ++level;
    saveInfo.needLevel = true;
    saveInfo.needExp = true;
}

double profile_critter::get_Exp_Scale() const {
    const int need = get_Exp_To_Level(level);
    // 50 of 200 gives 0.25, and more than needed gives 1. When nothing is needed, any experience
    // counts as full, which also avoids dividing by 0.
    return need > 0 ? std::min(1.0 * experience / need, 1.0) : (experience > 0 ? 1 : 0);
}

bool profile_critter::ready_To_Level() const {
    return level < MAX_LEVEL && get_Exp_Scale() >= 1;
}

void profile_critter::set_HeldItem(int which, bool save) {
    myHeldItem = which;
    // A mark already set stays, also when this call does not ask for a save.
    saveInfo.needItem = saveInfo.needItem || save;
    // The form of this species, and with it what it can do, follows its held item.
    if (num == 720 && utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*this, {.abilities = true});
}

int profile_critter::add_Attack(int which) {
    saveInfo.needMoves = true;
    for (int slot = 1; slot <= 4; ++slot) {
        // 0 marks a free slot: with 5, 8, 0, 0 the attack goes into slot 3.
        if (get_Move(slot) == 0) {
            get_Move(slot) = which;
            return slot;
        }
    }
    return 0;
}

int profile_critter::get_Ability() const {
    // A negative choice becomes a huge number here, so one comparison catches both ends.
    const auto chosen = static_cast<std::size_t>(abilitySelected);
    return chosen < abilityList.size() ? abilityList[chosen] : 0;
}

std::string profile_critter::get_Own_Name() const {
    if (!transformed || !utilities::CRITTER_INFO_UTILITY)
        return name;
    // A scratch record is filled, so the name of the shape it has taken stays in this one.
    profile_critter itself;
    itself.num = num;
    utilities::CRITTER_INFO_UTILITY->get_Critter_Info(itself, {.nameCost = true});
    return itself.name;
}

profile_critter::looks profile_critter::get_Looks() const {
    if (transformed)
        return {tnum, tshiny};
    return illusion != 0 ? looks{illusionNum, illusionShiny} : looks{num, shiny};
}

void profile_critter::reset_Critter_Stats() {
    // Only the base part is replaced; types lies outside it and needs its own reset.
    static_cast<battle_state&>(*this) = {};
    types.reset();
}

int calculate_HP(const profile_critter& who) {
    const int level = who.get_Level();
    // With base_HP 50, lifeBoost 1 and level 20: 20 + 10 + 20 = 50. The level is the capped one.
    return to_Int(2.0 * who.base_HP * who.lifeBoost * level / 100) + 10 + level;
}
