/*
 * Drives the story menus by pressing buttons and keys, feeding raw service replies through
 * answer(), and comparing the page in front, the last request and the story in memory. Tests of
 * the slot page let open_Stories() request and answer the list first. Tests of a running story let
 * play() put one in slot 1 and then show() the screen they need. Both paths share the static
 * account::playerAccount and account::playerProfile, which the screens read and change. Time
 * passes through tick(), so the order of press, ticks and answer is part of what is tested.
 */
#include "menus/menu_game.h"
#include "menus/screen_chapter_select.h"
#include "menus/screen_level_select.h"
#include "menus/screen_mode.h"
#include "platform/web_form.h"
#include "shell/messages.h"

namespace {

using testing::Contains;
using testing::Pair;

/// What the service says of the story in slot 2, or of no story at all.
std::string list_Stories(bool hasOne) {
    // The block starts with the flag for a story; slot number and values follow when there is one.
    // The slot page later shows 250 as money and 4 as the level beaten, so the order of the values
    // matters.
    dataExtracter block;
    block.data = convertIntToString(hasOne);
    if (hasOne) {
        block.data += convertIntToString(2);
        for (const int number : {250, 4, 5})
            block.create_Value_From_String(convertIntToString(number));
    }
    block.close_Block();
    // The ampersand in the name is percent-encoded as %26, since a bare one would end the field.
    // The slot page has to show it decoded.
    return "Result=Success&extra=" + block.data + "&Nickname2=Ada%20%26%20Bo&Version2=2";
}

// The account is static and would outlive a test, so the destructor drops it. That happens before
// the base part is torn down, because a derived destructor runs first.
struct story_screens : menu_game {
    story_screens() {
        account::playerAccount = std::make_unique<account>("ada@home.example", "sweets", game->get_Main());
        change_Screen(game->get_Main(), std::make_unique<screen_Mode>(&game->get_Main()));
    }
    ~story_screens() override { account::playerAccount.reset(); }

