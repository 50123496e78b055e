/*
 * Centres a menu's art and opens web pages, with a popup that spells out the address when no
 * browser opens.
 */
#include "menus/menu_screen.h"

#include "platform/services.h"

void menu_screen::position_BG() {
    myBG->x = 400;
    myBG->y = 240;
}

void menu_screen::open_Page(const std::string& address) {
    if (get_Services().web->open_Page(address))
        return;
    // Long ones go on in the next line.
    constexpr std::size_t longest = 42;
    std::string shown = "No browser opens here. The page is at";
    // An address of 100 characters becomes lines of 42, 42 and 16.
    for (std::size_t from = 0; from < address.size(); from += longest)
        shown += "\n" + address.substr(from, longest);
    add_Popup(std::make_unique<popup_Default>(shown, *this));
}
