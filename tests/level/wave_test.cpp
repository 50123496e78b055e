/*
 * Checks how a wave script sends enemies into a level, ends the fight and rolls rare variants. Two
 * tests hand a script to the screen of a test level, start it and run it forward, then read the
 * battle, the interface and the story records. The third calls the roll directly and never starts
 * its level; the count of rare finds is static, so it is set back to zero at the end.
 */
#include "level/test_level.h"

#include <map>

#include <gmock/gmock.h>

namespace {

/// Sends one enemy in each of three waves, 100 updates apart, and opens its recipes to the test.
class short_Wave : public wave {
public:
    using wave::get_Starting_Moves;
    using wave::get_Value;
    using wave::wave;

    int get_Total_Waves() const override { return 3; }
    void defeated_Critter(const profile_critter&) override { ++gone; }

    int gone = 0;
    int shiny = 0;

protected:
    void do_Wave() override {
        // After the third wave currentWave is 4, so a further call sends nobody.
        if (currentWave > 3)
            return;
        myParent.add_Enemy_Critter(create_Critter_Profile());
        // A path that the map does not have puts nobody on the field.
        myParent.add_Enemy_Critter(create_Critter_Profile(), 1, "nowhere");
        // The first call raises 1 to 2, so the text moves on as soon as the enemy is sent; the
        // third raises 3 to 4 and finishes without a new countdown.
        if (++currentWave > 3) {
            wave_Finished();
            return;
        }
        update_Wave(currentWave);
        currentSetTime = 100;
    }
    std::unique_ptr<profile_critter> get_Critter_Profile(int, int, int) override {
        auto made = test_level::new_Record(25, 5);
        made->shiny = shiny;
        return made;
    }
};

} // namespace

TEST(wave, the_schedule_runs_by_updates_and_wins_when_all_are_gone) {
    test_level level;
    level.add_Party(1, 20);
    auto script = std::make_unique<short_Wave>(*level.screen);
    // Moving the pointer into the screen leaves the script itself where it is, so this reference
    // stays good.
    const short_Wave& running = *script;
    level.screen->script = std::move(script);
    level.screen->ends = true;
    level.start();
    const std::string& shown = level.screen->get_UI()->get_Text("waveInfo").text;
    EXPECT_EQ(shown, "Wave: 1/3");
    level.run(59);
    EXPECT_TRUE(level.screen->myBattle.get_Enemy_List().empty());
    level.run(1);
    ASSERT_EQ(level.screen->myBattle.get_Enemy_List().size(), 1U);
    EXPECT_EQ(shown, "Wave: 2/3");
    level.screen->change_Speed(4);
    // The last two waves are due 100 and 200 updates after the first, and 50 ticks at speed 4 make
    // just 200.
    level.run(50);
    EXPECT_TRUE(running.is_Finished());

    const gameObj_Screen* before = level.root->get_Screen();
    for (critter* enemy : level.screen->myBattle.get_Enemy_List())
        enemy->take_Damage(nullptr, enemy->totalLife, nullptr, 1);
    EXPECT_EQ(running.gone, 3);
    EXPECT_EQ(level.story.get_Level_Attempted(), 1);
    EXPECT_EQ(level.story.get_Level_Completed(), 0);
    level.run(1);
    EXPECT_EQ(level.story.get_Level_Completed(), 1) << "what is saved when the window closes now";
    // The last blow is seen for half a second, whatever the player does meanwhile.
    level.run(13);
    level.key(KEY_ESCAPE);
    level.click(level.at("hs_speed_up"));
    EXPECT_EQ(level.screen->get_Popup(), nullptr);
    EXPECT_EQ(level.root->get_Screen(), before);
    level.run(2);
    EXPECT_NE(level.root->get_Screen(), before);
}

TEST(wave, a_rare_variant_is_announced_and_can_be_caught_at_once) {
    test_level level;
    auto script = std::make_unique<short_Wave>(*level.screen);
    script->shiny = 9;
    level.screen->script = std::move(script);
    level.start();
    level.screen->change_Speed(4);
    // The first enemy comes after 60 updates, which are 15 ticks at speed 4.
    ASSERT_TRUE(level.run_Until([&] { return level.screen->get_Popup() != nullptr; }, 20));
    EXPECT_EQ(level.screen->get_Speed(), 1);
    EXPECT_TRUE(level.screen->myBattle.get_Enemy_List()[0]->weakened);
}

TEST(wave, elements_are_rare_and_capped_for_the_run) {
    test_level level;
    level.story.currentVersion = VERSION_SECOND;
    // Far enough below the cap that the 700 or so finds expected here cannot reach it.
    account::totalShiny = -100000;
    short_Wave script(*level.screen);
    std::map<int, int> found;
    constexpr int rolls = 600000;
    for (int i = 0; i < rolls; ++i) {
        profile_critter who;
        who.num = 25;
        script.get_Value(who);
        if (who.shiny != TYPE_NORMAL) {
            EXPECT_EQ(who.saveInfo.extra, 25 + who.shiny);
            ++found[who.shiny - 2];
        }
    }
    // Of 6000: 1 for the three rarest types together, 2 for the next three, 4 for the others.
    EXPECT_EQ(found.size(), 9U);
    // 600000 rolls are 100 times 6000, hence 100, 200 and 400, with margins of about three
    // standard deviations. The size is checked first because reading a missing key here would add
    // it.
    EXPECT_NEAR(found[STEEL] + found[DARK] + found[DRAGON], 100, 30);
    EXPECT_NEAR(found[FIRE] + found[FIGHT] + found[GHOST], 200, 45);
    EXPECT_NEAR(found[NORMAL] + found[POISON] + found[ROCK], 400, 60);

    account::totalShiny = 5;
    // At 7 finds in 6000 rolls, about 23 would turn up here without the cap.
    for (int i = 0; i < 20000; ++i) {
        profile_critter who;
        script.get_Value(who);
        ASSERT_EQ(who.shiny, TYPE_NORMAL);
    }
    account::totalShiny = 0;
}
