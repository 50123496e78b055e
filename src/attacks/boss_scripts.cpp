/*
 * Runs bosses that mark, throw, charge, and trade or wash away stages. A few shared loops do most
 * of the work: mark_And_Strike, throw_After, throw_In_Turn, charge_At_Quarters and
 * share_Resistances. Many public scripts only choose a constant row or a function for one of them.
 * The bosses also influence each other through named stamps: resistances handed out by one script
 * steer whom another throws at, and "enraged" quickens throw_In_Turn. What is put on a critter
 * through a held lasts until end() is called or the held goes out of scope.
 */
#include "attacks/boss_scripts.h"

#include "attacks/boss.h"
#include "battle/ability.h"
#include "battle/battle_messages.h"
#include "battle/candy.h"
#include "battle/conditions.h"
#include "battle/flight.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "catalogue/constants.h"
#include "catalogue/formulas.h"
#include "field/thrown.h"
#include "field/weather.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>

namespace {

constexpr thrown_row lock_sting{
    .clip = "do_sting", .hitKey = "lavaRock", .gain = 0.1, .share = 0.6, .onlyTarget = true};
// Has no share of its own: sting_Twice gives the projectile its damage through figure.
constexpr thrown_row touch_sting{.clip = "do_sting", .hitKey = "lavaRock", .gain = 0.1, .once = true};
constexpr thrown_row fire_rock{.clip = "do_lava_rock",
                               .hitKey = "lavaRock",
                               .gain = 0.1,
                               .share = 0.6,
                               .resisted = 0.35,
                               .immune = 0.25,
                               .onlyTarget = true};
constexpr thrown_row big_rock{
    .clip = "do_rock_big", .hitKey = "lavaRock", .gain = 0.05, .share = 0.25, .chases = true, .once = true};
constexpr thrown_row ice_rock{.clip = "do_ice_rock_big",
                              .hitKey = "iceRock",
                              .speed = 0.1,
                              .gain = 0.005,
                              .share = 0.5,
                              .chases = true,
                              .once = true};
constexpr thrown_row wave{.clip = "do_cleanse_wave", .hitKey = "shot_hit_714", .speed = 15};
constexpr thrown_row candy_ball{.clip = "do_electric_ball",
                                .hitKey = "shot_hit_697",
                                .speed = 0,
                                .gain = 0.02,
                                .top = 6,
                                .share = 1,
                                .resisted = 0.5,
                                .immune = 0.4,
                                .armedAt = 200,
                                .grows = true};

// Asked through references kept across waits, so a critter that has left the field can still be
// recognised as gone.
bool is_Gone(const critter& who) {
    return !who.alive || !who.inPlay;
}

// The goal is the place where the target stands now. The target itself is handed over too, for
// rows that chase it or may strike nobody else.
void throw_At(boss& me, const thrown_row& what, critter& who) {
    me.send(std::make_unique<path_effect_thrown>(what, me.owner(), me, who.get_Place(), &who));
}

// --- mark and strike -------------------------------------------------------------------------------------------------

/// Somebody is marked, and is struck a while later: take it off the field or out of the way. Whoever leaves at once is
/// struck where it stood.
struct marking {
    // Waits before the first mark, between mark and strike, and between a strike and the next
    // mark. A full round therefore takes hold + next.
    int first;
    int hold;
    int next;
    const char* clip;
    /// The boss stands still meanwhile.
    bool stands;
    // Also called when the marked one has already left, so it must not count on a critter that is
    // still in play.
    void (*strike)(boss& me, critter& who);
};

// The script keeps using how by reference after each wait, so the marking has to outlive it. The
// constants below do; a temporary would not.
script mark_And_Strike(boss& me, const marking& how) {
    for (co_await wait(how.first);; co_await wait(how.next)) {
        critter* who = boss::draw(me.foes());
        // With nobody to mark it looks again after the shortest wait, so the first critter placed
        // is marked almost at once rather than a whole period later.
        while (!who) {
            co_await wait(0);
            who = boss::draw(me.foes());
        }
        held aim = me.put(*who, {.clip = how.clip, .key = "lockName"});
        if (how.stands)
            me.put_For(me.owner(), {.still = true}, how.hold);
        co_await wait(how.hold, [who] { return is_Gone(*who); });
        aim.end();
        how.strike(me, *who);
    }
}

void sting(boss& me, critter& who) {
    throw_At(me, lock_sting, who);
}

void sting_Twice(boss& me, critter& who) {
    auto flying = std::make_unique<path_effect_thrown>(touch_sting, me.owner(), me, who.get_Place(), &who);
    // The figure is fixed at the throw and ignores who is struck: with 150 life on the marked one,
    // whoever is hit takes 300.
    flying->figure = [damage = 2 * who.totalLife](critter&) { return damage; };
    me.send(std::move(flying));
}

void beam(boss& me, critter& who) {
    critter& owner = me.owner();
    auto ray = std::make_unique<effects_beam>(owner, owner, me, owner.totalLife, new_Clip(me.get_Clip_Name("beam")));
    const point there = who.get_Place();
    // A direction, not a place: the way from the boss to the target. With the boss at (100, 50)
    // and the target at (300, 0) it is (200, -50). The beam reaches both sides, but with different
    // shares of damage.
    ray->direction = point{there.x - owner.x, there.y - owner.y};
    ray->targetAll = true;
    ray->damagePercEnemy = 0.9;
    ray->damagePercFriendly = 0.2;
    owner.add_Effect(std::move(ray));
}

// First mark at 180, strike at 380, next mark at 1080, provided the marked one stays. If it leaves
// early, the strike comes at once and the later times move forward with it.
constexpr marking stinging{180, 200, 700, "do_lock_on_red", false, sting};
constexpr marking beaming{260, 100, 99, "do_lock_on_charger", false, beam};
constexpr marking stinging_Twice{260, 200, 500, "do_lock_on_red", true, sting_Twice};

// --- throwers --------------------------------------------------------------------------------------------------------

/// Wears a resistance for good. Its clip plays once and rests.
void give_Resistance(boss& me, critter& who, const char* clip, const char* stamp) {
    me.put_For(who, {.clip = clip, .loops = false, .stamp = stamp}, -1);
}

// The clip is what is seen; the stamp is the name by which other scripts find the wearer. Both
// sides must spell the stamp alike.
struct resistance {
    const char* clip;
    const char* stamp;
};

/// Each goes to the first critter that has none of them.
script share_Resistances(boss& me, std::vector<resistance> gifts) {
    // The gifts are taken by value, so the list lives on in the script while it waits. A critter
    // wearing one of them is passed over for the rest, which spreads them over several critters.
    // After the last gift the script ends.
    for (std::size_t i = 0; i < gifts.size(); ++i) {
        critter* who = nullptr;
        // Tests and chooses in one go: whenever it answers true, who has been set. It can
        // therefore serve as the condition of the wait below, and who is valid afterwards.
        const auto find = [&] {
            const critter_list all = me.foes();
            const auto found = std::ranges::find_if(all, [&](const critter* one) {
                return std::ranges::none_of(gifts, [&](const resistance& gift) {
                    return one->find_Effect<effects_stamp>(gift.stamp) != nullptr;
                });
            });
            who = found == all.end() ? nullptr : *found;
            return who != nullptr;
        };
        if (!find())
            co_await until(find);
        give_Resistance(me, *who, gifts[i].clip, gifts[i].stamp);
    }
}

/// How the thrower chooses among several; the only one left is always its target.
using choice = critter* (*)(const critter_list& from);

// With true it finds the first wearer of "resistIce", with false the first critter without it. A
// null answer makes throw_After wait and ask again.
template <bool Holds>
critter* first_With_Ice(const critter_list& from) {
    const auto found = std::ranges::find_if(
        from, [](const critter* who) { return (who->find_Effect<effects_stamp>("resistIce") != nullptr) == Holds; });
    return found == from.end() ? nullptr : *found;
}

// With two critters and none that fits, the answer is null and the thrower waits. As soon as one
// of the two leaves, the other is chosen, whether it fits or not.
critter* choose(const critter_list& from, choice among) {
    return from.size() == 1 ? from.front() : from.empty() ? nullptr : among(from);
}

struct thrower {
    int period;
    resistance own;
    // A reference, so the row must live as long as the thrower; here both are constants.
    const thrown_row& rock;
    choice among;
};

/// A rock chases one critter and strikes the first that it touches.
script throw_After(boss& me, const thrower& how) {
    give_Resistance(me, me.owner(), how.own.clip, how.own.stamp);
    constexpr int startDelay = 60;
    // The first throw does not pass through hurry: for big_Rocks it comes at 60 + 600 = 660. Later
    // periods are asked for anew after each throw.
    for (co_await wait(startDelay + how.period);; co_await wait(me.hurry(how.period))) {
        critter* who = choose(me.foes(), how.among);
        while (!who) {
            co_await wait(0);
            who = choose(me.foes(), how.among);
        }
        throw_At(me, how.rock, *who);
    }
}

constexpr thrower big_Rocks{600, {"do_potion_buff_water", "resistWater"}, big_rock, first_With_Ice<true>};
constexpr thrower ice_Rocks{250, {"do_potion_buff_rock", "resistRock"}, ice_rock, first_With_Ice<false>};

/// One of three who throw slow rocks past their target; one rock of six follows it. It spares whom its type cannot
/// hurt.
struct school_thrower {
    resistance own;
    // Stamp whose wearers are passed over as long as somebody without it is there.
    const char* spares;
    thrown_row rock;
    thrown_row homing;
    // Which throw of each six follows its target: 4 means the 4th, 10th, 16th. The three throwers
    // have different values, so with equal rhythm they do not send their following rocks in the
    // same round.
    int homesAt;
};

constexpr thrown_row slow_Rock(const char* clip, const char* key) {
    return {.clip = clip, .hitKey = key, .speed = 1.5, .share = 0.3, .resisted = 0.2, .immune = 0.1, .scale = 2};
}
constexpr thrown_row homing_Rock(const char* clip, const char* key) {
    return {.clip = clip, .hitKey = key, .gain = 0.005, .share = 0.6, .chases = true, .once = true};
}

constexpr school_thrower mud{{"do_potion_buff_grass", "resistGrass"},
                             "resistGround",
                             slow_Rock("do_rock_ground_rotate", "groundRock"),
                             homing_Rock("do_rock_ground_rotate", "groundRock"),
                             4};
constexpr school_thrower poison_Rocks{{"do_potion_buff_ground", "resistGround"},
                                      "resistPoison",
                                      slow_Rock("do_rock_poison_rotate", "poisonRock"),
                                      homing_Rock("do_rock_poison_rotate", "poisonRock"),
                                      5};
constexpr school_thrower steel_Rocks{{"do_potion_buff_fire", "resistFire"},
                                     "resistSteel",
                                     slow_Rock("do_rock_steel_rotate", "steelRock"),
                                     homing_Rock("do_rock_steel_rotate", "steelRock"),
                                     6};

// Moves the goal 100 further on each axis, away from the user. For a user at (0, 0) and a target
// at (200, -50) it is (300, -150). On equal coordinates the minus side is taken, so the goal still
// lies off the target.
point beyond(const critter& user, const critter& target) {
    constexpr double further = 100;
    return {target.x + (to_Int(user.x - target.x) < 0 ? further : -further),
            target.y + (to_Int(user.y - target.y) < 0 ? further : -further)};
}

bool is_Enraged(const critter& who) {
    return who.find_Effect<effects_stamp>("enraged") != nullptr;
}

script throw_In_Turn(boss& me, const school_thrower& how) {
    give_Resistance(me, me.owner(), how.own.clip, how.own.stamp);
    constexpr int period = 600;
    constexpr int cycle = 6;
    int count = 0;
    // Rage is looked up whenever a new wait begins, so it cuts the next pause to a quarter, not
    // the one already running. If hurry leaves the 600 as they are, 150 remain.
    for (co_await wait(60 + period);; co_await wait(me.hurry(period) / (is_Enraged(me.owner()) ? 4 : 1))) {
        critter_list all = me.foes();
        while (all.empty()) {
            co_await wait(0);
            all = me.foes();
        }
        critter_list open = all;
        std::erase_if(open, [&](const critter* who) { return who->find_Effect<effects_stamp>(how.spares) != nullptr; });
        // Neither list can be empty here: the loop above has made sure of all, and it stands in
        // when everybody wears the spared stamp. That is why the drawn pointer can be followed
        // without a test.
        critter& who = *boss::draw(open.empty() ? all : open);
        // Counted before the test, so the first throw is number 1. The remainder on the right
        // turns a homesAt of 6 into 0, which fits throws 6, 12 and so on.
        if (++count % cycle == how.homesAt % cycle)
            throw_At(me, how.homing, who);
        else
            me.send(std::make_unique<path_effect_thrown>(how.rock, me.owner(), me, beyond(me.owner(), who), &who));
    }
}

// --- charges ---------------------------------------------------------------------------------------------------------

/// At each quarter of life lost it cannot be reached for a while, and then something happens.
script charge_At_Quarters(boss& me, void (*let_Go)(boss& me)) {
    co_await wait(75);
    // Quarters are exact in floating point, so this runs for 0.75, 0.5 and 0.25 and stops at
    // exactly 0.
    for (double share = 0.75; share > 0; share -= 0.25) {
        const auto lost = [&me, share] { return me.owner().get_Life_Share() <= share; };
        // A quarter that is already lost is not waited for. Falling from 0.9 to 0.4 in one blow
        // brings two charges, one after the other, and then a wait for 0.25. Healing does not
        // bring a quarter back.
        if (!lost())
            co_await until(lost);
        held charge = me.put(me.owner(), {.red = 0.6, .still = true, .shakes = true, .untouchable = true});
        co_await wait(100);
        // Ended before let_Go, so the boss can be reached and can move again when the effect sets
        // in.
        charge.end();
        let_Go(me);
        co_await wait(150);
    }
}

void burst(boss& me) {
    // Both lists are made before anybody is hurt, so a critter that falls does not disturb the
    // loop.
    for (const critter_list& side : {me.foes(), me.friends()}) {
        for (critter* who : side)
            me.hurt(*who, 0.4);
    }
    me.show(me.owner(), "do_volcano_explosion");
}

void shake(boss& me) {
    me.owner().add_Effect(std::make_unique<effects_Quick_Shake>(me.owner(), attack::ATTACK_TIME));
}

void speed_Up(boss& me) {
    me.do_Change_Evasion(me.owner(), 1);
    me.do_Change_Speed(me.owner(), 12);
    shake(me);
}

void harden(boss& me) {
    me.do_Change_Defense(me.owner(), 12);
    me.do_Change_Special_Defense(me.owner(), 12);
    me.show(me.owner(), "do_shell_boss");
}

void flash(boss& me) {
    for (critter* who : me.foes())
        me.do_Change_Accuracy(*who, -1);
    auto light = std::make_unique<path_effect>(me.field(), new_Clip("gfx_flash"), 18, &me.owner());
    me.send(std::move(light), true);
}

// The order counts: take_Off answers by position in this list, and hand_On_Strength reads its
// answer with the same index.
constexpr std::array stats = {STAT_ACCURACY,       STAT_ATTACK,          STAT_CRIT, STAT_DEFENSE, STAT_EVASION,
                              STAT_SPECIAL_ATTACK, STAT_SPECIAL_DEFENSE, STAT_SPEED};

/// Ends all stages and answers what they were, in the order above.
std::array<int, stats.size()> take_Off(critter& who) {
    std::array<int, stats.size()> had{};
    for (std::size_t i = 0; i < stats.size(); ++i) {
        // A missing stage stays 0 in the answer. The number is read before the stage is removed.
        if (effects_stack* stage = who.get_Stack(stats[i])) {
            had[i] = stage->stackNum;
            stage->remove_Me();
        }
    }
    return had;
}

std::unique_ptr<clip> copy_Picture(const critter& who) {
    std::unique_ptr<clip> made = critter::GRAPHIC_UTILITY->get_Critter_Graphic(who);
    made->play_From(who.dir);
    return made;
}

} // namespace

