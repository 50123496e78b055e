#pragma once

#include "platform/events.h"
#include "platform/text_field.h"

#include <string_view>

/// Types into an input field in place of what is selected. Line breaks are left out, and so is what no longer fits.
void type_Text(text_field& field, std::string_view letters);

/// Moves the caret, selects, deletes, copies and pastes; false when the key means nothing to an input field.
bool edit_Text(text_field& field, const key_event& key);
