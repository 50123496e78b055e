/*
 * Drives the title screens as a player would, with clicks, keys and ticks, and checks the label of
 * the front clip after each step. A request the form sends lands in web->sent, and answer() then
 * hands back a reply the test has made up, so the order is always form, request, answer. Pages
 * that are to be opened collect in web->pages. Calling start() a second time within a test stands
 * for a new run of the game, which shows what has been stored.
 */
#include "menus/menu_game.h"
#include "platform/slider.h"
#include "shell/addresses.h"

namespace {

using testing::Contains;
using testing::Pair;

struct title_screens : menu_game {
    // Expects to begin at "main" and leaves a loadAccount request open. The password holds a blank
    // and an ampersand on purpose, since both need escaping in form data. A failed ASSERT leaves
    // only this helper, and the calling test goes on.
    void send_Login() {
        ASSERT_TRUE(click("hs_start"));
        get_Front().get_Text("emailTF").text = "ada@home.example";
        get_Front().get_Text("passwordTF").text = "sweets & more";
        ASSERT_TRUE(click("hs_login"));
    }
};

TEST_F(title_screens, every_answer_shows_its_frame_and_can_be_left) {
    // Cause and Wait refine a reason: DatabaseConnection turns from errorDatabase into
    // errorDamaged with Cause=damaged, but not with Cause=full. Whatever cannot be understood
    // falls to errorCapacity, even a success that names no reason.
    const std::pair<const char*, const char*> cases[] = {
        {"Result=Failure&Reason=DatabaseConnection", "errorDatabase"},
        {"Result=Failure&Reason=DatabaseConnection&Cause=full", "errorDatabase"},
        {"Result=Failure&Reason=DatabaseConnection&Cause=damaged", "errorDamaged"},
        {"Result=Failure&Reason=oldVersion", "errorVersion"},
        {"Result=Failure&Reason=NotFound", "errorNotFound"},
        {"Result=Failure&Reason=taken", "errorTaken"},
        {"Result=Failure&Reason=maintenance", "errorMaintenance"},
        {"Result=Failure&Reason=maintenance&Wait=40", "errorTries"},
        {"Result=Failure&Reason=unheard", "errorCapacity"},
        {"Result=Success", "errorCapacity"},
        {"<html>", "errorCapacity"},
        {"", "errorCapacity"},
    };
    for (const auto& [reply, label] : cases) {
        send_Login();
        EXPECT_EQ(get_Front().get_Label(), "loadAccount");
        answer(reply);
        EXPECT_EQ(get_Front().get_Label(), label) << reply;
        // The first step back leads to the form, which still holds the password, and the second to
        // "main", where the next round's send_Login has to begin.
        ASSERT_TRUE(click("hs_back")) << label;
        EXPECT_EQ(get_Front().get_Text("passwordTF").text, "sweets & more");
        ASSERT_TRUE(click("hs_back"));
        EXPECT_EQ(get_Front().get_Label(), "main");
    }
}

TEST_F(title_screens, the_account_takes_what_was_sent) {
    send_Login();
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "loadAccount")));
    EXPECT_THAT(web->sent.back(), Contains(Pair("Pass", "sweets & more")));
    // Changed after sending: the account must take the address from the request, not from what the
    // field holds when the answer comes.
    get_Front().get_Text("emailTF").text = "somebody else";
    answer("Result=Success&Reason=loadedAccount&UID=417");
    EXPECT_EQ(get_Front_Name(), "bg_mode");
    EXPECT_EQ(account::playerAccount->myEmail, "ada@home.example");
    EXPECT_EQ(account::playerAccount->myId, "417");
}

TEST_F(title_screens, whoever_has_damaged_saves_begins_without_them) {
    bool isAside = false;
    // Stands in for the real service and only notes the call. It refers to a local variable, so it
    // must not be called once this test has ended.
    get_Services().put_Saves_Aside = [&] { isAside = true; };
    send_Login();
    answer("Result=Failure&Reason=DatabaseConnection&Cause=damaged");
    // The answer alone moves nothing; the saves are put aside only when the player chooses to
    // begin anew.
    EXPECT_FALSE(isAside);
    ASSERT_TRUE(click("hs_anew"));
    EXPECT_TRUE(isAside);
    EXPECT_THAT(web->sent.back(), Contains(Pair("Action", "createAccount")));
    EXPECT_THAT(web->sent.back(), Contains(Pair("Pass", "sweets & more")));
}

TEST_F(title_screens, a_late_answer_counts_and_none_at_all_says_so) {
    send_Login();
    ASSERT_TRUE(click("hs_back"));
    EXPECT_EQ(get_Front().get_Label(), "login");
    EXPECT_EQ(get_Front().get_Text("passwordTF").text, "sweets & more") << "nobody types it twice";
    ASSERT_TRUE(click("hs_login"));
    // 599 ticks still wait and the next one gives up. At 600 ticks for 20 seconds, that makes 30
    // ticks a second.
    tick(599);
    EXPECT_EQ(get_Front().get_Label(), "loadAccount");
    tick();
    EXPECT_EQ(get_Front().get_Label(), "errorCapacity") << "20 seconds without an answer";
    ASSERT_TRUE(click("hs_back"));
    ASSERT_TRUE(click("hs_login"));
    ASSERT_TRUE(click("hs_back"));
    // The form has been left while the request was open, yet its answer still logs the player in.
    answer("Result=Success&Reason=loadedAccount&UID=417");
    EXPECT_EQ(get_Front_Name(), "bg_mode");
}

