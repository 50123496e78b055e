/*
 * Runs the scenes of the story inside the real menus and checks which names give a scene, what is
 * heard, who is drawn and which screen comes next. The fixture installs an account with one story
 * profile, and the tests that play story scenes write the level into that profile before they ask
 * for a scene such as 4_end. Ticks move the scene on until it rests, and clicks on its buttons
 * take it further. Where sound matters, a recorder takes the place of the sound service
 * beforehand.
 */
#include "campaign/scene_level.h"
#include "menus/menu_game.h"
#include "platform/library.h"
#include "platform/svg_art.h"
#include "shell/messages.h"

#include <gmock/gmock.h>

namespace {

struct scenes : menu_game {
    scenes() {
        // The profile is looked up in the account, so slot 1 must be filled before playerProfile
        // is set.
        account::playerAccount = std::make_unique<account>("ada@home.example", "sweets", game->get_Main());
        account::playerAccount->set_Story_Profile(1, std::make_unique<profile_story>(1));
        account::playerProfile = account::playerAccount->get_Story_Profile(1);
    }
    // This body runs before the base takes the game down, so the account, which was made with the
    // main clip, goes first and is not carried into the next test.
    ~scenes() override { account::playerAccount.reset(); }
};

/// Notes what was played.
struct noted_sounds : sound_output {
    // Names are only added, in the order of play, so a test can compare the whole course or just
    // the last one.
    std::vector<std::string> heard;

