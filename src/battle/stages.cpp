/*
 * Keeps one battle value of a critter raised or lowered by stages. Each battle_stat indexes a row
 * that names the field to write, the table of factors and the clips to show. An operation calls
 * stack, which moves the stage, writes the new factor into the profile and then shows it. The
 * neutral factor is written back by do_At_Remove.
 */
#include "battle/stages.h"

#include "battle/critter.h"
#include "records/profile_critter.h"
#include "shell/messages.h"

#include <algorithm>
#include <cstdlib>

namespace {
/// A stage by its distance from 0, raised and lowered.
struct stage_table {
    // Stages run from -limit to limit, so the entries of the critical table behind the fourth are
    // out of reach and only fill the array.
    int limit;
    double neutral;
    double raised[6];
    double lowered[6];
};
constexpr stage_table ordinary = {6, 1, {1.5, 2, 2.5, 3, 3.5, 4}, {0.67, 0.5, 0.4, 0.33, 0.29, 0.25}};
constexpr stage_table aiming = {6, 1, {1.33, 1.67, 2, 2.33, 2.67, 3}, {0.75, 0.6, 0.5, 0.43, 0.38, 0.33}};
constexpr stage_table critical = {4, 6.25, {12.5, 25, 33.3, 50, 50, 50}, {0, 0, 0, 0, 0, 0}};

struct stage_row {
    const char* key;
    double profile_critter::*field;
    const stage_table& table;
    const char* rise;
    const char* drop;
};
/// In the order of `battle_stat`. The key is also the name of the clip that shows the stage.
constexpr stage_row stage_rows[] = {
    {"stack_attack", &profile_critter::mod_Attack, ordinary, "particle_attack_increase", "particle_attack_decrease"},
    {"stack_defense", &profile_critter::mod_Defense, ordinary, "particle_increase_defense", "particle_lower_defense"},
    {"stack_special_attack", &profile_critter::mod_Special_Attack, ordinary, "particle_special_attack_increase",
     "particle_special_attack_decrease"},
    {"stack_special_defense", &profile_critter::mod_Special_Defense, ordinary, "particle_special_defense_increase",
     "particle_special_defense_decrease"},
    {"stack_speed", &profile_critter::mod_Speed, ordinary, "particle_increase_speed", "particle_lower_speed"},
    {"stack_accuracy", &profile_critter::mod_Accuracy, aiming, "particle_increase_defense", "particle_lower_defense"},
    {"stack_evasion", &profile_critter::mod_Evasion, aiming, "particle_evasion_increase", "particle_evasion_lower"},
    {"stack_crit", &profile_critter::crit_Chance, critical, "particle_crit_increase", "particle_crit_lower"},
};
// A battle_stat is used directly as an index, so a new value needs its row at the same place; this
// catches a wrong count, not a wrong order.
static_assert(std::size(stage_rows) == NO_STAT);
} // namespace

effects_stack::effects_stack(critter& host, battle_stat which, attack* by) : effect_kind(host, by), myStat(which) {
    myType = get_Key(which);
}

const char* effects_stack::get_Key(battle_stat which) {
    return stage_rows[which].key;
}

double effects_stack::get_Mod() const {
    const stage_table& table = stage_rows[myStat].table;
    if (stackNum == 0)
        return table.neutral;
    // Stage 0 has no entry, so stage 2 reads raised[1], which is 2 in the ordinary table, and
    // stage -2 reads lowered[1], which is 0.5.
    return stackNum > 0 ? table.raised[stackNum - 1] : table.lowered[-stackNum - 1];
}

double effects_stack::get_Gfx_Scale() const {
    return 1 + (std::abs(stackNum) - 1) * 0.1;
}

double effects_stack::get_Gfx_Alpha() const {
    return std::abs(stackNum) * 0.1 + 0.1;
}

bool effects_stack::stack(int change) {
    const int limit = stage_rows[myStat].table.limit;
    const bool rises = change > 0;
    // A stage at its limit still moves the other way: at 6 a change of 1 ends here, a change of -1
    // goes on.
    if (stackNum == (rises ? limit : -limit))
        return false;
    // Only a stage that turns is heard, not one that goes on in its direction.
    if (rises ? stackNum <= 0 : stackNum >= 0)
        play_Sound(critterParent, rises ? "increase_Stat_Sound" : "lower_Stat_Sound", "", SOUND_EFFECT_TYPE);
    // A large change is cut, not refused: from 5 a change of 2 gives 6.
    stackNum = std::clamp(stackNum + change, -limit, limit);
    if (stackNum == 0) {
        remove_Me();
        return false;
    }
    write(get_Mod());
    show(change);
    return true;
}

void effects_stack::write(double value) {
    // The field must hold the new factor before set_Speed is called.
    critterParent.myProfile.*stage_rows[myStat].field = value;
    if (myStat == STAT_SPEED)
        critterParent.set_Speed();
}

void effects_stack::show(int change) {
    if (stackGfx)
        stackGfx->reset_Gfx();
    else
        stackGfx = &add_Stacking_Effect(std::make_unique<effects_simple_ani>(critterParent, new_Clip(myType), false));
    // The number shows the distance from 0 and the upper arrow its side, while the arrow under
    // "actual" shows this change: from 3 a change of -1 gives 2, "up" and "down".
    clip& gfx = *stackGfx->get_Gfx();
    clip& last = gfx.get_Clip("actualLast");
    last.stop_At(2);
    last.get_Clip("num").stop_At(std::abs(stackNum));
    last.get_Clip("arrow").stop_At(stackNum > 0 ? "up" : "down");
    gfx.get_Clip("actual/arrow").stop_At(change < 0 ? "down" : "up");

    // It belongs to the change, not to the stage, and outlives it.
    auto particle = new_Clip(change < 0 ? stage_rows[myStat].drop : stage_rows[myStat].rise);
    critterParent.add_Effect(new_Clip_Timer(critterParent, std::move(particle)));
}

void effects_stack::do_At_Remove() {
    write(stage_rows[myStat].table.neutral);
}
