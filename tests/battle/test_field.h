#pragma once

#include "abilities/ability_utility.h"
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/candy.h"
#include "battle/critter_tower.h"
#include "battle/held_item.h"
#include "battle/path_effect.h"
#include "battle/plain_catalogue.h"
#include "catalogue/constants.h"
#include "items/finder_held_items.h"
#include "items/finder_items.h"
#include "records/profile_critter.h"
#include "root/assets.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

/// An attack with whatever the test wants of it.
struct plain_attack : attack {
    plain_attack(critter* who, int type, int strength, int regular = 36)
        : attack(who, "", type, 0, regular), power(strength) {}
    bool is_Physical() override { return physical; }
    int get_Move_Power(critter*) override { return power; }
    void do_Attack(critter* target) override {
        ++uses;
        attack::do_Attack(target);
    }

    int power;
    bool physical = true;
    int uses = 0;
};

/// A place to fight without a level screen: one straight path from (0, 0) to (300, 0), and critters where the test puts
/// them. It answers what a level and the root answer.
class test_field : public _obj, public _battle_field, public _path_effects_enabled {
public:
    explicit test_field(std::uint32_t seed = 1) {
        Rndm::seed(seed);
        utilities::GRAPHIC_UTILITY = std::make_unique<plain_Graphics>();
        utilities::CRITTER_INFO_UTILITY = std::make_unique<plain_Catalogue>();
        if (!utilities::ITEM_UTILITY) {
            open_Assets(KOVA3_ASSETS);
            utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
        }
    }

    profile_critter& new_Record(int level = 50) {
        records.push_back(std::make_unique<profile_critter>());
        profile_critter& record = *records.back();
        record.set_Level(level);
        record.base_HP = record.base_Attack = record.base_Defense = 100;
        record.base_Special_Attack = record.base_Special_Defense = 100;
        record.speed = 40;
        record.set_Types({NORMAL});
        return record;
    }

    /// An enemy that has just entered the path.
    critter& add_Enemy(profile_critter& record) {
        auto made = std::make_unique<critter>(*this, record);
        critter& who = *made;
        all.push_back(std::move(made));
        who.set_Graphic();
        who.init_Location({{0, 0, 0, "right", "left"}, {1, 100, 0, "right", "left"}, {2, 300, 0, "right", "left"}},
                          "p");
        who.inPlay = true;
        enemies.push_back(&who);
        tell_Entered(who);
        return who;
    }
    critter& add_Enemy(int level = 50) { return add_Enemy(new_Record(level)); }

    /// One that stays where the path begins, within reach of a tower there.
    critter& add_Standing(double x = 0) {
        profile_critter& record = new_Record();
        record.stayInPlace = true;
        critter& who = add_Enemy(record);
        who.x = x;
        return who;
    }

    critter_Tower& add_Tower(double x, double y, profile_critter& record) {
        auto made = std::make_unique<critter_Tower>(*this, record);
        critter_Tower& who = *made;
        all.push_back(std::move(made));
        record.stayInPlace = true;
        who.set_Graphic();
        who.x = x;
        who.y = y;
        who.inPlay = true;
        who.myCooldown = 0;
        friends.push_back(&who);
        tell_Entered(who);
        return who;
    }
    critter_Tower& add_Tower(double x = 0, double y = 60) { return add_Tower(x, y, new_Record()); }

    /// Gives a critter an ability, as if it had entered with it.
    void give_Ability(critter& who, int number) {
        tell_Left(who);
        who.put_Ability(nullptr, ability_Utility::get_Ability(who, number));
        tell_Entered(who);
    }

    /// Gives a critter an attack to use.
    plain_attack& arm(critter& who, int type = NORMAL, int power = 80, int cooldown = 36) {
        const auto made = std::make_shared<plain_attack>(&who, type, power, cooldown);
        who.attack1 = who.myAttack = made;
        return *made;
    }

    void run_Update() {
        for (std::size_t i = 0; i < friends.size(); ++i)
            run_One(*friends[i], enemies);
        for (std::size_t i = 0; i < enemies.size(); ++i)
            run_One(*enemies[i], friends);
        for (std::size_t i = 0; i < objects.size(); ++i) {
            if (!objects[i]->removed)
                objects[i]->run();
        }
        std::erase_if(objects, [](const path_effect* one) { return one->removed; });
        std::erase_if(ownedObjects, [](const auto& one) { return one->removed; });
    }
    /// Runs until something has happened; false when it has not after so many updates.
    bool run_Until(const std::function<bool()>& done, int updates = 5000) {
        for (int i = 0; i < updates && !done(); ++i)
            run_Update();
        return done();
    }
    void run(int updates) {
        for (int i = 0; i < updates; ++i)
            run_Update();
    }