// --- 692 696 706 -----------------------------------------------------------------------------------------------------

script fly_In_Eights(boss& me) {
    // The effect does the moving and stays on the boss after the script has ended.
    me.owner().add_Effect(std::make_unique<effects_Infinity_Movement>(me.owner()));
    co_return;
}

// Not a coroutine itself: it passes on the script of the shared loop. The public scripts that call
// throw_After, throw_In_Turn, share_Resistances or charge_At_Quarters work the same way.
script mark_And_Sting(boss& me) {
    return mark_And_Strike(me, stinging);
}

script mark_And_Beam(boss& me) {
    return mark_And_Strike(me, beaming);
}

script mark_And_Sting_Twice(boss& me) {
    return mark_And_Strike(me, stinging_Twice);
}

// --- 699 to 704 ------------------------------------------------------------------------------------------------------

script keep_Up_Guard(boss& me) {
    constexpr int guard = 165;
    for (co_await wait(259);; co_await wait(107))
        me.borrow(guard);
}

script throw_Fire_Rocks(boss& me) {
    // One critter is kept on the field. The rocks are meant for it alone: move it when they fly.
    co_await wait(60);
    while (me.foes().empty())
        co_await wait(0);
    critter& who = *me.foes().back();
    // Never ended by hand: it is a local of an endless script, so the critter is kept for as long
    // as the script exists.
    const held leash = me.put(who, {.kept = true});
    constexpr std::size_t rocks = 3;
    constexpr std::size_t spotsInReach = 4;
    for (co_await wait(199);; co_await wait(me.hurry(200))) {
        std::vector<point> places = me.field().get_Spot_Places();
        // Only the first four spots are open to the draw. The smaller size is taken, so a map with
        // fewer spots does not get empty places added.
        places.resize(std::min(places.size(), spotsInReach));
        std::vector<point> goals;
        if (!is_Gone(who)) {
            goals.push_back({who.x, who.y});
            // The critter's own spot is struck out, or it could be drawn as a second goal. With
            // the critter on the second spot, the rocks go there and to two of spots 1, 3 and 4.
            // Once it is gone, three of the four are drawn.
            std::erase_if(places, [&](const point& spot) { return spot.x == who.x && spot.y == who.y; });
        }
        while (goals.size() < rocks && !places.empty()) {
            const auto drawn = places.begin() + Rndm::integer(0, static_cast<int>(places.size()));
            goals.push_back(*drawn);
            // Taken out of the list, so no two rocks share a goal.
            places.erase(drawn);
        }
        for (const point& goal : goals)
            me.send(std::make_unique<path_effect_thrown>(fire_rock, me.owner(), me, goal, &who));
    }
}

