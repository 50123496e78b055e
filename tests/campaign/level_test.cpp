/*
 * Tests the campaign on three kinds of ground. guest_List takes the place of a level, so that a
 * wave can run through its whole schedule against a simple counter. test_level builds real levels
 * through the root, and lose_Level ticks one of them until the dialog of defeat appears.
 * throwing_Field puts a thrower on the map of a real level without that level's own course, to try
 * single attacks against its spots. The expected times and counts follow from the wave schedules
 * and change with them.
 */
#include "attacks/practice.h"
#include "campaign/level_utility.h"
#include "campaign/wave_utility.h"
#include "field/field_object.h"
#include "level/popups_lost.h"
#include "level/test_level.h"
#include "records/finder_critter_info.h"

#include <gmock/gmock.h>

namespace {

/// Lets a wave run without a map: it notes who comes, and when.
class guest_List : public _waves_enabled, public _obj {
public:
    // This runs after the members are built, so the account ends up with this story whatever the
    // building of quiet did to it. The pointer is global: two guest lists at once would take it
    // from each other.
    guest_List() { account::playerProfile = &story; }
    // The body runs before story is destroyed, so the account is not left pointing at a dead
    // profile.
    ~guest_List() override { account::playerProfile = nullptr; }

    // Keeps the record and makes no critter, hence the null. times and guests grow together, so
    // the same index in both means the same guest. Friendly critters are dropped below and do not
    // count.
    critter* add_Enemy_Critter(std::unique_ptr<profile_critter> who, double, const std::string&, int) override {
        EXPECT_EQ(who->reward, 0);
        times.push_back(time);
        guests.push_back(std::move(who));
        return nullptr;
    }
    critter* add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter>, const std::string&, int, double) override {
        return nullptr;
    }
    void update_Wave_Info(int current, int total) override { shown.emplace_back(current, total); }
    void show_Shiny_Popup(const profile_critter&) override {}
    std::string get_Current_Time_Name() const override { return "day"; }
    _obj& get_Bus() override { return *this; }
    bool send_Message(message&) override { return false; }
    _obj* get_Parent() const override { return nullptr; }
    void init() override {}
    void run() override {}

    void play(wave& script) {
        script.start_Wave();
        // Counting starts at 1, so a guest sent in the sixtieth run is noted at 60. The upper
        // limit ends a wave that would never finish; the latest guest expected in these tests
        // comes at 19530.
        for (time = 1; !script.is_Finished() && time < 100000; ++time)
            script.run();
    }

    test_level quiet;
    profile_story story{1};
    int time = 0;
    std::vector<int> times;
    std::vector<std::unique_ptr<profile_critter>> guests;
    std::vector<std::pair<int, int>> shown;
};

/// Nobody lifts a finger until that level is lost; the dialog that says so, or none.
clip* lose_Level(test_level& run, int number) {
    // get_Level is given just the root and finds the number in the story, so it has to be set
    // before.
    run.story.currentPlayingLevel = number;
    change_Screen(*run.root, levelUtility::get_Level(run.root.get()));
    const gameObj_Screen* const level = run.root->get_Screen();
    // Gives up with null after 4000 ticks, or when another screen has replaced the level. The clip
    // returned on defeat belongs to the popup and is of use just as long as that is there.
    for (int tick = 0; tick < 4000 && run.root->get_Screen() == level; ++tick) {
        run.game.tick();
        if (level->get_Popup() && level->get_Popup()->get_BG()->get_Art()->name == "popup_Lost")
            return level->get_Popup()->get_BG();
    }
    return nullptr;
}

} // namespace

TEST(campaign, story_waves_come_at_their_times) {
    guest_List level;
    level.story.currentPlayingLevel = 2;
    level.play(*waveUtility::get_Wave(level));
    // Ten guests: 100 apart at first, with a longer gap of 200 before the third and the sixth, and
    // 70 apart from then on.
    EXPECT_THAT(level.times, testing::ElementsAre(60, 160, 360, 460, 560, 760, 830, 900, 970, 1040));
    EXPECT_THAT(level.shown, testing::ElementsAre(std::pair(1, 3), std::pair(2, 3), std::pair(3, 3)));
    EXPECT_EQ(level.guests[8]->num, 41);
    const profile_critter& last = *level.guests[9];
    EXPECT_EQ(last.num, 74);
    EXPECT_EQ(last.moveSelected, 2);
    EXPECT_EQ(last.base_HP, 240);
}

