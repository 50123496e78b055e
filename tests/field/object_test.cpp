/*
 * Sends objects over a small field and checks whom they strike, how often, how they move and when
 * they vanish. Two figures stand on each side, and one of each side holds an attack that acts as
 * the sender. An object is made from that attack, a row of settings, a destination and, where
 * needed, somebody to go after. Running the field moves it on tick by tick, and the tests then
 * read the lost life, the object itself or the list of objects still there.
 */
#include "battle/effects.h"
#include "battle/test_field.h"
#include "field/field_object.h"

#include <gmock/gmock.h>

namespace {

/// A thrower on each side, and somebody of each side who is in the way.
struct objects : testing::Test {
    // The field must stay the first member: the ones below are made from it in the order they are
    // declared, and arm needs the figures that come before it.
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
        // Sides are seen from the sender: the foes of enemy are placed and ally, those of placed
        // are the other two. others leaves out only the sender, everybody includes it, and aimed
        // means just the one handed over as the target.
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
            // Life and effects are reset for each case, since an earlier hit that is still going
            // on could keep the next one from counting.
            who->life = who->totalLife;
            who->end_All_Effects();
        }
        // The object reaches everybody wherever they stand. It lasts 3 of the 5 ticks, so it is
        // gone before the next case, and in that time each one meant loses a single tenth.
        send(one.by, {.way = course::lies, .meets = one.meets, .load = sting, .lasts = 3, .everywhere = true}, {},
             &ally);
        field.run(5);
        for (critter* who : field.get_Everybody_List()) {
            const bool meant = std::ranges::find(one.struck, who) != one.struck.end();
            EXPECT_EQ(lost(*who), meant ? who->totalLife / 10 : 0);
        }
    }
}

TEST_F(objects, strike_again_when_the_last_hit_is_over_however_many_there_are) {
    constexpr object_row rock{.way = course::lies, .load = {.share = 0.01, .key = "lavaRock"}, .everywhere = true};
    const auto count_Hits = [&](int rocksEvery) {
        // With 1000 life a share of 0.01 takes 10, so the loss divided by 10 is the number of
        // hits.
        ally.life = ally.totalLife = 1000;
        ally.end_All_Effects();
        for (int i = 0; i < 300; ++i) {
            if (i % rocksEvery == 0)
                send(ofEnemy, rock, {});
            field.run(1);
        }
        field.remove_all_path_effect();
        return lost(ally) / 10;
    };
    // An interval of 300 sends a single rock, at i = 0, while 10 sends thirty. Both must give the
    // same count, and more than 5 shows that one rock does strike repeatedly.
    const int alone = count_Hits(300);
    EXPECT_GT(alone, 5);
    EXPECT_EQ(count_Hits(10), alone);
}

TEST_F(objects, act_in_every_update_whoever_else_ends) {
    send(ofEnemy, {.way = course::lies, .lasts = 2}, {});
    const path_effect_object& next = send(ofEnemy, {.way = course::lies}, {});
    field.run(10);
    // The first object goes after 2 ticks, in front of this one. If its removal made the loop pass
    // over the next, the step would fall short of 10.
    EXPECT_EQ(next.step, 10);
}

TEST_F(objects, move_their_picture_on_as_their_row_says) {
    struct {
        object_row row;
        // From frame 1, ten steps lead to 11, which is 3 in a loop of 8 frames. Without the loop
        // the picture stays on the last one, 8.
        int frame;
    } const cases[] = {{{.way = course::lies}, 3},
                       {{.way = course::lies, .loops = false}, 8},
                       // By itself, with the display.
                       {{.way = course::lies, .plays = true}, 3}};
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        path_effect_object& sent = send_Object(ofEnemy, one.row, {}, nullptr, new_Clip("gfx_hit"));
        ASSERT_EQ(sent.get_Gfx()->get_Total_Frames(), 8);
        field.run(10);
        EXPECT_EQ(sent.get_Gfx()->get_Frame(), one.frame);
    }
}

