#pragma once

#include "battle.h"
#include "curve.h"
#include "records/profile_story.h"

#include <filesystem>
#include <functional>
#include <map>
#include <utility>
#include <vector>

/// One player's way through the story, from its first page on. Experience, catches and money stay from level to level,
/// after lost tries as well. Whoever is stuck trains.
class career {
public:
    using notebook = std::function<void(const run_note&)>;

    /// A beginner has no experience with attacks.
    career(int seed, const attack_experience& experience, notebook notes, album* pictures);

    /// Nobody of that species gets into a party: shows what a level is without it.
    void avoid(int species) { avoided = species; }

    /// A level that takes longer at speed 4 counts as a wall. `keepIn` gets the story as it stands after each level.
    void play(int last, double mostHours, const std::filesystem::path& keepIn = {});

    /// Tries one level over and over, each time with the same kept story, all at the given level.
    void examine(const std::filesystem::path& story, int level, bool isTraining, int tries, int strength);

private:
    void begin_Story();
    style choose_Way(int tries, const memory& known = {}) const;
    void take_Up(const std::filesystem::path& file);
    result attempt(int level, bool isTraining, const style& how, bool isPractice);
    double train();
    double count_Strength() const;
    double count_Experience() const;

    const int number;
    const attack_experience& attacks;
    notebook note;
    int avoided = 0;
    album* pictures;
    profile_story story{1};
    std::map<std::pair<int, bool>, memory> memories;
    /// By place: experience and seconds of the times there, older ones counting less.
    std::map<std::pair<int, bool>, std::pair<double, double>> gains;
    /// Who has fought lately, the last ones first: people stay with those whom they know.
    std::vector<profile_critter*> regulars;
};
