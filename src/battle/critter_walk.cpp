/*
 * Moves critters along the points of walkList and handles what they meet there. currentPoint is
 * the point last reached, mapTarget the one ahead, and turnedAround tells which way the list is
 * followed. On arrival get_Next_Location picks the new point, set_Next_Location the heading and
 * target, and set_Speed turns the heading into xSpeed and ySpeed. Whatever changes the heading,
 * the factor on the speed or stayInPlace must therefore end in set_Speed.
 */
#include "battle/ability.h"
#include "battle/attack.h"
#include "battle/battle_messages.h"
#include "battle/candy.h"
#include "battle/critter.h"
#include "battle/effects.h"
#include "battle/movement.h"
#include "battle/path_effect.h"
#include "battle/spot.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <utility>

namespace {
/// How much longer or shorter the cooldowns become with the factor on the speed.
double get_Attack_Speed(double factor) {
    // Ordered from the highest bound down, as the first match wins: 2.2 fails at 2.5, passes at 2
    // and gives 0.8.
    constexpr std::pair<double, double> fast[] = {{4, 0.5}, {3.5, 0.55}, {3, 0.6}, {2.5, 0.7}, {2, 0.8}, {1.5, 0.9}};
    for (const auto& [from, speed] : fast) {
        if (factor >= from)
            return speed;
    }
    // These bounds are exclusive: 0.5 itself is not above 0.5, so it falls to the next row and
    // gives 1.6. Everything above 0.67 and below 1.5 gives 1.
    constexpr std::pair<double, double> slow[] = {{0.67, 1},   {0.5, 1.5},  {0.4, 1.6},
                                                  {0.33, 1.7}, {0.29, 1.8}, {0.25, 2}};
    for (const auto& [above, speed] : slow) {
        if (factor > above)
            return speed;
    }
    return factor == 0.25 ? 2.3 : 2.5;
}
} // namespace

bool critter::is_Still() const {
    return myProfile.stayInPlace;
}

// --- legs of a path --------------------------------------------------------------------------------------------------

bool critter::aim_At_Point(int index) {
    // Without a point of that index mapTarget keeps its old value, which set_Next_Location relies
    // on at the ends of the path.
    const auto found = std::ranges::find(walkList, index, &walk_point::index);
    if (found == walkList.end())
        return false;
    mapTarget = *found;
    return true;
}

void critter::set_Next_Location() {
    // The heading is stored in the point being left, so that one is loaded first. From point 3 a
    // critter going forward takes the forward heading of 3 and aims at 4; on the way back it takes
    // the back heading of 3 and aims at 2.
    aim_At_Point(currentPoint);
    set_Direction(turnedAround ? mapTarget.back : mapTarget.forward);
    // At an end of the path the critter heads for the point that it leaves, and so arrives at once.
    aim_At_Point(currentPoint + (turnedAround ? -1 : 1));
}

void critter::check_If_Hit_Target() {
    if (is_Still())
        return;
    // Only the axis of the heading counts, and passing the target is as good as meeting it, since
    // a step may overshoot. Any other heading counts as arrived.
    const bool arrived = dir == "left"    ? x <= mapTarget.x
                         : dir == "right" ? x >= mapTarget.x
                         : dir == "front" ? y >= mapTarget.y
                         : dir == "back"  ? y <= mapTarget.y
                                          : true;
    if (arrived)
        get_Next_Location();
}

void critter::get_Next_Location() {
    if (turnedAround) {
        // With five points, a critter going forward from 4 reaches 5, the size of the list. It
        // then leaves, starts over at 0, or goes back to 4 and turns around.
        --currentPoint;
    } else if (++currentPoint == static_cast<int>(walkList.size())) {
        if (myProfile.freeRoam) {
            leave_Path();
            return;
        }
        if (myProfile.loopPath) {
            currentPoint = 0;
        } else {
            --currentPoint;
            turnedAround = true;
        }
    }
    // Back at the start, a critter that does not roam freely delivers its candy. It leaves only if
    // it runs away and nothing traps it; otherwise it sets out again.
    if (turnedAround && currentPoint == 0) {
        if (!myProfile.freeRoam) {
            carry_Off_Candy();
            if (myProfile.runAway && trapped == 0 && specialTrapped == 0) {
                leave_Path();
                return;
            }
        }
        turnedAround = false;
    }
    set_Next_Location();
}

void critter::leave_Path() {
    // Does nothing if get_Next_Location has already delivered the candy, as myCandy is null by
    // then.
    carry_Off_Candy();
    lastPlace = {x, y};
    myLevel.tell_Left(*this);
    end_All_Effects();
    send_Critter_Escape(*this, *this);
}

void critter::carry_Off_Candy() {
    if (!myCandy)
        return;
    candy& won = *myCandy;
    myCandy = nullptr;
    // With both flags set, check_Candy passes over this candy from now on.
    won.captured = true;
    won.taken = true;
    remove_Child(won.gfx);
    // The picture was at 0, 0 within the critter; outside it needs the critter's own place.
    won.gfx.x = x;
    won.gfx.y = y;
}

