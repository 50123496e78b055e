#include "painter/check_looks.h"

#include "painter/creature.h"
#include "platform/data_file.h"
#include "shell/check.h"

#include <algorithm>
#include <array>
#include <string>

namespace painting {

namespace {

// What code draws; all other words are entries of creature-parts.txt.
constexpr std::array patterns = {"belly", "plates", "cheeks", "stripes", "spots", "bubbles", "socks",
                                 "tips",  "bands",  "gloves", "boots",   "fur",   "wool",    "facet",
                                 "guard", "ape",    "talons", "wheel",   "gown",  "stilts"};
constexpr std::array faces = {"smile", "cat",  "frown", "fang", "open",  "grin", "oh",  "flat", "none",
                              "buck",  "blep", "one",   "wide", "close", "high", "low", "wink"};

class row_check {
public:
    row_check(fault_list& all, const std::string& file, const data_row& row)
        : faults(all), where(file + ":" + std::to_string(row.line)) {}

    void need(bool holds, const std::string& what) {
        if (!holds)
            faults.add(where, what);
    }
    void part(const std::string& word) {
        need(kit::get().has("parts", word.substr(0, word.find_first_of("+-"))), "no part \"" + word + "\"");
    }
    void pattern(std::string word) {
        if (word.ends_with('*'))
            word.pop_back();
        const bool isSign = word.starts_with('@');
        need(isSign ? !kit::get().get_Cutout(word.substr(1)).empty()
                    : std::ranges::find(patterns, word) != patterns.end() || kit::get().has("patterns", word) ||
                          !kit::get().get_Cutout(word).empty(),
             "no pattern \"" + word + "\"");
    }
    void face(const std::string& word) {
        const auto knows = [&word](const char* section) { return kit::get().has(section, word); };
        need(std::ranges::find(faces, word) != faces.end() || knows("eyes") || knows("muzzles") || knows("skulls") ||
                 knows("beaks"),
             "no face \"" + word + "\"");
    }
    void build(const std::string& digits) {
        need(digits.size() == 3 && std::ranges::all_of(digits, [](char c) { return c >= '1' && c <= '9'; }),
             "a build is three digits");
    }

private:
    fault_list& faults;
    std::string where;
};

void check_Rows(fault_list& faults, const std::string& file, std::size_t build, std::size_t stage) {
    const std::string text = read_Data_File(file);
    for (const data_row& row : read_Rows(text)) {
        row_check check(faults, file, row);
        check.need(row.number(stage) >= 1 && row.number(stage) <= 3, "a stage is 1, 2 or 3");
        check.build(std::string(row.cell(build)));
        for (const std::string& word : split_Words(row.cell(build + 1)))
            check.part(word);
        for (const std::string& word : split_Words(row.cell(build + 2)))
            check.pattern(word);
        for (const std::string& word : split_Words(row.cell(build + 3)))
            check.face(word);
        if (file == "looks.txt")
            check.need(is_Plan(row.cell(2)), "no plan \"" + std::string(row.cell(2)) + "\"");
    }
}

} // namespace

} // namespace painting

void check_Looks(fault_list& faults) {
    for (const std::string& line : painting::kit::get().get_Faults())
        faults.add(line);
    painting::check_Rows(faults, "looks.txt", 4, 1);
    painting::check_Rows(faults, "avatars.txt", 5, 3);
}
