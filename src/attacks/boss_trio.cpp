#include "attacks/boss.h"
#include "attacks/boss_scripts.h"
#include "catalogue/constants.h"

#include <utility>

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

constexpr marking throwing{.first = 500,
                           .hold = 133,
                           .next = 400,
                           .firstHold = 333,
                           .clip = "do_lock_on_stone",
                           .strike = [](boss& me, critter& who) { me.send(burst_rock, who.get_Place()); }};

} // namespace

script send_Drills(boss& me) {
    for (co_await wait(500);; co_await wait(1000)) {
        critter& who = co_await me.find();
        me.send(drill, who.get_Place(), &who);
    }
}

script throw_Darts(boss& me) {
    // All of them fly to where the marked one stands at the first: move it then.
    constexpr int darts = 40;
    int hold = 333;
    for (co_await wait(500);; co_await wait(600)) {
        critter& who = co_await me.find();
        held aim = me.mark(who, "do_lock_on_poison");
        co_await wait(std::exchange(hold, 200), [&who] { return !who.is_There(); });
        aim.end();
        const point there = who.get_Place();
        for (int thrown = 0; thrown < darts; ++thrown) {
            if (thrown > 0)
                co_await wait(20);
            me.send(dart, there);
        }
    }
}

script throw_Bursting_Rocks(boss& me) {
    return mark_And_Strike(me, throwing);
}
