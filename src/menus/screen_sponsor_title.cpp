/*
 * Counts its ticks up to a limit and then closes the screen without naming a successor, while a
 * click on the sponsor's spot opens the edition's web page.
 */
#include "menus/screen_sponsor_title.h"

#include "shell/addresses.h"
#include "shell/messages.h"

void screen_Sponsor_Title::run_Screen() {
    if (counter < TOTAL_COUNTER)
        ++counter;
    else
        change_Screen(*this, nullptr);
}

void screen_Sponsor_Title::mouse_Up_Screen(const mouse_event& event) {
    if (event.is_Over(myBG->find("hs_sponsor")))
        open_Page(get_Addresses().editionPage);
}
