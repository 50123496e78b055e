/*
 * Fetches story data from the save service behind a waiting notice. init() puts the notice into
 * its waiting state and sends the request of the subclass; from then on run_Screen() asks the
 * loader how far it is and either changes the text or hands over to a hook that the subclasses can
 * fill. What was loaded, or the cause of a failure, leaves the notice as a message.
 */
#include "menus/popup_story_load.h"

#include "catalogue/utilities.h"
#include "menus/screen_mode_story.h"
#include "records/account.h"
#include "shell/messages.h"

namespace {
constexpr loading_texts listTexts{"Loading Story Profile Data...\nPlease Wait...",
                                  "Got a response from the server...\nReading response...",
                                  "The server sent a faulty response...\nClick anywhere to go back."};
constexpr loading_texts profileTexts{"Loading this Profile's Data...\nPlease Wait...",
                                     "Got a responce from the Server...\nReading response...",
                                     "The Server sent a faulty response...\nClick anywhere to go back."};
} // namespace

void popup_Loading::init() {
    popup_Default::init();
    set_Waiting(true);
    send_Request();
}

void popup_Loading::run_Screen() {
    switch (loader.run()) {
    case service_request::state::arrived:
        change_Text(says.arrived);
        break;
    case service_request::state::answered:
        // The order of the tests matters. A cause of "password" leads straight out through
        // leave(), without the error text, and got_Refusal() is asked only when the answer is a
        // failure. A refusal that it does not take ends in show_Error().
        if (loader.is_Success())
            got_Success();
        else if (loader.get("Cause") == "password")
            leave();
        else if (!loader.is_Failure() || !got_Refusal())
            show_Error();
        break;
    case service_request::state::faulty:
    case service_request::state::failed:
        show_Error();
        break;
    default:
        break;
    }
}

// Takes back the waiting state that init() set, since the error text invites a click.
void popup_Loading::show_Error() {
    change_Text(says.error);
    set_Waiting(false);
}

// Sends the cause on, except that "damaged" goes out as an empty text; "password" stays as it is.
void popup_Loading::leave() {
    // One damaged story leaves the others to be played.
    got_error_message back(loader.get("Cause") == "damaged" ? "" : loader.get("Cause"));
    send_Message(back);
}

popup_Story_Load::popup_Story_Load(gameObj_Screen& owner) : popup_Loading(listTexts, owner) {}

void popup_Story_Load::send_Request() {
    loader.send(utilities::SERVER_URL, "loadStory", *account::playerAccount);
}

void popup_Story_Load::got_Success() {
    got_info_message got(loader.get_Values());
    send_Message(got);
}

// Unlike the base class, this passes "damaged" on as well, for here it concerns the whole list.
void popup_Story_Load::leave() {
    got_error_message back(loader.get("Cause"));
    send_Message(back);
}

popup_Story_Profile_Load::popup_Story_Profile_Load(int slot, gameObj_Screen& owner)
    : popup_Loading(profileTexts, owner), whichProfile(slot) {}

void popup_Story_Profile_Load::send_Request() {
    loader.send(utilities::SERVER_URL, "loadStoryProfile", *account::playerAccount,
                {{"whichProfile", std::to_string(whichProfile)}});
}

void popup_Story_Profile_Load::got_Success() {
    got_profile_info_message got(loader.get_Values());
    send_Message(got);
}

// Only "hacking" is taken here. Returning true keeps run_Screen() from showing the error text on
// top.
bool popup_Story_Profile_Load::got_Refusal() {
    if (loader.get("Reason") != "hacking")
        return false;
    send_Hacked(*this);
    return true;
}
