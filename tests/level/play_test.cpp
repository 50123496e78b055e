/*
 * Plays whole levels through test_level up to their end dialog, one with a party and one without.
 * Both set ends before playing, because level_Under_Test otherwise answers that the battle goes
 * on.
 */
#include "level/test_level.h"

#include <gmock/gmock.h>

TEST(play, an_enemy_carries_the_candy_off_and_the_level_is_lost) {
    test_level level(7);
    level.add_Party(1, 5);
    level.screen->ends = true;
    critter& enemy = level.add_Enemy(25, 5);
    EXPECT_TRUE(level.run_Until([&] { return enemy.myCandy != nullptr; }, 200));
    // The candy counts as captured only once it has been carried away, not when the enemy picks it
    // up.
    EXPECT_FALSE(level.screen->myBattle.candyCaptured());
    EXPECT_TRUE(level.run_Until([&] { return level.screen->myBattle.candyCaptured(); }, 200));
    EXPECT_TRUE(level.screen->myBattle.get_Enemy_List().empty());
    level.run(2);
    ASSERT_TRUE(level.screen->get_Popup());
    EXPECT_EQ(level.screen->get_Popup()->get_BG()->get_Art()->name, "popup_Lost");
}

TEST(play, who_brings_nobody_hears_so_and_keeps_the_lesson_for_later) {
    test_level level(7);
    level.start();
    level.screen->ends = true;
    ASSERT_TRUE(level.run_Until([&] { return level.screen->get_Popup() != nullptr; }, 200));
    clip& dialog = *level.screen->get_Popup()->get_BG();
    EXPECT_THAT(dialog.get_Text("actual/lesson").text, testing::StartsWith("Nobody came along"));
    EXPECT_EQ(level.story.defeats, 0);
}