TEST_F(title_screens, an_empty_field_sends_nothing) {
    ASSERT_TRUE(click("hs_start"));
    get_Front().get_Text("emailTF").text = "ada@home.example";
    ASSERT_TRUE(click("hs_login"));
    EXPECT_TRUE(web->sent.empty());
    EXPECT_EQ(get_Front().get_Label(), "login");
    // Now the password is there and the name consists of blanks, the reverse of the case above.
    get_Front().get_Text("emailTF").text = "  ";
    get_Front().get_Text("passwordTF").text = "sweets";
    ASSERT_TRUE(click("hs_login"));
    EXPECT_TRUE(web->sent.empty()) << "blanks are no name";
}

TEST_F(title_screens, enter_makes_an_account_until_the_machine_knows_one) {
    ASSERT_TRUE(click("hs_start"));
    get_Front().get_Text("emailTF").text = "ada@home.example";
    get_Front().get_Text("passwordTF").text = "sweets";
    myStage->key_Down({KEY_ENTER});
    EXPECT_EQ(web->sent.back()["Action"], "createAccount");
    answer("Result=Failure&Reason=DatabaseConnection");
    myStage->key_Down({KEY_ENTER});
    EXPECT_EQ(get_Front().get_Label(), "login") << "the message is read";
    myStage->key_Down({KEY_ENTER});
    EXPECT_EQ(web->sent.back()["Action"], "createAccount");

    start();
    ASSERT_TRUE(click("hs_start"));
    // Only the password is typed in this second run. As an empty address would send nothing, the
    // form must already hold the one from before.
    get_Front().get_Text("passwordTF").text = "sweets";
    myStage->key_Down({KEY_ENTER});
    EXPECT_EQ(web->sent.back()["Action"], "loadAccount");
}

TEST_F(title_screens, a_page_that_no_browser_opens_is_named) {
    // The blank, the hash and the percent sign each mean something else in an address or are not
    // allowed there, so "#1" must become "%231" and "100%" must become "100%25".
    set_Page_Folder("/home/ada/games #1/100%");
    ASSERT_TRUE(click("hs_blog"));
    EXPECT_EQ(web->pages.back(), "file:///home/ada/games%20%231/100%25/index.html");
    EXPECT_EQ(get_Front_Name(), "bg_main");
    web->hasBrowser = false;
    ASSERT_TRUE(click("hs_gift"));
    EXPECT_THAT(get_Front().get_Text("popUp").text, testing::HasSubstr("file:///home/ada/games%20"));
    // The folder set above is shared state and would otherwise reach later tests.
    get_Addresses() = {};
}

TEST_F(title_screens, a_release_counts_where_it_is_unless_its_press_closed_a_dialog) {
    const point start = get_Front().find("hs_start")->get_Stage_Bounds().middle();
    ASSERT_TRUE(click("hs_options"));
    // This press closes the options, so its release over hs_start must not count as a click there.
    myStage->mouse_Down(get_Front().find("back_butt")->get_Stage_Bounds().middle());
    myStage->mouse_Up(start);
    EXPECT_EQ(get_Front().get_Label(), "main");
    // No dialog closes on this press, so the same release does start the login, although the press
    // was elsewhere.
    myStage->mouse_Down({5, 475});
    myStage->mouse_Up(start);
    EXPECT_EQ(get_Front().get_Label(), "login");
}

TEST_F(title_screens, options_outlive_the_game) {
    // Looks the slider up afresh each time, because the front clip changes between the calls.
    const auto find_Slider = [&](const char* name) { return dynamic_cast<slider*>(get_Front().find(name)); };
    ASSERT_TRUE(click("hs_options"));
    find_Slider("musicSlider")->set_Value(0.9);
    // Setting the value from code stores nothing, so 0.9 is lost here and the slider returns to
    // 0.3. The 0.2 set afterwards is kept by back_butt.
    ASSERT_TRUE(click("damage_off_butt"));
    EXPECT_EQ(find_Slider("musicSlider")->get_Value(), 0.3) << "the switch shows the stored volumes again";
    find_Slider("effectSlider")->set_Value(0.2);
    ASSERT_TRUE(click("back_butt"));
    ASSERT_EQ(get_Front_Name(), "bg_main");

    // Spoils the values in memory, so that the second start can only get them from what was
    // stored.
    account::MUSIC_VOLUME = account::EFFECTS_VOLUME = 1;
    account::SHOW_BATTLE_TEXT = true;
    start();
    ASSERT_TRUE(click("hs_options"));
    EXPECT_EQ(find_Slider("musicSlider")->get_Value(), 0.3);
    EXPECT_EQ(find_Slider("effectSlider")->get_Value(), 0.2);
    EXPECT_EQ(get_Front().get_Clip("damage_off").get_Label(), "checked");

    // The window may be closed over the dialog.
    find_Slider("effectSlider")->set_Value(0.7);
    start();
    EXPECT_DOUBLE_EQ(account::EFFECTS_VOLUME, 0.7);
}

TEST_F(title_screens, the_badge_of_the_edition_leads_to_its_page_only_after_its_splash) {
    // The expected frame 0 stands for a hidden badge, the last number for the pages that a click
    // opens.
    for (const auto& [sponsor, frame, pages] :
         {std::tuple{"main", 0, 0}, std::tuple{"hacked", 1, 0}, std::tuple{"hacked1", 2, 1}}) {
        web->pages.clear();
        start(sponsor);
        tick(151);
        const clip& badge = get_Front().get_Clip("gfxHacked");
        EXPECT_EQ(badge.visible ? badge.get_Frame() : 0, frame) << sponsor;
        // The result is ignored, since the badge is not there to be clicked for each edition.
        click("gfxHacked");
        EXPECT_EQ(web->pages.size(), pages) << sponsor;
    }
}

} // namespace
