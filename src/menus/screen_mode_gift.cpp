/*
 * Requests a daily or weekly gift and shows the outcome as a frame of the background. A click
 * leads to ask, which sends the request, and run_Screen polls the loader until received_Response
 * can choose the frame. The account has to exist by then, since the request is made out of it.
 */
#include "menus/screen_mode_gift.h"

#include "catalogue/item_utility.h"
#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "menus/screen_mode.h"
#include "platform/text_field.h"
#include "platform/web_form.h"
#include "records/account.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

void screen_Mode_Gift::init() {
    menu_screen::init();
    myBG->stop_At(1);
}

void screen_Mode_Gift::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<screen_Mode_Gift> spots[] = {
        {"hs_back", &screen_Mode_Gift::go_Back},
        {"mg_daily", &screen_Mode_Gift::getDaily},
        {"parcel", &screen_Mode_Gift::getDaily},
        {"mg_weekly", &screen_Mode_Gift::getWeekly},
    };
    click_Hot_Spots(*this, *myBG, event, spots);
}

void screen_Mode_Gift::go_Back() {
    change_Screen(*this, std::make_unique<screen_Mode>(myParent));
}

void screen_Mode_Gift::ask(const std::string& which) {
    myBG->stop_At("waiting");
    // The text belongs to the kind of gift asked for and is set before any answer is known.
    myBG->get_Text("nextGift").text =
        which == "weekly" ? "The next big one comes on Monday." : "The next one comes tomorrow.";
    loader.send(utilities::MG_URL, which, *account::playerAccount);
}

void screen_Mode_Gift::run_Screen() {
    switch (loader.run()) {
    case service_request::state::answered:
        received_Response();
        break;
    case service_request::state::faulty:
    case service_request::state::failed:
        myBG->stop_At("error");
        break;
    default:
        break;
    }
}

void screen_Mode_Gift::show_Item() {
    int number = 0;
    // The number has to lie between 1 and LAST_ITEM. If it is missing or out of range, or the
    // catalogue is not loaded, the item stays null and its clip is hidden.
    const bool isNamed = utilities::ITEM_UTILITY && read_Whole_Number(loader.get("Item"), 1, LAST_ITEM, number);
    const bag_item* item = isNamed ? utilities::ITEM_UTILITY->get_Items(number) : nullptr;
    clip& gift = myBG->get_Clip("item");
    gift.visible = item != nullptr;
    if (!item)
        return;
    // The frames of the icon are numbered like the items.
    gift.get_Clip("icon").stop_At(number);
    gift.get_Text("itemName").text = item->name;
}

void screen_Mode_Gift::received_Response() {
    const std::string reason = loader.get("Reason");
    // The reason doubles as the label of the frame, so only these two are let through. A success
    // with another reason ends at "error".
    if (loader.is_Success() && (reason == "dailyDone" || reason == "weeklyDone")) {
        myBG->stop_At(reason);
        show_Item();
    } else if (loader.is_Failure() && reason == "CodeUsed")
        myBG->stop_At("used");
    else if (loader.is_Failure() && reason == "NotFound")
        myBG->stop_At("NotFound");
    else
        myBG->stop_At("error");
}
