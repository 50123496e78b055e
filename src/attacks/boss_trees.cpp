#include "attacks/boss.h"
#include "attacks/boss_scripts.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

// The gardeners: what they plant, and what they send over the field.

namespace {

/// What stands where a tree has grown up.
constexpr const char* grownUp = "complete";

// --- beam and seeds --------------------------------------------------------------------------------------------------

constexpr object_row seed{.clip = "do_seed", .speed = 10, .meets = reach::aimed, .spin = 8};

constexpr marking burning_Line{
    .first = 2060, .hold = 200, .every = 2000, .clip = "do_lock_on_charger", .strike = [](boss& me, critter& who) {
        me.beam(who.get_Place(), {.clip = "hit_boss_beam", .power = 600, .isCrit = true, .sparesFriends = true});
    }};

// --- fruit -----------------------------------------------------------------------------------------------------------

constexpr int ripening = 440;
constexpr object_row fruit{.clip = "do_fruit",
                           .way = course::lies,
                           .meets = reach::aimed,
                           .lasts = ripening,
                           .scale = 0.2,
                           .growth = 0.8 / ripening,
                           .fullSize = 1};
/// Feeds whoever it reaches, and makes one of its values better.
constexpr object_row thrown_fruit{
    .clip = "do_fruit",
    .way = course::after,
    .speed = 15,
    .meets = reach::aimed,
    .spin = 20,
    .touch = [](path_effect_object& me, critter& who) {
        const int drawn = Rndm::integer(0, 101);
        who.take_Healing(me.moveUser, get_Share({.share = 0.04}, who, *me.with), me.with.get());
        me.with->do_Change(drawn <= 33 ? STAT_SPEED : drawn <= 66 ? STAT_SPECIAL_DEFENSE : STAT_DEFENSE, who, 2);
        me.remove_Me();
    }};

// --- blades ----------------------------------------------------------------------------------------------------------

constexpr object_row leaf_blade{.clip = "do_leaf_blade",
                                .speed = 0.1,
                                .gain = 0.01,
                                .top = 6,
                                .byAxis = true,
                                .meets = reach::others,
                                .load = {.share = 0.2},
                                .touch = [](path_effect_object& me, critter& who) {
                                    // Its own trees are cut as well.
                                    if (!me.myLevel.same_Side(*me.moveUser, who) || who.myProfile.num == TREE)
                                        me.strike(who);
                                }};

// --- scents ----------------------------------------------------------------------------------------------------------

constexpr int lastsOn = 200;

/// Grows until a foe touches it, acts for a while longer, and fades.
bool spread(path_effect_object& me) {
    if (me.value == 0 && me.scaleX >= me.row.fullSize)
        me.value = 1;
    else if (me.value > 0 && ++me.value > lastsOn)
        me.alpha -= 0.01;
    return me.alpha <= 0;
}

void breathe_In(path_effect_object& me, critter& who, void (*foe)(attack& with, critter& who), battle_stat better) {
    const bool isFoe = !me.myLevel.same_Side(*me.moveUser, who);
    if (me.value > lastsOn || who.myProfile.num == TREE)
        return;
    if (isFoe && me.value == 0) {
        me.value = 1;
        me.growth = 0;
    }
    const char* const key = me.row.load.key;
    if (who.find_Effect<effects_wTimer>(key))
        return;
    who.add_Effect(new_Timer(who, 100, nullptr, key));
    if (isFoe)
        foe(*me.with, who);
    else
        me.with->do_Change(better, who, 1);
}

constexpr object_row scent(const char* clip, const char* key, void (*touch)(path_effect_object& me, critter& who)) {
    return {.clip = clip,
            .way = course::lies,
            .meets = reach::others,
            .load = {.key = key},
            .growth = 0.025,
            .fullSize = 19,
            .touch = touch,
            .each = spread};
}
constexpr object_row scents[] = {
    scent("do_Scents", "scent",
          [](path_effect_object& me, critter& who) {
              breathe_In(
                  me, who, [](attack& with, critter& foe) { with.do_Infatuate(foe, 100, false); }, STAT_EVASION);
          }),
    scent("do_Scents_Poison", "scentPoison",
          [](path_effect_object& me, critter& who) {
              breathe_In(
                  me, who, [](attack& with, critter& foe) { with.do_Poison(foe, 100, false, 2); },
                  STAT_SPECIAL_DEFENSE);
          }),
    scent("do_Scents_Sleep", "scentSleep", [](path_effect_object& me, critter& who) {
        breathe_In(
            me, who, [](attack& with, critter& foe) { with.do_Sleep(foe, 100, false); }, STAT_SPEED);
    })};

// --- a gust that stays -----------------------------------------------------------------------------------------------

/// Drifts to one of the player's critters, rests there, and goes on to where somebody is then.
bool wander(path_effect_object& me) {
    constexpr int rest = 200;
    if (me.arrived) {
        me.arrived = false;
        me.value = rest + 1;
    }
    if (me.value <= 0)
        return false;
    me.speed = 0;
    if (--me.value > 0)
        return false;
    critter_list all = me.myLevel.get_Friendly_List();
    const auto next = std::ranges::find_if(all, [](const critter* who) { return who->is_There(); });
    if (next == all.end()) {
        me.value = 1;
        return false;
    }
    me.goal = (*next)->get_Place();
    me.speed = 0.15;
    return false;
}

constexpr object_row wandering_gust{.clip = "do_gust_wandering",
                                    .speed = 0.15,
                                    .gain = 0.05,
                                    .top = 2,
                                    .meets = reach::others,
                                    .load = {.share = 0.01},
                                    .scale = 2,
                                    .touch =
                                        [](path_effect_object& me, critter& who) {
                                            if (!me.is_Spared(who))
                                                me.hurt(who, get_Share(me.row.load, who, *me.with), 1);
                                        },
                                    .each = wander};

} // namespace

