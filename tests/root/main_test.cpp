#include "platform/services.h"
#include "records/account.h"
#include "root/main.h"
#include "shell/messages.h"

#include <cmath>

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

/// Notes what is played and stopped.
struct noted_sounds : sound_output {
    // This channel says that it is not playing, so the test of a repeated song cannot pass by
    // asking the channel.
    struct silence : sound_channel {
        void stop() override {}
        void set_Volume(double) override {}
        double get_Position() const override { return 0; }
        bool is_Playing() const override { return false; }
    };
    std::shared_ptr<sound_channel> play(const std::string& sound, int, double volume, double) override {
        // The volume is noted in whole percent. Rounding matters, since a product such as 0.29 *
        // 100 may fall just below its whole number and would be cut to 28.
        heard.push_back(sound + " " + std::to_string(std::lround(volume * 100)));
        return std::make_shared<silence>();
    }
    void stop_All() override { heard.push_back("silence"); }
    std::vector<std::string> heard;
};

struct noted_settings : settings_store {
    std::optional<value> get(const std::string& key) const override {
        const auto found = values.find(key);
        // A missing key gives nullopt and not a default, which lets the game tell an option that
        // was never stored from one stored as 0.
        return found == values.end() ? std::nullopt : std::optional(found->second);
    }
    void set(const std::string& key, const value& what) override { values[key] = what; }
    void flush() override { ++flushes; }
    std::map<std::string, value> values;
    int flushes = 0;
};

struct main_objects : testing::Test {
    main_objects() {
        get_Services() = services();
        get_Services().sounds = sounds;
        get_Services().settings = settings;
        // Both volumes are static and init may overwrite them: the options test leaves the music
        // at 0, which would spoil "music_intro 30" in others.
        account::MUSIC_VOLUME = 0.3;
        account::EFFECTS_VOLUME = 0.5;
        theStage.root.add_Child(game);
    }
    void click(point at) {
        theStage.mouse_Down(at);
        theStage.mouse_Up(at);
    }

    std::shared_ptr<noted_sounds> sounds = std::make_shared<noted_sounds>();
    std::shared_ptr<noted_settings> settings = std::make_shared<noted_settings>();
    stage theStage;
    // Declared after the stage it is added to, the game is destroyed before it.
    kova3_main_web game;
};

TEST_F(main_objects, a_splash_of_five_seconds_comes_before_the_title_of_the_special_edition) {
    game.init(theStage, "hacked1");
    EXPECT_EQ(get_Sponsor(game.get_Main()), "hacked");
    EXPECT_EQ(get_Original_Sponsor(game.get_Main()), "hacked1");
    const gameObj_Screen* splash = game.get_Main().get_Screen();
    // Five seconds are 150 ticks, 30 to a second. The splash still stands after the last of them,
    // and tick 151 replaces it and starts the music.
    for (int tick = 0; tick < 150; ++tick)
        theStage.tick();
    EXPECT_EQ(game.get_Main().get_Screen(), splash);
    EXPECT_TRUE(sounds->heard.empty());
    theStage.tick();
    EXPECT_NE(game.get_Main().get_Screen(), splash);
    EXPECT_THAT(sounds->heard, ElementsAre("silence", "music_intro 30"));
}

TEST_F(main_objects, keeps_the_options_that_are_there_and_writes_the_others_once) {
    // Zero is a stored choice like any other and must not be taken for a missing one. The two
    // missing options are written with one flush, and the second init finds everything there.
    settings->values["MusicVolume"] = 0.0;
    game.init(theStage);
    EXPECT_EQ(account::MUSIC_VOLUME, 0);
    EXPECT_EQ(settings->values["EffectVolume"], settings_store::value(0.5));
    EXPECT_EQ(settings->values["ShowBattleText"], settings_store::value(true));
    EXPECT_EQ(settings->flushes, 1);
    game.init(theStage);
    EXPECT_EQ(settings->flushes, 1);
}

TEST_F(main_objects, plays_one_map_song_at_a_time_and_forgets_it_with_all_sound) {
    game.init(theStage);
    sounds->heard.clear();
    class main& root = game.get_Main();
    play_Sound(root, "music_intro", "map_intro");
    EXPECT_TRUE(sounds->heard.empty()) << "it plays already";
    play_Sound(root, "levelUpSound", "levelUp", SOUND_EFFECT_TYPE);
    play_Sound(root, "cry_001", "cry", 7);
    play_Sound(root, "", "map_intro");
    play_Sound(root, "music_intro", "map_intro");
    play_Sound(root, "cry_001", "maple_cry", SOUND_EFFECT_TYPE);
    stop_Sound(root);
    play_Sound(root, "music_intro", "map_intro");
    // A type other than the effect type, here 7, still plays at the effects volume. The empty name
    // leaves the current song remembered, and "maple_cry" is no map song although it begins with
    // "map". The first silence is stop_Sound, the second comes before the new song.
    EXPECT_THAT(sounds->heard,
                ElementsAre("levelUpSound 50", "cry_001 50", "cry_001 50", "silence", "silence", "music_intro 30"));
}

/// Replaces itself and goes on, as many screens do.
struct leaving_screen : gameObj_Screen {
    using gameObj_Screen::gameObj_Screen;
    std::string get_BG_GFX() const override { return ""; }
    void run_Screen() override {
        // The screen is replaced while its own method still runs, so the lines after this touch
        // its members and look up its sponsor. Destroying it at once would leave them with a dead
        // object.
        change_Screen(*this, nullptr);
        ++ticks;
        EXPECT_EQ(get_Sponsor(*this), "main");
    }
    int ticks = 0;
};

TEST_F(main_objects, a_replaced_screen_lives_until_its_handler_is_done) {
    game.init(theStage);
    change_Screen(game.get_Main(), std::make_unique<leaving_screen>(&game.get_Main()));
    theStage.tick();
    // The cast also gives null when there is no screen, so this asks only that the old one is
    // gone.
    EXPECT_EQ(dynamic_cast<leaving_screen*>(game.get_Main().get_Screen()), nullptr);
}

TEST_F(main_objects, data_that_cannot_be_true_leads_to_the_title_with_a_notice) {
    game.init(theStage);
    change_Screen(game.get_Main(), std::make_unique<leaving_screen>(&game.get_Main()));
    send_Hacked(*game.get_Main().get_Screen());
    ASSERT_NE(game.get_Main().get_Screen()->get_Popup(), nullptr);
    // The click has to land on the notice and close it.
    click({400, 240});
    EXPECT_EQ(game.get_Main().get_Screen()->get_Popup(), nullptr);
}

} // namespace
