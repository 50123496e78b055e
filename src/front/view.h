#pragma once

#include "front/sprites.h"
#include "platform/clip.h"

#include <vector>

/// Shows a display list with an SDL renderer.
class stage_view {
public:
    /// The ground is seen where nothing lies. With `waits`, every picture is exact at once; see `sprites`.
    explicit stage_view(SDL_Renderer* onto, rgb ground = 0x2A1440, bool waits = false)
        : pictures(onto, ground, waits) {}

    /// Draws one picture of the clip. `part` says how far the time between the last two ticks has run, from 0 to 1:
    /// what moves is shown that far between its two places.
    /// Says which parts have changed since the last picture.
    const std::vector<SDL_Rect>& draw(const clip& root, const matrix& place, std::uint32_t tick, double part);

    /// What was on the screen is gone: the next picture is laid whole.
    void forget_Picture() { pictures.get_Canvas().forget(); }

    text_painter& get_Texts() { return pictures.get_Texts(); }

private:
    /// What a clip passes on to all in it.
    struct passed {
        sprites::manner how;
        pointer_look look = pointer_look::up;
    };

    void draw_Node(const node& what, const passed& outer);
    void draw_Content(const node& what, const passed& inner);
    void expect(const node& what, const passed& outer);
    void draw_Caret(const text_field& what, const matrix& place);
    matrix find_Place(const node& what, bool& moves) const;

    sprites pictures;
    std::uint32_t now = 0;
    double between = 1;
    /// The size of the stage on the screen, and how long it has been the same.
    double scale = 0;
    int picturesAtScale = 0;
};

/// Remembers where everything stands, once after each tick, for smooth motion between two ticks.
void note_Places(const clip& root, std::uint32_t tick);
