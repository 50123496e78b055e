/*
 * Ties each value that may change between two saves to its mark, its log code, its column and the
 * member that holds it. The four moves share one mark and one code, so the mark alone cannot tell
 * which of them changed.
 */
#include "records/saved_critter.h"

std::span<const saved_value> saved_critter::get_Values() {
    using need = critter_save_info;
    using who = profile_critter;
    // A text stands in the fifth place, so its row has to fill the fourth with nullptr. EXTRA_1
    // and EXTRA_2 have neither column nor member.
    static constexpr saved_value values[] = {
        {&need::needExp, EXP, "experience", &who::experience},
        {&need::needLevel, LEVEL_UP, "level", &who::level},
        {&need::needMoves, MOVES, "move1", &who::move1},
        {&need::needMoves, MOVES, "move2", &who::move2},
        {&need::needMoves, MOVES, "move3", &who::move3},
        {&need::needMoves, MOVES, "move4", &who::move4},
        {&need::needItem, ITEM, "item", &who::myHeldItem},
        {&need::needEvolve, EVOLVED, "num", &who::num},
        {&need::needTrade, TRADE, "num", &who::num},
        {&need::needNickname, NICKNAME, "nickname", nullptr, &who::nickname},
        {&need::posChange, POS, "pos", &who::pos},
        {&need::needTag, TAG, "tag", nullptr, &who::myTag},
        {&need::needMoveSelected, MOVE_SELECTED, "move_selected", &who::moveSelected},
        {&need::needAbility, ABILITY_SELECTED, "ability_selected", &who::abilitySelected},
        // These two say nothing yet.
        {&need::needExtra1, EXTRA_1},
        {&need::needExtra2, EXTRA_2},
        {&need::needTarget, TARGETING, "targeting", &who::targetingType},
    };
    // The array is static, so the span stays valid after the return.
    return values;
}
