#pragma once

#include "battle/questions.h"

#include <bitset>
#include <cstdint>
#include <string>
#include <vector>

class _battle_field;
class critter;
struct ability_answer;
struct ability_reaction;
struct ability_row;
enum class shown : std::uint8_t;

/// What an ability does to others for as long as its holder is on the field.
enum class aura : int {
    none,
    friend_guard,
    berry_block,
    team_accuracy_aura,
    partner,
    dark_type_power_aura,
    fairy_type_power_aura,
    aura_reversal,
    air_lock,
    strong_weather,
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
    /// Shows its name, or another text, over the critter for a moment; one that still floats there starts anew.
    void show_Ability_Name(const std::string& whichName = {});
    /// A critter, perhaps its holder, has entered: the name shows if its aura reaches anybody new.
    void welcome(const critter& who);
    /// Its holder enters the field, or moves to another spot, and leaves it.
    void enter_Field(bool isMove = false);
    void leave_Field();
    /// It comes into force while its holder is on the field, and goes out of force.
    void look_At_State();
    void put_Aside();

    /// The key of whatever the holder wears for its ability; it ends with the state of the ability, or with the
    /// ability.
    static constexpr const char* wornMark = "ability_mark";

    critter& critterParent;
    /// Updates in play until its name shows.
    int myTimer = 0;
    /// Updates of the holder's present stay on the field; -1 when it has left.
    int stay = 0;
    /// Its holder has entered the field with it before.
    bool hasEntered = false;
    /// The state by which the ability lives holds now.
    bool held = false;
    /// One number that rows with steps of their own may keep, and whom they have yet to deal with.
    int memory = 0;
    std::vector<critter*> waiting;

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
    /// True for whom its aura reaches, unless it has felt the same before; `comesNow`: its holder has just entered.
    bool is_News_For(const critter& who, bool comesNow) const;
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

/// Lets a name float over a critter for a moment; one that still floats there starts anew.
void show_Name_Over(critter& who, const std::string& text);
