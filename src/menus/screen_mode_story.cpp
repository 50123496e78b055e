/*
 * Shows the three story slots and leads from them into a new story, a saved one or a deletion. The
 * dialogs do the saving and loading and report to send_Message: the list of stories fills the
 * slots, and a loaded profile opens the chapters. If a save is due, set_Up runs twice, first for
 * the save dialog and then, after saved_message, for loading. playerAccount owns the profiles,
 * while playerProfile only points at the one being played.
 */
#include "menus/screen_mode_story.h"

#include "menus/popup_story_delete.h"
#include "menus/popup_story_load.h"
#include "menus/popup_story_save.h"
#include "menus/screen_chapter_select.h"
#include "menus/screen_main.h"
#include "menus/screen_mode.h"
#include "menus/screen_new_game_story_intro.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/messages.h"

namespace {
constexpr int slots[] = {1, 2, 3};
} // namespace

void screen_Mode_Story::init() {
    menu_screen::init();
    set_Up();
}

void screen_Mode_Story::set_Up() {
    // None is seen before it is known: empty pages would look like a lost story.
    for (const int which : slots) {
        get_Slot(which).stop_At(1);
        get_Slot(which).visible = false;
    }
    if (doSave) {
        add_Popup(std::make_unique<popup_Story_Save>(*this, true));
        return;
    }
    // Reached only when no save is due, so the current profile is still set while the save dialog
    // works. start_New_Game and enter_Game set it again.
    account::playerProfile = nullptr;
    add_Popup(std::make_unique<popup_Story_Load>(*this));
}

void screen_Mode_Story::show_Slots() {
    for (const int which : slots) {
        clip& slot = get_Slot(which);
        const profile_story* profile = account::playerAccount->get_Story_Profile(which);
        slot.visible = true;
        // Frame 1 is an empty slot and frame 2 a story. mouse_Up_Screen reads the frame to tell
        // them apart, so both places have to agree.
        slot.stop_At(profile ? 2 : 1);
        if (!profile)
            continue;
        // The version is used directly as the number of the frame.
        slot.get_Clip("bg").stop_At(profile->currentVersion);
        slot.get_Text("userInfo").text = profile->myName +
                                         "\nLevel Beaten: " + std::to_string(profile->get_Level_Completed()) +
                                         "\nMoney: " + std::to_string(profile->getMoney());
    }
}

bool screen_Mode_Story::send_Message(message& what) {
    if (const auto* got = what.as<got_info_message>()) {
        // A list that cannot be true has already led to the title screen.
        if (account::playerAccount->load_Story_Data(got->reply)) {
            remove_Popup();
            show_Slots();
        }
        return true;
    }
    if (const auto* got = what.as<got_error_message>()) {
        // The cause is a string of the message's own and can still be read after the dialog has
        // gone.
        remove_Popup();
        // Only the title screen can begin without the saves, or ask for a new password.
        if (got->cause == "damaged" || got->cause == "password")
            change_Screen(*this, std::make_unique<screen_Main>(myParent, got->cause));
        else
            change_Screen(*this, std::make_unique<screen_Mode>(myParent));
        return true;
    }
    if (what.as<reset_message>()) {
        // The slots are drawn from what the account holds now, without loading the list again.
        remove_Popup();
        show_Slots();
        return true;
    }
    if (const auto* got = what.as<got_profile_info_message>()) {
        got_Profile(got->reply);
        return true;
    }
    if (what.as<saved_message>()) {
        // Without this set_Up would open the save dialog again instead of going on to load.
        doSave = false;
        set_Up();
        return true;
    }
    return menu_screen::send_Message(what);
}

void screen_Mode_Story::got_Profile(const form_values& reply) {
    // The sum is checked before anything from the reply enters the account.
    if (!account::playerAccount->check_Sum(reply)) {
        send_Hacked(*this);
        return;
    }
    // If the data cannot be taken over, the dialog stays and the screen does not change.
    if (!account::playerAccount->load_Story_Profile_Data(reply))
        return;
    remove_Popup();
    change_Screen(*this, std::make_unique<screen_Chapter_Select>(myParent));
}

void screen_Mode_Story::mouse_Up_Screen(const mouse_event& event) {
    for (const int which : slots) {
        const clip& slot = get_Slot(which);
        if (!event.is_Over(&slot))
            continue;
        // An empty slot starts a story wherever it is clicked. On a filled one only "hs_entergame"
        // enters the game, and a click beside it opens the dialog for deleting.
        if (slot.get_Frame() == 1)
            start_New_Game(which);
        else if (event.is_Over(slot.find("hs_entergame")))
            enter_Game(which);
        else
            add_Popup(std::make_unique<popup_Story_Delete>(which, *this));
        return;
    }
    if (event.is_Over(myBG->find("hs_back")))
        change_Screen(*this, std::make_unique<screen_Mode>(myParent));
}

void screen_Mode_Story::start_New_Game(int which) {
    auto fresh = std::make_unique<profile_story>(which);
    fresh->newGame = true;
    fresh->needSave = true;
    fresh->needMoneySave = true;
    fresh->add_CritterBall();
    account::playerAccount->set_Story_Profile(which, std::move(fresh));
    // The account has taken over the new profile and the local pointer is empty, so the current
    // one is fetched from there.
    account::playerProfile = account::playerAccount->get_Story_Profile(which);
    change_Screen(*this, std::make_unique<screen_New_Game_Story_Intro>(myParent));
}

void screen_Mode_Story::enter_Game(int which) {
    // The profile becomes current before its details are loaded; got_Profile moves on once they
    // have arrived.
    account::playerProfile = account::playerAccount->get_Story_Profile(which);
    add_Popup(std::make_unique<popup_Story_Profile_Load>(which, *this));
}
