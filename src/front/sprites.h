#pragma once

#include "front/canvas.h"
#include "front/raster.h"
#include "front/text_painter.h"
#include "platform/node.h"

#include <chrono>
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include <SDL.h>

/// The textures of all that is shown. A picture is drawn once for each size and colour in which it rests; while it
/// grows, shrinks or turns, the nearest one at hand is stretched.
class sprites {
public:
    /// How something is shown.
    struct manner {
        matrix place;
        double alpha = 1;
        tint colour;
        /// Set to draw the light round it instead of the thing itself.
        const glow* shine = nullptr;
        /// Its size or turn changes from tick to tick.
        bool moves = false;
    };

    /// With `waits`, every picture is exact at once, however long that takes; else large ones sharpen a little later.
    sprites(SDL_Renderer* onto, rgb ground, bool waits);

    /// Begins a new picture; `scale` is the size of the stage in it.
    void start(double scale);
    void show(const std::shared_ptr<const picture>& what, const manner& how);
    void show(const text_field& what, const manner& how);
    /// Draws a picture before it is first shown: a large one in another thread, others when there is time.
    void expect(const std::shared_ptr<const picture>& what, const manner& how);

    text_painter& get_Texts() { return texts; }
    canvas& get_Canvas() { return screen; }

private:
    /// Size and turn in steps too small to notice, and the colours.
    struct look {
        // The colour first: that is where looks of the same thing differ most.
        tint colour;
        int a = 0, b = 0, c = 0, d = 0;
        std::optional<glow> shine;
        bool operator==(const look&) const = default;
        bool is_Plain() const { return colour.strength == 0 && !shine; }
    };
    struct sprite {
        look seen;
        tiles pieces;
        std::uint32_t lastUse = 0;
        /// Kept for small pictures, so that a new colour needs no new drawing.
        raster drawn;
        /// On its way from another thread.
        std::future<raster> coming;
    };
    /// All looks of one picture.
    struct family {
        std::shared_ptr<const picture> what;
        double steps = 1;
        std::vector<std::unique_ptr<sprite>> all;
        std::uint32_t lastUse = 0;
    };
    using maker = std::function<raster(const matrix&)>;

    bool is_Drawn(const picture& what) const;
    bool is_Large(const picture& what, const matrix& place) const;
    family& get_Family(const std::shared_ptr<const picture>& what);
    void show(family& known, const manner& how, const maker& draw);
    static look describe(const manner& how, const matrix& size, double steps);
    sprite* find(family& known, const look& wanted) const;
    /// The closest one in the same colours that can be stretched to the wanted size.
    sprite* find_Near(family& known, const look& wanted) const;
    sprite& make(family& known, const look& wanted, const maker& draw);
    /// One that will do while the thing grows or shrinks.
    sprite& make_For_Motion(family& known, const look& wanted, const maker& draw);
    /// One that another thread draws.
    sprite& make_Later(family& known, const look& wanted) const;
    static raster colour(raster drawn, const look& wanted);
    static double get_Scale(const look& seen, double steps);
    /// For a picture that turns: quicker than drawing it anew.
    sprite& make_Turned(family& known, const look& wanted, const maker& draw);
    void fill(sprite& made, raster drawn) const;
    void fill_If_Ready(sprite& made) const;
    void copy(const sprite& what, const manner& how);
    void stretch(const sprite& what, const manner& how, double steps);
    void forget_Unused();
    /// New pictures have taken their time in this frame.
    bool is_Late() const;

    SDL_Renderer* renderer;
    canvas screen;
    bool isPatient;
    bool turnsSlowly;
    rasteriser pictures;
    text_painter texts;
    std::unordered_map<const picture*, family> known;
    std::unordered_map<std::string, family> writings;
    double stageScale = 1;
    /// On new pictures in this frame.
    std::chrono::steady_clock::duration spent{};
    bool hasLateOne = false;
    std::uint32_t frame = 0;
};
