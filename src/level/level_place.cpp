#include "battle/critter_tower.h"
#include "level/critter_block.h"
#include "level/critter_drag.h"
#include "level/screen_level.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <cmath>

namespace {

/// A press that moves less than this is a click.
constexpr double clickReach = 4;

void refresh_Block(const critter& who) {
    if (critter_Block* panel = get_Block(&who))
        panel->set_BG();
}

} // namespace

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
    if (!who.alive || std::hypot(pointer.x - pressedAt.x, pointer.y - pressedAt.y) < clickReach) {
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
