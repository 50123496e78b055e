/*
 * Runs whole sessions against a real service and checks what survives them. The first two tests
 * fill a story, save it, load it in a new game and compare both as text from describe. The text is
 * kept outside the scope of the first game, so it outlasts the story it was taken from. The last
 * test leaves stories aside and looks at which connections are accepted.
 */
#include "front/web.h"
#include "save_service/played_story.h"

#include <thread>

namespace {

using testing::Test;

/// A new game with critters of all variants, no two values alike where they could be mixed up, and everything in the
/// bag.
void fill(profile_story& story, int seed) {
    // These characters separate or escape fields in a form-encoded request, so an unescaped name
    // would be cut or altered.
    story.myName = "Ada & Bo = 100%";
    story.currentVersion = 2;
    story.setMoney(1000 + seed);
    story.set_Level_Attempted(12);
    story.set_Level_Completed(11);
    story.add_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED, 7);
    constexpr int variants[] = {0,  1,  2,  3,  4,  5,  6, 7, 8, 9, 10, 11, 12, 13, 14,
                                15, 16, 17, 18, 19, 21, 0, 1, 2, 3, 4,  5,  6,  7,  8};
    int i = 0;
    for (const int variant : variants) {
        auto who = std::make_unique<profile_critter>();
        // What is new in the table has to arrive as well.
        for (const saved_value& one : saved_critter::get_Values()) {
            if (one.number)
                (*who).*one.number = i + 1;
        }
        // The seed shifts this number by one between the stories of Ada and Bo: i = 4 gives 81 for
        // her and 82 for him.
        who->num = 20 * i + 1 + seed;
        who->shiny = variant;
        who->gender = i % 4;
        who->set_Level(i == 0 ? 110 : 3 * i + 2);
        // The largest signed 32-bit number, to see that nothing on the way narrows it.
        who->experience = i == 0 ? 2147483647 : 1000 * i;
        // Critter 1 has four zeros; the others get runs that do not overlap, such as 9 to 12 for i
        // = 2.
        for (int slot = 1; slot <= 4; ++slot)
            who->get_Move(slot) = i == 1 ? 0 : 4 * i + slot;
        who->moveSelected = i % 4 + 1;
        who->abilitySelected = i % 3;
        who->targetingType = i % 9 + 1;
        who->set_HeldItem(i % 2 ? 11 + i : 0);
        who->nickname = "Näme & " + std::to_string(i);
        who->myTag = i % 5 ? "n" : "h";
        story.add_Critter(std::move(who));
        ++i;
    }
    const finder_Items catalogue;
    for (const auto& [num, item] : catalogue.get_All()) {
        // The count is num % 3 + 1: item 3 comes once, item 4 twice, item 5 three times. Item 2
        // would come three times by this rule and is held to one.
        for (int count = num % 3 + (num == 2 ? -1 : 1); count > 0; --count)
            story.add_Item(num, item.category);
    }
}