script throw_Big_Rocks(boss& me) {
    return throw_After(me, big_Rocks);
}

script throw_Ice_Rocks(boss& me) {
    return throw_After(me, ice_Rocks);
}

script throw_Mud(boss& me) {
    return throw_In_Turn(me, mud);
}

script throw_Poison_Rocks(boss& me) {
    return throw_In_Turn(me, poison_Rocks);
}

script throw_Steel_Rocks(boss& me) {
    return throw_In_Turn(me, steel_Rocks);
}

// first_With_Ice looks for the first of these stamps: throw_Big_Rocks prefers its wearer,
// throw_Ice_Rocks prefers those without it.
script share_Two_Resistances(boss& me) {
    return share_Resistances(me, {{"do_potion_buff_ice", "resistIce"}, {"do_potion_buff_rock", "resistRock"}});
}

// These are the three stamps that throw_In_Turn spares, one for each of its throwers.
script share_Three_Resistances(boss& me) {
    return share_Resistances(me, {{"do_potion_buff_ground", "resistGround"},
                                  {"do_potion_buff_poison", "resistPoison"},
                                  {"do_potion_buff_steel", "resistSteel"}});
}

script keep_All_On_Field(boss& me) {
    // Whoever waits in the panel is kept as well, as soon as it has been placed.
    for (critter* who : me.field().get_Friendly_List()) {
        // One pass at the start: critters that join the list later are not kept by it.
        if (who->alive)
            me.put_For(*who, {.kept = true}, -1);
    }
    co_return;
}

