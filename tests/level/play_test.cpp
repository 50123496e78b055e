#include "level/test_level.h"

#include <gmock/gmock.h>

TEST(play, an_enemy_carries_the_candy_off_and_the_level_is_lost) {
    test_level level(7);
    level.add_Party(1, 5);
    level.screen->ends = true;
    critter& enemy = level.add_Enemy(25, 5);
    EXPECT_TRUE(level.run_Until([&] { return enemy.myCandy != nullptr; }, 200));
    EXPECT_FALSE(level.screen->myBattle.candyCaptured());
    EXPECT_TRUE(level.run_Until([&] { return level.screen->myBattle.candyCaptured(); }, 200));
    EXPECT_TRUE(level.screen->myBattle.get_Enemy_List().empty());
    level.run(2);
    ASSERT_TRUE(level.screen->get_Popup());
    EXPECT_EQ(level.screen->get_Popup()->get_BG()->get_Art()->name, "popup_Lost");
}
