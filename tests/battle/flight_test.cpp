/*
 * Sends projectiles and beams from a user to a target and checks when they arrive, whom they hurt
 * and what comes back to the user. The flying effect hangs on the user, not on the target, and is
 * moved on by field.run. The attack given to it is disabled, so that the tower doesn't attack by
 * itself and life changes only through the shot under test. Payload and atEnd callbacks report
 * hits and endings that life alone would not show.
 */
#include "battle/beam.h"
#include "battle/flight.h"
#include "battle/test_field.h"

#include <gmock/gmock.h>

namespace {

std::unique_ptr<clip> new_Picture() {
    return plain_Graphics::make();
}

/// A user and a target with as much life as the test wants, and a shot between them.
struct flights : testing::Test {
    // Must stay the first member: the references below are initialised from it, in the order of
    // declaration.
    test_field field;
    critter& user = field.add_Tower(0, 0);
    critter& target = field.add_Standing(100);
    plain_attack& with = field.arm(user, NORMAL, 0);

    flights() {
        target.totalLife = target.life = 100;
        user.totalLife = user.life = 200;
        // It only lends its name.
        with.disabled = 1;
        with.attackType = 1;
    }
    // Options are set before the effect is added, so they are in place from its first update. The
    // returned reference is good only while the user holds the shot.
    effects_projectile& shoot(int damage, const std::function<void(effects_projectile&)>& set = {}) {
        auto shot = std::make_unique<effects_projectile>(target, user, with, damage, new_Picture);
        effects_projectile& flying = *shot;
        if (set)
            set(flying);
        user.add_Effect(std::move(shot));
        return flying;
    }
    int updates_Until_Hit() {
        int count = 0;
        const int before = target.life;
        // The check that sees the hit doesn't raise the count, because the first condition already
        // holds. A shot that never hits stops the loop and returns 201.
        field.run_Until([&] { return target.life != before || count++ == 200; });
        return count;
    }
};

TEST_F(flights, arrive_by_speed_and_rise_first_if_told) {
    shoot(10);
    EXPECT_EQ(updates_Until_Hit(), 7);
    EXPECT_EQ(target.life, 90);
    EXPECT_FALSE(user.find_Effect<effects_projectile>());
    EXPECT_EQ(user.myGfx->alpha, 1);

    shoot(10, [](effects_projectile& shot) { shot.riseSpeed = 25; });
    field.run(5);
    EXPECT_EQ(user.find_Effect<effects_projectile>()->get_Gfx()->y, -75);
}

TEST_F(flights, with_a_rider_look_at_whoever_comes_towards_them) {
    const clip* copy = shoot(10, [](effects_projectile& shot) { shot.extraMC = new_Picture(); }).get_Gfx();
    // The target walks 2 pixels towards the user per update, yet the picture must keep its label
    // until the shot is gone.
    for (target.x = 98; user.find_Effect<effects_projectile>(); target.x -= 2) {
        field.run(1);
        EXPECT_EQ(copy->get_Label(), "right") << target.x;
    }
}

TEST_F(flights, only_so_many_arrivals_hurt_and_only_the_first_does_more) {
    int payloads = 0;
    shoot(10, [&](effects_projectile& shot) {
        shot.numProjectile = 5;
        shot.numberOfProjectilesHit = 2;
        shot.payload = [&](critter&) { ++payloads; };
    });
    field.run(60);
    // Two of the five arrivals do 10 each, and the payload comes with just one of them.
    EXPECT_EQ(target.life, 80);
    EXPECT_EQ(payloads, 1);
}

TEST_F(flights, recoil_is_measured_by_what_was_there_to_take) {
    target.life = 30;
    user.life = 150;
    shoot(50, [](effects_projectile& shot) { shot.recoilPercent = 0.33; });
    field.run(10);
    EXPECT_FALSE(target.alive);
    // The target had 30 left, so the recoil is 0.33 * 30 = 9.9, taken as 9, and not a third of the
    // 50 that were sent.
    EXPECT_EQ(user.life, 150 - 9);
}

TEST_F(flights, end_without_a_hit_when_the_target_leaves) {
    bool ended = false;
    shoot(10, [&](effects_projectile& shot) {
        shot.payload = [](critter&) { FAIL(); };
        // Runs even without a hit, unlike the payload, so whoever waits for the shot to end is
        // told in either case.
        shot.atEnd = [&] { ended = true; };
    });
    field.run(3);
    target.inPlay = false;
    field.run(1);
    EXPECT_TRUE(ended);
    EXPECT_EQ(target.life, 100);
}

TEST_F(flights, heal_whoever_lives_on_their_type) {
    with.change_Type(this, WATER);
    field.give_Ability(target, 60);
    target.life = 50;
    const int before = user.life;
    shoot(10, [&](effects_projectile& shot) { shot.recoilPercent = 1; });
    field.run(10);
    // The hit turns into a gain of 25 life. As nothing was taken, even a recoil of 1 costs the
    // user nothing.
    EXPECT_EQ(target.life, 75);
    EXPECT_EQ(user.life, before);
}

TEST_F(flights, a_beam_strikes_twice_and_whoever_stands_in_it) {
    critter& near = field.add_Standing(60);
    critter& far = field.add_Standing(0);
    far.y = 300;
    with.power = 50;
    const int farLife = far.life;
    const int nearLife = near.life;
    int touched = 0;
    const auto send = [&] {
        auto art = std::make_shared<clip_art>();
        // Reaches from 0 to 150 along x and 5 pixels to either side, so it covers the critters at
        // 60 and 100 but not the one 300 below.
        art->bodies = {{1, {0, -5, 150, 10}}};
        auto beam = std::make_unique<effects_beam>(target, user, with, 51, std::make_unique<clip>(art));
        beam->payload = [&](critter& who) { touched += &who == &target; };
        user.add_Effect(std::move(beam));
    };
    send();
    field.run(4);
    EXPECT_EQ(target.life, 100);
    field.run(1);
    // The 51 are split over two strikes of 25 each, on the fifth and the eleventh update.
    EXPECT_EQ(target.life, 75);
    field.run(6);
    EXPECT_EQ(target.life, 50);
    EXPECT_LT(near.life, nearLife);
    EXPECT_EQ(far.life, farLife);
    field.run(4);
    EXPECT_FALSE(user.find_Effect<effects_beam>());
    EXPECT_EQ(touched, 2);

    target.life = 1;
    send();
    field.run(15);
    EXPECT_FALSE(target.alive);
    // The first strike already kills the target, but the payload is still called for it on the
    // second.
    EXPECT_EQ(touched, 4);
}

TEST_F(flights, a_beam_does_no_more_once_its_user_falls) {
    user.life = 1;
    target.add_Effect(std::make_unique<effects_stamp>(target, "return_damage_any"));
    auto beam = std::make_unique<effects_beam>(target, user, with, 20, new_Picture());
    beam->payload = [](critter&) { FAIL(); };
    user.add_Effect(std::move(beam));
    field.run(5);
    // Only half of the 20 arrives. The damage sent back fells the user, who had 1 life, so neither
    // the payload nor the second strike may follow.
    EXPECT_EQ(target.life, 90);
    EXPECT_FALSE(user.alive);
}

} // namespace
