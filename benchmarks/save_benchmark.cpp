// How long players wait for a save when 500 of them come each second, every one on a new line, as they do between two
// levels; how many saves a second the service takes from 50 players who never stop; and how that compares with bare
// SQLite transactions that write as many pages to the same disk: build/bench/bin/save_benchmark [SECONDS]

#include "catalogue/utilities.h"
#include "platform/own_folder.h"
#include "save_service/played_story.h"
#include "save_service/schema.h"
#include "save_service/story_store.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <thread>

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <openssl/ssl.h>
#include <sqlite3.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

using clock = std::chrono::steady_clock;

/// An evening's party, of which every level changes something.
void begin(profile_story& story) {
    story.newGame = story.needMoneySave = true;
    for (int i = 0; i < 60; ++i) {
        auto who = std::make_unique<profile_critter>();
        who->num = 1 + i;
        who->set_Level(20);
        who->nickname = "Somebody";
        story.add_Critter(std::move(who));
    }
}

void play_Level(profile_story& story, int number) {
    story.setMoney(number);
    story.set_Level_Attempted(number % 19);
    for (std::size_t i = 0; i < 6; ++i) {
        story.critterList[i]->experience = number;
        story.critterList[i]->saveInfo.needExp = true;
    }
    story.add_Item(number % 30 + 10, CATEGORY_ITEMS);
    story.add_Item(3, CATEGORY_MEDICINE);
}

/// How many pages one save writes.
int count_Pages() {
    const fresh_folder folder;
    const auto data = open_Saves(folder.path);
    story_store store(*data);
    const int account = store.add_Account("ada@home.example", "");
    profile_story story(1);
    begin(story);
    int frames = 0;
    const auto save_Once = [&] {
        form_values request;
        for (const auto& [key, value] : story.write_Save())
            request[key] = value;
        story_save save;
        std::string reason;
        form_values reply;
        if (!save.read(request, reason) ||
            !read_Form(store.save_Story(account, 1, save, std::to_string(story.getMoney())), reply))
            return false;
        story.take_Save_Reply(reply);
        story.successful_Save();
        return true;
    };
    save_Once();
    play_Level(story, 1);
    sqlite3_wal_hook(
        data->get_Handle(),
        [](void* count, sqlite3*, const char*, int pages) {
            *static_cast<int*>(count) = pages;
            return SQLITE_OK;
        },
        &frames);
    save_Once();
    const int before = frames;
    play_Level(story, 2);
    return save_Once() ? frames - before : 0;
}

/// Bare transactions for a while; returns how many.
int write_Bare(database& data, int pages, std::chrono::milliseconds time) {
    // Two such rows do not fit on one page.
    static std::string page(3000, 'x');
    data.run_Script("CREATE TABLE IF NOT EXISTS pages (id INTEGER PRIMARY KEY, bytes BLOB)");
    int count = 0;
    for (const auto start = clock::now(); clock::now() - start < time; ++count) {
        transaction change(data);
        // A page that stays as it was would not be written.
        ++page[static_cast<std::size_t>(count) % page.size()];
        for (int i = 0; i < pages; ++i)
            data.run("INSERT OR REPLACE INTO pages (id, bytes) VALUES (?, ?)", (count * pages + i) % 1000, page);
        change.commit();
    }
    return count;
}

/// Players who save as fast as they can while they are let.
class crowd {
public:
    crowd(const real_service& service, int players) {
        // All new stories draw from one source of chance, so one thread makes them.
        for (int i = 0; i < players; ++i)
            threads.emplace_back([this, &service, i, story = profile_story(1)]() mutable { play(service, i, story); });
        while (ready < players)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ~crowd() {
        isOver = true;
        for (std::thread& thread : threads)
            thread.join();
        if (failures > 0)
            std::printf("%d saves failed\n", failures.load());
    }

    int save_For(std::chrono::milliseconds time) {
        const int before = saves;
        isPlaying = true;
        std::this_thread::sleep_for(time);
        isPlaying = false;
        const int after = saves;
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        return after - before;
    }

private:
    void play(const real_service& service, int which, profile_story& story) {
        player who(service, "player" + std::to_string(which) + "@home.example");
        who.ask("createAccount");
        begin(story);
        failures += !save(who, story).empty();
        ++ready;
        // The service does not keep the lines of idle players open.
        while (!isPlaying)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        who.connect(service);
        for (int number = 1; !isOver;) {
            if (!isPlaying) {
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                continue;
            }
            play_Level(story, number++);
            const bool isSaved = save(who, story).empty();
            ++(isSaved ? saves : failures);
        }
    }

    std::vector<std::thread> threads;
    std::atomic<int> ready = 0;
    std::atomic<int> saves = 0;
    std::atomic<int> failures = 0;
    std::atomic<bool> isPlaying = false;
    std::atomic<bool> isOver = false;
};

/// A player with an address of their own, who opens a new line for each request.
class arriving_player : public visitor {
public:
    arriving_player(const real_service& service, SSL_CTX* trusted, int which)
        : visitor("arriving" + std::to_string(which) + "@home.example"), port(service.get_Port()), tls(trusted),
          address(0x7F010001U + static_cast<std::uint32_t>(which)) {}

