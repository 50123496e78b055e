#pragma once

#include "battle/critter.h"
#include "level/critter_looks.h"
#include "level/crowd.h"
#include "platform/clip.h"

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class critterDrag;
class screen_Level;
class spot;

/// How a battle is shown. It only watches: once a tick, after the rules, it compares what is there with what it saw
/// before. So a blow, a fall or a stolen sweet looks the same at every game speed, and no rule knows of it.
class level_looks {
public:
    /// Made when the map is on the screen and the interface is not: its layers lie between both.
    explicit level_looks(screen_Level& level);
    ~level_looks();

    /// What the player does in this tick.
    struct hand {
        point pointer;
        critterDrag* drag = nullptr;
        /// The spot that would take the dragged critter.
        const spot* meant = nullptr;
        const critter* lifted = nullptr;
    };
    void run(const hand& now);
    /// To be called when the map has moved between two ticks.
    void follow_Map();
    /// Shows one party critter alone, or all of them again.
    void show_Alone(const critter* who) { alone = who; }

    /// Weather and numbers.
    clip& get_Front() { return front; }
    /// In the coordinates of the map, above all that is on it: signs, and what is in the hand.
    clip& get_Above() { return above; }

private:
    void watch_Critters(const hand& now);
    /// Pins, bars and labels ask for room, one kind after the other.
    void share_Room();
    bool take(const critter_looks& who, const rect& wanted, bool overFaces);
    void give_Pins();
    void give_Bars();
    void give_Labels();
    void show_Hidden(bool hasCritterInHand);
    void raise_Dropped_Candies();
    void watch_Candies();
    void show_Farewell(const critter_looks& who);
    void show_Spots(const spot* meant);
    /// The plate with the number of the wave jumps when a new one comes.
    void watch_Wave();
    /// Plays a clip once at a place of the map.
    void play_Once(std::unique_ptr<clip> what, clip& layer, point at = {});
    void run_Passing();

    screen_Level& level;
    clip& map;
    /// Bars and labels, on top of the map.
    clip signs;
    /// Those of abilities and items, over all signs.
    clip names;
    clip front;
    clip above;
    int tick = 0;
    const critter* alone = nullptr;

    critter_list everybody;
    std::unordered_map<const critter*, std::unique_ptr<critter_looks>> known;
    /// Those on the screen, the most important ones first.
    std::vector<critter_looks*> shown;
    crowd faces;
    crowd taken;
    /// The foes whose level is read.
    crowd labelled;
    std::vector<std::unique_ptr<clip>> passing;

    /// What was seen of each candy.
    struct sweet {
        bool taken = false;
        bool captured = false;
        bool isDropped = false;
        bool isInGoodHands = false;
        /// Where it lay last, and how long it has been in other hands.
        point place;
        int age = 0;
    };
    std::vector<sweet> sweets;
    std::string wave;
    int sinceWave = 100;
};
