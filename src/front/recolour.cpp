/*
 * Works on the premultiplied pixels of finished rasters. lay_Over mixes a colour into a raster in
 * place and keeps its alpha, while make_Glow builds a new, larger raster from nothing but the
 * alpha of a shape. Both give premultiplied pixels again.
 */
#include "front/recolour.h"

#include <algorithm>
#include <cmath>

void lay_Over(raster& drawn, const tint& colour) {
    // Counts in 256ths, and must come from 0 to 1 because 256 - strength is unsigned. An opaque
    // part of 100 under 200 at strength 0.5 becomes (100 * 128 + 200 * 128) >> 8 = 150.
    const auto strength = static_cast<std::uint32_t>(std::lround(colour.strength * 256));
    const std::uint32_t red = colour.colour >> 16 & 255, green = colour.colour >> 8 & 255, blue = colour.colour & 255;
    for (std::uint32_t& pixel : drawn.pixels) {
        const std::uint32_t alpha = pixel >> 24;
        const auto part = [&](int shift, std::uint32_t over) {
            return ((pixel >> shift & 255) * (256 - strength) + over * alpha / 255 * strength) >> 8 << shift;
        };
        pixel = alpha << 24 | part(16, red) | part(8, green) | part(0, blue);
    }
}

raster make_Glow(const raster& shape, const glow& shine) {
    // Each of the two blurs spreads by reach, so the border holds both and one pixel more: size 12
    // gives reach 3 and border 7.
    const int reach = std::max(1, static_cast<int>(std::lround(shine.size / 4)));
    const int border = reach * 2 + 1;
    raster made = raster::around(
        {1.0 * shape.left - border, 1.0 * shape.top - border, shape.width + 2.0 * border, shape.height + 2.0 * border});
    std::vector<std::uint32_t> strength(made.pixels.size());
    for (int y = 0; y < shape.height; ++y) {
        for (int x = 0; x < shape.width; ++x)
            strength[static_cast<std::size_t>((y + border) * made.width + x + border)] =
                shape.pixels[static_cast<std::size_t>(y * shape.width + x)] >> 24;
    }
    // Two even blurs in each direction look like a round one.
    std::vector<std::uint32_t> line(static_cast<std::size_t>(std::max(made.width, made.height)));
    const auto blur = [&](int start, int step, int length) {
        std::uint32_t sum = 0;
        for (int i = 0; i < length; ++i)
            line[static_cast<std::size_t>(i)] = strength[static_cast<std::size_t>(start + i * step)];
        for (int i = 0; i < std::min(reach, length); ++i)
            sum += line[static_cast<std::size_t>(i)];
        // The sum slides along instead of being added up anew. Line keeps the old values, since
        // strength is overwritten on the way. Pixels beyond the ends count as 0, so the divisor
        // stays the same.
        for (int i = 0; i < length; ++i) {
            if (i + reach < length)
                sum += line[static_cast<std::size_t>(i + reach)];
            if (i - reach > 0)
                sum -= line[static_cast<std::size_t>(i - reach - 1)];
            strength[static_cast<std::size_t>(start + i * step)] = sum / static_cast<std::uint32_t>(2 * reach + 1);
        }
    };
    for (int pass = 0; pass < 2; ++pass) {
        for (int y = 0; y < made.height; ++y)
            blur(y * made.width, 1, made.width);
        for (int x = 0; x < made.width; ++x)
            blur(x, made.width, made.height);
    }
    // A blurred value of 255 at strength 1 gives 230 * (1 - 1/e), cut to 145.
    for (std::size_t i = 0; i < made.pixels.size(); ++i) {
        // Strong ones stay soft at their rim instead of filling up to a hard one.
        const auto alpha = static_cast<std::uint32_t>(230 * (1 - std::exp(strength[i] / -255.0 * shine.strength)));
        const auto part = [&](int shift) { return (shine.colour >> shift & 255) * alpha / 255 << shift; };
        made.pixels[i] = alpha << 24 | part(16) | part(8) | part(0);
    }
    return made;
}