    std::shared_ptr<sound_channel> play(const std::string& sound, int, double, double) override {
        heard.push_back(sound);
        return nullptr;
    }
    void stop_All() override {}
};

TEST_F(scenes, only_the_levels_of_the_story_have_scenes) {
    // These are numbers outside the story, a leading zero, a wrong capital, missing or surplus
    // parts, a minus sign and no name at all. Each has to give null rather than the nearest scene.
    for (const char* none : {"0_start", "99_start", "01_start", "1_Start", "1", "1_start_", "_end", "-1_end", ""})
        EXPECT_EQ(get_Movie_Scene(game->get_Main(), none), nullptr) << none;
}

TEST_F(scenes, leave_the_music_of_the_options_alone_until_the_first_has_played) {
    const auto sounds = std::make_shared<noted_sounds>();
    get_Services().sounds = sounds;
    ASSERT_TRUE(click("hs_options"));
    ASSERT_TRUE(click("back_butt"));
    change_Screen(game->get_Main(), get_Level_Select_Screen(game->get_Main()));
    ASSERT_TRUE(click("level_1"));
    ASSERT_EQ(get_Front_Name(), "popup_How_To_Select_Party");
    ASSERT_TRUE(click("butt_close"));
    ASSERT_TRUE(click("back_btn"));
    // The list must match entirely, so starting the music a second time on the way through the
    // menus would fail as surely as another sound.
    EXPECT_THAT(sounds->heard, testing::ElementsAre("music_intro"));
}

TEST_F(scenes, each_plays_through_to_its_end) {
    profile_story& story = *account::playerProfile;
    const auto sounds = std::make_shared<noted_sounds>();
    get_Services().sounds = sounds;
    for (int level = 1; level <= 19; ++level) {
        story.currentPlayingLevel = level;
        const std::string key = std::to_string(level) + "_end";
        change_Screen(game->get_Main(), get_Movie_Scene(game->get_Main(), key));
        // One clip may hold several scenes under labels. If it has a label for this one it must
        // stand there, and a clip without such a label passes.
        EXPECT_TRUE(!get_Front().has_Label(key) || get_Front().get_Label() == key) << "another scene of the same clip";
        const clip& end = get_Front().get_Clip("btn_end");
        EXPECT_TRUE(!end.has_Label(key) || end.get_Label() == key) << "the word of another scene";
        EXPECT_FALSE(get_Front().get_Clip("btn_skip").visible) << "the first time";
        const std::string scene = get_Front_Name();
        for (int ticks = 0; ticks < 1000 && get_Front_Name() == scene; ++ticks) {
            tick();
            // A button is tried only once the clip rests. The way on comes first, and the end is
            // clicked only when there is no next part to click.
            if (!get_Front().is_Playing() && !click("btn_next"))
                click("btn_end");
        }
        // Five levels share a chapter: level 5 gives 4 / 5 + 1 = 1, level 6 gives 2, and level 19
        // gives 18 / 5 + 1 = 4.
        ASSERT_EQ(get_Front_Name(), "bg_story_Chapter_" + std::to_string(std::min(level - 1, 18) / 5 + 1) + "_Select");
        EXPECT_EQ(sounds->heard.back(), "music_intro") << "the menus are not silent";
    }
}

TEST_F(scenes, everybody_who_fought_is_in_the_ending_once) {
    profile_story& story = *account::playerProfile;
    for (int level = 1; level <= 19; ++level) {
        SCOPED_TRACE(level);
        // Below level 11 the first two are both 172, from there on the second is 25. This covers a
        // first friend that has stayed small as well as one that has grown.
        const int grown = level < 11 ? 172 : 25;
        // The party holds plain pointers to critters that the list owns, so it is emptied before
        // they are destroyed.
        story.reset_Party_List();
        story.critterList.clear();
        for (const int species : {172, grown, 41, 41, 41, 41}) {
            auto one = std::make_unique<profile_critter>();
            one->num = species;
            // The pointer is taken before ownership moves on, and the size before adding is the
            // next free place, 0 to 5.
            story.partyList[story.critterList.size()] = one.get();
            story.add_Critter(std::move(one), false);
        }
        story.currentPlayingLevel = level;
        change_Screen(game->get_Main(), get_Movie_Scene(game->get_Main(), std::to_string(level) + "_end"));
        // The check is repeated at each rest of the scene, until there is no next part.
        for (bool isOver = false; !isOver;) {
            for (int ticks = 0; ticks < 100 && get_Front().is_Playing(); ++ticks)
                tick();
            std::vector<rect> drawn;
            std::vector<const node*> party;
            for (const node* one : get_Front().get_Children()) {
                if (!one->is_On_Frame() || !one->as_Clip() || !one->as_Clip()->get_Art())
                    continue;
                // A child named critter belongs to the drawing. One without a name but with the
                // art of a critter was put in for the party.
                if (one->name.starts_with("critter"))
                    drawn.push_back(one->get_Bounds());
                else if (one->name.empty() && one->as_Clip()->get_Art()->name.starts_with("critter_"))
                    party.push_back(one);
            }
            // The older one of the first two is the first friend, who is drawn, also where it has stayed small. The
            // first ending has room for four more.
            EXPECT_EQ(party.size(), level == 1 ? 4 : 5);
            for (const node* one : party) {
                // From level 11 on the first friend is the grown one or its drawing, so a 172
                // among the others would show it twice.
                EXPECT_TRUE(level < 11 || one->as_Clip()->get_Art()->name != "critter_172");
                for (const rect& other : drawn) {
                    // A figure whose lower edge lies above 316 is in the background and may be
                    // covered: y = 200 with height 100 ends at 300. Beside any other the party
                    // member must stand clear to the left or right.
                    const bool isBehind = other.y + other.height < 316;
                    EXPECT_TRUE(isBehind || one->x < other.x || one->x > other.x + other.width)
                        << "at " << one->x << " one stands on another";
                }
            }
            // The click both moves the scene on and tells whether there was anything left.
            isOver = !click("btn_next");
        }
    }
}

TEST_F(scenes, each_label_acts_once_even_where_the_scene_rests) {
    const auto sounds = std::make_shared<noted_sounds>();
    get_Services().sounds = sounds;
    // The maker below captures nothing, so it can reach the art only if this is static.
    static std::shared_ptr<const clip_art> art;
    std::vector<std::string> faults;
    art = read_Svg_Clip("test_scene",
                        R"(<svg xmlns="http://www.w3.org/2000/svg" data-frames="6" data-stops="3"
                            data-labels="cry172:1 cry019:3 attackSpark:6"><g data-name="btn_skip"/></svg>)",
                        faults);
    library::get().add_Maker([](std::string_view name) { return name == "test_scene" ? art : nullptr; });
    change_Screen(game->get_Main(), std::make_unique<scene_level_ending>(&game->get_Main(), "test_scene"));
    // Ten ticks lead to the stop on frame 3 and leave the clip there for several more. The label
    // of that frame must still sound only once.
    for (int i = 0; i < 10; ++i)
        tick();
    EXPECT_THAT(sounds->heard, testing::ElementsAre("cry_172", "cry_019"));
    get_Front().play();
    // Twenty ticks are more than the three remaining frames need, so a label that acted again at
    // the end would show up in the list.
    for (int i = 0; i < 20; ++i)
        tick();
    EXPECT_THAT(sounds->heard, testing::ElementsAre("cry_172", "cry_019", "sound_spark"));
}

TEST_F(scenes, who_knows_a_scene_can_skip_it) {
    account::playerProfile->currentPlayingLevel = 2;
    // The level counts as attempted but not as won. That is enough for skipping its beginning, not
    // its ending.
    account::playerProfile->set_Level_Attempted(2);
    change_Screen(game->get_Main(), get_Movie_Scene(game->get_Main(), "2_end"));
    EXPECT_FALSE(click("btn_skip")) << "attempted, but not won";
    change_Screen(game->get_Main(), get_Movie_Scene(game->get_Main(), "2_start"));
    EXPECT_TRUE(get_Front().get_Clip("btn_skip").visible);
}

} // namespace
