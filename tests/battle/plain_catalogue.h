/*
 * Replaces the graphics and critter catalogues with fixed answers, so that battles can be built
 * without real art or species data. Whatever picture is asked for, the arguments are ignored and a
 * new clip of the same shape comes back, which keeps sizes and hits predictable.
 */
#pragma once

#include "catalogue/utilities.h"
#include "platform/art.h"
#include "records/profile_critter.h"

#include <memory>
#include <string>
#include <vector>

/// A body of 40 x 40 pixels in place of a picture, and base stats of 100 for every species.
struct plain_Graphics : _graphic_utility {
    // Builds new art on each call, so no two pictures share it. The body is centred on the origin
    // and reaches 20 pixels each way.
    static std::unique_ptr<clip> make() {
        auto art = std::make_shared<clip_art>();
        art->frames = 65;
        art->labels = {{1, "front"}, {18, "left"}, {34, "back"}, {50, "right"}};
        art->bodies = {{1, {-20, -20, 40, 40}}};
        return std::make_unique<clip>(art);
    }
    std::unique_ptr<clip> get_UI_Critter_Graphic(double, double, int, int, bool, const profile_critter*) override {
        return make();
    }
    std::unique_ptr<clip> get_Critter_Graphic(const critter&) override { return make(); }
    std::unique_ptr<clip> get_Player_Graphic(int, const std::string&, int) override { return make(); }
    std::unique_ptr<clip> get_Graphic_By_Num(int, const clip*, int, const profile_critter*) override { return make(); }
};

struct plain_Catalogue : _critter_utility {
    // Writes just base_HP into the profile; the empty list means no learned attacks.
    std::vector<learned_attack> get_Critter_Info(profile_critter& who, const critter_info_needs&) override {
        who.base_HP = 60;
        return {};
    }
    bool check_If_Critter_Has_Move(int, const profile_critter&) override { return false; }
    std::vector<int> relearn_Moves(const profile_critter&) override { return {}; }
    int get_Move_Level(const profile_critter&) override { return 0; }
    int get_Gender(double) override { return 1; }
};
