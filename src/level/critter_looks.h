#pragma once

#include "platform/clip.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>

class critter;
class spot;

/// How large everybody is drawn at a zoom, and how high above its place. The body that is hit stays as it is.
struct posture {
    double size = 1;
    /// The feet stand on the spot, not the middle.
    double lift = 0;
};

/// What a life bar has lost stays white for a moment and then runs after the rest.
class lost_life {
public:
    explicit lost_life(double share) : shown(share) {}
    void show(clip& white, double left, int sinceBlow);

private:
    double shown;
};

/// In which order critters get room for bars and labels.
enum class regard : std::uint8_t { pointed_At, catchable, thief, ours, boss, hurt, healthy };

/// How one critter on the field is shown: its size and place, what a blow does to it, bar and label over its head, and
/// at its body the marks of what ails it. Runs once a tick, whatever the game speed; nothing of it reaches the rules.
class critter_looks {
public:
    /// The signs lie over everybody on the map, names over all signs, and what is above over numbers and weather too.
    critter_looks(critter& shown, clip& signLayer, clip& layerOfNames, clip& layerAbove);
    ~critter_looks();

    /// What the screen knows in this tick.
    struct scene {
        const clip& map;
        /// Updates a tick.
        int speed = 1;
        point pointer;
        /// Who lies above the map under the ball.
        const critter* lifted = nullptr;
    };
    /// False when it is nowhere on the screen.
    bool run(const scene& now);

    /// Its size and place for that zoom, on a spot or on its way.
    static posture get_Posture(const critter& who, double height, double zoom, bool onSpot);

    critter& who;
    /// The tick in which it was last on the field.
    int seen = 0;

    // --- what it asks room for, in pixels of the stage ---------------------------------------------------------------
    regard rank = regard::healthy;
    rect barBox;
    rect labelBox;
    rect face;
    rect body;
    /// The pins over its head. Empty when it cannot be caught, and when it has taken no sweet.
    rect catchBox;
    rect thiefBox;
    /// Whoever finds its place taken does without.
    struct room {
        bool bar = true;
        bool label = true;
        bool sign = true;
    };
    room has;
    void show_Signs();
    /// Lets what is behind it be seen, and behind its signs as well.
    void fade_To(double alpha, bool withSigns);
    /// A bright line round one of ours among several foes; it stays for a moment.
    void show_Rim(bool isNeeded);
    /// True in the tick in which it has reached a new level.
    bool has_Grown();

    /// A copy of its picture as it stood last.
    std::unique_ptr<clip> make_Copy() const;
    point get_Foot() const { return foot; }
    /// Half of its longer side, as its figure counts.
    double get_Radius() const { return std::max(width, height) / 2; }

private:
    void notice_Blow();
    void pose(const scene& now, double zoom);
    /// Bar and label, and the room that they ask for.
    void place_Signs(point at, double zoom);
    void show_Shadow(const rect& box);
    void take_Marks();
    void place_Marks();
    /// How far beside its middle conditions stand, and how far raised and lowered values.
    std::pair<double, double> get_Sides(double zoom) const;
    void place_Names();
    void show_Life();
    void show_Pins(bool isLifted);
    rect show_Pin(std::unique_ptr<clip>& pin, const char* art, bool isNeeded, double aside);
    regard get_Rank(const scene& now, point at) const;

    /// Not of the party, but to be kept alive.
    const bool isEscort;
    const clip* measured = nullptr;
    double measuredScale = 0;
    double height = 0;
    double width = 0;
    posture stands;
    point foot;
    /// On the stage, where its signs hang.
    point hook;
    double barSize = 1;
    int rimLasts = 0;
    int life;
    int level;
    int sinceHurt = 100;
    int sinceWhite = 100;
    int age = 0;
    const spot* standsOn = nullptr;
    std::size_t sinceLanding = 100;

    std::unique_ptr<clip> shadow;
    /// Over the head, in the same size at every zoom.
    clip signs;
    clip bar;
    std::unique_ptr<clip> track;
    clip& lossMark;
    lost_life loss;
    clip marks;
    /// Of its abilities and items, for the moment in which they act.
    clip names;
    clip& nameLayer;
    std::unique_ptr<clip> catchSign;
    std::unique_ptr<clip> thiefSign;
    /// Round it while the ball is over it.
    std::unique_ptr<clip> catchRing;
    clip& above;
};
