#pragma once

#include "platform/drawing.h"
#include "platform/svg_art.h"

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include <cairo.h>
#include <librsvg/rsvg.h>

struct cairo_release {
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
};
using surface_ptr = std::unique_ptr<cairo_surface_t, cairo_release>;
using context_ptr = std::unique_ptr<cairo_t, cairo_release>;
using svg_ptr = std::unique_ptr<RsvgHandle, cairo_release>;

/// A picture in pixels. Each pixel is 0xAARRGGBB, its colours already multiplied by its alpha.
struct raster {
    int width = 0;
    int height = 0;
    /// Where its first pixel lies, seen from the origin of what it shows.
    int left = 0;
    int top = 0;
    std::vector<std::uint32_t> pixels;

    /// An empty one that holds the rectangle.
    static raster around(const rect& box);
    /// The pixels for cairo; the raster must outlive it.
    surface_ptr as_Surface();
    /// A context that draws into the pixels, with the origin in place. The raster must outlive it.
    context_ptr draw_Into();
    /// Lets go of empty rows and columns at the borders.
    void trim();
    /// That of every pixel; none where they differ.
    std::optional<std::uint8_t> get_Alpha() const;
};

/// Turns pictures into pixels.
class rasteriser {
public:
    /// The picture at the size and turn of the transform; its own move is left out.
    raster draw(const picture& what, const matrix& size);
    /// Lets go of the drawings that were not needed since the last time.
    void forget_Unused();

private:
    struct loaded {
        svg_ptr handle;
        bool isNeeded = true;
    };

    RsvgHandle* get_Handle(const std::shared_ptr<const svg_drawing>& drawn);
    raster draw_Svg(const svg_picture& what, const matrix& size);
    /// One layer, placed without a turn. `extent` is what it covers of the drawing.
    static raster draw_Upright(RsvgHandle* handle, const svg_picture& what, const rect& extent, const matrix& place);
    static void draw_Rows(RsvgHandle* handle, const svg_picture& what, const matrix& place, raster& into, int from,
                          int to);

    std::map<std::shared_ptr<const svg_drawing>, loaded> handles;
};

/// The pixels of a picture in another size and turn.
raster redraw(raster& from, const matrix& change, cairo_filter_t how = CAIRO_FILTER_BILINEAR);

cairo_matrix_t to_Cairo(const matrix& m);
/// SDL's plain blending takes colours that are not multiplied by their alpha. Empty pixels take the colour beside them:
/// it shows at the edges of a stretched picture.
void divide_By_Alpha(raster& drawn);
void set_Paint(cairo_t* context, const paint& colour);
