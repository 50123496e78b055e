#pragma once

#include "battle/ability.h"
#include "battle/change.h"

/// Looks at the holder, the question or the field; never draws and changes nothing.
using ability_test = bool (*)(const ability& my, const question& about);
/// Steps of their own for the few that need them; true when something happened.
using ability_steps = bool (*)(ability& my, const question& about);

/// When the name of an ability floats up over an answer or a reaction: whenever it acts (a stage counts even when it
/// could not move, and healing at full life), only when the question before did not get the answer, only for questions
/// asked for the `first` time, only when something really changed, or never. Abilities that wait, and those that live
/// by a state without a period, show it at that time instead, and with their answers only for `each`.
enum class shown : std::uint8_t { always, begins, first, took, quiet, each };

/// An answer that is not neutral: a yes in place of a no and the other way round, or a number times `times` plus
/// `plus`.
struct ability_answer {
    hook to = hook_Count;
    ability_test when = nullptr;
    double times = 1;
    double plus = 0;
    shown name = shown::always;
    /// Works out the number where times and plus do not do.
    double (*get)(const ability& my, const question& about) = nullptr;
};

/// Something that the ability does when it is asked or told: to the other critter, to its holder, or steps of its own.
struct ability_reaction {
    hook to = hook_Count;
    ability_test when = nullptr;
    change does = {};
    change user[2] = {};
    ability_steps act = nullptr;
    /// In percent; a condition draws for it by itself, for anything else one draw comes first. 0 always acts.
    int chance = 0;
    /// Type of the attack in whose name it happens.
    int type = 1;
    /// Abilities that break through defences pass it.
    bool breakable = false;
    shown name = shown::always;
};

/// What it gives to others as long as it is on the field.
struct ability_gift {
    aura what = aura::none;
    reach on = reach::everybody;
    ability_test when = nullptr;
};

/// What one ability answers and does. To add one, write its row into the table of abilities, in the order of the
/// numbers, with a fitting test from ability_tests.h.
struct ability_row {
    int num = 0;
    /// Its name shows after so many updates in play, and not with its answers.
    int wait = 0;
    /// The state that it lives by; the test `held` reads whether it holds.
    ability_test during = nullptr;
    /// What the holder wears meanwhile.
    change holds = {};
    /// Reactions to `on_Run` come at this update and then every so many. `at` left out: as `every`; `every` left out:
    /// once; both left out: at each update. While the state does not hold, the count starts over.
    int at = 0;
    int every = 0;
    /// The count stands still on the bench.
    bool placed = false;
    ability_answer answers[3] = {};
    /// Answers that do not count against abilities which break through defences.
    ability_answer guards[2] = {};
    ability_reaction reacts[3] = {};
    ability_gift gives = {};
};
