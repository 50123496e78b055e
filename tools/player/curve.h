#pragma once

#include <iosfwd>
#include <map>
#include <vector>

/// One level played once, as a career notes it.
struct run_note {
    int seed = 0;
    int level = 0;
    /// For experience only: a training level, or a story level that was won before.
    bool isPractice = false;
    /// Given up for good after hours; the career is let through to see the rest.
    bool isWall = false;
    bool won = false;
    int wave = 0;
    int waves = 0;
    int candies = 0;
    int candiesLeft = 0;
    int lowestFoe = 0;
    int highestFoe = 0;
    /// How long it took at speed 1 and at speed 4, hands and dialogs included.
    double slowSeconds = 0;
    double fastSeconds = 0;
    struct member {
        int species = 0;
        int level = 0;
        int attack = 0;
    };
    std::vector<member> party = {};
};

std::ostream& operator<<(std::ostream& to, const run_note& run);
std::istream& operator>>(std::istream& from, run_note& run);

/// What many careers say about the story levels.
class curve {
public:
    void add(const run_note& run);
    /// A row for each level: middles, and in brackets the worst.
    void print(std::ostream& to) const;

private:
    struct win {
        run_note run;
        int tries = 0;
        double trained = 0;
        double slowHours = 0;
        double fastHours = 0;
    };
    struct level_story {
        std::vector<win> wins;
        int walls = 0;
    };
    /// What a career has spent so far.
    struct spent {
        std::map<int, int> tries;
        double trained = 0;
        double slow = 0;
        double fast = 0;
    };
    std::map<int, level_story> levels;
    std::map<int, spent> careers;
};
