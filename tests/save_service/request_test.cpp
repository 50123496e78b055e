/*
 * Checks how the save service treats accounts, saves, gifts and shortages of disk or memory,
 * against real SQLite files in folders made for one test. Most tests share a fixture whose
 * neighbour writes the same form a network player would, but hands it straight to the service in
 * the same thread. The game's side is played with write_Request and save, and the result is
 * compared as text with what a second game memory loads through the service. Many tests open the
 * same database once more, to change rows behind the running service or to hold a lock. Others
 * leave the service aside and drive the doorkeeper, the work queue, the readers, the undo and the
 * schema steps directly.
 */
#include "campaign/level_utility.h"
#include "catalogue/last_numbers.h"
#include "level/test_level.h"
#include "platform/data_file.h"
#include "records/finder_critter_info.h"
#include "save_service/gifts.h"
#include "save_service/played_story.h"
#include "save_service/schema.h"
#include "save_service/service.h"

#include <chrono>
#include <future>
#include <set>
#include <thread>
#include <vector>

#include <gmock/gmock.h>
#include <sqlite3.h>

namespace {

/// Asks the service in place, without a network.
struct neighbour : visitor {
    // The service is kept by reference, so it must outlive the neighbour. The default password is
    // shorter than the visitor's own default, and a test that needs the longer one has to name it.
    neighbour(save_service& at, const std::string& email, const std::string& password = "sweets")
        : visitor(email, password), service(at) {}
    // ask() sets isGift for "daily" and "weekly", which go to the gifts; everything else goes to
    // the saves. The sender stands in for the network address and can be changed between two
    // questions.
    std::string send(bool isGift, const std::string& body) override {
        return service.answer(isGift ? save_service::endpoint::gifts : save_service::endpoint::saves, body, sender);
    }
    save_service& service;
    std::string sender = "1.2.3.4";
};

// Members are destroyed in reverse order, so the service has ended before its folder is removed.
// The constructor already creates Ada's account, which uses up one of the three that the service
// allows here. It checks with EXPECT because ASSERT cannot be used in a constructor.
struct requests : testing::Test {
    requests() {
        EXPECT_EQ(ada.ask_Reason("createAccount"), "loadedAccount");
        game.emplace(ada);
    }
    /// A new story with some critters, not saved yet.
    profile_story& begin(int critters) {
        profile_story& story = game->begin(1);
        for (; critters > 0; --critters)
            add_Critter(story);
        return story;
    }
    // The number follows from the length of the list before the critter joins it: the first gets
    // 30, the second 31, and so on, so critters that are only added can be told apart in the
    // described text.
    static void add_Critter(profile_story& story) {
        auto who = std::make_unique<profile_critter>();
        who->num = 30 + static_cast<int>(story.critterList.size());
        who->set_Level(5);
        who->nickname = "Somebody";
        story.add_Critter(std::move(who));
    }
    /// What another run of the game would load now.
    std::string get_Stored() {
        // A second game memory knows nothing of what the first one holds, so the text shows what
        // the service really keeps. Loading is not without effect: a gift that waits is put into
        // the story by it, which some tests rely on.
        game_memory other(ada);
        const profile_story* story = other.load(1);
        return story ? describe(*story) : "nothing";
    }

