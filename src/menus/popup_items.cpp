/*
 * Swaps what a critter holds against the berries and items of the player's inventory. refresh
 * rebuilds the list from the inventory, fits the page to it, fills the slots and clears the
 * choice. It has to run after every take, give and change of page, because the slots and the list
 * would otherwise no longer agree. choose only previews an entry; give and take change the profile
 * and the critter, and close lets the screen below show the result.
 */
#include "menus/popup_items.h"

#include "catalogue/utilities.h"
#include "items/finder_held_items.h"
#include "menus/screen_critter_select.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/hot_spots.h"

#include <algorithm>

popup_Items::popup_Items(profile_critter& whichCritter, screen_Critter_Select& owner)
    : screen_Popup(owner), who(whichCritter), checkScreen(owner) {}

void popup_Items::init() {
    screen_Popup::init();
    refresh();
}

void popup_Items::refresh() {
    usable.clear();
    for (const auto& entry : account::playerProfile->get_Inventory()) {
        if (entry.quantity > 0 && (entry.category == CATEGORY_BERRIES || entry.category == CATEGORY_ITEMS))
            usable.push_back({entry.num, entry.quantity});
    }
    clip& actual = get_Actual();
    const int count = static_cast<int>(usable.size());
    // Giving away the last of a kind can shorten the list: from 16 entries to 15, page 2 no longer
    // exists and becomes 1. This comes before the arrows and slots, which are worked out from the
    // page.
    pages.page = std::min(pages.page, pages.get_Last(count));
    pages.show_Arrows(actual, count);
    actual.get_Clip("places").visible = count > 0;
    actual.get_Clip("nothing").visible = count == 0;
    for (int place = 0; place < TOTAL_PER_PAGE; ++place) {
        clip& slot = actual.get_Clip("item_" + std::to_string(place + 1));
        const int index = pages.get_First() + place;
        slot.visible = index < count;
        if (!slot.visible)
            continue;
        const usable_item& entry = usable[static_cast<std::size_t>(index)];
        slot.get_Clip("icon").stop_At(entry.num);
        slot.get_Text("itemName").text =
            utilities::ITEM_UTILITY->get_Items(entry.num)->name + " x" + std::to_string(entry.quantity);
    }
    // 0 stands for no choice, so after each refresh an entry must be clicked before give does
    // anything.
    choose(0);
    show_Item("itemHolding", "take_btn", who.get_HeldItem());
}

// Takes an item number, not a place. Only the filled slots of the current page are marked, so on
// page 2 the entry 17 belongs to "item_3", and 0 leaves them all unmarked.
void popup_Items::choose(int item) {
    currentItem = item;
    show_Item("itemPreview", "give_btn", item);
    for (int index = pages.get_First(); index < pages.get_End(static_cast<int>(usable.size())); ++index) {
        const bool chosen = usable[static_cast<std::size_t>(index)].num == item;
        get_Actual().get_Clip("item_" + std::to_string(index - pages.get_First() + 1)).stop_At(chosen ? 2 : 1);
    }
}

// Serves both panels, the held item and the preview. When the number has no item behind it, the
// panel says "None" and its button is hidden along with the icon.
void popup_Items::show_Item(const std::string& panel, const char* button, int item) {
    const bag_item* shown = utilities::ITEM_UTILITY->get_Items(item);
    get_Actual().get_Text(panel + "/itemName").text = shown ? shown->name : "None";
    std::string& about = get_Actual().get_Text(panel + "Des/itemDes").text;
    about = shown ? shown->description : "";
    // What makes many species evolve can't name them all.
    if (shown && finder_Held_Items::get_Use(item, who) == item_use::own)
        about += "\nIt is just right for " + who.name + "!";
    get_Actual().get_Clip(button).visible = shown;
    clip& icon = get_Actual().get_Clip(panel + "/icon");
    icon.visible = shown;
    // Item 0 is lifted to frame 1, as frames count from 1.
    icon.stop_At(std::max(1, item));
}

void popup_Items::mouse_Up_Screen(const mouse_event& event) {
    static constexpr hot_spot<popup_Items> spots[] = {
        {"done_butt", &popup_Items::close},
        {"take_btn", &popup_Items::take},
        {"give_btn", &popup_Items::give},
    };
    const clip& actual = get_Actual();
    if (click_Hot_Spots(*this, actual, event, spots))
        return;
    if (pages.click(actual, event))
        refresh();
    else if (const int entry = pages.find_Clicked(actual, event, "item_"); entry >= 0)
        choose(usable[static_cast<std::size_t>(entry)].num);
}

void popup_Items::take() {
    account::playerProfile->take_Held_Item(who);
    refresh();
}

void popup_Items::give() {
    const int given = currentItem;
    // Without a choice it ends here, before anything is taken from the critter.
    if (given == 0)
        return;
    account::playerProfile->take_Held_Item(who);
    account::playerProfile->use_Item(given);
    who.set_HeldItem(given, true);
    refresh();
}

void popup_Items::close() {
    remove_Me();
    checkScreen.show_Changes();
}
