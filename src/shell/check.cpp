/*
 * Collects faults in data files and clips as lines in a `fault_list` instead of stopping at the
 * first one. `check_Rows` reads a file, wraps each row in a `row_check` that knows file and line,
 * and passes on just the rows of the right width. `check_Clip` looks up a clip and tests the
 * children and labels it is given, which `part_lists` can help to put together.
 */
#include "shell/check.h"

#include "platform/library.h"

// Keeps one entry per word, also for faulty ones: with 1 to 5 allowed, "7" is reported and still
// added as 7, while a word that is no number is added as 0.
std::vector<int> row_check::numbers(std::string_view text, int low, int high, const std::string& what) const {
    std::vector<int> all;
    for (const std::string_view word : read_Words(text))
        all.push_back(number(word, low, high, what));
    return all;
}

void check_Rows(fault_list& faults, const char* file, std::size_t cells,
                const std::function<void(const row_check&)>& check) {
    const std::string text = read_Data_File(file);
    for (const data_row& row : read_Rows(text)) {
        // Holds references to the row and the list of faults, so `check` must not keep it after it
        // returns.
        const row_check one(faults, file, row);
        one.need(row.cells.size() == cells, "has " + std::to_string(row.cells.size()) + " columns");
        if (row.cells.size() == cells)
            check(one);
    }
}

part_lists::names part_lists::operator+(names a, const names& b) {
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

part_lists::names part_lists::count(const std::string& prefix, int first, int last, const std::string& rest) {
    names all;
    for (int number = first; number <= last; ++number)
        all.push_back(prefix + std::to_string(number) + rest);
    return all;
}

void check_Clip(fault_list& faults, const std::string& name, const std::vector<std::string>& children,
                const std::vector<std::string>& labels) {
    const std::shared_ptr<const clip_art> art = library::get().find(name);
    if (!art) {
        faults.add(name, "there is no such clip");
        // Without a clip each child and label would only repeat the same fault.
        return;
    }
    const clip shown(art);
    for (const std::string& child : children) {
        if (!shown.find(child))
            faults.add(name, "has no child \"" + child + "\"");
    }
    for (const std::string& label : labels) {
        if (!shown.has_Label(label))
            faults.add(name, "has no label \"" + label + "\"");
    }
}