script rage_For_Fallen_Friends(boss& me) {
    constexpr std::size_t others = 2;
    while (me.friends().size() < others)
        co_await wait(0);
    // A copy of who was there. The wait watches these critters, since a fallen one need not appear
    // in a list asked for later.
    const critter_list known = me.friends();
    co_await until([&known] { return std::ranges::any_of(known, [](const critter* who) { return !who->alive; }); });
    me.owner().add_Effect(std::make_unique<effects_scale_critter>(me.owner(), 2));
    // The stamp is what is_Enraged looks for in throw_In_Turn.
    me.put_For(me.owner(), {.stamp = "enraged", .red = 0.5}, -1);
}

// --- 705 707 to 714 --------------------------------------------------------------------------------------------------

script give_Back_Twice(boss& me) {
    // Behind its shield each hit comes back twice: take the hardest hitter off.
    for (co_await wait(394);; co_await wait(598)) {
        held pause = me.put(me.owner(), {.still = true});
        co_await wait(100);
        // Shield and pause both end with the body of the loop, before the long wait. The boss
        // stands for 400 and is shielded for the last 300 of them: first from 494 on, then again
        // every 998.
        held shield = me.put(me.owner(), {.clip = "do_counter_shield", .loops = false, .key = "BossCounter"});
        co_await wait(300);
    }
}

