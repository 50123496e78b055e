/*
 * Asks before a critter is let go, and on a yes takes its held item, releases it and puts a new
 * party screen in place of the screens that still show it.
 */
#include "menus/popup_release_confirm.h"

#include "menus/screen_critter_select.h"
#include "menus/screen_party_select.h"
#include "records/account.h"
#include "shell/messages.h"

#include <algorithm>

popup_Release_Confirm::popup_Release_Confirm(screen_Critter_Select& owner, profile_critter& whichCritter)
    : screen_Popup(owner), who(whichCritter) {}

void popup_Release_Confirm::init() {
    screen_Popup::init();
    // Whoever lets the last one go is told so.
    const auto& owned = account::playerProfile->critterList;
    // Released critters stay in the list with their flag set. Of three entries with two released,
    // one counts, so frame 2 with the warning appears.
    myBG->stop_At(std::ranges::count(owned, false, [](const auto& one) { return one->released; }) > 1 ? 1 : 2);
}

void popup_Release_Confirm::mouse_Down(const mouse_event& event) {
    if (event.is_Over(myBG->find("butt_yes")))
        release();
    else if (event.is_Over(myBG->find("butt_no")))
        remove_Me();
}

void popup_Release_Confirm::release() {
    account::playerProfile->take_Held_Item(who);
    who.release();
    _obj* root = myScreenParent.get_Parent();
    remove_Me();
    change_Screen(*this, std::make_unique<screen_Party_Select>(root));
}
