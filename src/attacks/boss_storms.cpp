#include "attacks/attack_utility.h"
#include "attacks/boss.h"
#include "attacks/rows.h"
#include "attacks/rules.h"
#include "battle/flight.h"
#include "battle/stages.h"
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
        // Gone with the last frame of its clip.
        --me.leave(rising_cloud).duration;
    }};

void call_Back(boss& me, critter& who) {
    critter& owner = me.owner();
    play_Sound(owner, "cry_310", "cry", SOUND_EFFECT_TYPE);
    me.show(owner, "do_cry");
    me.show(who, "do_recall", [&who] {
        if (who.inPlay)
            who.myLevel.send_To_Bench(who);
    });
}

/// Only the player's own can be sent back; who walks or belongs to the place has nowhere to go.
critter* get_First_Of_Party(const boss& me) {
    const critter_list all = me.foes();
    const auto found = std::ranges::find_if(all, [](const critter* who) { return who->myProfile.yourCritter; });
    return found == all.end() ? nullptr : *found;
}

// --- what it throws --------------------------------------------------------------------------------------------------

/// Flies from the boss to somebody without hurting it. What comes then comes also when that one has left meanwhile.
std::unique_ptr<effects_projectile> new_Throw(boss& me, critter& who, effects_projectile::maker picture, int speed,
                                              std::function<void()> then) {
    auto thrown = std::make_unique<effects_projectile>(who, me.owner(), me, 1, std::move(picture), speed);
    thrown->doDamage = false;
    thrown->atEnd = std::move(then);
    return thrown;
}

// --- a machine that is taken over ------------------------------------------------------------------------------------

constexpr const char* possessed = "machine_possessed";

/// Makes its critter shoot now and then at anybody of the player's side, on the field or not.
class effects_shoot_For_Boss : public effect_kind<effects_shoot_For_Boss, effects> {
public:
    explicit effects_shoot_For_Boss(critter& host) : effect_kind(host) {
        constexpr int shock = 489;
        shot = attack_Utility::get_Attack(shock, &host);
    }

    void run() override {
        constexpr int every = 61;
        if (!removed && ++passed % every == 0) {
            if (critter* who = boss::draw(critterParent.myLevel.get_Friendly_List()))
                shot->do_Attack(who);
        }
        effects::run();
    }

private:
    std::shared_ptr<attack> shot;
    int passed = 0;
};

critter* draw_Machine(const boss& me) {
    critter_list open = me.friends();
    std::erase_if(open, [](const critter* who) {
        return who->myProfile.num != GENERATOR || who->find_Effect<effects_wTimer>(possessed);
    });
    return boss::draw(open);
}

// --- a fit of rage ---------------------------------------------------------------------------------------------------

/// Each hit makes it angrier, and one too many costs everybody half of their life: hit it seldom and hard.
class raging_boss : public boss {
public:
    using boss::boss;

    void parent_Took_Damage() override {
        if (!field().is_Enemy(owner()))
            return;
        if (++hits > most)
            burst();
        else
            show_Rage();
    }
    /// So long without a hit, and it forgets one.
    static script calm_Down(boss& me) {
        constexpr int calm = 200;
        raging_boss& my = static_cast<raging_boss&>(me);
        for (;;) {
            co_await turns(my.shownIn + calm - my.turn);
            if (my.turn <= my.shownIn + calm)
                continue;
            my.hits = std::max(my.hits - 1, 0);
            my.show_Rage();
        }
    }

private:
    void show_Rage() {
        rage.end();
        if (hits > 0)
            rage = put(
                owner(),
                {.red = 0.033 * hits, .still = true, .shakes = true, .shakesBy = 1.0 * static_cast<int>(0.3 * hits)});
        shownIn = turn;
    }
    void burst() {
        for (critter* who : foes())
            hurt(*who, 0.5, NORMAL);
        show(owner(), "do_volcano_explosion", [this, alive = shared_from_this()] { hurt(owner(), 1); });
    }

