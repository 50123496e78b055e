/*
 * Runs dialogs that open over a level: the bag, the pause menu, the question before leaving and
 * the near view of a critter. They draw their state into the named clips of myBG and turn clicks
 * and keys into changes to the level, the account or the critter's record. The pause menu and the
 * leaving question quiet the level in init, so a path that closes them must call resume_Level
 * unless the level ends. The bag hands the chosen item to the level, and the pause menu can hand
 * over to the leaving question.
 */
#include "battle/critter_tower.h"
#include "battle/effects.h"
#include "battle/held_item.h"
#include "catalogue/item_utility.h"
#include "level/critter_block.h"
#include "level/popups_critter_check.h"
#include "level/popups_items.h"
#include "level/popups_menu.h"
#include "platform/stage.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "records/options.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>

// --- the bag --------------------------------------------------------------------------------------------------------

namespace {

// In the order of the categories, which count from 1: category 1 is entry 0, hence the - 1 in the
// loops below.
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
    // What is used up leaves no gap.
    std::erase_if(itemsInCategory, [](const auto& entry) { return entry.quantity <= 0; });
    // The list is new, and a page kept from a longer category could lie beyond its end.
    firstShown = 0;
    // Frame 1 is the bag before a category is chosen, so category 2 stands on frame 3.
    myBG->stop_At(category + 1);
    myBG->get_Clip("hints").stop_At(category + 1);
    for (int other = 1; other <= 5; ++other) {
        if (clip* tab = myBG->find_Clip(categories[other - 1]))
            tab->stop_At(other == category ? 2 : 1);
    }
    setItems();
}

// Fills the rows from firstShown on. A row past the end of the list is hidden and its text
// cleared, since the clips would otherwise keep what the page before put there. The word for an
// empty bag appears only when the whole list is empty, because firstShown otherwise points at an
// entry.
void popups_Items::setItems() {
    for (std::size_t slot = 1; slot <= TOTAL_ITEMS; ++slot) {
        const std::size_t which = firstShown + slot - 1;
        std::string text;
        if (which < itemsInCategory.size()) {
            const auto& entry = itemsInCategory[which];
            const bag_item* item = critter::ITEM_UTILITY->get_Items(entry.num);
            text = (item ? item->name : std::string()) + " x" +
                   (entry.num == ITEM_CRITTERBALL ? "--" : std::to_string(entry.quantity));
        } else if (slot == 1) {
            text = "Empty";
        }
        myBG->get_Text(numbered("spot", slot)).text = text;
        clip& row = myBG->get_Clip(numbered("hs_spot_", slot));
        row.visible = which < itemsInCategory.size();
        if (row.visible)
            row.get_Clip("icon").stop_At(itemsInCategory[which].num);
    }
    const bool isLong = itemsInCategory.size() > TOTAL_ITEMS;
    for (const char* arrow : {"hs_page_back", "hs_page_on"}) {
        if (clip* shown = myBG->find_Clip(arrow))
            shown->visible = isLong;
    }
}

void popups_Items::mouse_Down(const mouse_event& event) {
    const auto pressed = [&](const std::string& name) { return event.is_Over(myBG->find(name)); };
    if (!event.is_Over(myBG) || pressed("close_butt")) {
        remove_Me();
        return;
    }
    for (int category = 1; category <= 5; ++category) {
        if (pressed(categories[category - 1])) {
            show_Category(category);
            return;
        }
    }
    const std::size_t pages = (itemsInCategory.size() + TOTAL_ITEMS - 1) / TOTAL_ITEMS;
    if (pressed("hs_page_back") || pressed("hs_page_on")) {
        // Going back adds pages - 1 instead of taking 1 away, because the page is unsigned and 0 -
        // 1 would wrap. With three pages, back from page 0 gives 0 + 2, the last one, and on from
        // page 2 gives 3 % 3 = 0.
        const std::size_t page = firstShown / TOTAL_ITEMS + (pressed("hs_page_on") ? 1 : pages - 1);
        firstShown = page % pages * TOTAL_ITEMS;
        setItems();
        return;
    }
    if (const profile_story::inventory_entry* taken = find_Item(event)) {
        // The entry lies in this dialog's own list, so its number is passed on before the dialog
        // is removed.
        screenLevel.set_Item(taken->num);
        remove_Me();
        screenLevel.create_Drag_Item();
    }
}

// The pointer leads into itemsInCategory and holds only until show_Category fills that list anew.
// It is null when no shown entry lies under the mouse.
const profile_story::inventory_entry* popups_Items::find_Item(const mouse_event& event) const {
    const std::size_t end = std::min(itemsInCategory.size(), firstShown + TOTAL_ITEMS);
    for (std::size_t which = firstShown; which < end; ++which) {
        if (event.is_Over(myBG->find(numbered("hs_spot_", which - firstShown + 1))))
            return &itemsInCategory[which];
    }
    return nullptr;
}

