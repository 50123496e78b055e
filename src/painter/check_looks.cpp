/*
 * Compares the words in looks.txt and avatars.txt with what the drawing code and the kit know, and
 * reports those that fit nothing. check_Looks passes on the kit's own faults first, then goes
 * through both tables, testing keys and coats and leaving the columns they share to check_Body.
 * One set of known keys serves both tables and is emptied between them.
 */
#include "painter/check_looks.h"

#include "catalogue/last_numbers.h"
#include "painter/creature.h"
#include "painter/critter_clips.h"
#include "shell/check.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <set>
#include <string>

namespace painting {

namespace {

// What code draws; all other words are entries of creature-parts.txt.
constexpr std::array patterns = {"belly", "plates", "cheeks", "stripes", "spots", "bubbles", "socks",
                                 "tips",  "bands",  "gloves", "boots",   "fur",   "wool",    "facet",
                                 "guard", "ape",    "talons", "wheel",   "gown",  "stilts"};
// Words that the face code compares by name. A new one has to be added here as well, or rows that
// use it are reported unless the kit has it.
constexpr std::array faces = {"smile", "cat",  "frown", "fang", "open",  "grin", "oh",  "flat", "none",
                              "buck",  "blep", "one",   "wide", "close", "high", "low", "wink"};

void check_Parts(const row_check& check, std::string_view words) {
    // Only the name before the first + or - is looked up, so "horn+2" asks for "horn"; without a
    // sign the whole word is used. The message still shows the word as written.
    for (const std::string& word : split_Words(words))
        check.need(kit::get().has("parts", word.substr(0, word.find_first_of("+-"))), "no part \"" + word + "\"");
}

void check_Pattern(const row_check& check, std::string_view words) {
    for (std::string word : split_Words(words)) {
        // The star is cut off before any lookup, so it may follow a sign too. A word with @ must
        // name a cut-out, while a plain word may be drawn by code, be a pattern of the kit or be a
        // cut-out.
        if (word.ends_with('*'))
            word.pop_back();
        const bool isSign = word.starts_with('@');
        check.need(isSign ? !kit::get().get_Cutout(word.substr(1)).empty()
                          : std::ranges::find(patterns, word) != patterns.end() || kit::get().has("patterns", word) ||
                                !kit::get().get_Cutout(word).empty(),
                   "no pattern \"" + word + "\"");
    }
}

void check_Face(const row_check& check, std::string_view words) {
    for (const std::string& word : split_Words(words)) {
        const auto knows = [&word](const char* section) { return kit::get().has(section, word); };
        check.need(std::ranges::find(faces, word) != faces.end() || knows("eyes") || knows("muzzles") ||
                       knows("skulls") || knows("beaks"),
                   "no face \"" + word + "\"");
    }
}

/// The columns that species and people share: build, parts, pattern and face.
void check_Body(const row_check& check, std::size_t stage, std::size_t build) {
    const data_row& row = check.row;
    check.number(row.cell(stage), 1, 3, "the stage");
    // Zero is not allowed: the digits run from 1 to 9 with 5 as the plain size, so "555" changes
    // nothing and "550" is reported.
    check.need(row.cell(build).size() == 3 && row.cell(build).find_first_not_of("123456789") == std::string_view::npos,
               "a build is three digits");
    // Parts, pattern and face follow the build directly: with build in cell 4 they are cells 5, 6
    // and 7.
    check_Parts(check, row.cell(build + 1));
    check_Pattern(check, row.cell(build + 2));
    for (const std::string_view face : split_Faces(row.cell(build + 3)))
        check_Face(check, face);
}

void check_Coat(const row_check& check, std::string_view coat, bool isPerson) {
    // A letter from a to d, alone or with an x as in "bx", is for species only; people must give
    // their colours.
    const bool isLetter =
        !isPerson && !coat.empty() && coat[0] >= 'a' && coat[0] <= 'd' && (coat.size() == 1 || coat.substr(1) == "x");
    bool hasColours = coat.size() == 20;
    // Twenty characters are three colours of six hex digits with slashes at 6 and 13, as in
    // "FFCC99/203040/88AA11". The cast is needed because isxdigit is undefined for negative
    // values.
    for (std::size_t i = 0; i < coat.size(); ++i)
        hasColours = hasColours && (i % 7 == 6 ? coat[i] == '/' : std::isxdigit(static_cast<unsigned char>(coat[i])));
    check.need(isLetter || hasColours, "there is no coat \"" + std::string(coat) + "\"");
}

/// "6" or "6_m", as in the names of the clips. A species that always has a form still has a plain row for the rest.
bool is_Seen(std::string_view key) {
    if (is_Species(to_Number(key)))
        return true;
    // Without a bar, find gives npos; the smaller of that and the length keeps the second substr
    // from throwing and makes the ending empty.
    const auto bar = std::min(key.find('_'), key.size());
    const std::string name = get_Number_Text(to_Number(key.substr(0, bar))) + std::string(key.substr(bar));
    return std::ranges::any_of(std::array{"critter_", "critter_s_", "critter_ss_"},
                               [&](const char* start) { return read_Clip_Name(start + name).has_value(); });
}

} // namespace

} // namespace painting

void check_Looks(fault_list& faults) {
    for (const std::string& line : painting::kit::get().get_Faults())
        faults.add(line);
    std::set<std::string, std::less<>> known;
    const auto check_Key = [&known](const row_check& check, std::size_t cell) {
        // emplace tells whether the key was new, so this both remembers the key and finds a second
        // use of it.
        check.need(known.emplace(check.row.cell(cell)).second, "is there twice");
    };
    check_Rows(faults, "looks.txt", 8, [&](const row_check& check) {
        check_Key(check, 0);
        check.need(painting::is_Seen(check.row.cell(0)),
                   "nobody looks like \"" + std::string(check.row.cell(0)) + "\"");
        check.need(painting::is_Plan(check.row.cell(2)), "no plan \"" + std::string(check.row.cell(2)) + "\"");
        painting::check_Coat(check, check.row.cell(3), false);
        painting::check_Body(check, 1, 4);
    });
    // The tables count separately: a 1 in looks.txt must not make the 1 in avatars.txt look like a
    // repeat.
    known.clear();
    check_Rows(faults, "avatars.txt", 9, [&](const row_check& check) {
        check_Key(check, 0);
        check_Key(check, 1);
        check.number(check.row.cell(0), 0, 2010, "the number");
        // find_Clip joins the action directly to the name, so the name has to bring its own bar.
        check.need(check.row.cell(1).ends_with('_'), "a name ends with _");
        check.need(!check.row.cell(2).empty() && check.row.cell(2).find_first_not_of("swfub") == std::string_view::npos,
                   "an action is one of s w f u b");
        painting::check_Coat(check, check.row.cell(4), true);
        painting::check_Body(check, 3, 5);
    });
}
