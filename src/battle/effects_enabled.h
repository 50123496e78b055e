#pragma once

#include "battle/marks.h"

#include <memory>
#include <string_view>
#include <vector>

class effects;

/// Tells whether an effect is of a class (or of one below it).
using effect_test = bool (*)(const effects& which);

template <class kind>
bool is_Effect(const effects& which) {
    return kind::is_Me(which);
}

/// Carries effects and owns them. They are found again by their class and, where it matters, their key (`myType`).
class _effects_enabled {
public:
    /// Once it is over, effects stand still.
    bool alive = true;

    /// Takes the effect (none is ignored) and starts it.
    void add_Effect(std::unique_ptr<effects> which);
    /// An effect that has ended calls this; it is freed after the update.
    void remove_Effect(effects& which);
    void end_All_Effects();

    /// The first match among the effects in their order and all that they hold, or none.
    template <class kind>
    kind* find_Effect(mark_key key = {}) const {
        return static_cast<kind*>(find_Effect(&is_Effect<kind>, key));
    }
    /// Ends the first match; false when there is none.
    template <class kind>
    bool end_Effect(mark_key key = {}) {
        kind* const found = find_Effect<kind>(key);
        if (found)
            found->remove_Me();
        return found != nullptr;
    }
    /// One match for each effect of the list that has any.
    template <class kind>
    std::vector<kind*> check_Effects(mark_key key = {}) const {
        std::vector<kind*> found;
        for (effects* one : check_Effects(&is_Effect<kind>, key))
            found.push_back(static_cast<kind*>(one));
        return found;
    }
    effects* find_Effect(effect_test test, std::string_view key) const;
    std::vector<effects*> check_Effects(effect_test test, std::string_view key) const;
    /// Those of the list that have not ended.
    std::vector<effects*> get_Effect_List() const;

protected:
    _effects_enabled();
    ~_effects_enabled();

    /// One update of all; false when it has fallen over one of them.
    bool run_Effects();
    /// What ended in an update is freed at the start of the next one.
    void free_Ended_Effects();
    /// To be called while whoever carries them is still whole.
    void free_All_Effects();

private:
    class effect_walk;

    std::vector<std::unique_ptr<effects>> effect_List;
    int walks = 0;
    std::vector<std::unique_ptr<effects>> endedEffects;
};