TEST(campaign, schedules_send_all_of_them_in_time) {
    constexpr struct {
        int level;
        bool isSecret;
        std::size_t guests;
        int last;
    } cases[] = {
        {3, false, 51, 3650},    {5, false, 73, 4145},    {5, true, 153, 8995},    {6, false, 300, 11930},
        {8, false, 1, 60},       {10, false, 3, 60},      {11, false, 400, 19530}, {11, true, 400, 19530},
        {13, false, 128, 18580}, {14, false, 800, 19530}, {15, false, 101, 1075},  {17, false, 161, 2380},
        {19, false, 102, 14160}, {99, false, 10, 1040},   {3, true, 10, 1040},
    };
    // Level 99 and the secret wave of level 3 give 10 guests with the last at 1040, the same
    // figures as level 2 in the test above.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.level);
        // A new list for each case, so that guests and times start empty.
        guest_List level;
        level.story.currentPlayingLevel = c.level;
        level.play(*(c.isSecret ? waveUtility::get_Secret_Wave(level) : waveUtility::get_Wave(level)));
        EXPECT_EQ(level.guests.size(), c.guests);
        EXPECT_EQ(level.times.back(), c.last);
    }
}

TEST(campaign, training_sends_four_hundred_wild_ones) {
    guest_List level;
    level.story.currentPlayingLevel = 1;
    level.story.playingTrainingLevel = true;
    level.play(*waveUtility::get_Wave(level));
    ASSERT_EQ(level.guests.size(), 400U);
    // The 400 guests in 40 waves make ten to a wave. The last wave begins 39 * 490 after the
    // first, at 19170, and its last guest comes 360 later, at 19530.
    EXPECT_EQ(level.times.back(), 60 + 490 * 39 + 360);
    EXPECT_EQ(level.shown.size(), 40U);
    for (const auto& guest : level.guests) {
        EXPECT_THAT(guest->num, testing::AnyOf(16, 19, 29, 32));
        EXPECT_THAT(guest->get_Level(), testing::AllOf(testing::Ge(6), testing::Le(12)));
        EXPECT_TRUE(guest->freeRoam);
    }
}

TEST(campaign, the_root_builds_the_level_of_the_story) {
    test_level run;
    const auto get_Map = [&](int number, bool training) {
        run.story.currentPlayingLevel = number;
        run.story.playingTrainingLevel = training;
        const auto level = levelUtility::get_Level(run.root.get());
        // The qualified name calls the base's init alone and not an override. That is enough to
        // get the background, which is all this test looks at.
        level->gameObj_Screen::init();
        // The lambda returns a copy of the name, so it outlives the level that is destroyed here.
        return level->get_BG()->get_Art()->name;
    };
    EXPECT_EQ(get_Map(2, false), "gfx_level_2_bg");
    // Building a level also sets the time of the story. It has to be checked before the next call
    // of get_Map, which sets it anew.
    EXPECT_EQ(run.story.currentTime, 180);
    EXPECT_EQ(get_Map(1, true), "gfx_level_training_1_bg");
    EXPECT_EQ(run.story.currentTime, 100);
    // Numbers without a level of their own fall back to the first: 0 and 99 to level 1, training 9
    // to training 1.
    EXPECT_EQ(get_Map(0, false), "gfx_level_1_bg");
    EXPECT_EQ(get_Map(99, false), "gfx_level_1_bg");
    EXPECT_EQ(get_Map(9, true), "gfx_level_training_1_bg");
}

TEST(campaign, the_baker_is_not_safe_without_friends) {
    test_level run;
    // No party is added, so nothing may save the level within the 4000 ticks.
    EXPECT_TRUE(lose_Level(run, 4));
}

TEST(campaign, whoever_loses_to_a_secret_wave_hears_that_it_was_one) {
    test_level run;
    utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
    profile_critter& who = run.add_Party(19, 5);
    // The first lesson of the level still waits for the first defeat by its own wave.
    for (const auto& [variant, lesson] : {std::pair{2 + GROUND, "secret wave"}, {0, "ball of yarn"}}) {
        // Just this value differs between the two rounds, and it decides which wave comes. Both
        // rounds share one run, and the secret one must come first to show that it leaves the
        // level's own lesson unused.
        who.shiny = variant;
        clip* const dialog = lose_Level(run, 2);
        ASSERT_TRUE(dialog);
        EXPECT_THAT(dialog->get_Text("actual/lesson").text, testing::HasSubstr(lesson));
    }
}

