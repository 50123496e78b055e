/*
 * Keeps the effects of one host and lets them start, run and end while the list is in use. An
 * effect that ends moves to endedEffects, where it stays alive until free_Ended_Effects is called,
 * so its running code can finish. That call therefore belongs where no effect is at work.
 */
#include "battle/effects_enabled.h"

#include "battle/effects.h"

#include <algorithm>

// Defined here because destroying the owned effects needs their complete type.
_effects_enabled::_effects_enabled() = default;
_effects_enabled::~_effects_enabled() = default;

/// While somebody walks over the effects, one that ends leaves an empty place, so that none behind it loses its turn.
class _effects_enabled::effect_walk {
public:
    // A count, not a flag, because walks nest: an effect run by run_Effects may cause
    // end_All_Effects. Only the outermost walk clears the empty places.
    explicit effect_walk(_effects_enabled& whose) : who(whose) { ++who.walks; }
    ~effect_walk() {
        if (--who.walks == 0)
            std::erase(who.effect_List, nullptr);
    }
    effect_walk(const effect_walk&) = delete;
    effect_walk& operator=(const effect_walk&) = delete;

private:
    _effects_enabled& who;
};

bool _effects_enabled::run_Effects() {
    if (effect_List.empty())
        return true;
    const effect_walk walk(*this);
    // An effect added meanwhile lands at the end and still runs in this pass.
    for (std::size_t i = 0; i < effect_List.size(); ++i) {
        if (effects* one = effect_List[i].get())
            one->run();
        if (!alive)
            return false;
    }
    return true;
}

void _effects_enabled::add_Effect(std::unique_ptr<effects> which) {
    if (!which)
        return;
    effects& added = *which;
    effect_List.push_back(std::move(which));
    // Starts only once it is in the list, so that remove_Effect finds it even if it ends while
    // starting.
    added.init();
}

void _effects_enabled::remove_Effect(effects& which) {
    const auto found = std::ranges::find(effect_List, &which, &std::unique_ptr<effects>::get);
    if (found == effect_List.end())
        return;
    // Moving leaves null in the list, which is the empty place that a walk expects.
    endedEffects.push_back(std::move(*found));
    if (walks == 0)
        effect_List.erase(found);
}

void _effects_enabled::end_All_Effects() {
    const effect_walk walk(*this);
    // End effects that land on this host during the walk are reached too, and end as well.
    for (std::size_t i = 0; i < effect_List.size(); ++i) {
        if (effects* one = effect_List[i].get())
            one->remove_Me();
    }
}

effects* _effects_enabled::find_Effect(effect_test test, std::string_view key) const {
    for (const std::unique_ptr<effects>& one : effect_List) {
        if (effects* found = one ? one->check_Me(test, key) : nullptr)
            return found;
    }
    return nullptr;
}

std::vector<effects*> _effects_enabled::check_Effects(effect_test test, std::string_view key) const {
    std::vector<effects*> all;
    for (const std::unique_ptr<effects>& one : effect_List) {
        // Gives at most one match for each tree, the first one depth first.
        if (effects* found = one ? one->check_Me(test, key) : nullptr)
            all.push_back(found);
    }
    return all;
}

std::vector<effects*> _effects_enabled::get_Effect_List() const {
    return check_Effects([](const effects&) { return true; }, {});
}

void _effects_enabled::free_Ended_Effects() {
    endedEffects.clear();
}

void _effects_enabled::free_All_Effects() {
    endedEffects.clear();
    // Destroys without remove_Me, so nothing is taken back and no end effects are released.
    effect_List.clear();
}
