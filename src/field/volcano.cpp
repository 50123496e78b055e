/*
 * Counts down between eruptions and drops lava on a few places of the field. run calls erupt when
 * the countdown is over, and erupt hands one falling_lava object per place to myParent. The harm
 * is done later, by the touch of that object, not by the eruption.
 */
#include "field/volcano.h"

#include "battle/critter.h"
#include "battle/effects.h"
#include "field/field_object.h"
#include "shell/rndm.h"

#include <algorithm>

namespace {

constexpr int timeBetween = 500;
constexpr int mostSpots = 10;
constexpr int eruptionsForMore = 7;
/// The frames in which the lava is on the ground and burns.
constexpr int firstHot = 90;
constexpr int lastHot = 95;

// Coordinates must match exactly, and whoever has no currentSpot never counts, wherever its x and
// y are.
bool stands_On(const critter& who, point spot) {
    return who.currentSpot && who.x == spot.x && who.y == spot.y;
}

/// Lava on its way down to a spot. It belongs to nobody.
constexpr object_row falling_lava{.clip = "do_lava_fall",
                                  .way = course::lies,
                                  .from = firstHot - 1,
                                  .until = lastHot - 1,
                                  .lasts = 0,
                                  .loops = false,
                                  .touch = [](path_effect_object& me, critter& who) {
                                      if (stands_On(who, {me.x, me.y}))
                                          who.take_Damage(nullptr, who.totalLife / 2, nullptr, 1);
                                  }};

} // namespace

bool path_effect_volcano::run() {
    // The test sees the old value: from 100 the first eruption comes at the 101st call, and after
    // a reset to 500 the next comes 501 calls later.
    if (cooldown-- <= 0) {
        erupt();
        cooldown = timeBetween;
    }
    return true;
}

void path_effect_volcano::erupt() {
    // The seventh eruption already strikes one more: six strike 3, the seventh to thirteenth 4,
    // the fourteenth 5.
    if (spots < mostSpots && ++eruptions == eruptionsForMore) {
        eruptions = 0;
        ++spots;
    }
    std::vector<point> left = myLevel.get_Spot_Places();
    const auto strike = [&](std::size_t which) {
        auto rock = std::make_unique<path_effect_object>(falling_lava, myLevel, nullptr, nullptr, left[which]);
        rock->x = left[which].x;
        rock->y = left[which].y;
        rock->duration += 2;
        myParent->add_path_effect(std::move(rock));
        // Comes after the last use of left[which]; an entry once struck cannot be drawn again in
        // this eruption.
        left.erase(left.begin() + static_cast<std::ptrdiff_t>(which));
    };

    critter_list targets = myLevel.get_Friendly_List();
    std::erase_if(targets, [](const critter* who) { return !who->is_There(); });
    int strikes = spots;
    if (!targets.empty()) {
        const critter& who = *Rndm::one_Of(targets);
        const auto under = std::ranges::find_if(left, [&](point spot) { return stands_On(who, spot); });
        // When the chosen one stands on none of the places, no strike is aimed and all of them are
        // random.
        if (under != left.end()) {
            strike(static_cast<std::size_t>(under - left.begin()));
            --strikes;
        }
    }
    for (; strikes > 0 && !left.empty(); --strikes)
        strike(static_cast<std::size_t>(Rndm::integer(0, static_cast<int>(left.size()))));
}
