/*
 * Moves bosses, their friends and single targets between the roads and spots of the map, and
 * strengthens or weakens friends on the way. The work sits in scripts, coroutines that hand back
 * control at a co_await and later go on where they stopped. Roads come from boss::get_Roads, which
 * is given the present road to leave out, and the carry helpers do the flying. The table ties
 * attack numbers to the scripts, and boss_roads shows it to the outside.
 */
#include "attacks/boss.h"
#include "attacks/rows.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>

// Bosses that move themselves and others to other roads and places.

namespace {

/// Below it nobody is moved any more: it is nearly through.
constexpr double nearlyThrough = 700;

// An empty list gives an empty name, so one_Of is not asked to draw from nothing.
std::string draw_Path(const std::vector<std::string>& from) {
    return from.empty() ? "" : Rndm::one_Of(from);
}

script pull_And_Push(boss& me) {
    // It gathers all others on its own road, and later drives them off it again.
    constexpr int anchor = 310;
    co_await turns(200);
    for (bool pulls = true;; pulls = !pulls) {
        const std::string own = me.owner().whichPath;
        for (critter* who : me.friends()) {
            const profile_critter& record = who->myProfile;
            // The last test serves both halves. While pulling, whoever is already on the boss's
            // road is passed over; while pushing, whoever is not on it. With the boss on "1", a
            // friend on "2" is carried in a pulling round and left alone in a pushing one.
            if (record.num == GENERATOR || (record.num == anchor && record.megaEvolve) || who->y > nearlyThrough ||
                (who->whichPath == own) == pulls)
                continue;
            carry_To_Path(me, *who, pulls ? own : draw_Path(boss::get_Roads(me.field(), own)), who->y);
        }
        co_await turns(450);
    }
}

script jump_To_Other_Roads(boss& me) {
    for (co_await turns(160);; co_await turns(200)) {
        co_await once([&me] { return me.owner().y <= nearlyThrough; });
        critter& owner = me.owner();
        carry_To_Path(me, owner, draw_Path(boss::get_Roads(me.field(), owner.whichPath)), owner.y);
    }
}

script throw_Shadows(boss& me) {
    constexpr double halfWay = 450;
    for (co_await turns(185);; co_await turns(500)) {
        co_await once([&me] { return me.owner().y <= halfWay; });
        const point from = me.owner().get_Place();
        for (const std::string& path : boss::get_Roads(me.field(), me.owner().whichPath)) {
            const walk_points points = me.field().get_Walk_Points(path);
            // The goal keeps the height of the boss and takes the x of the road's first walk
            // point, so the copies fly level to the side, one for each other road.
            fly_Copy(me, me.owner(), from, {points.front().x, from.y}, {.speed = 10}).get_Gfx()->colour = {0x330066, 1};
        }
    }
}

script shine_In_Turn(boss& me) {
    // Each colour raises one value of all others and lowers another: strike what is low.
    struct light {
        const char* clip;
        battle_stat better;
        battle_stat worse;
    };
    // Each value is raised by one colour and lowered by another. Nine pulses of 2 give +18 and
    // later -18, so a full round of three evens out where no limit cuts in.
    static constexpr light lights[] = {{"do_glow_blue", STAT_DEFENSE, STAT_SPEED},
                                       {"do_glow_green", STAT_SPEED, STAT_ATTACK},
                                       {"do_glow_red", STAT_ATTACK, STAT_DEFENSE}};
    constexpr int pulses = 9;
    co_await turns(0);
    for (int which = 0;; which = (which + 1) % 3) {
        const light& now = lights[which];
        held glow = me.put(me.owner(), {.clip = now.clip});
        for (int pulse = 0; pulse < pulses; ++pulse) {
            // The first pulse comes later than the rest: 89 + 8 * 60 + 22 makes 591 turns for one
            // colour.
            co_await turns(pulse == 0 ? 89 : 60);
            if (me.owner().whichPath == "2")
                continue;
            for (critter* who : me.friends()) {
                me.do_Change(now.better, *who, 2);
                me.do_Change(now.worse, *who, -2);
            }
        }
        co_await turns(22);
    }
}

script leave_After_The_Last(boss& me) {
    co_await turns(script_rest::endless, [&me] { return me.field().waveOver; });
    if (me.owner().whichPath == "2")
        carry_To_Start(me, me.owner(), "p");
}

bool is_To_Be_Flung(row_attack& my, critter& target) {
    constexpr int ball = 121;
    return target.myProfile.num == ball && !my.myParent->myLevel.waveOver;
}

void fling(row_attack& my, critter& aimed) {
    carry_To_Start(my, aimed, aimed.whichPath == "2" ? "p" : "2");
}

script fly_To_A_Spot(boss& me) {
    // Leave none empty, and it has to walk on.
    co_await turns(150);
    critter& owner = me.owner();
    std::vector<int> open;
    const critter_list all = me.field().get_Everybody_List();
    for (int number = 1; number <= me.field().get_Spot_Count(); ++number) {
        // Both sides count: a spot is open if nobody at all stands on it.
        if (std::ranges::none_of(all, [&](const critter* who) { return me.field().get_Spot_Number(*who) == number; }))
            open.push_back(number);
    }
    if (open.empty())
        co_return;
    const int number = Rndm::one_Of(open);
    owner.myProfile.stayInPlace = true;
    owner.set_Speed();
    const point place = me.field().get_Spot_Places()[static_cast<std::size_t>(number - 1)];
    // The script has ended by the time the boss lands, so the number is captured by value. The
    // spot is taken on landing, and not if the boss is gone by then.
    carry(me, owner, place, {.speed = 10, .isAway = true}).landed = [&owner, number] {
        if (owner.is_There())
            owner.myLevel.move_To_Spot(owner, number);
    };
}

script push_Friends_Back(boss& me) {
    // Whoever touches it turns round, stronger than before, and that costs the boss life.
    constexpr int grows = 246;
    constexpr std::array stay = {185, 409, int(TUNNEL)};
    for (;;) {
        // Without this wait the endless loop would not give control back.
        co_await turns(0);
        // As it stands now: when one of them fells it, it leaves the field at once.
        const rect body = me.owner().get_Body();
        for (critter* who : me.friends()) {
            profile_critter& record = who->myProfile;
            // begin_Sparing comes last, so the sparing starts only for someone who really touches
            // the boss. It keeps one touch from counting again turn after turn.
            if (std::ranges::find(stay, record.num) != stay.end() || !who->get_Body().overlaps(body) ||
                !begin_Sparing(*who, "boulder_pushed", 500))
                continue;
            // Kept before evolve, since record is a reference and may carry another number
            // afterwards.
            const bool isYoung = record.num == grows;
            if (isYoung) {
                who->evolve();
                record.speed = static_cast<int>(record.speed * 0.2);
                who->set_Speed();
            }
            // Cut to whole numbers: a base of 45 becomes 49. The new total has to be set before
            // the healing, which is measured by it.
            record.base_HP = static_cast<int>(record.base_HP * (isYoung ? 50.7 : 1.1));
            who->reset_Total_Life();
            who->take_Healing(&me.owner(), who->totalLife, &me);
            who->turnAround(false, false);
            me.show(me.owner(), "do_impact");
            me.hurt(me.owner(), isYoung ? 0.6 : 0.05);
        }
    }
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 567, .type = ELECTRIC, .regularCooldown = 72, .scripted = true, .art = look::gear,
     .scripts = {stand_By}},
    {.num = 572, .type = ELECTRIC, .regularCooldown = 72, .scripted = true,
     .scripts = {pull_And_Push}},
    {.num = 582, .type = ROCK, .regularCooldown = 72, .scripted = true,
     .scripts = {stand_By}},
    {.num = 583, .type = ROCK, .regularCooldown = 72, .scripted = true,
     .scripts = {stand_By}},
    {.num = 584, .type = ROCK, .regularCooldown = 72, .scripted = true,
     .scripts = {fly_To_A_Spot}},
    {.num = 589, .type = ROCK, .regularCooldown = 72, .special = true, .scripted = true,
     .scripts = {push_Friends_Back}},
    {.num = 596, .type = GRASS, .regularCooldown = 72, .scripted = true,
     .scripts = {jump_To_Other_Roads}},
    {.num = 608, .type = GHOST, .regularCooldown = 72, .scripted = true,
     .scripts = {throw_Shadows}},
    {.num = 647, .type = PHYSIC, .regularCooldown = 72, .scripted = true,
     .scripts = {shine_In_Turn, leave_After_The_Last}},
    {.num = 648, .type = NORMAL, .regularCooldown = 288, .scripted = true, .waits = true, .place = fling,
     .only_If = is_To_Be_Flung},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_roads = table;
