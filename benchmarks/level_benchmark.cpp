// A level at game speed 4 with the fullest wave of its kind and with a crowd of 400, drawn 60 times a second. The time
// of one picture, with its share of the battle, has to stay below 16.7 ms on one core.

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

/// Training level 1 with six critters on their spots.
class crowded_Level {
public:
    crowded_Level() {
        open_Assets(find_Own_Folder("assets"));
        game.root.add_Child(root);
        game.listener = &root;
        root.init();
        account::playerProfile = &story;
        story.currentVersion = 1;
        story.currentPlayingLevel = 1;
        story.playingTrainingLevel = true;
        constexpr int party[] = {1, 4, 7, 25, 60, 16};
        for (std::size_t i = 0; i < story.partyList.size(); ++i)
            story.partyList[i] = &story.add_Critter(make_Critter(party[i], 12, 33));
        Rndm::seed(7);
        change_Screen(root, get_Level_Screen(root));
        level = dynamic_cast<screen_Level*>(root.get_Screen());
        while (level->get_Popup())
            game.tick();
        for (std::size_t i = 0; i < level->myBattle.get_Tower_List().size(); ++i)
            level->myBattle.put_In_Spot(*level->myBattle.get_Tower_List()[i], *level->myBattle.get_Spot_List()[i]);
        level->change_Speed(4);
    }
    ~crowded_Level() { account::playerProfile = nullptr; }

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

    /// Two pictures a tick, as on a display with 60 a second.
    void draw(int frame) {
        if (frame % 2 == 0) {
            game.tick();
            note_Places(game.root, game.get_Tick());
        }
        view.draw(game.root, {}, game.get_Tick(), frame % 2 / 2.0);
        SDL_RenderFlush(renderer.get());
    }

private:
    sdl_ptr<SDL_Surface> surface{
        SDL_CreateRGBSurfaceWithFormat(0, stage::width, stage::height, 32, SDL_PIXELFORMAT_XRGB8888)};
    sdl_ptr<SDL_Renderer> renderer{SDL_CreateSoftwareRenderer(surface.get())};
    stage_view view{renderer.get()};
    profile_story story{1};
    stage game;
    class main root;
    screen_Level* level;
};

void Level(benchmark::State& state) {
    crowded_Level played;
    const int crowd = static_cast<int>(state.range(0));
    int frame = 0;
    for (; frame < 200; ++frame) {
        played.fill_Up(crowd);
        played.draw(frame);
    }
    std::vector<double> times;
    for (auto _ : state) {
        played.fill_Up(crowd);
        const auto start = std::chrono::steady_clock::now();
        played.draw(frame++);
        times.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        state.SetIterationTime(times.back());
    }
    std::ranges::sort(times);
    state.counters["slowest_of_100_ms"] = 1000 * times[times.size() * 99 / 100];
}
BENCHMARK(Level)->Arg(25)->Arg(100)->Arg(400)->Iterations(600)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
