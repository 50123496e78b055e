/*
 * Saves the changes of the current story through the service and leads the player through the
 * outcome. The frame of the clip "actual" is the state of the dialog: show() sets it, get_Shown()
 * reads it back, and the public questions as well as try_Again() rest on it. init() starts save(),
 * which either ends at once or sends a request that run_Screen() follows and got_Reply() sorts.
 * Clicks and leading keys go to lead_On() first, which ends a dialog that has nothing left to
 * choose.
 */
#include "menus/popup_story_save.h"

#include "catalogue/utilities.h"
#include "menus/screen_chapter_select.h"
#include "menus/screen_mode_story.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/addresses.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

popup_Story_Save::popup_Story_Save(gameObj_Screen& owner, bool isLeaving)
    : screen_Popup(owner), playerProfile(account::playerProfile), playerAccount(account::playerAccount.get()),
      leavesStory(isLeaving) {}

void popup_Story_Save::init() {
    screen_Popup::init();
    // Two sets of controls share the dialog: "btn_no" and the hint while the story goes on,
    // "btn_back" and "btn_leave" when it is being left.
    myBG->get_Clip("actual/btn_no").visible = myBG->get_Text("actual/hint").visible = !leavesStory;
    for (const char* choice : {"actual/btn_back", "actual/btn_leave"})
        myBG->get_Clip(choice).visible = leavesStory;
    save();
}

// The values of outcome are the frame numbers of "actual", from SAVING as 1 to LOCKED as 6, so the
// enum and the frames have to keep the same order.
void popup_Story_Save::show(outcome which) {
    myBG->get_Clip("actual").stop_At(which);
}

void popup_Story_Save::show_Trouble(outcome which, const std::string& cause) {
    static constexpr const char* stillHere = "All that is new is still here,\nbut it is lost when you leave the story.";
    static constexpr struct {
        const char* cause;
        const char* fault;
        const char* advice;
    } troubles[] = {
        {"full", "Not saved: the disk is full",
         "Make some room, then try again.\nWhat is new is lost when you leave the story."},
        {"closed", "Not saved: the folder is closed",
         "Let the game write there, then try again.\nWhat is new is lost when you leave the story."},
        {"damaged", "Not saved: your saves are damaged",
         "The game cannot read them any more, and\nwhat is new is lost when you leave the story."},
        {"password", "Not saved: your password is new",
         "Type it here, then try again.\nWhat is new is lost when you leave the story."},
        {"wrong", "Not saved: this password is wrong",
         "Check capital letters as well, then try again.\nWhat is new is lost when you leave the story."},
        {"guesses", "Not saved: too many wrong tries",
         "Wait a minute, then type your password.\nWhat is new is lost when you leave the story."},
        {"certificate", "The service cannot show who it is", stillHere},
        {"critters", "Not saved: your stories are full",
         "Let some Critters go, then save again.\nWhat is new is lost when you leave the story."},
        {"silent", "The service cannot be reached", stillHere},
        {"", "That was not saved", stillHere},
    };
    // The last row, with its empty cause, both stops the search and serves for a cause that is not
    // listed, so it has to stay last. "full" stops at the first row, an unknown cause runs on to
    // "That was not saved".
    const auto* shown = std::begin(troubles);
    while (*shown->cause && shown->cause != cause)
        ++shown;
    myBG->get_Text("actual/faultTF").text = shown->fault;
    myBG->get_Text("actual/adviceTF").text = shown->advice;
    show(which);
}

popup_Story_Save::outcome popup_Story_Save::get_Shown() const {
    return static_cast<outcome>(myBG->get_Clip("actual").get_Frame());
}

void popup_Story_Save::save() {
    myBG->play_From(1);
    show(SAVING);
    // A missing profile and one that fails check_Legal_Save() both end here, before anything is
    // sent. Past this test playerProfile is not null, which lead_On() relies on once SAVED is
    // shown.
    if (!playerProfile || !playerProfile->check_Legal_Save())
        send_Hacked(*this);
    else if (playerProfile->need_Any_Save())
        send_Changes();
    else
        show(SAVED);
}

void popup_Story_Save::try_Again() {
    if (get_Shown() == LOCKED) {
        if (!passwordFrame.check_Filled(*myBG))
            return;
        // The typed password is kept beyond this try. If the service cannot be reached now, the
        // next try from that frame sends the same password again.
        newPassword = myBG->get_Text("actual/passwordTF").text;
    }
    save();
}

