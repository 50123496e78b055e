/*
 * Drives the title screen as one background clip whose label is the current state: the title, the
 * login form, a request under way, or an error message. Clicks reach their handlers through a
 * table of hot spot names, and signing in and registering share send_Request, which stores what
 * was typed and passes it to ask. After that run_Screen polls the loader once per tick, and an
 * answer ends in read_Reply, which either creates the account and moves on to screen_Mode or picks
 * a message from the table of troubles. The members email and password hold what was last sent, so
 * a repeated request does not depend on the text fields.
 */
#include "menus/screen_main.h"

#include "catalogue/utilities.h"
#include "menus/popups_menu_admin.h"
#include "menus/screen_mode.h"
#include "platform/data_file.h"
#include "platform/stage.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/addresses.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

#include <algorithm>
#include <iterator>
#include <utility>

void screen_Main::init() {
    menu_screen::init();
    play_Sound(*this, "music_intro", "map_intro", SOUND_MUSIC_TYPE, 100);
    show_Title();
    if (troubleInside.empty())
        return;
    // begin_Anew sends these two again without the form having been filled in, so they come from
    // the account that is signed in. A screen made with a trouble therefore needs playerAccount to
    // be set.
    email = account::playerAccount->myEmail;
    password = account::playerAccount->myPass;
    // "damaged" finds its own row under "DatabaseConnection". Whatever else was passed, such as
    // "password", goes to the "login" row, which has no cause and so takes any.
    show_Trouble(troubleInside == "damaged" ? "DatabaseConnection" : "login", troubleInside);
}

void screen_Main::show_Title() {
    myBG->stop_At("main");
    set_Badge();
    set_Gift_Preview();
}

void screen_Main::set_Badge() {
    clip& badge = myBG->get_Clip("gfxHacked");
    badge.visible = get_Sponsor(*this) == "hacked";
    // Only the edition that came with its own splash has a page to show.
    badge.stop_At(get_Original_Sponsor(*this) == "hacked1" ? 2 : 1);
}

void screen_Main::set_Gift_Preview() {
    clip& holder = myBG->get_Clip("mg_gfx_spot");
    // show_Title runs again on the way back from the login form, so a holder that is already
    // filled stays as it is. Otherwise a second picture would be laid over the first.
    if (!holder.get_Children().empty() || !utilities::GRAPHIC_UTILITY)
        return;
    constexpr int mgNum = 150;
    constexpr int mgShiny = 8;
    constexpr double room = 100;
    clip& gift = holder.add_Child(utilities::GRAPHIC_UTILITY->get_UI_Critter_Graphic(room, room, mgNum, mgShiny, true));
    // It stands on its stump, in the middle of its place.
    const rect box = gift.get_Bounds();
    // Both shifts use the bounds measured before either of them. The middle goes to the origin of
    // the holder, and the lower edge to 100 / 2 + 20 = 70 below it: a picture that ends at 90
    // moves up by 20.
    gift.x -= box.middle().x;
    gift.y += room / 2 + 20 - box.bottom();
}

void screen_Main::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<screen_Main> spots[] = {
        {"hs_start", &screen_Main::show_Login},
        {"hs_options", &screen_Main::show_Options},
        {"hs_back", &screen_Main::go_Back},
        {"gfxHacked", &screen_Main::open_Edition_Page},
        {"hs_login", &screen_Main::log_In},
        {"hs_register", &screen_Main::register_Account},
        {"hs_blog", &screen_Main::open_Community_Page},
        {"hs_gift", &screen_Main::open_Gift_Page},
        {"hs_forgot", &screen_Main::open_Password_Page},
        {"hs_anew", &screen_Main::begin_Anew},
    };
    if (take_Press())
        click_Hot_Spots(*this, *myBG, event, spots);
}

void screen_Main::show_Login() {
    myBG->stop_At("login");
    const auto last = get_Services().settings->find<std::string>("Email");
    // Once set, this survives later visits to the form, although send_Request has stored an
    // address by then. So a failed registration still offers registering first, until the reply
    // "taken" clears the flag in read_Reply.
    isNewHere = isNewHere || !last;
    myBG->get_Clip("hs_login").stop_At(isNewHere ? "second" : "first");
    myBG->get_Clip("hs_register").stop_At(isNewHere ? "first" : "second");
    if (!get_Addresses().home.empty())
        myBG->get_Text("purpose").text = "No e-mail? Any name will do. It stays on this computer.";
    // Without a stored address there is nothing to fill in and no key to look a password up with.
    if (!last)
        return;
    myBG->get_Text("emailTF").text = *last;
    // What was sent stays there, also on a desktop that keeps no passwords.
    myBG->get_Text("passwordTF").text = *last == email ? password : "";
    // The store may answer much later, so the result is a future that run_Screen looks at again
    // each tick. The call right below fills the field at once if the answer is already there.
    keptPassword = get_Services().credentials->find_Password(get_Lock(*last));
    take_Kept_Password();
}

