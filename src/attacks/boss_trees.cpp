/*
 * Defines the rows of five bosses whose scripts plant seeds, bear fruit, send blades, spread
 * scents or let a gust loose. A script is a coroutine that waits and sends objects; an object_row
 * describes such an object, and its touch and each callbacks steer it from then on. Script and
 * object talk through the object's own fields, such as value and growth, and the gust also through
 * the boss's prey. Where a script waits on an object, it holds it by a node_link, because the
 * object can vanish meanwhile. The grownUp stamp ties grow_And_Bear_Fruit to gain_Speed_By_Trees.
 */
#include "attacks/boss.h"
#include "attacks/rows.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>

// The gardeners: what they plant, and what they send over the field.

namespace {

/// What stands where a tree has grown up.
constexpr const char* grownUp = "complete";

// --- seeds -----------------------------------------------------------------------------------------------------------

constexpr object_row seed{.clip = "do_seed", .speed = 10, .meets = reach::aimed, .spin = 8};

// --- fruit -----------------------------------------------------------------------------------------------------------

constexpr int ripening = 440;
/// Hangs on its tree, and goes with it.
constexpr object_row fruit{.clip = "do_fruit",
                           .way = course::lies,
                           .meets = reach::aimed,
                           .scale = 0.2,
                           .growth = 0.8 / ripening,
                           .fullSize = 1,
                           .each = [](path_effect_object& me) { return !me.moveUser->is_There(); }};
/// Feeds whoever it reaches, and makes one of its values better.
constexpr object_row thrown_fruit{
    .clip = "do_fruit",
    .way = course::after,
    .speed = 15,
    .meets = reach::aimed,
    .spin = 20,
    .touch =
        [](path_effect_object& me, critter& who) {
            // One draw serves both comparisons below. It runs from 0 to 100, so 0 to 33 gives
            // speed, 34 to 66 special defense and 67 to 100 defense.
            const int drawn = Rndm::integer(0, 101);
            // Somebody so small that this is nothing gets more.
            const int bite = get_Share({.share = 0.04}, who, *me.with);
            // When the share comes out as 0, a tenth of the whole life is healed instead: 2 for a
            // critter of 20.
            who.take_Healing(me.moveUser, bite ? bite : who.totalLife / 10, me.with.get());
            me.with->do_Change(drawn <= 33 ? STAT_SPEED : drawn <= 66 ? STAT_SPECIAL_DEFENSE : STAT_DEFENSE, who, 2);
            // Goes at its first touch, so one fruit feeds one critter once.
            me.remove_Me();
        },
    .each = has_Lost_Target};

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

/// So long it still acts, with the update in which it stops growing.
constexpr int lastsOn = 201;

/// Grows until a foe touches it, acts for a while longer, and fades.
bool spread(path_effect_object& me) {
    // Still growing, so the count below has not begun. It begins once breathe_In sets growth to 0
    // or the full size is reached.
    if (me.growth > 0 && me.scaleX < me.row.fullSize)
        return false;
    // The count passes lastsOn at 202; from then on each update takes 0.01 of the alpha, about a
    // hundred updates from full to nothing.
    if (++me.value > lastsOn)
        me.alpha -= 0.01;
    // True ends the object, as with the fruit whose tree has gone.
    return me.alpha <= 0;
}

void breathe_In(path_effect_object& me, critter& who, void (*foe)(attack& with, critter& who), battle_stat better) {
    const bool isFoe = !me.myLevel.same_Side(*me.moveUser, who);
    // A fading cloud does nothing more, and a tree neither gains from it nor stops its growth.
    if (me.value > lastsOn || who.myProfile.num == TREE)
        return;
    // Comes before the test for sparing, so even a foe who is spared at the moment stops the
    // growth.
    if (isFoe)
        me.growth = 0;
    // Without this a critter standing in the cloud would be affected again at each touch. Each
    // scent has a key of its own, so one does not spare from another.
    if (!begin_Sparing(who, me.row.load.key, 100))
        return;
    if (isFoe)
        foe(*me.with, who);
    else
        me.with->do_Change(better, who, 1);
}

// The callback is a plain function pointer, so the lambdas passed in must not capture anything.
constexpr object_row scent(const char* clip, mark_key key, void (*touch)(path_effect_object& me, critter& who)) {
    return {.clip = clip,
            .way = course::lies,
            .meets = reach::others,
            .load = {.key = key},
            .growth = 0.025,
            .fullSize = 19,
            .touch = touch,
            .each = spread};
}
// spread_Scents goes through these in this order and counts modulo 3, so a fourth entry needs a
// change there too.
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

/// Looks for somebody of the player's side, the first that is there.
void look_Round(boss& by) {
    // With nobody there the old prey stays as it is, so the pointer is never cleared.
    if (const critter_list all = by.foes(); !all.empty())
        by.prey = all.front();
}

/// Drifts to one of them and rests there; then it goes on to where that one is now.
bool wander(path_effect_object& me) {
    // value is the clock of the rest: 0 or less while it drifts, above 0 while it stands still.
    constexpr int rest = 200;
    // Unchecked, so this row may only be sent by a boss.
    boss& by = static_cast<boss&>(*me.with);
    if (me.arrived) {
        me.arrived = false;
        // One more than the rest, because the same update already counts it down: 201 becomes 200
        // at once.
        me.value = rest + 1;
    }
    if (me.value <= 0)
        return false;
    // Set again at each update of the rest, so that nothing gained meanwhile moves it.
    me.speed = 0;
    if (--me.value > 0)
        return false;
    // The rest is over. value stays 0, which means drifting, and the speed starts again from the
    // row's low value.
    if (by.prey->is_There()) {
        me.goal = by.prey->get_Place();
        me.speed = me.row.speed;
    } else {
        look_Round(by);
        // Nobody to go to yet: the next update counts 1 down to 0 and asks again.
        me.value = 1;
    }
    return false;
}

/// It belongs to the field: its touch is no attack, which somebody could answer.
void blow_Over(path_effect_object& me, critter& who) {
    constexpr double strong = 18;
    if (me.is_Spared(who))
        return;
    // No attack is passed on, and that is what keeps anybody from answering it.
    who.take_Damage(me.moveUser, get_Share(me.row.load, who, *me.with), nullptr, strong);
    // The blow may have taken it off the field, and then there is nobody left to mark.
    if (who.is_There())
        me.mark(who);
}

constexpr object_row wandering_gust{.clip = "do_gust_wandering",
                                    .speed = 0.15,
                                    .gain = 0.05,
                                    .top = 2,
                                    .meets = reach::others,
                                    .load = {.share = 0.01},
                                    .scale = 2,
                                    .touch = blow_Over,
                                    .each = wander};

script throw_Seeds(boss& me) {
    for (co_await turns(5560);; co_await turns(22000)) {
        // To the three roads of the map that it is made for.
        for (const int across : {-349, -1, 392}) {
            const double down = Rndm::Float(-300, 300);
            // The factor 1.0 makes a double of the int, which braces would refuse to narrow.
            me.send(seed, {1.0 * across, down});
        }
    }
}

script grow_And_Bear_Fruit(boss& me) {
    // Fell the tree before it feeds the others.
    constexpr int stage = 4000;
    // The three stages last 4059, 3999 and 3999 turns, so the tree is grown after 12057.
    co_await turns(59 + stage);
    held young = me.put(me.owner(), {.clip = "seed_2", .shows = 0});
    co_await turns(stage - 1);
    young = me.put(me.owner(), {.clip = "seed_3", .shows = 0});
    co_await turns(stage - 1);
    young.end();
    // From here on the tree counts for gain_Speed_By_Trees; a young one does not.
    me.put_For(me.owner(), {.stamp = grownUp}, -1);
    // The first fruit begins at once, later ones after 60 turns more.
    for (int rest = 0;; rest = 60) {
        co_await turns(rest);
        const point high{me.owner().x, me.owner().y - 20};
        // The fruit goes when its tree does, so after the wait the link may be empty.
        const node_link<path_effect_object> growing(&me.send(fruit));
        growing.get()->x = high.x;
        growing.get()->y = high.y;
        co_await turns(ripening - 1);
        // Other trees get something only when nobody else is there, and the tree itself as well.
        critter_list all = me.friends();
        critter_list hungry = all;
        std::erase_if(hungry, [](const critter* who) { return who->myProfile.num == TREE; });
        // Added after hungry was copied, so the tree feeds itself only when no one but trees is
        // left. It also means that the draw never meets an empty list.
        all.push_back(&me.owner());
        critter* const who = boss::draw(hungry.empty() ? all : hungry);
        if (growing.get())
            growing.get()->remove_Me();
        me.send(thrown_fruit, who->get_Place(), who);
    }
}

script gain_Speed_By_Trees(boss& me) {
    for (co_await turns(60);; co_await turns(150)) {
        // The result is not used: the search serves as a wait until the boss stands on a grown
        // tree. If it stays there, it gains again every 150 turns.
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
    for (co_await turns(10060);; co_await turns(10000)) {
        held spin = me.put(me.owner(), {.still = true, .spins = true, .shows = 0});
        co_await turns(149);
        spin.end();
        // Drawn once for all three blades, so they come from the same side, each in a lane of its
        // own.
        const bool fromLeft = Rndm::integer(0, 101) <= 50;
        for (int i = 0; i < 3; ++i) {
            const double lane = Rndm::Float(-407, 563);
            path_effect_object& blade = me.send(leaf_blade, {fromLeft ? 700.0 : -700.0, lane});
            // Moves the start to one edge. The goal lies beyond the other edge in the same lane,
            // so the blade flies level.
            blade.x = fromLeft ? -610 : 652;
            blade.y = lane;
        }
    }
}

script spread_Scents(boss& me) {
    // They harm the first of yours that touches them and those after it: touch them while they are small.
    int which = -1;
    for (co_await turns(160);; co_await turns(300)) {
        // The first scent is drawn and the rest follow in turn: after 2 comes 0.
        which = which < 0 ? Rndm::integer(0, 3) : (which + 1) % 3;
        const node_link<path_effect_object> cloud(&me.send(scents[which]));
        const held spin = me.put(me.owner(), {.still = true, .spins = true, .shows = 0});
        // Wakes when the cloud is gone or begins to fade, so the next one comes 300 turns after
        // that, however long this one grew.
        co_await updates(script_rest::endless).or_As_Soon_As([&cloud] {
            return !cloud.get() || cloud.get()->value > lastsOn;
        });
    }
}

script let_Gust_Wander(boss& me) {
    co_await turns(60);
    const critter_list all = me.field().get_Friendly_List();
    if (all.empty())
        co_return;
    // A first prey even if nobody is on the field yet, because wander follows the pointer without
    // a test for null. look_Round then prefers somebody who is there.
    me.prey = all.front();
    look_Round(me);
    me.send(wandering_gust, {me.prey->x, me.prey->y}).y += 100;
}

script mark_And_Burn_Line(boss& me) {
    return mark_And_Burn(me, 2060, 200, 2000, {.clip = "hit_boss_beam", .isCrit = true, .sparesFriends = true});
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 592, .type = GRASS, .regularCooldown = 72, .power = 600, .special = true, .protect = true, .scripted = true,
     .art = look::seed, .scripts = {mark_And_Burn_Line, throw_Seeds}},
    {.num = 593, .type = GRASS, .regularCooldown = 72, .scripted = true,
     .scripts = {grow_And_Bear_Fruit}},
    {.num = 594, .type = GRASS, .regularCooldown = 72, .special = true, .scripted = true, .art = look::slash,
     .scripts = {gain_Speed_By_Trees, spin_And_Send_Blades}},
    {.num = 598, .type = GRASS, .regularCooldown = 72, .protect = true, .scripted = true, .art = look::cloud,
     .scripts = {spread_Scents}},
    {.num = 607, .type = FLYING, .regularCooldown = 72, .scripted = true,
     .scripts = {let_Gust_Wander}},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_trees = table;
