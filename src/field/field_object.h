#pragma once

#include "battle/change.h"
#include "battle/held.h"
#include "battle/marks.h"
#include "battle/path_effect.h"

#include <array>
#include <functional>
#include <limits>
#include <vector>

class attack;
class path_effect_object;

/// What an object does to whoever touches it.
struct hit {
    /// Of the victim's total life. 0 means the damage that the attack does.
    double share = 0;
    /// In its place, when the victim resists the attack's type, and when that type cannot hurt it.
    double resisted = -1;
    double immune = -1;
    /// The share times the effectiveness of this type.
    int type = 0;
    /// As long as the hit is seen, whoever took it is spared by every object with the same key; left out, by those of
    /// the same attack. Then they strike again, as long as both touch.
    mark_key key = {};
    /// Species that it never touches.
    std::array<int, 3> spares = {};
    /// Strikes those as well who were hit a moment ago.
    bool always = false;
};

/// The way of an object: to a place, after a critter, after a critter without ever arriving, straight on, or none. Who
/// has left the field is far outside of it, and so is whatever goes on after it.
enum class course : std::uint8_t { to, after, hunts, along, lies };

constexpr int forever = std::numeric_limits<int>::max();

/// One kind of object that flies over the field or lies on it. To make a new one, write its row beside the attack that
/// sends it, and leave out what is as usual; where it does more than hit, name a function.
struct object_row {
    const char* clip = nullptr;
    course way = course::to;
    /// Pixels an update: at first, what it gains in each, and the most.
    double speed = 1;
    double gain = 0;
    double top = 1000;
    /// Moves on each axis by its whole speed: first aslant, then straight.
    bool byAxis = false;
    /// Whom it touches, seen from whoever sent it; `aimed` is the one that it is sent after.
    reach meets = reach::foes;
    hit load = {};
    /// Ends with its first hit.
    bool once = false;
    /// The updates of its life in which it touches somebody.
    int from = 0;
    int until = forever;
    /// Touches nobody on its way, but lies for so many updates where it arrives.
    int lies = 0;
    /// Ends after so many updates, with 0 when its clip is over; -1 has no end.
    int lasts = -1;
    /// How far from its start one that hunts or flies straight on goes.
    double wide = 900;
    double high = 580;

    // --- what it looks like: its clip steps with the updates, so that a blow falls when its picture does ------------
    double scale = 1;
    double growth = 0;
    double fullSize = 1000;
    /// Points along its way; drawn heading right.
    bool aimed = false;
    /// Degrees an update.
    double spin = 0;
    /// The clip begins anew when it is over, in place of resting on its last frame.
    bool loops = true;
    /// The clip moves on by itself instead, as those of critters do.
    bool plays = false;
    /// Fills the whole field, in front of it.
    bool everywhere = false;
    /// Lies under the critters.
    bool under = false;
    /// A clip that the critter which it follows wears until it is gone.
    const char* mark = nullptr;

    /// A clip that lies where it will come down until it is gone.
    const char* aim = nullptr;

    // --- where it does more than hit -------------------------------------------------------------------------------
    void (*touch)(path_effect_object& me, critter& who) = nullptr;
    /// After each of its steps; true ends it.
    bool (*each)(path_effect_object& me) = nullptr;
    /// When it has arrived or is spent: what it leaves behind.
    void (*last)(path_effect_object& me) = nullptr;
};

/// A rock, a gust, a floor of lava ... : whatever an attack sends over the field or lays on it. It outlives its thrower
/// and hits in its name.
class path_effect_object : public path_effect {
public:
    /// Without a picture of its own it shows the clip of its row. Without a user it hurts the player's side.
    path_effect_object(const object_row& what, _battle_field& level, critter* user, attack* by, point to,
                       critter* aimedAt = nullptr, std::unique_ptr<clip> picture = nullptr);

    /// What is seen of it, in another size and place than the body that touches where critters are shown so.
    clip figure;
    const object_row row;
    /// Whose damage it does; none for what belongs to the place.
    const std::shared_ptr<attack> with;
    critter* const target;
    point goal;
    double speed;
    double growth;
    /// Degrees from the line to its goal, for one that flies straight on.
    double angle = 0;
    bool arrived = false;
    /// Ends in its next step; whoever else touches it before that is hit as well.
    bool spent = false;
    /// Whom it has hit, each as often as that.
    critter_list struck;
    /// A number that whoever sends it may give it.
    double value = 0;
    /// What somebody wears until it is gone.
    held worn;
    /// Besides the `last` of its row, for what the sender alone knows.
    std::function<void()> landed;

    void onCollision(critter& who) override;
    bool run() override;
    void remove_Me() override;

    /// Hits somebody as its row says, unless that one was hit a moment ago.
    void strike(critter& who, double times = 1);
    /// True for whoever was hit by such an object a moment ago.
    bool is_Spared(const critter& who) const;
    /// Shows that somebody was hit, without any damage.
    void mark(critter& who);
    /// Without an effectiveness the hit makes no sound.
    void hurt(critter& who, int amount, double effectiveness = std::numeric_limits<double>::quiet_NaN(),
              bool isCrit = false);
    /// Sends another object from where it is.
    path_effect_object& leave(const object_row& what, point to = {});

private:
    bool meets(const critter& who) const override;
    void launch();
    void move();
    bool leaves_Bounds();
    void show_Aim();
    void fly_To(point where);
    void fly_On();
    void rise();
    void point_Along(double heading);
    void step_Clip();

    /// Under which it spares whom it has hit; empty for what belongs to the place.
    const std::string key;
    point start;
    double startLift = 0;
    /// The way of one that flies straight on, for each pixel.
    point heading;
    bool launched = false;
    int lain = 0;
    node_link<path_effect_object> landingMark;
};

/// A mark that warns, as large on the screen as the zoom of the level needs.
std::unique_ptr<clip> new_Mark(const _battle_field& level, const char* name);

/// The share of somebody's life that a hit takes.
int get_Share(const hit& how, critter& who, attack& with);

/// Sends an object from the place of the attack's user.
path_effect_object& send_Object(attack& with, const object_row& what, point to, critter* after = nullptr,
                                std::unique_ptr<clip> picture = nullptr);