script thicken_Hide(boss& me) {
    // Lower its defences again: the next ones are long in coming.
    for (co_await wait(60);; co_await wait(1000)) {
        me.do_Change_Defense(me.owner(), 6);
        me.do_Change_Special_Defense(me.owner(), 6);
    }
}

script stare_At_All(boss& me) {
    for (co_await wait(225);; co_await wait(499)) {
        // On an empty field the stare is put off, not lost, and the next pause counts from the
        // stare that took place.
        co_await until([&me] { return !me.foes().empty(); });
        for (critter* who : me.foes()) {
            me.do_Change_Attack(*who, -1);
            me.do_Change_Special_Attack(*who, -1);
            me.show(*who, "do_stare_boss");
        }
        me.show(me.owner(), "do_stare_boss");
    }
}

script heal_Tenths(boss& me) {
    for (co_await wait(560);; co_await wait(500)) {
        critter& owner = me.owner();
        // Whole numbers: with 255 life it heals 25.
        owner.take_Healing(&owner, owner.totalLife / 10, &me);
        owner.add_Effect(new_Tint(owner, 18, 0xFFFFCC, 0.9));
    }
}

script speed_Up_Then_Trade(boss& me) {
    constexpr int generator = 4000;
    for (;;) {
        for (int i = 0; i < 2; ++i) {
            co_await wait(250);
            me.do_Change_Speed(me.owner(), 1);
            shake(me);
        }
        // Slow it down first, and it works the other way round.
        co_await wait(250);
        effects_stack* const stage = me.owner().get_Stack(STAT_SPEED);
        if (!stage)
            continue;
        // Read before the stage is removed. At +2 friends gain 2 and foes lose 2; slowed to -1,
        // friends lose 1 and foes gain 1. Without a stage there is nothing to trade and the round
        // starts over.
        const int had = stage->stackNum;
        stage->remove_Me();
        for (critter* who : me.friends()) {
            if (who->myProfile.num != generator)
                me.do_Change_Speed(*who, had);
        }
        for (critter* who : me.foes())
            me.do_Change_Speed(*who, -had);
    }
}

