/*
 * Reads and writes web form texts. read_Form cuts the text at the & signs and decodes key and
 * value of each pair into a map of its own, which replaces the caller's once the whole text has
 * proved good. write_Form_Value produces values that decode turns back into the same bytes.
 */
#include "platform/web_form.h"

#include "platform/data_file.h"

#include <algorithm>

namespace {

int read_Digit(char c) {
    return c >= '0' && c <= '9'   ? c - '0'
           : c >= 'a' && c <= 'f' ? c - 'a' + 10
           : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                  : -1;
}

bool decode(std::string_view text, std::string& plain) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '%') {
            plain += text[i] == '+' ? ' ' : text[i];
            continue;
        }
        // Both digits must lie inside the text, so a percent sign with fewer than two characters
        // behind it fails.
        const int high = i + 2 < text.size() ? read_Digit(text[i + 1]) : -1;
        const int low = i + 2 < text.size() ? read_Digit(text[i + 2]) : -1;
        if (high < 0 || low < 0)
            return false;
        plain += static_cast<char>(high * 16 + low);
        i += 2;
    }
    return true;
}

} // namespace

bool read_Form(std::string_view text, form_values& values) {
    form_values read;
    while (!text.empty()) {
        const std::string_view pair = text.substr(0, text.find('&'));
        // Removes the & sign too; the min covers the last pair, which has none.
        text.remove_prefix(std::min(text.size(), pair.size() + 1));
        const auto equals = pair.find('=');
        if (pair.empty())
            continue;
        std::string key;
        std::string value;
        // The key must not be empty, but the value may be: a= is good, =1 and a are not.
        if (equals == std::string_view::npos || equals == 0 || !decode(pair.substr(0, equals), key) ||
            !decode(pair.substr(equals + 1), value))
            return false;
        // When a key comes twice, the later value stands.
        read[key] = value;
    }
    if (read.empty())
        return false;
    values = std::move(read);
    return true;
}

const std::string& find_Value(const form_values& values, std::string_view name) {
    // Static, because the caller gets a reference that has to outlive this call.
    static const std::string none;
    const auto found = values.find(name);
    return found == values.end() ? none : found->second;
}

bool read_Whole_Number(std::string_view text, int least, int most, int& number) {
    const std::optional<int> read = to_Exact<int>(text);
    if (!read || *read < least || *read > most)
        return false;
    number = *read;
    return true;
}

std::string write_Form_Value(std::string_view value) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string written;
    for (const char c : value) {
        const bool plain = (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' ||
                           c == '_' || c == '.' || c == '~';
        // A plain char may be negative, which would spoil the digit index. Byte 47, the slash,
        // gives 2 and 15, so %2F.
        const auto byte = static_cast<unsigned char>(c);
        if (plain)
            written += c;
        else
            written += {'%', digits[byte / 16], digits[byte % 16]};
    }
    return written;
}
