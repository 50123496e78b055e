/*
 * Follows critters through their life and along the path: how much life they get, when they count
 * as weakened, how they turn, leave and carry candies, and how effects change their speed. Most
 * tests put an enemy at the start of the straight path from 0 to 300 and run the field for some
 * updates or until something has happened. The candies fixture adds two candies, which the field
 * knows by plain pointers. The last test needs no field and reads path points from clip names.
 */
#include "battle/conditions.h"
#include "battle/test_field.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

TEST(life, is_worked_out_once) {
    test_field field;
    profile_critter& record = field.new_Record(5);
    record.base_HP = 45;
    EXPECT_EQ(field.add_Enemy(record).totalLife, 19);
    // 19 * 1.5 is 28.5, and the half is dropped.
    record.mod_HP = 1.5;
    EXPECT_EQ(field.add_Enemy(record).totalLife, 28);
    // The record is used again, so the factor has to go back to 1 first. Ten times the base then
    // gives 60 and not 190: life does not grow in proportion to it.
    record.mod_HP = 1;
    record.base_HP = 450;
    critter_Tower& tower = field.add_Tower(0, 0, record);
    EXPECT_EQ(tower.totalLife, 60);
    tower.take_Damage(nullptr, 9999, nullptr, 1);
    tower.revive(0.5);
    EXPECT_EQ(tower.life, 30);
}

TEST(life_bar, shows_who_can_be_caught) {
    // With "main" the border lies between 20 and 21 of 100 life, but a variant still counts at 50.
    // With "hacked" 99 is enough, and just full life is not.
    struct weak_case {
        int life;
        int variant;
        const char* sponsor;
        bool weakened;
    };
    // Each goes down to 15 of 100 first and is then healed.
    for (const weak_case& one : {weak_case{20, 0, "main", true},
                                 {21, 0, "main", false},
                                 {50, 1, "main", true},
                                 {99, 0, "hacked", true},
                                 {100, 0, "hacked", false}}) {
        SCOPED_TRACE(one.life);
        test_field field;
        field.sponsor = one.sponsor;
        profile_critter& record = field.new_Record();
        record.shiny = one.variant;
        critter& who = field.add_Enemy(record);
        who.totalLife = 100;
        who.life = 15;
        who.update_Life();
        EXPECT_TRUE(who.weakened);
        // Healing has to take the mark away again: 5 points stop at 20 and keep it, 6 reach 21 and
        // lose it.
        who.take_Healing(nullptr, one.life - 15);
        EXPECT_EQ(who.weakened, one.weakened);
    }
}

TEST(walking, goes_to_the_far_end_and_back_out) {
    test_field field;
    critter& walker = field.add_Enemy();
    EXPECT_EQ(walker.xSpeed, 4);
    // At 4 an update the way takes about 75 updates, far fewer than the 5000 that run_Until
    // allows.
    ASSERT_TRUE(field.run_Until([&] { return walker.turnedAround; }));
    EXPECT_GE(walker.x, 300);
    ASSERT_TRUE(field.run_Until([&] { return !field.escaped.empty(); }));
    EXPECT_LE(walker.x, 0);
}

TEST(walking, free_roamers_leave_at_the_far_end_and_others_may_stay) {
    test_field field;
    profile_critter& roams = field.new_Record();
    roams.freeRoam = true;
    critter& roamer = field.add_Enemy(roams);
    profile_critter& stays = field.new_Record();
    // An ordinary walker would be out again after about 150 updates, so being in play after 1000
    // shows that this one stays.
    stays.runAway = false;
    critter& guard = field.add_Enemy(stays);
    field.run(1000);
    EXPECT_THAT(field.escaped, ElementsAre(&roamer));
    EXPECT_TRUE(guard.inPlay);
}

