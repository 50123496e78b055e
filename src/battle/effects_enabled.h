#pragma once

#include "battle/marks.h"

#include <memory>
#include <string_view>
#include <vector>

class clip;
class effects;

/// Tells whether an effect is of a class (or of one below it).
using effect_test = bool (*)(const effects& which);

template <class kind>
bool is_Effect(const effects& which) {
    return kind::is_Me(which);
}

/// Whoever carries effects. Effects are found again by their class and, where it matters, their key (`myType`).
class _effects_enabled {
public:
    /// Takes the effect (none is ignored) and starts it.
    virtual void add_Effect(std::unique_ptr<effects> which) = 0;
    /// An effect that has ended calls this; it is freed after the update.
    virtual void remove_Effect(effects& which) = 0;
    virtual void end_All_Effects() = 0;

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
    virtual effects* find_Effect(effect_test test, std::string_view key) const = 0;
    virtual std::vector<effects*> check_Effects(effect_test test, std::string_view key) const = 0;

    /// What effects tint, fade and measure; none before it exists.
    virtual clip* get_Ref_Graphic() = 0;
    /// Where effects show their clips.
    virtual clip& get_Add_Effect_Here_Graphic() = 0;

protected:
    ~_effects_enabled() = default;
};
