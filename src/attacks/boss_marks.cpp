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

void sting(boss& me, critter& who) {
    me.send(lock_sting, who.get_Place(), &who);
}

void sting_Twice(boss& me, critter& who) {
    me.send(touch_sting, who.get_Place()).value = 2 * who.totalLife;
}

void burn_Line(boss& me, critter& who) {
    me.beam(who.get_Place(), {.clip = "hit_boss_beam", .foes = 0.2, .friends = 0.9, .isCrit = true});
}

constexpr marking stinging{.first = 180, .hold = 200, .next = 700, .clip = "do_lock_on_red", .strike = sting};
constexpr marking beaming{.first = 260, .hold = 100, .every = 200, .clip = "do_lock_on_charger", .strike = burn_Line};
constexpr marking stinging_Twice{
    .first = 260, .hold = 200, .next = 500, .clip = "do_lock_on_red", .stands = true, .strike = sting_Twice};

struct marked {
    critter* who;
    held mark;
};

critter* draw_Unmarked(const boss& me, const std::vector<marked>& aims) {
    critter_list left = me.foes();
    std::erase_if(left, [&](const critter* who) { return std::ranges::find(aims, who, &marked::who) != aims.end(); });
    return boss::draw(left);
}

} // namespace

script mark_And_Strike(boss& me, const marking& how) {
    int hold = how.firstHold > 0 ? how.firstHold : how.hold;
    for (co_await wait(how.first);; hold = how.hold) {
        critter& first = co_await me.find();
        const int since = me.clock;
        const std::size_t count = how.count ? how.count(me) : 1;
        std::vector<marked> aims;
        for (critter* who = &first; who; who = aims.size() < count ? draw_Unmarked(me, aims) : nullptr)
            aims.push_back({who, me.mark(*who, how.clip)});
        if (how.stands)
            me.put_For(me.owner(), {.still = true}, hold);
        while (!aims.empty()) {
            co_await wait(since + hold - me.clock, [&aims] {
                return std::ranges::any_of(aims, [](const marked& one) { return !one.who->is_There(); });
            });
            const bool isTime = me.clock > since + hold;
            for (std::size_t i = 0; i < aims.size();) {
                critter& who = *aims[i].who;
                if (!isTime && who.is_There()) {
                    ++i;
                    continue;
                }
                aims.erase(aims.begin() + static_cast<std::ptrdiff_t>(i));
                how.strike(me, who);
            }
        }
        co_await wait(how.every > 0 ? since + how.every - me.clock : how.next);
    }
}

script fly_In_Eights(boss& me) {
    me.owner().add_Effect(std::make_unique<effects_Infinity_Movement>(me.owner()));
    co_return;
}

script mark_And_Sting(boss& me) {
    return mark_And_Strike(me, stinging);
}

script mark_And_Beam(boss& me) {
    return mark_And_Strike(me, beaming);
}

script mark_And_Sting_Twice(boss& me) {
    return mark_And_Strike(me, stinging_Twice);
}
