// How many saves a second the service takes from 50 players at once, and how that compares with bare SQLite
// transactions that write as many pages to the same disk: build/bench/bin/save_benchmark [SECONDS]

#include "save_service/played_story.h"
#include "save_service/schema.h"
#include "save_service/story_store.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <thread>

#include <sqlite3.h>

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
        for (int i = 0; i < players; ++i)
            threads.emplace_back([this, &service, i] { play(service, i); });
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
    void play(const real_service& service, int which) {
        player who(service, "player" + std::to_string(which) + "@home.example");
        who.ask("createAccount");
        profile_story story(1);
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

} // namespace

int main(int count, char** words) {
    const int seconds = count > 1 ? std::max(1, std::atoi(words[1])) : 5;
    open_Assets(KOVA3_ASSETS);
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
    constexpr int players = 50;
    const int pages = count_Pages();
    const fresh_folder folder;
    database data(folder.path / "bare.db");
    const real_service service;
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
    return saved >= bare / 2 ? 0 : 1;
}
