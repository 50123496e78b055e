#include "attacks/boss.h"
#include "attacks/rows.h"
#include "shell/rndm.h"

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
                               .aim = "do_landing_mark",
                               .last = [](path_effect_object& me) { me.leave(lava_floor); }};

// --- blades of thought -----------------------------------------------------------------------------------------------

constexpr object_row blade{
    .clip = "do_blast", .way = course::along, .speed = 0.05, .gain = 0.01, .top = 6, .load = {.share = 0.3}};
constexpr object_row orb{
    .clip = "gfx_recovery_orb", .way = course::lies, .lasts = 360, .touch = [](path_effect_object& me, critter& who) {
        who.take_Healing(me.moveUser, who.totalLife / 2, me.with.get());
        me.remove_Me();
    }};

/// The four spots round the boss, by number: how far beside it a blade starts on each axis, and its way in degrees.
/// Without a number it flies ahead.
struct cut {
    double x;
    double y;
    double angle;
};
constexpr cut cuts[] = {{0, 0, 0}, {-30, -30, -140}, {30, 30, 50}, {-30, 30, 140}, {30, -30, -50}};
constexpr int spotsAround = 4;
/// Where they lie on the map that it is made for.
constexpr point orbPlaces[spotsAround] = {{-155, -235}, {133, -41}, {-155, -41}, {133, -235}};

void cut_At(boss& me, int spot) {
    const cut& how = cuts[spot <= spotsAround ? spot : 0];
    path_effect_object& sent = me.send(blade);
    sent.x += how.x;
    sent.y += how.y;
    sent.goal = {sent.x + 1, sent.y};
    sent.angle = how.angle;
}

int draw_Other_Spot(int but) {
    int drawn = but;
    while (drawn == but)
        drawn = Rndm::integer(1, spotsAround + 1);
    return drawn;
}

script mark_And_Roll_Lava(boss& me) {
    return mark_And_Strike(me, {.first = 260,
                                .hold = 200,
                                .next = 600,
                                .strike = [](boss& by, critter& who) { by.send(lava_rock, who.get_Place()); },
                                .count = [](const boss& by) -> std::size_t {
                                    const double left = by.owner().get_Life_Share();
                                    return left < 0.3 ? 3 : left < 0.7 ? 2 : 1;
                                }});
}

script punch_The_Nearest(boss& me) {
    constexpr int punch = 317;
    for (co_await turns(259);; co_await turns(199)) {
        critter& who = co_await me.find([&me]() -> critter* {
            const critter_list near = me.foes_In_Reach();
            return near.empty() ? nullptr : near.front();
        });
        me.borrow(punch, &who);
    }
}

script keep_All_On_Field(boss& me) {
    for (co_await turns(60);; co_await turns(0))
        me.keep_All();
}

script keep_The_First(boss& me) {
    co_await turns(60);
    me.put_For(*me.target, {.kept = true}, -1);
}

script cut_At_Spots(boss& me) {
    // The weaker it is, the more spots it cuts at, and always at the one where its target stands.
    for (co_await turns(460);; co_await turns(400)) {
        const int spot = me.field().get_Spot_Number(*me.target);
        const double left = me.owner().get_Life_Share();
        if (left <= 0.3) {
            const int spared = draw_Other_Spot(spot);
            for (int one = 1; one <= spotsAround; ++one) {
                if (one != spared)
                    cut_At(me, one);
            }
            continue;
        }
        if (left <= 0.6)
            cut_At(me, draw_Other_Spot(spot));
        cut_At(me, spot);
    }
}

script hurt_By_Thought(boss& me) {
    for (co_await turns(260);; co_await turns(200)) {
        critter& who = *me.target;
        me.hurt(who, 0.2);
        me.show(me.owner(), "confused");
        if (!who.is_There())
            continue;
        me.show(who, "confused");
        who.add_Effect(new_Tint(who, 32, 0xFF3399, 0.5));
    }
}

script offer_Orbs(boss& me) {
    // Whoever of yours is there first is healed: move the wounded there.
    for (co_await turns(380);; co_await turns(320)) {
        const point& where = orbPlaces[draw_Other_Spot(me.field().get_Spot_Number(*me.target)) - 1];
        path_effect_object& laid = me.send(orb);
        laid.x = where.x;
        laid.y = where.y;
    }
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 669, .type = PHYSIC, .regularCooldown = 72, .special = true, .anyRange = true, .scripted = true,
     .scripts = {keep_The_First, cut_At_Spots, hurt_By_Thought, offer_Orbs}, .aims = true},
    {.num = 672, .type = FIRE, .regularCooldown = 72, .scripted = true,
     .scripts = {keep_All_On_Field, punch_The_Nearest, mark_And_Roll_Lava}},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_gym = table;