    // Expects the mode screen in front, where hs_story is. A failed ASSERT here ends this helper
    // but not the test that called it.
    void open_Stories(bool hasOne) {
        ASSERT_TRUE(click("hs_story"));
        answer(list_Stories(hasOne));
        ASSERT_EQ(get_Front_Name(), "bg_mode_story");
    }
    /// A story in slot 1 that is being played.
    profile_story& play(int completed) {
        // The account takes over the new story, and playerProfile is then fetched back from it, so
        // both mean the same object. Each call replaces slot 1, so a reference from an earlier
        // call must not be used any more.
        account::playerAccount->set_Story_Profile(1, std::make_unique<profile_story>(1));
        account::playerProfile = account::playerAccount->get_Story_Profile(1);
        // With false the progress leaves nothing to be saved: after play(18) need_Any_Save() is
        // still false. Tests that need an unsaved change have to make one themselves, with
        // setMoney() or catch_One().
        account::playerProfile->set_Level_Completed(completed, false);
        return *account::playerProfile;
    }
    /// Without a critter no story has really begun.
    static void catch_One(profile_story& story) {
        auto caught = std::make_unique<profile_critter>();
        caught->num = 1;
        caught->set_Level(5);
        // Ownership moves to the story, which now has something to save. The tests on closing the
        // window rely on that.
        story.add_Critter(std::move(caught), false);
    }
    // Goes through the popup of the main object and does not check it for null, so it may be
    // called only while the save dialog is open.
    clip& get_Last_Save() { return game->get_Main().get_Popup()->get_BG()->get_Clip("actual"); }
    void show(std::unique_ptr<gameObj_Screen> screen) {
        change_Screen(game->get_Main(), std::move(screen));
        wait_For_Light();
    }
};

TEST_F(story_screens, a_filled_slot_is_entered_or_deleted) {
    open_Stories(true);
    // Frame 1 marks an empty slot; the same frame is expected of slot 2 once its story has been
    // deleted.
    EXPECT_EQ(get_Front().get_Clip("profile_1").get_Frame(), 1);
    EXPECT_EQ(get_Front().get_Clip("profile_2/bg").get_Frame(), 2);
    EXPECT_EQ(get_Front().get_Text("profile_2/userInfo").text, "Ada & Bo\nLevel Beaten: 4\nMoney: 250");

    ASSERT_TRUE(click("profile_2/delete"));
    ASSERT_EQ(get_Front_Name(), "popup_Delete_Profile");
    tick(10);
    // Declining has to leave the slot as it was, so that delete can be pressed a second time.
    ASSERT_TRUE(click("actual/btn_no"));
    ASSERT_TRUE(click("profile_2/delete"));
    tick(10);
    ASSERT_TRUE(click("actual/btn_yes"));
    EXPECT_THAT(web->sent.back(), Contains(Pair("whichProfile", "2")));
    // The request repeats what the slot showed, as name, level and money. Here the level 4 comes
    // before the money 250, the reverse of their order in the list.
    EXPECT_THAT(web->sent.back(), Contains(Pair("Seen", "Ada & Bo/4/250")));
    answer("Result=Success");
    click_At(10, 10);
    EXPECT_EQ(get_Front().get_Clip("profile_2").get_Frame(), 1);
}

TEST_F(story_screens, a_story_stays_unless_the_service_has_deleted_it) {
    // The first entry spells out the pair type, and the braced entries after it are converted to
    // that type. The replies cover a refusal that leaves the player on the page, an unreadable
    // answer, and refusals that end at the main page.
    for (const auto& [reply, screen] : {std::pair{"Result=Failure&Reason=busy", "bg_mode_story"},
                                        {"rubbish", "bg_mode_story"},
                                        {"Result=Failure&Reason=NotFound", "bg_main"},
                                        {"Result=Failure&Reason=NotFound&Cause=password", "bg_main"},
                                        {"Result=Failure&Reason=hacking", "bg_main"}}) {
        open_Stories(true);
        ASSERT_TRUE(click("profile_2/delete"));
        tick(10);
        ASSERT_TRUE(click("actual/btn_yes"));
        answer(reply);
        click_At(10, 10);
        // Whatever the reply, the story must still be in memory, even where the player is sent
        // away from the slots.
        EXPECT_TRUE(account::playerAccount->get_Story_Profile(2)) << reply;
        EXPECT_EQ(get_Screen().get_BG()->get_Art()->name, screen) << reply;
        // Some replies end on bg_main and others on the slot page, but the next round starts with
        // hs_story, which needs the mode screen.
        show(std::make_unique<screen_Mode>(&game->get_Main()));
    }
}

TEST_F(story_screens, a_story_that_was_played_on_elsewhere_is_shown_anew_before_it_can_be_deleted) {
    open_Stories(true);
    ASSERT_TRUE(click("profile_2/delete"));
    tick(10);
    ASSERT_TRUE(click("actual/btn_yes"));
    answer("Result=Failure&Reason=changed");
    click_At(10, 10);
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "loadStory")));
}

TEST_F(story_screens, a_double_click_presses_nothing_behind_the_dialog_that_it_closes) {
    open_Stories(true);
    ASSERT_TRUE(click("profile_2/delete"));
    tick(10);
    // Measured before the first click, because the button goes away with the dialog and could not
    // be looked up afterwards.
    const point keep = get_Front().get_Clip("actual/btn_no").get_Stage_Bounds().middle();
    click_At(keep.x, keep.y);
    // The second click comes 4 ticks after the one that closed the dialog and must be swallowed.
    // The third comes after 8 ticks in all and has to reach the page behind.
    tick(4);
    click_At(keep.x, keep.y);
    EXPECT_EQ(get_Front_Name(), "bg_mode_story");
    tick(4);
    click_At(keep.x, keep.y);
    EXPECT_EQ(get_Front_Name(), "popup_default") << "whoever clicks on and on means the page of the story behind it";
}

