#pragma once

#include "platform/geometry.h"
#include "platform/tween.h"

#include <functional>

class clip;

/// The map of a level as the player moves it: it scrolls, glides, zooms and hangs in the hand, always within its
/// bounds. The level's screen owns it.
class level_map {
public:
    static constexpr double smallestZoom = 0.25;

    /// The map has its full size, and lies where every zoom will bring it back to. The border is seen round one that
    /// has become smaller than the screen; `whenMoved` brings along what is no part of the map.
    level_map(clip& shown, clip& shownBorder, std::function<void()> whenMoved);

    /// One tick of a glide.
    void run();
    void show_Border();

    void scroll(int right, int down);
    /// Scrolls until the point of the map is in the middle, or as near as the map allows, and tells where that is.
    point center_On_Point(point onMap, double seconds = 0.2);

    /// Goes to the next step, in a glide or at once.
    void zoom(double change, bool glides);
    double get_Zoom() const { return zoomedTo; }

    void grab(point pointer);
    void drag(point pointer);
    void let_Go() { isHeld = false; }

private:
    /// Half the size that the map has now.
    point get_Half() const;
    point check_Level_Boundry(point where) const;
    void set_Position(point where);
    /// Glides there, within the bounds, and tells where that is.
    point move_Screen(double x, double y, double seconds);
    void end_Zoom();

    clip& map;
    clip& border;
    std::function<void()> take_Along;
    double levelWidth;
    double levelHeight;
    point home;

    tween moveX;
    tween moveY;
    tween moveScale;
    /// Where a glide leads.
    double zoomedTo = 1;

    bool isHeld = false;
    /// What the pointer holds of the map.
    point grip;
};