void screen_Main::take_Kept_Password() {
    // Waiting for zero seconds asks without blocking the screen. The test for valid comes first,
    // because wait_for on a future without a result is undefined.
    if (!keptPassword.valid() || keptPassword.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return;
    // This empties the future, so one lookup is used once at most. If the player has left the form
    // by now the password is dropped, and the next show_Login asks for it again.
    const std::string kept = keptPassword.get();
    text_field& field = myBG->get_Text("passwordTF");
    // What the player has typed meanwhile counts.
    if (myBG->get_Label() == "login" && field.text.empty()) {
        field.text = kept;
        // Whoever types it all the same types over it.
        field.select_All();
    }
}

void screen_Main::show_Options() {
    add_Popup(std::make_unique<popups_Menu_Admin>(*this));
}

void screen_Main::go_Back() {
    // A login that is under way goes on: the player has asked for it.
    if (myBG->get_Label() == "login")
        show_Title();
    else
        show_Login();
}

void screen_Main::key_Down(const key_event& event) {
    menu_screen::key_Down(event);
    // Of a message that one only reads, Enter leads on as Escape does.
    if (!get_Popup() && event.leads_On() && myBG->get_Label().starts_with("error"))
        go_Back();
}

void screen_Main::open_Edition_Page() {
    // The same test as in set_Badge: where the badge stands on its first frame, a click on it
    // opens nothing.
    if (get_Original_Sponsor(*this) == "hacked1")
        open_Page(get_Addresses().editionPage);
}

void screen_Main::open_Community_Page() {
    open_Page(get_Addresses().communityPage);
}

void screen_Main::open_Gift_Page() {
    open_Page(get_Addresses().giftPage);
}

void screen_Main::open_Password_Page() {
    open_Page(get_Addresses().forgotPasswordPage);
}

void screen_Main::send_Request(const std::string& action) {
    // Copying often brings blanks along.
    text_field& field = myBG->get_Text("emailTF");
    field.text = std::string(trim(field.text));
    // Both checks run before either result is used, so that each field gets its check even if the
    // other is empty. Joined by && in one condition, the second would be skipped.
    const bool hasEmail = emailFrame.check_Filled(*myBG);
    const bool hasPassword = passwordFrame.check_Filled(*myBG);
    if (!hasEmail || !hasPassword)
        return;
    email = field.text;
    password = myBG->get_Text("passwordTF").text;
    // The address and the password are stored before the service has answered, so after a refusal
    // or a restart the form is still filled with the last try.
    get_Services().settings->set("Email", email);
    get_Services().settings->flush();
    // The key is made from the trimmed address, as show_Login makes it from the stored one. Both
    // have to use get_Lock, or the password is not found again.
    get_Services().credentials->keep_Password(get_Lock(email), password);
    ask(action);
}

void screen_Main::ask(const std::string& action) {
    // Works from the members alone, because begin_Anew comes here from an error message and not
    // from the form.
    myBG->stop_At("loadAccount");
    loader.send(utilities::SERVER_URL, action, email, password);
}

void screen_Main::run_Screen() {
    take_Kept_Password();
    show_Wait();
    emailFrame.run(*myBG);
    passwordFrame.run(*myBG);
    switch (loader.run()) {
    case service_request::state::arrived:
        // Only the label changes here. The reply is read once the loader reports that it is
        // answered.
        myBG->stop_At("serverResponce");
        break;
    case service_request::state::answered:
        read_Reply();
        break;
    case service_request::state::faulty:
    case service_request::state::failed:
        // No row has an empty reason, so this ends in one of the two messages about silence.
        show_Trouble("");
        break;
    default:
        break;
    }
}

void screen_Main::read_Reply() {
    // A success with any other reason does not count as a login. It falls through to the end,
    // where it is shown with an empty reason, like no answer at all.
    if (loader.is_Success() && loader.get("Reason") == "loadedAccount") {
        account::playerAccount = std::make_unique<account>(email, password, *myParent);
        account::playerAccount->myId = loader.get("UID");
        change_Screen(*this, std::make_unique<screen_Mode>(myParent));
        return;
    }
    // The address has an account, so the next show_Login offers signing in first.
    if (loader.get("Reason") == "taken")
        isNewHere = false;
    int wait = 0;
    // The wait is given in seconds, from 1 to 86400, which is one day. With a valid wait the cause
    // becomes "guesses" whatever the service named; without one its own cause, such as "crowd",
    // picks the row.
    const bool hasToWait =
        loader.get("Reason") == "maintenance" && read_Whole_Number(loader.get("Wait"), 1, 24 * 60 * 60, wait);
    ticksToWait = wait * stage::ticksPerSecond;
    show_Trouble(loader.is_Failure() ? loader.get("Reason") : "", hasToWait ? "guesses" : loader.get("Cause"));
}

namespace {

// One message: the reason and cause that select it, the label to stop at, and two texts. Rows with
// a cause must stand before the row of the same reason without one. "maintenance" with "crowd"
// finds its own row, but would end at "Closed for cleaning" if that came first. The advice for
// "guesses" is empty because show_Wait writes it anew each tick.
struct trouble {
    const char* reason;
    const char* cause;
    const char* label;
    const char* fault;
    const char* advice;
};

/// The first row that fits counts, and one without a cause fits any. FOLDER stands for that of the saves.
constexpr trouble troubles[] = {
    {"DatabaseConnection", "full", "errorDatabase", "The disk is full",
     "Your stories need a little room.\nDelete something else, then try again."},
    {"DatabaseConnection", "closed", "errorDatabase", "Your saves cannot be written",
     "The game may not write into\nFOLDER.\nAllow it, then try again."},
    {"DatabaseConnection", "damaged", "errorDamaged", "Your saves are damaged",
     "The game cannot read them any more.\nIt can put them aside and begin without them.\nNothing is deleted."},
    {"DatabaseConnection", "held", "errorDamaged", "Your saves are still damaged",
     "Another window of the game holds them.\nClose it, then try again.\nNothing is deleted."},
    {"DatabaseConnection", "newer", "errorVersion", "This game is too old",
     "Your saves come from a newer version.\nGet it, and your progress will be there."},
    {"DatabaseConnection", "", "errorDatabase", "The records cannot be opened",
     "The service has trouble with its books.\nPlease try again in a little while."},
    {"oldVersion", "", "errorVersion", "This game is too old",
     "A newer version is out.\nGet it, and your progress will be there."},
    {"NotFound", "", "errorNotFound", "Wrong e-mail or password",
     "Check both, capital letters as well.\nNew here? Then make a new account."},
    {"login", "", "errorNotFound", "Your password is new", "Sign in with it to go on."},
    {"taken", "", "errorTaken", "This e-mail already has an account",
     "Sign in with its password,\nor use another address."},
    {"short", "", "errorShort", "This password is too short", "Others could guess it.\nTake eight letters or more."},
    {"maintenance", "guesses", "errorTries", "Too many wrong tries", ""},
    {"maintenance", "crowd", "errorMaintenance", "Many are coming in just now",
     "Others near you were first.\nTry again in a minute."},
    {"maintenance", "", "errorMaintenance", "Closed for cleaning",
     "The service is being looked after.\nIt opens again soon."},
    {"unreached", "certificate", "errorCapacity", "The service cannot show who it is",
     "Does this computer know today's date?\nIf it does, tell the keeper of the service."},
};
// These two stand outside the table and are chosen when the search finds nothing, so their reason
// and cause are not read.
constexpr trouble silence = {"", "", "errorCapacity", "Nobody answers",
                             "Check your connection to the network,\nor try again in a moment."};
constexpr trouble silenceAtHome = {"", "", "errorCapacity", "Your saves do not answer",
                                   "Close every other window of the game,\nthen try again."};

} // namespace

void screen_Main::show_Trouble(const std::string& reason, std::string cause) {
    // The service of another window has taken over before the new one could put them aside.
    if (std::exchange(hasBegunAnew, false) && cause == "damaged")
        cause = "held";
    const std::string& home = get_Addresses().home;
    const trouble* shown = std::ranges::find_if(
        troubles, [&](const trouble& one) { return one.reason == reason && (*one.cause == 0 || one.cause == cause); });
    // Whatever else comes back is no answer to what was asked.
    if (shown == std::end(troubles))
        shown = home.empty() ? &silence : &silenceAtHome;
    std::string advice = shown->advice;
    // Only the row for "closed" contains the word; 6 is its length.
    if (const std::size_t place = advice.find("FOLDER"); place != std::string::npos)
        advice.replace(place, 6, home);
    // The label is set before the texts, so that the fields are looked up on the frame that shows
    // them.
    myBG->stop_At(shown->label);
    myBG->get_Text("faultTF").text = shown->fault;
    myBG->get_Text("adviceTF").text = advice;
}

/// The player has shown who they want to be, and goes on as that.
void screen_Main::begin_Anew() {
    // The old saves have to be out of the way before the request goes out, as the new account is
    // to be made without them. The flag lets show_Trouble recognise that they were still in place.
    get_Services().put_Saves_Aside();
    hasBegunAnew = true;
    ask("createAccount");
}

void screen_Main::show_Wait() {
    // Called each tick, but the countdown runs only while its message is shown.
    if (myBG->get_Label() != "errorTries")
        return;
    ticksToWait = std::max(0, ticksToWait - 1);
    // Rounds up, so that 0 appears only when the wait is over. With 30 ticks to a second, 31 ticks
    // would give 2 seconds, and 30 down to 1 would give 1.
    const int seconds = (ticksToWait + stage::ticksPerSecond - 1) / stage::ticksPerSecond;
    myBG->get_Text("adviceTF").text =
        "Somebody might be guessing your password.\n" +
        (seconds == 0   ? "You can try again now."
         : seconds == 1 ? "The next try is heard in a second."
                        : "The next try is heard in " + std::to_string(seconds) + " seconds.");
}
