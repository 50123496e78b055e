#include "battle/critter_tower.h"
#include "items/item_utility.h"
#include "level/critter_block.h"
#include "level/critter_drag.h"
#include "level/items.h"
#include "level/popups_critter_check.h"
#include "level/popups_items.h"
#include "level/popups_menu.h"
#include "level/screen_level.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"

#include <algorithm>
#include <cmath>

namespace {

/// How far from its middle a placed critter can be grabbed.
constexpr double grabReach = 25;
/// A press that moves less than this is a click.
constexpr double clickReach = 4;
constexpr double smallestZoom = 0.25;

critter_Block* get_Block(const critter* who) {
    return who ? static_cast<critter_Block*>(who->myBlock) : nullptr;
}

void refresh_Block(const critter& who) {
    if (critter_Block* panel = get_Block(&who))
        panel->set_BG();
}

bool is_Near(point one, point other, double reach) {
    return std::abs(one.x - other.x) <= reach && std::abs(one.y - other.y) <= reach;
}

} // namespace

// --- keys -----------------------------------------------------------------------------------------------------------

void screen_Level::key_Down(const key_event& event) {
    // What is pressed under a dialog belongs to it; only the choice of critter and attack goes on beneath.
    if (!get_Popup())
        keyList.insert(event.code);
    gameObj_Screen::key_Down(event);
    if (event.code >= '1' && event.code <= '6') {
        if (const profile_critter* record = currentProfile->partyList[static_cast<std::size_t>(event.code - '1')])
            select_Command_Critter(get_Critter_From_Profile(*record));
        return;
    }
    constexpr int attackKeys[] = {'Z', 'X', 'C', 'V'};
    for (int slot = 1; slot <= 4; ++slot) {
        if (event.code == attackKeys[slot - 1])
            select_Command_Critter_Attack(slot);
    }
}

void screen_Level::key_Up(const key_event& event) {
    // A key whose press went to a dialog, or was forgotten when one opened, means nothing here.
    if (keyList.erase(event.code) == 0)
        return;
    if (event.code == PAUSE_KEY && !pauseDisabled && !currentDrag && !itemDrag)
        set_Pause(!hitPause);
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
    if (slot != (record.transformed ? record.tmoveSelected : record.moveSelected))
        panel->choose_Attack(slot);
}

// --- pointer --------------------------------------------------------------------------------------------------------

void screen_Level::mouse_Down(const mouse_event& event) {
    pointer = pressedAt = event.at;
    gameObj_Screen::mouse_Down(event);
}

void screen_Level::mouse_Up(const mouse_event& event) {
    pointer = event.at;
    gameObj_Screen::mouse_Up(event);
}

void screen_Level::mouse_Move(const mouse_event& event) {
    pointer = event.at;
    move_Drags();
    if (draggingMap)
        set_Map_Position({pointer.x - grip.x, pointer.y - grip.y});
    gameObj_Screen::mouse_Move(event);
}

