/*
 * Splits a raster into textures and lays them on the screen, either pixel for pixel or through a
 * matrix. The constructor decides whether the textures can do without an alpha channel; both ways
 * of drawing then multiply the common alpha back in. Alpha and blend mode stay with an SDL texture
 * from one call to the next, so they are set again before each use. Without a graphics card, edges
 * are rounded to whole pixels.
 */
#include "front/tiles.h"

#include "platform/report.h"

#include <algorithm>
#include <cmath>

namespace {

// In pixels along each side: a picture 2500 wide is split into 1024, 1024 and 452.
constexpr int largest = 1024;

/// A part of a texture that lies turned on the screen, as two triangles.
void add_Triangles(std::vector<SDL_Vertex>& corners, const matrix& place, const rect& box, const rect& part,
                   Uint8 alpha) {
    // Corners 0 and 1 are the upper ones, 2 and 3 the lower, and odd ones lie on the right. The
    // triangles share the edge from 1 to 2.
    constexpr int order[] = {0, 1, 2, 2, 1, 3};
    for (const int corner : order) {
        const point at{corner % 2 == 1 ? part.right() : part.x, corner > 1 ? part.bottom() : part.y};
        const point shown = place.apply(at);
        // The position is the turned point, but the place in the texture comes from the unturned
        // one, as a share of the whole box and not of the cell.
        corners.push_back(
            {{static_cast<float>(shown.x), static_cast<float>(shown.y)},
             {255, 255, 255, alpha},
             {static_cast<float>((at.x - box.x) / box.width), static_cast<float>((at.y - box.y) / box.height)}});
    }
}

/// Without a graphics card, SDL multiplies places in the texture by the area on the screen, in 32 bits: a large turned
/// texture is laid in cells that stay far below that.
std::vector<SDL_Vertex> cut(const matrix& place, const rect& box, const rect& seen, Uint8 alpha) {
    constexpr double mostPixels = 250'000;
    // The determinant tells how much the matrix enlarges an area. A box of 1024 by 1024 at full
    // size is 4.2 times the limit, whose root is 2.05, so it is laid in 3 by 3 cells. The clamp
    // allows 1 to 64 cells a side.
    const double area = std::abs(place.a * place.d - place.b * place.c) * box.width * box.height;
    const int count = static_cast<int>(std::ceil(std::sqrt(std::clamp(area / mostPixels, 1.0, 4096.0))));
    const double width = box.width / count, height = box.height / count;
    std::vector<SDL_Vertex> corners;
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < count; ++column) {
            const rect part{box.x + column * width, box.y + row * height, width, height};
            if (place.apply(part).overlaps(seen))
                add_Triangles(corners, place, box, part, alpha);
        }
    }
    return corners;
}

// Expects 0 to 1, and 0.5 gives 128. Beyond that the byte wraps round: 1.01 would give 2, almost
// invisible.
Uint8 to_Byte(double alpha) {
    return static_cast<Uint8>(std::lround(alpha * 255));
}

} // namespace

// SDL returns 0 on success, so a renderer that gives no information counts as one with a card.
bool has_Card(SDL_Renderer* renderer) {
    SDL_RendererInfo info{};
    return SDL_GetRendererInfo(renderer, &info) != 0 || (info.flags & SDL_RENDERER_SOFTWARE) == 0;
}

