#include "attacks/attack_utility.h"
#include "battle/test_field.h"
#include "effects/conditions.h"
#include "effects/field_projectile.h"
#include "effects/weather.h"
#include "records/account.h"

#include <cstdlib>
#include <new>

#include <benchmark/benchmark.h>

namespace {
long allocations = 0;
}

void* operator new(std::size_t size) {
    ++allocations;
    if (void* made = std::malloc(size))
        return made;
    throw std::bad_alloc();
}
void operator delete(void* what) noexcept {
    std::free(what);
}
void operator delete(void* what, std::size_t) noexcept {
    std::free(what);
}

namespace {

/// So many enemies walk to and fro past twelve placed critters, which can reach most of the path. Nobody falls.
struct long_Battle : test_field {
    explicit long_Battle(int number) : test_field(7) {
        constexpr int party = 12;
        constexpr int tough = 2000000000;
        for (int i = 0; i < number; ++i) {
            profile_critter& record = new_Record();
            record.runAway = false;
            record.canAttackTowers = true;
            critter& enemy = add_Enemy(record);
            enemy.x = i * 7 % 300;
            enemy.life = enemy.totalLife = tough;
        }
        for (int i = 0; i < party; ++i) {
            critter& placed = add_Tower(i * 25, 60);
            placed.life = placed.totalLife = tough;
        }
        // Lasting ones: half on the critters, half on the field.
        for (int i = 0; i < 30; ++i) {
            critter& who = *enemies[static_cast<std::size_t>(i)];
            who.add_Effect(std::make_unique<effects_Color_Change>(who, 0xFF0000, 0.5, true));
            auto object = std::make_unique<path_effect>(*this, plain_Graphics::make(), -1, friends.front());
            object->x = i * 10;
            object->affectTower = true;
            add_path_effect(std::move(object), false, -1);
        }
    }

    /// Everybody fights with a real attack.
    void arm_All() {
        for (critter* who : get_Everybody_List()) {
            who->attack1 = who->myAttack = attack_Utility::get_Attack(1, who);
            who->myCooldown = who->myAttack->myCooldown = 0;
        }
    }
    /// Everybody looks for targets in every update and finds none: the dearest update in which nothing happens.
    void search_All() {
        for (critter* placed : friends)
            placed->y = 100000;
        for (critter* who : get_Everybody_List())
            arm(*who);
    }
};

void measure(benchmark::State& state, void (long_Battle::*prepare)()) {
    account::SHOW_BATTLE_TEXT = false;
    long_Battle battle(static_cast<int>(state.range(0)));
    (battle.*prepare)();
    battle.playsClips = false;
    battle.run(500);
    const long before = allocations;
    for (auto _ : state) {
        battle.run_Update();
        battle.sounds.clear();
    }
    state.counters["updates/s"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
}

void battle_Search(benchmark::State& state) {
    measure(state, &long_Battle::search_All);
}
void battle_Fight(benchmark::State& state) {
    measure(state, &long_Battle::arm_All);
}
BENCHMARK(battle_Search)->Arg(100)->Arg(400);
BENCHMARK(battle_Fight)->Arg(100)->Arg(400);

} // namespace
