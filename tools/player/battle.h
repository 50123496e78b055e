#pragma once

#include "album.h"
#include "knowledge.h"
#include "records/profile_story.h"

#include <array>
#include <map>
#include <vector>

/// How the player goes about a level.
struct style {
    /// Updates between two looks at the field; each look allows a few actions.
    int lookEvery = 60;
    /// How many of the party slow enemies down instead of hurting them.
    int controllers = 1;
    /// Moves critters after the crowd; otherwise only those that must catch a thief.
    bool follows = true;
    /// How many do nothing but strike enemies that stand, where others walk.
    int hunters = 0;
    int number = 0;
    /// Knows only what the screen has told so far.
    bool isBeginner = false;
};

/// What a player remembers of a level: how often each pair of types came.
struct memory {
    std::map<std::vector<int>, double> types;
    int standing = 0;
    int walking = 0;
    /// Nothing but enemies that stand.
    bool is_Duel() const { return standing > 0 && walking == 0; }
    /// How many are usually on the field at once.
    double crowd = 20;
    int tries = 0;
    int bestWave = 0;
    /// The party that got furthest, and how far.
    std::vector<profile_critter*> bestParty;
    double most = 0;
    /// How far each way of playing has led.
    std::array<double, 3> styles{};
};

struct result {
    bool won = false;
    bool gaveUp = false;
    int wave = 0;
    int waves = 0;
    int candies = 0;
    int candiesLeft = 0;
    long updates = 0;
    long dialogTicks = 0;
    /// At speed 1 and at speed 4, with what the hands need and what the dialogs last.
    double secondsSlow = 0;
    double secondsFast = 0;
    int moves = 0;
    int dodges = 0;
    int switches = 0;
    int catches = 0;
    /// Life that the enemies lost.
    double damage = 0;
    int highestEnemy = 0;
    int lowestEnemy = 1000;
};

/// Plays the level that the story has chosen, from the countdown to its end.
result play_Level(profile_story& story, const style& how, memory& known, const attack_experience& attacks,
                  long mostUpdates, album* pictures);

/// What a critter can do with an attack against such types, by the player's experience.
double rate_Attack(const profile_critter& who, int attack, const std::map<std::vector<int>, double>& foes,
                   const attack_experience& attacks, double crowd = 20);
