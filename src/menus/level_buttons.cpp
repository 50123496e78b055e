/*
 * Builds each button's name from the prefix and a number, then sets its frame, shows its star or
 * tests it for a click.
 */
#include "menus/level_buttons.h"

#include <algorithm>

namespace {
enum button_frame : int { OPEN = 1, LOCKED, LATER };
} // namespace

void level_buttons::set_Up(int unlocked, int playable) const {
    for (int number = first; number <= last; ++number) {
        // Locked wins over later: with unlocked 5 and playable 3, button 6 is LOCKED, 4 is LATER
        // and 3 is OPEN.
        if (clip* button = find(number))
            button->stop_At(number > unlocked ? LOCKED : number > playable ? LATER : OPEN);
    }
}

void level_buttons::mark_Beaten(int beaten) const {
    for (int number = first; number <= std::min(last, beaten); ++number) {
        if (clip* const button = find(number))
            button->get_Clip("beaten").visible = true;
    }
}

int level_buttons::get_Clicked(const mouse_event& event, int unlocked, int playable) const {
    // The same limit as for OPEN in set_Up, so a locked or later button gives no number.
    for (int number = first; number <= std::min({last, unlocked, playable}); ++number) {
        if (event.is_Over(find(number)))
            return number;
    }
    return 0;
}
