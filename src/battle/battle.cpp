/*
 * Runs the field of one battle: it reads spots, walk points and candies from the map, gives
 * everybody a turn in each update, and handles those who come and go. `critters`, `records` and
 * `pathEffects` own their objects, while the lists of the sides only point to them, so leaving a
 * list frees nobody. `init_Map` has to come first, because whatever is added is hung into the map
 * or the screen it keeps. Critters and effects report back through `send_Message`, which answers
 * some messages itself, passes the others to the parent and then takes away whoever has left.
 */
#include "battle/battle.h"

#include "battle/ability.h"
#include "battle/battle_messages.h"
#include "battle/becomes.h"
#include "battle/conditions.h"
#include "battle/critter_block.h"
#include "battle/critter_tower.h"
#include "battle/effects.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "platform/library.h"
#include "records/profile_critter.h"
#include "shell/messages.h"

#include <algorithm>

namespace {
void refresh_Block(const critter& who) {
    if (who.myBlock)
        who.myBlock->set_BG();
}
} // namespace

battle::battle(_obj* parent) : myParent(parent) {}
battle::~battle() = default;

// Keeps pointers to both clips and to the markers in them, so the map and the screen have to
// outlive the battle.
void battle::init_Map(clip& map, clip& screen, int totalCandy) {
    myMap = &map;
    myScreen = &screen;
    for (node* child : map.get_Children()) {
        clip* const shown = child->as_Clip();
        // The empty name has to be sorted out first, as it has no first letter to look at.
        if (!shown || shown->name.empty())
            continue;
        if (shown->name.front() == 'w')
            walkPointList.push_back(shown);
        else if (shown->name.front() == 's')
            spotList.push_back(std::make_unique<spot>(*shown));
        else
            continue;
        // Walk points and spots are only markers, read for their names and places. Clips with
        // other names stay visible.
        shown->visible = false;
    }
    // Candies count from 1: with a total of 3 the map has to hold `candy_1` to `candy_3`.
    for (int number = 1; number <= totalCandy; ++number) {
        candies.push_back(std::make_unique<candy>(map.get_Clip("candy_" + std::to_string(number))));
        candyList.push_back(candies.back().get());
    }
}

// --- one update -----------------------------------------------------------------------------------------------------
// All lists are walked by position: whoever has a turn may bring others or take them away.

void battle::run() {
    // The friendly side acts before the enemies, and the path effects after all critters. `sweep`
    // comes last, when no loop over the path effects is at work that a shrinking list could
    // disturb.
    run_Friends(towerList);
    run_Friends(friendTowerList);
    run_Friends(friendWalkList);
    run_Enemies();
    run_Path_Effects();
    sweep();
}

template <class kind>
void battle::run_Friends(const std::vector<kind*>& list) {
    // The size is read anew in each round, so somebody who joins this list during the loop still
    // gets a turn in this update. `who` refers to the critter and not to the place in the list,
    // which may move when the list grows.
    for (std::size_t i = 0; i < list.size(); ++i) {
        kind& who = *list[i];
        who.run();
        // Its own turn may have taken it off the field; then it neither looks for targets nor
        // meets path effects.
        if (!who.is_There())
            continue;
        if (!enemyList.empty())
            who.checkEnemy(enemyList);
        who.check_Path_Effects(pathEffectList, true);
    }
}

void battle::run_Enemies() {
    if (enemyList.empty())
        return;
    // Filled once for all enemies of this update and kept as a member, so that its memory is used
    // again. Friends who come or go while the enemies act are only reflected the next time.
    fill_Friendly_List(friendlyNow);
    for (std::size_t i = 0; i < enemyList.size(); ++i) {
        critter& who = *enemyList[i];
        who.run();
        if (!who.is_There())
            continue;
        // Walking past the towers is the rule: only an enemy whose record allows it looks for
        // targets.
        if (who.myProfile.canAttackTowers && !friendlyNow.empty())
            who.checkEnemy(friendlyNow);
        who.check_Path_Effects(pathEffectList, false);
    }
}

