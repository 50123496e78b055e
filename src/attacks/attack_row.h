#pragma once

#include "battle/attack.h"
#include "battle/change.h"
#include "catalogue/constants.h"

#include <memory>
#include <optional>
#include <span>

class boss;
class row_attack;
class script;

/// Whom an attack is aimed at: one critter in reach, all of them (a roll and a whole use for each), or nobody, when the
/// user acts on itself.
enum class aim : std::uint8_t { one, all, self };

/// Holders of such a state are not tried.
enum class state : std::uint8_t { none, asleep, paralysed, confused, disabled, trapped, turned, marked };

/// Who is tried first: whoever has the highest stage of a value, or the lowest.
struct order {
    battle_stat by = NO_STAT;
    bool lowest = false;
};

/// How an attack gets to its target.
enum class delivery : std::uint8_t {
    /// No damage; the changes act at once.
    none,
    hit,
    /// The damage falls when the picture on the target is over.
    after,
    /// 72 updates of the target's time in play later, without anybody's doing.
    later,
    /// A copy of the user's picture flies to the target.
    dash,
    shot,
    beam,
    /// Field objects that fly straight on and touch whoever stands on their line.
    path,
    /// Everybody whom the row reaches takes damage of his own.
    area,
    /// Holds the target and hurts it every 36 updates.
    bind,
};

/// In place of a count: drawn at each use.
constexpr int MULTI = -1;
constexpr int SCATTER = -2;

enum class arrival : std::uint8_t { plain, bite, strike };
enum class split : std::uint8_t { whole, up, down };
/// Whose picture flies. `thrown` is the target itself, which is dim meanwhile in place of the user.
enum class copied : std::uint8_t { user, target, thrown, both };

/// The way of what flies. Clips without a name are the attack's own.
struct flight {
    int speed = 15;
    /// Climbs first, that fast at the start.
    int rise = 0;
    int clips = 1;
    /// How many arrivals hurt; at least as many clips fly.
    int hits = 1;
    /// The damage is divided by the hits and rounded.
    split share = split::whole;
    arrival arrive = arrival::plain;
    /// Blows of a strike before its last one.
    int blows = 0;
    const char* clip = "";
    /// A clip that rides along; "own" for the attack's own. On a copy of a critter `scale` is its size.
    const char* rider = "";
    copied copy = copied::user;
    rgb colour = 0;
    double strength = 0;
    double scale = 1;
    double alpha = 1;
    /// How far the user's own picture shows meanwhile; -1 leaves that to the delivery.
    double dim = -1;
    /// Points at the target.
    bool aimed = false;
    bool spins = false;
    /// Its clip rests on the last frame.
    bool once = false;
    /// With a clip on it, a copy shows the side of its way, or that behind it.
    bool turns = true;
    bool away = false;
    /// Shows its next side in every update.
    bool rolls = false;
    /// Each clip has a size of its own and starts a little aside.
    bool scattered = false;
    /// Starts so far above the user.
    double above = 0;
    /// A field shot that hits everybody at each touch and grows weaker.
    bool fades = false;
};

enum class form : std::uint8_t { none, clip, tint, shake, nod, spin, leap, grow };

/// A picture on a critter. A clip without a name is the attack's own; with a colour the critter is tinted as long. With
/// a spin the name "own" stands for the attack's own clip beside the turning picture. It is played once. What a change
/// leaves on somebody for as long as that lasts goes round instead, unless `struck` names it.
struct show {
    form as = form::none;
    const char* clip = "";
    int frames = 0;
    rgb colour = 0;
    double strength = 0;
    double scale = 1;
    /// Shows its back while it shakes.
    bool away = false;
    /// Turned to the side that the user looks to. A spin begins with that one in place of the front.
    bool turned = false;
    /// The tint gives way to brief ones.
    bool lasting = false;
    /// Only if the first change of the attack took.
    bool changed = false;
};

/// When the changes on a critter act: usually when the damage was not nothing (beams, paths and attacks without damage:
/// always), when the damage worked out was not nothing, when the critter really lost life, or always.
enum class need : std::uint8_t { usual, figure, dealt, nothing };

/// What the attack's own pictures look like. Colours come from its type.
enum class look : std::uint8_t {
    by_Type,
    burst,
    slash,
    fist,
    orb,
    shard,
    needle,
    wave,
    drop,
    flame,
    spark,
    leaf,
    cloud,
    wind,
    rock,
    star,
    note,
    heart,
    ring,
    web,
    eye,
    claws,
    palm,
    foot,
    feather,
    flake,
    bubble,
    seed,
    stick,
    gear,
    moon,
    sun
};

