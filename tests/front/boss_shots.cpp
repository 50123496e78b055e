// Draws what a scripted attack looks like in a story level, at the zoom in which that opens:
// boss_shots NUMBER LEVEL SPECIES ROAD SIZE FOLDER UPDATE...
// SPECIES uses it at the start of the map's ROAD ("p", "1" ...), so many times its size, with half of its life. Six
// critters of the player stand next to it. Each UPDATE becomes FOLDER/NUMBER_UPDATE.png. boss_play says what happens
// when.

#include "battle/finder_graphic.h"
#include "campaign/level_utility.h"
#include "catalogue/utilities.h"
#include "front/view.h"
#include "level/test_level.h"
#include "records/finder_critter_info.h"
#include "workshop/show.h"

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <set>

namespace {

struct studio : test_level {
    explicit studio(int number) {
        utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
        utilities::GRAPHIC_UTILITY = std::make_unique<finder_Graphic>();
        for (const int species : {4, 7, 16, 25, 74, 92})
            add_Party(species, 60);
        story.currentPlayingLevel = number;
        auto made = levelUtility::get_Level(root.get());
        played = made.get();
        change_Screen(*root, std::move(made));
        while (played->get_Popup())
            game.tick();
        // Nobody else comes.
        played->get_Wave()->destroy_Wave();
    }

    critter* add_Boss(int species, int attack, const std::string& road, double size) {
        auto record = std::make_unique<profile_critter>();
        record->num = species;
        record->set_Level(60);
        record->move1 = attack;
        record->moveSelected = 1;
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*record, {.abilities = true, .nameCost = true});
        record->canAttackTowers = record->stayInPlace = true;
        critter* boss = played->myBattle.add_Enemy_Critter(std::move(record), size, road);
        if (boss)
            boss->life /= 2;
        return boss;
    }

    void place_Party(const critter& boss) {
        battle& field = played->myBattle;
        std::vector<spot*> spots;
        for (const auto& one : field.get_Spot_List())
            spots.push_back(one.get());
        std::ranges::sort(spots, {},
                          [&boss](const spot* one) { return std::hypot(one->gfx.x - boss.x, one->gfx.y - boss.y); });
        auto next = spots.begin();
        for (critter_Tower* who : field.get_Tower_List()) {
            who->totalLife = who->life = 100000;
            while (next != spots.end() && !field.put_In_Spot(*who, **next++)) {
            }
        }
    }

    void draw(const std::string& file) { write_Shot(game.root, {0, 0, stage::width, stage::height}, 1, file, 0); }

    screen_Level* played;
};

} // namespace

int main(int count, char** words) {
    if (count < 8) {
        std::puts("boss_shots NUMBER LEVEL SPECIES ROAD SIZE FOLDER UPDATE...   draws a scripted attack in its level");
        return 1;
    }
    studio level(std::atoi(words[2]));
    const critter* boss = level.add_Boss(std::atoi(words[3]), std::atoi(words[1]), words[4], std::atof(words[5]));
    if (!boss) {
        std::printf("the map has no road \"%s\"\n", words[4]);
        return 1;
    }
    level.place_Party(*boss);
    std::filesystem::create_directories(words[6]);
    std::set<int> updates;
    for (int i = 7; i < count; ++i)
        updates.insert(std::atoi(words[i]));
    for (int now = 1; now <= *updates.rbegin(); ++now) {
        level.game.tick();
        note_Places(level.game.root, level.game.get_Tick());
        if (updates.contains(now))
            level.draw(std::string(words[6]) + "/" + words[1] + "_" + std::to_string(now) + ".png");
    }
}