void battle::run_Path_Effects() {
    for (std::size_t i = 0; i < pathEffectList.size(); ++i) {
        if (!pathEffectList[i]->removed)
            pathEffectList[i]->run();
    }
}

void battle::sweep() {
    // The plain pointers go first, because the test reads the effects through them; once the
    // owners have been erased they would point to freed memory. If none was marked, the owners
    // need no look.
    if (std::erase_if(pathEffectList, [](const path_effect* one) { return one->removed; }) > 0)
        std::erase_if(pathEffects, [](const auto& one) { return one->removed; });
}

// The records of these towers belong to the caller and live on after the battle, so they must not
// keep what it did to them. The stats are reset after the effects have ended, which gives the
// reset the last word.
void battle::end() {
    for (critter_Tower* who : towerList) {
        who->end_All_Effects();
        who->myProfile.reset_Critter_Stats();
    }
    remove_all_path_effect();
}

// --- sides ----------------------------------------------------------------------------------------------------------

bool battle::is_Enemy(const critter& who) const {
    return std::ranges::find(towerList, &who) == towerList.end() &&
           std::ranges::find(friendTowerList, &who) == friendTowerList.end() &&
           std::ranges::find(friendWalkList, &who) == friendWalkList.end();
}

// Replaces what the list held. The towers on the bench are in it too, since `add_Tower` lists them
// before they are placed.
void battle::fill_Friendly_List(critter_list& list) const {
    list.assign(towerList.begin(), towerList.end());
    list.insert(list.end(), friendTowerList.begin(), friendTowerList.end());
    list.insert(list.end(), friendWalkList.begin(), friendWalkList.end());
}

void battle::fill_Everybody_List(critter_list& list) const {
    fill_Friendly_List(list);
    list.insert(list.end(), enemyList.begin(), enemyList.end());
}

critter_list battle::get_Friendly_List() const {
    critter_list all;
    fill_Friendly_List(all);
    return all;
}

critter_Tower* battle::get_Critter_From_Profile(const profile_critter& record) const {
    // Compares addresses: an equal copy of the record finds nobody.
    const auto found = std::ranges::find_if(towerList, [&](const auto* who) { return &who->myProfile == &record; });
    return found == towerList.end() ? nullptr : *found;
}

bool battle::candyCaptured() const {
    // True as well for a map without any candy.
    return std::ranges::all_of(candyList, &candy::captured);
}

// --- critters that come and go --------------------------------------------------------------------------------------

critter_Tower& battle::add_Tower(profile_critter& record, int slot) {
    // The record stays with the caller and has to outlive the critter, which works on it directly.
    // `add_Friendly_Critter` in contrast takes its record over and keeps it in `records`.
    record.lifeBoost = HP_Boost;
    record.stayInPlace = record.yourCritter = true;
    auto made = std::make_unique<critter_Tower>(*this, record);
    critter_Tower& who = *made;
    who.partySlot = slot;
    // Until it is placed nobody sees it, nor the signs of what it has been given on the bench.
    who.visible = false;
    critters.push_back(std::move(made));
    myMap->add_Child(who);
    towerList.push_back(&who);
    return who;
}

critter_Tower* battle::add_Friendly_Critter(std::unique_ptr<profile_critter> record, int spotNumber) {
    spot* where = get_Spot_By_Num(spotNumber);
    // Asked before anything is made: without a free spot the record is simply dropped.
    // `get_Spot_By_Num` passes over limited spots, so these count as missing.
    if (!where || where->is_Full())
        return nullptr;
    record->lifeBoost = HP_Boost;
    record->stayInPlace = true;
    auto made = std::make_unique<critter_Tower>(*this, *record);
    critter_Tower& who = *made;
    critters.push_back(std::move(made));
    records.push_back(std::move(record));
    friendTowerList.push_back(&who);
    myMap->add_Child(who);
    put_In_Spot(who, *where);
    return &who;
}

// In the order of the map and not of the indices, so a point has to be looked up by its `index`.
walk_points battle::get_Walk_Points(const std::string& path) const {
    walk_points found;
    for (const clip* shown : walkPointList) {
        walk_point point;
        if (read_Walk_Point(*shown, path, point))
            found.push_back(point);
    }
    return found;
}

