#include "menus/popup_story_save.h"

#include "catalogue/utilities.h"
#include "menus/screen_mode_story.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/messages.h"

popup_Story_Save::popup_Story_Save(gameObj_Screen& owner)
    : screen_Popup(owner), playerProfile(account::playerProfile), playerAccount(account::playerAccount.get()) {}

void popup_Story_Save::init() {
    screen_Popup::init();
    save();
}

void popup_Story_Save::show(outcome which) {
    myBG->get_Clip("actual").stop_At(which);
}

popup_Story_Save::outcome popup_Story_Save::get_Shown() const {
    return static_cast<outcome>(myBG->get_Clip("actual").get_Frame());
}

void popup_Story_Save::save() {
    show(SAVING);
    if (!playerProfile || !playerProfile->check_Legal_Save())
        send_Hacked(*this);
    else if (playerProfile->need_Any_Save())
        send_Changes();
    else
        show(SAVED);
}

void popup_Story_Save::send_Changes() {
    loader.send(utilities::SERVER_URL, "saveStory", *playerAccount,
                {{"whichProfile", std::to_string(playerProfile->currentProfile)}}, playerProfile->write_Save());
}

void popup_Story_Save::run_Screen() {
    const auto now = loader.run();
    if (now == service_request::state::answered)
        got_Reply();
    else if (now == service_request::state::faulty)
        show(TRY_AGAIN);
    else if (now == service_request::state::failed)
        show(UNREACHED);
}

void popup_Story_Save::got_Reply() {
    if (loader.is_Success()) {
        playerProfile->take_Save_Reply(loader.get_Values());
        show(SAVED);
    } else if (loader.is_Failure() && loader.get("Reason") == "hacking") {
        send_Hacked(*this);
    } else {
        show(loader.get("Reason") == "NotFound" ? MOVED_ON : TRY_AGAIN);
    }
}

void popup_Story_Save::mouse_Up_Screen(const mouse_event& event) {
    if (is_Saved())
        finish();
    else if (event.is_Over(myBG->find("actual/btn_yes")))
        save();
    else if (event.is_Over(myBG->find("actual/btn_no")))
        close();
    else if (event.is_Over(myBG->find("actual/btn_stories")))
        go_To_Stories();
}

void popup_Story_Save::key_Down(const key_event& event) {
    if (is_Saved() && event.leads_On())
        finish();
}

void popup_Story_Save::show_Closing() {
    myBG->get_Text("actual/closing").visible = true;
}

void popup_Story_Save::finish() {
    playerProfile->successful_Save();
    close();
}

void popup_Story_Save::go_To_Stories() {
    // The root itself opens the dialog when the window is to be closed.
    _obj* const root = myScreenParent.get_Parent() ? myScreenParent.get_Parent() : &myScreenParent;
    remove_Me();
    change_Screen(*this, std::make_unique<screen_Mode_Story>(root));
}

void popup_Story_Save::close() {
    remove_Me();
    // The story slots go on from here and load their list; other screens stay as they are.
    saved_message done;
    send_Message(done);
}