void popup_Story_Save::send_Changes() {
    loader.send(utilities::SERVER_URL, "saveStory", playerAccount->myEmail,
                newPassword.empty() ? playerAccount->myPass : newPassword,
                {{"whichProfile", std::to_string(playerProfile->currentProfile)}}, playerProfile->write_Save());
}

void popup_Story_Save::run_Screen() {
    passwordFrame.run(*myBG);
    const auto now = loader.run();
    if (now == service_request::state::answered)
        got_Reply();
    else if (now == service_request::state::faulty)
        show_Trouble(TRY_AGAIN);
    else if (now == service_request::state::failed)
        show_Trouble(UNREACHED, "silent");
}

void popup_Story_Save::got_Reply() {
    if (loader.is_Success()) {
        playerProfile->take_Save_Reply(loader.get_Values());
        // Only an accepted password goes into the account and the kept credentials; until then it
        // lives in newPassword alone.
        if (!newPassword.empty()) {
            playerAccount->myPass = newPassword;
            get_Services().credentials->keep_Password(get_Lock(playerAccount->myEmail), newPassword);
        }
        show(SAVED);
    } else if (loader.is_Failure() && loader.get("Reason") == "hacking") {
        send_Hacked(*this);
    } else if (loader.get("Reason") == "NotFound") {
        show(MOVED_ON);
    } else if (!loader.get("Wait").empty()) {
        // The wait is tested before the cause, so an answer that carries both shows "guesses" and
        // not "wrong".
        ask_Password("guesses");
    } else if (loader.get("Cause") == "password") {
        // With nothing typed yet it was the account's own password that failed; otherwise it was
        // the one from the field.
        ask_Password(newPassword.empty() ? "password" : "wrong");
    } else {
        show_Trouble(TRY_AGAIN, loader.get("Cause"));
    }
}

void popup_Story_Save::ask_Password(const std::string& cause) {
    // Emptied so that the next try needs fresh input.
    myBG->get_Text("actual/passwordTF").text.clear();
    show_Trouble(LOCKED, cause);
}

void popup_Story_Save::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<popup_Story_Save> spots[] = {
        {"actual/btn_yes", &popup_Story_Save::try_Again},
        {"actual/btn_no", &popup_Story_Save::close},
        {"actual/btn_leave", &popup_Story_Save::close},
        {"actual/btn_back", &popup_Story_Save::go_Back},
    };
    // When lead_On() returns true the dialog has been removed, so the buttons must not be tried
    // any more. In those two frames a click anywhere is enough.
    if (!lead_On())
        click_Hot_Spots(*this, *myBG, event, spots);
}

void popup_Story_Save::key_Down(const key_event& event) {
    if (event.leads_On())
        lead_On();
}

void popup_Story_Save::show_Closing() {
    // init() hides the hint when the story is being left, so it has to be made visible here.
    // Closing the window again takes the place of "btn_leave".
    text_field& hint = myBG->get_Text("actual/hint");
    hint.text = "Close the window again to leave without saving.";
    hint.visible = true;
    myBG->get_Clip("actual/btn_leave").visible = false;
}

// Ends the dialog from SAVED or MOVED_ON. From the other frames it returns false, and the caller
// goes on to the buttons.
bool popup_Story_Save::lead_On() {
    if (is_Saved()) {
        playerProfile->successful_Save();
        close();
        return true;
    }
    if (!has_Moved_On())
        return false;
    remove_Me();
    change_Screen(*this, std::make_unique<screen_Mode_Story>(get_Root()));
    return true;
}

void popup_Story_Save::close() {
    remove_Me();
    // The story slots go on from here and load their list; other screens stay as they are.
    saved_message done;
    send_Message(done);
}

void popup_Story_Save::go_Back() {
    remove_Me();
    change_Screen(*this, std::make_unique<screen_Chapter_Select>(get_Root()));
}

// A new screen takes its place under the parent of the one that opened the dialog. The root has no
// parent and stands for itself.
_obj* popup_Story_Save::get_Root() const {
    return myScreenParent.get_Parent() ? myScreenParent.get_Parent() : &myScreenParent;
}
