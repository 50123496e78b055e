/*
 * Shows the bag one category at a time, in pages of TOTAL_ITEMS rows, and hands the item the
 * player picks to the level. show_Category loads the list and returns to the first page, turn_Page
 * moves firstShown, and both end in setItems, which draws the rows. find_Item leads from the mouse
 * back to an entry by the same firstShown, for clicks as well as for the description. A press
 * outside the sheet just closes the bag.
 */
#include "level/popups_items.h"

#include "battle/critter.h"
#include "catalogue/item_utility.h"
#include "catalogue/utilities.h"
#include "platform/text_field.h"
#include "shell/hot_spots.h"

#include <algorithm>

namespace {

constexpr const char* categories[] = {"hs_balls", "hs_medicine", "hs_berries", "hs_stones", "hs_battle"};

std::string numbered(const char* name, std::size_t which) {
    return name + std::to_string(which);
}

} // namespace

void popups_Items::init() {
    popup_Level::init();
    pop_Up();
    myBG->stop_At(1);
}

void popups_Items::show_Category(int category) {
    itemsInCategory = screenLevel.get_Profile().get_Items_From_Category(category);
    firstShown = 0;
    myBG->stop_At(category + 1);
    // The list may hold entries with nothing left, so its size does not tell whether there is
    // anything to show.
    const bool hasAny = std::ranges::any_of(itemsInCategory, [](const auto& entry) { return entry.quantity > 0; });
    if (hasAny)
        myBG->get_Clip("hints").stop_At(category + 1);
    else
        myBG->get_Clip("hints").stop_At("nothing");
    for (int other = 1; other <= 5; ++other) {
        if (clip* tab = myBG->find_Clip(categories[other - 1]))
            tab->stop_At(other == category ? 2 : 1);
    }
    setItems();
}

void popups_Items::setItems() {
    for (std::size_t slot = 1; slot <= TOTAL_ITEMS; ++slot) {
        const std::size_t which = firstShown + slot - 1;
        std::string text = slot == 1 ? "Empty" : "";
        clip& row = myBG->get_Clip(numbered("hs_spot_", slot));
        // Everything keeps its place, so what is used up leaves a gap.
        row.visible = which < itemsInCategory.size() && itemsInCategory[which].quantity > 0;
        if (row.visible) {
            const auto& entry = itemsInCategory[which];
            const bag_item* item = utilities::ITEM_UTILITY->get_Items(entry.num);
            text = (item ? item->name : std::string()) + " x" +
                   (entry.num == ITEM_CRITTERBALL ? "--" : std::to_string(entry.quantity));
            row.get_Clip("icon").stop_At(entry.num);
        }
        // Written for hidden rows too, or the text of the page before would stay.
        myBG->get_Text(numbered("spot", slot)).text = text;
    }
    // Entries with nothing left count here, since they take up rows as well.
    const bool isLong = itemsInCategory.size() > TOTAL_ITEMS;
    for (const char* arrow : {"hs_page_back", "hs_page_on"}) {
        if (clip* shown = myBG->find_Clip(arrow))
            shown->visible = isLong;
    }
}

void popups_Items::mouse_Down(const mouse_event& event) {
    static constexpr hot_spot<popups_Items> spots[] = {
        {"close_butt", &popups_Items::remove_Me},
        {"hs_page_back", &popups_Items::turn_Back},
        {"hs_page_on", &popups_Items::turn_On},
    };
    if (!event.is_Over(myBG)) {
        remove_Me();
        return;
    }
    if (click_Hot_Spots(*this, *myBG, event, spots))
        return;
    for (int category = 1; category <= 5; ++category) {
        if (event.is_Over(myBG->find(categories[category - 1]))) {
            show_Category(category);
            return;
        }
    }
    if (const profile_story::inventory_entry* taken = find_Item(event)) {
        // The entry belongs to this dialog's list, so it is read before the dialog goes.
        screenLevel.set_Item(taken->num);
        remove_Me();
        screenLevel.create_Drag_Item();
    }
}

// Goes forward by that many pages and wraps at the end, so the unsigned sum never has to drop
// below 0. With 6 rows a page, 13 entries make (13 + 5) / 6 = 3 pages, and 2 leads from page 0 to
// the last.
void popups_Items::turn_Page(std::size_t by) {
    const std::size_t pages = (itemsInCategory.size() + TOTAL_ITEMS - 1) / TOTAL_ITEMS;
    firstShown = (firstShown / TOTAL_ITEMS + by) % pages * TOTAL_ITEMS;
    setItems();
}

const profile_story::inventory_entry* popups_Items::find_Item(const mouse_event& event) const {
    const std::size_t end = std::min(itemsInCategory.size(), firstShown + TOTAL_ITEMS);
    for (std::size_t which = firstShown; which < end; ++which) {
        // Rows count from 1 on each page, so the entry at firstShown lies under hs_spot_1.
        if (event.is_Over(myBG->find(numbered("hs_spot_", which - firstShown + 1))))
            return &itemsInCategory[which];
    }
    return nullptr;
}

void popups_Items::mouse_Move_Screen(const mouse_event& event) {
    const profile_story::inventory_entry* entry = find_Item(event);
    const bag_item* item = entry ? utilities::ITEM_UTILITY->get_Items(entry->num) : nullptr;
    myBG->get_Text("itemInfo").text = item ? item->description : std::string();
    myBG->get_Clip("hints").visible = !item;
}

void popups_Items::key_Down(const key_event& event) {
    if (event.leads_On())
        remove_Me();
}
