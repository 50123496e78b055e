/*
 * Decides what a critter becomes and turns its record into the new species. The table holds the
 * species that do not simply become the next number, and get_Ways cuts out the rows of one
 * species. get_Evolution picks a row by what the record has noted, whichStone and evolvedDay, so
 * these must be set before evolve is called. evolve then changes the number and has the critter
 * catalogue fill in the rest.
 */
#include "records/evolution.h"

#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {

constexpr int boys = profile_critter::BOY;
constexpr int girls = profile_critter::GIRL;

// clang-format off
constexpr evolution ways[] = {
    {42, 169},
    {.from = 44, .to = 45, .stone = 22},
    {.from = 44, .to = 182, .stone = 27},
    {82, 462},
    {.from = 108, .to = 463, .knows = 68},
    {113, 242},
    {.from = 114, .to = 465, .knows = 296},
    {.from = 133, .to = 136, .stone = 18},
    {.from = 133, .to = 134, .stone = 19},
    {.from = 133, .to = 135, .stone = 20},
    {.from = 133, .to = 196, .stone = 17, .time = hours::day},
    {.from = 133, .to = 197, .stone = 17, .time = hours::night},
    {.from = 133, .to = 471, .stone = 47},
    {.from = 133, .to = 470, .stone = 22},
    {.from = 133, .to = 700, .stone = 4, .knows = 456},
    {172, 25},
    {173, 35},
    {174, 39},
    {176, 468},
    {.from = 190, .to = 424, .knows = 293},
    {.from = 193, .to = 469, .knows = 296},
    {198, 430},
    {200, 429},
    {.from = 207, .to = 472, .time = hours::night, .holds = 70, .eats = true},
    {.from = 215, .to = 461, .time = hours::night, .holds = 69, .eats = true},
    {.from = 221, .to = 473, .knows = 296},
    {.from = 236, .to = 237, .level = 20, .stage = 4},
    {238, 124},
    {239, 125},
    {240, 126},
    {.from = 265, .to = 266, .stone = 18},
    {.from = 265, .to = 268, .stone = 26},
    {.from = 281, .to = 475, .stone = 26},
    {281, 282},
    {298, 183},
    {299, 476},
    {315, 407},
    {360, 202},
    {.from = 361, .to = 478, .stone = 26},
    {361, 362},
    {.from = 406, .to = 315, .time = hours::day, .holds = 17, .eats = true},
    {.from = 412, .to = 413, .stone = 18, .gender = girls},
    {.from = 412, .to = 414, .stone = 26, .gender = boys},
    {.from = 415, .to = 416, .gender = girls},
    {.from = 433, .to = 358, .time = hours::night, .holds = 17},
    {.from = 438, .to = 185, .knows = 214},
    {.from = 439, .to = 122, .knows = 214},
    {.from = 440, .to = 113, .time = hours::day, .holds = 68, .eats = true},
    {446, 143},
    {.from = 458, .to = 226, .withSpecies = 223},
    {.from = 674, .to = 675, .level = 32, .withType = DARK},
    {.from = 696, .to = 697, .time = hours::day, .level = 39},
    {.from = 698, .to = 699, .time = hours::night, .level = 39},
    {.from = 705, .to = 706, .level = 50, .inRain = true},
};
// clang-format on
static_assert(std::ranges::is_sorted(ways, {}, &evolution::from));

} // namespace

// Both searches rely on the table being sorted by from. Species 44 gets its two rows, to 45 and to
// 182; a species without a row gets an empty span.
std::span<const evolution> get_Ways(int species) {
    return {std::ranges::lower_bound(ways, species, {}, &evolution::from),
            std::ranges::upper_bound(ways, species, {}, &evolution::from)};
}

// For 236 with attack and defence changed equally, the table decides, and its row leads to 237.
int profile_critter::get_Evolution() const {
    // One becomes what it has trained.
    if (num == 236 && mod_Attack != mod_Defense)
        return mod_Attack > mod_Defense ? 106 : 107;
    const std::span<const evolution> all = get_Ways(num);
    if (all.empty())
        return num + 1;
    const hours when = evolvedDay ? hours::day : hours::night;
    // The first fitting row wins, and a row without a stone fits at once, so it has to stand after
    // the stone rows of its species. With stone 26, 281 becomes 475; otherwise it falls through to
    // 282. Species 133 with stone 17 becomes 196 by day and 197 by night.
    const auto way = std::ranges::find_if(all, [&](const evolution& one) {
        return one.stone == 0 || (one.stone == whichStone && (one.time == hours::any || one.time == when));
    });
    // Without the right item it stays as it is.
    return way == all.end() ? num : way->to;
}

void profile_critter::evolve() {
    // Worked out first, while num is still the old species.
    const int next = get_Evolution();
    // Whoever has another's shape has its name as well.
    if (transformed && utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*this, {.nameCost = true});
    // A critter without a name of its own takes that of its new species.
    if (nickname == name)
        nickname.clear();
    // The proof follows the species: 42 with extra 47 becomes 169 with extra 174. The break
    // matters: with shiny 1 and a step from 10 to 11, extra 10 becomes 11, which would match again
    // as 10 + 1 and end as 12.
    for (const int proof : {0, 5, shiny}) {
        if (saveInfo.extra == num + proof) {
            saveInfo.extra = next + proof;
            break;
        }
    }
    num = next;
    saveInfo.needEvolve = true;
    saveInfo.needNickname = true;
    abilitySelected = 0;
    saveInfo.needAbility = true;
    // Has to follow the new num, by which the catalogue looks up the species. It also fills the
    // nickname if that was cleared above.
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*this, {.abilities = true, .nameCost = true});
}
