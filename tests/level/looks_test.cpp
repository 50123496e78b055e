/*
 * Checks what a battle shows: which labels appear in a crowd, where signs, names, speech and
 * numbers lie, and that zoom and speed change the pictures but not the rules. The tests put
 * critters at chosen places, add effects or damage, let some ticks run so that the pictures
 * settle, and then compare bounds on the stage or search the tree of clips. Pointers to the clip
 * of an effect are taken before the effect moves into its critter and are used only while it lives
 * there.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_text.h"
#include "battle/candy.h"
#include "battle/conditions.h"
#include "battle/flight.h"
#include "battle/movement.h"
#include "level/crowd.h"
#include "level/test_level.h"

#include <gtest/gtest.h>

namespace {

// Counts those whose picture is not faded out entirely. The result of get is used without a check,
// so it must give a clip for everybody in the list.
int count_Shown(const std::vector<critter*>& all, clip* (*get)(const critter&)) {
    return static_cast<int>(std::ranges::count_if(all, [&](const critter* who) { return get(*who)->alpha > 0; }));
}

// Counts the clip itself and everything below it; children that are no clips are passed over.
int count_Numbers(const clip& shown) {
    int found = dynamic_cast<const path_effect_simple_text*>(&shown) ? 1 : 0;
    for (const node* child : shown.get_Children())
        if (const clip* inner = child->as_Clip())
            found += count_Numbers(*inner);
    return found;
}

// Looks for the art by name in the whole tree. It heeds neither visible nor alpha, so a hidden
// clip counts as well.
bool is_Shown(const clip& within, const std::string& art) {
    return (within.get_Art() && within.get_Art()->name == art) ||
           std::ranges::any_of(within.get_Children(), [&art](const node* child) {
               return child->as_Clip() && is_Shown(*child->as_Clip(), art);
           });
}

} // namespace

TEST(looks, a_crowd_shows_its_creatures_and_who_can_be_caught) {
    test_level level;
    critter_list all;
    for (int i = 0; i < 60; ++i) {
        all.push_back(&level.add_Enemy(25, 5));
        level.run(1);
    }
    // They stand 4 apart, each 40 wide.
    critter& weak = *all[30];
    // Leaves it exactly one life, which makes it weakened while it stays alive.
    weak.take_Damage(&weak, weak.life - 1, nullptr, 1);
    ASSERT_TRUE(weak.weakened);
    level.run(10);
    // From the first to the last they take up 59 times 4 plus 40, that is 276, where fewer than
    // seven labels of that width fit side by side. Eight leaves a little room.
    EXPECT_LE(count_Shown(all, [](const critter& who) { return who.critterStats.get(); }), 8);
    const clip& bar = *weak.lifeBar->get_Holder();
    EXPECT_EQ(bar.alpha, 1);
    EXPECT_TRUE(bar.visible);
}

TEST(looks, whoever_grows_wears_its_signs_over_its_head) {
    test_level level;
    critter& enemy = level.add_Enemy(25, 5);
    enemy.add_Effect(std::make_unique<effects_scale_critter>(enemy, 2));
    auto immunity = std::make_unique<effects_simple_ani>(enemy, new_Clip("do_potion_buff_fire"), false);
    const clip& badge = *immunity->get_Gfx();
    enemy.add_Effect(std::move(immunity));
    level.run(20);
    EXPECT_LE(enemy.lifeBar->get_Stage_Bounds().bottom(), enemy.myGfx->get_Stage_Bounds().y);
    const rect body = enemy.myGfx->get_Stage_Bounds();
    // With y growing downwards, the badge has to end within the upper quarter of the grown body or
    // above it.
    EXPECT_LT(badge.get_Stage_Bounds().bottom(), body.y + body.height / 4);
}

TEST(looks, what_an_effect_shows_stays_with_its_critter_at_the_upper_edge) {
    test_level level;
    critter& who = level.place(25, 5, 2);
    auto shown = std::make_unique<effects_simple_ani>(who, new_Clip("stack_attack"));
    const clip& arrow = *shown->get_Gfx();
    who.add_Effect(std::move(shown));
    // Measures on the stage how far the arrow is from its critter, so that the map's own position
    // drops out of the comparison.
    const auto get_Distance = [&](double y) {
        who.y = y;
        level.run(1);
        return arrow.get_Stage_Matrix().apply(point{}).y - level.at(who).y;
    };
    const double inTheMiddle = get_Distance(0);
    EXPECT_NEAR(get_Distance(-220), inTheMiddle, 0.01);
}

TEST(looks, the_name_of_an_ability_can_be_read_wherever_its_holder_stands) {
    test_level level;
    critter& who = level.place(25, 5, 2);
    level.place(25, 5, 1);
    for (const bool isThief : {false, true}) {
        who.myCandy = isThief ? level.screen->myBattle.get_Candy_List().front() : nullptr;
        for (const point place : {point{0, 0}, {0, -150}, {0, 130}, {-395, 0}, {395, 0}}) {
            who.x = place.x;
            who.y = place.y;
            show_Name_Over(who, "Thick Fur");
            level.run(8);
            const clip& name = *who.find_Effect<effects_simple_ani>()->get_Gfx();
            const rect plate = name.get_Stage_Bounds();
            const rect free{0, 40, stage::width, 340};
            // Joining gives the rectangle around both. It equals the free one only if the plate
            // lies wholly within, between 40 and 380 in height and 0 and the stage's width.
            EXPECT_EQ(plate.joined(free), free) << place.x << ' ' << place.y;
            EXPECT_LT(std::abs(plate.middle().y - level.at(who).y), 90);
            const clip* const layer = name.get_Holder()->get_Holder();
            EXPECT_EQ(layer, level.screen->get_BG()->get_Children().back()) << "no sign lies over it";
        }
    }
    // The candy was only lent for the test and is taken back before the level is torn down.
    who.myCandy = nullptr;
}

TEST(looks, what_a_boss_says_can_be_read_wherever_it_stands_also_beside_a_name) {
    test_level level;
    critter& who = level.add_Enemy(25, 5);
    // Keeps it from walking on, so that it stays at each place while the ticks run.
    who.stopped = 1;
    for (const point place : {point{0, 0}, {0, -150}, {-395, 0}, {395, 0}}) {
        who.x = place.x;
        who.y = place.y;
        new_Attack(who)->show_Dialog("You must stop me!");
        level.run(8);
        show_Name_Over(who, "Thick Fur");
        level.run(8);
        const clip* const layer = level.screen->get_BG()->get_Children().back()->as_Clip();
        const std::vector<node*>& shown = layer->get_Children().front()->as_Clip()->get_Children();
        // The speech comes first and the name second, as they were shown. The checks below rely on
        // this order.
        ASSERT_EQ(shown.size(), 2);
        const rect words = shown[0]->as_Clip()->get_Text("actual/dialog").get_Stage_Bounds();
        const rect free{0, 40, stage::width, 340};
        EXPECT_EQ(words.joined(free), free) << place.x << ' ' << place.y;
        EXPECT_FALSE(words.overlaps(shown[1]->get_Stage_Bounds())) << place.x << ' ' << place.y;
        // Lets speech and name run out before the next place; leftovers would make more than two
        // children.
        level.run(120);
    }
}

TEST(looks, only_a_condition_is_a_sign_not_the_sparks_of_a_blow) {
    for (const bool isParalysed : {false, true}) {
        test_level level;
        critter& who = level.add_Enemy(25, 5);
        // The same art is used both times, once as a mere clip that plays and once as the
        // condition. Only the former may be found within the figure, as the condition is worn
        // elsewhere.
        std::unique_ptr<effects> shown = new_Clip_Timer(who, new_Clip("gfx_paralysis"));
        if (isParalysed)
            shown = std::make_unique<effects_Paralysis>(who);
        who.add_Effect(std::move(shown));
        level.run(5);
        EXPECT_EQ(is_Shown(who.figure, "gfx_paralysis"), !isParalysed);
    }
}

TEST(looks, everybody_in_a_heap_wears_on_its_body_what_has_been_done_to_it) {
    test_level level;
    std::vector<std::pair<const critter*, const clip*>> worn;
    for (int i = 0; i < 20; ++i) {
        critter& who = level.add_Enemy(25, 5);
        for (const char* sign : {"sleep", "stack_speed"}) {
            auto mark = new_Mark(who, sign);
            worn.emplace_back(&who, mark->get_Gfx());
            who.add_Effect(std::move(mark));
        }
        level.run(1);
    }
    level.run(10);
    for (const auto& [who, sign] : worn) {
        EXPECT_TRUE(sign->get_Stage_Bounds().overlaps(who->myGfx->get_Stage_Bounds()));
        // Goes up through all holders, because a clip is hidden or faded as soon as one of those
        // above it is.
        for (const node* shown = sign; shown; shown = shown->get_Holder())
            EXPECT_TRUE(shown->visible && shown->alpha == 1);
    }
}

TEST(looks, values_stand_under_all_that_ails_the_same_one_also_at_the_upper_edge) {
    for (const double y : {0, -220}) {
        test_level level;
        critter& who = level.add_Enemy(25, 5);
        std::vector<const clip*> worn;
        for (const char* sign : {"stack_speed", "gfx_alert", "sleep", "gfx_alert", "gfx_alert"}) {
            auto mark = new_Mark(who, sign);
            worn.push_back(mark->get_Gfx());
            who.add_Effect(std::move(mark));
        }
        who.y = y;
        level.run(1);
        // The alerts are 1, 3 and 4, and the same sign shares one height. The sleep at 2 has
        // another, and the value at 0 lies below it, as its y is larger.
        EXPECT_EQ(worn[1]->y, worn[4]->y);
        EXPECT_NE(worn[1]->y, worn[2]->y);
        EXPECT_GT(worn[0]->y, worn[2]->y);
    }
}

TEST(looks, no_label_lies_on_a_sweet) {
    test_level level;
    const critter& who = level.place(25, 5, 2);
    candy& sweet = *level.screen->myBattle.get_Candy_List().front();
    // Lays the sweet where the label of the critter would be, 50 above it; once the sweet is
    // taken, the label must come back.
    sweet.gfx.x = who.x;
    sweet.gfx.y = who.y - 50;
    level.run(10);
    EXPECT_EQ(who.critterStats->alpha, 0);
    sweet.taken = true;
    level.run(10);
    EXPECT_EQ(who.critterStats->alpha, 1);
}

TEST(looks, size_and_place_of_the_pictures_never_reach_the_rules) {
    const auto play = [](int zoomSteps, int speed) {
        test_level level(3);
        critter_Tower& ours = level.place(25, 20, 2, 33);
        for (int i = 0; i < zoomSteps; ++i)
            level.click(level.at("hs_zoom_out"));
        level.screen->change_Speed(speed);
        critter& enemy = level.add_Enemy(25, 5);
        // Fewer ticks at a higher speed, so that the battle gets equally far: 80 ticks at speed 1
        // or 20 at speed 4.
        level.run(80 / speed);
        EXPECT_LT(enemy.life, enemy.totalLife);
        EXPECT_EQ(ours.figure.scaleX > 1, zoomSteps > 0) << "small pictures grow";
        return std::tuple(enemy.life, enemy.x, enemy.get_Body().width, ours.get_Body().y, ours.life);
    };
    const auto near = play(0, 1);
    EXPECT_EQ(play(3, 1), near);
    EXPECT_EQ(play(0, 4), near);
}

TEST(looks, what_flies_goes_from_body_to_body_in_front_of_all) {
    // A bite stays where it has arrived until it closes.
    constexpr int bite = 13;
    test_level level(3);
    critter_Tower& ours = level.place(25, 20, 2, bite);
    for (int i = 0; i < 3; ++i)
        level.click(level.at("hs_zoom_out"));
    critter& enemy = level.add_Enemy(25, 5);
    enemy.stopped = 1;
    enemy.life = enemy.totalLife = 1000;
    // Kept far off for 20 ticks and then set 100 straight below ours, so that the flight is a
    // plain vertical line and x must not change.
    enemy.x = 1000;
    level.run(20);
    enemy.x = ours.x;
    enemy.y = ours.y + 100;
    const double from = ours.y + ours.figure.y;
    EXPECT_EQ(ours.figure.y, -20) << "the feet of ours stand on the spot";
    std::vector<double> way;
    // Ends with the first hit, or after 200 ticks if none comes, so that a missing shot fails the
    // test instead of hanging it.
    for (int i = 0; i < 200 && enemy.life == enemy.totalLife; ++i) {
        level.run(1);
        auto* shot = ours.find_Effect<effects_projectile>();
        if (!shot)
            continue;
        // A blow squashes its user, not its way.
        ours.take_Damage(nullptr, 1, nullptr, 1);
        const clip& flying = *shot->get_Gfx();
        EXPECT_EQ(flying.x, ours.x);
        EXPECT_GT(level.screen->get_BG()->get_Depth(flying), level.screen->get_BG()->get_Depth(enemy));
        way.push_back(flying.y);
    }
    ASSERT_GT(way.size(), 5);
    EXPECT_EQ(way.front(), from);
    // The first steps must be equally long, although the user is struck in every tick of the
    // flight.
    for (std::size_t i = 2; i < 5; ++i)
        EXPECT_NEAR(way[i] - way[i - 1], way[1] - way[0], 0.01);
    EXPECT_EQ(way.back(), enemy.y) << "who stands on no spot is seen where it is";
}

TEST(looks, every_blow_shows_its_number_and_a_pause_holds_them_all) {
    test_level level;
    critter_list heap;
    for (int i = 0; i < 40; ++i) {
        heap.push_back(&level.add_Enemy(25, 5));
        level.run(1);
    }
    account::SHOW_BATTLE_TEXT = true;
    for (critter* who : heap)
        who->take_Damage(nullptr, 1, nullptr, 1);
    level.key('P');
    // Twice as long as the 30 ticks that are enough for all numbers to vanish once the pause is
    // over.
    level.run(60);
    EXPECT_EQ(count_Numbers(*level.screen), 40);
    level.key('P');
    level.run(30);
    EXPECT_EQ(count_Numbers(*level.screen), 0);
}

TEST(looks, neighbours_are_found_across_cells_and_beyond_the_stage) {
    crowd all;
    int one = 0;
    int other = 0;
    all.add({60, 60, 10, 10}, &one);
    all.add({-500, 900, 20, 20}, &one);
    // The first box reaches to 70, so the two overlap between 68 and 70. The same box asked for by
    // its own owner is free, and one that begins at 71 no longer touches it.
    EXPECT_TRUE(all.is_Taken({68, 68, 30, 30}, &other));
    EXPECT_FALSE(all.is_Taken({68, 68, 30, 30}, &one));
    EXPECT_FALSE(all.is_Taken({71, 60, 30, 30}, &other));
    EXPECT_TRUE(all.is_Taken({-490, 910, 5, 5}, &other));
}

TEST(looks, only_a_sweet_that_a_foe_carries_off_is_mourned) {
    for (const bool isFriend : {false, true}) {
        test_level level;
        level.start();
        auto walker = test_level::new_Record(25, 5);
        if (isFriend)
            level.screen->add_Friendly_Critter_on_Path(std::move(walker), "p", 4);
        else
            level.screen->add_Enemy_Critter(std::move(walker), 1, "p", 4);
        // Gives up with false if no sweet is ever carried off, so the check after it cannot pass
        // for a friend who merely never arrived.
        ASSERT_TRUE(level.run_Until([&] { return level.screen->myBattle.candyCaptured(); }));
        EXPECT_EQ(is_Shown(level.game.root, "gfx_candy_lost"), !isFriend);
    }
}
