/*
 * Leads the deletion of a story from the question to its outcome. A yes sends the request,
 * run_Screen asks for its state, and got_Reply turns the answer into a frame of the dialog or a
 * message. The story leaves the account here only after the server has reported success. clickExit
 * parts the phases: before an outcome the buttons count, afterwards a click or a key that leads on
 * goes to leave, which picks its message by the reason in the reply.
 */
#include "menus/popup_story_delete.h"

#include "catalogue/utilities.h"
#include "menus/screen_mode_story.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/messages.h"

void popup_Story_Delete::init() {
    screen_Popup::init();
    // The dialog lies over the slots, so it says which one it means.
    const profile_story& story = *account::playerAccount->get_Story_Profile(whichProfile);
    myBG->get_Text("actual/whoseTF").text =
        story.myName + ", Level Beaten: " + std::to_string(story.get_Level_Completed());
}

void popup_Story_Delete::show(outcome which) {
    myBG->get_Clip("actual").stop_At(which);
    // The question and the wait leave it false, so neither a click nor a key can reach leave
    // before there is an outcome.
    clickExit = which == DELETED || which == NOT_DELETED;
}

void popup_Story_Delete::show_Trouble(const char* fault, const char* advice) {
    // The frame changes first, so that the texts are set on the one that stays in view.
    show(NOT_DELETED);
    myBG->get_Text("actual/faultTF").text = fault;
    myBG->get_Text("actual/adviceTF").text = advice;
}

void popup_Story_Delete::mouse_Up_Screen(const mouse_event& event) {
    if (clickExit) {
        leave();
    } else if (event.is_Over(myBG->find("actual/btn_yes"))) {
        show(DELETING);
        const profile_story& story = *account::playerAccount->get_Story_Profile(whichProfile);
        // "Seen" describes the story as it is known here, such as "Mia/3/500" for name, level
        // beaten and money.
        loader.send(utilities::SERVER_URL, "deleteStory", *account::playerAccount,
                    {{"whichProfile", std::to_string(whichProfile)},
                     {"Seen", story.myName + "/" + std::to_string(story.get_Level_Completed()) + "/" +
                                  std::to_string(story.getMoney())}});
    } else if (event.is_Over(myBG->find("actual/btn_no"))) {
        remove_Me();
    }
}

void popup_Story_Delete::key_Down(const key_event& event) {
    if (clickExit && event.leads_On())
        leave();
}

void popup_Story_Delete::leave() {
    if (loader.get("Reason") == "changed") {
        // Another window has played there, so the slots show what is no more.
        remove_Me();
        saved_message again;
        send_Message(again);
        return;
    }
    // Failures other than "changed" end here too, not only a finished deletion.
    reset_message done;
    send_Message(done);
}

void popup_Story_Delete::run_Screen() {
    const auto now = loader.run();
    if (now == service_request::state::answered)
        got_Reply();
    else if (now == service_request::state::faulty || now == service_request::state::failed)
        show_Trouble("Nobody has answered", "Perhaps the story is gone already.\nPlease try again in a little while.");
}

void popup_Story_Delete::got_Reply() {
    // The first match wins. The last branch catches every other answer, also one with an unknown
    // reason, and leaves the story in the account.
    if (loader.is_Success()) {
        account::playerAccount->set_Story_Profile(whichProfile, nullptr);
        show(DELETED);
    } else if (loader.get("Cause") == "password") {
        got_error_message back("password");
        send_Message(back);
    } else if (loader.is_Failure() && (loader.get("Reason") == "hacking" || loader.get("Reason") == "NotFound")) {
        send_Hacked(*this);
    } else if (loader.get("Reason") == "changed") {
        show_Trouble("Not deleted", "It was played somewhere else.\nLook at it again before you delete it.");
    } else {
        show_Trouble("Not deleted", "The story is still there.\nPlease try again in a little while.");
    }
}
