// The fullest wave of the campaign at speed 4, with the real species, pictures and attacks: a hundred minions on their
// lanes, a boss and six critters who never fall. What counts is the time of a picture, the battle included: two
// pictures a tick, as on a display with 60 a second.

#include "campaign/level_utility.h"
#include "catalogue/finder_critter_info.h"
#include "catalogue/finder_graphic.h"
#include "front/view.h"
#include "level/test_level.h"

#include <chrono>

#include <benchmark/benchmark.h>

namespace {

struct release {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
    void operator()(SDL_Renderer* renderer) const { SDL_DestroyRenderer(renderer); }
};

struct fullest_Wave : test_level {
    fullest_Wave() : test_level(5) {
        utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
        utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
        for (const int species : {6, 9, 3, 25, 18, 65}) {
            profile_critter& owned = add_Party(species, 60);
            utilities::CRITTER_INFO_UTILITY->get_Critter_Info(owned, {.abilities = true, .nameCost = true});
            const std::vector<int> known = utilities::CRITTER_INFO_UTILITY->relearn_Moves(owned);
            for (std::size_t slot = 0; slot < 4 && slot < known.size(); ++slot)
                owned.get_Move(static_cast<int>(slot) + 1) = known[known.size() - 1 - slot];
        }
        story.currentPlayingLevel = 16;
        auto made = levelUtility::get_Level(root.get());
        played = made.get();
        change_Screen(*root, std::move(made));
    }

    /// One tick of the game; the party is kept alive and on the field.
    void tick() {
        game.tick();
        if (played->get_Popup())
            return;
        played->change_Speed(4);
        int spot = 0;
        for (critter_Tower* who : played->get_Tower_List()) {
            ++spot;
            if (!who->alive)
                who->revive(1);
            if (!who->inPlay)
                played->put_In_Spot(*who, *played->get_Spot_By_Num(spot));
        }
    }

    screen_Level* played;
};

void wave_Pictures(benchmark::State& state) {
    account::SHOW_BATTLE_TEXT = true;
    const std::unique_ptr<SDL_Surface, release> surface(
        SDL_CreateRGBSurfaceWithFormat(0, 800, 480, 32, SDL_PIXELFORMAT_XRGB8888));
    const std::unique_ptr<SDL_Renderer, release> renderer(SDL_CreateSoftwareRenderer(surface.get()));
    stage_view view(renderer.get());
    fullest_Wave battle;
    // The map is drawn when the level opens.
    while (battle.played->get_Enemy_List().size() < 20)
        battle.tick();
    view.draw(battle.game.root, {}, 0, 1);
    double slowest = 0, slowestRules = 0;
    std::uint32_t ticks = 0;
    std::size_t most = 0;
    for (auto _ : state) {
        const auto begun = std::chrono::steady_clock::now();
        battle.tick();
        note_Places(battle.game.root, ++ticks);
        const auto first = std::chrono::steady_clock::now();
        for (const double between : {0.5, 1.0}) {
            view.draw(battle.game.root, {}, ticks, between);
            SDL_RenderFlush(renderer.get());
        }
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begun;
        const std::chrono::duration<double, std::milli> rules = first - begun;
        slowest = std::max(slowest, took.count());
        slowestRules = std::max(slowestRules, rules.count());
        most = std::max(most, battle.played->get_Enemy_List().size());
    }
    state.counters["pictures/s"] =
        benchmark::Counter(2 * static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
    state.counters["slowest tick ms"] = slowest;
    state.counters["of it rules ms"] = slowestRules;
    state.counters["enemies"] = static_cast<double>(most);
}
BENCHMARK(wave_Pictures)->Iterations(240)->Unit(benchmark::kMillisecond);

} // namespace