script burst_At_Quarters(boss& me) {
    return charge_At_Quarters(me, burst);
}

script speed_Up_At_Quarters(boss& me) {
    return charge_At_Quarters(me, speed_Up);
}

script harden_At_Quarters(boss& me) {
    return charge_At_Quarters(me, harden);
}

script flash_At_Quarters(boss& me) {
    return charge_At_Quarters(me, flash);
}

script hand_On_Strength(boss& me) {
    bool fast = true;
    for (co_await wait(150);; co_await wait(300)) {
        if (fast) {
            me.do_Change_Speed(me.owner(), 6);
            shake(me);
        } else {
            me.do_Change_Special_Defense(me.owner(), 6);
            me.show(me.owner(), "do_shell_boss");
        }
        // Turned over before the stages are looked at, so speed and special defence alternate even
        // when nothing is left to hand on.
        fast = !fast;
        // Take its stages off before it gives them away.
        co_await wait(1300);
        // Takes whatever stages the boss has at this moment, lowered ones too, and leaves it with
        // none. Friends then receive the same numbers, so a boss brought below zero weakens them.
        const auto had = take_Off(me.owner());
        if (std::ranges::all_of(had, [](int stage) { return stage == 0; }))
            continue;
        for (critter* who : me.friends()) {
            me.fly_Picture(me.owner(), *who, [] { return new_Clip("proj_buff_throw"); });
            for (std::size_t i = 0; i < stats.size(); ++i) {
                if (had[i] != 0)
                    me.do_Change(stats[i], *who, had[i]);
            }
        }
    }
}

