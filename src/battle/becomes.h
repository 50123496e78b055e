#pragma once

#include "battle/effects.h"
#include "records/profile_critter.h"

class ability;

// These change what a critter is for as long as they last. Several may hold at once: the latest counts, and each takes
// back only its own change.

/// Its critter has other types, from the first update on: whatever changes them acts under the old ones to its end.
class effects_change_type : public effect_kind<effects_change_type, effects> {
public:
    effects_change_type(critter& host, profile_critter::type_list::step how, std::string_view key = {});
    /// These in place of all that it has.
    effects_change_type(critter& host, std::vector<int> types, std::string_view key = {});

    /// Only adds one to them. An ability that takes on a type ends the other changes first, but not this.
    bool adds = false;

    void run() override;

protected:
    void do_At_Remove() override;

private:
    profile_critter::type_list::step change;
};

/// All attacks that its critter has in the effect's first update are of one type.
class effects_move_type : public effect_kind<effects_move_type, effects> {
public:
    effects_move_type(critter& host, int type);

    void run() override;

protected:
    void do_At_Remove() override;

private:
    int newType;
    std::vector<std::shared_ptr<attack>> changed;
};

/// Its critter has the ability with that number, or none for 0. It takes hold in the effect's first update and shows
/// the text.
class effects_change_ability : public effect_kind<effects_change_ability, effects> {
public:
    effects_change_ability(critter& host, int number, std::string text, std::string_view key = {});
    ~effects_change_ability() override;

    void run() override;

protected:
    void do_At_Remove() override;

private:
    std::unique_ptr<ability> newAbility;
    std::string abilityName;
};

/// Puts that on a critter.
void wear_Ability(critter& who, int number, std::string text, std::string_view key = {});

/// Its critter has another form of its species.
class effects_change_form : public effect_kind<effects_change_form, effects> {
public:
    effects_change_form(critter& host, int form, std::string_view key = {});

    void init() override;

protected:
    void do_At_Remove() override;

private:
    void take_Form(int form);

    int newForm;
    int ownForm = 0;
};

/// Its critter has its mega form from the first update on.
class effects_mega_evolve : public effect_kind<effects_mega_evolve, effects> {
public:
    explicit effects_mega_evolve(critter& host);

    void run() override;

protected:
    void do_At_Remove() override;

private:
    bool done = false;
};