    fresh_folder folder;
    save_service service{open_Saves(folder.path), {.accounts = 3, .companion = true}};
    neighbour ada{service, "ada@home.example"};
    std::optional<game_memory> game;
};

TEST_F(requests, a_save_that_is_sent_again_is_stored_once) {
    // The game keeps its own memory while another run of it looks at what is stored.
    auto story = std::make_unique<profile_story>(1);
    // This story is made by hand and not by the fixture's game, so the marks of a new game are set
    // by hand too.
    story->newGame = story->needMoneySave = true;
    story->add_CritterBall();
    for (int i = 0; i < 3; ++i)
        add_Critter(*story);
    for (const char* when : {"new game", "known story"}) {
        SCOPED_TRACE(when);
        // The request is sent with ask() and its answer is never handed to the story. To the story
        // nothing has been saved yet, which is just how a lost answer looks to the game.
        const network::form sent = write_Request(*story);
        const auto answer = ada.ask("saveStory", sent);
        ASSERT_EQ(answer->at("Result"), "Success");
        const std::string stored = get_Stored();
        // The whole answers are compared, not just their results, so a repeated save must be told
        // the same in each field as the first one.
        EXPECT_EQ(ada.ask("saveStory", sent), answer);
        EXPECT_EQ(get_Stored(), stored);

        // That answer was lost. The player goes on, and the next save tells old and new changes together.
        // Meanwhile the service has been brought up to date from a version that did not keep how stories begin.
        open_Saves(folder.path)->run("DELETE FROM beginnings");
        // One critter is new, one has changed and two have traded places, all on top of changes
        // whose answer was lost. The service has to work out which of them it has already stored.
        add_Critter(*story);
        story->critterList[0]->level_Up();
        std::swap(story->critterList[0], story->critterList[1]);
        ASSERT_EQ(save(ada, *story), "");
        EXPECT_EQ(get_Stored(), describe(*story));

        // These changes are for the second round, in which the story is already known: its
        // repeated request then carries a release, a new attack and a new critter.
        story->critterList[2]->release();
        story->critterList[1]->add_Attack(7);
        add_Critter(*story);
    }
}

TEST_F(requests, an_old_game_cannot_write_over_a_newer_save) {
    profile_story& first = begin(2);
    ASSERT_EQ(save(ada, first), "");
    profile_story* here = game->load(1);
    ASSERT_TRUE(here);
    std::string stored;
    {
        // The same player on another machine.
        const std::unique_ptr<account> kept = std::move(account::playerAccount);
        // Moving the global account out leaves it empty for the second game, while the first
        // game's account stays alive here until the block ends.
        game_memory elsewhere(ada);
        profile_story* there = elsewhere.load(1);
        ASSERT_TRUE(there);
        there->setMoney(500);
        ASSERT_EQ(save(ada, *there), "");
        stored = describe(*there);
        here->setMoney(20);
        // This copy was loaded before the other machine saved, so it is one save behind. Its 20
        // must not replace the 500.
        EXPECT_EQ(save(ada, *here), "NotFound");
        // Nor can games that were begun there in the meantime: they find another slot, as long as there is one.
        for (const int slot : {2, 3}) {
            // Each of these asks for slot 1, which is taken. The first round must end in slot 2
            // and the second in slot 3. The answer to the first request is dropped, so the save
            // with 30 must find the story already begun and not open another. After that the three
            // slots are full, and one more new game gets "NotFound".
            profile_story begun(1);
            begun.newGame = true;
            const network::form lost = write_Request(begun);
            ASSERT_EQ(ada.ask_Reason("saveStory", lost), "Success");
            for (const int money : {30, 40}) {
                begun.setMoney(money);
                EXPECT_EQ(save(ada, begun), "");
                EXPECT_EQ(begun.currentProfile, slot);
            }
        }
        profile_story tooMany(1);
        tooMany.newGame = true;
        EXPECT_EQ(save(ada, tooMany), "NotFound");
    }
    EXPECT_EQ(get_Stored(), stored);
}

TEST_F(requests, a_story_comes_with_its_money_however_old_the_list_of_stories_is) {
    profile_story& here = begin(1);
    ASSERT_EQ(save(ada, here), "");
    const auto list = ada.ask("loadStory");
    // Another window earns some while this one shows the slots.
    here.setMoney(500);
    ASSERT_EQ(save(ada, here), "");
    // The list was fetched before the 500 were saved and is loaded after it, so the account starts
    // from an old amount. The answer for the single story has to correct it.
    ASSERT_TRUE(account::playerAccount->load_Story_Data(*list));
    account::playerProfile = account::playerAccount->get_Story_Profile(1);
    const auto story = ada.ask("loadStoryProfile", {{"whichProfile", "1"}});
    ASSERT_TRUE(account::playerAccount->load_Story_Profile_Data(*story));
    EXPECT_EQ(account::playerProfile->getMoney(), 500);
}

TEST_F(requests, what_cannot_be_true_is_refused_and_changes_nothing) {
    ASSERT_EQ(save(ada, begin(2)), "");
    const std::string stored = get_Stored();
    game.emplace(ada);

    using breaker = void (*)(profile_story&);
    const std::pair<breaker, const char*> stories[] = {
        {[](profile_story& s) { s.critterList[0]->set_Level(111); }, "level"},
        {[](profile_story& s) { s.critterList[0]->shiny = 20; }, "variant"},
        {[](profile_story& s) { s.critterList[0]->num = 2000; }, "number"},
        {[](profile_story& s) { s.critterList[0]->move3 = LAST_ATTACK + 1; }, "attack"},
        {[](profile_story& s) { s.critterList[0]->set_HeldItem(7); }, "held item"},
        {[](profile_story& s) { s.critterList[0]->myTag = "a&b"; }, "tag"},
        {[](profile_story& s) { s.critterList[0]->nickname = std::string(200, 'x'); }, "nickname"},
        {[](profile_story& s) { s.critterList[0]->saveID = 999; }, "id"},
        {[](profile_story& s) { s.add_Item(LAST_ITEM + 1, 2); }, "item"},
        {[](profile_story& s) { s.set_Level_Completed(100000); }, "progress"},
    };
    for (const auto& [spoil, what] : stories) {
        profile_story* story = game->load(1);
        ASSERT_TRUE(story);
        // The money and the mark below are changes that would be accepted alone. They share the
        // request with the spoiled value, so an unchanged store shows that a refused save leaves
        // not even its good parts behind.
        story->setMoney(77);
        story->critterList[0]->saveInfo.needCaptured = true;
        spoil(*story);
        // Either reason will do, since a bad value may be found while the request is read or later
        // when it is checked. The game is then made anew, so that no spoiled story reaches the
        // next case.
        EXPECT_THAT(save(ada, *story), testing::AnyOf("unreadable", "refused")) << what;
        EXPECT_EQ(get_Stored(), stored) << what;
        game.emplace(ada);
    }

    profile_story* story = game->load(1);
    story->setMoney(77);
    const network::form good = write_Request(*story);
    // Each row names a field, the value put in its place and the expected reason. Slot 4 does not
    // exist and counts as "hacking", while slot 2 is a proper slot that holds no story and gives
    // "NotFound".
    const std::tuple<const char*, const char*, const char*> fields[] = {
        {"extra", "Save=true", "hacking"}, {"extra", "", "unreadable"},       {"extra2", "", "unreadable"},
        {"extra3", "kkw", "hacking"},      {"extra4", "kkw", "unreadable"},   {"extra5", "", "hacking"},
        {"whichProfile", "4", "hacking"},  {"whichProfile", "2", "NotFound"}, {"whichProfile", "", "hacking"},
    };
    for (const auto& [key, value, reason] : fields) {
        network::form spoiled = good;
        // Only fields that the good request already has are replaced. A key that is missing from
        // it would spoil nothing, and the save would go through.
        for (auto& field : spoiled)
            field.second = field.first == key ? value : field.second;
        EXPECT_EQ(ada.ask_Reason("saveStory", spoiled), reason) << key;
    }
    EXPECT_EQ(get_Stored(), stored);
    for (const std::string body : {"", "&&&", "Action", "Action=%", "Action=loadAccount&Email=a&Pass=b"})
        EXPECT_TRUE(service.answer(save_service::endpoint::saves, body, "").starts_with("Result=Failure")) << body;
}

TEST_F(requests, a_wrong_password_looks_like_an_unknown_account) {
    // The work of this thread alone, whatever else the machine does.
    const auto measure_Work = [](visitor& who, const char* reason) {
        // This clock counts the processor time of the calling thread. It fits because the
        // neighbour calls the service in place; work handed to another thread would not be seen
        // here.
        const auto get_Work = [] {
            timespec now{};
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
            return 1.0 * static_cast<double>(now.tv_sec) + 1e-9 * static_cast<double>(now.tv_nsec);
        };
        const double start = get_Work();
        EXPECT_EQ(who.ask_Reason("loadAccount"), reason);
        return get_Work() - start;
    };
    neighbour stranger(service, "ada@home.example", "sweet");
    neighbour nobody(service, "nobody@home.example", "sweet");
    const double known = measure_Work(stranger, "NotFound");
    const double unknown = measure_Work(nobody, "NotFound");
    // Both ways are checked with a factor of four: if the known account takes 40 ms of work, the
    // unknown one must take more than 10 and less than 160. An early return for unknown addresses
    // would fall far below that and tell a stranger which accounts exist.
    EXPECT_GT(unknown, known / 4);
    EXPECT_GT(known, unknown / 4);
    EXPECT_LT(measure_Work(ada, "loadedAccount"), known / 4) << "whoever has shown the right password is known";

    neighbour newcomer(service, " ADA @home.example\n");
    EXPECT_EQ(newcomer.ask_Reason("createAccount"), "taken") << "the same address, whatever blanks came along";
    for (const char* reason : {"loadedAccount", "maintenance"}) {
        // The expected answer also serves as the address, so each round asks for an account of its
        // own. Ada's account, the try that was refused as taken and the first of these make three,
        // so the second of these is turned away. A refused try therefore counts too.
        newcomer.myEmail = std::string(reason) + "@home.example";
        EXPECT_EQ(newcomer.ask_Reason("createAccount"), reason) << "three accounts an hour are allowed here";
    }
}

TEST(door, guesses_shut_out_nobody_but_the_one_who_guesses) {
    doorkeeper door(0);
    const doorkeeper::login none;
    const doorkeeper::login ada{1, hash_Cheaply("sweets"), false};
    const doorkeeper::login adaAtHome{1, ada.password, true};
    using enum doorkeeper::verdict;
    // The doorkeeper is asked in two steps, and the password is compared only when recognise() is
    // unsure. The name comes from the account number, so tries at one account belong together
    // whatever address or machine they come from.
    const auto come = [&](const std::string& password, const std::string& sender, const doorkeeper::login& known,
                          const std::string& device = "") {
        const doorkeeper::visitor who{"player " + std::to_string(known.account), password, sender, device};
        const auto first = door.recognise(who, known);
        return first == unsure ? door.compare(who, known) : first;
    };
    // Six addresses guess at Ada's account until each is sent away.
    int guesses = 0;
    for (const char* sender : {"1", "2", "3", "4", "5", "6"}) {
        // The count rises while guesses are merely wrong and stops at the first other verdict. Six
        // addresses with fewer than 60 guesses together means less than ten each on average.
        while (come("guess", sender, ada) == unknown)
            ++guesses;
        EXPECT_EQ(come("sweets", sender, ada), later) << "not even the right one tells them anything now";
    }
    EXPECT_LT(guesses, 60);
    EXPECT_EQ(come("sweets", "1", adaAtHome, "her machine"), welcome) << "behind the same address as a guesser";
    // Address 7 has not guessed before. The many wrong tries from the other addresses must not
    // have used up her chance to mistype.
    EXPECT_EQ(come("sweet", "7", ada), unknown) << "on a new machine she may even mistype once";
    EXPECT_EQ(come("sweets", "7", ada), welcome);
    // Address 1 is shut out for Ada's account, but here it asks for account 0, the one of an
    // unknown player. The answer is "unknown" and not "later", so the address alone is not what is
    // blocked.
    EXPECT_EQ(come("sweets", "1", none), unknown) << "others behind that address are still heard";
    // So is Bo on a new machine while his brother guesses at his account on another.
    const doorkeeper::login bo{2, ada.password, false};
    while (come("guess", "8", bo, "brother") == unknown) {
    }
    EXPECT_EQ(come("sweets", "8", bo, "new machine"), welcome);
    // But whoever gives each guess another name of a machine does not get far.
    guesses = 0;
    // The names of the machines are "0", "1", "2" and so on, so no single machine ever guesses
    // twice. The bound of 100 ends the loop even if the door never shuts.
    while (guesses < 100 && come("guess", "9", bo, std::to_string(guesses)) == unknown)
        ++guesses;
    EXPECT_LT(guesses, 40);
    // A new password ends what was remembered.
    EXPECT_EQ(come("sweets", "7", {1, hash_Cheaply("toffee"), false}), unknown);
}

TEST_F(requests, the_keeper_can_give_a_new_password) {
    // From another program, while the service runs.
    const auto data = open_Saves(folder.path);
    // Each call asks the database itself through a new store, so it shows what is written there
    // and not what the running service remembers.
    const auto knows_Machine = [&] { return story_store(*data).find_Account(ada.myEmail, "her machine").knowsDevice; };
    EXPECT_EQ(ada.ask_Reason("loadAccount", {{"Device", "her machine"}}), "loadedAccount");
    EXPECT_TRUE(knows_Machine());
    EXPECT_TRUE(story_store(*data).change_Password(" Ada@home.example", doorkeeper::hash_Password("toffee")));
    EXPECT_FALSE(knows_Machine()) << "one of them may be the thief's";
    EXPECT_FALSE(story_store(*data).change_Password("bo@home.example", ""));
    EXPECT_EQ(ada.ask_Reason("loadAccount"), "NotFound");
    EXPECT_EQ(save(ada, begin(1)), "login") << "her story has not moved on";
    EXPECT_EQ(ada.ask("loadStory")->at("Cause"), "password");
    ada.myPass = "toffee";
    EXPECT_EQ(ada.ask_Reason("loadAccount"), "loadedAccount");
}

TEST_F(requests, a_try_that_arrives_late_replaces_nothing) {
    auto story = std::make_unique<profile_story>(1);
    story->newGame = story->needMoneySave = true;
    story->add_CritterBall();
    add_Critter(*story);
    const network::form first = write_Request(*story);
    for (const char* when : {"new game", "known story"}) {
        SCOPED_TRACE(when);
        // The first try hangs on the way, the game gives it up, and the player goes on.
        const network::form late = write_Request(*story);
        add_Critter(*story);
        story->setMoney(story->getMoney() + 5);
        const network::form heard = write_Request(*story);
        const auto reply = ada.ask("saveStory", heard);
        ASSERT_EQ(reply->at("Result"), "Success");
        EXPECT_EQ(ada.ask_Reason("saveStory", late), "NotFound");
        // The request was sent by hand, so the story has to be told of its answer by hand as well.
        // From here on it counts as saved, and the critter added below is a change of its own.
        story->take_Save_Reply(*reply);
        story->successful_Save();
        EXPECT_EQ(get_Stored(), describe(*story));
        add_Critter(*story);
        EXPECT_EQ(save(ada, *story), "") << "the game's own token still holds";
    }
    EXPECT_EQ(ada.ask_Reason("saveStory", first), "NotFound") << "nor does it begin the same story in another slot";
}

TEST_F(requests, a_deleted_story_does_not_come_back_with_its_first_save) {
    // Only the written request is kept, so the very same one can be sent again after the story is
    // gone. Slots 2 and 3 stay free all along, so lack of room cannot be what keeps it from coming
    // back.
    const network::form first = write_Request(begin(1));
    ASSERT_EQ(ada.ask_Reason("saveStory", first), "Success");
    ASSERT_EQ(ada.ask_Reason("deleteStory", {{"whichProfile", "1"}}), "Success");
    EXPECT_EQ(ada.ask_Reason("saveStory", first), "NotFound");
    EXPECT_EQ(save(ada, begin(2)), "") << "the next one in that slot";
    EXPECT_EQ(ada.ask_Reason("saveStory", first), "NotFound") << "nor in another slot";
}

TEST_F(requests, a_story_that_its_player_has_not_seen_is_not_deleted) {
    profile_story& story = begin(1);
    // The slash also parts the fields of the text that is sent as Seen, and the quotes and the
    // letter outside ASCII must survive the form and the comparison unchanged.
    story.myName = "Ada/\"B\u00f6\" 'C'";
    ASSERT_EQ(save(ada, story), "");
    const auto erase = [&](const std::string& seen) {
        return ada.ask_Reason("deleteStory", {{"whichProfile", "1"}, {"Seen", seen}});
    };
    // The last part is the money: a new story has 10, and after the save from the other window the
    // same text ends in 500. Once the story is gone even the old text gets "Success", so a
    // repeated deletion does no harm.
    const std::string before = story.myName + "/0/10";
    // In another window it goes on.
    story.setMoney(500);
    ASSERT_EQ(save(ada, story), "");
    EXPECT_EQ(erase(before), "changed");
    EXPECT_EQ(erase(story.myName + "/0/500"), "Success");
    EXPECT_EQ(erase(before), "Success") << "it is gone";
}

TEST_F(requests, the_keeper_can_forget_a_player) {
    ASSERT_EQ(save(ada, begin(1)), "");
    EXPECT_EQ(ada.ask_Reason("daily"), "dailyDone");
    // By the commands of the page, which name this very player.
    const std::string page = read_File(find_Own_Folder("docs") / "save-service.md").value();
    const std::size_t first = page.find("PRAGMA foreign_keys");
    open_Saves(folder.path)->run_Script(page.substr(first, page.find("END", first) - first));
    EXPECT_EQ(ada.ask_Reason("loadAccount"), "NotFound");
}

TEST_F(requests, what_comes_from_elsewhere_keeps_nobody_from_saving) {
    constexpr int balm = 3;
    const auto data = open_Saves(folder.path);
    // The two rounds differ in whether the game hears the answer to its last save before the gift
    // arrives. The deletion at the end frees slot 1 for the second round.
    for (const bool isHeard : {true, false}) {
        SCOPED_TRACE(isHeard);
        auto story = std::make_unique<profile_story>(1);
        story->newGame = story->needMoneySave = true;
        story->add_CritterBall();
        add_Critter(*story);
        ASSERT_EQ(save(ada, *story), "");
        add_Critter(*story);
        story->add_Item(balm, CATEGORY_MEDICINE);
        if (isHeard)
            ASSERT_EQ(save(ada, *story), "");
        else
            ASSERT_EQ(ada.ask_Reason("saveStory", write_Request(*story)), "Success");

        // The player fetches a gift in another window and looks at it there, and the service is brought up to date.
        data->run("UPDATE accounts SET daily = 0");
        ASSERT_EQ(ada.ask_Reason("daily"), "dailyDone");
        // Which item is drawn is not fixed, so it is overwritten with the one the story already
        // holds. The story's own balm and the gift then make two.
        data->run("UPDATE gifts SET item = ?", balm);
        EXPECT_THAT(get_Stored(), testing::HasSubstr("item 3 x2"));
        // Every ability flips between 0 and 1 behind the game's back. The next save must not be
        // refused because the stored critters differ from what the player's game last saw.
        data->run("UPDATE critters SET ability_selected = 1 - ability_selected");

        // The game has not seen the gift and now counts two of its own. With the gift the store
        // must hold three; taking the game's count as it is would lose one.
        story->add_Item(balm, CATEGORY_MEDICINE);
        EXPECT_EQ(save(ada, *story), "");
        EXPECT_THAT(get_Stored(), testing::HasSubstr("item 3 x3")) << "the gift waits for whoever has not seen it";
        EXPECT_THAT(get_Stored(), testing::HasSubstr("item 3 x3")) << "but comes once";
        ASSERT_EQ(ada.ask_Reason("deleteStory", {{"whichProfile", "1"}}), "Success");
    }
}

TEST_F(requests, an_account_has_room_for_ten_thousand_critters_but_not_for_everything) {
    profile_story& story = begin(1);
    ASSERT_EQ(save(ada, story), "");
    const auto data = open_Saves(folder.path);
    // A temporary table is seen only by the connection that made it, so the copies have to be made
    // through the same one. Without an id each copy gets a new one when it is inserted.
    data->run_Script("CREATE TEMP TABLE twin AS SELECT * FROM critters WHERE id = 1; UPDATE twin SET id = NULL");
    // The numbers start at 2, so one row fewer than the given count is added. One stored critter
    // and 9999 copies make 10000, the save brings 10001, and the second call makes 20000. The save
    // after that would be number 20001 and is refused.
    const auto multiply = [&](int critters) {
        data->run("INSERT INTO critters SELECT twin.* FROM twin, "
                  "(WITH RECURSIVE n(i) AS (SELECT 2 UNION ALL SELECT i + 1 FROM n WHERE i < ?) SELECT i FROM n)",
                  critters);
    };
    multiply(10000);
    add_Critter(story);
    EXPECT_EQ(save(ada, story), "");
    multiply(10000);
    add_Critter(story);
    EXPECT_EQ(save(ada, story), "full");
    auto stored = data->ask("SELECT count(*) FROM critters");
    EXPECT_TRUE(stored.next());
    EXPECT_EQ(stored.number(0), 20000) << "nothing of a refused save stays";
}

TEST_F(requests, nobody_can_use_up_the_numbers_of_critters) {
    profile_story& story = begin(1);
    ASSERT_EQ(save(ada, story), "");
    // SQLite keeps the highest id given so far in this table. With the largest 32-bit number
    // there, simply counting on would give ids that do not fit an int.
    open_Saves(folder.path)->run("UPDATE sqlite_sequence SET seq = ? WHERE name = 'critters'", INT32_MAX);
    for (int i = 0; i < 3; ++i) {
        add_Critter(story);
        // In the first round this is the critter just added. In later rounds it has to be found
        // again by the id that the service gave it.
        story.critterList[1]->level_Up();
        EXPECT_EQ(save(ada, story), "");
    }
    EXPECT_EQ(get_Stored(), describe(story));
}

TEST_F(requests, the_last_room_on_the_disk_is_for_those_who_play_already) {
    constexpr int all = 1 << 30; // MB, more than any disk has
    // No disk can have this much room left, so the service believes from the start that space is
    // short. The first small save still passes, while one with 1000 critters and a new account do
    // not.
    save_service tight(open_Saves(folder.path), {.data = folder.path, .room = all});
    neighbour player(tight, "ada@home.example");
    profile_story& story = begin(1);
    EXPECT_EQ(save(player, story), "");
    while (story.critterList.size() < 1000)
        add_Critter(story);
    EXPECT_EQ(save(player, story), "maintenance");
    neighbour newcomer(tight, "bo@home.example", "sweets & more");
    EXPECT_EQ(newcomer.ask_Reason("createAccount"), "maintenance");
    newcomer.myPass = "sweets";
    EXPECT_EQ(newcomer.ask_Reason("createAccount"), "short") << "everybody can reach this service, and guess";
}

TEST_F(requests, an_answer_counts_until_it_has_been_sent) {
    const std::string body = "Action=loadStory&Email=ada@home.example&Pass=sweets&ver=60";
    std::vector<save_service::question> unread(5);
    // The questions stay alive in the vector, and each holds an answer that was not sent yet. Four
    // are allowed for this sender and the fifth is refused. Clearing the vector gives them up, and
    // the next question is answered again.
    for (save_service::question& asked : unread) {
        const auto answer = service.begin(asked, save_service::endpoint::saves, body, ada.sender);
        EXPECT_EQ(answer->starts_with("Result=Success"), &asked != &unread.back()) << *answer;
    }
    unread.clear();
    EXPECT_EQ(ada.ask_Reason("loadStory"), "Success");
}

TEST_F(requests, each_element_belongs_to_some_players) {
    const auto data = open_Saves(folder.path);
    // The ids keep growing although each account is deleted at once, so no number is given twice.
    // In 200 of them the last digit 9 never appears.
    std::set<int> digits;
    for (int last = 0, i = 0; i < 200; ++i) {
        const int id = story_store(*data).add_Account(std::to_string(i), "");
        EXPECT_GT(id, last);
        digits.insert(id % 10);
        last = id;
        EXPECT_EQ(data->run("DELETE FROM accounts WHERE id = ?", id), 1) << "the next one is somebody else";
    }
    EXPECT_THAT(digits, testing::ElementsAre(0, 1, 2, 3, 4, 5, 6, 7, 8));
}

TEST_F(requests, loading_waits_for_nobody_and_needs_no_room_on_the_disk) {
    // As many sweets as the field takes letters.
    std::string name;
    for (int i = 0; i < 16; ++i)
        name += "\U0001F36C";
    profile_story& story = begin(1);
    story.myName = name;
    ASSERT_EQ(save(ada, story), "");
    const std::string stored = get_Stored();
    EXPECT_THAT(stored, testing::HasSubstr(name));
    // Nobody else can write as long as this lasts.
    const auto other = open_Saves(folder.path);
    // The lock is held until the test ends, so a load that has to write cannot succeed. The time
    // limit below also catches one that first waits for the lock and then goes on without it.
    const transaction writing(*other, transaction::kind::writing);
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(get_Stored(), stored);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

TEST(saves, take_no_more_room_because_somebody_always_reads) {
    const fresh_folder folder;
    const auto data = open_Saves(folder.path);
    std::vector<std::jthread> all;
    // The readers start 5 ms apart and each holds its view for 20 ms, so there is hardly a moment
    // without one. The threads are declared after the folder, so they are stopped and joined
    // before it is removed.
    for (int i = 0; i < 4; ++i) {
        all.emplace_back([&folder, i](const std::stop_token& end) {
            database reader(folder.path / "saves.db", database::access::reading);
            std::this_thread::sleep_for(std::chrono::milliseconds(5 * i));
            while (!end.stop_requested()) {
                const transaction moment(reader);
                EXPECT_TRUE(reader.ask("SELECT count(*) FROM accounts").next());
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
            }
        });
    }
    constexpr int MB = 1 << 20;
    const std::string much(MB, 'x');
    // One row is replaced again and again, so the data stay at about 1 MB while the log grows by
    // as much each time. A log that never began anew would hold all 200 MB and miss the limit of
    // 190. The product is an int, so this count cannot go above 2057.
    constexpr int written = 200;
    for (int i = 0; i < written; ++i)
        data->run("INSERT OR REPLACE INTO accounts (id, email, password) VALUES (1, 'ada', ?)", much);
    // On a busy machine it may begin anew only at its second or third try, after 80 or 160 MB.
    EXPECT_LT(std::filesystem::file_size(folder.path / "saves.db-wal"), (written - 10) * MB);
}

TEST(saves, make_room_for_themselves_after_somebody_has_read_for_long) {
    const fresh_folder folder;
    const auto file = folder.path / "saves.db";
    const auto data = open_Saves(folder.path);
    constexpr int MB = 1 << 20;
    {
        database reader(file, database::access::reading);
        const transaction moment(reader);
        // This first read fixes the reader's view before the large row is written. The 9 MB must
        // then stay in the log, and the main file remains small.
        EXPECT_FALSE(reader.ask("SELECT 1 FROM accounts").next());
        data->run("INSERT INTO accounts (email, password) VALUES ('ada', ?)", std::string(9 * MB, 'x'));
    }
    EXPECT_LT(std::filesystem::file_size(file), MB);
    // On a disk that is full of it no save is committed any more.
    { const transaction refused(*data, transaction::kind::writing); }
    // The transaction above wrote nothing and was not committed, yet the row has moved into the
    // main file and the log is empty. So the clearing up happens when a writing transaction
    // begins, and it could not before the reader had gone.
    EXPECT_GT(std::filesystem::file_size(file), 9 * MB);
    EXPECT_EQ(std::filesystem::file_size(folder.path / "saves.db-wal"), 0);
}

TEST(saves, that_share_a_commit_are_stored_only_for_those_who_hear_so) {
    const fresh_folder folder;
    const auto data = open_Saves(folder.path);
    // There is room for a small account, not for a large one.
    data->run_Script("PRAGMA max_page_count = 1");
    work_queue queue(*data);
    // A fault becomes its cause, so the threads below can return it as plain text. An address that
    // is taken has an empty cause, a lack of room has "full". SQLite does not lower the page limit
    // below the present size, so only space within existing pages is left.
    const auto add = [&](const char* email, std::size_t size) {
        try {
            return queue.run([&] {
                data->run("INSERT INTO accounts (email, password) VALUES (?, ?)", email, std::string(size, 'x'));
                return std::string("stored");
            });
        } catch (const database_fault& fault) {
            return fault.cause;
        }
    };
    EXPECT_EQ(add("ada", 1), "stored");
    for (const auto& [email, size, reason] : {std::tuple{"ada", 1, ""}, {"bo", 100000, "full"}}) {
        const std::string other = std::string("beside ") + email;
        std::vector<std::future<std::string>> heard;
        // This job keeps the queue busy while the two others line up behind it, 100 ms apart so
        // that their order is known. Their futures must not be waited for in here, since they
        // cannot finish before this job does.
        queue.run([&] {
            // Both wait for this one, and then share a commit.
            for (const auto& [who, much] : {std::pair{email, size}, {other.c_str(), 1}}) {
                heard.push_back(std::async(std::launch::async, add, who, much));
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
            }
            return std::string();
        });
        EXPECT_EQ(heard[0].get(), reason);
        // What the second one hears must match what is stored, whichever it is. Beside a taken
        // address it has to be stored; beside an account that is too large both may fail.
        const bool isTold = heard[1].get() == "stored";
        EXPECT_EQ(data->ask("SELECT 1 FROM accounts WHERE email = ?", other).next(), isTold);
        EXPECT_TRUE(isTold || size > 1) << "an address that is taken is nobody else's trouble";
    }
}

TEST(saves, are_stored_whole_or_not_at_all_when_memory_runs_out) {
    const fresh_folder folder;
    const auto data = open_Saves(folder.path);
    work_queue queue(*data);
    // The limit is set between two statements, so the insert has worked when the update runs out
    // of memory. It holds for the whole process, and 0 lifts it again, which must happen before
    // the next case.
    const auto add = [&](const char* email, int memory) {
        return queue.run([&] {
            data->run("INSERT INTO accounts (email, password) VALUES (?, '')", email);
            sqlite3_hard_heap_limit64(memory);
            data->run("UPDATE accounts SET password = ?", std::string(100000, 'x'));
            return std::string("stored");
        });
    };
    EXPECT_THROW(add("ada", 1), database_fault);
    sqlite3_hard_heap_limit64(0);
    EXPECT_EQ(add("bo", 0), "stored");
    // The change is given up without a commit, but with a limit of one byte even undoing it may
    // fail. The queue must then throw instead of committing. At the end only "bo" and "di" are
    // there to be deleted.
    const auto refuse = [&] {
        const transaction change(*data);
        data->run("INSERT INTO accounts (email, password) VALUES (?, '')", "cy");
        sqlite3_hard_heap_limit64(1);
        return std::string("refused");
    };
    EXPECT_THROW(queue.run(refuse), database_fault) << "what was refused would be stored with the rest";
    sqlite3_hard_heap_limit64(0);
    EXPECT_EQ(add("di", 0), "stored");
    EXPECT_EQ(data->run("DELETE FROM accounts"), 2);
}

TEST(saves, are_seen_as_they_are_after_memory_ran_out) {
    const fresh_folder folder;
    const auto data = open_Saves(folder.path);
    // Memory runs out after the account was looked up, when the reading is about to end. If the
    // reader stayed in that old view, it would miss the account that is added afterwards.
    readers reading(data->get_File());
    const auto is_Known = [&](int memory) {
        return reading.run([&](story_store& stored) {
            const bool isKnown = stored.find_Account("ada", "").account != 0;
            sqlite3_hard_heap_limit64(memory);
            return isKnown;
        });
    };
    EXPECT_FALSE(is_Known(1));
    sqlite3_hard_heap_limit64(0);
    data->run("INSERT INTO accounts (email, password) VALUES ('ada', '')");
    EXPECT_TRUE(is_Known(0));
}

TEST_F(requests, a_save_waits_while_another_program_writes) {
    ASSERT_EQ(save(ada, begin(1)), "");
    const auto other = open_Saves(folder.path);
    // The optional lets the other thread give up the lock after 200 ms by resetting it. That
    // thread must be joined before the optional goes away, because it uses it by reference.
    std::optional<transaction> writing(std::in_place, *other, transaction::kind::writing);
    std::thread end([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        writing.reset();
    });
    profile_story& story = *account::playerAccount->get_Story_Profile(1);
    story.setMoney(99);
    EXPECT_EQ(save(ada, story), "");
    end.join();
}

TEST_F(requests, gifts_come_once_with_the_next_load) {
    profile_story& begun = begin(1);
    constexpr int grownUp = 25;
    // The gift depends on what the story holds and has won: with this critter and level 1
    // completed, the weekly one is expected to be firstFriend.
    begun.critterList[0]->num = grownUp;
    begun.set_Level_Completed(1);
    ASSERT_EQ(save(ada, begun), "");
    for (const auto& [action, reason] : {std::pair{"daily", "dailyDone"}, {"weekly", "weeklyDone"}}) {
        EXPECT_EQ(ada.ask_Reason(action), reason);
        EXPECT_EQ(ada.ask_Reason(action), "CodeUsed");
    }
    // One that was taken while the clock was wrong does not keep others away.
    const auto data = open_Saves(folder.path);
    // This moves the day of the last gift into the future, as a wrong clock would have left it.
    // The gift that can then be fetched again is the third row, which is deleted so that the five
    // counted lines hold one daily gift and one critter.
    EXPECT_EQ(data->run("UPDATE accounts SET daily = daily + 30"), 1);
    EXPECT_EQ(ada.ask_Reason("daily"), "dailyDone");
    EXPECT_EQ(data->run("DELETE FROM gifts WHERE id = 3"), 1);
    const std::string stored = get_Stored();
    EXPECT_EQ(std::ranges::count(stored, '\n'), 5) << "story, critter, its new friend, ball and gift:\n" << stored;
    EXPECT_EQ(get_Stored(), stored);

    game.emplace(ada);
    const profile_story* story = game->load(1);
    ASSERT_TRUE(story);
    const profile_critter& friendly = *story->critterList.at(1);
    EXPECT_EQ(story->partyList[1], &friendly);
    EXPECT_EQ(friendly.num, firstFriend) << "nothing else brings the two for the secret of level 1";
    EXPECT_GT(friendly.shiny, 0);
    EXPECT_GT(friendly.move1, 0);
    EXPECT_EQ(friendly.nickname, friendly.name);
}

TEST_F(requests, a_critter_from_a_gift_stands_right_behind_the_party) {
    ASSERT_EQ(save(ada, begin(9)), "");
    EXPECT_EQ(ada.ask_Reason("weekly"), "weeklyDone");
    game.emplace(ada);
    const profile_story* story = game->load(1);
    ASSERT_TRUE(story);
    EXPECT_EQ(story->critterList.size(), 10U);
    // Six critters are in the party, so index 6 is the first place behind it. The gift goes there
    // and not to the end of the ten.
    EXPECT_GT(story->critterList[6]->shiny, 0);
}

TEST_F(requests, each_daily_gift_is_a_new_item_that_serves_somebody) {
    profile_story& begun = begin(1);
    profile_critter& who = *begun.critterList[0];
    who.num = 3;
    constexpr int longGrass = 285;
    who.add_Attack(longGrass);
    constexpr int birthdayCandle = 17, dullMarble = 24, emberTassel = 39, mossTassel = 40, locketOf9 = 72,
                  locketOf3 = 74;
    ASSERT_EQ(save(ada, begun), "");
    const auto data = open_Saves(folder.path);
    std::vector<std::string> items;
    // Gifts are fetched until item 10 comes a second time, which marks a full round; its second
    // coming is then dropped. All others must be different, and the loop would not end if item 10
    // were never given.
    while (std::ranges::count(items, "10") < 2) {
        EXPECT_EQ(data->run("UPDATE accounts SET daily = 0"), 1);
        items.push_back(ada.ask("daily")->at("Item"));
    }
    items.pop_back();
    EXPECT_EQ(std::set(items.begin(), items.end()).size(), items.size());
    for (const int item : {locketOf3, mossTassel})
        EXPECT_THAT(items, testing::Contains(std::to_string(item)));
    for (const int item : {birthdayCandle, dullMarble, emberTassel, locketOf9})
        EXPECT_THAT(items, testing::Not(testing::Contains(std::to_string(item))));
}

TEST(gifts, wake_no_secret_wave_in_a_level_that_was_never_won) {
    // The gift is drawn by chance, so each level is tried 25 times. The draw gets number - 1 as
    // the progress, so for level 5 only four levels have been won.
    for (int draw = 0; draw < 25; ++draw) {
        for (const int number : {1, 2, 5}) {
            test_level run;
            utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
            run.add_Party(firstFriend, 5);
            run.story.partyList[1] = &run.story.add_Critter(draw_Gift_Critter(number - 1, 1));
            run.story.currentPlayingLevel = number;
            auto made = levelUtility::get_Level(run.root.get());
            const screen_Level& level = *made;
            change_Screen(*run.root, std::move(made));
            EXPECT_FALSE(level.is_Secret()) << number << ": " << run.story.partyList[1]->shiny;
        }
    }
}

TEST(take_back, tells_a_full_disk_from_a_story_that_has_moved_on) {
    const fresh_folder folder;
    const auto data = open_Saves(folder.path);
    data->run_Script(R"(
INSERT INTO accounts VALUES (1, '', '', 0, 0);
INSERT INTO stories (id, account, slot, name, version, gender) VALUES (1, 1, 1, '', 1, 1);
INSERT INTO items
WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 9999) SELECT 1, i, 1 FROM n)");
    // The recorder has to exist before the rows are deleted, or there would be nothing to undo.
    const change_recorder recorder(*data);
    data->run("DELETE FROM items");
    const std::string undo = recorder.get_Undo();
    // VACUUM gives the freed pages back, and the limit then holds the file at its new small size.
    // Without it the 9999 rows would fit into the old pages again, and no lack of room would show.
    data->run_Script("VACUUM; PRAGMA max_page_count = 1");
    try {
        (void)take_Back(*data, undo);
        ADD_FAILURE() << "the player may try again";
    } catch (const database_fault& fault) {
        EXPECT_EQ(fault.cause, "full");
    }
}

TEST(schema, an_older_database_is_copied_and_brought_up_to_date) {
    const fresh_folder folder;
    {
        // Only the first schema step is run and the version is set by hand, which gives a database
        // as the first version would have left it.
        database old(folder.path / "saves.db");
        old.run_Script(get_Schema_Steps()[0]);
        old.run_Script("PRAGMA user_version = 1");
        old.run("INSERT INTO accounts (email, password) VALUES (?, ?)", "ada@home.example",
                doorkeeper::hash_Password("sweets"));
        // Of species whose abilities stand in another order since, each with another one.
        old.run_Script(R"(
INSERT INTO stories (account, slot, name, version, gender) VALUES (1, 1, 'Ada', 1, 1);
INSERT INTO critters SELECT NULL, 1, column1, column2, 0, 0, 70, 0, 1, 0, 0, 0, 1, column3, 1, 0, '', ''
    FROM (VALUES (0, 382, 0), (1, 382, 1), (2, 382, 2), (3, 23, 0), (4, 24, 1)))");
    }
    {
        save_service service(open_Saves(folder.path), {.companion = true});
        neighbour ada(service, "ada@home.example");
        EXPECT_EQ(ada.ask_Reason("daily"), "dailyDone");
    }
    const auto saves = open_Saves(folder.path);
    // For species 382 the old choices 0, 1 and 2 become 1, 2 and 0; for 23 a 0 becomes 1, and for
    // 24 a 1 becomes 0. In the order of the ids that reads "1,2,0,1,0".
    auto abilities = saves->ask("SELECT group_concat(ability_selected) FROM (SELECT * FROM critters ORDER BY id)");
    ASSERT_TRUE(abilities.next());
    EXPECT_EQ(abilities.text(0), "1,2,0,1,0");
    database copy(folder.path / "saves-of-version-1.db");
    EXPECT_TRUE(copy.ask("SELECT 1 FROM accounts").next());
    // The copy is given a version higher than the program knows and takes the place of the real
    // file, so opening it must fail.
    copy.run_Script("PRAGMA user_version = 99");
    std::filesystem::rename(folder.path / "saves-of-version-1.db", folder.path / "saves.db");
    EXPECT_THROW(open_Saves(folder.path), database_fault) << "data of a newer program stay untouched";
}

} // namespace