critter& battle::make_Critter(profile_critter& record) {
    critters.push_back(std::make_unique<critter>(*this, record));
    return *critters.back();
}

// The critter only refers to its record, so this one has to be kept for as long as the critter.
critter& battle::make_Critter(std::unique_ptr<profile_critter> record) {
    records.push_back(std::move(record));
    return make_Critter(*records.back());
}

critter* battle::add_Walker(critter& who, double scale, const std::string& path, int point, critter_list& side) {
    // A point that is not on the path ends it here, before the critter has been changed or shown.
    const walk_points points = get_Walk_Points(path);
    if (std::ranges::find(points, point, &walk_point::index) == points.end())
        return nullptr;
    who.set_Graphic();
    // Scripts that play a level find them by these names.
    who.name = &side == &enemyList ? "enemy" : "friend";
    who.lifeBar->name = "lifeBar";
    // Nobody clicks on walkers, so the pointer need not look for them in a crowd.
    who.takesMouse = false;
    who.myProfile.myScale = scale;
    // The picture exists only since `set_Graphic`. Its own scale is multiplied and then used for
    // both directions: 0.5 with a `scale` of 2 becomes 1 by 1.
    who.myGfx->scaleY *= scale;
    who.myGfx->scaleX = who.myGfx->scaleY;
    who.fit_Labels();
    myMap->add_Child(who);
    who.init_Location(points, path, point);
    // In play and in its list before the others are told, so that `is_Enemy` and the lists already
    // give the right answer while they react.
    who.inPlay = true;
    side.push_back(&who);
    tell_Entered(who);
    return &who;
}

critter* battle::add_Enemy_Critter_From_Critter(critter& who, double scale, const std::string& path, int point) {
    critter* added = add_Walker(who, scale, path, point, enemyList);
    // Stays true once an enemy has come, even if a later one cannot be placed.
    enemyHasCome = enemyHasCome || added;
    return added;
}

critter* battle::add_Enemy_Critter(std::unique_ptr<profile_critter> who, double scale, const std::string& path,
                                   int point) {
    return add_Enemy_Critter_From_Critter(make_Critter(std::move(who)), scale, path, point);
}

critter* battle::add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path, int point,
                                              double scale) {
    return add_Walker(make_Critter(std::move(who)), scale, path, point, friendWalkList);
}

// May be called twice: the second time `inPlay` is false, and neither the farewell nor the removal
// from the map happens again. The critter itself stays in `critters`, so pointers to it remain
// valid.
void battle::remove_Enemy(critter& who) {
    std::erase(enemyList, &who);
    if (!who.inPlay)
        return;
    tell_Left(who);
    who.inPlay = false;
    remove_Critter_From_Spot(who);
    if (who.get_Holder())
        who.get_Holder()->remove_Child(who);
}

// Candy, experience and farewell come while it still stands on the field with its effects. These
// end before the record is copied, so the copy does not carry effects that are still running. The
// caller owns the copy.
std::unique_ptr<profile_critter> battle::catch_Enemy(critter& who) {
    who.return_Candy();
    who.give_Exp_To_Those_Who_Hit_Me();
    tell_Left(who);
    who.end_All_Effects();
    remove_Enemy(who);

    // What still flies at it finds nobody there, and whatever it leaves stays in the old record.
    who.alive = false;
    auto record = std::make_unique<profile_critter>(who.myProfile);
    record->reset_Critter_Stats();
    return record;
}

// --- spots ----------------------------------------------------------------------------------------------------------

spot* battle::get_Spot_By_Num(int number) const {
    // Spots that are limited are left out, unlike in `move_To_Spot`, which takes any spot with
    // that number.
    const auto found = std::ranges::find_if(
        spotList, [number](const auto& one) { return !one->limited && one->get_Spot_Number() == number; });
    return found == spotList.end() ? nullptr : found->get();
}

int battle::get_Spot_Number(const critter& who) const {
    return who.currentSpot ? who.currentSpot->get_Spot_Number() : 0;
}