TEST_F(story_screens, every_faulty_answer_leads_back_to_the_menu) {
    // Each reply is made a std::string so that the comparison with "rubbish" below compares text;
    // two const char* would compare addresses.
    for (const std::string reply : {"", "rubbish", "Result=Failure&Reason=hacking", "Result=Perhaps"}) {
        ASSERT_TRUE(click("hs_story"));
        // A click during the wait must not close the dialog, or the answer would arrive with
        // nobody waiting for it.
        click_At(400, 240);
        EXPECT_EQ(get_Front_Name(), "popup_default") << "it waits";
        answer(reply);
        tick(8);
        EXPECT_EQ(get_Front().get_Text("popUp").text,
                  "The server sent a faulty response...\nClick anywhere to go back.");
        // Whichever way the player leaves, the slots are not shown as if they were empty.
        if (reply == "rubbish")
            myStage->key_Down({KEY_ESCAPE});
        else
            click_At(400, 240);
        // Ending on the mode screen is also what lets the next round press hs_story again.
        EXPECT_EQ(get_Front_Name(), "bg_mode") << reply;
    }
}

TEST_F(story_screens, whoever_has_a_damaged_list_begins_without_it) {
    // A copy, so that the last check compares with the password from before the clicks, whatever
    // they do to the account.
    const std::string password = account::playerAccount->myPass;
    ASSERT_TRUE(click("hs_story"));
    answer("Result=Failure&Reason=DatabaseConnection&Cause=damaged");
    tick(8);
    click_At(400, 240);
    EXPECT_EQ(get_Front().get_Label(), "errorDamaged");
    ASSERT_TRUE(click("hs_anew"));
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "createAccount")));
    EXPECT_THAT(web->sent.back(), Contains(Pair("Pass", password)));
}

TEST_F(story_screens, whoever_has_a_new_password_is_asked_for_it) {
    const std::string told = "Result=Failure&Reason=NotFound&Cause=password";
    for (const char* press : {"", "profile_2/hs_entergame", "profile_2/delete"}) {
        show(std::make_unique<screen_Mode>(&game->get_Main()));
        // Without a press, the request for the list itself is refused. With one, the list arrives
        // and the refusal answers the request to enter or to delete.
        if (*press) {
            open_Stories(true);
            ASSERT_TRUE(click(press));
            tick(10);
            // The result is not asserted because only deleting asks for confirmation; entering a
            // story has sent its request already.
            click("actual/btn_yes");
        } else {
            ASSERT_TRUE(click("hs_story"));
        }
        answer(told);
        ASSERT_EQ(get_Front().get_Label(), "errorNotFound") << press;
        EXPECT_EQ(get_Front().get_Text("faultTF").text, "Your password is new");
    }
}

TEST_F(story_screens, a_story_with_a_wrong_check_value_is_refused) {
    open_Stories(true);
    ASSERT_TRUE(click("profile_2/hs_entergame"));
    // The reply claims success, but its CS does not fit the data. The story must be refused and
    // the player taken to the main page.
    answer("Result=Success&extra3=aaa&extra5=bbb&CS=1");
    EXPECT_EQ(get_Front().get_Text("popUp").text, "Suspected of Hacking!\nClick anywhere to continue.");
    click_At(400, 240);
    EXPECT_EQ(get_Front_Name(), "bg_main");
}