tiles::tiles(SDL_Renderer* onto, raster drawn)
    : whole{drawn.left, drawn.top, drawn.width, drawn.height}, hasCard(has_Card(onto)) {
    // The first picture gets 1, so 0 is left for tiles made without one.
    static std::uint64_t made = 0;
    number = ++made;
    const std::optional<std::uint8_t> alpha = drawn.get_Alpha();
    isOpaque = alpha == 255;
    // SDL multiplies colours by alpha when it blends, so they must not be multiplied already.
    divide_By_Alpha(drawn);
    // With the same alpha for all, as in what darkens a screen, SDL blends several times as fast when the texture has
    // none. What is opaque it then copies in whole rows, but past the cache: in a small window, all that follows would
    // wait.
    constexpr std::size_t mostCached = 1 << 20;
    // Without a card, an opaque picture of 1000 by 1000 stays below the limit and keeps its alpha,
    // while one of 1280 by 1024 loses it. An evenly translucent one loses it at any size.
    const bool skipsAlpha = alpha && !hasCard && (!isOpaque || count_Pixels() > mostCached);
    if (skipsAlpha)
        alphaOfAll = *alpha / 255.0;
    const SDL_PixelFormatEnum format = skipsAlpha ? SDL_PIXELFORMAT_RGB888 : SDL_PIXELFORMAT_ARGB8888;
    for (int y = 0; y < drawn.height; y += largest) {
        for (int x = 0; x < drawn.width; x += largest) {
            const int width = std::min(largest, drawn.width - x);
            const int height = std::min(largest, drawn.height - y);
            tile one;
            one.box = {drawn.left + x, drawn.top + y, width, height};
            one.texture.reset(SDL_CreateTexture(onto, format, SDL_TEXTUREACCESS_STATIC, width, height));
            // The other parts are still made, so a failure leaves a gap and not an empty picture,
            // unless all fail.
            if (!one.texture) {
                report_Once(std::string("a picture has no room on the graphics card: ") + SDL_GetError());
                continue;
            }
            // The row length is that of the whole picture, so each step down skips the pixels of
            // neighbouring parts.
            SDL_UpdateTexture(one.texture.get(), nullptr, drawn.pixels.data() + std::size_t(y) * drawn.width + x,
                              drawn.width * 4);
            SDL_SetTextureScaleMode(one.texture.get(), SDL_ScaleModeLinear);
            all.push_back(std::move(one));
        }
    }
}

void tiles::copy(SDL_Renderer* onto, int x, int y, double alpha, const SDL_Rect& part) const {
    const Uint8 shown = to_Byte(alpha * alphaOfAll);
    for (const tile& one : all) {
        const SDL_Rect place{one.box.x + x, one.box.y + y, one.box.w, one.box.h};
        SDL_Rect seen;
        if (!SDL_IntersectRect(&place, &part, &seen))
            continue;
        // Source and target have the same size, so nothing is scaled and pixels stay exact.
        const SDL_Rect from{seen.x - place.x, seen.y - place.y, seen.w, seen.h};
        SDL_SetTextureAlphaMod(one.texture.get(), shown);
        // An opaque picture that is fading must still blend, so plain copying also needs full
        // alpha.
        SDL_SetTextureBlendMode(one.texture.get(), isOpaque && shown == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
        SDL_RenderCopy(onto, one.texture.get(), &from, &seen);
    }
}

void tiles::stretch(SDL_Renderer* onto, const matrix& place, double alpha, const SDL_Rect& window) const {
    const rect seen{0, 0, 1.0 * window.w, 1.0 * window.h};
    const Uint8 alphaShown = to_Byte(alpha * alphaOfAll);
    // Mirrored pictures count as turned, since their width or height would be negative; they go
    // through triangles.
    const bool isUpright = place.b == 0 && place.c == 0 && place.a > 0 && place.d > 0;
    for (const tile& one : all) {
        const rect box{1.0 * one.box.x, 1.0 * one.box.y, 1.0 * one.box.w, 1.0 * one.box.h};
        const rect shown = place.apply(box);
        if (!shown.overlaps(seen))
            continue;
        SDL_SetTextureBlendMode(one.texture.get(), SDL_BLENDMODE_BLEND);
        if (isUpright) {
            // Without a card, SDL leaves out parts of pixels: neighbours share the edge between them.
            const auto to_Edge = [this](double at) { return static_cast<float>(hasCard ? at : std::round(at)); };
            // Edges are rounded, not widths. Two parts 10.4 wide have edges at 0, 10 and 21 and so
            // meet; rounding each width to 10 would leave a gap.
            const float left = to_Edge(shown.x), top = to_Edge(shown.y);
            const SDL_FRect exact{left, top, to_Edge(shown.right()) - left, to_Edge(shown.bottom()) - top};
            SDL_SetTextureAlphaMod(one.texture.get(), alphaShown);
            SDL_RenderCopyF(onto, one.texture.get(), nullptr, &exact);
            continue;
        }
        // The corners carry the alpha here, so the texture's own is set to full.
        const std::vector<SDL_Vertex> corners = cut(place, box, seen, alphaShown);
        SDL_SetTextureAlphaMod(one.texture.get(), 255);
        SDL_RenderGeometry(onto, one.texture.get(), corners.data(), static_cast<int>(corners.size()), nullptr, 0);
    }
}
