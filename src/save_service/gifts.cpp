#include "save_service/gifts.h"

#include "attacks/attack_utility.h"
#include "catalogue/constants.h"
#include "catalogue/item_utility.h"
#include "catalogue/last_numbers.h"
#include "items/finder_held_items.h"
#include "items/item_uses.h"
#include "records/finder_critter_info.h"
#include "shell/rndm.h"

#include <algorithm>
#include <array>

#include <sodium.h>

namespace {

/// For whoever has everything: it raises a level.
constexpr int cake = 10;

/// First members of their lines.
constexpr std::array young = {1,   4,   7,   16,  37,  43,  58,  63,  66,  74,  92, 133,
                              147, 152, 155, 158, 179, 246, 252, 255, 258, 280, 304};

/// Whoever gleams like one of these wakes the secret wave of level 2 or 5.
constexpr std::array waking = {ROCK, GROUND, BUG, GRASS, ICE, STEEL};
constexpr int lastWoken = 5;

template <class list>
auto draw(const list& from) {
    return from[randombytes_uniform(static_cast<std::uint32_t>(from.size()))];
}

int draw_Variant(bool mayWake) {
    // Shiny, shadow and the elemental ones; there is none of the type Shadow.
    constexpr int noVariant = 20;
    constexpr int last = 21;
    const int variant = TYPE_SHINY + static_cast<int>(randombytes_uniform(last - 1));
    const bool wakes = std::ranges::find(waking, variant - TYPE_SHADOW) != waking.end();
    return wakes && !mayWake ? TYPE_SHINY : variant == noVariant ? last : variant;
}

} // namespace

int draw_Gift_Item(const std::vector<profile_critter>& friends, const std::set<int>& had) {
    std::array<std::vector<int>, 3> byUse;
    for (int num = ITEM_CRITTERBALL + 1; num <= LAST_ITEM; ++num) {
        if (had.contains(num))
            continue;
        item_use best = can_Be_Used_Up(num) ? item_use::common : item_use::none;
        for (const profile_critter& who : friends)
            best = std::max(best, finder_Held_Items::get_Use(num, who));
        byUse[static_cast<std::size_t>(best)].push_back(num);
    }
    const auto& [useless, common, own] = byUse;
    if (!own.empty() && (common.empty() || randombytes_uniform(2) == 0))
        return draw(own);
    return common.empty() ? cake : draw(common);
}

std::unique_ptr<profile_critter> draw_Gift_Critter(int levelsWon, int firstFriends) {
    constexpr int level = 10;
    auto who = std::make_unique<profile_critter>();
    who->num = levelsWon > 0 && firstFriends < 2 ? firstFriend : draw(young);
    who->shiny = draw_Variant(levelsWon >= lastWoken);
    who->set_Level(level);
    static finder_Critter_Info catalogue;
    Rndm::seed(1 + randombytes_uniform(INT32_MAX - 1));
    catalogue.get_Critter_Info(*who, {.abilities = true, .nameCost = true});
    who->gender = catalogue.get_Gender(who->boyChance);
    // It knows the attacks that it would have learned last.
    const std::vector<int> attacks = catalogue.relearn_Moves(*who);
    for (std::size_t i = attacks.size() > 4 ? attacks.size() - 4 : 0; i < attacks.size(); ++i)
        who->add_Attack(attacks[i]);
    for (int slot = 4; slot > 0; --slot) {
        if (get_Attack_Strength(who->get_Move(slot)) > 0)
            who->moveSelected = slot;
    }
    // Its owner's game gives it the name of its species.
    who->nickname.clear();
    return who;
}