void popups_Items::mouse_Move_Screen(const mouse_event& event) {
    const profile_story::inventory_entry* entry = find_Item(event);
    const bag_item* item = entry ? critter::ITEM_UTILITY->get_Items(entry->num) : nullptr;
    myBG->get_Text("itemInfo").text = item ? item->description : std::string();
    myBG->get_Clip("hints").visible = !item;
}

void popups_Items::key_Down(const key_event& event) {
    if (event.code == KEY_ESCAPE || event.code == KEY_ENTER)
        remove_Me();
}

// --- the pause menu -------------------------------------------------------------------------------------------------

void popups_Menu::init() {
    popup_Level::init();
    quiet_Level();
    // Puts a slider where the named clip stands. myBG gets only a reference, so the returned
    // pointer owns the slider and must be kept as long as the dialog shows it.
    const auto add_Slider = [this](const char* place, double value) {
        auto made = std::make_unique<slider>(0, 1, 0.01, 0.1, value);
        const clip& row = myBG->get_Clip(place);
        made->x = row.x;
        made->y = row.y;
        made->name = std::string(place) + "Slider";
        myBG->add_Child(*made);
        return made;
    };
    musicSlider = add_Slider("music", account::MUSIC_VOLUME);
    effectSlider = add_Slider("effect", account::EFFECTS_VOLUME);
    set_Battle_Text(account::SHOW_BATTLE_TEXT);
    run_Screen();
    pop_Up();
}

void popups_Menu::run_Screen() {
    // Rounded, not cut: 0.29 * 100 comes out just below 29 in a double and would otherwise read
    // 28.
    myBG->get_Text("musicValue").text = std::to_string(std::lround(musicSlider->get_Value() * 100));
    myBG->get_Text("effectValue").text = std::to_string(std::lround(effectSlider->get_Value() * 100));
}

// The choice goes into account at once, but save_Options runs only when the menu is removed.
void popups_Menu::set_Battle_Text(bool shown) {
    account::SHOW_BATTLE_TEXT = shown;
    myBG->get_Clip("damage_on").stop_At(shown ? "checked" : "unchecked");
    myBG->get_Clip("damage_off").stop_At(shown ? "unchecked" : "checked");
}

void popups_Menu::mouse_Down(const mouse_event& event) {
    // The sliders deal with their own presses.
    if (!event.target)
        return;
    const auto pressed = [&](const char* name) { return event.is_Over(myBG->find(name)); };
    if (pressed("exit_butt")) {
        // remove_Me stores the options and brings back the interface and music; the next dialog
        // quiets them again in its init.
        remove_Me();
        screenLevel.add_Popup(std::make_unique<popups_Exit_Confirm>(screenLevel));
    } else if (pressed("damage_on_butt") || pressed("damage_on")) {
        set_Battle_Text(true);
    } else if (pressed("damage_off_butt") || pressed("damage_off")) {
        set_Battle_Text(false);
    } else {
        remove_Me();
    }
}

void popups_Menu::key_Down(const key_event& event) {
    if (event.code == KEY_ESCAPE || event.code == KEY_ENTER)
        remove_Me();
}

// The sliders are read back here, so every way of closing the menu keeps the new volumes, Escape
// included. They must be in account before save_Options runs.
void popups_Menu::remove_Me() {
    account::MUSIC_VOLUME = musicSlider->get_Value();
    account::EFFECTS_VOLUME = effectSlider->get_Value();
    save_Options();
    resume_Level();
    popup_Level::remove_Me();
}

// --- leaving --------------------------------------------------------------------------------------------------------

void popups_Exit_Confirm::init() {
    popup_Level::init();
    quiet_Level();
    pop_Up();
}

void popups_Exit_Confirm::mouse_Down(const mouse_event& event) {
    if (event.is_Over(myBG->find("butt_yes")))
        leave();
    else if (event.is_Over(myBG->find("butt_no")))
        stay();
}

void popups_Exit_Confirm::key_Down(const key_event& event) {
    if (event.code == KEY_ENTER)
        leave();
    else if (event.code == KEY_ESCAPE)
        stay();
}

// The level is about to end, so unlike stay this does not bring back the interface and music.
void popups_Exit_Confirm::leave() {
    remove_Me();
    screenLevel.end_Level();
}

void popups_Exit_Confirm::stay() {
    resume_Level();
    remove_Me();
}

// --- a critter from near --------------------------------------------------------------------------------------------

