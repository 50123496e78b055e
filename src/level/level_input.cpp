/*
 * Turns keys and pointer events into actions on the level. Each pointer event first stores its
 * position in `pointer`, which the drags, the click tests and the search for a critter then read.
 * A press goes to the interface, else to a placed critter, else to the map; a move carries along
 * what is held, and the release drops it. Opening a popup empties the hand, and closing one
 * forgets the held keys.
 */
#include "battle/critter_tower.h"
#include "level/critter_block.h"
#include "level/critter_drag.h"
#include "level/items.h"
#include "level/level_looks.h"
#include "level/level_map.h"
#include "level/popups_critter_check.h"
#include "level/popups_items.h"
#include "level/popups_menu.h"
#include "level/screen_level.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"
#include "shell/hot_spots.h"

#include <algorithm>
#include <cmath>

namespace {

/// How far from its middle a placed critter can be grabbed.
constexpr double grabReach = 25;

/// How far the pointer slips in a mere click.
bool is_Slip(point from, point to) {
    // Measured in a straight line: 2 across and 3 down is about 3.6 and still a click, while 4 in
    // one direction is not.
    constexpr double reach = 4;
    return std::hypot(to.x - from.x, to.y - from.y) < reach;
}

} // namespace

// --- keys -----------------------------------------------------------------------------------------------------------

void screen_Level::key_Down(const key_event& event) {
    // The list is missing until the first key goes down and again after a popup has closed. Until
    // then key_Up ignores releases, so a pause key pressed before that moment does not toggle the
    // pause when it comes up.
    if (!keyList)
        keyList.emplace();
    keyList->insert(event.code);
    gameObj_Screen::key_Down(event);
    if (event.code >= '1' && event.code <= '6') {
        // The keys 1 to 6 stand for the places 0 to 5 of the party; an empty place does nothing.
        if (const profile_critter* record = currentProfile->partyList[static_cast<std::size_t>(event.code - '1')])
            select_Command_Critter(myBattle.get_Critter_From_Profile(*record));
        return;
    }
    constexpr int attackKeys[] = {'Z', 'X', 'C', 'V'};
    for (int slot = 1; slot <= 4; ++slot) {
        if (event.code == attackKeys[slot - 1])
            select_Command_Critter_Attack(slot);
    }
}

void screen_Level::key_Up(const key_event& event) {
    if (!keyList)
        return;
    keyList->erase(event.code);
    if (event.code == PAUSE_KEY)
        press_Pause();
}

void screen_Level::select_Command_Critter(critter* who) {
    if (!who || who == currentlyCommandedCritter)
        return;
    if (critter_Block* before = get_Block(currentlyCommandedCritter))
        before->set_HL(false);
    currentlyCommandedCritter = who;
    if (critter_Block* panel = get_Block(who))
        panel->set_HL(true);
}

void screen_Level::select_Command_Critter_Attack(int slot) {
    critter_Block* panel = get_Block(currentlyCommandedCritter);
    if (!panel)
        return;
    const profile_critter& record = currentlyCommandedCritter->myProfile;
    // A transformed critter keeps a selection of its own, so the slot is compared with the one now
    // in use. Choosing the same attack again does nothing.
    if (slot != (record.transformed ? record.tmoveSelected : record.moveSelected))
        panel->choose_Attack(slot);
}

// --- pointer --------------------------------------------------------------------------------------------------------

void screen_Level::mouse_Down(const mouse_event& event) {
    pointer = event.at;
    pressedAt = pointer;
    pressedOnMap = get_Place_On_Map();
    gameObj_Screen::mouse_Down(event);
}

void screen_Level::mouse_Up(const mouse_event& event) {
    pointer = event.at;
    gameObj_Screen::mouse_Up(event);
}

void screen_Level::mouse_Move(const mouse_event& event) {
    pointer = event.at;
    move_Drags();
    map->drag(pointer);
    gameObj_Screen::mouse_Move(event);
}

point screen_Level::get_Place_On_Map() const {
    // Undoes the scroll and zoom of the map. With the map at (100, 50) and half its size, the
    // pointer at (300, 250) is over the place (400, 400). The result is outdated as soon as the
    // map moves.
    return myBG->get_Stage_Matrix().inverse().apply(pointer);
}

void screen_Level::move_Drags() {
    myLooks->follow_Map();
    if (lastSelectedEnemy)
        show_Lifted_Enemy();
    // A dragged critter is placed in map coordinates, a dragged item in those of the screen. That
    // is why the critter must be placed anew when the map moves under a resting pointer.
    if (currentDrag) {
        const point onMap = get_Place_On_Map();
        currentDrag->x = onMap.x;
        currentDrag->y = onMap.y;
    }
    if (itemDrag) {
        itemDrag->x = pointer.x;
        itemDrag->y = pointer.y;
    }
}

void screen_Level::mouse_Down_Screen(const mouse_event& event) {
    if (currentDrag || itemDrag)
        return;
    // A press on the interface ends here even if it hits no panel or button, so it never reaches
    // what lies on the map behind.
    if (event.is_Over(gfx_UI)) {
        if (!press_Panels(event))
            press_Buttons(event);
        return;
    }
    if (critter_Tower* who = find_Grabbed()) {
        create_Drag_Critter(*who);
        return;
    }
    map->grab(pointer);
}

