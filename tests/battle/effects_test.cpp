/*
 * Hangs effects on a critter, lets the field run a given number of updates, and reads back what
 * they did to it: life, factors, stages, stops, and the place and size of its picture. A probe
 * stands in where only the calls matter; it writes into a tally owned by the fixture, so runs and
 * removals can be counted from outside. Some changes, such as a speed factor, show as soon as an
 * effect is added or removed, while timers, damage and movement need field.run in between. The run
 * lengths are therefore part of what is tested and go with the end times given to the effects.
 */
#include "battle/conditions.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "battle/test_field.h"

#include <gmock/gmock.h>

namespace {

/// Counts what happens to it.
struct probe : effect_kind<probe, effects> {
    // Lives outside the probe, which holds just a reference, because the probe may already be
    // destroyed when the test reads the counts.
    struct tally {
        int runs = 0;
        int undone = 0;
    };
    probe(critter& host, tally& where, std::string_view key = "probe") : effect_kind(host), count(where) {
        myType = key;
    }
    void run() override {
        ++count.runs;
        effects::run();
    }
    void do_At_Remove() override { ++count.undone; }

    tally& count;
};

struct effect_trees : testing::Test {
    test_field field;
    critter& who = field.add_Standing();
    probe::tally first;
    probe::tally second;
};

TEST_F(effect_trees, a_timer_runs_its_children_to_the_end_time) {
    // An end time of 0 gives no run at all, and 3 gives three although the field goes on to ten.
    // The tally is cleared for every round, so undone must reach 1 for this timer alone, even when
    // its child never ran.
    for (const auto& [endTime, runs] : {std::pair{0, 0}, {1, 1}, {3, 3}}) {
        first = {};
        who.add_Effect(new_Timer(who, endTime, std::make_unique<probe>(who, first)));
        field.run(10);
        EXPECT_EQ(first.runs, runs) << endTime;
        EXPECT_EQ(first.undone, 1);
    }
}

TEST_F(effect_trees, end_as_a_whole_and_once) {
    auto shield = std::make_unique<effects_Protect>(who);
    // Taken before the pointer is moved away. It is good only as long as the critter holds the
    // shield, so use it before the run that ends the shield.
    effects_Protect& shown = *shield;
    shield->add_Stacking_Effect(std::make_unique<probe>(who, first));
    shield->add_Stacking_Effect(new_Timer(who, 5, std::make_unique<probe>(who, second, "inner")));
    // An end effect outlives its parent: it has no child and an end time of -1, and is still found
    // once the shield is gone.
    shield->add_End_Effect(new_Timer(who, -1, nullptr, "after"));
    who.add_Effect(std::move(shield));
    // The search reaches the probe inside a timer inside the shield. Both class and name must fit,
    // and the name is compared with its case.
    EXPECT_EQ(who.find_Effect<probe>(std::string_view("inner"))->myType, "inner");
    EXPECT_FALSE(who.find_Effect<probe>(std::string_view("Inner")));
    EXPECT_FALSE(who.find_Effect<effects_stamp>(std::string_view("inner")));

    // A child that ends alone leaves the rest as it is.
    shown.remove_Stacked_Effect(*who.find_Effect<probe>(std::string_view("probe")));
    EXPECT_EQ(first.undone, 1);
    EXPECT_TRUE(who.find_Effect<effects_Protect>());

    // Six updates outlast the inner timer of 5, and the shield is gone by then too. That
    // first.undone stays at 1 shows that a child removed earlier is not undone a second time with
    // its parent.
    field.run(6);
    EXPECT_FALSE(who.find_Effect<effects_Protect>());
    EXPECT_EQ(second.runs, 5);
    EXPECT_EQ(second.undone, 1);
    EXPECT_EQ(first.undone, 1);
    EXPECT_TRUE(who.find_Effect<effects_wTimer>(std::string_view("after")));

    who.end_All_Effects();
    EXPECT_THAT(who.check_Effects<effects>(), testing::IsEmpty());
}

TEST(conditions, that_overlap_take_back_only_their_own) {
    test_field field;
    critter& who = field.add_Standing();
    const double speed = who.get_Factor(STAT_SPEED);
    who.add_Effect(std::make_unique<effects_Paralysis>(who));
    new_Attack(who)->do_Change_Speed(who, 2);
    // Paralysis multiplies by 0.25 and two stages by 2, so both together give half the speed.
    // Taking paralysis away must leave the factor of 2 alone.
    EXPECT_DOUBLE_EQ(who.get_Factor(STAT_SPEED), speed * 0.25 * 2);
    who.find_Effect<effects_Paralysis>()->remove_Me();
    EXPECT_DOUBLE_EQ(who.get_Factor(STAT_SPEED), speed * 2);

    who.add_Effect(std::make_unique<effects_Sleep>(who, 30));
    who.add_Effect(new_Flinch(who, 10));
    field.run(12);
    // A counter rather than a flag: after 12 updates the flinch of 10 has given back its stop and
    // the sleep of 30 still holds one. After 32 updates both are back.
    EXPECT_EQ(who.stopped, 1);
    field.run(20);
    EXPECT_EQ(who.stopped, 0);
}

TEST(conditions, on_the_bench_stand_still) {
    test_field field;
    critter& who = field.add_Tower();
    const int before = who.life;
    who.add_Effect(new_Poison(who, 3, false, nullptr));
    who.inPlay = false;
    field.run(300);
    EXPECT_EQ(who.life, before);
    who.inPlay = true;
    // Time on the bench must not count towards the poison. Back in play it still deals its full
    // six hits of 3, 18 life in all, and then ends.
    field.run(217);
    EXPECT_EQ(who.life, before - 6 * 3);
    EXPECT_FALSE(who.find_Effect<effects_Interval_Damage>());
}

TEST(conditions, a_cure_that_lasts_ends_whatever_comes_meanwhile) {
    test_field field;
    critter& who = field.add_Standing();
    who.add_Effect(std::make_unique<effects_Sleep>(who, 300));
    who.add_Effect(new_Timer(who, 36, std::make_unique<effects_safeguard>(who)));
    field.run(1);
    EXPECT_FALSE(attack::have_Status(who));
    // Comes while the safeguard still runs, so it is gone two updates later. The next freeze comes
    // after 43 updates, when the timer of 36 has ended, and stays.
    who.add_Effect(new_Freeze(who));
    field.run(2);
    EXPECT_FALSE(attack::have_Status(who));
    field.run(40);
    who.add_Effect(new_Freeze(who));
    field.run(2);
    EXPECT_TRUE(attack::have_Status(who));
}

TEST(stages, give_their_factor_and_say_when_they_turn) {
    struct step {
        battle_stat which;
        std::vector<int> changes;
        int stage;
        double factor;
        bool moved;
        int sounds;
    };
    // The stage is held at 6: changes of 5 and 2 give 6 and still count as moved, while 6 and 1 do
    // not, as the second finds no room. Coming back to 0 reports false too. A sound is due when
    // the direction turns, so 5 and 2 make one sound and -1 and 3 make two.
    const step steps[] = {
        {STAT_ATTACK, {5, 2}, 6, 4, true, 1},    {STAT_ATTACK, {6, 1}, 6, 4, false, 1},
        {STAT_ATTACK, {-1, 1}, 0, 1, false, 2},  {STAT_DEFENSE, {-1, 3}, 2, 2, true, 2},
        {STAT_SPEED, {-4}, -4, 0.33, true, 1},   {STAT_EVASION, {2, -1}, 1, 1.33, true, 2},
        {STAT_CRIT, {2, 3}, 4, 50, true, 1},     {STAT_CRIT, {-1}, -1, 0, true, 1},
        {STAT_CRIT, {1, -1}, 0, 6.25, false, 2},
    };
    for (const step& one : steps) {
        test_field field;
        critter& who = field.add_Standing();
        bool moved = false;
        for (const int change : one.changes) {
            // Asked before each change, so that a stack is added only where none is left and a
            // second one never lies beside the first.
            if (!who.get_Stack(one.which))
                who.add_Effect(std::make_unique<effects_stack>(who, one.which));
            moved = who.get_Stack(one.which)->stack(change);
        }
        EXPECT_EQ(who.get_Stage(one.which), one.stage);
        EXPECT_DOUBLE_EQ(who.get_Factor(one.which), one.factor);
        EXPECT_EQ(moved, one.moved);
        EXPECT_EQ(field.sounds.size(), static_cast<std::size_t>(one.sounds));
    }
}

TEST(movements, come_back_to_rest_whichever_ends_first) {
    test_field field;
    critter& who = field.add_Standing();
    who.add_Effect(std::make_unique<effects_Jump>(who, 10, 6, 20));
    who.add_Effect(std::make_unique<effects_High_Jump>(who));
    // Up is negative, so the highest point is the smallest y. The two movements add up to -70;
    // when the high jump ends, the -10 of the other must remain rather than a reset to 0.
    double highest = 0;
    for (int i = 0; i < 9; ++i) {
        field.run(1);
        highest = std::min(highest, who.myGfx->y);
    }
    EXPECT_EQ(highest, -70);
    EXPECT_FALSE(who.find_Effect<effects_High_Jump>());
    EXPECT_EQ(who.myGfx->y, -10);
    who.end_All_Effects();
    EXPECT_EQ(who.myGfx->y, 0);
}

TEST(movements, give_a_picture_its_size_back_that_came_meanwhile) {
    test_field field;
    critter& who = field.add_Standing();
    who.add_Effect(std::make_unique<effects_scale_critter>(who, 0.5, 30));
    // Swaps the picture while the effect runs. The new one must take on the 0.5 and also be set
    // back to 1 at the end, though the effect began on another clip.
    who.reset_Graphic();
    EXPECT_EQ(who.myGfx->scaleX, 0.5);
    field.run(31);
    EXPECT_EQ(who.myGfx->scaleX, 1);
}

TEST(movements, take_a_rider_along_in_its_own_size) {
    test_field field;
    critter& who = field.add_Standing();
    who.myGfx->scaleX = who.myGfx->scaleY = 0.25;
    std::unique_ptr<clip> rider = plain_Graphics::make();
    // Keeps the rider in sight after its ownership goes to the effect. At the host's scale of 0.25
    // its 40 pixels would shrink to 10.
    const clip& shown = *rider;
    who.add_Effect(std::make_unique<effects_High_Jump>(who, 20, std::move(rider)));
    EXPECT_EQ(shown.get_Stage_Bounds().width, 40);
}

} // namespace