TEST_F(story_screens, the_first_scene_gives_a_version_a_name_and_a_critter) {
    open_Stories(false);
    ASSERT_TRUE(click("profile_3"));
    ASSERT_EQ(get_Front_Name(), "cutscene_intro");
    EXPECT_FALSE(get_Front().get_Clip("btn_skip").visible);
    // Ticks until the scene has stopped and the button is on the current frame, then presses it.
    // The limit of 300 ticks makes a scene that never stops fail instead of hanging. The button
    // must exist in the scene even while it is not shown, because the result of find() is used
    // unchecked.
    const auto play_To = [&](const char* button) {
        for (int ticks = 0; ticks < 300 && (get_Front().is_Playing() || !get_Front().find(button)->is_On_Frame());
             ++ticks)
            tick();
        return click(button);
    };
    ASSERT_TRUE(play_To("btn_next"));
    ASSERT_TRUE(play_To("btn_next"));
    // A fixed number of ticks instead of play_To(), which would wait for the scene to stop; the
    // version button has to work while it is still playing.
    tick(24);
    EXPECT_TRUE(get_Front().is_Playing());
    ASSERT_TRUE(click("btn_version_2")) << "also while the cards settle";
    // The press itself succeeds without a name, but the scene must stay where it is. The same
    // button is pressed again once the name is filled in.
    ASSERT_TRUE(play_To("btn_name"));
    EXPECT_FALSE(get_Front().is_Playing()) << "a name is needed";
    // The outer spaces are expected back in myName, so the name is stored as typed.
    get_Front().get_Text("char_Name").text = " Ada ";
    ASSERT_TRUE(play_To("btn_name"));
    ASSERT_TRUE(play_To("btn_end"));

    EXPECT_EQ(get_Front_Name(), "bg_story_Chapter_1_Select");
    // This test never calls play(), so the story read here is the one that the menus and the scene
    // have made.
    const profile_story& story = *account::playerProfile;
    EXPECT_EQ(story.currentVersion, 2);
    EXPECT_EQ(story.myName, " Ada ");
    ASSERT_EQ(story.critterList.size(), 1u);
    EXPECT_EQ(story.critterList[0]->num, 172);
    EXPECT_TRUE(story.critterList[0]->saveInfo.needCaptured);
    // The first critter is in the list and marked as still to be saved, but it has not been put
    // into the party.
    EXPECT_EQ(story.partyList[0], nullptr);
}

TEST_F(story_screens, a_failed_save_keeps_everything_and_can_be_tried_again) {
    profile_story& story = play(0);
    // Changing the money sets needMoneySave, which has to survive each failed save below and be
    // cleared by the one that succeeds.
    story.setMoney(99);
    show(std::make_unique<screen_Level_Select_Intro>(&game->get_Main()));
    for (const auto& [reply, fault] :
         {std::pair{"Result=Failure&Reason=busy", "That was not saved"},
          {"Result=Failure&Reason=full&Cause=critters", "Not saved: your stories are full"},
          {"rubbish", "That was not saved"}}) {
        ASSERT_TRUE(click("hs_save"));
        tick(10);
        answer(reply);
        // Frame 2 of the dialog tells of the fault and offers btn_yes to try again and btn_no to
        // go back to the levels.
        EXPECT_EQ(get_Front().get_Clip("actual").get_Frame(), 2) << reply;
        EXPECT_EQ(get_Front().get_Text("actual/faultTF").text, fault);
        ASSERT_TRUE(click("actual/btn_no"));
        EXPECT_EQ(get_Front_Name(), "bg_story_Chapter_1_Select");
        EXPECT_TRUE(story.needMoneySave);
    }
    ASSERT_TRUE(click("hs_save"));
    tick(10);
    answer("");
    // Trying again sends a new request from the same dialog, and the money must be in it once
    // more.
    ASSERT_TRUE(click("actual/btn_yes"));
    EXPECT_THAT(web->sent.back()["extra"], testing::HasSubstr("MSave=true"));
    answer("Result=Success&CS=token");
    click_At(10, 10);
    EXPECT_EQ(get_Front_Name(), "bg_story_Chapter_1_Select");
    EXPECT_FALSE(story.needMoneySave);
    // The CS of a successful reply becomes the story's currentSave.
    EXPECT_EQ(story.currentSave, "token");

    // Counted before the press, so that a save without changes is shown to send no request at all.
    const auto before = web->sent.size();
    ASSERT_TRUE(click("hs_save"));
    EXPECT_EQ(get_Front().get_Clip("actual").get_Frame(), 3) << "nothing to save";
    EXPECT_EQ(web->sent.size(), before);
}

