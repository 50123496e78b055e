/*
 * Plays the scripts of a row side by side and gives them their tools: lists of critters, states to
 * wear, beams, borrowed attacks and flights that move a critter to another place or path. Updates
 * and uses both lead to play(), which writes the scripts on its first visit and later resumes
 * those whose rest is over. When the owner leaves, the scripts are dropped, after the round if one
 * is under way. The scripts at the end are shared by several bosses and are put together from the
 * same tools.
 */
#include "attacks/boss.h"

#include "attacks/attack_utility.h"
#include "battle/beam.h"
#include "battle/conditions.h"
#include "battle/flight.h"
#include "battle/holds.h"
#include "battle/movement.h"
#include "battle/then.h"
#include "shell/rndm.h"

#include <algorithm>
#include <cmath>

// --- its time --------------------------------------------------------------------------------------------------------

boss::~boss() = default;

void boss::run() {
    attack::run();
    play(false);
}

// The count goes up before the scripts run, so one that is resumed here already reads the new
// number in `turn`. The cooldown restarts only if a script was resting in uses; otherwise the use
// costs nothing.
void boss::do_Attack(critter* aimedAt) {
    target = aimedAt;
    ++turn;
    if (play(true))
        reset_Cooldown();
}

/// Answers whether that has cost a cooldown.
bool boss::play(bool isTurn) {
    const critter& me = owner();
    // A script can lead back into this function, for instance through damage or a borrowed attack.
    // `isBusy` turns such a call away, because a coroutine must not be resumed while it is
    // running.
    if (isBusy || !me.is_There() || (!row.forAll && !field().is_Enemy(me)))
        return false;
    // A script may fell its own boss, and with it empty this slot.
    const std::shared_ptr<attack> alive = shared_from_this();
    isBusy = true;
    stopped = false;
    // An empty list means a fresh start, so after the scripts were dropped the next visit writes
    // them anew from the row.
    const bool isNew = scripts.empty();
    if (isNew) {
        for (script (*write)(boss&) : row.scripts) {
            if (write)
                scripts.push_back(write(*this));
        }
    }
    // Asked before the loop, because a script that goes on may take up another kind of rest. One
    // that rests in uses is enough.
    const bool costs = isTurn && std::ranges::any_of(scripts, &script::rests_In_Uses);
    for (std::size_t i = 0; i < scripts.size() && !stopped; ++i) {
        // At first each runs to its first rest, and that one counts from now on.
        if (isNew)
            scripts[i].go_On();
        // `stopped` is asked again, since the step just before may have made the owner leave.
        if (!stopped && scripts[i].is_Due(isTurn))
            scripts[i].go_On();
    }
    isBusy = false;
    // The list is emptied only here, when no script is running and nobody walks through it any
    // more.
    if (stopped)
        scripts.clear();
    return costs;
}

// Called from within a script, this only sets the flag: clearing the list at once would destroy
// the coroutine that is still running. play() then does it after its loop.
void boss::owner_Left() {
    stopped = true;
    if (!isBusy)
        scripts.clear();
}

// --- whom and where --------------------------------------------------------------------------------------------------

critter_list boss::foes() const {
    // The field names its lists from the player's side, so its friendly ones are the foes of a
    // boss among the enemies.
    critter_list all = field().get_Friendly_List();
    std::erase_if(all, [](const critter* who) { return !who->is_There(); });
    return all;
}

critter_list boss::friends() const {
    critter_list all = field().get_Enemy_List();
    std::erase_if(all, [&](const critter* who) { return who == myParent || !who->is_There(); });
    return all;
}

critter_list boss::foes_In_Reach() const {
    critter_list near = foes();
    owner().get_Near_Targets(near);
    return near;
}

// The list is cut to the first four places before the occupied one goes, so a fifth does not move
// up and at most four remain. The coordinates must match exactly: somebody between two places
// takes none away.
std::vector<point> boss::places_Without(const critter* who) const {
    constexpr std::size_t next = 4;
    std::vector<point> places = field().get_Spot_Places();
    places.resize(std::min(places.size(), next));
    std::erase_if(places, [&](const point& spot) { return who && spot.x == who->x && spot.y == who->y; });
    return places;
}

// Takes the drawn place out of the caller's list, so that repeated calls share out different ones.
// The list must not be empty.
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

