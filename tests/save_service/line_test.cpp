/*
 * Talks to a real service over its network line and checks how it reads request heads, tells
 * senders apart, bears many idle or endless connections and warns of an ending certificate. A
 * stranger sends raw text, to try what no proper client would, while a player signs in as the game
 * does. Time limits are measured on the running machine first, so a slow one does not fail them.
 */
#include "save_service/played_story.h"
#include "save_service/sender.h"
#include "save_service/stranger.h"

#include <chrono>
#include <thread>
#include <vector>

#include <gmock/gmock.h>

namespace {

using std::chrono::steady_clock;

TEST(line, a_head_is_understood_or_refused) {
    const real_service service;
    // This head lacks its closing blank line, so each case can add headers and end it. It asks to
    // close the connection, and HTTP/1.0 closes by default.
    const std::string post = "POST /kova3/swf/save.php?Date=1 HTTP/1.1\r\nHost: a\r\nConnection: close\r\n";
    const std::pair<std::string, const char*> heads[] = {
        {post + "content-LENGTH: 0\r\n\r\n", "200"},
        {"GET / HTTP/1.0\r\n\r\n", "200"},
        {"GET /\r\n\r\n", "400"},
        {post + "\r\n", "411"},
        {post + "Transfer-Encoding: chunked\r\n\r\n", "411"},
        {post + "Content-Length: 12\r\nContent-Length: 13\r\n\r\n", "400"},
        {post + "Content-Length: -1\r\n\r\n", "400"},
        {post + "Content-Length: 1\r\n and more\r\n\r\n", "4"},
        {post + "Content-Length: 2000000\r\n\r\n", "413"},
        {post + "X-Fill: " + std::string(17000, 'x') + "\r\n\r\n", "431"},
    };
    for (const auto& [head, status] : heads) {
        stranger somebody(service, true);
        somebody.say(head);
        const std::string answer = somebody.hear();
        // Only the beginning is compared, so the expected status may be shorter than three digits.
        EXPECT_TRUE(answer.starts_with(std::string("HTTP/1.1 ") + status)) << head << answer;
    }
}

TEST(line, one_network_is_one_sender) {
    // Both addresses share their first four groups, 2001:db8:0:0, and count as one network. In the
    // next pair the third group differs, 0 against 1. An IPv4 address in IPv6 form is reduced to
    // the plain one, and what is no address gives an empty sender.
    EXPECT_EQ(get_Sender("2001:db8::a:b:c:d"), get_Sender("2001:db8:0:0:1::9"));
    EXPECT_NE(get_Sender("2001:db8::1"), get_Sender("2001:db8:1::1"));
    EXPECT_EQ(get_Sender("::ffff:1.2.3.4"), "1.2.3.4");
    EXPECT_EQ(get_Sender("9.9.9.9, 1.2.3.4 "), "1.2.3.4") << "the balancer's own word stands last";
    EXPECT_EQ(get_Sender("unknown"), "");
}

TEST(line, strangers_hold_up_nobody) {
    real_service service;
    player ada(service, "ada@home.example");
    EXPECT_EQ(ada.ask_Reason("createAccount"), "loadedAccount");
    const auto measure = [](const auto& what) {
        const auto start = steady_clock::now();
        what();
        return steady_clock::now() - start;
    };
    const auto sign_In = [&] {
        // Connecting anew makes each measurement include the greeting as well as the password.
        ada.connect(service);
        EXPECT_EQ(ada.ask_Reason("loadAccount"), "loadedAccount");
    };
    const auto start_Anew = [&] {
        service.restart();
        sign_In();
    };
    // What this machine needs just now, with some patience for what else it does.
    const auto most = 4 * measure(start_Anew) + std::chrono::seconds(3);

    stranger endless(service, true);
    int said = 0;
    // The head never ends, so a service without a limit would take some 8 million characters. A
    // failed say ends the loop early, and that is what the test wants.
    while (said < 1000 && endless.say("X-Fill: " + std::string(8000, 'x') + "\r\n"))
        ++said;
    EXPECT_LT(said, 1000) << "somebody listens to this without end";

    // A whole bundle of requests at once is answered to its end.
    stranger eager(service, true);
    std::string bundle;
    // The last request is HTTP/1.0, so the line closes after it and hear gets an end.
    for (int i = 0; i < 20; ++i)
        bundle += i < 19 ? "GET /none HTTP/1.1\r\nHost: a\r\n\r\n" : "GET /none HTTP/1.0\r\n\r\n";
    EXPECT_TRUE(eager.say(bundle));
    const std::string answers = eager.hear();
    // Each answer contributes one H, from its HTTP, so 20 of them mean 20 answers. A header or
    // text with another H would upset the count.
    EXPECT_EQ(std::ranges::count(answers, 'H'), 20) << answers;

    // More than one address may have; some never greet, some begin a request and leave it at that.
    std::vector<std::unique_ptr<stranger>> crowd;
    for (int i = 0; i < 150; ++i) {
        // The crowd falls into three kinds of 50: no greeting, a head broken off in a header, and
        // a body of 4 characters where 9 were announced.
        crowd.push_back(std::make_unique<stranger>(service, i % 3 != 0));
        crowd.back()->say(i % 3 == 1 ? "GET / HTTP/1.1\r\nA" : "POST / HTTP/1.1\r\nContent-Length: 9\r\n\r\nhalf");
    }
    // Signing in is tried three times while the crowd still holds its lines.
    for (int i = 0; i < 3; ++i)
        EXPECT_LT(measure(sign_In), most);
    crowd.front()->hear();
    // Nor do they keep the service from ending, long before their time is over.
    EXPECT_LT(measure(start_Anew), most);
}

TEST(line, friends_behind_one_address_come_in_at_the_same_moment) {
    real_service service;
    std::vector<std::unique_ptr<player>> friends;
    for (int i = 0; i < 30; ++i)
        friends.push_back(std::make_unique<player>(service, std::to_string(i) + "@home.example"));
    for (const char* action : {"createAccount", "loadAccount"}) {
        // The threads use the action by reference, so they must be joined before the loop moves on
        // to the next one.
        std::vector<std::thread> threads;
        for (const auto& one : friends) {
            one->connect(service);
            threads.emplace_back([&] { EXPECT_EQ(one->ask_Reason(action), "loadedAccount"); });
        }
        for (std::thread& thread : threads)
            thread.join();
        // Nobody is known by heart any more.
        service.restart();
    }
}

TEST(line, the_keeper_hears_in_time_that_the_certificate_ends) {
    real_service service;
    // Without its extension the path serves for both files, the .pem and the .key, which have to
    // belong together.
    const std::string file = service.get_Certificate().replace_extension().string();
    ASSERT_EQ(std::system(("openssl req -x509 -newkey rsa -nodes -subj /CN=a -days 9 >/dev/null 2>&1 -out " + file +
                           ".pem -keyout " + file + ".key")
                              .c_str()),
              0);
    testing::internal::CaptureStderr();
    // Capturing starts before the restart so that the new process inherits the redirected error
    // stream. It is ended before the text is fetched, so that its output is complete.
    service.restart();
    service.end(SIGTERM);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("the certificate ends on"));
    service.start();
}

TEST(line, who_takes_a_moment_to_greet_stays_among_the_silent) {
    const real_service service;
    stranger polite(service, false);
    std::vector<std::unique_ptr<stranger>> crowd;
    for (int i = 0; i < 500; ++i)
        crowd.push_back(std::make_unique<stranger>(service, false));
    // By now this line is the oldest of 501 that have not greeted. It must still be there and get
    // its answer, so the service may not make room by dropping the one that waited longest.
    polite.greet();
    polite.say("GET / HTTP/1.0\r\n\r\n");
    EXPECT_TRUE(polite.hear().starts_with("HTTP/1.1 200"));
}

} // namespace
