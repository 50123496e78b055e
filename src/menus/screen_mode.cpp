/*
 * Turns clicks on the hub, and on the community screen behind it, into changes of screen. Each
 * screen has a table that ties the name of a hot spot to one of its methods, and each new screen
 * gets the same parent as the one it replaces. No state is kept between clicks.
 */
#include "menus/screen_mode.h"

#include "menus/screen_mode_gift.h"
#include "menus/screen_mode_story.h"
#include "shell/addresses.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

void screen_Mode::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<screen_Mode> spots[] = {
        {"hs_back", &screen_Mode::show_Title},
        {"hs_story", &screen_Mode::show_Stories},
        {"hs_center", &screen_Mode::show_Center},
        {"hs_gift", &screen_Mode::show_Gifts},
    };
    click_Hot_Spots(*this, *myBG, event, spots);
}

void screen_Mode::show_Title() {
    // Passes no next screen, unlike the other ways out.
    change_Screen(*this, nullptr);
}

void screen_Mode::show_Stories() {
    change_Screen(*this, std::make_unique<screen_Mode_Story>(myParent));
}

void screen_Mode::show_Center() {
    change_Screen(*this, std::make_unique<screen_Mode_Center>(myParent));
}

void screen_Mode::show_Gifts() {
    change_Screen(*this, std::make_unique<screen_Mode_Gift>(myParent));
}

void screen_Mode_Center::mouse_Up_Screen(const mouse_event& event) {
    // "hs_center" is in both tables: on the hub it leads to this screen, and here it opens the
    // page itself.
    static constexpr hot_spot<screen_Mode_Center> spots[] = {
        {"hs_back", &screen_Mode_Center::go_Back},
        {"hs_center", &screen_Mode_Center::open_Board},
    };
    click_Hot_Spots(*this, *myBG, event, spots);
}

void screen_Mode_Center::go_Back() {
    change_Screen(*this, std::make_unique<screen_Mode>(myParent));
}

void screen_Mode_Center::open_Board() {
    open_Page(get_Addresses().communityPage);
}
