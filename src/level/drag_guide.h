#pragma once

#include "platform/geometry.h"

#include <memory>

class clip;

/// A hand that shows a new player what is to be dragged where, again and again, along a line of crumbs.
class drag_Guide {
public:
    drag_Guide();
    ~drag_Guide();

    /// Once a tick, as long as it is needed; both ends in the coordinates of the layer.
    void run(clip& layer, point from, point to);
    void hide();

private:
    std::unique_ptr<clip> picture;
    int age = 0;
};
