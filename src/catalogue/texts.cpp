/*
 * Looks up names and descriptions by number in maps that are each read from their file on first
 * use and kept for the run.
 */
#include "catalogue/texts.h"

#include "platform/data_file.h"

#include <map>

namespace {

std::map<int, numbered_text> read_Texts(const std::string& file) {
    std::map<int, numbered_text> texts;
    const std::string text = read_Data_File(file);
    // Where a number occurs twice, the later row wins.
    for (const data_row& row : read_Rows(text))
        texts[row.number(0)] = {std::string(row.cell(1)), std::string(row.cell(2))};
    return texts;
}

const numbered_text& find(const std::map<int, numbered_text>& texts, int number) {
    // Static, so that the reference returned for a missing number stays valid.
    static const numbered_text none;
    const auto found = texts.find(number);
    return found == texts.end() ? none : found->second;
}

} // namespace

const numbered_text& get_Attack_Text(int number) {
    static const auto texts = read_Texts("attacks.txt");
    return find(texts, number);
}

const numbered_text& get_Ability_Text(int number) {
    static const auto texts = read_Texts("abilities.txt");
    return find(texts, number);
}
