#include "attacks/boss.h"

#include "attacks/attack_utility.h"
#include "battle/battle_messages.h"
#include "battle/conditions.h"
#include "battle/flight.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/path_effect.h"
#include "battle/then.h"
#include "shell/rndm.h"

#include <algorithm>

// --- scripts ---------------------------------------------------------------------------------------------------------

bool script::is_Due() {
    if (!frame || frame.done())
        return false;
    script::promise_type& rest = frame.promise();
    if (rest.test && rest.test())
        return true;
    if (rest.updates == std::numeric_limits<int>::max())
        return false;
    if (rest.updates > 0) {
        --rest.updates;
        return false;
    }
    return true;
}

// --- what somebody wears for a script --------------------------------------------------------------------------------

namespace {

/// The one place where the script and the effect know each other, whichever ends first.
class effects_held : public effect_kind<effects_held, effects> {
public:
    effects_held(critter& host, std::shared_ptr<effects*> known) : effect_kind(host), link(std::move(known)) {
        *link = this;
    }
    ~effects_held() override { *link = nullptr; }

protected:
    void do_At_Remove() override { *link = nullptr; }

private:
    std::shared_ptr<effects*> link;
};

constexpr rgb angry = 0xFF3300;

} // namespace

void held::end() {
    if (is_On())
        (*worn)->remove_Me();
    worn.reset();
}

// --- the boss --------------------------------------------------------------------------------------------------------

boss::boss(const attack_row& what, critter* who) : row_attack(what, who) {
    onSelf = true;
    ignoreSpeedChangesOnCooldown = true;
}

boss::~boss() = default;

void boss::run() {
    attack::run();
    const critter& me = owner();
    if (isBusy || stopped || !me.inPlay || !me.alive || me.myAttack.get() != this || !field().is_Enemy(me))
        return;
    if (scripts.empty()) {
        for (script (*write)(boss&) : row.scripts) {
            if (write)
                scripts.push_back(write(*this));
        }
        // Each runs to its first rest; that one counts from now on.
        for (script& one : scripts)
            one.go_On();
    }
    // A script may fell its own boss, and with it empty this slot.
    const std::shared_ptr<attack> alive = shared_from_this();
    isBusy = true;
    for (std::size_t i = 0; i < scripts.size() && !stopped; ++i) {
        if (!scripts[i].is_Due())
            continue;
        if (owner().hits_Itself_Confused())
            scripts[i].put_Off(2 * ATTACK_TIME);
        else
            scripts[i].go_On();
    }
    isBusy = false;
    if (stopped)
        scripts.clear();
}

void boss::owner_Left() {
    stopped = true;
    if (!isBusy)
        scripts.clear();
}

critter_list boss::foes() const {
    critter_list all = field().get_Friendly_List();
    std::erase_if(all, [](const critter* who) { return !who->alive || !who->inPlay; });
    return all;
}

critter_list boss::friends() const {
    critter_list all = field().get_Enemy_List();
    std::erase_if(all, [&](const critter* who) { return who == myParent || !who->alive || !who->inPlay; });
    return all;
}

critter* boss::draw(const critter_list& from) {
    if (from.empty())
        return nullptr;
    return from[static_cast<std::size_t>(Rndm::integer(0, static_cast<int>(from.size())))];
}

std::unique_ptr<effects> boss::make(critter& who, const stance& what) {
    auto worn = std::make_unique<effects>(who);
    if (what.clip) {
        auto shown = std::make_unique<effects_simple_ani>(who, new_Clip(what.clip), what.loops);
        shown->myType = what.key;
        worn->add_Stacking_Effect(std::move(shown));
    }
    if (what.stamp)
        worn->add_Stacking_Effect(std::make_unique<effects_stamp>(who, what.stamp));
    if (what.red > 0)
        worn->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, angry, what.red, true));
    if (what.still)
        worn->add_Stacking_Effect(std::make_unique<effects_Pause_Critter>(who));
    if (what.shakes)
        worn->add_Stacking_Effect(std::make_unique<effects_Quick_Shake>(who, -1));
    if (what.untouchable)
        worn->add_Stacking_Effect(std::make_unique<effects_can_select_critter>(who));
    if (what.hidden)
        worn->add_Stacking_Effect(std::make_unique<effects_hide_critter>(who));
    if (what.kept)
        worn->add_Stacking_Effect(std::make_unique<effects_Special_Trap_Critter>(who, myParent));
    return worn;
}

held boss::put(critter& who, const stance& what) {
    const auto known = std::make_shared<effects*>(nullptr);
    auto root = std::make_unique<effects_held>(who, known);
    root->add_Stacking_Effect(make(who, what));
    who.add_Effect(std::move(root));
    return held(known);
}

void boss::put_For(critter& who, const stance& what, int updates) {
    who.add_Effect(new_Timer(who, updates, make(who, what)));
}

void boss::show(critter& who, const char* shown) {
    who.add_Effect(new_Clip_Timer(who, new_Clip(shown)));
}

void boss::hurt(critter& who, double share) {
    attackType = std::numeric_limits<double>::quiet_NaN();
    isCrit = false;
    do_Damage(who, static_cast<int>(who.totalLife * share));
}

void boss::send(std::unique_ptr<path_effect> what, bool front) {
    add_Path_Effect(owner(), std::move(what), front);
}

void boss::borrow(int number, critter* target) {
    if (const std::shared_ptr<attack> other = attack_Utility::get_Attack(number, myParent)) {
        other->do_Attack(target);
        owner().add_Effect(other->get_My_Attack_Animation());
    }
}

void boss::fly_Picture(critter& from, critter& to, std::function<std::unique_ptr<clip>()> picture,
                       std::function<void()> landed) {
    auto way = std::make_unique<effects_projectile>(to, from, *this, 0, std::move(picture));
    way->doDamage = false;
    way->loopGfx = false;
    way->atEnd = std::move(landed);
    from.add_Effect(std::move(way));
}

int boss::hurry(int updates) const {
    const double left = owner().get_Life_Share();
    if (left <= 0.05)
        return updates / 5;
    if (left <= 0.25)
        return updates / 4;
    if (left <= 0.5)
        return updates / 2;
    return left <= 0.75 ? updates * 3 / 4 : updates;
}