void screen_Level::move_Drags() {
    if (currentDrag) {
        const point onMap = myBG->get_Stage_Matrix().inverse().apply(pointer);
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
    if (event.is_Over(gfx_UI)) {
        if (!press_Panels(event))
            press_Buttons(event);
        return;
    }
    const point onMap = myBG->get_Stage_Matrix().inverse().apply(pointer);
    for (critter_Tower* who : towerList) {
        if (who->inPlay && is_Near({who->x, who->y}, onMap, grabReach)) {
            create_Drag_Critter(*who);
            return;
        }
    }
    draggingMap = true;
    grip = {pointer.x - myBG->x, pointer.y - myBG->y};
}

void screen_Level::mouse_Up_Screen(const mouse_event&) {
    draggingMap = false;
    if (currentDrag)
        drop_Critter();
    else if (itemDrag)
        itemDrag->mouse_Up();
}

bool screen_Level::press_Panels(const mouse_event& event) {
    for (critter_Tower* who : towerList) {
        critter_Block& panel = *get_Block(who);
        if (!event.is_Over(&panel.block))
            continue;
        if (panel.pressed_Attacks(event.target))
            return true;
        if (who->inPlay)
            check_Critter(*who);
        else if (who->alive)
            create_Drag_Critter(*who);
        return true;
    }
    return false;
}

bool screen_Level::press_Buttons(const mouse_event& event) {
    const auto pressed = [&](const char* name) { return event.is_Over(gfx_UI->find(name)); };
    if (pressed("items")) {
        if (itemSelected == 0 || pressed("items/hs_bag_arrow"))
            add_Popup(std::make_unique<popups_Items>(*this));
        else
            create_Drag_Item();
    } else if (pressed("hs_speed_up")) {
        change_Speed(std::min(4, gameSpeed + 1));
    } else if (pressed("hs_speed_down")) {
        change_Speed(std::max(1, gameSpeed - 1));
    } else if (pressed("hs_menu")) {
        add_Popup(std::make_unique<popups_Menu>(*this));
    } else if (pressed("hs_zoom_in")) {
        zoom_In();
    } else if (pressed("hs_zoom_out")) {
        zoom_Out();
    } else if (pressed("hs_pause") && !pauseDisabled) {
        set_Pause(!hitPause);
    } else {
        return false;
    }
    return true;
}

void screen_Level::zoom(double change) {
    const double scale = std::clamp(myBG->scaleX + change, smallestZoom, 1.0);
    if (scale == myBG->scaleX)
        return;
    myBG->scaleX = myBG->scaleY = scale;
    moveX = moveY = tween();
    reset_Map_Position();
    set_Map_Position({myBG->x, myBG->y});
}

void screen_Level::add_Popup(std::unique_ptr<screen_Popup> popup) {
    draggingMap = false;
    if (currentDrag)
        remove_Drag_Critter();
    if (itemDrag)
        remove_Drag_Item(false);
    gameObj_Screen::add_Popup(std::move(popup));
}

void screen_Level::hide_UI() {
    gfx_UI->visible = false;
}

void screen_Level::show_UI() {
    gfx_UI->visible = true;
}

// --- a party critter in the hand ------------------------------------------------------------------------------------

void screen_Level::create_Drag_Critter(critter_Tower& who) {
    select_Command_Critter(&who);
    currentDrag = std::make_unique<critterDrag>(who);
    myBG->add_Child(*currentDrag);
    dragTimer = 0;
    move_Drags();
    if (clip* marks = myBG->find_Clip("hl_spot")) {
        marks->visible = true;
        // Only where it may stand.
        for (const auto& one : spotList) {
            if (clip* mark = marks->find_Clip("mark_" + std::to_string(one->get_Spot_Number())))
                mark->visible = one->check_Limited(who.myProfile);
        }
    }
    hide_UI();
}

void screen_Level::remove_Drag_Critter() {
    currentDrag = nullptr;
    if (clip* marks = myBG->find_Clip("hl_spot"))
        marks->visible = false;
    show_UI();
}

spot* screen_Level::find_Drop_Spot() const {
    spot* found = nullptr;
    for (const auto& one : spotList) {
        if (!one->check_Limited(currentDrag->myCritter.myProfile) || !one->isCollision(currentDrag->get_Hit_Box()))
            continue;
        // Between two spots nobody could say which one is meant.
        if (found)
            return nullptr;
        found = one.get();
    }
    return found;
}

void screen_Level::run_Drag() {
    if (!currentDrag->myCritter.alive) {
        remove_Drag_Critter();
        return;
    }
    if (dragTimer < 30)
        ++dragTimer;
    else
        scroll_At_Edge();
    currentDrag->set_May_Drop(find_Drop_Spot() != nullptr);
}

void screen_Level::drop_Critter() {
    critter_Tower& who = currentDrag->myCritter;
    const bool isHeld = who.trapped > 0 || who.specialTrapped > 0;
    // A mere click on a placed critter leaves it where it is, wherever on its body it was.
    if (!who.alive || is_Near(pointer, pressedAt, clickReach)) {
        remove_Drag_Critter();
        return;
    }
    if (spot* where = find_Drop_Spot())
        put_In_Spot(who, *where);
    else if (!isHeld)
        remove_Tower_From_Level(who);
    remove_Drag_Critter();
}

// --- spots ----------------------------------------------------------------------------------------------------------

spot* screen_Level::get_Spot_By_Num(int number) const {
    const auto found = std::ranges::find_if(
        spotList, [number](const auto& one) { return !one->limited && one->get_Spot_Number() == number; });
    return found == spotList.end() ? nullptr : found->get();
}

int screen_Level::get_Spot_Number(const critter& who) const {
    return who.currentSpot ? who.currentSpot->get_Spot_Number() : 0;
}

std::vector<point> screen_Level::get_Spot_Places() const {
    std::vector<point> places;
    for (const auto& one : spotList)
        places.push_back({one->gfx.x, one->gfx.y});
    return places;
}

bool screen_Level::move_To_Spot(critter& who, int number) {
    const auto found = std::ranges::find(spotList, number, &spot::get_Spot_Number);
    return found != spotList.end() && (*found)->check_Limited(who.myProfile) && put_In_Spot(who, **found);
}

bool screen_Level::put_In_Spot(critter& who, spot& where) {
    critter* occupant = where.myCritter;
    if (who.trapped > 0 ||
        (occupant && (occupant == &who || occupant->trapped > 0 || !occupant->myProfile.yourCritter)))
        return false;
    spot* before = who.currentSpot;
    who.inPlay = true;
    who.set_Graphic();
    refresh_Block(who);
    remove_Critter_From_Spot(who);
    if (occupant) {
        remove_Critter_From_Spot(*occupant);
        if (before)
            put_In_Spot(*occupant, *before);
        else
            remove_Tower_From_Level(*occupant);
    }
    myBG->add_Child(who);
    who.currentSpot = &where;
    where.myCritter = &who;
    who.x = where.gfx.x;
    who.y = where.gfx.y;
    if (sponsor == "hacked") {
        who.myProfile.myTag = "h";
        who.myProfile.saveInfo.needTag = true;
    }
    // Moving between spots enters nobody.
    tell_Entered(who);
    return true;
}

void screen_Level::remove_Critter_From_Spot(critter& who) {
    if (!who.currentSpot)
        return;
    who.currentSpot->myCritter = nullptr;
    who.currentSpot = nullptr;
}

void screen_Level::remove_Tower_From_Level(critter& who) {
    if (!who.inPlay)
        return;
    // One that has fainted has put itself away already.
    if (who.alive)
        who.remove_Graphic();
    who.inPlay = false;
    remove_Critter_From_Spot(who);
    refresh_Block(who);
}

// --- a closer look --------------------------------------------------------------------------------------------------

void screen_Level::check_Critter(critter_Tower& who) {
    select_Command_Critter(&who);
    const point shownAt = center_On_Point({who.x, who.y});
    who.yourRange->visible = true;
    for (critter_Tower* other : towerList)
        other->alpha = other == &who ? 1 : 0.2;
    hide_UI();
    add_Popup(std::make_unique<popups_critter_check>(who, shownAt, *this));
}

void screen_Level::return_From_Check_Critter(critter_Tower& who) {
    who.yourRange->visible = false;
    for (critter_Tower* other : towerList)
        other->alpha = 1;
    show_UI();
}

// --- the bag --------------------------------------------------------------------------------------------------------

void screen_Level::set_Item(int which) {
    itemSelected = which;
    clip& button = gfx_UI->get_Clip("items");
    button.stop_At(which);
    button.get_Clip("picture").stop_At(which);
    const profile_story::inventory_entry* held = currentProfile->get_Item_Object(which);
    button.get_Text("howMuch").text = which == ITEM_CRITTERBALL ? "" : "x" + std::to_string(held ? held->quantity : 0);
}

void screen_Level::create_Drag_Item() {
    itemDrag = make_Drag_Item(*this, itemSelected);
    if (!itemDrag)
        return;
    add_Child(*itemDrag);
    move_Drags();
    take_Over_Press();
}

void screen_Level::remove_Drag_Item(bool used) {
    if (!itemDrag)
        return;
    const int number = itemDrag->num;
    returnEnemyToBG();
    // It may be in the middle of its own drop.
    endedDrag = std::move(itemDrag);
    remove_Child(*endedDrag);
    if (used && currentProfile->use_Item(number) && itemSelected == number)
        itemSelected = 0;
    set_items();
}

critter_Tower* screen_Level::item_Select_Tower() const {
    const rect dragged = itemDrag->get_Stage_Bounds();
    const auto isUnder = [&](const critter_Tower* who) {
        return (who->inPlay && who->myGfx && who->myGfx->get_Stage_Bounds().overlaps(dragged)) ||
               get_Block(who)->block.get_Stage_Bounds().contains({itemDrag->x, itemDrag->y});
    };
    const auto found = std::ranges::find_if(towerList, isUnder);
    return found == towerList.end() ? nullptr : *found;
}

critter* screen_Level::item_Select_Enemy() {
    const auto found = std::ranges::find_if(enemyList, [this](const critter* who) {
        return who->weakened && who->myGfx->get_Stage_Bounds().contains({itemDrag->x, itemDrag->y});
    });
    critter* target = found == enemyList.end() ? nullptr : *found;
    if (target == lastSelectedEnemy)
        return target;
    returnEnemyToBG();
    if (!target)
        return nullptr;
    const point shown = getGlobal({target->x, target->y});
    add_Child_At(*target, get_Depth(*itemDrag));
    target->x = shown.x;
    target->y = shown.y;
    target->scaleX = target->scaleY = myBG->scaleX;
    lastSelectedEnemy = target;
    return target;
}

void screen_Level::returnEnemyToBG() {
    if (!lastSelectedEnemy)
        return;
    critter& who = *lastSelectedEnemy;
    lastSelectedEnemy = nullptr;
    const point onMap = myBG->get_Stage_Matrix().inverse().apply(point{who.x, who.y});
    myBG->add_Child(who);
    who.x = onMap.x;
    who.y = onMap.y;
    who.scaleX = who.scaleY = 1;
}
