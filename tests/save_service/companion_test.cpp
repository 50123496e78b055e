/*
 * Runs games that keep their saves in a local folder and checks that the save service answers
 * through handovers, signals and damaged files. Each game starts a companion, connects it and
 * sends requests through its own network object. A reply about an old version counts as the sign
 * of a working service, since it needs neither an account nor a password.
 */
#include "front/save_companion.h"
#include "front/web.h"
#include "save_service/played_story.h"
#include "shell/addresses.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <thread>

#include <unistd.h>

namespace {

/// A game that keeps its saves on this machine.
struct home_game {
    explicit home_game(const std::filesystem::path& folder) : companion(std::make_shared<save_companion>(folder)) {
        connect_Saves(folder, companion);
        // Taken right after connecting, because the next game puts its own network into the shared
        // services.
        web = get_Services().web;
    }
    /// What a game hears that has forgotten to say its version, which tells that the service works.
    static constexpr const char* well = "Result=Failure&Reason=oldVersion";
    std::string ask() {
        const auto request = web->post(get_Addresses().saveService, {{"Action", "loadAccount"}});
        // The reply is read only once the request has left the waiting state; the handover test
        // counts an empty one as no answer yet.
        while (request->get_State() == web_request::state::waiting)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return request->get_Reply();
    }

    std::shared_ptr<save_companion> companion;
    std::shared_ptr<network> web;
};

struct companions : testing::Test {
    // In an office everything goes through one.
    companions() { setenv("http_proxy", "http://127.0.0.1:9", 1); }
    ~companions() override {
        unsetenv("http_proxy");
        get_Services() = services();
        get_Addresses() = {};
    }
    fresh_folder folder;
};

TEST_F(companions, the_second_game_keeps_the_service_when_the_first_one_ends) {
    const auto home = folder.path / std::string(150, 'x');
    std::optional<home_game> first(home);
    EXPECT_EQ(first->ask(), home_game::well);
    home_game second(home);
    EXPECT_EQ(second.ask(), home_game::well);
    first.reset();
    // The second takes the place of the first within a moment.
    std::string reply;
    // An empty reply is tried again up to 100 times with 50 milliseconds between, so the second
    // game has at least five seconds to take over.
    for (int tries = 0; tries < 100 && reply.empty(); ++tries) {
        reply = second.ask();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    EXPECT_EQ(reply, home_game::well);
}

TEST_F(companions, the_service_stays_for_the_last_save_when_a_session_ends_all_programs_at_once) {
    home_game game(folder.path);
    EXPECT_EQ(game.ask(), home_game::well);
    pid_t service = 0;
    // Linux lists the children of a thread here, and the main thread has the number of its
    // process. The first number is taken as the service, so no other child may have been started
    // before it.
    std::ifstream("/proc/self/task/" + std::to_string(getpid()) + "/children") >> service;
    ASSERT_EQ(kill(service, SIGTERM), 0);
    EXPECT_EQ(game.ask(), home_game::well);
    // Game, network and shared services each may hold a part of the connection, so all three let
    // go before the service is expected to end.
    game.companion.reset();
    game.web.reset();
    get_Services() = services();
    // Signal 0 sends nothing and only asks whether the process exists. A child that ended but was
    // not waited for would still be found, so this also shows that it was collected.
    EXPECT_EQ(kill(service, 0), -1) << "it ends with the game";
}

TEST_F(companions, what_keeps_a_player_from_the_saves_is_named_and_damaged_ones_make_room) {
    const std::string fault = "Result=Failure&Reason=DatabaseConnection&Cause=";
    // The temporary stream closes at the end of this statement, so the whole file is on disk
    // before the game starts.
    std::ofstream(folder.path / "saves.db") << std::string(5000, 'x');
    home_game game(folder.path);
    EXPECT_EQ(game.ask(), fault + "damaged");
    // The folder would have to lie inside a plain file, so it cannot be made.
    EXPECT_EQ(home_game(folder.path / "saves.db" / "inside").ask(), fault + "closed");

    game.companion->begin_Anew();
    EXPECT_EQ(game.ask(), home_game::well);
    EXPECT_EQ(std::filesystem::file_size(folder.path / "saves-damaged-1.db"), 5000) << "somebody may still read them";
    // This forces a new start, which has to find the fresh file in good order.
    game.companion->kill();
    EXPECT_EQ(game.ask(), home_game::well) << "it is put aside once, and not at each start";
    EXPECT_FALSE(std::filesystem::exists(folder.path / "saves-damaged-2.db"));
}

} // namespace
