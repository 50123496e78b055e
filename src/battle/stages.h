#pragma once

#include "battle/effects.h"
#include "battle/stat.h"

/// How far one battle value of a critter is raised or lowered. There is at most one for each value; it ends when the
/// stage is back at 0. Only the operations of `attack` make and change it.
class effects_stack : public effect_kind<effects_stack, effects> {
public:
    effects_stack(critter& host, battle_stat which, attack* by = nullptr);

    const battle_stat myStat;
    /// From -6 to 6 (critical hits: -4 to 4); read by anyone, changed by `stack` only.
    int stackNum = 0;

    /// Moves the stage; false when it stood at its limit already or is 0 now.
    bool stack(int change);
    /// The factor of the stage, for critical hits the chance in percent.
    double get_Mod() const;
    /// The size and the strength of what an attack shows of the stage.
    double get_Gfx_Scale() const;
    double get_Gfx_Alpha() const;

    /// The key of the effect for a battle value, such as "stack_attack"; also the name of its clip.
    static const char* get_Key(battle_stat which);

protected:
    void do_At_Remove() override;

private:
    void write(double value);
    void show(int change);

    effects_simple_ani* stackGfx = nullptr;
};
