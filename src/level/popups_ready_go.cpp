/*
 * Places the countdown and, at its end label, starts the level without a second one.
 */
#include "level/popups_ready_go.h"

void popups_Ready_Go::position_BG() {
    myBG->x = 400;
    myBG->y = 145;
}

void popups_Ready_Go::run_Screen() {
    if (myBG->get_Label() != "end")
        return;
    remove_Me();
    screenLevel.start_Level(false);
}
