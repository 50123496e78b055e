#include "menus/popup_story_delete.h"

#include "catalogue/utilities.h"
#include "menus/screen_mode_story.h"
#include "records/account.h"
#include "shell/messages.h"

void popup_Story_Delete::show(outcome which) {
    myBG->get_Clip("actual").stop_At(which);
    clickExit = which == DELETED || which == NOT_DELETED;
}

void popup_Story_Delete::mouse_Up_Screen(const mouse_event& event) {
    if (clickExit) {
        leave();
    } else if (event.is_Over(myBG->find("actual/btn_yes"))) {
        show(DELETING);
        const profile_story& story = *account::playerAccount->get_Story_Profile(whichProfile);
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
    reset_message done;
    send_Message(done);
}

void popup_Story_Delete::run_Screen() {
    const auto now = loader.run();
    if (now == service_request::state::answered)
        got_Reply();
    else if (now == service_request::state::faulty || now == service_request::state::failed)
        show(NOT_DELETED);
}

void popup_Story_Delete::got_Reply() {
    if (loader.is_Success()) {
        account::playerAccount->set_Story_Profile(whichProfile, nullptr);
        show(DELETED);
    } else if (loader.is_Failure() && (loader.get("Reason") == "hacking" || loader.get("Reason") == "NotFound")) {
        // The service knows this player no more, who has to sign in again.
        send_Hacked(*this);
    } else {
        show(NOT_DELETED);
    }
}
