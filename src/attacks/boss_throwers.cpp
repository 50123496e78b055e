/*
 * Defines rows 699 to 704, which tie attack numbers to coroutine scripts that run side by side for
 * one boss. Most of the scripts throw rocks on a repeating timer; the rest hand out lasting
 * resistances, hold critters on the field or wait for a friend to fall. They never call one
 * another but meet in shared state: effect stamps looked up by name, and the boss's prey pointer.
 * So "resistIce" from share_Two_Resistances steers throw_Big_Rocks, "enraged" shortens the waits
 * of throw_In_Turn, and keep_And_Choose_One sets the prey that throw_Fire_Rocks reads. A stamp has
 * to be spelled alike where it is put and where it is sought.
 */
#include "attacks/attack_utility.h"
#include "attacks/boss.h"
#include "attacks/rows.h"
#include "battle/movement.h"
#include "catalogue/formulas.h"

#include <algorithm>
#include <span>

// Bosses that throw rocks, and what they give the player's critters against them.

namespace {

/// Strikes the one that it is meant for, but never somebody of its thrower's own side: copies throw it as well.
constexpr object_row fire_rock{.clip = "do_lava_rock",
                               .gain = 0.1,
                               .load = {.share = 0.6, .resisted = 0.35, .immune = 0.25, .key = "lavaRock"},
                               .aimed = true,
                               .aim = "do_landing_mark",
                               .touch = [](path_effect_object& me, critter& who) {
                                   // Identity decides, not place: every rock of a volley is sent
                                   // with the same prey, so one that lands elsewhere passes over
                                   // whoever stands there.
                                   if (&who == me.target)
                                       me.strike(who);
                               }};
constexpr object_row big_rock{.clip = "do_rock_big",
                              .way = course::after,
                              .gain = 0.05,
                              .load = {.share = 0.25, .key = "lavaRock", .always = true},
                              .once = true,
                              .aimed = true,
                              .mark = "do_lock_on_red"};
constexpr object_row ice_rock{.clip = "do_ice_rock_big",
                              .way = course::after,
                              .speed = 0.1,
                              .gain = 0.005,
                              .load = {.share = 0.5, .key = "lavaRock", .always = true},
                              .once = true,
                              .aimed = true,
                              .mark = "do_lock_on_red"};

/// Wears a resistance for good. Its clip plays once and rests.
void give_Resistance(boss& me, critter& who, const char* clip, const char* stamp) {
    // The duration of -1 is what makes it last; the stamp is what the find_Effect searches of the
    // other scripts look for.
    me.put_For(who, {.clip = clip, .loops = false, .stamp = stamp}, -1);
}

// Holds bare pointers, so the texts must outlive the scripts that carry them. String literals do.
struct resistance {
    const char* clip;
    const char* stamp;
};

/// Each goes to the first critter that has none of those before it.
script share_Resistances(boss& me, std::vector<resistance> gifts) {
    // The gifts are taken by value, so they live in the coroutine's frame while the span below
    // looks at them across waits.
    for (std::size_t i = 0; i < gifts.size(); ++i) {
        // A nullptr from the lambda means that nobody fits yet. The span is cut to the first i
        // gifts when the lambda is made, so i itself need not be captured.
        critter& who = co_await me.find([&me, given = std::span(gifts).first(i)]() -> critter* {
            const critter_list all = me.foes();
            const auto found = std::ranges::find_if(all, [&](const critter* one) {
                // In the first round the span is empty and none_of is true at once, so the first
                // foe gets the first gift. In the second round whoever wears gift 0 is passed
                // over.
                return std::ranges::none_of(given, [&](const resistance& gift) {
                    return one->find_Effect<effects_stamp>(gift.stamp) != nullptr;
                });
            });
            return found == all.end() ? nullptr : *found;
        });
        // The stamp must be on before the next round begins, or the next search would pick the
        // same critter again.
        give_Resistance(me, who, gifts[i].clip, gifts[i].stamp);
    }
}

/// A small party goes on being kept until so many have been.
script keep_On_Field(boss& me, std::size_t enough) {
    // Adds up the sizes of the lists from repeated calls: 2 at first and 1 some updates later make
    // 3 and end the loop.
    for (std::size_t kept = me.keep_All().size(); kept < enough; kept += me.keep_All().size())
        co_await updates(0);
}

/// How the thrower chooses among several; the only one left is always its target.
using choice = critter* (*)(const critter_list& from);

// As a template parameter, Holds leaves each version a plain function that fits the choice
// pointer. Without a match it returns nullptr, and the thrower goes on waiting.
template <bool Holds>
critter* first_With_Ice(const critter_list& from) {
    const auto found = std::ranges::find_if(
        from, [](const critter* who) { return (who->find_Effect<effects_stamp>("resistIce") != nullptr) == Holds; });
    return found == from.end() ? nullptr : *found;
}

// A single foe is returned without asking among, so a missing stamp cannot stall the thrower for
// ever. An empty list gives nullptr, so among is never called with one.
critter* choose(const critter_list& from, choice among) {
    return from.size() == 1 ? from.front() : from.empty() ? nullptr : among(from);
}

// The constants below fill this by position, so the order of the fields matters.
struct thrower {
    int period;
    resistance own;
    object_row rock;
    choice among;
};

/// A rock chases one critter and strikes the first that it touches.
script throw_After(boss& me, thrower how) {
    // Put on before the first wait, so the thrower has it while its first rock is still to come.
    give_Resistance(me, me.owner(), how.own.clip, how.own.stamp);
    constexpr int startDelay = 60;
    // The first rock comes after 60 + 600 = 660 updates for big_Rocks and 60 + 250 = 310 for
    // ice_Rocks. Later waits ask hurry anew each round.
    for (co_await updates(startDelay + how.period);; co_await updates(me.hurry(how.period))) {
        critter& who = co_await me.find([&me, &how] { return choose(me.foes(), how.among); });
        // The place is where the critter stands now; the pointer is what lets the rock follow it
        // afterwards.
        me.send(how.rock, who.get_Place(), &who);
    }
}

// Seeks the wearer of "resistIce", which share_Two_Resistances hands out in the same row.
constexpr thrower big_Rocks{600, {"do_potion_buff_water", "resistWater"}, big_rock, first_With_Ice<true>};
// The opposite choice: the first critter without "resistIce".
constexpr thrower ice_Rocks{250, {"do_potion_buff_rock", "resistRock"}, ice_rock, first_With_Ice<false>};

/// One of three who throw slow rocks past their target; one rock of six follows it. It spares whom its type cannot
/// hurt.
struct school_thrower {
    resistance own;
    // A stamp, not a type: foes who wear it are passed over as long as somebody without it is
    // there.
    const char* spares;
    object_row rock;
    object_row homing;
    // Which throw of each six is the homing one: with 4 it is the 4th, the 10th, the 16th.
    int homesAt;
};

constexpr object_row slow_Rock(const char* clip, const char* key) {
    return {.clip = clip,
            .speed = 1.5,
            .load = {.share = 0.3, .resisted = 0.2, .immune = 0.1, .key = key},
            .scale = 2,
            .aimed = true};
}
constexpr object_row homing_Rock(const char* clip) {
    return {.clip = clip,
            .way = course::after,
            .gain = 0.005,
            .load = {.share = 0.6, .always = true},
            .once = true,
            .aimed = true,
            .mark = "do_lock_on_red"};
}

constexpr school_thrower mud{{"do_potion_buff_grass", "resistGrass"},
                             "resistGround",
                             slow_Rock("do_rock_ground_rotate", "groundRock"),
                             homing_Rock("do_rock_ground_rotate"),
                             4};
constexpr school_thrower poison_Rocks{{"do_potion_buff_ground", "resistGround"},
                                      "resistPoison",
                                      slow_Rock("do_rock_poison_rotate", "poisonRock"),
                                      homing_Rock("do_rock_poison_rotate"),
                                      5};
constexpr school_thrower steel_Rocks{{"do_potion_buff_fire", "resistFire"},
                                     "resistSteel",
                                     slow_Rock("do_rock_steel_rotate", "steelRock"),
                                     homing_Rock("do_rock_steel_rotate"),
                                     6};

point beyond(const critter& user, const critter& target) {
    // Each axis is moved by itself, away from the user. With the user at x 300 and the target at
    // 100 the goal is 0; with the two swapped it is 400. Equal values count as the first case and
    // give 100 less.
    constexpr double further = 100;
    return {target.x + (to_Int(user.x - target.x) < 0 ? further : -further),
            target.y + (to_Int(user.y - target.y) < 0 ? further : -further)};
}

bool is_Enraged(const critter& who) {
    return who.find_Effect<effects_stamp>("enraged") != nullptr;
}

script throw_In_Turn(boss& me, school_thrower how) {
    give_Resistance(me, me.owner(), how.own.clip, how.own.stamp);
    constexpr int period = 600;
    constexpr int cycle = 6;
    int count = 0;
    // Rage is asked for when a wait begins: a wait that hurry leaves at 600 becomes 150, but one
    // already running keeps its length.
    for (co_await updates(60 + period);; co_await updates(me.hurry(period) / (is_Enraged(me.owner()) ? 4 : 1))) {
        critter& who = co_await me.find([&me, &how] {
            const critter_list all = me.foes();
            // A copy, because the full list is still needed if everybody wears the stamp.
            critter_list open = all;
            std::erase_if(open,
                          [&](const critter* one) { return one->find_Effect<effects_stamp>(how.spares) != nullptr; });
            // When all are resistant the thrower draws from all of them rather than holding its
            // rock back.
            return boss::draw(open.empty() ? all : open);
        });
        // The count goes up first, so throws are numbered from 1. The remainder is also taken of
        // homesAt, because 6 would never equal a remainder of 0 to 5.
        if (++count % cycle == how.homesAt % cycle)
            me.send(how.homing, who.get_Place(), &who);
        else
            me.send(how.rock, beyond(me.owner(), who));
    }
}

/// In a slot that was never selected nothing of it happens.
script_rest until_First_Turn(const boss& me) {
    // Only builds the wait; the caller has to co_await it. The boss is held by reference and must
    // outlive it.
    return once([&me] { return me.turn > 0; });
}

script keep_Up_Guard(boss& me) {
    // At the pace that this attack has when the fight begins.
    constexpr int guard = 165;
    co_await updates(60);
    co_await until_First_Turn(me);
    // Read once, after the first turn. Later changes of the cooldown do not alter the rhythm.
    const int pace = attack_Utility::get_Attack(guard, &me.owner())->get_coolDown();
    for (co_await updates(198);; co_await updates(pace - 1))
        me.borrow(guard);
}

script keep_And_Choose_One(boss& me) {
    co_await updates(60);
    co_await until_First_Turn(me);
    // Takes the last one kept and leaves it in prey for throw_Fire_Rocks. While nobody is kept,
    // the lambda answers nullptr and the search goes on.
    me.prey = &co_await me.find([&me] {
        const critter_list kept = me.keep_All();
        return kept.empty() ? nullptr : kept.back();
    });
}

script throw_Fire_Rocks(boss& me) {
    // The rocks are meant for one alone: move it when they fly.
    constexpr std::size_t rocks = 3;
    co_await updates(60);
    co_await until_First_Turn(me);
    // These 199 updates come on top of the waits that keep_And_Choose_One shares, which gives it
    // time to set the prey first.
    for (co_await updates(199);; co_await updates(me.hurry(200))) {
        std::vector<point> goals;
        // The prey may not be chosen yet, may have left, or may have no spot; then all goals come
        // from the other places.
        if (me.prey && me.prey->is_There() && me.prey->currentSpot)
            goals.push_back(me.prey->get_Place());
        std::vector<point> places = me.places_Without(me.prey);
        // Fills up to three goals, fewer when places run out. The prey's own place went in first,
        // so it is never crowded out.
        while (goals.size() < rocks && !places.empty())
            goals.push_back(boss::draw_Out(places));
        for (const point& goal : goals)
            me.send(fire_rock, goal, me.prey);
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

script share_Two_Resistances(boss& me) {
    return share_Resistances(me, {{"do_potion_buff_ice", "resistIce"}, {"do_potion_buff_rock", "resistRock"}});
}

script share_Three_Resistances(boss& me) {
    // Each search skips the wearers of the earlier gifts, so three different critters are needed
    // before the last is given.
    return share_Resistances(me, {{"do_potion_buff_ground", "resistGround"},
                                  {"do_potion_buff_poison", "resistPoison"},
                                  {"do_potion_buff_steel", "resistSteel"}});
}

script keep_Three_On_Field(boss& me) {
    // As many as share_Three_Resistances needs in the same row.
    return keep_On_Field(me, 3);
}

script keep_Two_On_Field(boss& me) {
    return keep_On_Field(me, 2);
}

script rage_For_Fallen_Friends(boss& me) {
    constexpr std::size_t others = 2;
    // Waits for both friends first, so that the list taken next holds the two of them.
    co_await once([&me] { return me.friends().size() >= others; });
    // Kept from before the fall and not asked for again, since it is the alive flag of these same
    // critters that is watched.
    const critter_list known = me.friends();
    co_await until([&known] { return std::ranges::any_of(known, [](const critter* who) { return !who->alive; }); });
    me.owner().add_Effect(std::make_unique<effects_scale_critter>(me.owner(), 2));
    // This stamp is what is_Enraged finds. The script ends here, so it happens once, however many
    // fall later.
    me.put_For(me.owner(), {.stamp = "enraged", .red = 0.5, .colour = 0xFF0000}, -1);
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 699, .type = FIRE, .initialCooldown = 200, .regularCooldown = 450,
     .scripted = true, .scripts = {keep_And_Choose_One, keep_Up_Guard, throw_Fire_Rocks}, .forAll = true},
    {.num = 700, .type = ROCK, .initialCooldown = 200, .regularCooldown = 450,
     .scripted = true, .scripts = {share_Two_Resistances, keep_Two_On_Field, throw_Big_Rocks}},
    {.num = 701, .type = ICE, .initialCooldown = 200, .regularCooldown = 450,
     .scripted = true, .scripts = {throw_Ice_Rocks}},
    {.num = 702, .type = GROUND, .initialCooldown = 200, .regularCooldown = 450,
     .scripted = true, .scripts = {share_Three_Resistances, keep_Three_On_Field, rage_For_Fallen_Friends, throw_Mud}},
    {.num = 703, .type = POISON, .initialCooldown = 200, .regularCooldown = 450,
     .scripted = true, .scripts = {rage_For_Fallen_Friends, throw_Poison_Rocks}},
    {.num = 704, .type = STEEL, .initialCooldown = 200, .regularCooldown = 450,
     .scripted = true, .scripts = {rage_For_Fallen_Friends, throw_Steel_Rocks}},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_throwers = table;