TEST(round_trip, a_load_finds_everything_that_was_saved) {
    real_service service;
    player ada(service, "ada@home.example");
    ASSERT_EQ(ada.ask("createAccount")->at("Reason"), "loadedAccount");
    std::string saved;
    {
        game_memory game(ada);
        profile_story& story = game.begin(2);
        fill(story, 0);
        ASSERT_EQ(save(ada, story), "");
        saved = describe(story);
        // One line for the story, 30 for the critters and one for each kind of item, however many
        // of it are in the bag.
        EXPECT_EQ(std::ranges::count(saved, '\n'), 1 + 30 + static_cast<int>(finder_Items().get_All().size()));
    }
    service.restart();
    ada.connect(service);
    game_memory game(ada);
    profile_story* story = game.load(2);
    ASSERT_TRUE(story);
    EXPECT_EQ(describe(*story), saved);
    EXPECT_EQ(story->partyList.back(), story->critterList[5].get()) << "six are in the party";

    // Every kind of change, and the party put into another order.
    profile_critter& first = *story->critterList[0];
    // Where experience, moveSelected, targetingType and myTag are written directly, the test
    // raises the matching saveInfo flag itself. Methods such as level_Up and evolve get no such
    // help.
    first.experience = 5;
    first.saveInfo.needExp = true;
    story->critterList[1]->add_Attack(99);
    story->critterList[1]->set_HeldItem(17, true);
    story->critterList[2]->level_Up();
    story->critterList[3]->moveSelected = 1;
    story->critterList[3]->saveInfo.needMoveSelected = true;
    story->critterList[4]->targetingType = 9;
    story->critterList[4]->saveInfo.needTarget = true;
    story->critterList[5]->evolve();
    story->critterList[5]->nickname = "Again";
    story->critterList[6]->myTag = "h2";
    story->critterList[6]->saveInfo.needTag = true;
    story->critterList[7]->release();
    for (const saved_value& one : saved_critter::get_Values()) {
        profile_critter& twin = *story->critterList[8];
        // Critter 8 takes over the numbers of critter 10: a value that fill left at i + 1 goes
        // from 9 to 11.
        twin.saveInfo.*one.changed = true;
        if (one.number)
            twin.*one.number = (*story->critterList[10]).*one.number;
    }
    std::swap(story->critterList[0], story->critterList[9]);
    while (!story->use_Item(3)) {
    }
    story->setMoney(7);
    ASSERT_EQ(save(ada, *story), "");
    saved = describe(*story);
    // One line for the story, 29 for the critters and one kind of item fewer, since fill gave a
    // single item 3: 1 + 29 - 1 = 29.
    EXPECT_EQ(std::ranges::count(saved, '\n'), 29 + static_cast<int>(finder_Items().get_All().size()))
        << "the released critter and the item that was used up are gone";
    story = game.load(2);
    ASSERT_TRUE(story);
    EXPECT_EQ(describe(*story), saved);
}

TEST(round_trip, nobody_reaches_the_stories_of_others) {
    real_service service;
    player ada(service, "ada@home.example");
    player bo(service, "bo@home.example");
    std::string saved[2];
    int foreign = 0;
    for (player* who : {&ada, &bo}) {
        ASSERT_EQ(who->ask("createAccount")->at("Result"), "Success");
        game_memory game(*who);
        profile_story& story = game.begin(1);
        fill(story, who == &bo);
        ASSERT_EQ(save(*who, story), "");
        saved[who == &bo] = describe(story);
        // Read after Ada's save and carried over to Bo's pass, where the condition leaves it as it
        // is.
        foreign = who == &ada ? story.critterList[4]->saveID : foreign;
    }
    {
        // Bo's game claims to own a critter of Ada's.
        game_memory game(bo);
        profile_story* story = game.load(1);
        ASSERT_TRUE(story);
        story->critterList[4]->saveID = foreign;
        story->critterList[4]->release();
        // A change to Bo's own story beside the foreign critter: the comparison below expects that
        // it is not kept either.
        story->setMoney(0);
        EXPECT_EQ(save(bo, *story), "refused");
    }
    for (player* who : {&ada, &bo}) {
        game_memory game(*who);
        profile_story* story = game.load(1);
        ASSERT_TRUE(story);
        EXPECT_EQ(describe(*story), saved[who == &bo]);
        for (const char* when : {"the first time", "again, since the game never heard the answer"})
            EXPECT_EQ(who->ask_Reason("deleteStory", {{"whichProfile", "1"}}), "Success") << when;
        EXPECT_FALSE(game.load(1));
    }
}

TEST(connection, the_game_trusts_its_own_service_only) {
    // As in an office, whose proxy cannot know this machine's own service.
    setenv("https_proxy", "http://127.0.0.1:9", 1);
    const real_service own;
    const real_service other;
    // The request goes to own in both calls; what differs is the certificate that the client
    // accepts.
    const auto ask = [&own](const real_service& trusted) {
        web_client web(trusted.get_Certificate());
        const auto request = web.post("https://127.0.0.1:" + std::to_string(own.get_Port()) + "/kova3/swf/save.php",
                                      {{"Action", "loadAccount"}});
        while (request->get_State() == web_request::state::waiting)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return request->get_Reply();
    };
    EXPECT_EQ(ask(own), "Result=Failure&Reason=oldVersion");
    EXPECT_EQ(ask(other), "Result=Failure&Reason=unreached&Cause=certificate");

    player giant(own, "ada@home.example");
    EXPECT_EQ(giant.ask_Reason("createAccount", {{"extra", std::string(2 << 20, 'x')}}), "no answer");
    EXPECT_EQ(giant.ask_Reason("loadAccount"), "NotFound") << "the service is still there, and has made no account";
}

} // namespace
