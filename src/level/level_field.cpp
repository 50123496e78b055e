#include "battle/ability.h"
#include "battle/battle_messages.h"
#include "battle/becomes.h"
#include "battle/critter_tower.h"
#include "battle/effects.h"
#include "level/critter_block.h"
#include "level/screen_level.h"
#include "platform/library.h"
#include "records/profile_critter.h"
#include "records/profile_story.h"

#include <algorithm>

// --- sides ----------------------------------------------------------------------------------------------------------

bool screen_Level::is_Enemy(const critter& who) const {
    return std::ranges::find(towerList, &who) == towerList.end() &&
           std::ranges::find(friendTowerList, &who) == friendTowerList.end() &&
           std::ranges::find(friendWalkList, &who) == friendWalkList.end();
}

void screen_Level::fill_Friendly_List(critter_list& list) const {
    list.assign(towerList.begin(), towerList.end());
    list.insert(list.end(), friendTowerList.begin(), friendTowerList.end());
    list.insert(list.end(), friendWalkList.begin(), friendWalkList.end());
}

critter_list screen_Level::get_Friendly_List() const {
    critter_list all;
    fill_Friendly_List(all);
    return all;
}

critter_Tower* screen_Level::get_Critter_From_Profile(const profile_critter& record) const {
    const auto found = std::ranges::find_if(towerList, [&](const auto* who) { return &who->myProfile == &record; });
    return found == towerList.end() ? nullptr : *found;
}

// --- critters that come and go --------------------------------------------------------------------------------------

walk_points screen_Level::get_Walk_Points(const std::string& path) const {
    walk_points found;
    for (const clip* shown : walkPointList) {
        walk_point point;
        if (read_Walk_Point(*shown, path, point))
            found.push_back(point);
    }
    return found;
}

critter* screen_Level::add_Walker(std::unique_ptr<profile_critter> record, double scale, const std::string& path,
                                  int point, critter_list& side) {
    const walk_points points = get_Walk_Points(path);
    if (std::ranges::find(points, point, &walk_point::index) == points.end())
        return nullptr;
    auto made = std::make_unique<critter>(*this, *record);
    critter& who = *made;
    records.push_back(std::move(record));
    critters.push_back(std::move(made));
    who.set_Graphic();
    // Scripts that play a level find them by these names.
    who.name = &side == &enemyList ? "enemy" : "friend";
    who.lifeBar->name = "lifeBar";
    who.myProfile.myScale = scale;
    who.myGfx->scaleY *= scale;
    who.myGfx->scaleX = who.myGfx->scaleY;
    who.fit_Labels();
    myBG->add_Child(who);
    who.init_Location(points, path, point);
    who.inPlay = true;
    side.push_back(&who);
    tell_Entered(who);
    return &who;
}

critter* screen_Level::add_Enemy_Critter(std::unique_ptr<profile_critter> who, double scale, const std::string& path,
                                         int point) {
    critter* added = add_Walker(std::move(who), scale, path, point, enemyList);
    enemyHasCome = enemyHasCome || added;
    return added;
}

critter* screen_Level::add_Friendly_Critter_on_Path(std::unique_ptr<profile_critter> who, const std::string& path,
                                                    int point, double scale) {
    return add_Walker(std::move(who), scale, path, point, friendWalkList);
}

void screen_Level::remove_Enemy(critter& who) {
    if (std::erase(enemyList, &who) == 0)
        return;
    tell_Left(who);
    who.inPlay = false;
    remove_Critter_From_Spot(who);
    if (who.get_Holder())
        who.get_Holder()->remove_Child(who);
}

// --- objects on the field -------------------------------------------------------------------------------------------

path_effect* screen_Level::find_Path_Effect(path_effect_test test) const {
    const auto found =
        std::ranges::find_if(pathEffectList, [&](const path_effect* one) { return !one->removed && test(*one); });
    return found == pathEffectList.end() ? nullptr : *found;
}

void screen_Level::add_path_effect(std::unique_ptr<path_effect> which, bool front, int index) {
    path_effect& added = *which;
    pathEffects.push_back(std::move(which));
    pathEffectList.push_back(&added);
    added.myParent = this;
    if (front)
        // Beneath the topmost thing of the screen, which may be a dialog or what the player drags.
        add_Child_At(added, index >= 0 ? static_cast<std::size_t>(index) : get_Children().size() - 1);
    else
        myBG->add_Child_At(added, index >= 0 ? static_cast<std::size_t>(index) : myBG->get_Children().size());
}

void screen_Level::remove_path_effect(path_effect& which) {
    // It is freed when the update is over: its own run may be at work.
    if (which.get_Holder())
        which.get_Holder()->remove_Child(which);
}

void screen_Level::remove_all_path_effect() {
    for (std::size_t i = 0; i < pathEffectList.size(); ++i)
        pathEffectList[i]->remove_Me();
}

point screen_Level::getGlobal(point onMap) const {
    return myBG ? myBG->get_Stage_Matrix().apply(onMap) : point{};
}

void screen_Level::do_Mega_Evolve(critter& who) {
    constexpr int delay = 30;
    auto change = new_Clip_Timer(who, new_Clip("do_Mega_Evolve_ani"));
    change->add_End_Effect(std::make_unique<effects_mega_evolve>(who));
    auto wait = std::make_unique<effects_wTimer>(who, delay);
    wait->add_End_Effect(std::move(change));
    who.add_Effect(std::move(wait));
}

// --- messages -------------------------------------------------------------------------------------------------------

void screen_Level::receive_Money(int amount) {
    if (amount == 0)
        return;
    currentProfile->setMoney(std::max(0, currentProfile->getMoney() + amount));
    update_Money();
}

void screen_Level::critter_Fainted(critter& who) {
    if (currentWave)
        currentWave->defeated_Critter(who.myProfile);
    const int factor = sponsor == "hacked" ? 50 : sponsor == "tobin" ? 1000 : 1;
    receive_Money(who.myProfile.reward * factor);
    remove_Enemy(who);
}

void screen_Level::critter_Escaped(critter& who) {
    if (currentWave)
        currentWave->defeated_Critter(who.myProfile);
    remove_Enemy(who);
}

bool screen_Level::used_Held_Item(int item, critter& user, bool canPickup) {
    const critter_list all = get_Everybody_List();
    return std::ranges::any_of(all, [&](critter* who) {
        return who->myAbility->ask(on_Item_Used, {.other = &user, .what = item, .first = canPickup});
    });
}

bool screen_Level::send_Message(message& what) {
    if (auto* fainted = what.as<critter_fainted_message>())
        critter_Fainted(fainted->who);
    else if (auto* left = what.as<critter_escape_message>())
        critter_Escaped(left->who);
    else if (auto* tower = what.as<critter_tower_fainted_message>())
        remove_Tower_From_Level(tower->who);
    else if (auto* back = what.as<put_candy_back_message>())
        myBG->add_Child(back->which.gfx);
    else if (auto* list = what.as<get_candy_list_message>())
        list->answer = &candyList;
    else if (auto* object = what.as<add_path_effect_message>())
        add_path_effect(std::move(object->which), object->front, object->index);
    else if (auto* bonus = what.as<bonus_level_message>())
        bonus->answer = critter_Bonus_Level();
    else if (auto* used = what.as<used_held_item_message>())
        used->claimed = used_Held_Item(used->num, used->who, used->canPickup);
    else if (!what.as<evolved_message>() && !what.as<level_msg_message>() && !what.as<life_beam_tunnel_message>())
        return gameObj_Screen::send_Message(what);
    return true;
}