script mark_And_Burn_Line(boss& me) {
    return mark_And_Strike(me, burning_Line);
}

script throw_Seeds(boss& me) {
    for (co_await wait(5560);; co_await wait(22000)) {
        // To the three roads of the map that it is made for.
        for (const int across : {-349, -1, 392}) {
            const double down = Rndm::Float(-300, 300);
            me.send(seed, {1.0 * across, down});
        }
    }
}

script grow_And_Bear_Fruit(boss& me) {
    // Fell the tree before it feeds the others.
    constexpr int stage = 4000;
    co_await wait(59 + stage);
    held young = me.put(me.owner(), {.clip = "seed_2", .instead = true});
    co_await wait(stage - 1);
    young = me.put(me.owner(), {.clip = "seed_3", .instead = true});
    co_await wait(stage - 1);
    young.end();
    me.put_For(me.owner(), {.stamp = grownUp}, -1);
    for (;; co_await wait(60)) {
        const point high{me.owner().x, me.owner().y - 20};
        path_effect_object& growing = me.send(fruit);
        growing.x = high.x;
        growing.y = high.y;
        co_await wait(ripening);
        critter& who = co_await me.find([&me] {
            const critter_list all = me.friends();
            critter_list hungry = all;
            std::erase_if(hungry, [](const critter* one) { return one->myProfile.num == TREE; });
            return boss::draw(hungry.empty() ? all : hungry);
        });
        me.send(thrown_fruit, who.get_Place(), &who);
    }
}

script gain_Speed_By_Trees(boss& me) {
    for (co_await wait(60);; co_await wait(150)) {
        co_await me.find([&me]() -> critter* {
            const critter_list all = me.friends();
            const auto found = std::ranges::find_if(all, [&](const critter* who) {
                return who->myProfile.num == TREE && who->find_Effect<effects_stamp>(grownUp) &&
                       who->get_Body().overlaps(me.owner().get_Body());
            });
            return found == all.end() ? nullptr : *found;
        });
        me.do_Change_Speed(me.owner(), 2);
    }
}

script spin_And_Send_Blades(boss& me) {
    for (co_await wait(10060);; co_await wait(10000)) {
        held spin = me.put(me.owner(), {.still = true, .spins = true});
        co_await wait(149);
        spin.end();
        const bool fromLeft = Rndm::integer(0, 101) <= 50;
        for (int i = 0; i < 3; ++i) {
            const double lane = Rndm::Float(-407, 563);
            path_effect_object& blade = me.send(leaf_blade, {fromLeft ? 700.0 : -700.0, lane});
            blade.x = fromLeft ? -610 : 652;
            blade.y = lane;
        }
    }
}

script spread_Scents(boss& me) {
    // They harm the first of yours that touches them and those after it: touch them while they are small.
    int which = -1;
    for (co_await wait(160);; co_await wait(300)) {
        which = which < 0 ? Rndm::integer(0, 3) : (which + 1) % 3;
        const node_link<path_effect_object> cloud(&me.send(scents[which]));
        const held spin = me.put(me.owner(), {.still = true, .spins = true});
        co_await until([&cloud] { return !cloud.get() || cloud.get()->value > lastsOn; });
    }
}

script let_Gust_Wander(boss& me) {
    co_await wait(60);
    const critter& who = co_await me.find([&me]() -> critter* {
        const critter_list all = me.foes();
        return all.empty() ? nullptr : all.front();
    });
    path_effect_object& gust = me.send(wandering_gust, who.get_Place());
    gust.y += 100;
}
