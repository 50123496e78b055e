#pragma once

#include "platform/clip.h"

/// What the enemies are after. The level owns it and its clip; a critter that carries it shows the clip.
struct candy {
    explicit candy(clip& shown) : gfx(shown) {}

    clip& gfx;
    /// Somebody carries it now.
    bool taken = false;
    /// It was carried off the map.
    bool captured = false;

    /// What a critter has to touch, in coordinates of the map.
    rect get_Body() const;

private:
    mutable rect body;
};
