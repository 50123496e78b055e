/*
 * Builds a map from named clips and hands it to init_Map, so that tests can put critters on
 * numbered spots, with candies and paths around them.
 */
#pragma once

#include "practice.h"

#include <string>

/// A field with spots, candies and three paths.
class arena : public practice {
public:
    arena() : practice(7) {
        const auto put = [&](const std::string& name, double x, double y) {
            clip& place = ground.add_Child(std::make_unique<clip>());
            place.name = name;
            place.x = x;
            place.y = y;
        };
        put("spot_1", -145, -140);
        put("spot_2", 145, 140);
        put("spot_3", -145, 140);
        put("spot_4", 145, -140);
        put("spot_5", 400, 0);
        for (int i = 0; i < 3; ++i)
            put("candy_" + std::to_string(i + 1), 40.0 * i, 300);
        for (int path = 1; path <= 3; ++path) {
            // For example, path 2 with i = 1 gives "w2_1_front_back" at x = 600 - 600 = 0 and y =
            // 200.
            for (int i = 0; i < 3; ++i)
                put("w" + std::to_string(path) + "_" + std::to_string(i) + "_front_back", 300.0 * path - 600,
                    200.0 * i);
        }
        init_Map(ground, front, 3);
    }

    /// With the clips of its own map.
    void run() override {
        ground.advance();
        practice::run();
    }
    using practice::run;

    critter& place(int spotNumber) {
        // The number is taken before the critter joins the list, so the first one gets 1.
        critter_Tower& who = battle::add_Tower(new_Record(), static_cast<int>(towerList.size()) + 1);
        who.myProfile.yourCritter = true;
        move_To_Spot(who, spotNumber);
        return who;
    }

private:
    clip ground;
    clip front;
};
