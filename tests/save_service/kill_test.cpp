#include "save_service/played_story.h"
#include "save_service/stranger.h"

#include <atomic>
#include <cstdio>
#include <thread>

namespace {

/// Saves as fast as it can. Every save puts one number into all the tables of the story, so a half save would show.
struct busy_player {
    busy_player(const real_service& service, int which)
        : who(service, "player" + std::to_string(which) + "@home.example") {}

    void change() {
        ++number;
        story->setMoney(number);
        story->add_Extra_Value(1, number);
        story->set_Level_Attempted(number);
        profile_critter& first = *story->critterList[0];
        first.experience = number;
        first.saveInfo.needExp = true;
        story->add_Item(3, CATEGORY_MEDICINE);
        // One more critter now and then: it must come exactly once.
        if (number % 3 == 0)
            catch_Critter();
    }
    void catch_Critter() {
        auto caught = std::make_unique<profile_critter>();
        caught->num = 25;
        caught->set_Level(5);
        caught->experience = number;
        story->add_Critter(std::move(caught));
    }
    /// Until the service is gone.
    void play() {
        for (;;) {
            change();
            if (!save(who, *story).empty())
                return;
            acknowledged = number;
            ++allSaves;
        }
    }

    player who;
    profile_story* story = nullptr;
    int number = 0;
    int acknowledged = 0;
    static inline std::atomic<int> allSaves = 0;
};

void wait_For_Saves(int more) {
    const int enough = busy_player::allSaves + more;
    for (int i = 0; i < 60000 && busy_player::allSaves < enough; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ASSERT_GE(busy_player::allSaves, enough) << "nothing is saved any more";
}

/// What a service has to put up with beside its players: lines that never finish what they say, lines that ask for much
/// and take nothing, and somebody who guesses passwords, which costs the most. All end with the service.
class unwelcome {
public:
    explicit unwelcome(const real_service& service) : guesser([&service] { guess(service); }) {
        std::string greedy;
        for (int i = 0; i < 200; ++i)
            greedy += "GET /style.css HTTP/1.1\r\n\r\n";
        for (int i = 0; i < 20; ++i) {
            lines.push_back(std::make_unique<stranger>(service, true));
            lines.back()->say(i % 2 ? greedy : "POST / HTTP/1.1\r\nContent-Length: 9\r\n\r\nhalf");
        }
    }
    ~unwelcome() { guesser.join(); }
    unwelcome(const unwelcome&) = delete;
    unwelcome& operator=(const unwelcome&) = delete;

private:
    static void guess(const real_service& service) {
        player who(service, "nobody@home.example");
        while (who.ask("loadAccount")) {
        }
    }

    std::vector<std::unique_ptr<stranger>> lines;
    std::thread guesser;
};

TEST(kill, every_acknowledged_save_is_whole_after_a_crash) {
    constexpr int rounds = 50;
    constexpr int players = 3;
    real_service service;
    std::vector<std::unique_ptr<busy_player>> all;
    std::vector<std::unique_ptr<profile_story>> stories;
    for (int i = 0; i < players; ++i) {
        busy_player& one = *all.emplace_back(std::make_unique<busy_player>(service, i));
        ASSERT_EQ(one.who.ask("createAccount")->at("Result"), "Success");
        game_memory game(one.who);
        stories.push_back(std::make_unique<profile_story>(1));
        one.story = stories.back().get();
        one.story->newGame = true;
        one.catch_Critter();
    }
    for (int round = 0; round < rounds; ++round) {
        std::optional<unwelcome> others(service);
        std::vector<std::thread> threads;
        for (const auto& one : all)
            threads.emplace_back([&one] { one->play(); });
        // From the middle of the first logins to well into the saving, however slow this machine is just now.
        wait_For_Saves(round % 5 * 3);
        std::this_thread::sleep_for(std::chrono::milliseconds(20 + 37 * round % 150));
        service.end(SIGKILL);
        for (std::thread& thread : threads)
            thread.join();
        others.reset();
        service.start();
        threads.clear();
        for (const auto& one : all) {
            one->who.connect(service);
            // Passwords take their time, so they are shown side by side.
            threads.emplace_back([&one] { one->who.ask("loadAccount"); });
        }
        for (std::thread& thread : threads)
            thread.join();
        for (const auto& each : all) {
            busy_player& one = *each;
            if (one.acknowledged == 0)
                continue;
            game_memory game(one.who);
            profile_story* loaded = game.load(1);
            ASSERT_TRUE(loaded);
            const int found = loaded->getMoney();
            // A save whose answer was lost may have arrived or not.
            EXPECT_GE(found, one.acknowledged);
            EXPECT_LE(found, one.number);
            EXPECT_EQ(loaded->get_Extra_Value(1), found);
            EXPECT_EQ(loaded->get_Level_Attempted(), found);
            EXPECT_EQ(loaded->get_Item_Object(3)->quantity, found);
            EXPECT_EQ(loaded->critterList.size(), static_cast<std::size_t>(1 + found / 3));
            EXPECT_EQ(loaded->critterList[0]->experience, found);
            for (std::size_t k = 1; k < loaded->critterList.size(); ++k)
                EXPECT_EQ(loaded->critterList[k]->experience, static_cast<int>(3 * k));
            // The game goes on with what it has in memory and saves it again, whether its last save arrived or not.
        }
    }
    std::printf("killed %d times, %d saves acknowledged\n", rounds, busy_player::allSaves.load());
}

} // namespace
