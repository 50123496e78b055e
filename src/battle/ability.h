#pragma once

#include <bitset>
#include <cstdint>
#include <string>

class _battle_field;
class attack;
class critter;
struct ability_answer;
struct ability_reaction;
struct ability_row;
enum class shown : std::uint8_t;

/// The moments at which the battle asks or tells an ability. Whose ability is asked, and what the answer does, stands
/// where it is asked.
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
    mod_Accuracy_2,
    weightChange,
    get_coolDown,
    berry_Use_Percentage,
    // Told, nothing is answered.
    on_Do_Attack,
    on_Do_Damage,
    got_Crit,
    I_Fainted_My_Target,
    foe_fainted_Me,
    /// The holder has entered the field; `first` is false for a mere move to another spot.
    on_Added_To_Stage,
    /// The holder meets an opponent: each one in play when it enters, later each one that enters.
    on_Meeting,
    on_Removed_From_Stage,
    on_Run,
    /// The weather or terrain over the holder has changed.
    on_Weather,
    used_Berry,
    hook_Count
};

/// What an ability does to others for as long as its holder is on the field.
enum class aura : int {
    none,
    friend_guard,
    berry_block,
    team_accuracy_aura,
    sun_team_boost,
    partner,
    dark_type_power_aura,
    fairy_type_power_aura,
    aura_reversal,
    air_lock,
    strong_weather,
};

/// What goes with a question. `what` is a type, a stat or an item, as the hook has it.
struct question {
    critter* other = nullptr;
    attack* with = nullptr;
    double value = 0;
    int what = 0;
    bool first = false;
};

/// The ability of one critter: its row in the table of all abilities, and what it remembers. An empty row answers
/// nothing, and whoever has no answer costs the test of one bit.
class ability {
public:
    /// The neutral ability.
    explicit ability(critter& holder);
    ability(critter& holder, const ability_row& answers);
    ~ability();
    ability(const ability&) = delete;
    ability& operator=(const ability&) = delete;

    bool ask(hook which, const question& about = {}) {
        return asks[which] ? answer_Yes_No(which, about) : which < first_No;
    }
    double scale(hook which, double x, const question& about = {}) {
        return asks[which] ? answer_Number(which, x, about) : x;
    }
    void tell(hook which, const question& about = {}) {
        if (asks[which])
            react(which, about);
    }

    /// False when the answer would be the neutral one anyway.
    bool answers(hook which) const { return asks[which]; }

    int get_Num() const;
    bool gives_Aura() const;
    /// True when the ability gives that aura now, and to that critter.
    bool gives(aura which) const;
    bool reaches(const critter& who) const;
    /// Shows its name, or another text, over the critter for a moment; one that still floats there is not shown again.
    void show_Ability_Name(const std::string& whichName = {});
    /// A critter, perhaps its holder, has entered: the name shows if its aura reaches anybody new.
    void welcome(const critter& who);
    /// It comes into force while its holder is on the field, and goes out of force.
    void look_At_State();
    void put_Aside();

    /// The key of whatever the holder wears for its ability; it ends with the state of the ability, or with the
    /// ability.
    static constexpr const char* wornMark = "ability_mark";

    critter& critterParent;
    /// Updates in play until its name shows.
    int myTimer = 0;
    /// Updates of the holder's present stay on the field.
    int stay = 0;
    /// The state by which the ability lives holds now.
    bool held = false;
    /// One number that rows with steps of their own may keep.
    int memory = 0;

private:
    bool answer_Yes_No(hook which, const question& about);
    double answer_Number(hook which, double x, const question& about);
    /// True when something happened.
    bool react(hook which, const question& about);

    const ability_answer* find_Answer(hook which, const question& about);
    bool shows_With_Answers() const;
    void show_Answer(hook which, shown name, const question* about);
    bool count_Update(bool& first);
    bool do_Reaction(const ability_reaction& what, const question& about);
    /// Ends what the holder wears for this ability.
    void end_Marks();

    const ability_row& row;
    std::bitset<hook_Count> asks;
    /// Which questions got an answer of its own the last time.
    std::bitset<hook_Count> lastAnswers;
    /// Its name has shown in this stay.
    bool introduced = false;
    /// Updates of its period.
    int updates = 0;
};

/// Lets a name float over a critter for a moment; one that still floats there is not shown again.
void show_Name_Over(critter& who, const std::string& text);
