// A level at game speed 4 with the fullest wave of its kind and with a crowd of 400, drawn 60 times a second, and what
// rests in a window of the largest size. The time of one picture, with its share of the battle, has to stay below 16.7
// ms on one core.

#include "battle/critter_tower.h"
#include "campaign/level_utility.h"
#include "catalogue/utilities.h"
#include "front/sdl_ptr.h"
#include "front/view.h"
#include "level/screen_level.h"
#include "platform/own_folder.h"
#include "records/account.h"
#include "records/profile_critter.h"
#include "root/assets.h"
#include "root/main.h"
#include "shell/messages.h"
#include "shell/rndm.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <vector>

#include <benchmark/benchmark.h>

namespace {

std::unique_ptr<profile_critter> make_Critter(int species, int level, int attack) {
    auto record = std::make_unique<profile_critter>();
    record->num = species;
    record->set_Level(level);
    record->move1 = attack;
    return record;
}

/// The game from the title on, drawn without a graphics card.
class shown_Game {
public:
    explicit shown_Game(int enlarged)
        : scale(enlarged), surface(SDL_CreateRGBSurfaceWithFormat(0, stage::width * enlarged, stage::height * enlarged,
                                                                  32, SDL_PIXELFORMAT_XRGB8888)) {
        open_Assets(find_Own_Folder("assets"));
        game.root.add_Child(root);
        game.listener = &root;
        root.init();
    }

    /// Two pictures a tick, as on a display with 60 a second.
    void draw(int frame) {
        if (frame % 2 == 0) {
            game.tick();
            note_Places(game.root, game.get_Tick());
        }
        view.draw(game.root, {scale, 0, 0, scale, 0, 0}, game.get_Tick(), frame % 2 / 2.0);
        SDL_RenderFlush(renderer.get());
    }

    stage game;
    class main root;

private:
    double scale;
    sdl_ptr<SDL_Surface> surface;
    sdl_ptr<SDL_Renderer> renderer{SDL_CreateSoftwareRenderer(surface.get())};
    stage_view view{renderer.get()};
};

/// Training level 1 with six critters on their spots.
class crowded_Level {
public:
    explicit crowded_Level(int enlarged) : shown(enlarged) {
        account::playerProfile = &story;
        story.currentVersion = 1;
        story.currentPlayingLevel = 1;
        story.playingTrainingLevel = true;
        constexpr int party[] = {1, 4, 7, 25, 60, 16};
        for (std::size_t i = 0; i < story.partyList.size(); ++i)
            story.partyList[i] = &story.add_Critter(make_Critter(party[i], 12, 33));
        Rndm::seed(7);
        change_Screen(shown.root, get_Level_Screen(shown.root));
        level = dynamic_cast<screen_Level*>(shown.root.get_Screen());
        while (level->get_Popup())
            shown.game.tick();
        for (std::size_t i = 0; i < level->myBattle.get_Tower_List().size(); ++i)
            level->myBattle.put_In_Spot(*level->myBattle.get_Tower_List()[i], *level->myBattle.get_Spot_List()[i]);
        level->change_Speed(4);
    }
    ~crowded_Level() { account::playerProfile = nullptr; }

    void draw(int frame) { shown.draw(frame); }

    /// Keeps that many enemies on the way, each from a point of its own.
    void fill_Up(int crowd) {
        const int points = static_cast<int>(level->myBattle.get_Walk_Points("p").size());
        for (int i = static_cast<int>(level->myBattle.get_Enemy_List().size()); i < crowd; ++i) {
            auto record = make_Critter(19, 10, 1);
            utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*record, {.abilities = true, .nameCost = true});
            record->base_HP *= 10;
            record->speed = 20 + i % 17;
            record->ignoreCandy = true;
            record->runAway = false;
            level->add_Enemy_Critter(std::move(record), 1, "p", i % points);
        }
    }

private:
    profile_story story{1};
    shown_Game shown;
    screen_Level* level;
};

/// The middle and the slowest hundredth of many pictures.
template <class preparation, class action>
void measure(benchmark::State& state, preparation prepare, action draw) {
    std::vector<double> times;
    for (auto _ : state) {
        prepare();
        const auto start = std::chrono::steady_clock::now();
        draw();
        times.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        state.SetIterationTime(times.back());
    }
    std::ranges::sort(times);
    state.counters["middle_ms"] = 1000 * times[times.size() / 2];
    state.counters["slowest_of_100_ms"] = 1000 * times[times.size() * 99 / 100];
}

void Title(benchmark::State& state) {
    shown_Game played(static_cast<int>(state.range(0)));
    int frame = 0;
    for (; frame < 200; ++frame)
        played.draw(frame);
    measure(
        state, [] {}, [&] { played.draw(frame++); });
}
BENCHMARK(Title)->ArgName("enlarged")->Arg(1)->Arg(4)->Iterations(600)->UseManualTime()->Unit(benchmark::kMillisecond);

void Level(benchmark::State& state) {
    const int crowd = static_cast<int>(state.range(0));
    crowded_Level played(static_cast<int>(state.range(1)));
    int frame = 0;
    for (; frame < 200; ++frame) {
        played.fill_Up(crowd);
        played.draw(frame);
    }
    measure(
        state, [&] { played.fill_Up(crowd); }, [&] { played.draw(frame++); });
}
BENCHMARK(Level)
    ->ArgNames({"enemies", "enlarged"})
    ->Args({25, 1})
    ->Args({100, 1})
    ->Args({400, 1})
    ->Args({0, 4})
    ->Args({25, 4})
    ->Iterations(600)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
