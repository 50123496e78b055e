#include "attacks/boss.h"
#include "attacks/rows.h"
#include "attacks/rules.h"
#include "battle/battle_messages.h"
#include "battle/flight.h"
#include "battle/movement.h"
#include "catalogue/constants.h"
#include "field/weather.h"
#include "records/profile_critter.h"
#include "shell/rndm.h"

#include <algorithm>
#include <utility>

// Bosses that gather strength and charge: with beams, with rocks, or with all their weight.

namespace {

// --- how they throw others off their way -----------------------------------------------------------------------------

/// To a road of the map at any height; never to the one that is left out.
void toss(attack& by, critter& who, bool isAhead = false, const std::string& but = {}) {
    const std::vector<std::string> roads = boss::get_Roads(who.myLevel, but);
    if (roads.empty())
        return;
    const std::string& road = Rndm::one_Of(roads);
    const double height = Rndm::Float(-550, 400);
    carry_To_Path(by, who, road, height, {.speed = 15, .spin = 30, .isAway = !isAhead, .isAhead = isAhead});
}

// --- rocks for everybody ---------------------------------------------------------------------------------------------

/// Its thrower has fallen, or is itself what flies.
bool has_Fallen(path_effect_object& me) {
    return !me.moveUser->is_There();
}

constexpr object_row heavy_rock{.clip = "do_rock_big",
                                .way = course::after,
                                .speed = 17,
                                .meets = reach::aimed,
                                .once = true,
                                .aimed = true,
                                .each = has_Lost_Either};

struct burden {
    double share;
    double scale;
};
/// By how many they are, from one on: the more, the lighter. A crowd is hit as hard as one alone.
constexpr burden burdens[] = {{1, 3}, {0.4, 2}, {0.2, 1}, {0.07, 0.9}, {0.04, 0.7}, {0.01, 0.5}};

// --- a charge out of sight -------------------------------------------------------------------------------------------

/// What it does to its own side, by species. 0 stands for all others.
struct collision {
    int species;
    int speed;
    int defence;
};
constexpr collision collisions[] = {{464, -2, 2}, {95, 2, -2}, {0, 1, -1}};

void ram(path_effect_object& me, critter& who) {
    constexpr int firm = 185;
    constexpr int grows = 247;
    if (!me.myLevel.same_Side(*me.moveUser, who)) {
        me.with->do_Damage(who, who.totalLife);
        return;
    }
    if (!begin_Sparing(who, "boss_ram_hit", 100))
        return;
    profile_critter& record = who.myProfile;
    if (record.num == BOULDER) {
        me.with->do_Damage(who, who.totalLife);
    } else if (record.num == firm) {
        who.add_Effect(std::make_unique<effects_Quick_Shake>(who, 6));
    } else if (record.num == grows) {
        who.evolve();
        record.base_HP *= 60;
        who.reset_Total_Life();
        who.take_Healing(me.moveUser, who.totalLife, me.with.get());
        record.speed = static_cast<int>(record.speed * 0.25);
        who.set_Speed();
        toss(*me.with, who);
    } else if (record.num != TUNNEL) {
        toss(*me.with, who);
        const auto* const how = std::ranges::find_if(
            collisions, [&](const collision& one) { return one.species == record.num || one.species == 0; });
        me.with->do_Change_Speed(who, how->speed);
        me.with->do_Change_Defense(who, how->defence);
    }
}

constexpr object_row charge{.speed = 17, .meets = reach::others, .touch = ram, .each = has_Fallen};
constexpr object_row falling_boulder{
    .clip = "do_bolder_drop", .way = course::lies, .meets = reach::aimed, .lasts = 0, .loops = false};

// --- a roll through friend and foe -----------------------------------------------------------------------------------

constexpr object_row roll{
    .clip = "do_rollout_boss",
    .gain = 0.05,
    .top = 10,
    .meets = reach::others,
    .aim = "do_landing_mark",
    .touch =
        [](path_effect_object& me, critter& who) {
            if (me.is_Spared(who))
                return;
            const int damage = me.with->get_Damage(who, {.movePower = static_cast<int>(me.value)});
            me.hurt(who, me.myLevel.is_Enemy(who) ? 2 * damage : damage, me.with->attackType, me.with->isCrit);
        },
    .each = has_Fallen};

/// Flies the boss itself there, as an object of that kind.
path_effect_object& rush(boss& me, const object_row& how, point to, std::unique_ptr<clip> picture = nullptr) {
    critter& owner = me.owner();
    path_effect_object& way = send_Object(me, how, to, nullptr, std::move(picture));
    way.worn = me.put(owner, {.still = true, .untouchable = true, .hidden = true});
    way.landed = [&owner, to] {
        if (!owner.is_There())
            return;
        owner.x = to.x;
        owner.y = to.y;
    };
    return way;
}

void select_Slot(critter& who, int slot) {
    if (who.myProfile.get_Move(slot) == 0)
        return;
    who.myProfile.moveSelected = slot;
    who.set_My_Attack();
}

// --- a sandstorm for the other side alone ----------------------------------------------------------------------------

/// It is no weather: those come and go beside it.
class path_effect_own_Storm : public path_effect_weather {
public:
    explicit path_effect_own_Storm(boss& by) : path_effect_weather(by.field(), weather::sand, by.owner(), &by) {
        affectTowerOnly = true;
        totalDamage = by.owner().totalLife / 15;
    }
    bool isWeather() const override { return false; }
};

// --- dashes and a burst ----------------------------------------------------------------------------------------------

void dash_At(boss& me, critter& who) {
    const int damage = std::min(me.get_Damage(who, {.canCrit = false}), who.totalLife / 6);
    // Such pain hurts them less.
    const bool isShadow = who.myProfile.shiny == TYPE_SHADOW;
    std::unique_ptr<effects_projectile> dash = new_Dash(who, me.owner(), me, isShadow ? damage / 2 : damage);
    dash->attackType = 1;
    dash->isCrit = !isShadow;
    me.owner().add_Effect(std::move(dash));
}

void burst_Around(boss& me, critter& who) {
    critter_list near = me.foes();
    who.get_Near_Targets(near);
    std::erase(near, &who);
    for (critter* one : near) {
        me.show(*one, "do_volcano_explosion", [one, by = me.shared_from_this()] {
            one->take_Damage(by->myParent, one->totalLife / 4, nullptr, 1, by.get(), false, false);
        });
    }
}

script send_Life_Beams(boss& me) {
    // They go to both sides and ahead: stand off these lines.
    constexpr double far = 330;
    for (co_await turns(200);; co_await turns(200)) {
        held stand = me.put(me.owner(), {.still = true});
        held gather = me.put(me.owner(), {.clip = "do_gather_life"});
        co_await turns(200);
        gather.end();
        me.show(me.owner(), "do_impact", [&me, alive = me.shared_from_this()] {
            const point here = me.owner().get_Place();
            for (const point& way : {point{far, 0}, {0, me.owner().turnedAround ? -far : far}, {-far, 0}})
                me.beam({here.x + way.x, here.y + way.y}, {.clip = "hit_life_beam", .ofLife = true});
        });
        co_await turns(30);
        stand.end();
    }
}

script throw_Rock_At_Each(boss& me) {
    // The more of yours stand there, the lighter are the rocks, but for a crowd.
    for (co_await turns(200);; co_await turns(200)) {
        held stand = me.put(me.owner(), {.still = true});
        held gather = me.put(me.owner(), {.clip = "do_gather_rocks", .loops = false});
        co_await turns(200);
        gather.end();
        const critter_list foes = me.foes();
        for (critter* who : foes) {
            const burden& how = burdens[foes.size() <= std::size(burdens) ? foes.size() - 1 : 0];
            object_row rock = heavy_rock;
            rock.load.share = how.share;
            rock.scale = how.scale;
            me.send(rock, who->get_Place(), who);
        }
        me.show(me.owner(), foes.empty() ? "do_speed_burst" : "do_impact");
        if (foes.empty()) {
            for (const battle_stat which : {STAT_DEFENSE, STAT_SPECIAL_DEFENSE, STAT_SPEED})
                me.do_Change(which, me.owner(), 2);
        }
        co_await turns(30);
        stand.end();
    }
}

script toss_The_Small(boss& me) {
    constexpr int small = 74;
    for (int rest = 0;; rest = 40) {
        co_await turns(rest);
        const critter_list all = me.friends();
        const auto found = std::ranges::find_if(all, [&](const critter* who) {
            return who->myProfile.num == small && who->get_Body().overlaps(me.owner().get_Body());
        });
        if (found != all.end())
            toss(me, **found, true, me.owner().whichPath);
    }
}

script mark_And_Charge(boss& me) {
    // It fells all of yours in its way, and looks where it will go: clear the line.
    for (;;) {
        co_await turns(250);
        const critter_list foes = me.foes();
        critter* const who = boss::draw(foes.empty() ? me.friends() : foes);
        held aim = who ? me.mark(*who, "do_lock_on_charger") : held();
        co_await turns(250, [&me, &who] { return who && !me.looks_At(*who); });
        aim.end();
        if (who)
            rush(me, charge, who->get_Place(), new_Copy(me.owner()));
    }
}

script drop_Boulders(boss& me) {
    // On the three roads of the map that it is made for.
    constexpr point places[] = {{-355, -300}, {393, -300}, {0, -300}};
    int last = -1;
    for (co_await turns(700);; co_await turns(700)) {
        // Never twice in a row at the same place.
        last = last < 0 ? Rndm::integer(0, 3) : (last + Rndm::integer(1, 3)) % 3;
        path_effect_object& boulder = me.send(falling_boulder);
        boulder.x = places[last].x;
        boulder.y = places[last].y;
        // Gone with the last frame of its clip.
        --boulder.duration;
    }
}

script mark_And_Roll(boss& me) {
    // Faster and harder each time, five times: move the marked one. After a roll that met nobody it curls up.
    constexpr int rolls = 5;
    int count = 0;
    for (co_await uses();;) {
        critter& who = *me.target;
        held aim = me.mark(who, "do_lock_on_red");
        co_await uses().or_As_Soon_As([&me, &who] { return !me.looks_At(who); });
        aim.end();
        count = count % rolls + 1;
        object_row how = roll;
        how.speed = 0.4 * count;
        path_effect_object& ball = rush(me, how, who.get_Place());
        const bool isCurled = me.owner().find_Effect<effects_stamp>("curled_up") != nullptr;
        ball.value = me.row.power * (count % rolls + 1 + isCurled);
        me.memory = 0;
        ball.landed = [&me, alive = me.shared_from_this(), land = ball.landed, &ball] {
            land();
            me.memory = static_cast<int>(ball.struck.size());
            if (me.memory > 0)
                me.reset_Cooldown();
        };
        const node_link<path_effect_object> way(&ball);
        co_await until_Gone(way);
        co_await uses();
        if (me.memory == 0) {
            select_Slot(me.owner(), 2);
            co_await uses();
        }
    }
}

bool curl_Up_Or_Roll_Again(attack& with, critter& who, const change&) {
    // Every second use only gives the turn back.
    if (get_Row_Attack(with).uses % 2 == 1)
        return with.do_Change_Defense(who, 1);
    select_Slot(who, 1);
    return true;
}

script spin_Up_A_Storm(boss& me) {
    for (co_await turns(81);; co_await turns(1082)) {
        held spin = me.put(me.owner(), {.still = true, .spins = true, .shows = 0.2});
        co_await turns(300);
        spin.end();
        me.do_Change_Speed(me.owner(), 2);
        const path_effect_weather* now = find_Weather(me.field());
        if (can_Start_Weather(me.field()) && (!now || now->myWeather != weather::sand))
            add_Path_Effect(me.owner(), std::make_unique<path_effect_own_Storm>(me), true);
    }
}

script torment(boss& me) {
    // It takes one of yours after the other; whoever stands near the marked one suffers too, and then all have to go.
    constexpr int pause = 2;
    for (int rest = 0;;) {
        co_await uses(std::exchange(rest, 0));
        critter& who = *me.target;
        me.show_Dialog("You will be my target!\nExperience pain!");
        dash_At(me, who);
        held trap = me.put(who, {.clip = "do_stare_boss", .trapped = true});
        co_await uses(pause);
        if (!who.is_There()) {
            me.show_Dialog("HAHAHA!\nWeaklings!");
            rest = pause;
            continue;
        }
        dash_At(me, who);
        co_await uses(pause);
        const bool isThere = who.is_There();
        me.show_Dialog(isThere ? "Target! Cause pain to those around you!" : "HAHAHA!\nWeaklings!");
        co_await uses(pause);
        if (isThere) {
            trap.end();
            burst_Around(me, who);
            co_await uses(pause);
        }
        me.show_Dialog("FOOLS! Get out of my way!");
        for (critter* one : me.foes()) {
            if (one->myProfile.yourCritter && one->ask(can_Be_Removed))
                me.field().send_To_Bench(*one);
        }
    }
}

// clang-format off
constexpr attack_row table[] = {
    {.num = 509, .type = SHADOW, .power = 30, .contact = true, .protect = true, .scripted = true,
     .scripts = {torment}, .aims = true, .tires = true},
    {.num = 529, .type = ROCK, .regularCooldown = 180, .power = 90, .contact = true, .anyRange = true, .protect = true,
     .scripted = true, .scripts = {mark_And_Roll}, .aims = true, .tires = true, .forAll = true},
    {.num = 533, .type = NORMAL, .regularCooldown = 72, .target = aim::self, .snatch = true, .scripted = true,
     .user = {{.make = mark_Itself, .key = "curled_up"}, {curl_Up_Or_Roll_Again}}, .cast = {form::clip, "atk_25_cast"}},
    {.num = 586, .type = ROCK, .regularCooldown = 72, .special = true, .scripted = true, .art = look::star,
     .scripts = {send_Life_Beams}},
    {.num = 587, .type = ROCK, .regularCooldown = 72, .special = true, .scripted = true,
     .scripts = {throw_Rock_At_Each, toss_The_Small}},
    {.num = 588, .type = ROCK, .regularCooldown = 72, .special = true, .scripted = true,
     .scripts = {mark_And_Charge, drop_Boulders}},
    {.num = 641, .type = ROCK, .regularCooldown = 72, .protect = true, .scripted = true,
     .scripts = {spin_Up_A_Storm}, .tires = true},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_rams = table;
