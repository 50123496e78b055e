/*
 * Shows one owned critter with its stats, attacks and abilities, and a paged strip of the owned
 * ones to switch between. critterShown is what the parts share: press_Strip() changes it, and
 * show_Changes() draws the details and the strip anew from it. Choosing an attack or ability
 * writes into the critter itself, marks that for saving and redraws just the one panel. Items,
 * TMs, relearning and release open as popups that are given the same critter.
 */
#include "menus/screen_critter_select.h"

#include "catalogue/formulas.h"
#include "catalogue/utilities.h"
#include "menus/popup_items.h"
#include "menus/popup_relearn.h"
#include "menus/popup_release_confirm.h"
#include "menus/screen_party_select.h"
#include "menus/slot_picture.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/hot_spots.h"
#include "shell/messages.h"

#include <algorithm>
#include <cmath>

screen_Critter_Select::screen_Critter_Select(_obj* parent, profile_critter& whichCritter, int)
    : menu_screen(parent), profile(*account::playerProfile), critterShown(&whichCritter) {
    // Released critters are still in critterList and have to be skipped. The strip borrows plain
    // pointers, so the critters must outlive this screen.
    for (const auto& owned : profile.critterList) {
        if (!owned->released)
            stripList.push_back(owned.get());
    }
    // The strip opens on the page of the critter that is shown.
    const auto place = std::ranges::find(stripList, critterShown) - stripList.begin();
    pages.page = pages.find_Page(static_cast<int>(place));
}

screen_Critter_Select::~screen_Critter_Select() = default;

void screen_Critter_Select::init() {
    menu_screen::init();
    show_Changes();
}

namespace {

std::string get_Stats(const profile_critter& who) {
    const auto line = [&who](const char* name, int base) {
        // These stats grow in a straight line with the level and are rounded up: a base of 45 at
        // level 7 gives 45 * 2 * 7 / 100 = 6.3 and shows as 7. The divisor must stay a
        // floating-point number, or the fraction would be cut off before std::ceil sees it.
        return std::string("\n") + name + ": " +
               std::to_string(static_cast<int>(std::ceil(base * 2 * who.get_Level() / 100.0)));
    };
    return "Type: " + who.get_Types() + "\nHP: " + std::to_string(calculate_HP(who)) + line("Attack", who.base_Attack) +
           line("Defense", who.base_Defense) + line("Sp.Attack", who.base_Special_Attack) +
           line("Sp.Defense", who.base_Special_Defense) + line("Speed", who.speed);
}

/// Shows the frame of a number, or "empty" for 0.
void show_Number(clip& text, int number) {
    if (number > 0)
        text.stop_At(number);
    else
        text.stop_At("empty");
}

/// Only a place with something in it can be clicked.
void show_Slot(clip& slot, int number) {
    show_Number(slot, number);
    slot.isButton = number > 0;
}

} // namespace

void screen_Critter_Select::show_Changes() {
    set_Critter_Info();
    set_Your_Critter();
}

void screen_Critter_Select::set_Critter_Info() {
    profile_critter& who = *critterShown;
    // The utility may be missing; the fields that do not need it are filled all the same.
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.nameCost = true});
    myBG->get_Text("money_you").text = std::to_string(profile.getMoney());
    myBG->get_Text("critter_name").text = who.name;
    // A nickname equal to the name is left blank, so the same word does not stand there twice.
    myBG->get_Text("critter_nickname").text = who.nickname == who.name ? "" : who.nickname;
    myBG->get_Text("critter_level").text = "Lvl " + std::to_string(who.get_Level());
    myBG->get_Text("critter_number").text = "No. " + std::to_string(who.num);
    myBG->get_Text("critter_stats").text = get_Stats(who);
    if (utilities::CRITTER_INFO_UTILITY)
        myBG->get_Text("about").text = utilities::CRITTER_INFO_UTILITY->get_Description(who);
    clip& gender = myBG->get_Clip("gender");
    // Without a gender the sign is hidden but still gets a frame from 1 up, while the background
    // has frame 3 for this case.
    gender.visible = who.gender > 0;
    gender.stop_At(std::max(1, who.gender));
    myBG->get_Clip("critter_gender_bg").stop_At(who.gender > 0 ? who.gender : 3);
    // Moves the picture so that the middle of its bounds falls on the origin of the holder,
    // wherever the artwork has its own origin. A middle at (25, 31) shifts it by -25 and -31.
    // Without a picture there is nothing to place.
    if (clip* picture = show_Picture(myBG->get_Clip("critter_selected"), 50, 62, who)) {
        const point middle = picture->get_Bounds().middle();
        picture->x -= middle.x;
        picture->y -= middle.y;
    }
    // Kept in a member, so that run_Screen() need not search for the attack on each pass.
    hasForgotten = find_Forgotten_Attack(who) > 0;
    show_Attacks();
    show_Abilities();
}

void screen_Critter_Select::run_Screen() {
    rememberHops.run(myBG->get_Clip("btn_relearn"), hasForgotten);
}

void screen_Critter_Select::show_Attacks() {
    clip& panel = myBG->get_Clip("change_move");
    for (int slot = 1; slot <= 4; ++slot)
        show_Slot(panel.get_Clip("attack_" + std::to_string(slot)), critterShown->get_Move(slot));
    // moveSelected counts from 1. The clamp gives the highlight a valid frame even for 0, and
    // leaves the stored value as it is.
    const int chosen = std::clamp(critterShown->moveSelected, 1, 4);
    panel.get_Clip("hl").stop_At(chosen);
    show_Number(panel.get_Clip("attack_description"), critterShown->get_Move(chosen));
}

