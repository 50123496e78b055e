#include "attacks/boss.h"
#include "attacks/boss_scripts.h"
#include "shell/rndm.h"

#include <algorithm>

// Bosses who stand among the player's critters and let nobody go.

namespace {

// --- lava ------------------------------------------------------------------------------------------------------------

/// Lies until the level ends, and fells whoever stays in it within a moment: lead the boss to places that you can
/// spare.
constexpr object_row lava_floor{
    .clip = "do_lava_floor", .way = course::lies, .under = true, .touch = [](path_effect_object& me, critter& who) {
        me.with->do_Damage(who, get_Share({.share = 0.25}, who, *me.with));
    }};
constexpr object_row lava_rock{.clip = "do_lava_rock",
                               .speed = 6,
                               .load = {.share = 0.25, .key = "lavaRock"},
                               .spin = 12,
                               .aim = "do_landing_mark",
                               .last = [](path_effect_object& me) { me.leave(lava_floor); }};

constexpr marking rolling_Lava{.first = 260,
                               .hold = 200,
                               .next = 600,
                               .clip = "do_lock_on_red",
                               .strike = [](boss& me, critter& who) { me.send(lava_rock, who.get_Place()); },
                               .count = [](const boss& me) -> std::size_t {
                                   const double left = me.owner().get_Life_Share();
                                   return left < 0.3 ? 3 : left < 0.7 ? 2 : 1;
                               }};

// --- blades of thought -----------------------------------------------------------------------------------------------

constexpr object_row blade{
    .clip = "do_blast", .way = course::along, .speed = 0.05, .gain = 0.01, .top = 6, .load = {.share = 0.3}};
constexpr object_row orb{
    .clip = "gfx_recovery_orb", .way = course::lies, .lasts = 360, .touch = [](path_effect_object& me, critter& who) {
        who.take_Healing(me.moveUser, who.totalLife / 2, me.with.get());
        me.remove_Me();
    }};

} // namespace

script mark_And_Roll_Lava(boss& me) {
    return mark_And_Strike(me, rolling_Lava);
}

script punch_The_Nearest(boss& me) {
    constexpr int punch = 317;
    for (co_await wait(259);; co_await wait(199)) {
        critter& who = co_await me.find([&me]() -> critter* {
            const critter_list near = me.foes_In_Reach();
            return near.empty() ? nullptr : near.front();
        });
        me.borrow(punch, &who);
    }
}

script keep_The_First(boss& me) {
    co_await wait(60);
    me.put_For(co_await me.find(), {.kept = true}, -1);
}

script cut_At_Spots(boss& me) {
    // The weaker it is, the more spots it cuts at, and always at the one where its target stands.
    for (co_await wait(460);; co_await wait(400)) {
        const critter& who = co_await me.find();
        const double left = me.owner().get_Life_Share();
        const std::size_t blades = left <= 0.3 ? 3 : left <= 0.6 ? 2 : 1;
        std::vector<point> others = me.places_Without(who);
        std::vector<point> goals = {who.get_Place()};
        while (goals.size() < blades && !others.empty())
            goals.push_back(boss::draw_Out(others));
        for (const point& goal : goals)
            me.send(blade, goal);
    }
}

script hurt_By_Thought(boss& me) {
    for (co_await wait(260);; co_await wait(200)) {
        critter& who = co_await me.find();
        me.hurt(who, 0.2);
        me.show(me.owner(), "confused");
        if (!who.is_There())
            continue;
        me.show(who, "confused");
        who.add_Effect(new_Tint(who, 32, 0xFF3399, 0.5));
    }
}

script offer_Orbs(boss& me) {
    // Move the wounded there. Where nobody stands it waits for them.
    for (co_await wait(380);; co_await wait(320)) {
        std::vector<point> others = me.places_Without(co_await me.find());
        if (others.empty())
            continue;
        std::vector<point> open = others;
        for (const critter* who : me.foes())
            std::erase_if(open, [&](const point& spot) { return spot.x == who->x && spot.y == who->y; });
        const point where = boss::draw_Out(open.empty() ? others : open);
        path_effect_object& laid = me.send(orb);
        laid.x = where.x;
        laid.y = where.y;
    }
}