/// One attack. To add one, write its row into the file of its range, in the order of the numbers, and leave out what is
/// as usual. What no column says gets a function named in the row; rules.h has those that exist.
struct attack_row {
    int num = 0;
    int type = 0;
    int initialCooldown = 0;
    int regularCooldown = 2 * attack::ATTACK_TIME;
    int accuracy = 100;
    /// What shields and abilities are told; 0 for an attack that changes something but does no damage.
    int power = 0;
    /// How much it hurts, 1 to 3, where its power does not tell; measured.
    int hurts = 0;
    bool special = false;
    /// Abilities that strengthen pulses count.
    bool pulse = false;
    damage_rule rule = {};
    aim target = aim::one;
    /// Whom `does` and the damage of an area reach.
    reach on = reach::aimed;
    state skip = state::none;
    /// The key of a trap without which nobody is tried.
    mark_key mustHave = {};
    order first = {};
    bool contact = false;
    bool magicCoat = false;
    bool snatch = false;
    bool cantMiss = false;
    bool sound = false;
    bool punch = false;
    bool bite = false;
    /// A ball, bomb or bullet.
    bool thrown = false;
    bool ignoreEvasion = false;
    /// Reaches everybody on the field.
    bool anyRange = false;
    bool worksAsleep = false;
    /// The user's speed does not change its cooldown.
    bool steady = false;
    /// Shields stop it. Left out: all attacks on others.
    std::optional<bool> protect = {};
    /// Belongs to a scene: random picks and copies leave it out.
    bool scripted = false;
    /// Percent of the damage that comes back, and a miss that hurts.
    int recoil = 0;
    bool crash = false;
    /// Percent of the damage that heals the user.
    int drain = 0;
    /// Nobody's ability turns the drain against the user.
    bool sureDrain = false;
    /// Percent of its total life that the user pays in the end.
    int cost = 0;
    /// Percent of the damage of an area that the user's own side takes.
    int friendly = 0;
    /// Percent; asked through the user's ability unless fixed. 0 makes no draw: it always happens. A fixed bind lasts
    /// long in exactly half of its uses, any other a little more often.
    int chance = 0;
    bool fixedChance = false;
    /// The changes are secondary effects, which the ability of whoever gets them may refuse.
    bool secondary = false;
    /// A critter that the type cannot hurt gets nothing.
    bool typeTest = false;
    /// Aimed at somebody to whom it could do nothing, it stays ready instead of spending its cooldown.
    bool waits = false;
    /// The cooldown restarts before the blow, as it does for each bind, so that whatever comes back can lengthen it.
    /// Left out: after a hit and before what that changes, or else in the end.
    bool restartsFirst = false;
    /// The flight does no damage although the attack has a power.
    bool harmless = false;
    need effectsNeed = need::usual;
    /// Asked at the throw: false lets a shot arrive without what `does` says.
    bool (*loads_If)(row_attack& my, critter& target) = nullptr;
    /// On each critter reached; on the user when the delivery is under way, or with `moment::launch` just before.
    change does[4] = {};
    change user[5] = {};
    delivery by = delivery::none;
    flight fly = {};
    /// Puts an object on the field: at the use, or where the first clip of a shot arrives.
    void (*place)(row_attack& my, critter& aimed) = nullptr;
    look art = look::by_Type;
    /// On the user; on each critter hit; on the target when the flight is over; as long as a stage lasts.
    show cast = {};
    show struck = {};
    show after = {};
    show stageShow = {};

    /// False when the attack could do nothing to that critter now.
    bool (*only_If)(row_attack& my, critter& target) = nullptr;
    /// No target when somebody merely asks.
    int (*get_Power)(row_attack& my, critter* target) = nullptr;
    int (*get_Type)(row_attack& my) = nullptr;
    int (*get_Accurary)(row_attack& my, int accuracy) = nullptr;
    int (*damage_Mod)(row_attack& my, int damage, critter& target) = nullptr;
    /// The damage itself, without the formula.
    int (*get_Figure)(row_attack& my, critter& target) = nullptr;
    /// Another attack that acts in place of this one, or none.
    std::shared_ptr<attack> (*pick)(row_attack& my, critter& target) = nullptr;
    /// The last touch on how the flight looks.
    void (*dress)(row_attack& my, critter& target, flight& way) = nullptr;
    /// Turns to its target.
    bool faceTarget = true;
    /// What a boss plays side by side in place of attacking; see script.h. It has its turns in every update, whatever
    /// keeps attacks back.
    script (*scripts[4])(boss& me) = {};
    /// Has its turns only while there is somebody to aim at.
    bool aims = false;
    /// Has them only when it could attack like anybody else: awake, and between cooldowns.
    bool tires = false;
    /// Plays them for critters of the player's too.
    bool forAll = false;
    /// For the few that have steps of their own: builds the class of the row.
    std::shared_ptr<attack> (*make)(const attack_row& what, critter* who) = nullptr;
};

/// None for numbers without an attack.
const attack_row* find_Attack_Row(int number);
/// All rows in the order of their numbers, for checks and tools.
std::span<const attack_row* const> get_Attack_Rows();
