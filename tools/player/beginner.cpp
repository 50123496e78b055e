#include "beginner.h"

#include "battle/effects.h"
#include "shell/rndm.h"

#include <cmath>

void beginner::look() {
    if (!level->is_Level_Playing())
        return;
    foes = level->myBattle.get_Enemy_List();
    if (story.currentPlayingLevel >= 2 || story.get_Level_Completed() >= 1)
        throw_Ball();
    if (level->get_Popup())
        return;
    lastProgress = out.updates;
    for (critter_Tower* who : get_Ready()) {
        if (!who->inPlay)
            place(*who);
    }
}

void beginner::throw_Ball() {
    const auto tired = std::ranges::find_if(foes, [](const critter* foe) {
        return foe->alive && foe->inPlay && foe->weakened && foe->myProfile.canCapture;
    });
    if (tired == foes.end())
        return;
    ++out.catches;
    level->capture_Critter(**tired);
}

void beginner::dodge() {
    if (story.get_Level_Completed() < 2)
        return;
    for (critter_Tower* who : get_Ready()) {
        if (who->find_Effect<effects>("lockName"))
            ringed.insert(who);
        else if (ringed.erase(who) > 0 && who->inPlay)
            place(*who);
    }
}

void beginner::place(critter_Tower& who) {
    if (distances.empty()) {
        for (const auto& one : level->myBattle.get_Spot_List()) {
            double& nearest = distances.try_emplace(one.get(), 1e9).first->second;
            for (const walk_points& road : get_Roads()) {
                for (std::size_t i = 0; i + 1 < road.size(); ++i) {
                    for (double t = 0; t <= 1; t += 0.05)
                        nearest = std::min(nearest, std::hypot(std::lerp(road[i].x, road[i + 1].x, t) - one->gfx.x,
                                                               std::lerp(road[i].y, road[i + 1].y, t) - one->gfx.y));
                }
            }
        }
    }
    // The eye does not measure.
    spot* best = nullptr;
    double least = 1e12;
    for (const auto& one : level->myBattle.get_Spot_List()) {
        const double seen = distances[one.get()] * Rndm::Float(0.8, 1.2);
        if (!one->is_Full() && one->check_Limited(who.myProfile) && seen < least) {
            least = seen;
            best = one.get();
        }
    }
    if (best && level->myBattle.put_In_Spot(who, *best))
        ++out.moves;
}
