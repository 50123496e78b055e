/*
 * Checks what surrounds a battle: the opening dialog, an opposing trainer, the people on the map
 * and the clock. Each test swaps in its own level class with use, which has to come before start
 * hands the screen to the root. trainer_Level sets up a rival with three critters and a wave that
 * brings nobody, so whoever appears was sent by the trainer.
 */
#include "battle/held_item.h"
#include "level/test_level.h"

#include <gmock/gmock.h>

namespace {

/// Nobody comes by himself: the trainer says when it is over.
struct quiet_Wave : wave {
    using wave::wave;

protected:
    std::unique_ptr<profile_critter> get_Critter_Profile(int, int, int) override { return nullptr; }
};

/// A level with people, a trainer with three critters and the hour of the day.
struct trainer_Level : level_Under_Test {
    using level_Under_Test::level_Under_Test;

    // Not owned: it is noted just before add_NPC_Trainer takes the trainer over, and is null until
    // the level has set up its people.
    npcTrainer* rival = nullptr;

protected:
    void init_NPCTrainers() override {
        whichTrainer = 9;
        change_Trainer();
        change_Trainer3();
        showTwoTrainers(false);
        std::vector<std::unique_ptr<profile_critter>> records;
        for (int i = 0; i < 3; ++i)
            records.push_back(test_level::new_Record(25 + i, 5));
        auto made = std::make_unique<npcTrainer>(9, true, *this, std::move(records));
        rival = made.get();
        add_NPC_Trainer(std::move(made));
    }
    // Replaces the override that hands out script, so a script set on this level has no effect.
    std::unique_ptr<wave> get_Level_Wave() override { return std::make_unique<quiet_Wave>(*this); }
    bool showTime() const override { return true; }
};

/// A word of welcome; the level begins when it has been read.
struct greeting : popup_Default {
    explicit greeting(screen_Level& level) : popup_Default("Welcome!", level), greeted(level) {}

    screen_Level& greeted;

    // The base class takes this dialog down first, then start_Level puts up the countdown. Without
    // that second call, reading the greeting would not begin the level.
    void remove_Me() override {
        popup_Default::remove_Me();
        greeted.start_Level();
    }
};

struct greeting_Level : level_Under_Test {
    using level_Under_Test::level_Under_Test;

protected:
    std::unique_ptr<screen_Popup> get_Intro_Popup() override { return std::make_unique<greeting>(*this); }
};

} // namespace

TEST(intro, comes_before_the_countdown) {
    test_level level;
    auto& screen = level.use<greeting_Level>();
    // start ticks up to 300 times but clicks nothing, so the greeting is still open afterwards.
    level.start();
    ASSERT_TRUE(screen.get_Popup()) << "nobody has read it yet";
    EXPECT_EQ(screen.get_Popup()->get_BG()->get_Text("popUp").text, "Welcome!");
    level.click({400, 240});
    ASSERT_TRUE(screen.get_Popup());
    EXPECT_EQ(screen.get_Popup()->get_BG()->get_Art()->name, "ready_go");
    EXPECT_TRUE(level.run_Until([&] { return screen.is_Level_Playing(); }, 200));
}

TEST(trainer, sends_one_after_the_other_and_ends_the_wave_with_the_last) {
    test_level level;
    auto& screen = level.use<trainer_Level>();
    level.start();
    const auto get_Numbers = [&] {
        std::vector<int> numbers;
        for (const critter* who : screen.myBattle.get_Enemy_List())
            numbers.push_back(who->myProfile.num);
        return numbers;
    };
    const auto fell_One = [&] {
        critter& who = *screen.myBattle.get_Enemy_List().front();
        who.take_Damage(nullptr, who.totalLife, nullptr, 1);
    };
    EXPECT_EQ(screen.rival->get_CritterList().size(), 3U);
    // The first critter comes on the 37th tick after the countdown, and nobody follows while it
    // stands.
    level.run(36);
    EXPECT_THAT(get_Numbers(), testing::IsEmpty());
    level.run(1);
    EXPECT_THAT(get_Numbers(), testing::ElementsAre(25));
    level.run(37);
    EXPECT_THAT(get_Numbers(), testing::ElementsAre(25)) << "one at a time";
    fell_One();
    level.run(37);
    EXPECT_THAT(get_Numbers(), testing::ElementsAre(26));
    // One that is caught leaves room as well.
    screen.capture_Critter(*screen.myBattle.get_Enemy_List().front());
    screen.remove_Popup();
    // After a catch the next one comes on the 73rd tick.
    level.run(72);
    EXPECT_THAT(get_Numbers(), testing::IsEmpty()) << "a pause after each change";
    level.run(1);
    EXPECT_THAT(get_Numbers(), testing::ElementsAre(27));
    fell_One();
    EXPECT_TRUE(screen.rival->all_Critter_Fainted());
    EXPECT_FALSE(screen.get_Wave()->is_Finished());
    // All three are out of the fight at once, yet the wave is finished only some ticks later,
    // within these 73.
    level.run(73);
    EXPECT_TRUE(screen.get_Wave()->is_Finished());
    level.run(200);
    EXPECT_THAT(get_Numbers(), testing::IsEmpty());
}

TEST(people, stand_on_the_first_of_their_places_on_the_map) {
    test_level level;
    auto& screen = level.use<trainer_Level>();
    level.start();
    const auto get_Place = [&](const char* name) { return screen.get_BG()->find_Clip(name); };
    // The map has two places for the first trainer, and the single one stands in for both now.
    EXPECT_EQ(get_Place("trainer_Stand_left")->get_Children().size(), 1U);
    EXPECT_EQ(get_Place("trainer_Stand_front")->get_Children().size(), 0U);
    EXPECT_FALSE(get_Place("trainer_Stand_left")->visible);
    EXPECT_TRUE(get_Place("trainer3_Walk_left")->visible);
    // Without an argument this brings back the pair and hides the single trainer, the reverse of
    // the false in init_NPCTrainers.
    screen.showTwoTrainers();
    EXPECT_TRUE(get_Place("trainer_Stand_left")->visible);
    EXPECT_FALSE(get_Place("trainer3_Walk_left")->visible);
    screen.changeAvatar();
    EXPECT_TRUE(get_Place("avatar_Stand_back")->get_Children().empty()) << "nobody is chosen";
}

TEST(time_of_day, is_shown_in_words) {
    test_level level;
    auto& screen = level.use<trainer_Level>();
    level.story.set_Time(180);
    level.start();
    EXPECT_EQ(screen.get_UI()->get_Text("timeInfo").text, "Time: 9PM Night");
    // Ten units make an hour, counted from 3AM at 0: 69 holds 6 whole hours, which gives 9AM, and
    // 210 holds 21, which gives 12AM. The word changes at 70 and at 180, so 69 and 179 test the
    // last value before each change.
    for (const auto& [time, text] : std::map<int, std::string>{{0, "3AM Morning"},
                                                               {69, "9AM Morning"},
                                                               {70, "10AM Day"},
                                                               {90, "12PM Day"},
                                                               {179, "8PM Day"},
                                                               {210, "12AM Night"}}) {
        level.story.set_Time(time);
        EXPECT_EQ(screen.get_Current_Time_Formatted(), text);
    }
}
