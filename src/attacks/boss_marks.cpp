#include "attacks/boss.h"
#include "attacks/rows.h"
#include "battle/movement.h"

// Bosses that mark somebody and strike a while later.

namespace {

constexpr object_row lock_sting{.clip = "do_sting",
                                .gain = 0.1,
                                .meets = reach::aimed,
                                .load = {.share = 0.6, .key = "lavaRock"},
                                .aimed = true,
                                .aim = "do_landing_mark"};

/// Whoever meets it first takes what was meant for the marked one, and so does everybody beside it.
constexpr object_row touch_sting{.clip = "do_sting_venom",
                                 .gain = 0.1,
                                 .load = {.key = "lavaRock"},
                                 .aimed = true,
                                 .aim = "do_landing_mark",
                                 .touch = [](path_effect_object& me, critter& who) {
                                     if (!me.is_Spared(who))
                                         me.hurt(who, static_cast<int>(me.value));
                                     me.spent = true;
                                 }};

script fly_In_Eights(boss& me) {
    // Held, so that whoever has copied it lands when the copy ends.
    const held flight(me.owner(), std::make_unique<effects_Infinity_Movement>(me.owner()));
    co_await updates(script_rest::endless);
}

script mark_And_Sting(boss& me) {
    // Whoever copies it for the player merely flies.
    if (!me.field().is_Enemy(me.owner()))
        return stand_By(me);
    return mark_And_Strike(me, {.first = 180, .hold = 200, .next = 700, .strike = [](boss& by, critter& who) {
                                    by.send(lock_sting, who.get_Place(), &who);
                                }});
}

script mark_And_Sting_Twice(boss& me) {
    return mark_And_Strike(
        me, {.first = 260, .hold = 200, .next = 500, .stands = true, .strike = [](boss& by, critter& who) {
                 by.send(touch_sting, who.get_Place()).value = 2 * who.totalLife;
             }});
}

script mark_And_Beam(boss& me) {
    return mark_And_Burn(me, 260, 100, 200, {.clip = "hit_boss_beam", .foes = 0.2, .friends = 0.9, .isCrit = true});
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 692, .type = BUG, .regularCooldown = 72, .scripted = true, .scripts = {fly_In_Eights, mark_And_Sting},
     .forAll = true},
    {.num = 696, .type = GRASS, .regularCooldown = 72, .special = true, .protect = true, .scripted = true,
     .scripts = {mark_And_Beam}},
    {.num = 706, .type = POISON, .initialCooldown = 200, .regularCooldown = 72,
     .scripted = true, .scripts = {mark_And_Sting_Twice}},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_marks = table;