    profile_story story{1};

protected:
    std::string send(bool, const std::string& body) override {
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        const int yes = 1;
        setsockopt(line, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes); // as the game does
        sockaddr_in from{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(address)}, .sin_zero = {}};
        sockaddr_in to{.sin_family = AF_INET,
                       .sin_port = htons(static_cast<std::uint16_t>(port)),
                       .sin_addr = {htonl(INADDR_LOOPBACK)},
                       .sin_zero = {}};
        const std::unique_ptr<SSL, void (*)(SSL*)> wire(SSL_new(tls), SSL_free);
        SSL_set_fd(wire.get(), line);
        const std::string request = "POST /kova3/swf/save.php?Date=1 HTTP/1.1\r\nHost: localhost\r\nContent-Length: " +
                                    std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" + body;
        std::string answer;
        if (bind(line, reinterpret_cast<sockaddr*>(&from), sizeof from) == 0 &&
            connect(line, reinterpret_cast<sockaddr*>(&to), sizeof to) == 0 && SSL_connect(wire.get()) == 1 &&
            SSL_write(wire.get(), request.data(), static_cast<int>(request.size())) > 0) {
            char piece[16384];
            for (int size = 0; (size = SSL_read(wire.get(), piece, sizeof piece)) > 0;)
                answer.append(piece, static_cast<std::size_t>(size));
        }
        close(line);
        const auto head = answer.find("\r\n\r\n");
        return head == std::string::npos ? "" : answer.substr(head + 4);
    }

private:
    const int port;
    SSL_CTX* const tls;
    const std::uint32_t address;
};

/// Runs a piece of work for each number on several threads.
template <class work>
void share(int count, int helpers, const work& what) {
    std::atomic<int> next = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < helpers; ++i) {
        threads.emplace_back([&] {
            for (int which = next++; which < count; which = next++)
                what(which);
        });
    }
    for (std::thread& thread : threads)
        thread.join();
}

/// Each of 500 players saves once a second. Returns the median of their waiting times in milliseconds, counted from the
/// moment when they wanted to save, whether this machine got to it then or not.
double let_Arrive(const real_service& service, int seconds) {
    constexpr int players = 500;
    const std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> trusted(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    SSL_CTX_load_verify_file(trusted.get(), service.get_Certificate().c_str());
    // What a player's machine offers first, whatever this one is told to.
    SSL_CTX_set1_groups_list(trusted.get(), "X25519:P-256");
    SSL_CTX_set_verify(trusted.get(), SSL_VERIFY_PEER, nullptr);
    std::vector<std::unique_ptr<arriving_player>> all;
    for (int i = 0; i < players; ++i)
        all.push_back(std::make_unique<arriving_player>(service, trusted.get(), i));
    {
        // To hash so many passwords well would take longer than all the rest.
        const auto data = open_Saves(service.get_Certificate().parent_path());
        const std::string password = hash_Cheaply(all[0]->myPass);
        transaction together(*data, transaction::kind::writing);
        for (const auto& who : all)
            story_store(*data).add_Account(who->myEmail, password);
        together.commit();
    }
    std::atomic<int> failures = 0;
    share(players, 12, [&](int which) {
        arriving_player& who = *all[static_cast<std::size_t>(which)];
        begin(who.story);
        failures += !save(who, who.story).empty();
    });
    std::vector<double> waits(static_cast<std::size_t>(players * seconds));
    const auto start = clock::now() + std::chrono::seconds(1);
    share(players, players, [&](int which) {
        arriving_player& who = *all[static_cast<std::size_t>(which)];
        for (int second = 0; second < seconds; ++second) {
            const auto due =
                start + std::chrono::seconds(second) + which * std::chrono::microseconds(1000000 / players);
            play_Level(who.story, 2 + second);
            std::this_thread::sleep_until(due);
            failures += !save(who, who.story).empty();
            waits[static_cast<std::size_t>(second * players + which)] =
                std::chrono::duration<double, std::milli>(clock::now() - due).count();
        }
    });
    std::ranges::sort(waits);
    const double median = waits[waits.size() / 2];
    std::printf("%d players a second, each on a new line: half wait less than %.1f ms, 99 of 100 less than %.0f ms, "
                "%d saves failed\n",
                players, median, waits[waits.size() * 99 / 100], failures.load());
    return failures == 0 ? median : 1e9;
}

} // namespace

int main(int count, char** words) {
    const int seconds = count > 1 ? std::max(1, std::atoi(words[1])) : 5;
    open_Assets(find_Own_Folder("assets"));
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
    constexpr int players = 50;
    const int pages = count_Pages();
    const fresh_folder folder;
    database data(folder.path / "bare.db");
    const real_service service;
    const double wait = let_Arrive(service, seconds);
    crowd all(service, players);
    // By turns, since a disk is now quick and now slow.
    constexpr std::chrono::milliseconds turn(250);
    double bare = 0;
    double saved = 0;
    for (int i = 0; i < 2 * seconds; ++i) {
        bare += write_Bare(data, pages, turn) / (0.5 * seconds);
        saved += all.save_For(turn) / (0.5 * seconds);
    }
    std::printf("bare SQLite, %d pages each: %.0f transactions a second\n"
                "%d players at once:         %.0f saves a second\n"
                "ratio:                      %.2f\n",
                pages, bare, players, saved, saved / bare);
    return saved >= bare / 2 && wait < 50 ? 0 : 1;
}
