/*
 * Edits the text of an input field. edit_Text turns a key into a new caret place, a copy or a
 * change, and the changes go through type_Text, which replaces the span between caret and anchor;
 * typing nothing therefore deletes it. Places are byte offsets, and the helpers here move them by
 * whole UTF-8 letters or words.
 */
#include "platform/text_input.h"

#include "platform/services.h"

#include <algorithm>

namespace {

std::size_t count_Letters(std::string_view text) {
    return static_cast<std::size_t>(std::ranges::count_if(text, is_Letter_Start));
}

// Steps back over the trailing bytes of a letter to its first one. With a one-byte letter before a
// two-byte one, place 3 goes to 2, then stops at 1; place 0 stays.
std::size_t get_Place_Before(const std::string& text, std::size_t place) {
    while (place > 0 && !is_Letter_Start(text[--place])) {
    }
    return place;
}

std::size_t get_Place_After(const std::string& text, std::size_t place) {
    if (place < text.size())
        ++place;
    while (place < text.size() && !is_Letter_Start(text[place]))
        ++place;
    return place;
}

// Skips spaces first, then the word: in "one two " place 8 goes to 7, then to 4. A space byte does
// not occur inside a longer UTF-8 letter, so the result is a letter start.
std::size_t get_Word_Before(const std::string& text, std::size_t place) {
    while (place > 0 && text[place - 1] == ' ')
        --place;
    while (place > 0 && text[place - 1] != ' ')
        --place;
    return place;
}

std::size_t get_Word_After(const std::string& text, std::size_t place) {
    while (place < text.size() && text[place] != ' ')
        ++place;
    while (place < text.size() && text[place] == ' ')
        ++place;
    return place;
}

std::string get_Selected(const text_field& field) {
    const auto [first, last] = std::minmax(field.caret, field.anchor);
    return field.text.substr(first, last - first);
}

void copy_Selected(const text_field& field) {
    // A masked text must not leave its field.
    if (field.caret != field.anchor && !field.isPassword && get_Services().copy)
        get_Services().copy(get_Selected(field));
}

} // namespace

void type_Text(text_field& field, std::string_view letters) {
    // The text is public and may have been shortened since; erase and insert throw for a place
    // beyond its end.
    field.caret = std::min(field.caret, field.text.size());
    field.anchor = std::min(field.anchor, field.text.size());
    // minmax returns references, so first and last are the caret and anchor themselves. Change
    // neither before the final assignment.
    const auto [first, last] = std::minmax(field.caret, field.anchor);
    field.text.erase(first, last - first);
    // Counted after the erasing, so replaced letters make room. The inner min keeps the unsigned
    // difference from wrapping when the text is already too long.
    std::size_t room = field.longest - std::min(field.longest, count_Letters(field.text));
    std::string fitting;
    for (const char c : letters) {
        if (static_cast<unsigned char>(c) < ' ')
            continue;
        // Room is counted in letters, at their first byte, so the trailing bytes of the last
        // fitting letter still get in. With longest 5 and "abc" present, "xyz" adds "xy".
        if (is_Letter_Start(c) && room-- == 0)
            break;
        fitting += c;
    }
    field.text.insert(first, fitting);
    field.caret = field.anchor = first + fitting.size();
}

bool edit_Text(text_field& field, const key_event& key) {
    field.caret = std::min(field.caret, field.text.size());
    field.anchor = std::min(field.anchor, field.text.size());
    const auto erase_To = [&field](std::size_t place) {
        // A selection is deleted as it is and the place ignored; without one, the span from the
        // caret to the place becomes the selection.
        if (field.caret == field.anchor)
            field.anchor = place;
        type_Text(field, "");
    };
    switch (key.code) {
    case KEY_LEFT:
        field.caret =
            key.control ? get_Word_Before(field.text, field.caret) : get_Place_Before(field.text, field.caret);
        break;
    case KEY_RIGHT:
        field.caret = key.control ? get_Word_After(field.text, field.caret) : get_Place_After(field.text, field.caret);
        break;
    case KEY_HOME:
        field.caret = 0;
        break;
    case KEY_END:
        field.caret = field.text.size();
        break;
    case KEY_BACKSPACE:
        erase_To(key.control ? get_Word_Before(field.text, field.caret) : get_Place_Before(field.text, field.caret));
        return true;
    case KEY_DELETE:
        erase_To(key.control ? get_Word_After(field.text, field.caret) : get_Place_After(field.text, field.caret));
        return true;
    case 'A':
        if (!key.control)
            return false;
        field.select_All();
        return true;
    case 'C':
    case 'X':
        if (!key.control)
            return false;
        copy_Selected(field);
        if (key.code == 'X' && !field.isPassword && field.caret != field.anchor)
            type_Text(field, "");
        return true;
    case 'V':
        if (!key.control)
            return false;
        if (get_Services().paste)
            type_Text(field, get_Services().paste());
        return true;
    default:
        return false;
    }
    // With shift the anchor stays behind and the selection stretches to the caret.
    if (!key.shift)
        field.anchor = field.caret;
    return true;
}