TEST_F(story_screens, closing_the_window_saves_first) {
    play(0);
    myStage->close();
    EXPECT_FALSE(myStage->is_Open()) << "nothing has changed";

    // The window is shut by now, so the game is started again. The account is made anew as well,
    // with the main object that exists after the start.
    start();
    account::playerAccount = std::make_unique<account>("ada@home.example", "sweets", game->get_Main());
    profile_story& next = play(0);
    catch_One(next);
    myStage->close();
    ASSERT_EQ(get_Last_Save().get_Frame(), 1);
    // The request itself fails here, without any reply text. The game notices this while ticking,
    // hence the ticks before the check.
    web->last->now = web_request::state::failed;
    tick(2);
    EXPECT_EQ(get_Last_Save().get_Frame(), 5);
    myStage->key_Down({KEY_ESCAPE});
    tick(2);
    EXPECT_EQ(game->get_Main().get_Popup(), nullptr) << "the game goes on";
    EXPECT_TRUE(myStage->is_Open());

    // Escape called off the first attempt, so this counts as a first request again and saves,
    // instead of closing at once.
    myStage->close();
    answer("Result=Success&CS=token&PID0=7");
    EXPECT_TRUE(myStage->is_Open());
    // After a successful save the window stays open for the notice and closes by itself within
    // these 30 ticks.
    tick(30);
    EXPECT_FALSE(myStage->is_Open());
    EXPECT_EQ(next.currentSave, "token");
}

TEST_F(story_screens, a_click_on_the_last_notice_does_not_keep_the_window_open) {
    catch_One(play(0));
    myStage->close();
    answer("Result=Success&CS=token&PID0=7");
    EXPECT_TRUE(myStage->is_Open());
    // The click cuts the notice short: the window closes with the next tick, without the longer
    // wait of the test above.
    click_At(10, 10);
    tick();
    EXPECT_FALSE(myStage->is_Open());
}

TEST_F(story_screens, a_second_request_closes_the_window_at_once) {
    // Its last critter may have been released.
    play(0).setMoney(99);
    show(std::make_unique<screen_Level_Select_Intro>(&game->get_Main()));
    // A save that is under way is waited for, not sent twice.
    ASSERT_TRUE(click("hs_save"));
    // Counted after the press, so the save under way is included and the request to close must add
    // nothing to it.
    const auto sent = web->sent.size();
    myStage->close();
    tick(5);
    EXPECT_EQ(web->sent.size(), sent);
    EXPECT_TRUE(myStage->is_Open());
    EXPECT_EQ(get_Front().get_Text("actual/hint").text, "Close the window again to leave without saving.");
    myStage->close();
    EXPECT_FALSE(myStage->is_Open());
}

TEST_F(story_screens, a_story_that_has_moved_on_keeps_no_window_open) {
    play(0).setMoney(99);
    show(std::make_unique<screen_Level_Select_Intro>(&game->get_Main()));
    ASSERT_TRUE(click("hs_save"));
    // The service no longer knows this state of the story, so saving again is pointless. The first
    // request closes the window although the money is still unsaved.
    answer("Result=Failure&Reason=NotFound");
    myStage->close();
    EXPECT_FALSE(myStage->is_Open());
}

TEST_F(story_screens, leaving_a_story_saves_it_and_loads_the_list) {
    play(0);
    show(std::make_unique<screen_Level_Select_Intro>(&game->get_Main()));
    ASSERT_TRUE(click("hs_back"));
    // The first press leads from the levels to the chapters, and the second leaves the story.
    // Nothing has changed since play(0), so the save dialog needs no answer before the click goes
    // on.
    ASSERT_TRUE(click("hs_back"));
    ASSERT_EQ(get_Front_Name(), "popup_Save");
    click_At(10, 10);
    EXPECT_EQ(account::playerProfile, nullptr);
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "loadStory")));
    answer(list_Stories(false));
    EXPECT_EQ(get_Front_Name(), "bg_mode_story");
}

