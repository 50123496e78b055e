#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

/// Named values as they travel in a web form.
using form_values = std::map<std::string, std::string, std::less<>>;

/// Reads a text of the form a=1&b=2 with its percent signs. False when it is no such text; the values are then those
/// that were there before.
[[nodiscard]] bool read_Form(std::string_view text, form_values& values);

/// The value of that name, empty when there is none.
const std::string& find_Value(const form_values& values, std::string_view name);

/// A whole number within its limits. False, with the number as it was, when the text is anything else.
[[nodiscard]] bool read_Whole_Number(std::string_view text, int least, int most, int& number);

/// A value as it may stand behind an equals sign of such a text.
std::string write_Form_Value(std::string_view value);
