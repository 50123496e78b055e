#include "attacks/attack_utility.h"
#include "attacks/boss.h"
#include "attacks/boss_scripts.h"
#include "battle/ability.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "battle/then.h"
#include "catalogue/constants.h"
#include "records/profile_critter.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <algorithm>

// Bosses of lightning and rage: they work through others, and with what is done to them.

namespace {

// --- clouds and cries ------------------------------------------------------------------------------------------------

constexpr object_row rising_cloud{
    .clip = "do_electric_cloud_rise", .way = course::lies, .meets = reach::aimed, .lasts = 0, .loops = false};
constexpr object_row cloud{
    .clip = "do_electric_cloud", .speed = 2, .byAxis = true, .meets = reach::aimed, .last = [](path_effect_object& me) {
        me.leave(rising_cloud);
    }};

void call_Back(boss& me, critter& who) {
    critter& owner = me.owner();
    play_Sound(owner, "cry_310", "cry", SOUND_EFFECT_TYPE);
    me.show(owner, "do_cry");
    auto pull = new_Clip_Timer(who, new_Clip("do_recall"));
    pull->add_End_Effect(std::make_unique<effects_then>(who, [&who] {
        if (who.inPlay)
            who.myLevel.send_To_Bench(who);
    }));
    who.add_Effect(std::move(pull));
}

/// Only the player's own can be sent back; who walks or belongs to the place has nowhere to go.
critter* get_First_Of_Party(const boss& me) {
    const critter_list all = me.foes();
    const auto found = std::ranges::find_if(all, [](const critter* who) { return who->myProfile.yourCritter; });
    return found == all.end() ? nullptr : *found;
}

// --- a ball of light -------------------------------------------------------------------------------------------------

constexpr object_row ball_of_light{
    .clip = "do_blinding_ball",
    .way = course::after,
    .speed = 17,
    .meets = reach::aimed,
    .touch = [](path_effect_object& me, critter& who) {
        constexpr int dazzled = 100;
        me.with->do_Change_Accuracy(who, -1);
        me.with->do_Drop_Candy(who, 100, false);
        who.add_Effect(new_Timer(who, dazzled, new_Stance(*me.with, who, {.clip = "do_blind", .disabled = true})));
        me.remove_Me();
    }};

} // namespace

script strike_Near_Or_Call_Back(boss& me) {
    // Stay near it: whoever is alone with it from afar is sent home.
    constexpr int borrowed[] = {43, 526, 92};
    int next = 0;
    int ready = 160;
    int alone = 0;
    for (co_await wait(60);; co_await wait(0)) {
        const critter_list near = me.foes_In_Reach();
        if (!near.empty()) {
            if (me.clock < ready)
                continue;
            ready = me.clock + 100;
            me.borrow(borrowed[next], near.front());
            next = (next + 1) % 3;
        } else if (++alone > 100) {
            alone = 0;
            if (critter* who = get_First_Of_Party(me))
                call_Back(me, *who);
        }
    }
}

script send_Clouds(boss& me) {
    // At both ends of the three roads of the map that it is made for.
    constexpr point places[] = {{-355, -300}, {-355, 218}, {393, -300}, {393, 218}, {0, -300}, {0, 218}};
    for (co_await wait(1260);; co_await wait(1200))
        me.send(cloud, places[Rndm::integer(0, 6)]);
}

script throw_Light(boss& me) {
    for (co_await wait(100);; co_await wait(400)) {
        critter& who = co_await me.find();
        me.send(ball_of_light, who.get_Place(), &who);
    }
}

script take_Machines_Over(boss& me) {
    // The machine shoots for it: fell that one.
    constexpr int shock = 489;
    constexpr int shots = 8;
    for (co_await wait(100);;) {
        critter& taken = co_await me.find([&me] {
            critter_list open = me.friends();
            std::erase_if(open, [](const critter* who) { return who->myProfile.num != GENERATOR; });
            return boss::draw(open);
        });
        const int since = me.clock;
        const node_link<path_effect_object> way(
            &me.fly_Copy(me.owner(), me.owner().get_Place(), taken.get_Place(), 20));
        co_await until_Gone(way);
        held control = me.put(taken, {.clip = "do_possess_control", .loops = false});
        const std::shared_ptr<attack> shot = attack_Utility::get_Attack(shock, &taken);
        for (int i = 0; i < shots && taken.is_There(); ++i) {
            co_await wait(60);
            critter* who = boss::draw(me.foes());
            if (who && taken.is_There())
                shot->do_Attack(who);
        }
        co_await wait(12);
        control.end();
        co_await wait(since + 1000 - me.clock);
    }
}

script redden_And_Burst(boss& me) {
    // Each hit makes it angrier, and one too many costs everybody half of their life: hit it seldom and hard.
    constexpr int most = 30;
    constexpr int calm = 200;
    int hits = 0;
    int seen = 0;
    held rage;
    while (hits <= most) {
        co_await wait(calm, [&me, &seen] { return me.hitsTaken != seen; });
        hits = me.hitsTaken != seen ? hits + me.hitsTaken - seen : std::max(hits - 1, 0);
        seen = me.hitsTaken;
        rage.end();
        if (hits > 0)
            rage = me.put(me.owner(), {.red = 0.033 * std::min(hits, most),
                                       .still = true,
                                       .shakes = true,
                                       .shakesBy = 1.0 * static_cast<int>(0.3 * std::min(hits, most))});
    }
    for (critter* who : me.foes())
        me.hurt(*who, 0.5, NORMAL);
    me.show(me.owner(), "do_volcano_explosion");
    co_await wait(boss::get_Length("do_volcano_explosion"));
    me.hurt(me.owner(), 1);
}

script speed_Up_Then_Trade(boss& me) {
    for (;;) {
        for (int i = 0; i < 2; ++i) {
            co_await wait(250);
            me.do_Change_Speed(me.owner(), 1);
            me.shake();
        }
        // Slow it down first, and it works the other way round.
        co_await wait(250);
        me.put_For(me.owner(), {.clip = "do_speed_burst", .loops = false, .still = true},
                   boss::get_Length("do_speed_burst"));
        effects_stack* const stage = me.owner().get_Stack(STAT_SPEED);
        if (!stage)
            continue;
        const int had = stage->stackNum;
        stage->remove_Me();
        for (critter* who : me.friends()) {
            if (who->myProfile.num != GENERATOR)
                me.do_Change_Speed(*who, had);
        }
        for (critter* who : me.foes())
            me.do_Change_Speed(*who, -had);
    }
}