TEST_F(story_screens, no_single_key_loses_a_story_that_cannot_be_saved) {
    profile_story& story = play(0);
    story.setMoney(99);
    // Leaves the chapters with Escape and lets the save fail, which must keep the save dialog in
    // front. It is used twice: once to stay, once to leave for good.
    const auto leave = [&] {
        show(std::make_unique<screen_Chapter_Select>(&game->get_Main()));
        myStage->key_Down({KEY_ESCAPE});
        tick(10);
        answer("Result=Failure&Reason=busy");
        ASSERT_EQ(get_Front_Name(), "popup_Save");
    };
    leave();
    // The first request to close does not shut the window here; it shows the hint, and the Escape
    // after it goes back to the chapters.
    myStage->close();
    EXPECT_TRUE(get_Front().get_Text("actual/hint").visible) << "what a second request does";
    myStage->key_Down({KEY_ESCAPE});
    tick(2);
    EXPECT_EQ(get_Front_Name(), "bg_story_Chapters") << "where the player came from";
    ASSERT_EQ(account::playerProfile, &story);
    EXPECT_TRUE(story.needMoneySave);

    leave();
    // This dialog has no btn_no to press. Giving up the unsaved story takes btn_leave, a button of
    // its own.
    EXPECT_FALSE(click("actual/btn_no"));
    ASSERT_TRUE(click("actual/btn_leave"));
    EXPECT_EQ(account::playerProfile, nullptr);
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "loadStory")));
}

TEST_F(story_screens, a_story_that_has_moved_on_leads_to_the_slots) {
    play(0).setMoney(99);
    show(std::make_unique<screen_Level_Select_Intro>(&game->get_Main()));
    ASSERT_TRUE(click("hs_save"));
    tick(10);
    answer("Result=Failure&Reason=NotFound");
    click_At(10, 10);
    // Asks for the screen itself instead of the front, because the list has just been requested
    // and its answer is still awaited.
    EXPECT_EQ(get_Screen().get_BG()->get_Art()->name, "bg_mode_story");
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "loadStory")));
}

/// The frames of the buttons from the first to the last number, one digit each; 0 for one that nobody can see.
std::string get_Frames(const clip& background, const std::string& name, int first, int last) {
    std::string frames;
    for (int number = first; number <= last; ++number) {
        // The clip must exist even when it cannot be seen, since the result is used unchecked. An
        // invisible one is known by its width of 0.
        const clip& button = *background.find_Clip(name + std::to_string(number));
        frames += std::to_string(button.get_Width() > 0 ? button.get_Frame() : 0);
    }
    return frames;
}

TEST_F(story_screens, progress_opens_levels_chapters_and_training) {
    // Frame 1 is open and 2 is locked. With 4 levels completed, 1 to 5 are open; with 5, level 6
    // and chapter 2 open too. With 19 completed, level 20 would be next but lies beyond
    // TOTAL_LEVELS, so it shows frame 3. A training value of -1 means that none has been opened
    // yet.
    struct {
        int completed;
        int chapter;
        const char* levels;
        const char* chapters;
        int training;
    } const cases[] = {{0, 1, "12222", "1222", -1}, {4, 1, "11111", "1222", 2},  {5, 2, "12222", "1122", 2},
                       {15, 4, "12222", "1111", 6}, {18, 4, "11112", "1111", 8}, {19, 4, "11113", "1111", 8}};
    // A chapter may have fewer levels than places.
    account::TOTAL_LEVELS = 19;
    for (const auto& c : cases) {
        // A fresh story in each round, so that training opened in an earlier one does not suppress
        // the popup.
        profile_story& story = play(c.completed);
        show(utility_Level_Select::get_Level_Select_By_Chapter(c.chapter, &game->get_Main()));
        EXPECT_EQ(get_Screen().get_Popup() != nullptr, c.training > 0);
        if (c.training > 0)
            click_At(10, 10);
        EXPECT_EQ(story.get_Extra_Value(1), c.training);
        // Each chapter has five places: chapter 4 gives 4 * 5 - 4 = 16 up to 20.
        EXPECT_EQ(get_Frames(get_Front(), "level_", c.chapter * 5 - 4, c.chapter * 5), c.levels) << c.completed;
        ASSERT_TRUE(click("hs_back"));
        EXPECT_EQ(get_Screen().get_Popup(), nullptr) << "training levels are announced once";
        EXPECT_EQ(get_Frames(get_Front(), "chapter_", 1, 4), c.chapters) << c.completed;
    }
    play(0).add_Extra_Value(1, 10);
    show(std::make_unique<screen_Training_Level_Select>(&game->get_Main()));
    // With the value at 10, places 1 to 8 are open, 9 and 10 show frame 3, and 11 to 15 stay
    // locked.
    EXPECT_EQ(get_Frames(get_Front(), "level_", 1, 15), "111111113322222");
}

