#pragma once

#include <map>
#include <string>
#include <string_view>

/// Named values as they travel in a web form.
using form_values = std::map<std::string, std::string>;

/// Reads a text of the form a=1&b=2 with its percent signs. False when it is no such text; the values are then those
/// that were there before.
[[nodiscard]] bool read_Form(std::string_view text, form_values& values);

/// A value as it may stand behind an equals sign of such a text.
std::string write_Form_Value(std::string_view value);
