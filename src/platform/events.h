#pragma once

#include "platform/clip.h"

#include <string>

struct mouse_event {
    /// The topmost clip under the pointer, or none.
    clip* target = nullptr;
    /// Where on the stage.
    point at;

    /// True when the pointer is on that clip or on anything in it.
    bool is_Over(const node* what) const { return target && what && target->is_In(*what); }
};

/// A key by its own code: capital letters and digits by their character, the others as below.
enum key_code : int {
    KEY_BACKSPACE = 8,
    KEY_TAB = 9,
    KEY_ENTER = 13,
    KEY_SHIFT = 16,
    KEY_CONTROL = 17,
    KEY_ESCAPE = 27,
    KEY_SPACE = 32,
    KEY_END = 35,
    KEY_HOME = 36,
    KEY_LEFT = 37,
    KEY_UP = 38,
    KEY_RIGHT = 39,
    KEY_DOWN = 40,
    KEY_DELETE = 46,
};

struct key_event {
    /// One of the codes above, or the capital letter or digit on the key.
    int code = 0;
    bool shift = false;
    bool control = false;

    /// Enter and Escape both lead on from what one only reads.
    bool leads_On() const { return code == KEY_ENTER || code == KEY_ESCAPE; }
};