script swallow_And_Throw_Back(boss& me) {
    // Whoever stands on the third spot comes back much stronger; without one, the friends of the boss do.
    constexpr int tastySpot = 3;
    constexpr std::size_t most = 20;
    const stance inside{.still = true, .untouchable = true, .hidden = true, .kept = true};
    for (co_await wait(100);; co_await wait(200)) {
        held mouth = me.put(me.owner(), {.clip = "do_vacuum_boss"});
        co_await wait(100);
        // Each guest is stored with its held, and the held is what keeps it hidden and out of
        // reach.
        std::vector<std::pair<critter*, held>> belly;
        bool hungry = true;
        while (hungry && belly.size() < most) {
            // Those already swallowed may still be in the lists, and none must be taken twice.
            const auto isFree = [&](const critter* who) {
                return std::ranges::none_of(belly, [&](const auto& guest) { return guest.first == who; });
            };
            // Kept in variables because the searches below answer with iterators into them.
            const critter_list foes = me.foes();
            const critter_list friends = me.friends();
            const auto guest = std::ranges::find_if(
                foes, [&](const critter* who) { return isFree(who) && me.field().get_Spot_Number(*who) == tastySpot; });
            const auto other = std::ranges::find_if(friends, isFree);
            critter* who = guest != foes.end() ? *guest : other != friends.end() ? *other : nullptr;
            // A foe from the third spot ends the meal. Friends are taken one by one until then, so
            // if somebody is placed there after three friends have gone in, all four come back
            // stronger.
            hungry = who && guest == foes.end();
            if (!who)
                break;
            me.fly_Picture(*who, me.owner(), [who] { return copy_Picture(*who); });
            belly.emplace_back(who, me.put(*who, inside));
            co_await wait(10);
        }
        mouth.end();
        co_await wait(200);
        while (!belly.empty()) {
            critter* who = belly.front().first;
            // A guest that has lost its hold in the meantime gets nothing.
            if (belly.front().second.is_On()) {
                me.fly_Picture(me.owner(), *who, [who] { return copy_Picture(*who); });
                for (const battle_stat stat :
                     {STAT_SPEED, STAT_ATTACK, STAT_SPECIAL_ATTACK, STAT_DEFENSE, STAT_SPECIAL_DEFENSE})
                    me.do_Change(stat, *who, 6);
            }
            // Dropping the pair ends its held and sets the guest free, after its stages have been
            // raised. They leave in the order in which they came.
            belly.erase(belly.begin());
            co_await wait(10);
        }
    }
}

script change_The_Weather(boss& me) {
    struct season {
        weather over;
        int favours;
        battle_stat better;
    };
    constexpr season seasons[] = {{weather::sun, FIRE, STAT_SPEED},
                                  {weather::rain, WATER, STAT_SPEED},
                                  {weather::hail, ICE, STAT_SPECIAL_DEFENSE}};
    constexpr int usesEach = 5;
    int use = 0;
    for (co_await wait(30);; co_await wait(143)) {
        // Uses 0 to 4 belong to the sun, 5 to 9 to rain, 10 to 14 to hail, and 15 starts again
        // with the sun.
        const season& now = seasons[use / usesEach % 3];
        // The count stands first in the condition, so it goes up on every use. Weather is tried
        // only at the first of five; if it cannot start then, the season goes by without it, but
        // friends are still changed.
        if (use++ % usesEach == 0 && can_Start_Weather(me.field()) && !is_Under_Weather(me.owner(), now.over))
            start_Weather(me.owner(), now.over, &me);
        for (critter* who : me.friends()) {
            me.fly_Picture(me.owner(), *who, [] { return new_Clip("proj_buff_throw"); });
            if (who->myProfile.is_Type(now.favours)) {
                me.do_Change(now.better, *who, 1);
            } else {
                me.do_Change_Speed(*who, -1);
                me.do_Change_Special_Defense(*who, -1);
            }
        }
    }
}

