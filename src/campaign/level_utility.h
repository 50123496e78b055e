#pragma once

#include "shell/check.h"

#include <memory>

class _obj;
class clip;
class profile_critter;
class profile_story;
class screen_Level;

/// What the scene before a level, or a defeat there, asks some friends to remember.
struct asked_attack {
    int number = 0;
    int friends = 0;
};

/// What a level asks of the party that goes there.
struct party_rule {
    int size = 6;
    /// So many of the first slots stay at home.
    int staysHome = 0;
    /// Those of this species evolve on the way, unless what they hold keeps them small.
    int evolves = 0;
    asked_attack asks[2]{};

    bool asks_For(int attack) const;
};

/// Builds the level that the current story plays.
class levelUtility {
public:
    /// How many there are.
    static int count_Levels(bool isTraining);
    /// The first level for a number that has none.
    static std::unique_ptr<screen_Level> get_Level(_obj* parent);
    /// Puts the map of that level, hidden, into a screen before it: drawing a large one takes a while, and so it is
    /// done when the level opens.
    static void expect_Level(clip& screen);
    static party_rule get_Party_Rule(const profile_story& story);
    /// Too few of those who go there fight with what the level asks for.
    static bool is_Missing(const asked_attack& what, const profile_story& story);
    /// Without that one, who fights with what the level asks for, too few would.
    static bool is_Needed(const profile_critter& who, const profile_story& story);
    /// True for one that will evolve on the way into the level that the story plays.
    static bool grows_Up(const profile_story& story, const profile_critter& who);
    /// Sends home, and lets evolve, whom the rule names.
    static void prepare_Party(profile_story& story);
};

/// Holds the rows of all levels against their maps and waves.
void check_Levels(fault_list& faults);
