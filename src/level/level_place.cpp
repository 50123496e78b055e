#include "attacks/attack_utility.h"
#include "battle/critter_tower.h"
#include "catalogue/item_utility.h"
#include "level/critter_block.h"
#include "level/critter_drag.h"
#include "level/level_looks.h"
#include "level/screen_level.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"

#include <algorithm>
#include <cmath>

namespace {

/// Updates of a critter drag before the edges scroll, and ticks before a resting hand places anybody: the panels lie
/// over the map, at one of its edges.
constexpr int dragDelay = 30;

} // namespace

// --- a party critter in the hand ------------------------------------------------------------------------------------

void screen_Level::create_Drag_Critter(critter_Tower& who) {
    select_Command_Critter(&who);
    currentDrag = std::make_unique<critterDrag>(who);
    myLooks->get_Above().add_Child(*currentDrag);
    dragTimer = 0;
    move_Drags();
    show_Spot_Marks(&who.myProfile);
    hide_UI();
}

/// Those on which that critter may stand; without one, none.
void screen_Level::show_Spot_Marks(const profile_critter* who) {
    clip* marks = myBG->find_Clip("hl_spot");
    if (!marks)
        return;
    marks->visible = who != nullptr;
    for (const auto& one : myBattle.get_Spot_List()) {
        if (clip* mark = marks->find_Clip("mark_" + std::to_string(one->get_Spot_Number())))
            mark->visible = who && one->check_Limited(*who);
    }
}

/// As long as nobody of the party stands on the field, the first who could does little hops in its panel, and its spots
/// are marked: so a new player sees what has to be dragged where.
void screen_Level::call_For_Somebody() {
    if (currentDrag)
        return;
    const critter_Tower* first = nullptr;
    bool isEmpty = is_Hand_Free();
    for (const critter_Tower* who : myBattle.get_Tower_List()) {
        isEmpty = isEmpty && !who->inPlay;
        if (who->alive && !battle::is_Held(*who) && !first)
            first = who;
    }
    if (!isEmpty)
        first = nullptr;
    if (first != caller)
        show_Spot_Marks(first ? &first->myProfile : nullptr);
    caller = first;
    if (caller)
        get_Block(caller)->hop();
}

/// In the first two levels a hand shows who could be placed where, and then which attack hurts. Whoever has fewer than
/// three friends sees how one is caught, and in the first chapter everybody how a paused game goes on.
void screen_Level::guide_Hand() {
    const auto show = [this](const clip& what, point onMap) {
        guide.run(*gfx_UI, what.get_Stage_Bounds().middle(), myBattle.getGlobal(onMap));
    };
    const auto show_Click = [this](const clip& what) {
        const point at = what.get_Stage_Bounds().middle();
        guide.run(*gfx_UI, {at.x + 14, at.y + 14}, at);
    };
    if (is_Hand_Free() && currentProfile->get_Level_Completed() < 2) {
        const std::vector<critter_Tower*>& party = myBattle.get_Tower_List();
        const auto waiting = std::ranges::find_if(party, [](const auto* who) { return who->alive && !who->inPlay; });
        const spot* where = waiting == party.end() ? nullptr : find_Good_Spot();
        if (where) {
            // From the picture: who presses an attack lights it.
            show(get_Block(*waiting)->block.get_Clip("critter"), {where->gfx.x, where->gfx.y});
            return;
        }
        if (const clip* attack = find_Better_Attack()) {
            show_Click(*attack);
            return;
        }
    }
    const bool hasFewFriends = currentProfile->critterList.size() < 3;
    const bool mayHaveForgotten = hitPause && currentProfile->get_Level_Completed() < 5;
    if (is_Hand_Free() && (hasFewFriends || mayHaveForgotten)) {
        const critter_list foes = myBattle.get_Enemy_List();
        const auto tired = std::ranges::find_if(
            foes, [](const critter* who) { return who->alive && who->weakened && who->myProfile.canCapture; });
        const bool isAnyTired = tired != foes.end();
        if (isAnyTired && (hitPause || pauseDisabled)) {
            // Anything else on the button would be dragged instead: the ball lies in the bag.
            if (itemSelected == ITEM_CRITTERBALL)
                show(gfx_UI->get_Clip("items"), {(*tired)->x, (*tired)->y});
            else
                show_Click(gfx_UI->get_Clip(itemSelected == 0 ? "items" : "items/hs_bag_arrow"));
            return;
        }
        // The next blow may fell it before anybody has looked where the ball lies: so the game stops first.
        if (isAnyTired || mayHaveForgotten) {
            show_Click(gfx_UI->get_Clip("hs_pause"));
            return;
        }
    }
    guide.hide();
}

