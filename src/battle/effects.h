#pragma once

#include "battle/effects_enabled.h"
#include "platform/clip.h"
#include "platform/library.h"

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

class attack;
class critter;

/// Something that a critter carries for a while: a condition, a mark, a picture, a shot on its way. It runs once in
/// each update of its host until it ends.
///
/// Effects form trees. The host owns those in its list, each of them owns its children, which start, run and end with
/// it. Whichever member ends, the whole tree ends. End effects wait in a member and go to their own hosts when it ends.
///
/// Build an effect, give it children, a key (`myType`) and its settings, then hand it over: to `critter::add_Effect`,
/// to another effect, or to a damage call that shows it on the victim.
class effects {
public:
    explicit effects(critter& host, attack* by = nullptr, double effectiveness = 1);
    virtual ~effects();
    effects(const effects&) = delete;
    effects& operator=(const effects&) = delete;

    /// Whom the effect acts on, also when it hangs in the tree of another host.
    critter& critterParent;
    /// Whose list holds the tree; none once the effect has ended.
    critter* myParent;
    effects* myParentEffect = nullptr;
    /// What damage of the effect counts as: the attack behind it, its effectiveness, whether it is critical.
    std::shared_ptr<attack> myAttack;
    double attackType;
    bool isCrit = false;
    /// The key under which others find the effect.
    std::string myType;
    int step = 0;
    bool started = false;
    bool removed = false;

    /// Starts it and then its children.
    virtual void init();
    /// One update of it and its children.
    virtual void run();
    /// Ends the whole tree; with `fromParent` this member and its children only.
    void remove_Me(bool fromParent = false);

    /// The child starts at once when this effect has started.
    template <class kind>
    kind& add_Stacking_Effect(std::unique_ptr<kind> child) {
        kind& added = *child;
        add_Child(std::move(child));
        return added;
    }
    void remove_Stacked_Effect(effects& child);
    void add_End_Effect(std::unique_ptr<effects> which);
    const std::vector<std::unique_ptr<effects>>& get_Stacking_Effects() const { return stackingEffects; }

    /// This effect or the first match below it, depth first, among those that have started and not ended.
    effects* check_Me(effect_test test, std::string_view key);
    template <class kind>
    kind* check_Me(mark_key key = {}) {
        return static_cast<kind*>(check_Me(&is_Effect<kind>, key));
    }
    /// True for members of the class with that mark; see `effect_kind`.
    virtual bool is_A(const void* mark) const { return mark == &kindMark; }
    static bool is_Me(const effects&) { return true; }

protected:
    /// Takes back what the effect changed. Called once.
    virtual void do_At_Remove() {}
    void do_Damage(critter* from, critter& who, int howMuch, std::unique_ptr<effects> hitEffect, bool makeSound = true);

private:
    void add_Child(std::unique_ptr<effects> child);
    void end_Effects_added();

    static inline const char kindMark = 0;
    std::vector<std::unique_ptr<effects>> stackingEffects;
    std::vector<std::unique_ptr<effects>> endEffects;
};

/// Every class of effects derives from its base through this, so that effects are found by class with a few compared
/// pointers: critters are asked for their effects many times in every update.
/// class effects_stamp : public effect_kind<effects_stamp, effects> ...
template <class self, class base>
class effect_kind : public base {
public:
    using base::base;

    bool is_A(const void* mark) const override { return mark == &kindMark || base::is_A(mark); }
    static bool is_Me(const effects& which) {
        static_assert(std::is_base_of_v<effect_kind, self>);
        return which.is_A(&kindMark);
    }

private:
    static inline const char kindMark = 0;
};

/// Ends itself, and the tree around it, after so many updates; -1 never does.
class effects_wTimer : public effect_kind<effects_wTimer, effects> {
public:
    effects_wTimer(critter& host, int endTime, attack* by = nullptr, double effectiveness = 1);

    int stepEndTime;

    void run() override;
    void reset() { step = 0; }
};

/// Something that can be used so often. Whoever uses it lowers the count and ends it.
class effects_CountDown : public effect_kind<effects_CountDown, effects> {
public:
    effects_CountDown(critter& host, std::string_view key, int uses, attack* by = nullptr);

    int count;
    /// Spends one use; the last one ends it.
    void use_Me();
};

/// A shield that stops so many attacks.
class effects_Protect : public effect_kind<effects_Protect, effects_CountDown> {
public:
    explicit effects_Protect(critter& host, int uses = 10, attack* by = nullptr);
};

/// A mark that others look for.
class effects_stamp : public effect_kind<effects_stamp, effects> {
public:
    effects_stamp(critter& host, std::string_view key, attack* by = nullptr);
};

/// Colours its critter's picture. A lasting one, such as the red of a burn, gives way to the brief ones of attacks.
class effects_Color_Change : public effect_kind<effects_Color_Change, effects> {
public:
    effects_Color_Change(critter& host, rgb colour, double strength, bool lasting);

    rgb whichColor;
    double alphaValue;
    bool longTerm;

    void init() override;

protected:
    void do_At_Remove() override;
};

/// A clip over its critter, stepped once an update.
class effects_simple_ani : public effect_kind<effects_simple_ani, effects> {
public:
    /// `alpha` is how far the critter's own picture shows meanwhile.
    effects_simple_ani(critter& host, std::unique_ptr<clip> picture, bool loops = true, double alpha = 1,
                       attack* by = nullptr, double effectiveness = 1);
    ~effects_simple_ani() override;

    /// Settings for the time before the start.
    double alphaAmount;
    bool loopGfx;
    /// Turns a quarter every second update, beginning with the facing `originalDir`.
    bool rotateMe = false;
    std::string originalDir = "front";
    /// Goes up and down once and ends.
    bool jump = false;
    int jumpSpeed = -20;
    /// Whose picture fades instead of the host's.
    critter* alphaTarget = nullptr;
    /// Nobody else changes how far the critter's picture shows until this has ended.
    bool lockAlpha = false;
    bool dontScale = false;

    void init() override;
    void run() override;
    void reset_Gfx();
    clip* get_Gfx() const { return effectGfx.get(); }

protected:
    void do_At_Remove() override;
    /// Scales a clip to the critter and shows it over it.
    void create_Graphic(clip& gfx);
    void run_Graphic(clip& gfx);
    void rotate_Me();

    std::unique_ptr<clip> effectGfx;

private:
    critter& get_Faded() const;

    int finalJumpSpeed = 0;
    bool lockAccess = false;
};

/// What a hit or a moment shows: the clip, once, for as many updates as it has frames. The timer can carry a key.
std::unique_ptr<effects_wTimer> new_Clip_Timer(critter& host, std::unique_ptr<clip> picture, std::string_view key = {});
/// The same with the general hit mark.
std::unique_ptr<effects_wTimer> new_Hit_Effect(critter& host, std::string_view key = {});
/// A timer that holds one effect for so many updates.
std::unique_ptr<effects_wTimer> new_Timer(critter& host, int updates, std::unique_ptr<effects> held,
                                          std::string_view key = {});
/// For what may touch somebody but once in so many updates: false while it still spares that one.
bool begin_Sparing(critter& who, mark_key key, int updates);
/// A timer that colours its critter for so many updates.
std::unique_ptr<effects_wTimer> new_Tint(critter& host, int updates, rgb colour, double strength);
