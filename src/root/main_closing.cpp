// The end of the game: closing the window saves the story first.

#include "catalogue/utilities.h"
#include "menus/popup_story_save.h"
#include "records/account.h"
#include "records/profile_story.h"
#include "root/main.h"

namespace {
bool has_Changes() {
    // A new game has not really begun before its first critter, and a story that cannot be true is never saved.
    const profile_story* story = account::playerProfile;
    return account::playerAccount && story && !(story->newGame && story->critterList.empty()) &&
           story->need_Any_Save() && story->check_Legal_Save();
}
} // namespace

/// The answer is not taken: the next save tells the same and more, and replaces this one.
void main::save_Quietly() {
    if (has_Changes())
        quietSave.send(utilities::SERVER_URL, "saveStory", *account::playerAccount,
                       {{"whichProfile", std::to_string(account::playerProfile->currentProfile)}},
                       account::playerProfile->write_Save());
}

void main::close() {
    const popup_Story_Save* const save = find_Save();
    if (isClosing || !has_Changes() || (save && save->has_Moved_On())) {
        isOver = true;
        return;
    }
    isClosing = true;
    ticksSaved = 0;
    // The release goes to the dialog, and what hangs on the pointer would never hear of it.
    let_Go();
    if (!save)
        add_Popup(std::make_unique<popup_Story_Save>(*this));
    find_Save()->show_Closing();
}

/// The save that is under way, whoever began it.
popup_Story_Save* main::find_Save() const {
    if (auto* own = dynamic_cast<popup_Story_Save*>(get_Popup()))
        return own;
    return myScreen ? dynamic_cast<popup_Story_Save*>(myScreen->get_Popup()) : nullptr;
}

void main::go_On_Closing() {
    const popup_Story_Save* save = find_Save();
    // The player can read that all is safe before the window goes.
    constexpr int pause = 20;
    if (save && save->is_Saved())
        ++ticksSaved;
    // Whoever clicks the good news away does not wait for it either; but after bad news a click lets the game go on.
    if (save ? ticksSaved > pause : ticksSaved > 0)
        isOver = true;
    else if (!save)
        isClosing = false;
}
