#pragma once

#include "platform/events.h"
#include "platform/text_field.h"

#include <string_view>

/// True for the first byte of a letter in UTF-8.
inline bool is_Letter_Start(char c) {
    return (c & 0xC0) != 0x80;
}

/// Types into an input field in place of what is selected. Line breaks are left out, and so is what no longer fits.
void type_Text(text_field& field, std::string_view letters);

/// Moves the caret, selects, deletes, copies and pastes; false when the key means nothing to an input field.
bool edit_Text(text_field& field, const key_event& key);
