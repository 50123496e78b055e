/*
 * Tests the parts that reach outside the program: sound output, network, browser and password
 * store. Where an answer comes later, the tests poll for it with a deadline instead of waiting a
 * fixed time. Environment variables, set before the part under test is made, steer what it finds,
 * so no real speaker, browser or password store is used.
 */
#include "front/keyring.h"
#include "front/sound_device.h"
#include "front/web.h"
#include "platform/own_folder.h"

#include <chrono>
#include <cstdlib>
#include <thread>

#include <gtest/gtest.h>
#include <unistd.h>

namespace {

using steady = std::chrono::steady_clock;

// Asks every 5 ms until the condition holds or the time is up. It asks once more at the end, so a
// condition that comes true during the last sleep still counts; it must therefore bear being
// called repeatedly.
template <class test>
bool wait_Until(test isTrue, std::chrono::milliseconds most = std::chrono::seconds(5)) {
    const auto end = steady::now() + most;
    while (!isTrue() && steady::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    return isTrue();
}

TEST(sound_device, plays_several_sounds_at_once_from_any_place) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    sound_device device(find_Own_Folder("sounds"));
    EXPECT_EQ(device.play("noSuchSound", 0, 1, 0), nullptr);

    const auto music = device.play("music_intro", 100, 0.5, 20000);
    const auto hit = device.play("regularHitSound", 0, 1, 0);
    ASSERT_TRUE(music && hit);
    // Started at 20000, the music must run on past 20100 and still be far from 30000, which shows
    // that it began at the given place.
    EXPECT_TRUE(wait_Until([&] { return music->get_Position() > 20100; }));
    EXPECT_LT(music->get_Position(), 30000);
    EXPECT_TRUE(wait_Until([&] { return !hit->is_Playing(); }));
    EXPECT_TRUE(music->is_Playing());
    device.stop_All();
    EXPECT_FALSE(music->is_Playing());
}

TEST(web_client, fails_without_holding_up_the_game) {
    web_client web("");
    for (const char* address : {"https://127.0.0.1:1/save", "http://127.0.0.1:1/save", "nonsense"}) {
        // Only the call itself is timed. Failure may show later, in the state of the request.
        const auto start = steady::now();
        const auto request = web.post(address, {{"Action", "loadAccount"}});
        EXPECT_LT(steady::now() - start, std::chrono::seconds(2)) << address;
        EXPECT_TRUE(wait_Until([&] { return request->get_State() == web_request::state::failed; })) << address;
    }
    EXPECT_FALSE(web.is_Busy());
}

TEST(web_client, opens_pages_and_starts_no_program_that_an_address_names) {
    // In place of the browser of whoever runs this.
    const std::filesystem::path folder = testing::TempDir() + "kova3-browser-" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    std::filesystem::create_symlink("/bin/true", folder / "xdg-open");
    // Copied at once, because the setenv below may invalidate what getenv points to.
    const std::string path = std::getenv("PATH");
    setenv("PATH", folder.c_str(), 1);
    web_client web("");
    EXPECT_TRUE(web.open_Page("https://home.example/"));
    EXPECT_FALSE(web.open_Page("file:///bin/true"));
    setenv("PATH", path.c_str(), 1);
    std::filesystem::remove_all(folder);
}

TEST(keyring, knows_nothing_where_nobody_keeps_passwords) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", 1);
    keyring store;
    const auto start = steady::now();
    // get() waits for the answer, so the time limit below covers a lookup that has really ended.
    EXPECT_EQ(store.find_Password("ada@home.example").get(), "");
    store.keep_Password("ada@home.example", "sweets");
    EXPECT_LT(steady::now() - start, std::chrono::seconds(5));
}

} // namespace