std::vector<point> battle::get_Spot_Places() const {
    std::vector<point> places;
    for (const auto& one : spotList)
        places.push_back({one->gfx.x, one->gfx.y});
    return places;
}

bool battle::move_To_Spot(critter& who, int number) {
    const auto found = std::ranges::find(spotList, number, &spot::get_Spot_Number);
    // What a spot is meant for only binds the player.
    return found != spotList.end() && put_In_Spot(who, **found);
}

// On the field the count of traps decides; on the bench the effects themselves are searched.
bool battle::is_Held(const critter& who) {
    if (who.inPlay)
        return who.trapped > 0;
    // What acts at regular times stands still on the bench, and a trap in it would keep somebody there for ever.
    return std::ranges::any_of(who.get_Effect_List(), [](effects* one) {
        return one->check_Me<effects_Trap_Critter>() && !effects_Interval_Damage::is_Me(*one) &&
               !effects_Interval_Healing::is_Me(*one);
    });
}

// Places, moves or swaps. An occupant gives way only if it is one of yours and not trapped;
// putting a critter where it already stands is refused. Moving from spot 2 to an occupied spot 5
// sends the occupant to 2; coming from the bench sends it off the field. When the answer is false,
// nothing has changed.
bool battle::put_In_Spot(critter& who, spot& where) {
    critter* occupant = where.myCritter;
    spot* before = who.currentSpot;
    const bool makesRoom = !occupant || (occupant != &who && occupant->trapped == 0 && occupant->myProfile.yourCritter);
    if (is_Held(who) || !makesRoom)
        return false;
    who.inPlay = true;
    who.set_Graphic();
    refresh_Block(who);
    remove_Critter_From_Spot(who);
    who.currentSpot = &where;
    who.x = where.gfx.x;
    who.y = where.gfx.y;
    // Moving between spots enters nobody. Whoever makes room for it is still there.
    tell_Entered(who);
    // Both spots are empty by now, so the inner call finds no occupant and goes no deeper. The new
    // owner is entered into `where` only after this, because taking the occupant out clears the
    // spot.
    if (occupant) {
        remove_Critter_From_Spot(*occupant);
        if (before)
            put_In_Spot(*occupant, *before);
        else
            remove_Tower_From_Level(*occupant);
    }
    myMap->add_Child(who);
    where.myCritter = &who;
    if (get_Sponsor(*this) == "hacked") {
        who.myProfile.myTag = "h";
        who.myProfile.saveInfo.needTag = true;
    }
    return true;
}

void battle::remove_Critter_From_Spot(critter& who) {
    if (!who.currentSpot)
        return;
    // Spot and critter point to each other, so both ends are cleared together.
    who.currentSpot->myCritter = nullptr;
    who.currentSpot = nullptr;
}

// Only leaves the field: the tower stays in its list and can be placed again. A second call does
// nothing.
void battle::remove_Tower_From_Level(critter& who) {
    if (!who.inPlay)
        return;
    // One that has fainted has put itself away already.
    if (who.alive)
        who.remove_Graphic();
    who.inPlay = false;
    remove_Critter_From_Spot(who);
    refresh_Block(who);
}

// --- objects on the field -------------------------------------------------------------------------------------------

path_effect* battle::find_Path_Effect(const path_effect_test& test) const {
    // Removed effects stay listed until `sweep`, so they are passed over here.
    const auto found =
        std::ranges::find_if(pathEffectList, [&](const path_effect* one) { return !one->removed && test(*one); });
    return found == pathEffectList.end() ? nullptr : *found;
}

// Takes ownership. The parent is set before `enter_Field`, so the effect can already reach the
// battle there. A negative `index` puts it on top of the other children. One that is added while
// the path effects run still gets its turn in that update.
void battle::add_path_effect(std::unique_ptr<path_effect> which, bool front, int index) {
    path_effect& added = *which;
    pathEffects.push_back(std::move(which));
    pathEffectList.push_back(&added);
    added.myParent = this;
    added.enter_Field();
    clip& holder = front ? *myScreen : *myMap;
    holder.add_Child_At(added, index >= 0 ? static_cast<std::size_t>(index) : holder.get_Children().size());
}

