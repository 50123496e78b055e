#include "../battle/test_field.h"
#include "battle/effects.h"
#include "field/field_object.h"

#include <gmock/gmock.h>

namespace {

/// A thrower on each side, and somebody of each side who is in the way.
struct objects : testing::Test {
    test_field field;
    critter& enemy = field.add_Standing(0);
    critter& friendOfEnemy = field.add_Standing(100);
    critter& placed = field.add_Tower(0, 0);
    critter& ally = field.add_Tower(100, 0);
    plain_attack& ofEnemy = arm(enemy);
    plain_attack& ofPlaced = arm(placed);

    plain_attack& arm(critter& who) {
        plain_attack& with = field.arm(who, NORMAL, 0);
        // It only lends its name.
        with.disabled = 1;
        return with;
    }
    path_effect_object& send(attack& by, const object_row& what, point to, critter* after = nullptr) {
        return send_Object(by, what, to, after, plain_Graphics::make());
    }
    static int lost(const critter& who) { return who.totalLife - who.life; }
};

TEST_F(objects, touch_whom_their_row_means_whoever_sent_them) {
    constexpr hit sting{.share = 0.1};
    struct {
        attack& by;
        reach meets;
        std::vector<critter*> struck;
    } const cases[] = {{ofEnemy, reach::foes, {&placed, &ally}},
                       {ofPlaced, reach::foes, {&enemy, &friendOfEnemy}},
                       {ofEnemy, reach::allies, {&friendOfEnemy}},
                       {ofPlaced, reach::allies, {&ally}},
                       {ofEnemy, reach::others, {&friendOfEnemy, &placed, &ally}},
                       {ofPlaced, reach::everybody, {&enemy, &friendOfEnemy, &placed, &ally}},
                       {ofEnemy, reach::aimed, {&ally}}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        for (critter* who : field.get_Everybody_List()) {
            who->life = who->totalLife;
            who->end_All_Effects();
        }
        send(one.by, {.way = course::lies, .meets = one.meets, .load = sting, .lasts = 3, .everywhere = true}, {},
             &ally);
        field.run(5);
        for (critter* who : field.get_Everybody_List()) {
            const bool meant = std::ranges::find(one.struck, who) != one.struck.end();
            EXPECT_EQ(lost(*who), meant ? who->totalLife / 10 : 0);
        }
    }
}

TEST_F(objects, take_their_share_once_however_slowly_they_pass) {
    ally.life = ally.totalLife = 1000;
    send(ofEnemy, {.speed = 0.5, .load = {.share = 0.01}}, {100, 0});
    field.run(300);
    EXPECT_TRUE(field.pathEffectList.empty());
    EXPECT_EQ(lost(ally), 10);
    // What is meant to be left strikes on.
    send(ofEnemy, {.speed = 0.5, .load = {.share = 0.01, .again = true}}, {100, 0});
    field.run(300);
    EXPECT_GT(lost(ally), 50);
}

TEST_F(objects, follow_somebody_to_where_it_was_last_seen) {
    const object_row rock{
        .way = course::after, .speed = 2, .load = {.share = 0.5}, .once = true, .mark = "do_lock_on_red"};
    critter& target = field.add_Tower(0, 300);
    const auto isMarked = [&] { return target.find_Effect<effects_simple_ani>() != nullptr; };
    enemy.y = 100;
    placed.y = -100;
    send(ofEnemy, rock, {}, &target);
    field.run(20);
    EXPECT_TRUE(isMarked());
    target.x = 60;
    ASSERT_TRUE(field.run_Until([&] { return field.pathEffectList.empty(); }, 200));
    EXPECT_EQ(lost(target), target.totalLife / 2);
    EXPECT_FALSE(isMarked());

    target.life = target.totalLife;
    send(ofEnemy, rock, {}, &target);
    field.run(20);
    field.send_To_Bench(target);
    ASSERT_TRUE(field.run_Until([&] { return field.pathEffectList.empty(); }, 200));
    EXPECT_EQ(lost(target), 0);
}

TEST_F(objects, leave_others_alone_and_nobody_off_the_field) {
    placed.myProfile.num = 31;
    send(ofEnemy, {.way = course::lies, .load = {.share = 0.5, .spares = {34, 31}}, .lasts = 3, .everywhere = true},
         {});
    field.run(5);
    EXPECT_EQ(lost(placed), 0);
    EXPECT_EQ(lost(ally), ally.totalLife / 2);
    // Whatever still flies at somebody who has left hits nothing.
    field.send_To_Bench(ally);
    EXPECT_EQ(ally.take_Damage(&enemy, 10, nullptr, 1), 0);
}

TEST_F(objects, move_first_aslant_and_then_straight_where_their_row_says_so) {
    path_effect_object& gust = send(ofEnemy, {.speed = 2, .byAxis = true, .from = forever}, {100, 20});
    field.run(10);
    EXPECT_EQ(gust.x, 20);
    EXPECT_NEAR(gust.y, 20, 2);
    field.run(10);
    EXPECT_EQ(gust.x, 40);
    EXPECT_EQ(gust.y, 20);
}

} // namespace
