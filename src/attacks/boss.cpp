#include "attacks/boss.h"

#include "attacks/attack_utility.h"
#include "battle/battle_messages.h"
#include "battle/conditions.h"
#include "battle/flight.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/stages.h"
#include "shell/rndm.h"

#include <algorithm>
#include <cmath>

// --- scripts ---------------------------------------------------------------------------------------------------------

bool script::is_Due() {
    if (!frame || frame.done())
        return false;
    script::promise_type& rest = frame.promise();
    if (rest.lost > 0) {
        --rest.lost;
        return false;
    }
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

namespace {
/// Shows the next side of a flying critter.
bool turn_Round(path_effect_object& me) {
    constexpr int each = 3;
    constexpr const char* sides[] = {"front", "left", "back", "right"};
    const char* now = sides[me.step / each % 4];
    if (me.step % each == 0 && me.get_Gfx()->has_Label(now))
        me.get_Gfx()->stop_At(now);
    return false;
}
} // namespace

// --- the boss --------------------------------------------------------------------------------------------------------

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
    ++clock;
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

critter_list boss::foes_In_Reach() const {
    critter_list near = foes();
    owner().get_Near_Targets(near);
    return near;
}

std::vector<point> boss::places_Without(const critter& who) const {
    constexpr std::size_t next = 4;
    std::vector<point> places = field().get_Spot_Places();
    places.resize(std::min(places.size(), next));
    std::erase_if(places, [&](const point& spot) { return spot.x == who.x && spot.y == who.y; });
    return places;
}

point boss::draw_Out(std::vector<point>& places) {
    const auto drawn = places.begin() + Rndm::integer(0, static_cast<int>(places.size()));
    const point taken = *drawn;
    places.erase(drawn);
    return taken;
}

std::vector<std::string> boss::get_Roads(const _battle_field& level, const std::string& but) {
    std::vector<std::string> found;
    for (const char* road : {"1", "2", "3"}) {
        if (but != road && !level.get_Walk_Points(road).empty())
            found.emplace_back(road);
    }
    return found;
}

std::unique_ptr<effects> new_Stance(attack& by, critter& who, const stance& what) {
    auto worn = std::make_unique<effects>(who);
    if (what.clip) {
        auto shown = std::make_unique<effects_simple_ani>(
            who, what.warns ? new_Mark(who.myLevel, what.clip) : new_Clip(what.clip), what.loops, what.instead ? 0 : 1);
        shown->lockAlpha = what.instead;
        shown->myType = what.key;
        worn->add_Stacking_Effect(std::move(shown));
    }
    if (what.stamp)
        worn->add_Stacking_Effect(std::make_unique<effects_stamp>(who, what.stamp));
    if (what.red > 0)
        worn->add_Stacking_Effect(std::make_unique<effects_Color_Change>(who, what.colour, what.red, true));
    if (what.still)
        worn->add_Stacking_Effect(std::make_unique<effects_Pause_Critter>(who));
    if (what.shakes)
        worn->add_Stacking_Effect(std::make_unique<effects_Quick_Shake>(who, -1, what.shakesBy));
    if (what.spins) {
        auto turning = std::make_unique<effects_simple_ani>(who, new_Copy(who), true, 0);
        turning->lockAlpha = true;
        turning->rotateMe = true;
        turning->originalDir = who.dir;
        turning->dontScale = true;
        turning->myType = what.key;
        worn->add_Stacking_Effect(std::move(turning));
    }
    if (what.disabled)
        worn->add_Stacking_Effect(std::make_unique<effects_disable_attacks>(who));
    if (what.trapped)
        worn->add_Stacking_Effect(std::make_unique<effects_Trap_Critter>(who, by.myParent, what.key));
    if (what.untouchable)
        worn->add_Stacking_Effect(std::make_unique<effects_can_select_critter>(who));
    if (what.hidden)
        worn->add_Stacking_Effect(std::make_unique<effects_hide_critter>(who));
    if (what.kept)
        worn->add_Stacking_Effect(std::make_unique<effects_Special_Trap_Critter>(who, by.myParent));
    return worn;
}

held boss::put(critter& who, const stance& what) {
    return held(who, new_Stance(*this, who, what));
}

held boss::mark(critter& who, const char* clip) {
    return put(who, {.clip = clip, .warns = true, .key = "lockName"});
}

void boss::put_For(critter& who, const stance& what, int updates) {
    who.add_Effect(new_Timer(who, updates, new_Stance(*this, who, what)));
}

void boss::show(critter& who, const char* shown) {
    who.add_Effect(new_Clip_Timer(who, new_Clip(shown)));
}

void boss::shake() {
    owner().add_Effect(std::make_unique<effects_Quick_Shake>(owner(), ATTACK_TIME));
}

void boss::hurt(critter& who, double share, int type) {
    attackType = std::numeric_limits<double>::quiet_NaN();
    isCrit = false;
    do_Damage(who, get_Share({.share = share, .type = type}, who, *this));
}

int boss::get_Length(const char* shown) {
    return new_Clip(shown)->get_Total_Frames();
}

path_effect_object& boss::send(const object_row& what, point to, critter* after) {
    return send_Object(*this, what, to, after);
}

void boss::beam(point toward, const ray& what) {
    critter& me = owner();
    auto line =
        std::make_unique<effects_beam>(me, me, *this, 0, new_Clip(what.clip ? what.clip : get_Clip_Name("beam")));
    line->direction = point{toward.x - me.x, toward.y - me.y};
    line->targetAll = !what.sparesFriends;
    line->damagePercFriendly = what.foes;
    line->damagePercEnemy = what.friends;
    line->isCrit = what.isCrit;
    line->isLifeBeam = what.ofLife;
    if (what.power > 0)
        line->figure = [this, power = what.power](critter& who) { return get_Damage(who, {.movePower = power}); };
    me.add_Effect(std::move(line));
}

path_effect_object& boss::fly_Copy(attack& by, const critter& who, point from, point to, double speed) {
    const object_row flown{.speed = speed, .meets = reach::aimed, .each = turn_Round};
    path_effect_object& way = send_Object(by, flown, to, nullptr, new_Copy(who));
    way.x = from.x;
    way.y = from.y;
    return way;
}

path_effect_object& boss::carry(attack& by, critter& who, point to, double speed) {
    path_effect_object& way = fly_Copy(by, who, {who.x, who.y}, to, speed);
    way.worn = held(who, new_Stance(by, who, {.still = true, .untouchable = true, .hidden = true, .kept = true}));
    way.landed = [&who, to] {
        if (!who.is_There())
            return;
        who.x = to.x;
        who.y = to.y;
    };
    return way;
}

namespace {

struct landing {
    point place;
    int number;
};

/// Where a path passes a height, or else its point next to that.
landing find_Landing(walk_points points, double y) {
    std::ranges::sort(points, {}, &walk_point::index);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const walk_point& from = points[i - 1];
        const walk_point& to = points[i];
        if (from.y != to.y && (y - from.y) * (y - to.y) <= 0)
            return {{from.x + (to.x - from.x) * (y - from.y) / (to.y - from.y), y}, from.index};
    }
    const auto next = std::ranges::min_element(points, {}, [y](const walk_point& one) { return std::abs(one.y - y); });
    return {{next->x, next->y}, next->index};
}

} // namespace

