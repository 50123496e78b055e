#include "battle/battle_text.h"
#include "battle/movement.h"
#include "level/crowd.h"
#include "level/test_level.h"
#include "platform/text_field.h"

#include <gmock/gmock.h>

namespace {

int count_Shown(const std::vector<critter*>& all, clip* (*get)(const critter&)) {
    return static_cast<int>(std::ranges::count_if(all, [&](const critter* who) { return get(*who)->alpha > 0; }));
}

/// The colours of the numbers that are seen, over the map and over the panels.
std::vector<rgb> get_Numbers(const node& shown) {
    const auto* inner = dynamic_cast<const clip*>(&shown);
    if (!inner || !inner->visible)
        return {};
    const bool isNumber = dynamic_cast<const path_effect_simple_text*>(inner);
    std::vector<rgb> found;
    for (const node* child : inner->get_Children()) {
        if (const auto* drawn = dynamic_cast<const clip*>(child); isNumber && drawn) {
            found.push_back(dynamic_cast<const text_field&>(*drawn->get_Children().front()).style.colour);
            continue;
        }
        const std::vector<rgb> more = get_Numbers(*child);
        found.insert(found.end(), more.begin(), more.end());
    }
    return found;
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
    weak.take_Damage(&weak, weak.life - 1, nullptr, 1);
    ASSERT_TRUE(weak.weakened);
    level.run(10);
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
    EXPECT_LE(badge.get_Stage_Bounds().bottom(), enemy.critterStats->get_Stage_Bounds().y);
}

TEST(looks, size_and_place_of_the_pictures_never_reach_the_rules) {
    const auto play = [](int zoomSteps, int speed) {
        test_level level(3);
        critter_Tower& ours = level.place(25, 20, 2, 33);
        for (int i = 0; i < zoomSteps; ++i)
            level.click(level.at("hs_zoom_out"));
        level.screen->change_Speed(speed);
        critter& enemy = level.add_Enemy(25, 5);
        level.run(80 / speed);
        EXPECT_LT(enemy.life, enemy.totalLife);
        EXPECT_EQ(ours.figure.scaleX > 1, zoomSteps > 0) << "small pictures grow";
        return std::tuple(enemy.life, enemy.x, enemy.get_Body().width, ours.get_Body().y, ours.life);
    };
    const auto near = play(0, 1);
    EXPECT_EQ(play(3, 1), near);
    EXPECT_EQ(play(0, 4), near);
}

TEST(looks, numbers_last_as_long_at_every_speed_and_under_dialogs) {
    for (const int speed : {1, 4}) {
        for (const bool underDialog : {false, true}) {
            SCOPED_TRACE(testing::Message() << speed << underDialog);
            test_level level;
            critter& enemy = level.add_Enemy(25, 5);
            level.screen->change_Speed(speed);
            account::SHOW_BATTLE_TEXT = true;
            enemy.take_Damage(nullptr, 5, nullptr, 1);
            if (underDialog)
                level.click(level.at("hs_menu"));
            int ticks = 0;
            for (int i = 0; i < 60; ++i) {
                level.run(1);
                ticks += !get_Numbers(*level.screen).empty();
            }
            EXPECT_EQ(ticks, 17);
        }
    }
}

TEST(looks, a_heap_under_fire_is_not_buried_in_numbers) {
    test_level level;
    critter_list heap;
    for (int i = 0; i < 40; ++i) {
        heap.push_back(&level.add_Enemy(25, 5));
        level.run(1);
    }
    account::SHOW_BATTLE_TEXT = true;
    for (critter* who : heap)
        who->take_Damage(nullptr, 1, nullptr, 1);
    level.run(2);
    // They stand within 160 pixels.
    EXPECT_LE(get_Numbers(*level.screen).size(), 6);
    heap[20]->take_Damage(nullptr, 1, nullptr, 1, nullptr, true);
    level.run(2);
    EXPECT_THAT(get_Numbers(*level.screen), testing::Contains(0xFFFF00)) << "a critical blow is always told";
}

TEST(looks, what_keeps_coming_in_adds_up) {
    test_level level;
    critter_Tower& ours = level.place(25, 20, 2);
    account::SHOW_BATTLE_TEXT = true;
    ours.show_Battle_Text("+12xp", 25, 0x0099FF, true);
    level.run(2);
    ours.show_Battle_Text("+30xp", 25, 0x0099FF, true);
    level.run(2);
    // One over the critter, one over its panel.
    EXPECT_EQ(get_Numbers(*level.screen).size(), 2);
}

TEST(looks, neighbours_are_found_across_cells_and_beyond_the_stage) {
    crowd all;
    int one = 0;
    int other = 0;
    all.add({60, 60, 10, 10}, &one);
    all.add({-500, 900, 20, 20}, &one);
    EXPECT_TRUE(all.is_Taken({68, 68, 30, 30}, &other));
    EXPECT_FALSE(all.is_Taken({68, 68, 30, 30}, &one));
    EXPECT_FALSE(all.is_Taken({71, 60, 30, 30}, &other));
    EXPECT_TRUE(all.is_Taken({-490, 910, 5, 5}, &other));
}