void critter::init_Location(walk_points points, const std::string& path, int whichPoint) {
    look_Catchable();
    walkList = std::move(points);
    whichPath = path;
    currentPoint = whichPoint;
    // Aims at the starting point itself to take its coordinates; set_Next_Location then replaces
    // the target with the neighbour.
    aim_At_Point(whichPoint);
    x = mapTarget.x;
    y = mapTarget.y;
    set_Next_Location();
}

void critter::change_Path(walk_points points, const std::string& path, int whichPoint, bool stayInPlace) {
    // Clears the link on both sides, so that the spot no longer points to a critter that walks.
    if (currentSpot)
        std::exchange(currentSpot, nullptr)->myCritter = nullptr;
    walkList = std::move(points);
    whichPath = path;
    currentPoint = whichPoint;
    set_Next_Location();
    myProfile.stayInPlace = stayInPlace;
    // set_Next_Location has set the speed with the old stayInPlace, so it is worked out once more.
    set_Speed();
}

void critter::turnAround(bool dontTurnAroundTwice, bool fromMove) {
    if ((fromMove && find_Effect<effects_TurnedAround>()) || is_Still() || (turnedAround && dontTurnAroundTwice))
        return;
    // The point ahead becomes the one being left. Between 3 and 4 going forward, currentPoint goes
    // from 3 to 4, and the new target is 3.
    currentPoint += turnedAround ? -1 : 1;
    turnedAround = !turnedAround;
    set_Next_Location();
}

// --- direction and speed ---------------------------------------------------------------------------------------------

void critter::set_Direction(const std::string& which) {
    dir = which;
    if (myGfx)
        myGfx->play_From(dir);
    set_Speed();
}

void critter::set_Speed() {
    const double factor = get_Factor(STAT_SPEED);
    const double before = modAttackSpeed;
    modAttackSpeed = factor == 1 ? 1 : get_Attack_Speed(factor);
    // Coming back to 1 from another value needs the cooldowns scaled as well, hence the look at
    // the value before.
    if (factor != 1 || before != 1)
        reset_Attack_CD();
    // A speed of 20 with a factor of 1.5 gives a step of 3. A negative factor counts as 0, so that
    // nobody walks backwards.
    const double step = stopped != 0 || is_Still() ? 0 : myProfile.speed * std::max(factor, 0.0) / 10;
    xSpeed = dir == "right" ? step : dir == "left" ? -step : 0;
    ySpeed = dir == "front" ? step : dir == "back" ? -step : 0;
}

void critter::reset_Attack_CD() {
    for (int slot = 1; slot <= 4; ++slot) {
        if (attack* one = get_Attack(slot))
            one->scale_Cooldown();
    }
}

double critter::get_Effective_Speed() const {
    return myProfile.speed * get_Factor(STAT_SPEED);
}

double critter::get_Effective_Weight() const {
    return myProfile.base_Weight * myProfile.mod_Weight * scale(weightChange, 1) + myProfile.change_Weight;
}

// --- what it meets on its way ----------------------------------------------------------------------------------------

void critter::check_Candy(const std::vector<candy*>& list) {
    if (myProfile.ignoreCandy)
        return;
    // A critter that must drop candy gives its own back and picks up none in this call.
    if (myProfile.dropCandy > 0) {
        return_Candy();
        return;
    }
    if (myCandy)
        return;
    const rect mine = get_Body();
    for (candy* one : list) {
        if (one->taken || one->captured || !mine.overlaps(one->get_Body()))
            continue;
        myCandy = one;
        one->taken = true;
        add_Child(one->gfx);
        one->gfx.x = 0;
        one->gfx.y = 0;
        // One that is already on its way back keeps going, because the first argument forbids a
        // second turn.
        if (!myProfile.freeRoam)
            turnAround(true, false);
        return;
    }
}

void critter::check_Path_Effects(const std::vector<path_effect*>& list, bool isTower) {
    const auto can_Be_Touched = [this] { return myProfile.cantSelect == 0 && alive && inPlay; };
    if (list.empty() || !can_Be_Touched())
        return;
    rect mine = get_Body();
    // Objects that end meanwhile stay in the list until the update is over; new ones are met as well.
    for (std::size_t i = 0; i < list.size(); ++i) {
        path_effect& object = *list[i];
        // Towers meet only objects with affectTower; the others meet all but those with
        // affectTowerOnly.
        if (object.removed || (isTower ? !object.affectTower : object.affectTowerOnly) ||
            !object.isCollision(*this, mine))
            continue;
        object.onCollision(*this);
        // The collision may have made the critter faint, leave or become untouchable, and then the
        // remaining objects must not act on it.
        if (!can_Be_Touched())
            return;
        // It may have moved or changed.
        mine = get_Body();
    }
}
