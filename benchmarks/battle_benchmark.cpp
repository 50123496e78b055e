#include "level/test_level.h"

#include <cstdlib>
#include <new>

#include <benchmark/benchmark.h>

namespace {
long allocations = 0;
}

// Inline, the two halves look like a free() of what malloc() has not made.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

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

/// So many enemies walk to and fro past twelve placed critters, which reach most of the path. Nobody falls.
struct long_Battle : test_level {
    explicit long_Battle(int number, int attack) : test_level(7) {
        start();
        for (int i = 0; i < number; ++i) {
            auto record = new_Record(25, 5);
            record->runAway = false;
            record->canAttackTowers = true;
            record->move1 = attack;
            enemies.push_back(&harden(add_Enemy(std::move(record))));
            run(1);
        }
        // The party, and as many friends.
        for (int i = 0; i < 6; ++i) {
            placed.push_back(&harden(place(25, 5, 1 + i, attack)));
            auto record = new_Record(25, 5);
            record->move1 = attack;
            placed.push_back(&harden(*screen->myBattle.add_Friendly_Critter(std::move(record), 8 + i)));
        }
        // Lasting ones: half on the critters, half on the field.
        for (int i = 0; i < 30; ++i) {
            critter& who = *enemies[static_cast<std::size_t>(i)];
            who.add_Effect(std::make_unique<effects_Color_Change>(who, 0xFF0000, 0.5, true));
            auto object = std::make_unique<path_effect>(screen->myBattle, plain_Graphics::make(), -1, placed.front());
            object->x = 10 * i;
            object->affectTower = true;
            screen->myBattle.add_path_effect(std::move(object));
        }
    }

    static critter& harden(critter& who) {
        who.life = who.totalLife = 2000000000;
        return who;
    }

    critter_list enemies;
    critter_list placed;
};

void measure(benchmark::State& state, long_Battle& battle) {
    constexpr int updates = 4;
    battle.screen->change_Speed(updates);
    battle.run(100);
    const long before = allocations;
    for (auto _ : state)
        battle.game.tick();
    const auto done = static_cast<double>(state.iterations()) * updates;
    state.counters["updates/s"] = benchmark::Counter(done, benchmark::Counter::kIsRate);
    state.counters["allocations"] = static_cast<double>(allocations - before) / done;
}

/// Everybody looks for targets in every update and finds none: the dearest update in which nothing happens.
void battle_Search(benchmark::State& state) {
    long_Battle battle(static_cast<int>(state.range(0)), 1);
    for (critter* who : battle.placed)
        who->y = 100000;
    measure(state, battle);
}
void battle_Fight(benchmark::State& state) {
    long_Battle battle(static_cast<int>(state.range(0)), 1);
    measure(state, battle);
}
BENCHMARK(battle_Search)->Arg(100)->Arg(400);
BENCHMARK(battle_Fight)->Arg(100)->Arg(400);

} // namespace
