#pragma once

#include <array>
#include <span>

/// How an enemy of one script is made. What is left out is as for any wild critter.
struct enemy_row {
    /// The number by which the groups of the script name it; the species, unless `species` says another.
    int who;
    int level;
    std::array<int, 4> moves;
    int species = 0;
    /// The slot whose attack it uses.
    int selected = 1;
    double life = 1;
    double speed = 0.5;
    bool canCapture = true;
    bool stays = false;
    /// Leaves at the far end of the path instead of turning back.
    bool roams = false;
};

/// Some equal enemies, one after the other. `wave` is the number that the player sees; a wave may have several groups.
struct group_row {
    int wave;
    int count;
    int who;
    /// Updates from one to the next, and from the last one to whatever comes then.
    int every;
    int then = 0;
    const char* path = "p";
    double scale = 1;
};

/// The enemies of a level.
struct script_row {
    int level;
    bool secret;
    std::span<const group_row> groups;
    std::span<const enemy_row> enemies;
};

/// One species of a draw: its share of 100.
struct draw_row {
    int chance;
    int species;
};

/// The wild critters of a training level.
struct training_row {
    int level;
    int lowest;
    int highest;
    std::span<const draw_row> draw;
};

std::span<const script_row> get_Scripts();
std::span<const training_row> get_Trainings();
