/*
 * Turns a list of enemies into the order in which an attack tries them. get_Near_Targets drops
 * those who cannot be reached, then filter sorts and shifts the rest. Each later step outranks the
 * earlier ones, which only settle its ties: first stat stages, then the player's command, then
 * abilities that pull attacks, and last whoever draws attention. This works because the sorting
 * keeps equal ones in their order.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/critter.h"
#include "battle/movement.h"
#include "records/profile_critter.h"

#include <algorithm>

namespace {
/// What the player can tell a critter to aim at first. The numbers are saved.
enum targeting : int {
    FASTEST = 2,
    SLOWEST = 3,
    LEAST_LIFE = 4,
    MOST_LIFE = 5,
    MOST_EFFECTIVE = 6,
    NOT_WEAKENED = 7,
    CANDY_FIRST = 8,
    CANDY_LAST = 9,
};

/// Puts the lowest value first; equal ones keep their order.
template <class measure>
void sort_By(critter_list& list, measure value) {
    struct entry {
        double key;
        std::size_t place;
        critter* who;
    };
    // Kept, so that a critter that finds nobody to hit costs no memory. Whoever sorts meanwhile takes another one.
    static std::vector<entry> kept;
    std::vector<entry> sorted = std::move(kept);
    sorted.clear();
    for (std::size_t i = 0; i < list.size(); ++i)
        sorted.push_back({static_cast<double>(value(*list[i])), i, list[i]});
    // std::ranges::sort may swap equal entries, so the former place decides between equal keys.
    std::ranges::sort(sorted, [](const entry& a, const entry& b) {
        return a.key < b.key || (!(b.key < a.key) && a.place < b.place);
    });
    std::ranges::transform(sorted, list.begin(), &entry::who);
    kept = std::move(sorted);
}

/// Moves everybody for whom the test holds to the front, one after another: the last one ends up first.
template <class condition>
void move_To_Front(critter_list& list, condition test) {
    // From A, B, C, D with a match on B and D, B goes first and then D: D, B, A, C. The rotation
    // touches nothing beyond i, so nobody is skipped or tested twice.
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (test(*list[i]))
            std::rotate(list.begin(), list.begin() + static_cast<std::ptrdiff_t>(i),
                        list.begin() + static_cast<std::ptrdiff_t>(i) + 1);
    }
}
} // namespace

void critter::get_Near_Targets(critter_list& list) const {
    const bool everywhere = myAttack && myAttack->ignoreRange;
    const rect range = get_Range();
    // True removes. cantSelect outweighs everything else. Whoever is out of range stays only with
    // canHitMeFromAnyRange, and if it lists spots, only when the attacker stands on one of them.
    std::erase_if(list, [&](const critter* who) {
        if (who->myProfile.cantSelect > 0)
            return true;
        if (who->myGfx && who != this && (everywhere || range.overlaps(who->get_Body())))
            return false;
        const std::vector<int>& spots = who->myProfile.canHitMeFromAnyRangeInTheseSpots;
        return !who->myProfile.canHitMeFromAnyRange ||
               (!spots.empty() && std::ranges::find(spots, myLevel.get_Spot_Number(*this)) == spots.end());
    });
}

void critter::filter(critter_list& list) {
    if (!myAttack || list.empty())
        return;
    if (const battle_stat which = myAttack->stack_Per_Target(); which != NO_STAT) {
        // A raising attack starts with the lowest stage, a lowering one with the highest: stages
        // -2, 0 and 3 get the keys 2, 0 and -3, so the 3 comes first.
        const int sign = myAttack->positive_Stack() ? 1 : -1;
        sort_By(list, [&](const critter& who) { return sign * who.get_Stage(which); });
    }
    filter_By_Command(list);
    if (myAttack->soundBased)
        std::erase_if(list,
                      [&](critter* who) { return who->ask(is_Soundproof, {.other = this, .with = myAttack.get()}); });
    move_To_Front(list, [&](critter& who) {
        return who.ask(on_Filter_Me_To_Top, {.other = this, .with = myAttack.get(), .what = myAttack->get_Move_Type()});
    });
    move_To_Front(list, [](const critter& who) { return who.find_Effect<effects_Jump>("draw_attention") != nullptr; });
}

// A minus sign in a key puts the highest value first. A targetingType without a case leaves the
// order as it is.
void critter::filter_By_Command(critter_list& list) const {
    switch (myProfile.targetingType) {
    case FASTEST:
        return sort_By(list, [](const critter& who) { return -who.get_Effective_Speed(); });
    case SLOWEST:
        return sort_By(list, [](const critter& who) { return who.get_Effective_Speed(); });
    case LEAST_LIFE:
        return sort_By(list, [](const critter& who) { return who.get_Life_Share(); });
    case MOST_LIFE:
        return sort_By(list, [](const critter& who) { return -who.get_Life_Share(); });
    case MOST_EFFECTIVE:
        return sort_By(list, [&](const critter& who) { return -get_Weakness(who); });
    case NOT_WEAKENED:
        // The only command that removes instead of sorting, so it can leave the list empty.
        std::erase_if(list, [](const critter* who) { return who->weakened; });
        return;
    case CANDY_FIRST:
        return sort_By(list, [](const critter& who) { return who.myCandy ? 0 : 1; });
    case CANDY_LAST:
        return sort_By(list, [](const critter& who) { return who.myCandy ? 1 : 0; });
    default:
        return;
    }
}

// Multiplies over the other's types, so factors of 2 and 2 give 4, while 2 and 0.5 cancel out to
// 1. Reads myAttack unchecked; filter has made sure of it.
double critter::get_Weakness(const critter& other) const {
    double product = 1;
    for (const int type : other.myProfile.get_Type_List())
        product *= attack::check_Types(myAttack->get_Move_Type(), type);
    return product;
}