TEST(campaign, a_defeat_teaches_what_is_still_to_be_done) {
    const struct {
        // What the members already know decides the lesson: on level 5 a single member with attack
        // 139 still brings up Mud Pie, while two of them move it on to the cushion.
        int level;
        std::vector<int> lit;
        const char* lesson;
    } cases[] = {{5, {1, 1, 1, 1, 139}, "Mud Pie"}, {5, {1, 1, 1, 139, 139}, "cushion"}, {19, {1, 1, 37}, "Wash Over"}};
    for (const auto& c : cases) {
        test_level run;
        for (const int attack : c.lit)
            run.add_Party(19, 5).move1 = attack;
        run.story.currentPlayingLevel = c.level;
        const auto level = levelUtility::get_Level(run.root.get());
        // The level is set up by hand and the dialog added directly, so no defeat has to be played
        // out.
        level->init();
        level->add_Popup(std::make_unique<popups_Lost>(*level));
        const std::string& lesson = level->get_Popup()->get_BG()->get_Text("actual/lesson").text;
        EXPECT_THAT(lesson, testing::HasSubstr(c.lesson)) << c.level;
    }
}

/// The map of a level, on which somebody stands and throws.
class throwing_Field : public practice {
public:
    throwing_Field(const char* mapName, int candies, double size, const std::string& path) : map(new_Clip(mapName)) {
        // The path named by the caller belongs to the map, so the map has to be read before the
        // thrower can enter on it.
        init_Map(*map, front, candies);
        auto record = std::make_unique<profile_critter>(new_Record());
        record->stayInPlace = true;
        thrower = add_Enemy_Critter(std::move(record), size, path);
    }

    critter* thrower;

private:
    std::unique_ptr<clip> map;
    clip front;
};

TEST(campaign, the_ball_in_the_harbour_takes_any_sweet_but_stops_at_a_bubble_before_it) {
    throwing_Field field("gfx_level_7_bg", 7, 2, "1");
    // The helper is there to use attack 698 and stands far off; the guard is the one that is moved
    // from spot to spot.
    critter& helper = field.add_Tower(0, -1000);
    critter& guard = field.add_Tower();
    for (const candy* aim : field.candyList) {
        SCOPED_TRACE(std::to_string(aim->gfx.x) + ", " + std::to_string(aim->gfx.y));
        int kept = 0;
        for (const auto& place : field.get_Spot_List()) {
            // All candies but the aim are marked as gone, which leaves the ball a single one to go
            // for. The same line frees the aim again after the throw before.
            for (candy* one : field.candyList)
                one->taken = one->captured = one != aim;
            field.put_In_Spot(guard, *place);
            // Has to come before the throw, so that it is already there when the ball sets out.
            attack_Utility::get_Attack(698, &helper)->do_Attack(nullptr);
            attack_Utility::get_Attack(697, field.thrower)->do_Attack(nullptr);
            field.run_Until([&] { return field.pathEffectList.empty(); });
            kept += !aim->captured;
        }
        // Strictly between none and all: from at least one spot the candy is kept, and from at
        // least one it is lost.
        EXPECT_THAT(kept, testing::AllOf(testing::Gt(0), testing::Lt(std::ssize(field.get_Spot_List()))));
    }
}

TEST(campaign, stones_on_the_running_track_leave_time_to_step_aside_and_miss_whoever_did) {
    throwing_Field field("gfx_level_8_bg", 1, 1, "p");
    field.teach(*field.thrower, 699);
    critter& runner = field.add_Tower();
    // As broad as the broadest that are caught before.
    runner.myGfx->scaleX = 75 / runner.get_Body().width;
    runner.myGfx->scaleY = 50 / runner.get_Body().height;
    // The goal is compared exactly, so a spot counts as marked just while a stone aimed at its
    // very position is on the list. Other path effects are skipped by the cast.
    const auto is_Marked = [&field](const spot& place) {
        return std::ranges::any_of(field.pathEffectList, [&place](const path_effect* one) {
            const auto* stone = dynamic_cast<const path_effect_object*>(one);
            return stone && stone->goal.x == place.gfx.x && stone->goal.y == place.gfx.y;
        });
    };
    for (const auto& from : field.get_Spot_List()) {
        for (const auto& to : field.get_Spot_List()) {
            SCOPED_TRACE(std::to_string(from->get_Spot_Number()) + " to " + std::to_string(to->get_Spot_Number()));
            // Full life for each pair, so that harm in one round does not show up in the next.
            runner.totalLife = runner.life = 1000;
            field.put_In_Spot(runner, *from);
            ASSERT_TRUE(field.run_Until([&] { return is_Marked(*from); }));
            // More than a second: the eye, the way of the hand, and some doubt.
            field.run(40);
            EXPECT_EQ(runner.life, 1000);
            // Stepping onto another marked spot would be no escape, so the runner leaves the field
            // instead. This also covers the pairs in which both spots are the same.
            if (is_Marked(*to))
                field.remove_Tower_From_Level(runner);
            else
                field.put_In_Spot(runner, *to);
            // The last check has to wait until the stones are gone, or one still in the air could
            // strike after it.
            field.run_Until([&] { return field.pathEffectList.empty(); });
            EXPECT_EQ(runner.life, 1000);
        }
    }
}