namespace {

int get_Selected(const profile_critter& record) {
    return record.transformed ? record.tmoveSelected : record.moveSelected;
}

int get_Move(const profile_critter& record, int slot) {
    const int copied[] = {record.tmove1, record.tmove2, record.tmove3, record.tmove4};
    return record.transformed ? copied[slot - 1] : record.get_Move(slot);
}

void show_Attack(clip& picture, int number) {
    if (number != 0)
        picture.stop_At(number);
    else
        picture.stop_At("empty");
}

constexpr int targetingTypes = 9;

} // namespace

void popups_critter_check::init() {
    popup_Level::init();
    place_Sheets();
    show_Attacks();
    myBG->get_Clip("targeting/hl").stop_At(whichCritter.myProfile.targetingType);
}

// Puts the attacks at the left and the targeting at the right, unless the critter's reach would
// lie under a sheet. On a stage 600 wide with sheets 150 wide, left is 8 and right is 442. A
// critter at 200 with a reach of 80 begins at 120, short of 158, so the attacks move to 442 - 8 -
// 150 = 284. At most one sheet moves, since the critter cannot be on both sides of the middle.
void popups_critter_check::place_Sheets() {
    constexpr double side = 8;
    const double width = myBG->get_Clip("attacks").get_Width();
    const double left = side;
    const double right = stage::width - side - width;
    const double reach = critter::REACH * screenLevel.get_BG()->scaleX;
    // A small map cannot always bring the critter to the middle: then both stand beside its reach.
    attacksAt =
        critterPlace.x - reach < left + width && critterPlace.x < stage::width / 2.0 ? right - side - width : left;
    targetingAt = critterPlace.x + reach > right && critterPlace.x > stage::width / 2.0 ? left + width + side : right;
    constexpr double slide = 6.0 / stage::ticksPerSecond;
    away = tween(1, 0, slide);
    run_Screen();
}

void popups_critter_check::run_Screen() {
    away.run();
    const auto place = [this](clip& sheet, double at) {
        const double outside = at < stage::width / 2.0 ? -at - sheet.get_Width() : stage::width - at;
        sheet.x = at + outside * away.get();
    };
    place(myBG->get_Clip("attacks"), attacksAt);
    place(myBG->get_Clip("targeting"), targetingAt);
}

void popups_critter_check::show_Attacks() {
    const profile_critter& record = whichCritter.myProfile;
    clip& attacks = myBG->get_Clip("attacks");
    const int selected = get_Selected(record);
    attacks.get_Clip("hl").stop_At(selected);
    for (int slot = 1; slot <= 4; ++slot)
        show_Attack(attacks.get_Clip("attack_" + std::to_string(slot)), get_Move(record, slot));
    show_Attack(attacks.get_Clip("attack_description"), get_Move(record, selected));
}

void popups_critter_check::mouse_Down(const mouse_event& event) {
    const auto pressed = [&](const std::string& name) { return event.is_Over(myBG->find(name)); };
    if (!event.is_Over(myBG) || pressed("done_butt")) {
        resume_Game();
        return;
    }
    for (int slot = 1; slot <= 4; ++slot) {
        if (pressed("attacks/attack_" + std::to_string(slot)))
            change_Attack(slot);
    }
    for (int type = 1; type <= targetingTypes; ++type) {
        if (pressed("targeting/t" + std::to_string(type)))
            change_Targeting(type);
    }
}

void popups_critter_check::change_Targeting(int type) {
    profile_critter& record = whichCritter.myProfile;
    record.targetingType = type;
    record.saveInfo.needTarget = true;
    myBG->get_Clip("targeting/hl").stop_At(type);
}

// Does nothing for the slot already chosen, for an empty slot, or while the critter has the
// move_locked_in effect.
void popups_critter_check::change_Attack(int slot) {
    profile_critter& record = whichCritter.myProfile;
    if (slot == get_Selected(record) || get_Move(record, slot) == 0 ||
        whichCritter.find_Effect<effects_stamp>("move_locked_in"))
        return;
    // Only the choice among the critter's own attacks is marked in saveInfo; the one among copied
    // attacks is not.
    if (record.transformed) {
        record.tmoveSelected = slot;
    } else {
        record.moveSelected = slot;
        record.saveInfo.needMoveSelected = true;
    }
    // run_Screen only moves the sheets here, so the highlight and the description have to be
    // redrawn after a change.
    show_Attacks();
    get_Block(&whichCritter)->selectMove(slot);
    whichCritter.set_My_Attack();
}

void popups_critter_check::key_Down(const key_event& event) {
    if (event.code == KEY_ESCAPE || event.code == KEY_ENTER)
        resume_Game();
}

void popups_critter_check::resume_Game() {
    // The button, the keys and a press outside all come here, so the level gets the critter back
    // each time.
    screenLevel.return_From_Check_Critter(whichCritter);
    remove_Me();
}