/// As long as nobody on the field strikes with anything that hurts: one that does, on the card of its owner.
const clip* screen_Level::find_Better_Attack() const {
    const clip* better = nullptr;
    for (const critter_Tower* who : myBattle.get_Tower_List()) {
        const profile_critter& record = who->myProfile;
        if (!who->inPlay)
            continue;
        if (get_Attack_Strength(record.get_Move(record.moveSelected)) > 0)
            return nullptr;
        for (int slot = 1; slot <= 4 && !better; ++slot) {
            if (get_Attack_Strength(record.get_Move(slot)) > 0)
                better = &get_Block(who)->block.get_Clip("a" + std::to_string(slot));
        }
    }
    return better;
}

/// A free one near the sweets and near a bend of the road.
const spot* screen_Level::find_Good_Spot() const {
    const std::vector<candy*>& sweets = myBattle.get_Candy_List();
    const walk_points road = myBattle.get_Walk_Points("p");
    const spot* best = nullptr;
    double least = 1e9;
    for (const auto& one : myBattle.get_Spot_List()) {
        const auto get_Distance = [&one](double x, double y) { return std::hypot(one->gfx.x - x, one->gfx.y - y); };
        double bend = 1e6;
        for (const walk_point& corner : road)
            bend = std::min(bend, get_Distance(corner.x, corner.y));
        const double way = bend + (sweets.empty() ? 0 : get_Distance(sweets.front()->gfx.x, sweets.front()->gfx.y));
        if (one->is_Full() || way > least)
            continue;
        least = way;
        best = one.get();
    }
    return best;
}

void screen_Level::remove_Drag_Critter() {
    currentDrag = nullptr;
    caller = nullptr;
    show_Spot_Marks(nullptr);
    show_UI();
}

spot* screen_Level::find_Drop_Spot() const {
    spot* found = nullptr;
    for (const auto& one : myBattle.get_Spot_List()) {
        if (!one->check_Limited(currentDrag->myCritter.myProfile) || !one->isCollision(currentDrag->get_Hit_Box()))
            continue;
        // Between two spots nobody could say which one is meant.
        if (found)
            return nullptr;
        found = one.get();
    }
    if (found)
        return found;
    // Whoever stands on a spot hides it, the more the smaller the map is.
    const critter_Tower* there = find_Grabbed();
    const bool isMeant =
        there && there->currentSpot && there->currentSpot->check_Limited(currentDrag->myCritter.myProfile);
    return isMeant ? there->currentSpot : nullptr;
}

void screen_Level::run_Drag() {
    if (!currentDrag->myCritter.alive) {
        remove_Drag_Critter();
        return;
    }
    if (++dragTimer > dragDelay)
        scroll_At_Edge();
    currentDrag->set_May_Drop(find_Drop_Spot() != nullptr);
}

void screen_Level::drop_Critter() {
    critter_Tower& who = currentDrag->myCritter;
    const bool isHeld = who.trapped > 0 || who.specialTrapped > 0;
    // A mere click on a placed critter leaves it where it is, wherever on its body it was. One on a panel places nobody
    // on the spot behind it, at any speed, unless the map has been moved under the hand.
    if (!who.alive || (is_Click_On_Map() && (who.inPlay || (is_Click() && dragTimer < dragDelay * gameSpeed)))) {
        remove_Drag_Critter();
        return;
    }
    if (spot* where = find_Drop_Spot())
        myBattle.put_In_Spot(who, *where);
    else if (!isHeld)
        myBattle.remove_Tower_From_Level(who);
    remove_Drag_Critter();
    // It stands there at once as it will be seen.
    run_Looks();
}