script wash_The_Field(boss& me) {
    // Five waves take the stages off both sides: raise yours right after them.
    for (co_await wait(100);; co_await wait(301)) {
        for (const int across : {600, 300, 0, -300, -600}) {
            auto water = std::make_unique<path_effect_thrown>(wave, me.owner(), me, point{1.0 * across, 800});
            // Starts straight above its goal, so the wave runs straight down the field.
            water->x = across;
            water->y = -1000;
            water->affectTowerOnly = false;
            water->strike = [](critter& who) {
                // The hit effect added below marks who has been washed. While it lasts, another
                // wave that touches the same critter does nothing.
                if (who.find_Effect<effects_wTimer>(wave.hitKey))
                    return;
                take_Off(who);
                who.add_Effect(new_Hit_Effect(who, wave.hitKey));
            };
            me.send(std::move(water));
        }
    }
}

// --- 693 694 697 698 -------------------------------------------------------------------------------------------------

int three_Tenths(row_attack&, critter& target) {
    return to_Int(target.totalLife * 0.3);
}

int four_Tenths(row_attack&, critter& target) {
    return to_Int(target.totalLife * 0.4);
}

void send_Candy_Ball(row_attack& my, critter&) {
    critter& owner = *my.myParent;
    const std::vector<candy*>* all = get_Candy_List(owner);
    // A copy that is empty when there is no list. Captured candies are dropped from it, and with
    // none left no ball is thrown.
    std::vector<candy*> left = all ? *all : std::vector<candy*>();
    std::erase_if(left, [](const candy* one) { return one->captured; });
    if (left.empty())
        return;
    const candy& aim = *left[static_cast<std::size_t>(Rndm::integer(0, static_cast<int>(left.size())))];
    auto ball = std::make_unique<path_effect_thrown>(candy_ball, owner, my, point{aim.gfx.x, aim.gfx.y});
    // The list is captured by value because the ball flies on after this function has returned.
    // The ball takes the first free candy it touches, which need not be the one it was aimed at.
    ball->snatches = [left](path_effect_thrown& me) {
        for (candy* one : left) {
            if (one->taken || one->captured || !me.get_Body().overlaps(one->get_Body()))
                continue;
            one->taken = one->captured = true;
            if (clip* map = one->gfx.get_Holder())
                map->remove_Child(one->gfx);
            return true;
        }
        return false;
    };
    // The plain pointer is fetched before the ball is moved away below. It stays valid here, since
    // this function belongs to the ball itself.
    ball->strike = [&my, &owner, flying = ball.get()](critter& who) {
        constexpr int protector = 131;
        // Returns before the ball is removed, so the ball flies on past this critter.
        if (who.myProfile.num == protector && who.myProfile.myScale == 2)
            return;
        // The bubble takes the whole blow and is used up. The ball ends here too, as it does on
        // somebody still marked by an earlier hit.
        if (auto* shield = who.find_Effect<effects_simple_ani>("ballProtection")) {
            shield->remove_Me();
        } else if (!who.find_Effect<effects_wTimer>(candy_ball.hitKey)) {
            const double effect = my.check_Weakness(my.myType, who);
            // For a critter with 200 life: 200 at normal or better effect, 100 if it resists, 80
            // if it is immune.
            const double share = effect >= 1 ? candy_ball.share : effect > 0 ? candy_ball.resisted : candy_ball.immune;
            who.new_Hit_Me(owner);
            who.take_Damage(&owner, to_Int(who.totalLife * share), new_Hit_Effect(who, candy_ball.hitKey),
                            std::numeric_limits<double>::quiet_NaN(), &my, false, false);
        }
        flying->remove_Me();
    };
    add_Path_Effect(owner, std::move(ball));
}

bool protect_One(attack& with, critter& who, const change&) {
    critter_list open = who.myLevel.get_Friendly_List();
    std::erase_if(open, [&](const critter* one) {
        // Leaves out the user, whoever is gone and whoever already has a bubble, so bubbles do not
        // pile up on one critter. With nobody left the answer is false.
        return one == &who || is_Gone(*one) || one->find_Effect<effects_simple_ani>("ballProtection");
    });
    critter* chosen = boss::draw(open);
    if (!chosen)
        return false;
    auto bubble = std::make_unique<effects_simple_ani>(*chosen, new_Clip("do_ball_protection"), false, 1, &with);
    // send_Candy_Ball finds the bubble by this name.
    bubble->myType = "ballProtection";
    chosen->add_Effect(std::move(bubble));
    return true;
}