critter_Tower* screen_Level::find_Grabbed() const {
    const point onMap = get_Place_On_Map();
    const auto is_Near = [&](const critter_Tower* who) {
        return who->inPlay && std::abs(who->x - onMap.x) <= grabReach && std::abs(who->y - onMap.y) <= grabReach;
    };
    // The smaller the map, the larger the pictures on it.
    const auto is_Seen = [&](const critter_Tower* who) {
        return who->inPlay && who->myGfx->get_Stage_Bounds().contains(pointer);
    };
    const auto& party = myBattle.get_Tower_List();
    // The distance to the middle decides first, and the picture counts only if nobody is near
    // enough. The reach is in map units: at a zoom of 0.25 it is only about 6 pixels on the
    // screen. Among several matches the first in the party list wins.
    auto found = std::ranges::find_if(party, is_Near);
    if (found == party.end())
        found = std::ranges::find_if(party, is_Seen);
    return found == party.end() ? nullptr : *found;
}

bool screen_Level::is_Click() const {
    return is_Slip(pressedAt, pointer);
}

bool screen_Level::is_Click_On_Map() const {
    // The pressed place is turned back into screen coordinates with the map as it lies now. So a
    // map that has scrolled away under a resting pointer makes this no click.
    return is_Slip(myBattle.getGlobal(pressedOnMap), pointer);
}

void screen_Level::mouse_Up_Screen(const mouse_event&) {
    map->let_Go();
    if (currentDrag) {
        drop_Critter();
    } else if (itemDrag) {
        // A click on the button or in the bag only chooses, whoever stands behind them.
        if (is_Click())
            remove_Drag_Item(false);
        else
            itemDrag->mouse_Up();
    }
}

bool screen_Level::press_Panels(const mouse_event& event) {
    for (critter_Tower* who : myBattle.get_Tower_List()) {
        // Relies on a block for each tower in the list, as the result is not checked for null.
        critter_Block& panel = *get_Block(who);
        if (!event.is_Over(&panel.block))
            continue;
        if (panel.pressed_Attacks(event.target))
            return true;
        // One on the field is looked at, one off the field is taken in hand if it is alive.
        // Otherwise the panel still uses up the press.
        if (who->inPlay)
            check_Critter(*who);
        else if (who->alive)
            create_Drag_Critter(*who);
        return true;
    }
    return false;
}

void screen_Level::press_Buttons(const mouse_event& event) {
    static constexpr hot_spot<screen_Level> spots[] = {
        {"items/hs_bag_arrow", &screen_Level::open_Bag}, {"items", &screen_Level::press_Item},
        {"hs_speed_up", &screen_Level::speed_Up},        {"hs_speed_down", &screen_Level::speed_Down},
        {"hs_menu", &screen_Level::open_Menu},           {"hs_zoom_in", &screen_Level::zoom_In},
        {"hs_zoom_out", &screen_Level::zoom_Out},        {"hs_pause", &screen_Level::press_Pause},
    };
    click_Hot_Spots(*this, *gfx_UI, event, spots);
}

void screen_Level::open_Bag() {
    add_Popup(std::make_unique<popups_Items>(*this));
}

void screen_Level::press_Item() {
    // Zero means that no item is chosen yet, so the bag opens instead.
    if (itemSelected == 0)
        open_Bag();
    else
        create_Drag_Item();
}

void screen_Level::open_Menu() {
    add_Popup(std::make_unique<popups_Menu>(*this));
}

void screen_Level::press_Pause() {
    if (!pauseDisabled)
        set_Pause(!hitPause);
}

void screen_Level::zoom(double change) {
    // What the player has not seen yet is there at once.
    map->zoom(change, started);
    // Labels grow as the map shrinks, within limits: a zoom of 1 gives 1.0, 0.5 gives 1.6 and 0.25
    // gives 1.8. The zoom read here is the goal of a glide, so the labels change at once.
    myBattle.labelSize = std::clamp(0.8 / map->get_Zoom(), 1.0, 1.8);
}

void screen_Level::let_Go() {
    map->let_Go();
    if (currentDrag)
        remove_Drag_Critter();
    if (itemDrag)
        remove_Drag_Item(false);
}

void screen_Level::add_Popup(std::unique_ptr<screen_Popup> popup) {
    // Emptied before the popup is added, so that no drag or held map goes on beneath it.
    let_Go();
    gameObj_Screen::add_Popup(std::move(popup));
}

void screen_Level::remove_Popup() {
    // A key released while the popup was open may not have reached key_Up, and would otherwise
    // count as held.
    keyList.reset();
    gameObj_Screen::remove_Popup();
}

void screen_Level::hide_UI() {
    gfx_UI->visible = false;
}

void screen_Level::show_UI() {
    gfx_UI->visible = true;
}

// --- a closer look --------------------------------------------------------------------------------------------------

void screen_Level::check_Critter(critter_Tower& who) {
    select_Command_Critter(&who);
    // This is where the critter will be once the glide has ended, not where it is now, so the
    // popup can be laid out for the final view.
    const point shownAt = map->center_On_Point({who.x, who.y});
    who.yourRange->visible = true;
    myLooks->show_Alone(&who);
    hide_UI();
    add_Popup(std::make_unique<popups_critter_check>(who, shownAt, *this));
    keyList.reset();
}

// Takes back the range, the fading and the hidden interface of check_Critter. The critter stays
// the commanded one.
void screen_Level::return_From_Check_Critter(critter_Tower& who) {
    who.yourRange->visible = false;
    myLooks->show_Alone(nullptr);
    show_UI();
}
