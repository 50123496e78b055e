/*
 * Keeps the map of a level within its bounds while it is scrolled, dragged, centred or zoomed.
 * Moves by hand take effect at once, whereas glides are kept as tweens that run advances tick by
 * tick. The bounds depend on the present scale, so scrolling, centring and grabbing first bring a
 * running zoom to its end. Whenever the place is set, take_Along lets the rest follow.
 */
#include "level/level_map.h"

#include "platform/clip.h"
#include "platform/stage.h"

#include <algorithm>
#include <utility>

namespace {

// Takes the two bounds in either order, because they swap when the map becomes smaller than the
// stage.
double clamp_To(double value, double one, double other) {
    return std::clamp(value, std::min(one, other), std::max(one, other));
}

} // namespace

level_map::level_map(clip& shown, clip& shownBorder, std::function<void()> whenMoved)
    : map(shown), border(shownBorder), take_Along(std::move(whenMoved)), levelWidth(map.get_Width()),
      levelHeight(map.get_Height()), home{map.x, map.y} {}

void level_map::run() {
    // moveY is not asked, since it is always started and cleared together with moveX.
    if (moveScale.is_Done() && moveX.is_Done())
        return;
    if (!moveScale.is_Done()) {
        moveScale.run();
        map.scaleX = map.scaleY = moveScale.get();
    }
    if (!moveX.is_Done()) {
        moveX.run();
        moveY.run();
        map.x = moveX.get();
        map.y = moveY.get();
    }
    take_Along();
}

point level_map::get_Half() const {
    return {levelWidth * map.scaleX / 2, levelHeight * map.scaleY / 2};
}

void level_map::show_Border() {
    // Nobody draws a whole screen that lies under the map.
    const point half = get_Half();
    border.visible =
        map.x > half.x || map.x < stage::width - half.x || map.y > half.y || map.y < stage::height - half.y;
}

point level_map::check_Level_Boundry(point where) const {
    const point half = get_Half();
    // The position is the middle of the map. On a stage 800 wide, a map of 1200 may have its
    // middle from 200 to 600; one of 400 gets the same range with the bounds swapped, and so stays
    // wholly on the stage.
    return {clamp_To(where.x, stage::width - half.x, half.x), clamp_To(where.y, stage::height - half.y, half.y)};
}

void level_map::set_Position(point where) {
    const point inside = check_Level_Boundry(where);
    // The player's hand is stronger than a glide.
    moveX = moveY = tween();
    map.x = inside.x;
    map.y = inside.y;
    take_Along();
}

void level_map::scroll(int right, int down) {
    if (right == 0 && down == 0)
        return;
    end_Zoom();
    set_Position({map.x + right, map.y + down});
}

point level_map::move_Screen(double x, double y, double seconds) {
    const point goal = check_Level_Boundry({x, y});
    moveX = tween(map.x, goal.x, seconds);
    moveY = tween(map.y, goal.y, seconds);
    return goal;
}

point level_map::center_On_Point(point onMap, double seconds) {
    end_Zoom();
    const point shown = map.get_Stage_Matrix().apply(onMap);
    const point goal = move_Screen(map.x + 400 - shown.x, map.y + 200 - shown.y, seconds);
    // Nothing has moved yet, so the way still to go is added. A point shown at x 500 whose map may
    // move only 60 to the left will end at 440.
    return {shown.x + goal.x - map.x, shown.y + goal.y - map.y};
}

void level_map::zoom(double change, bool glides) {
    const double scale = std::clamp(zoomedTo + change, smallestZoom, 1.0);
    if (scale == zoomedTo)
        return;
    zoomedTo = scale;
    const double scaleBefore = map.scaleX;
    const point before{map.x, map.y};
    // Jumps to the final scale first, because set_Position needs it for the bounds. A glide then
    // puts the old values back and starts from them, even in the middle of an earlier zoom.
    end_Zoom();
    set_Position(home);
    if (!glides)
        return;
    constexpr double glide = 8.0 / stage::ticksPerSecond;
    moveScale = tween(scaleBefore, scale, glide);
    moveX = tween(before.x, map.x, glide);
    moveY = tween(before.y, map.y, glide);
    map.scaleX = map.scaleY = scaleBefore;
    map.x = before.x;
    map.y = before.y;
    take_Along();
}

void level_map::end_Zoom() {
    moveScale = tween();
    map.scaleX = map.scaleY = zoomedTo;
}

void level_map::grab(point pointer) {
    end_Zoom();
    isHeld = true;
    grip = {pointer.x - map.x, pointer.y - map.y};
}

void level_map::drag(point pointer) {
    if (isHeld)
        set_Position({pointer.x - grip.x, pointer.y - grip.y});
}
