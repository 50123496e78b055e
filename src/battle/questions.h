#pragma once

class attack;
class critter;

/// What the battle asks of a critter, and tells it. Its ability answers, and then the item in its hands. Who is asked,
/// and what the answer does, stands where it is asked.
enum hook : int {
    // Yes or no; yes when nobody answers.
    can_Be_Hit_By_Friendly,
    can_Opp_Crit,
    allow_Indirect_Damage,
    canEnemyExplode,
    can_Infatuate,
    can_Be_Removed,
    can_Be_Trapped,
    can_Steal_Item,
    do_TurnAround,
    on_Try_Use_Item,
    on_Secondary_Effect,
    /// A stage of the holder is to fall (`what`: the stat, `value`: the change).
    on_Lower,
    on_Sleep,
    on_Poison,
    on_Burn,
    on_Paralyze,
    on_Freeze,
    on_Confusion,
    on_Flinch,
    on_ThunderWave,
    // Yes or no; no when nobody answers.
    first_No,
    is_Soundproof = first_No,
    on_Filter_Me_To_Top,
    is_Wonder_Skin,
    is_No_Guard,
    is_Magic_Bounce,
    isMoldBreaker,
    ignore_Stat_Changes,
    ignore_Shields,
    damage_On_Drain,
    poison_heal,
    volt_absorb,
    water_absorb,
    on_Item_Used,
    on_Sandstorm,
    on_Hailstorm,
    stops_Evolution,
    stops_Experience,
    // A number, which stays as it is when nobody answers.
    add_Global_Cooldown,
    on_Accuracy_Change,
    on_Move_Accuracy,
    evasion_Extra,
    on_My_Attack_Type,
    pulse_Increase,
    aura_Increase,
    on_My_Attack,
    change_Stab_Amount,
    on_Check_Weakness,
    on_Weakness_Against_Me,
    on_Attack_Power_Change,
    change_Crit_Amount,
    take_Damage_From_Attack,
    flinch_Chance_On_Hit,
    change_My_Multi_Hit_Amount,
    change_My_Secondary_Chance,
    on_Recoil_Damage,
    stat_Change_Amount,
    sleep_Duration,
    on_Burn_Attack_2_Change,
    mod_Attack_2,
    mod_Special_Attack_2,
    mod_Defense_2,
    mod_Special_Defense_2,
    mod_Speed_2,
    /// The power of the attack `with`, whose type is `what`. The field `mod_Attack` of a record is something else: the
    /// stage of its attack value.
    mod_Attack,
    /// The stats of a special attack.
    mod_SP_Attack,
    mod_SP_Defense,
    mod_Crit,
    weightChange,
    berry_Use_Percentage,
    // Told, nothing is answered; no item hears of it.
    on_Do_Attack,
    on_Do_Damage,
    got_Crit,
    I_Fainted_My_Target,
    foe_fainted_Me,
    /// The holder has entered the field; `first` is false for a mere move to another spot.
    on_Added_To_Stage,
    /// The holder meets an opponent: each one in play when it enters, later each one that enters. `first` is false for
    /// those whom it finds there on a later stay.
    on_Meeting,
    on_Removed_From_Stage,
    on_Run,
    /// The weather or terrain over the holder has changed.
    on_Weather,
    used_Berry,
    hook_Count
};

/// What goes with a question. `what` is a type, a stat or an item, as the hook has it.
struct question {
    critter* other = nullptr;
    attack* with = nullptr;
    double value = 0;
    int what = 0;
    bool first = false;
};
