#include "attacks/boss.h"
#include "attacks/rows.h"
#include "catalogue/constants.h"

// Three who fight side by side. What each of them throws spares the other two and hits everybody else, on both sides:
// lead it into an enemy.

namespace {

constexpr int driller = 112;
constexpr int stinger = 31;
constexpr int thrower = 34;

constexpr object_row drill{.clip = "do_drill",
                           .way = course::hunts,
                           .speed = 0.11,
                           .gain = 0.01,
                           .top = 6,
                           .meets = reach::others,
                           .load = {.share = 1, .type = NORMAL, .spares = {stinger, thrower}},
                           .once = true,
                           .wide = 2000,
                           .high = 1500,
                           .aimed = true,
                           .mark = "do_lock_on_drill"};

constexpr object_row dart{.clip = "do_sting_venom",
                          .way = course::along,
                          .speed = 1.5,
                          .gain = 0.5,
                          .top = 20,
                          .meets = reach::others,
                          .load = {.share = 0.2, .type = POISON, .spares = {thrower, driller}},
                          .once = true,
                          .wide = 1500,
                          .high = 1500,
                          .aimed = true};

constexpr object_row pebble{
    .clip = "do_rock_small",
    .way = course::along,
    .speed = 6,
    .load = {.share = 0.25, .type = ROCK, .key = "smallRock", .spares = {driller, stinger}},
    .wide = 2000,
    .high = 1500,
};
constexpr object_row burst_rock{.clip = "do_rock_missiles",
                                .speed = 6,
                                .load = {.share = 0.5, .type = ROCK, .key = "lavaRock", .spares = {driller, stinger}},
                                .aim = "do_landing_mark",
                                .last = [](path_effect_object& me) {
                                    for (const point& way : {point{1, 1}, {-1, 1}, {1, -1}, {-1, -1}})
                                        me.leave(pebble, {me.x + way.x, me.y + way.y});
                                }};

/// How somebody is marked and struck a while later.
struct aiming {
    const char* mark;
    /// From the strike to the next mark, and from that to its strike. The first time, and when the marked one has
    /// fallen before, that takes longer.
    int next;
    int hold;
    int throws;
    object_row what;
};
constexpr int longHold = 333;

script mark_And_Throw(boss& me, aiming how) {
    int hold = longHold;
    for (int next = 500;;) {
        co_await turns(next);
        critter& who = *me.target;
        held aim = me.mark(who, how.mark);
        co_await turns(hold);
        aim.end();
        // All that it throws flies to where the marked one stands at the first: move it then, or take it off the field,
        // and it flies far away.
        const point there = {who.x, who.y};
        int thrown = 0;
        while (who.alive) {
            me.send(how.what, there);
            if (++thrown == how.throws)
                break;
            co_await turns(20);
        }
        const bool isDone = thrown == how.throws;
        next = isDone ? how.next : 0;
        hold = isDone ? how.hold : longHold;
    }
}

script send_Drills(boss& me) {
    for (co_await turns(500);; co_await turns(1000))
        me.send(drill, me.target->get_Place(), me.target);
}

script throw_Darts(boss& me) {
    return mark_And_Throw(me, {.mark = "do_lock_on_poison", .next = 600, .hold = 200, .throws = 40, .what = dart});
}

script throw_Bursting_Rocks(boss& me) {
    return mark_And_Throw(me, {.mark = "do_lock_on_stone", .next = 400, .hold = 133, .throws = 1, .what = burst_rock});
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 683, .type = NORMAL, .regularCooldown = 180, .anyRange = true, .scripted = true, .faceTarget = false,
     .scripts = {send_Drills}, .aims = true, .forAll = true},
    {.num = 684, .type = POISON, .regularCooldown = 180, .anyRange = true, .scripted = true, .faceTarget = false,
     .scripts = {throw_Darts}, .aims = true, .forAll = true},
    {.num = 685, .type = ROCK, .regularCooldown = 180, .anyRange = true, .scripted = true, .faceTarget = false,
     .scripts = {throw_Bursting_Rocks}, .aims = true, .forAll = true},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_trio = table;
