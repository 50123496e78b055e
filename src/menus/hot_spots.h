#pragma once

#include "platform/events.h"

#include <cstddef>

/// A named part of a screen's background and what a click on it does.
template <class screen>
struct hot_spot {
    const char* name;
    void (screen::*act)();
};

/// Does what belongs to the first row that was clicked. A part that the frame does not show cannot be clicked.
template <class screen, std::size_t count>
bool click_Hot_Spots(screen& on, const clip& background, const mouse_event& event,
                     const hot_spot<screen> (&rows)[count]) {
    for (const hot_spot<screen>& row : rows) {
        if (event.is_On(background.find(row.name))) {
            (on.*row.act)();
            return true;
        }
    }
    return false;
}
