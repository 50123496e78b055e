/*
 * Counts the enemies whose position lies strictly inside the stage and writes a picture when a
 * level number reaches a new maximum.
 */
#include "album.h"

#include "battle/critter.h"
#include "level/screen_level.h"
#include "platform/stage.h"
#include "workshop/show.h"

#include <algorithm>

void album::look(const stage& game, const screen_Level& level, int number) {
    const auto count = std::ranges::count_if(level.myBattle.get_Enemy_List(), [&](const critter* foe) {
        const point at = level.myBattle.getGlobal({foe->x, foe->y});
        return at.x > 0 && at.x < stage::width && at.y > 0 && at.y < stage::height;
    });
    const int full = static_cast<int>(count);
    // A number not seen before starts at 0, so an empty field gives no picture.
    int& most = fullest[number];
    if (full <= most)
        return;
    most = full;
    write_Shot(game.root, {0, 0, stage::width, stage::height}, 2,
               folder / (std::to_string(career) + "_" + std::to_string(number) + ".png"), 0);
}
