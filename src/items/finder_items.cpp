/*
 * Turns the rows of items.txt into bag items that are looked up by number, and checks that data.
 * The constructor reads the file once; on the way put_Names swaps numbers in braces for species
 * names, which it asks of CRITTER_INFO_UTILITY, so that has to be set before a catalogue is built.
 * check_Items goes over the raw rows first, then builds a catalogue of its own and looks at the
 * finished items.
 */
#include "items/finder_items.h"

#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <charconv>
#include <set>

namespace {

std::string get_Species_Name(int num) {
    profile_critter who;
    who.num = num;
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.nameCost = true});
    return who.name;
}

/// Puts the names of species where their numbers stand in braces.
std::string put_Names(std::string text) {
    // A "{25}" in the text, braces included, gives way to the name of species 25. A brace that is
    // never closed ends the loop, and the rest stays as written.
    for (std::size_t at = 0; (at = text.find('{', at)) != std::string::npos;) {
        const std::size_t end = text.find('}', at);
        if (end == std::string::npos)
            break;
        int num = 0;
        std::from_chars(text.data() + at + 1, text.data() + end, num);
        text.replace(at, end - at + 1, get_Species_Name(num));
    }
    return text;
}

/// The picture of an item is the frame of its number.
bool has_Picture(int num) {
    const std::shared_ptr<const clip_art> icons = library::get().find("item_icon");
    return icons && std::ranges::any_of(icons->items, [num](const art_item& one) { return one.is_On(num); });
}

} // namespace

finder_Items::finder_Items() {
    const std::string text = read_Data_File("items.txt");
    for (const data_row& row : read_Rows(text)) {
        const int num = row.number(0);
        // Both texts are copied, as the file's text ends with the constructor. A second row with
        // the same number replaces the first, so the finished map cannot show duplicates;
        // check_Items looks for them in the rows.
        items[num] = {num, row.number(1), std::string(row.cell(2)), put_Names(std::string(row.cell(3)))};
    }
}

const bag_item* finder_Items::get_Items(int num) const {
    const auto found = items.find(num);
    return found == items.end() ? nullptr : &found->second;
}

void check_Items(fault_list& faults) {
    std::set<int> numbers;
    check_Rows(faults, "items.txt", 4, [&numbers](const row_check& check) {
        const int num = check.number<int>(check.row.cell(0), 2, LAST_ITEM, "the number");
        check.need(numbers.insert(num).second, "the number is there twice");
        check.number<int>(check.row.cell(1), CATEGORY_CRITTERBALL, CATEGORY_BATTLE, "the page of the bag");
    });
    const finder_Items catalogue;
    for (int num = 2; num <= LAST_ITEM; ++num) {
        // Numbers 6 to 9 may be absent; this loop checks nothing about them.
        if (num > 5 && num < 10)
            continue;
        const std::string where = "items.txt, item " + std::to_string(num);
        const bag_item* item = catalogue.get_Items(num);
        if (!item) {
            faults.add(where, "is missing");
            continue;
        }
        if (item->name.size() < 6 || item->name.size() > 15)
            faults.add(where, "has a name of " + std::to_string(item->name.size()) + " letters, not 6 to 15");
        if (item->description.size() < 30 || item->description.size() > 138)
            faults.add(where, "has a description that is too short or too long");
        if (!has_Picture(num))
            faults.add(where, "has no picture in item_icon.svg");
    }
}
