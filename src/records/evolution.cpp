#include "catalogue/utilities.h"
#include "records/profile_critter.h"

namespace {

/// Where a line does not go on to the next number. Of the rows of one species the first whose item fits counts; a
/// species with item rows alone stays as it is with any other item.
struct branch {
    int from;
    int to;
    /// The evolution item that it takes, 0 for none at all.
    int stone = 0;
};

constexpr branch branches[] = {
    {133, 136, 18}, {133, 134, 19}, {133, 135, 20}, {133, 471, 47}, {133, 470, 22}, {133, 700, 4},  {433, 358},
    {44, 45, 22},   {44, 182, 27},  {200, 429},     {299, 476},     {82, 462},      {458, 226},     {298, 183},
    {360, 202},     {446, 143},     {439, 122},     {440, 113},     {406, 315},     {438, 185},     {215, 461},
    {207, 472},     {174, 39},      {198, 430},     {176, 468},     {315, 407},     {42, 169},      {172, 25},
    {238, 124},     {239, 125},     {240, 126},     {173, 35},      {113, 242},     {108, 463},     {221, 473},
    {193, 469},     {114, 465},     {190, 424},     {361, 478, 26}, {361, 362},     {281, 475, 26}, {281, 282},
    {412, 413, 18}, {412, 414, 26}, {265, 266, 18}, {265, 268, 26},
};

} // namespace

int profile_critter::get_Evolution() const {
    if (num == 133 && whichStone == 17)
        return evolvedDay ? 196 : 197;
    if (num == 236)
        return mod_Attack > mod_Defense ? 106 : mod_Attack < mod_Defense ? 107 : 237;
    bool isBranched = false;
    for (const branch& b : branches) {
        if (b.from != num)
            continue;
        isBranched = true;
        if (b.stone == 0 || b.stone == whichStone)
            return b.to;
    }
    return isBranched ? num : num + 1;
}

void profile_critter::evolve() {
    const int next = get_Evolution();
    // Whoever has another's shape has its name as well.
    if (transformed && utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*this, {.nameCost = true});
    // A critter without a name of its own takes that of its new species.
    if (nickname == name)
        nickname.clear();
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
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*this, {.abilities = true, .nameCost = true});
}
