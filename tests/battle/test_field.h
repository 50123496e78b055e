#pragma once

#include "abilities/ability_utility.h"
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle.h"
#include "battle/battle_messages.h"
#include "battle/critter_tower.h"
#include "battle/held_item.h"
#include "battle/plain_catalogue.h"
#include "catalogue/constants.h"
#include "items/finder_held_items.h"
#include "items/finder_items.h"
#include "platform/own_folder.h"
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
    plain_attack(critter* who, int type, int strength, int regular = 36, const attack_traits& what = {})
        : attack(who, "", type, 0, regular, 100, what), power(strength) {}
    bool is_Physical() override { return physical; }
    int get_Move_Power(critter*) override { return power; }
    int get_Accurary() override { return attack::get_Accurary() * accuracy / 100; }
    void do_Attack(critter* target) override {
        ++uses;
        attack::do_Attack(target);
    }

    int power;
    int accuracy = 100;
    bool physical = true;
    int uses = 0;
};

/// What outlives the battle on it.
struct test_ground {
    clip screen;
    std::vector<std::unique_ptr<profile_critter>> lent;
};

/// A battle without a level: one straight path from (0, 0) to (300, 0), and critters where the test puts them. It
/// answers what a level and the root answer.
class test_field : private test_ground, public battle {
public:
    explicit test_field(std::uint32_t seed = 1) : battle(nullptr) {
        Rndm::seed(seed);
        if (!utilities::ITEM_UTILITY) {
            open_Assets(find_Own_Folder("assets"));
            utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
        }
        utilities::GRAPHIC_UTILITY = std::make_unique<plain_Graphics>();
        utilities::CRITTER_INFO_UTILITY = std::make_unique<plain_Catalogue>();
        clip& map = screen.add_Child(std::make_unique<clip>());
        for (const auto& [name, x] :
             {std::pair{"wp_0_right_left", 0}, {"wp_1_right_left", 100}, {"wp_2_right_left", 300}}) {
            clip& place = map.add_Child(std::make_unique<clip>());
            place.name = name;
            place.x = x;
        }
        init_Map(map, screen, 0);
        levelCap = MAX_LEVEL;
        HP_Boost = 1;
    }

    profile_critter& new_Record(int level = 50) {
        lent.push_back(std::make_unique<profile_critter>());
        profile_critter& record = *lent.back();
        record.set_Level(level);
        record.base_HP = record.base_Attack = record.base_Defense = 100;
        record.base_Special_Attack = record.base_Special_Defense = 100;
        record.speed = 40;
        record.set_Types({NORMAL});
        return record;
    }

    /// An enemy that has just entered the path.
    critter& add_Enemy(profile_critter& record) { return *add_Enemy_Critter_From_Critter(make_Critter(record)); }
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
        critter_Tower& who = battle::add_Tower(record, static_cast<int>(towerList.size()) + 1);
        who.set_Graphic();
        who.x = x;
        who.y = y;
        who.inPlay = true;
        who.myCooldown = 0;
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
    plain_attack& arm(critter& who, int type = NORMAL, int power = 80, int cooldown = 36,
                      const attack_traits& what = {}) {
        const auto made = std::make_shared<plain_attack>(&who, type, power, cooldown, what);
        who.attack1 = who.myAttack = made;
        return *made;
    }

    /// Who waits to grow, and by which item.
    std::vector<std::pair<critter*, int>> get_Growing() const {
        std::vector<std::pair<critter*, int>> waiting;
        for (const growth_entry& one : checkLevelUpList)
            waiting.emplace_back(one.who, one.item);
        return waiting;
    }

    /// One tick of the display and one update, as a level does it at speed 1.
    void run() override {
        screen.advance();
        battle::run();
    }
    void run(int updates) {
        for (int i = 0; i < updates; ++i)
            run();
    }
    /// The battle waits, but the pictures play on.
    void pause(int ticks) {
        for (int i = 0; i < ticks; ++i)
            screen.advance();
    }
    /// Runs until something has happened; false when it has not after so many updates.
    bool run_Until(const std::function<bool()>& done, int updates = 5000) {
        for (int i = 0; i < updates && !done(); ++i)
            run();
        return done();
    }
    bool send_Message(message& what) override {
        if (auto* fell = what.as<critter_fainted_message>())
            fainted.push_back(&fell->who);
        if (auto* tower = what.as<critter_tower_fainted_message>())
            fainted.push_back(&tower->who);
        if (auto* left = what.as<critter_escape_message>())
            escaped.push_back(&left->who);

        if (auto* bonus = what.as<bonus_level_message>())
            bonus->answer = bonusLevel;
        else if (auto* edition = what.as<get_sponsor_message>())
            edition->sponsor = sponsor;
        else if (auto* sound = what.as<play_sound_message>())
            sounds.push_back(sound->sound);
        else if (auto* ask = what.as<get_critter_ability_by_num_message>())
            ask->answer = ability_Utility::get_Ability(ask->who, ask->num);
        else if (auto* item = what.as<get_held_item_message>())
            item->answer = finder_Held_Items::get_Items(item->who, item->num);
        else if (auto* number = what.as<get_critter_attack_message>())
            number->answer = number->num ? std::make_shared<plain_attack>(number->owner, NORMAL, 0) : nullptr;
        else
            return battle::send_Message(what);
        return true;
    }

    critter_list fainted;
    critter_list escaped;
    std::vector<std::string> sounds;
    std::string sponsor = "main";
    int bonusLevel = 0;
    using battle::candyList;
    using battle::enemyList;
    using battle::pathEffectList;
};
