#pragma once

#include "../battle/test_field.h"
#include "attacks/attack_utility.h"

/// The plain field with the real attacks, and with objects that fly and lie on it. One update is one display tick.
class practice : public test_field, public _path_effects_enabled {
public:
    using test_field::test_field;

    /// Gives a critter the attack of that number, ready for use.
    attack& teach(critter& who, int number) {
        who.attack1 = who.myAttack = attack_Utility::get_Attack(number, &who);
        who.myAttack->myCooldown = 0;
        who.myCooldown = 0;
        return *who.myAttack;
    }

    void update() {
        turns(friends, enemies, true);
        turns(enemies, friends, false);
        for (std::size_t i = 0; i < objects.size(); ++i)
            if (!objects[i]->removed)
                objects[i]->run();
        std::erase_if(objects, [](const auto& one) { return one->removed; });
    }
    bool update_Until(const std::function<bool()>& done, int updates = 2000) {
        for (int i = 0; i < updates && !done(); ++i)
            update();
        return done();
    }
    void update(int times) {
        for (int i = 0; i < times; ++i)
            update();
    }

    bool send_Message(message& what) override {
        if (auto* number = what.as<get_critter_attack_message>())
            number->answer = attack_Utility::get_Attack(number->num, number->owner);
        else if (auto* object = what.as<add_path_effect_message>())
            add_path_effect(std::move(object->which), object->front, object->index);
        else
            return test_field::send_Message(what);
        return true;
    }

    path_effect* find_Path_Effect(path_effect_test test) const override {
        for (const auto& one : objects)
            if (!one->removed && test(*one))
                return one.get();
        return nullptr;
    }
    void add_path_effect(std::unique_ptr<path_effect> which, bool, int) override {
        which->myParent = this;
        objects.push_back(std::move(which));
    }
    void remove_path_effect(path_effect& which) override { which.removed = true; }
    void remove_all_path_effect() override { objects.clear(); }
    point getGlobal(point onMap) const override { return onMap; }
    int is_AirLocked() const override { return 0; }
    void set_AirLocked(int) override {}
    void remove_Weather() override {}

    std::vector<std::unique_ptr<path_effect>> objects;

private:
    void turns(const critter_list& side, const critter_list& others, bool isTower) {
        const critter_list now = side;
        for (critter* who : now) {
            static_cast<gameObj*>(who)->run();
            who->checkEnemy(others);
            who->advance();
            for (std::size_t i = 0; i < objects.size() && who->inPlay && who->alive; ++i) {
                path_effect& one = *objects[i];
                if (!one.removed && (isTower ? one.affectTower : !one.affectTowerOnly) && one.isCollision(*who))
                    one.onCollision(*who);
            }
        }
    }
};
