#include "attacks/boss.h"
#include "attacks/boss_scripts.h"
#include "battle/movement.h"

#include <algorithm>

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

struct marked {
    critter* who;
    held mark;

    bool hasLeft() const { return !who->is_There(); }
};

critter* draw_Unmarked(const boss& me, const std::vector<marked>& aims) {
    critter_list left = me.foes();
    std::erase_if(left, [&](const critter* who) { return std::ranges::find(aims, who, &marked::who) != aims.end(); });
    return boss::draw(left);
}

/// Marks one every so many turns, and burns the whole way to it a while later: move it.
script mark_And_Burn(boss& me, int first, int hold, int every, ray line) {
    for (co_await turns(first);;) {
        critter& who = co_await me.find();
        const int since = me.turn;
        held aim = me.mark(who, "do_lock_on_charger");
        co_await turns(hold, [&who] { return !who.is_There(); });
        aim.end();
        me.beam(who.get_Place(), line);
        co_await turns(since + every - me.turn);
    }
}

} // namespace

script mark_And_Strike(boss& me, marking how) {
    std::vector<marked> aims;
    const auto oneHasLeft = [&aims] { return std::ranges::any_of(aims, &marked::hasLeft); };
    bool isAimed = false;
    for (int rest = how.first;;) {
        co_await turns(rest).or_As_Soon_As(oneHasLeft);
        const bool isEarly = oneHasLeft();
        if (!isEarly && !isAimed) {
            for (std::size_t more = how.count ? how.count(me) : 1; more > 0; --more) {
                critter* const who = draw_Unmarked(me, aims);
                if (!who)
                    break;
                aims.push_back({who, me.mark(*who, "do_lock_on_red")});
            }
            isAimed = !aims.empty();
            if (isAimed && how.stands)
                me.put_For(me.owner(), {.still = true}, how.hold);
            rest = isAimed ? how.hold : 0;
            continue;
        }
        // Whoever leaves is struck at once; the others stay marked until the next strike.
        for (std::size_t i = 0; i < aims.size();) {
            if (isEarly && !aims[i].hasLeft()) {
                ++i;
                continue;
            }
            critter& who = *aims[i].who;
            aims.erase(aims.begin() + static_cast<std::ptrdiff_t>(i));
            how.strike(me, who);
        }
        isAimed = false;
        rest = how.next;
    }
}

script fly_In_Eights(boss& me) {
    me.owner().add_Effect(std::make_unique<effects_Infinity_Movement>(me.owner()));
    co_return;
}

script mark_And_Sting(boss& me) {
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

script mark_And_Burn_Line(boss& me) {
    return mark_And_Burn(me, 2060, 200, 2000, {.clip = "hit_boss_beam", .isCrit = true, .sparesFriends = true});
}
