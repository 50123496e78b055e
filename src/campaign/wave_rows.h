#pragma once

#include <array>
#include <cstdint>
#include <span>

/// How an enemy of one script is made. What is left out is as for any wild critter.
struct enemy_row {
    /// The number by which the groups of the script name it; the species, unless `species` says another.
    int who;
    /// 0 for one between the lowest and the highest level of the script.
    int level = 0;
    std::array<int, 4> moves{};
    int species = 0;
    /// The slot whose attack it uses.
    int selected = 1;
    double life = 1;
    double speed = 0.5;
    bool canCapture = true;
    bool stays = false;
    /// Leaves at the far end of the path instead of turning back.
    bool roams = false;
    /// Which of the abilities of its species.
    int ability = 0;
    /// Always of this elemental variant.
    int element = 0;
    /// Of the variant that goes with the player's account.
    bool playerElement = false;
    /// Knows what its species begins with.
    bool startMoves = false;
    /// Fights those who walk on the player's side, and nobody else; candies don't matter to it.
    bool hunts = false;
    /// Back at the start of its path it sets out again.
    bool neverLeaves = false;
    /// Nothing keeps it from its attack.
    bool cantConfuse = false;
    /// Every hit takes a single point.
    bool takesOne = false;
    /// Placed critters reach it from afar: from everywhere, or only from these spots.
    bool isInSight = false;
    std::array<int, 8> fromSpots{};
};

/// In place of an enemy: nobody comes, or one of the draw of the script.
constexpr int nobody = 0;
constexpr int drawn = -1;

/// In place of a time: the next group comes at once.
constexpr int together = -1;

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
    /// The same comes again as so many waves in all, every second time on the other path.
    int waves = 1;
    const char* otherPath = nullptr;
    /// Each brings another one of its kind, on that path.
    const char* besidePath = nullptr;
    /// Walks on the player's side.
    bool isFriend = false;
    /// What comes then waits until the last one has gone, and its time counts from there.
    bool waits = false;
};

/// One species of a draw, and its share of the whole.
struct draw_row {
    int chance;
    int species;
};

/// Enemies of one kind of group in a fight that goes on until its boss has fallen.
struct round_row {
    const char* path;
    std::span<const draw_row> draw;
};

/// The swarm of a trial up to a wave.
struct swarm_row {
    int lastWave;
    int who;
};

enum class script_kind : std::uint8_t { story, secret, training };

/// The enemies of a level.
struct script_row {
    int level;
    script_kind kind;
    std::span<const group_row> groups;
    std::span<const enemy_row> enemies;
    std::span<const draw_row> draw{};
    int lowest = 0;
    int highest = 0;
    /// All may have evolved on the way, and still fight like the species that they were.
    bool evolves = false;
    /// Another rule by which a drawn species becomes another one.
    int (*change)(int species) = nullptr;

    /// These come back as soon as four of them have gone, on the paths of the first four.
    int guards = 0;

    /// After the groups, these take turns, each time round one enemy more, until the boss has fallen.
    int boss = 0;
    std::span<const round_row> rounds{};
    int every = 0;
    int then = 0;
    /// Who comes when it has, and on which path.
    int last = nobody;
    const char* lastPath = "2";

    /// A trial: the boss stands until all swarms have gone.
    std::span<const swarm_row> swarms{};
};

// All scripts, in files by level.
extern const std::span<const script_row> scripts_01;
extern const std::span<const script_row> scripts_06;
extern const std::span<const script_row> scripts_11;
extern const std::span<const script_row> scripts_15;
extern const std::span<const script_row> scripts_training;