TEST_F(story_screens, who_has_won_is_led_to_the_secrets_until_they_have_been_opened_once) {
    // Makes 19 the last level, so that 18 completed is one short of winning.
    account::TOTAL_LEVELS = 19;
    profile_story& story = play(18);
    show(std::make_unique<screen_Story_Secrets>(&game->get_Main()));
    EXPECT_FALSE(story.need_Any_Save()) << "a look on the way does not count";
    story.set_Level_Completed(19, false);
    EXPECT_TRUE(screen_Story_Secrets::are_Next());
    show(std::make_unique<screen_Story_Secrets>(&game->get_Main()));
    EXPECT_FALSE(screen_Story_Secrets::are_Next());
    // Having opened the secrets is part of the story and must be saved, or they would be announced
    // again after the next load.
    EXPECT_TRUE(story.need_Any_Save()) << "it is the same tomorrow";
}

TEST_F(story_screens, a_select_is_found_by_its_level) {
    profile_story& story = play(19);
    story.add_Extra_Value(1, 8);
    // The levels lie on the edges of chapters of five: 5 is the last of chapter 1 and 6 the first
    // of chapter 2, 15 ends chapter 3 and 16 begins chapter 4. Level 3 would belong to chapter 1,
    // but the training flag takes precedence.
    for (const auto& [level, training, name] : {std::tuple{5, false, "bg_story_Chapter_1_Select"},
                                                {6, false, "bg_story_Chapter_2_Select"},
                                                {15, false, "bg_story_Chapter_3_Select"},
                                                {16, false, "bg_story_Chapter_4_Select"},
                                                {3, true, "bg_story_Training_1_Select"}}) {
        story.currentPlayingLevel = level;
        story.playingTrainingLevel = training;
        show(get_Level_Select_Screen(game->get_Main()));
        EXPECT_EQ(get_Front_Name(), name);
    }
}

TEST_F(story_screens, gifts_show_what_the_service_says) {
    // A successful reply shows its reason as the label. Of the failures, CodeUsed becomes "used",
    // NotFound keeps its name, and an unknown reason falls back to "error".
    for (const auto& [reply, label] : {std::pair{"Result=Success&Reason=dailyDone", "dailyDone"},
                                       {"Result=Success&Reason=weeklyDone", "weeklyDone"},
                                       {"Result=Failure&Reason=CodeUsed", "used"},
                                       {"Result=Failure&Reason=NotFound", "NotFound"},
                                       {"Result=Failure&Reason=unheard", "error"},
                                       {"", "error"}}) {
        ASSERT_TRUE(click("hs_gift"));
        ASSERT_TRUE(click("mg_daily"));
        EXPECT_EQ(get_Front().get_Label(), "waiting");
        // While the answer is awaited the button must not respond, so one gift cannot be requested
        // twice.
        EXPECT_FALSE(click("mg_daily"));
        answer(reply);
        EXPECT_EQ(get_Front().get_Label(), label);
        ASSERT_TRUE(click("hs_back"));
    }
}

} // namespace