namespace {
// Slots count from 1 and the list from 0. A slot outside the list gives 0, which the panel shows
// as "empty": with two abilities, slot 3 gives 0.
int get_Ability_Of_Slot(const profile_critter& who, int slot) {
    return slot >= 1 && slot <= std::ssize(who.abilityList) ? who.abilityList[static_cast<std::size_t>(slot - 1)] : 0;
}
} // namespace

void screen_Critter_Select::show_Abilities() {
    clip& panel = myBG->get_Clip("change_ability");
    for (int slot = 1; slot <= 3; ++slot)
        show_Slot(panel.get_Clip("ability_" + std::to_string(slot)), get_Ability_Of_Slot(*critterShown, slot));
    // abilitySelected counts from 0, unlike moveSelected, so the slot is one more.
    const int chosen = critterShown->abilitySelected + 1;
    panel.get_Clip("hl").stop_At(chosen);
    show_Number(panel.get_Clip("attack_description"), get_Ability_Of_Slot(*critterShown, chosen));
}

void screen_Critter_Select::set_Your_Critter() {
    const int count = static_cast<int>(stripList.size());
    pages.show_Arrows(*myBG, count);
    // Replacing the pointer destroys the old strip. The new one gets nothing but blocks, in the
    // order of stripList, because press_Strip() finds the critter by the place of its block.
    strip = std::make_unique<clip>();
    myBG->get_Clip("bg").add_Child(*strip);
    for (int index = pages.get_First(); index < pages.get_End(count); ++index) {
        const profile_critter& who = *stripList[static_cast<std::size_t>(index)];
        clip& block = strip->add_Child(new_Clip("btn_critter"));
        block.name = "block_storage_" + std::to_string(index);
        // The offset counts from the start of the page, so on each page the first block stands at
        // 114, the second at 201.
        block.x = 114 + 87 * (index - pages.get_First());
        block.y = 40;
        clip& face = block.get_Clip("actual");
        if (&who == critterShown)
            face.stop_At("selected");
        show_Critter(face, who);
        face.get_Clip("upgrade_bg").visible = false;
    }
}

void screen_Critter_Select::mouse_Down_Screen(const mouse_event& event) {
    static constexpr hot_spot<screen_Critter_Select> spots[] = {
        {"btn_back", &screen_Critter_Select::go_Back},         {"btn_tm", &screen_Critter_Select::show_TM},
        {"btn_relearn", &screen_Critter_Select::show_Relearn}, {"btn_item", &screen_Critter_Select::show_Items},
        {"btn_release", &screen_Critter_Select::show_Release},
    };
    // After a hit nothing else may be asked, for the strip may have been rebuilt or the screen
    // changed.
    if (press_Strip(event) || click_Hot_Spots(*this, *myBG, event, spots))
        return;
    if (pages.click(*myBG, event)) {
        set_Your_Critter();
        return;
    }
    for (int slot = 1; slot <= 4; ++slot) {
        if (event.is_Over(myBG->find("change_move/attack_" + std::to_string(slot))))
            choose_Attack(slot);
        else if (event.is_Over(myBG->find("change_ability/ability_" + std::to_string(slot))))
            choose_Ability(slot);
    }
}

bool screen_Critter_Select::press_Strip(const mouse_event& event) {
    for (const node* block : strip->get_Children()) {
        if (!event.is_Over(block))
            continue;
        // The depth of a block is its place on the page. If the page starts at index 7, the block
        // at depth 2 belongs to stripList[9].
        profile_critter* who = stripList[static_cast<std::size_t>(pages.get_First()) + strip->get_Depth(*block)];
        if (who != critterShown) {
            critterShown = who;
            // This destroys the strip whose children are being walked, so the loop has to be left
            // right afterwards. A press on the critter already shown redraws nothing but still
            // counts as handled.
            show_Changes();
        }
        return true;
    }
    return false;
}

void screen_Critter_Select::choose_Attack(int slot) {
    // An empty slot cannot be chosen, and choosing the same one again must not mark the critter
    // for saving.
    if (critterShown->get_Move(slot) == 0 || critterShown->moveSelected == slot)
        return;
    critterShown->saveInfo.needMoveSelected = true;
    critterShown->moveSelected = slot;
    show_Attacks();
}

void screen_Critter_Select::choose_Ability(int slot) {
    if (get_Ability_Of_Slot(*critterShown, slot) == 0 || critterShown->abilitySelected == slot - 1)
        return;
    critterShown->saveInfo.needAbility = true;
    // Back from the slot, which counts from 1, to the list index: slot 2 is stored as 1.
    critterShown->abilitySelected = slot - 1;
    show_Abilities();
}

// The division rounds up: strip pages 1 to 3 lead to party page 1, page 4 to party page 2.
void screen_Critter_Select::go_Back() {
    // Three pages of the strip fill one of the party screen.
    change_Screen(*this, std::make_unique<screen_Party_Select>(myParent, (pages.page + 2) / 3));
}

void screen_Critter_Select::show_Items() {
    add_Popup(std::make_unique<popup_Items>(*critterShown, *this));
}

void screen_Critter_Select::show_Relearn() {
    add_Popup(std::make_unique<popup_Relearn>(*critterShown, *this));
}

void screen_Critter_Select::show_TM() {
    add_Popup(std::make_unique<popup_TM>(profile.get_TM_HM_List(), *critterShown, *this));
}

void screen_Critter_Select::show_Release() {
    add_Popup(std::make_unique<popup_Release_Confirm>(*this, *critterShown));
}