TEST_F(objects, follow_somebody_out_of_the_field) {
    object_row rock{.way = course::after, .speed = 2, .load = {.share = 0.5}, .once = true, .mark = "do_lock_on_red"};
    critter& target = field.add_Tower(0, 300);
    const auto isMarked = [&] { return target.find_Effect<effects_simple_ani>() != nullptr; };
    // The two others are moved aside, so that the target is the one to be struck.
    enemy.y = 100;
    placed.y = -100;
    send(ofEnemy, rock, {}, &target);
    // At speed 2 this covers 40 of the 200 between thrower and target, so the mark is looked for
    // while the rock is still on its way.
    field.run(20);
    EXPECT_TRUE(isMarked());
    // The target steps aside during the flight and must be hit all the same, as the rock follows
    // it.
    target.x = 60;
    ASSERT_TRUE(field.run_Until([&] { return field.pathEffectList.empty(); }, 200));
    EXPECT_EQ(lost(target), target.totalLife / 2);
    // The hit shows for a while.
    field.run(40);
    EXPECT_FALSE(isMarked());

    // Whoever stands on the way takes it.
    target.life = target.totalLife;
    send(ofEnemy, rock, {}, &target);
    field.run(20);
    // The rock does not vanish with its target. It stays in the field until it meets somebody
    // else, here placed.
    field.send_To_Bench(target);
    placed.x = -200;
    ASSERT_TRUE(field.run_Until([&] { return field.pathEffectList.empty(); }, 400));
    EXPECT_EQ(lost(placed), placed.totalLife / 2);

    // A hunter waits for it there.
    rock.way = course::hunts;
    rock.wide = rock.high = 1500;
    placed.x = 500;
    send(ofEnemy, rock, {}, &target);
    field.run(1500);
    // A hunter neither gives up nor strikes while its target is away, even after 1500 ticks.
    EXPECT_EQ(field.pathEffectList.size(), 1);
    target.set_Graphic();
    target.inPlay = true;
    target.x = target.y = -300;
    field.run(1000);
    EXPECT_TRUE(field.pathEffectList.empty());
    // The life was restored before the second rock, which struck placed, so this half is the work
    // of the hunter alone.
    EXPECT_EQ(lost(target), target.totalLife / 2);
}

TEST_F(objects, leave_others_alone) {
    // 31 is in the list of those spared, so placed loses nothing to an object that halves the life
    // of ally in the same ticks.
    placed.myProfile.num = 31;
    send(ofEnemy, {.way = course::lies, .load = {.share = 0.5, .spares = {34, 31}}, .lasts = 3, .everywhere = true},
         {});
    field.run(5);
    EXPECT_EQ(lost(placed), 0);
    EXPECT_EQ(lost(ally), ally.totalLife / 2);
    // What is still to come finds whoever was called back, but nobody who has left for good.
    field.send_To_Bench(ally);
    EXPECT_EQ(ally.take_Damage(&enemy, 10, nullptr, 1), 10);
    field.remove_Enemy(enemy);
    // The result is the damage actually taken. The reference is still used after the removal, so
    // removing an enemy must not destroy it at once.
    EXPECT_EQ(enemy.take_Damage(&ally, 10, nullptr, 1), 0);
}

TEST_F(objects, move_first_aslant_and_then_straight_where_their_row_says_so) {
    // With byAxis each direction gets the full speed of 2. After 10 ticks both x and y have come
    // 20 far, which is all y needs, and from then on only x grows, to 40.
    path_effect_object& gust = send(ofEnemy, {.speed = 2, .byAxis = true, .from = forever}, {100, 20});
    field.run(10);
    EXPECT_EQ(gust.x, 20);
    EXPECT_NEAR(gust.y, 20, 2);
    field.run(10);
    EXPECT_EQ(gust.x, 40);
    EXPECT_EQ(gust.y, 20);
}

} // namespace