void boss::carry_To_Path(attack& by, critter& who, const std::string& path, int number) {
    const walk_points points = who.myLevel.get_Walk_Points(path);
    if (points.empty())
        return;
    const auto named = std::ranges::find(points, number, &walk_point::index);
    const landing where = named != points.end() ? landing{{named->x, named->y}, number} : find_Landing(points, who.y);
    constexpr double speed = 30;
    carry(by, who, where.place, speed).landed = [&who, points, path, where] {
        if (!who.is_There())
            return;
        who.x = where.place.x;
        who.y = where.place.y;
        // Whoever is on its way back heads for the point before this one.
        who.change_Path(points, path, where.number + who.turnedAround);
    };
}

bool boss::is_Able() const {
    const critter& me = owner();
    return disabled == 0 && me.disabled == 0 &&
           (me.stopped == 0 || (!me.find_Effect<effects_Pause_Critter>("frozen") &&
                                !me.find_Effect<effects_Pause_Critter>("flinch") && !me.find_Effect<effects_Sleep>()));
}

void boss::borrow(int number, critter* target) {
    if (const std::shared_ptr<attack> other = attack_Utility::get_Attack(number, myParent)) {
        other->do_Attack(target);
        owner().add_Effect(other->get_My_Attack_Animation());
    }
}

std::array<int, NO_STAT> boss::take_Off(critter& who) {
    std::array<int, NO_STAT> had{};
    for (std::size_t which = 0; which < had.size(); ++which) {
        if (effects_stack* stage = who.get_Stack(static_cast<battle_stat>(which))) {
            had[which] = stage->stackNum;
            stage->remove_Me();
        }
    }
    return had;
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