    // --- what a level answers ----------------------------------------------------------------------------------------
    _obj& get_Bus() override { return *this; }
    bool is_Enemy(const critter& who) const override { return std::ranges::find(friends, &who) == friends.end(); }
    critter_list get_Friendly_List() const override { return friends; }
    critter_list get_Enemy_List() const override { return enemies; }
    path_effect* find_Path_Effect(path_effect_test test) const override {
        const auto found = std::ranges::find_if(objects, [&](path_effect* one) { return !one->removed && test(*one); });
        return found == objects.end() ? nullptr : *found;
    }
    void add_path_effect(std::unique_ptr<path_effect> which, bool, int) override {
        which->myParent = this;
        objects.push_back(which.get());
        ownedObjects.push_back(std::move(which));
    }
    void remove_path_effect(path_effect&) override {}
    void remove_all_path_effect() override {
        for (std::size_t i = 0; i < objects.size(); ++i)
            objects[i]->remove_Me();
    }
    point getGlobal(point onMap) const override { return onMap; }
    int get_Level_Cap() const override { return MAX_LEVEL; }
    bool check_Level_Up(critter& who, int item) override {
        queued.emplace_back(&who, item);
        return true;
    }

    bool send_Message(message& what) override {
        if (auto* fell = what.as<critter_fainted_message>())
            leave(fell->who, fainted);
        else if (auto* left = what.as<critter_escape_message>())
            leave(left->who, escaped);
        else if (auto* tower = what.as<critter_tower_fainted_message>())
            leave(tower->who, fainted);
        else if (auto* list = what.as<get_candy_list_message>())
            list->answer = &candies;
        else if (auto* object = what.as<add_path_effect_message>())
            add_path_effect(std::move(object->which), object->front, object->index);
        else if (auto* bonus = what.as<bonus_level_message>())
            bonus->answer = bonusLevel;
        else if (auto* edition = what.as<get_sponsor_message>())
            edition->sponsor = sponsor;
        else if (auto* sound = what.as<play_sound_message>())
            sounds.push_back(sound->sound);
        else if (auto* ask = what.as<get_critter_ability_by_num_message>())
            ask->answer = ability_Utility::get_Ability(ask->who, ask->num);
        else if (auto* item = what.as<get_held_item_message>())
            item->answer = finder_Held_Items::get_Items(item->who, item->num);
        else if (auto* used = what.as<used_held_item_message>())
            used->claimed = std::ranges::any_of(get_Everybody_List(), [&](critter* who) {
                return who->myAbility->ask(on_Item_Used,
                                           {.other = &used->who, .what = used->num, .first = used->canPickup});
            });
        else if (auto* number = what.as<get_critter_attack_message>())
            number->answer = number->num ? std::make_shared<plain_attack>(number->owner, NORMAL, 0) : nullptr;
        else
            return false;
        return true;
    }
    _obj* get_Parent() const override { return nullptr; }
    void init() override {}
    void run() override {}

    critter_list friends;
    critter_list enemies;
    critter_list fainted;
    critter_list escaped;
    std::vector<candy*> candies;
    std::vector<std::pair<critter*, int>> queued;
    std::vector<path_effect*> objects;
    std::vector<std::string> sounds;
    std::string sponsor = "main";
    /// One update is one display tick here.
    bool playsClips = true;
    int bonusLevel = 0;

private:
    void run_One(critter& who, const critter_list& others) {
        static_cast<gameObj&>(who).run();
        who.checkEnemy(others);
        if (playsClips)
            who.advance();
        if (who.inPlay && who.alive)
            who.check_Path_Effects(objects, !is_Enemy(who));
    }
    void leave(critter& who, critter_list& where) {
        where.push_back(&who);
        who.inPlay = false;
        std::erase(enemies, &who);
    }

    std::vector<std::unique_ptr<profile_critter>> records;
    std::vector<std::unique_ptr<critter>> all;
    std::vector<std::unique_ptr<path_effect>> ownedObjects;
};