// Puts one effect for each wish of the stance into a single container, so that callers can hold,
// time or end them together.
std::unique_ptr<effects> new_Stance(attack& by, critter& who, const stance& what) {
    auto worn = std::make_unique<effects>(who);
    // Dimming needs the picture effect too, even without a clip: it then carries no picture, only
    // how far the critter shows. A clip goes before a spinning copy if both are asked for.
    if (what.clip || what.spins || what.shows < 1) {
        std::unique_ptr<clip> picture;
        if (what.clip)
            picture = what.warns ? new_Mark(who.myLevel, what.clip) : new_Clip(what.clip);
        else if (what.spins)
            picture = new_Copy(who);
        auto shown = std::make_unique<effects_simple_ani>(who, std::move(picture), what.loops, what.shows);
        shown->lockAlpha = what.shows < 1;
        shown->rotateMe = shown->dontScale = what.spins;
        shown->originalDir = who.dir;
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

// The caller keeps the answer and decides when the state ends; put_For is for states with a fixed
// time.
held boss::put(critter& who, const stance& what) {
    return held(who, new_Stance(*this, who, what));
}

held boss::mark(critter& who, const char* clip) {
    return put(who, {.clip = clip, .warns = true, .key = "lockName"});
}

void boss::put_For(critter& who, const stance& what, int updates) {
    who.add_Effect(new_Timer(who, updates, new_Stance(*this, who, what)));
}

// `then` hangs on the end of the picture's timer, so it runs after the picture and not at the
// call.
void boss::show(critter& who, const char* shown, std::function<void()> then) {
    std::unique_ptr<effects_wTimer> picture = new_Clip_Timer(who, new_Clip(shown));
    if (then)
        picture->add_End_Effect(std::make_unique<effects_then>(who, std::move(then)));
    who.add_Effect(std::move(picture));
}

void boss::shake() {
    owner().add_Effect(std::make_unique<effects_Quick_Shake>(owner(), ATTACK_TIME));
}

void boss::hurt(critter& who, double share, int type) {
    // NaN equals no number, so no comparison of the attack's type with a real one holds for this
    // damage; the type that counts goes into get_Share. The critical flag is cleared since an
    // earlier blow may have left it set.
    attackType = std::numeric_limits<double>::quiet_NaN();
    isCrit = false;
    do_Damage(who, get_Share({.share = share, .type = type}, who, *this));
}

// The answer tells a script whether its target is still there; without one the boss keeps its
// direction.
bool boss::looks_At(const critter& who) {
    if (who.is_There())
        owner().get_Direction(who);
    return who.is_There();
}

int boss::get_Length(const char* shown) {
    return new_Clip(shown)->get_Total_Frames();
}

path_effect_object& boss::send(const object_row& what, point to, critter* after) {
    return send_Object(*this, what, to, after);
}

void boss::beam(point toward, const ray& what, const critter* marked) {
    critter& me = owner();
    auto line =
        std::make_unique<effects_beam>(me, me, *this, 0, new_Clip(what.clip ? what.clip : get_Clip_Name("beam")));
    // The beam wants a direction and not a place: from (100, 50) toward (160, 130) it is (60, 80).
    line->direction = point{toward.x - me.x, toward.y - me.y};
    line->marked = marked;
    line->targetAll = !what.sparesFriends;
    // Friendly is again meant from the player's side, so the share for foes goes there and the
    // share for friends to the enemies.
    line->damagePercFriendly = what.foes;
    line->damagePercEnemy = what.friends;
    line->isCrit = what.isCrit;
    line->isLifeBeam = what.ofLife;
    me.add_Effect(std::move(line));
}

void boss::borrow(int number, critter* target) {
    if (const std::shared_ptr<attack> other = attack_Utility::get_Attack(number, myParent)) {
        other->do_Attack(target);
        owner().add_Effect(other->get_My_Attack_Animation());
    }
}

// Shortens a rest as the owner loses life. Of 100 updates 75 are left from three quarters of its
// life down, 50 from a half, 25 from a quarter and 20 from a twentieth. Division drops the
// remainder, so rests of a few updates can become 0.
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

bool has_Lost_Target(path_effect_object& me) {
    return !me.target->is_There();
}

bool has_Lost_Either(path_effect_object& me) {
    return has_Lost_Target(me) || !me.moveUser->is_There();
}

// --- flights of critters ---------------------------------------------------------------------------------------------

namespace {
/// Shows the next side of a flying critter in each update. Whoever has left is reached at once.
bool turn_Round(path_effect_object& me) {
    constexpr const char* sides[] = {"front", "left", "back", "right"};
    // Step 6 gives 6 % 4 = 2 and so the back. A picture without that side keeps the one it shows.
    const char* now = sides[me.step % 4];
    if (me.get_Gfx()->has_Label(now))
        me.get_Gfx()->stop_At(now);
    // Only adds to `arrived`, so an arrival already noted is not taken back.
    me.arrived |= has_Lost_Target(me);
    return false;
}
} // namespace

// With nobody to follow, the flyer itself becomes the target of the path object, and the tests for
// a lost target then ask whether the flyer is still there. A copy that turns round asks only after
// its target, even if `isAhead` is set.
path_effect_object& fly_Copy(attack& by, critter& who, point from, point to, const passage& how) {
    const object_row flown{.way = how.after ? course::after : course::to,
                           .speed = how.speed,
                           .meets = reach::aimed,
                           .from = forever,
                           .spin = how.spin,
                           .each = how.turnsRound ? turn_Round
                                   : how.isAhead  ? has_Lost_Either
                                                  : has_Lost_Target};
    path_effect_object& way = send_Object(by, flown, to, how.after ? how.after : &who, new_Copy(who));
    way.x = from.x;
    way.y = from.y;
    way.scaleX = way.scaleY = get_Shown_Size(who);
    return way;
}

path_effect_object& carry(attack& by, critter& who, point to, const passage& how) {
    path_effect_object& way = fly_Copy(by, who, who.get_Place(), to, how);
    // The state belongs to the flight. The real critter stands still meanwhile, either hidden and
    // untouchable or fully transparent; in the second case it can still be aimed at unless
    // `isAhead` is set.
    way.worn = held(who, new_Stance(by, who,
                                    how.isAway ? stance{.still = true, .untouchable = true, .hidden = true}
                                               : stance{.still = true, .shows = 0, .untouchable = how.isAhead}));
    // The critter moves only when the copy lands, and not if it has left by then. It is kept by
    // reference, so the object must outlive the flight.
    way.landed = [&who, to] {
        if (!who.is_There())
            return;
        who.x = to.x;
        who.y = to.y;
    };
    return way;
}

namespace {

// A place on a path with the index of the walk point where its stretch begins.
struct landing {
    point place;
    int number;
};

/// Where a path passes a height, or else its point next to that.
landing find_Landing(walk_points points, double y) {
    // Neighbours in the list must be neighbours on the path, so it is sorted by index first. This
    // is the function's own copy; the caller's list keeps its order.
    std::ranges::sort(points, {}, &walk_point::index);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const walk_point& from = points[i - 1];
        const walk_point& to = points[i];
        // The product is not positive when the height lies between both ends or on one. From (0,
        // 100) to (40, 200) the height 150 gives -2500 and x = 40 * 50 / 100 = 20. Level stretches
        // are left out, since they would divide by zero. The first stretch that fits wins.
        if (from.y != to.y && (y - from.y) * (y - to.y) <= 0)
            return {{from.x + (to.x - from.x) * (y - from.y) / (to.y - from.y), y}, from.index};
    }
    // No stretch passes the height. The list must have a point in it, which the callers make sure
    // of.
    const auto next = std::ranges::min_element(points, {}, [y](const walk_point& one) { return std::abs(one.y - y); });
    return {{next->x, next->y}, next->index};
}

void carry_To(attack& by, critter& who, const std::string& path, walk_points points, const landing& where,
              const passage& how) {
    path_effect_object& way = carry(by, who, where.place, how);
    // Replaces the landing that carry() set, because place and path have to change together: on
    // the new place with the old path the critter would walk off toward the wrong points.
    way.landed = [&who, points = std::move(points), path, where] {
        if (!who.is_There())
            return;
        who.x = where.place.x;
        who.y = where.place.y;
        // Whoever is on its way back heads for the point before this one.
        who.change_Path(points, path, where.number + who.turnedAround);
    };
    // The critter is moved right away while its copy is still flying. Taking the function out at
    // the same time keeps the landing from happening again when the copy arrives.
    if (how.isAhead)
        std::exchange(way.landed, nullptr)();
}

} // namespace

void carry_To_Path(attack& by, critter& who, const std::string& path, double height, const passage& how) {
    walk_points points = who.myLevel.get_Walk_Points(path);
    if (points.empty())
        return;
    const landing where = find_Landing(points, height);
    carry_To(by, who, path, std::move(points), where, how);
}

void carry_To_Start(attack& by, critter& who, const std::string& path) {
    walk_points points = who.myLevel.get_Walk_Points(path);
    if (points.empty())
        return;
    // It has all of it before it.
    if (who.turnedAround)
        who.turnAround(false, false);
    // Searched by index, as the order of the list is not relied on. Since the critter no longer
    // walks back, the landing adds nothing to this number.
    const walk_point first = *std::ranges::min_element(points, {}, &walk_point::index);
    carry_To(by, who, path, std::move(points), {{first.x, first.y}, first.index}, {.spin = 30});
}

// Answers with those whom this call caught. Whoever was already kept is left out and gets no
// second hold.
critter_list boss::keep_All() {
    // Whoever copies the boss in the party keeps enemies: friends would wait for each other to go.
    critter_list free = field().get_Other_Side(owner());
    std::erase_if(free, [](const critter* who) { return !who->alive || who->specialTrapped > 0; });
    for (critter* who : free)
        put_For(*who, {.kept = true}, -1);
    return free;
}

// --- scripts of several bosses ---------------------------------------------------------------------------------------

namespace {
// The mark is kept beside its critter, so taking an entry out of the list lets go of both.
struct marked {
    critter* who;
    held mark;

    bool hasLeft() const { return !who->is_There(); }
};

// Leaves out whoever has a mark, so nobody gets two. The caller takes null as a sign that nobody
// is left.
critter* draw_Unmarked(const boss& me, const std::vector<marked>& aims) {
    critter_list left = me.foes();
    std::erase_if(left, [&](const critter* who) { return std::ranges::find(aims, who, &marked::who) != aims.end(); });
    return boss::draw(left);
}
} // namespace

// Marks, holds and strikes in turn, with `isAimed` telling which comes next. With first 3, hold 1
// and next 2 it marks after 3 turns, strikes 1 later and marks again 2 after that. `how` is taken
// by value because it is read again after each rest, when the caller's own is long gone.
script mark_And_Strike(boss& me, marking how) {
    std::vector<marked> aims;
    const auto oneHasLeft = [&aims] { return std::ranges::any_of(aims, &marked::hasLeft); };
    bool isAimed = false;
    for (int rest = how.first;;) {
        co_await turns(rest).or_As_Soon_As(oneHasLeft);
        // The rest does not tell why it ended, so this is asked again. If somebody has left just
        // as the time ran out, it counts as early too.
        const bool isEarly = oneHasLeft();
        if (!isEarly && !isAimed) {
            // Asking for more than there are foes is fine: the loop ends when nobody unmarked is
            // left.
            for (std::size_t more = how.count ? how.count(me) : 1; more > 0; --more) {
                critter* const who = draw_Unmarked(me, aims);
                if (!who)
                    break;
                aims.push_back({who, me.mark(*who, "do_lock_on_red")});
                isAimed = true;
            }
            if (isAimed && how.stands)
                me.put_For(me.owner(), {.still = true}, how.hold);
            rest = isAimed ? how.hold : 0;
            continue;
        }
        // Whoever leaves is struck at once; the others stay marked until the next strike, which needs somebody new.
        for (std::size_t i = 0; i < aims.size();) {
            if (isEarly && !aims[i].hasLeft()) {
                ++i;
                continue;
            }
            // The entry goes before the blow, so the mark is off when the strike acts. The next
            // entry moves up to the same index, which is why `i` stays as it is.
            critter& who = *aims[i].who;
            aims.erase(aims.begin() + static_cast<std::ptrdiff_t>(i));
            how.strike(me, who);
        }
        isAimed = false;
        rest = how.next;
    }
}

// Over at its first step. In the first slot of a row it still makes get_Attack build a boss.
script stand_By(boss&) {
    co_return;
}

script mark_And_Burn(boss& me, int first, int hold, int every, ray line) {
    for (co_await turns(first);;) {
        critter& who = co_await me.find();
        // The rhythm counts from the marking. With hold 2 and every 6, a mark at turn 10 burns at
        // 12 and rests 10 + 6 - 12 = 4, until 16. If the target leaves at 11, the beam comes then
        // and the rest is 5, again until 16.
        const int since = me.turn;
        held aim = me.mark(who, "do_lock_on_charger");
        co_await turns(hold, [&who] { return !who.is_There(); });
        // Ended by hand, since the variable lives on through the rest below and the mark would
        // stay with it.
        aim.end();
        me.beam(who.get_Place(), line, &who);
        co_await turns(since + every - me.turn);
    }
}
