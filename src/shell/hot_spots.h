#pragma once

#include "platform/events.h"

#include <cstddef>

/// A named part of a screen's background and what a press or a release on it does.
template <class screen>
struct hot_spot {
    const char* name;
    void (screen::*act)();
};

/// Does what belongs to the first row that is under the pointer. What the frame does not show cannot be hit. Called
/// from `mouse_Up_Screen` it acts on the release, as the screens between two levels do; from `mouse_Down` on the press,
/// as most dialogs of a level do.
template <class screen, std::size_t count>
bool click_Hot_Spots(screen& on, const clip& background, const mouse_event& event,
                     const hot_spot<screen> (&rows)[count]) {
    for (const hot_spot<screen>& row : rows) {
        if (event.is_Over(background.find(row.name))) {
            (on.*row.act)();
            return true;
        }
    }
    return false;
}