class candies : public testing::Test {
protected:
    candies() {
        auto art = std::make_shared<clip_art>();
        art->bodies = {{1, {-5, -5, 10, 10}}};
        for (int i = 0; i < 2; ++i) {
            shown.push_back(std::make_unique<clip>(art));
            // 200 lies short of the far end at 300, so a thief that turns here does so because of
            // the candy.
            shown.back()->x = 200;
            sweets.push_back(std::make_unique<candy>(*shown.back()));
            field.candyList.push_back(sweets.back().get());
        }
    }
    // The order of these members matters. They are destroyed from the last to the first: the
    // field, then the candies its list points to, then the clips these were made from.
    std::vector<std::unique_ptr<clip>> shown;
    std::vector<std::unique_ptr<candy>> sweets;
    test_field field;
};

TEST_F(candies, are_carried_home) {
    critter& thief = field.add_Enemy();
    ASSERT_TRUE(field.run_Until([&] { return thief.myCandy != nullptr; }));
    // Both candies lie at the same place; the first in the list is taken, and the other must stay
    // untouched.
    EXPECT_EQ(thief.myCandy, field.candyList[0]);
    EXPECT_TRUE(thief.turnedAround);
    EXPECT_EQ(shown[0]->get_Holder(), &thief);
    ASSERT_TRUE(field.run_Until([&] { return !field.escaped.empty(); }));
    EXPECT_TRUE(sweets[0]->captured);
    EXPECT_EQ(shown[0]->get_Holder(), nullptr);
    EXPECT_FALSE(sweets[1]->taken);
}

TEST_F(candies, lie_where_their_thief_fell) {
    critter& thief = field.add_Enemy();
    ASSERT_TRUE(field.run_Until([&] { return thief.myCandy != nullptr; }));
    // Five updates carry the candy away from 200, so one that went back to its old place would
    // fail the last check.
    field.run(5);
    const double fell = thief.x;
    thief.take_Damage(nullptr, 9999, nullptr, 1);
    EXPECT_FALSE(sweets[0]->taken || sweets[0]->captured);
    EXPECT_EQ(shown[0]->x, fell);
}

TEST(walking, pauses_and_goes_on) {
    test_field field;
    critter& walker = field.add_Enemy();
    // The two pauses run side by side: 10 and 20 updates hold the walker for 20, not 30, and the
    // end of the flinch must not free a sleeper.
    walker.add_Effect(new_Flinch(walker, 10));
    walker.add_Effect(std::make_unique<effects_Sleep>(walker, 20));
    field.run(20);
    EXPECT_EQ(walker.x, 0);
    field.run(1);
    EXPECT_EQ(walker.x, 4);
    // A quarter of its speed, and twice that with a factor of 2.
    walker.add_Effect(std::make_unique<effects_Paralysis>(walker));
    EXPECT_EQ(walker.xSpeed, 1);
    walker.add_Factor(&field, STAT_SPEED, 2);
    EXPECT_EQ(walker.xSpeed, 2);
    // Without the paralysis the factor remains: 4 * 2 is 8. A speed that was simply put back to
    // its old value would be 4.
    walker.find_Effect<effects_Paralysis>()->remove_Me();
    EXPECT_EQ(walker.xSpeed, 8);
}

TEST(walking, points_are_read_from_the_map) {
    clip shown;
    shown.x = 12;
    walk_point found;
    shown.name = "wp_3_left_back";
    ASSERT_TRUE(read_Walk_Point(shown, "p", found));
    EXPECT_EQ(found.index, 3);
    EXPECT_EQ(found.x, 12);
    EXPECT_EQ(found.forward, "left");
    EXPECT_EQ(found.back, "back");
    // Refused are another road whose name merely begins alike, an index that is no number, and
    // names with too few or too many parts.
    for (const char* other : {"wp2_3_left_back", "wp_x_left_back", "wp_3_left", "w", "spot_3", "wp_3_left_back_up"}) {
        shown.name = other;
        EXPECT_FALSE(read_Walk_Point(shown, "p", found)) << other;
    }
}

} // namespace