void battle::remove_path_effect(path_effect& which) {
    // It is freed when the update is over: its own run may be at work.
    if (which.get_Holder())
        which.get_Holder()->remove_Child(which);
}

void battle::remove_all_path_effect() {
    for (std::size_t i = 0; i < pathEffectList.size(); ++i)
        pathEffectList[i]->remove_Me();
}

point battle::getGlobal(point onMap) const {
    // Before `init_Map` there is no map to measure by, and the answer is a default point.
    return myMap ? myMap->get_Stage_Matrix().apply(onMap) : point{};
}

// --- growth ---------------------------------------------------------------------------------------------------------

bool battle::check_Level_Up(critter& who, int item) {
    // One entry for each critter: as long as it waits, a second call changes nothing, not even
    // with an item. An `item` of 0 means that it has grown by level.
    if (std::ranges::find(checkLevelUpList, &who, &growth_entry::who) != checkLevelUpList.end())
        return false;
    checkLevelUpList.push_back({&who, item != 0 ? growth::by_Item : growth::levelled, item});
    return true;
}

// Three steps that lead into each other: a wait of 30, then the light, and at its end the change
// itself. They are put together from the last to the first, because each one is moved into the one
// before it.
void battle::do_Mega_Evolve(critter& who) {
    constexpr int delay = 30;
    std::unique_ptr<clip> light = new_Clip("do_Mega_Evolve_ani");
    // As large as whoever changes behind it. What makes one larger than its kind enlarges its effects by itself.
    constexpr double hides = 80;
    constexpr double smallest = 0.6;
    if (const clip* picture = who.get_Ref_Graphic()) {
        // A picture of 160 by 120 at a scale of 2 counts as 80, and 80 / 80 leaves the light at 1.
        // A picture of 40 at scale 1 would give 0.5 and is raised to 0.6.
        const double size = std::max(picture->get_Width(), picture->get_Height()) / who.myProfile.myScale;
        light->scaleY = std::max(smallest, size / hides);
    }
    auto change = new_Clip_Timer(who, std::move(light));
    change->add_End_Effect(std::make_unique<effects_mega_evolve>(who));
    auto wait = std::make_unique<effects_wTimer>(who, delay);
    wait->add_End_Effect(std::move(change));
    who.add_Effect(std::move(wait));
}

// --- messages -------------------------------------------------------------------------------------------------------

bool battle::used_Held_Item(int item, critter& user, bool canPickup) {
    const critter_list all = get_Everybody_List();
    // Stops at the first who claims the item; those behind it in the list are not asked. The list
    // is a copy of its own, so an answer that brings or removes critters does not disturb the
    // walk.
    return std::ranges::any_of(
        all, [&](critter* who) { return who->ask(on_Item_Used, {.other = &user, .what = item, .first = canPickup}); });
}

// The first four kinds are settled here and never reach the parent. For those who leave, the
// answer is true whatever the parent says; for the rest its answer counts, and without a parent it
// is false.
bool battle::send_Message(message& what) {
    if (auto* list = what.as<get_candy_list_message>()) {
        list->answer = &candyList;
    } else if (auto* back = what.as<put_candy_back_message>()) {
        myMap->add_Child(back->which.gfx);
    } else if (auto* object = what.as<add_path_effect_message>()) {
        // The effect is moved out of the message, whose sender no longer owns it afterwards.
        add_path_effect(std::move(object->which), object->front, object->index);
    } else if (auto* used = what.as<used_held_item_message>()) {
        used->claimed = used_Held_Item(used->num, used->who, used->canPickup);
    } else {
        // The parent hears of those who leave before they are gone.
        const bool answered = myParent && myParent->send_Message(what);
        if (auto* fainted = what.as<critter_fainted_message>())
            remove_Enemy(fainted->who);
        else if (auto* left = what.as<critter_escape_message>())
            remove_Enemy(left->who);
        else if (auto* tower = what.as<critter_tower_fainted_message>())
            remove_Tower_From_Level(tower->who);
        else
            return answered;
    }
    return true;
}
