#pragma once

#include <filesystem>
#include <map>
#include <utility>

class screen_Level;
class stage;

/// Pictures of the fullest moment of each story level, as the player saw it: there one sees whether the creatures, the
/// thieves and those that can be caught are still found in the crowd.
class album {
public:
    album(std::filesystem::path keepIn, int seed) : folder(std::move(keepIn)), career(seed) {}
    /// Keeps this moment if it is fuller than all before.
    void look(const stage& game, const screen_Level& level, int number);

private:
    std::filesystem::path folder;
    int career;
    std::map<int, int> fullest;
};