    static constexpr int most = 30;
    int hits = 0;
    /// The turn in which it last changed its colour.
    int shownIn = 0;
    held rage;
};

script strike_Near_Or_Call_Back(boss& me) {
    // Stay near it: whoever is alone with it from afar is sent home.
    constexpr int borrowed[] = {43, 526, 92};
    int next = 0;
    int ready = 160;
    int alone = 0;
    for (co_await turns(60);; co_await turns(0)) {
        const critter_list near = me.foes_In_Reach();
        if (!near.empty()) {
            if (me.turn < ready)
                continue;
            ready = me.turn + 100;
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
    for (co_await turns(1260);; co_await turns(1200))
        me.send(cloud, places[Rndm::integer(0, 6)]);
}

script throw_Light(boss& me) {
    // It blinds one: don't rely on that one alone.
    constexpr int dazzled = 100;
    for (co_await turns(100);; co_await turns(400)) {
        critter& who = *me.target;
        const std::shared_ptr<attack> alive = me.shared_from_this();
        std::unique_ptr<effects_projectile> ball = new_Throw(
            me, who, [] { return new_Clip("do_blinding_ball"); }, 17,
            [&who, alive] {
                who.add_Effect(new_Timer(
                    who, dazzled, new_Stance(*alive, who, {.clip = "do_blind", .loops = false, .disabled = true})));
            });
        ball->payload = [alive](critter& hit) {
            alive->do_Change_Accuracy(hit, -1);
            alive->do_Drop_Candy(hit, 100, false);
        };
        me.owner().add_Effect(std::move(ball));
    }
}

script take_Machines_Over(boss& me) {
    // The machine shoots for it, and goes on when the boss has fallen: fell that one.
    constexpr int taken = 500;
    for (co_await turns(100);; co_await turns(1000)) {
        critter& machine = co_await me.find([&me] { return draw_Machine(me); });
        const critter& owner = me.owner();
        std::unique_ptr<effects_projectile> ghost = new_Throw(
            me, machine, [&owner] { return new_Copy(owner); }, 20,
            [&machine, alive = me.shared_from_this()] {
                std::unique_ptr<effects> hold =
                    new_Stance(*alive, machine, {.clip = "do_possess_control", .loops = false});
                hold->add_Stacking_Effect(std::make_unique<effects_shoot_For_Boss>(machine));
                machine.add_Effect(new_Timer(machine, taken, std::move(hold), possessed));
            });
        ghost->alphaAmount = 0.5;
        me.owner().add_Effect(std::move(ghost));
    }
}

script speed_Up_Then_Trade(boss& me) {
    for (;;) {
        for (int i = 0; i < 2; ++i) {
            co_await turns(250);
            me.do_Change_Speed(me.owner(), 1);
            me.shake();
        }
        // Slow it down first, and it works the other way round.
        co_await turns(250);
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

// clang-format off
constexpr attack_row table[] = {
    {.num = 568, .type = ELECTRIC, .regularCooldown = 72, .scripted = true, .art = look::cloud,
     .scripts = {strike_Near_Or_Call_Back, send_Clouds}},
    {.num = 569, .type = ELECTRIC, .regularCooldown = 72, .anyRange = true, .protect = true, .scripted = true,
     .art = look::sun, .scripts = {throw_Light}, .aims = true},
    {.num = 570, .type = ELECTRIC, .regularCooldown = 72, .protect = true, .scripted = true,
     .scripts = {take_Machines_Over}},
    {.num = 571, .type = NORMAL, .regularCooldown = 72, .special = true, .scripted = true,
     .scripts = {raging_boss::calm_Down}, .make = make_Attack<raging_boss>},
    {.num = 573, .type = ELECTRIC, .regularCooldown = 72, .scripted = true,
     .scripts = {speed_Up_Then_Trade}},
};
// clang-format on

} // namespace

const std::span<const attack_row> boss_storms = table;
