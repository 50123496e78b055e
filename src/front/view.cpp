#include "front/view.h"

#include "platform/text_field.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

/// Colours over colours, as one.
tint mix(const tint& inner, const tint& outer) {
    if (outer.strength <= 0)
        return inner;
    if (inner.strength <= 0)
        return outer;
    const double strength = 1 - (1 - inner.strength) * (1 - outer.strength);
    tint both{0, strength};
    for (const int shift : {0, 8, 16}) {
        const double value = (inner.colour >> shift & 255) * inner.strength * (1 - outer.strength) +
                             (outer.colour >> shift & 255) * outer.strength;
        both.colour |= static_cast<rgb>(std::lround(value / strength)) << shift;
    }
    return both;
}

/// In thirty-two steps, so that a fading tint needs few pictures.
tint round_Tint(const tint& exact) {
    const double strength = std::clamp(std::round(exact.strength * 32) / 32, 0.0, 1.0);
    return strength > 0 ? tint{exact.colour, strength} : tint{};
}

void lay_Over(raster& drawn, const tint& colour) {
    if (colour.strength <= 0)
        return;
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

/// The outside of the shape, spread out softly in one colour.
raster make_Glow(const raster& shape, const glow& shine, double scale) {
    const int reach = std::max(1, static_cast<int>(std::lround(shine.size * scale / 2)));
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
    for (std::size_t i = 0; i < made.pixels.size(); ++i) {
        const auto alpha = static_cast<std::uint32_t>(std::min(255.0, std::max(0.0, strength[i] * 2 * shine.strength)));
        const auto part = [&](int shift) { return (shine.colour >> shift & 255) * alpha / 255 << shift; };
        made.pixels[i] = alpha << 24 | part(16) | part(8) | part(0);
    }
    return made;
}

/// SDL's plain blending takes colours that are not multiplied by their alpha.
void divide_By_Alpha(raster& drawn) {
    for (std::uint32_t& pixel : drawn.pixels) {
        const std::uint32_t alpha = pixel >> 24;
        if (alpha == 0 || alpha == 255)
            continue;
        const auto part = [&](int shift) {
            return std::min<std::uint32_t>(255, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) << shift;
        };
        pixel = alpha << 24 | part(16) | part(8) | part(0);
    }
}

/// How finely a size is told apart: the far end of the picture must not be off by half a pixel.
double get_Steps(const rect& box) {
    const double reach =
        std::max({std::abs(box.x), std::abs(box.y), std::abs(box.right()), std::abs(box.bottom()), 16.0});
    return std::exp2(std::ceil(std::log2(reach)) + 1);
}

bool is_Same_Pose(const node& what, const node::place& p) {
    return what.x == p.x && what.y == p.y && what.scaleX == p.scaleX && what.scaleY == p.scaleY &&
           what.rotation == p.rotation && what.alpha == p.alpha;
}

} // namespace

void note_Places(const clip& root, std::uint32_t tick) {
    for (const node* child : root.get_Children()) {
        if (!child->visible || !child->is_On_Frame())
            continue;
        const node::place here{tick, child->x, child->y, child->scaleX, child->scaleY, child->rotation, child->alpha};
        child->before = child->now.tick + 1 == tick ? child->now : here;
        child->now = here;
        if (const auto* inner = dynamic_cast<const clip*>(child))
            note_Places(*inner, tick);
    }
}

std::size_t stage_view::hash::operator()(const appearance& seen) const {
    std::size_t sum = std::hash<const void*>()(seen.what.get());
    for (const int part : {seen.a, seen.b, seen.c, seen.d, static_cast<int>(seen.colour.colour),
                           static_cast<int>(seen.colour.strength * 32), static_cast<int>(seen.shine.colour),
                           static_cast<int>(seen.isGlow)})
        sum = sum * 1000003 ^ static_cast<std::size_t>(part);
    return sum;
}

/// Between its last two places; but at once where the pointer moved it since, or where it jumped.
matrix stage_view::find_Place(const node& what) const {
    const node::place &from = what.before, &to = what.now;
    if (to.tick != now || !is_Same_Pose(what, to)) {
        what.now = {now, what.x, what.y, what.scaleX, what.scaleY, what.rotation, what.alpha};
        what.before = what.now;
        return what.get_Matrix();
    }
    constexpr double jump = 120;
    if (between >= 1 || is_Same_Pose(what, from) || std::abs(to.x - from.x) > jump || std::abs(to.y - from.y) > jump ||
        from.scaleX * to.scaleX <= 0 || from.scaleY * to.scaleY <= 0 || std::abs(to.rotation - from.rotation) > 90)
        return what.get_Matrix();
    const auto mix = [this](double a, double b) { return a + (b - a) * between; };
    return matrix::from_Pose(mix(from.x, to.x), mix(from.y, to.y), mix(from.scaleX, to.scaleX),
                             mix(from.scaleY, to.scaleY), mix(from.rotation, to.rotation));
}

void stage_view::draw(const clip& root, const matrix& place, std::uint32_t tick, double part) {
    ++frame;
    now = tick;
    between = part;
    SDL_RenderGetViewport(renderer, &window);
    window.x = window.y = 0;
    passed outer;
    outer.place = place;
    draw_Node(root, outer);
    if (frame % 64 == 0)
        forget_Unused();
}

void stage_view::forget_Unused() {
    const auto is_Old = [this](const auto& entry) { return frame - entry.second.lastUse > 600; };
    std::erase_if(sprites, is_Old);
    std::erase_if(writings, is_Old);
}

void stage_view::draw_Node(const node& what, const passed& outer) {
    if (!what.visible || !what.is_On_Frame() || what.alpha <= 0)
        return;
    passed inner = outer;
    inner.place = find_Place(what).inside(outer.place);
    inner.alpha = outer.alpha * std::min(what.alpha, 1.0);
    inner.colour = mix(what.colour, outer.colour);

    const auto draw_Content = [&] {
        if (const auto* inside = dynamic_cast<const clip*>(&what))
            draw_Children(*inside, inner);
        else if (const auto* drawn = dynamic_cast<const shape*>(&what))
            draw_Shape(*drawn, inner);
        else if (const auto* text = dynamic_cast<const text_field*>(&what))
            draw_Text(*text, inner);
    };
    if (!outer.shine) {
        for (const glow& shine : what.glows) {
            inner.shine = &shine;
            draw_Content();
        }
        inner.shine = nullptr;
    }
    draw_Content();
}

void stage_view::draw_Children(const clip& what, const passed& inner) {
    passed below = inner;
    if (what.isButton)
        below.look = what.look;
    for (const node* child : what.get_Children()) {
        if (child->looks & static_cast<std::uint8_t>(below.look))
            draw_Node(*child, below);
    }
}

stage_view::sprite stage_view::make_Sprite(raster drawn, const appearance& seen) const {
    sprite made;
    if (seen.isGlow)
        drawn = make_Glow(drawn, seen.shine, 1);
    else
        lay_Over(drawn, seen.colour);
    made.box = {drawn.left, drawn.top, drawn.width, drawn.height};
    if (drawn.pixels.empty())
        return made;
    made.isOpaque = drawn.is_Opaque();
    divide_By_Alpha(drawn);
    made.texture.reset(
        SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, drawn.width, drawn.height));
    if (!made.texture)
        return made;
    SDL_UpdateTexture(made.texture.get(), nullptr, drawn.pixels.data(), drawn.width * 4);
    return made;
}

void stage_view::show(const sprite& what, const passed& inner) {
    if (!what.texture)
        return;
    const SDL_Rect onto{what.box.x + static_cast<int>(std::lround(inner.place.tx)),
                        what.box.y + static_cast<int>(std::lround(inner.place.ty)), what.box.w, what.box.h};
    if (!SDL_HasIntersection(&onto, &window))
        return;
    const auto alpha = static_cast<Uint8>(std::lround(inner.alpha * 255));
    SDL_SetTextureAlphaMod(what.texture.get(), alpha);
    SDL_SetTextureBlendMode(what.texture.get(),
                            what.isOpaque && alpha == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
    SDL_RenderCopy(renderer, what.texture.get(), nullptr, &onto);
}

void stage_view::draw_Shape(const shape& what, const passed& inner) {
    if (!what.myPicture)
        return;
    const picture& look = *what.myPicture;
    const matrix& place = inner.place;
    const double steps = get_Steps(look.bounds);
    appearance seen;
    seen.what = what.myPicture;
    seen.a = static_cast<int>(std::lround(place.a * steps));
    seen.b = static_cast<int>(std::lround(place.b * steps));
    seen.c = static_cast<int>(std::lround(place.c * steps));
    seen.d = static_cast<int>(std::lround(place.d * steps));
    seen.isGlow = inner.shine != nullptr;
    if (inner.shine) {
        seen.shine = *inner.shine;
        seen.shine.size *= std::hypot(place.a, place.b);
    } else {
        seen.colour = round_Tint(inner.colour);
    }
    sprite& found = sprites[seen];
    if (found.lastUse == 0)
        found = make_Sprite(pictures.draw(look, {seen.a / steps, seen.b / steps, seen.c / steps, seen.d / steps, 0, 0}),
                            seen);
    found.lastUse = frame;
    show(found, inner);
}

void stage_view::draw_Text(const text_field& what, const passed& inner) {
    if (what.text.empty() && !what.hasFocus)
        return;
    appearance seen;
    seen.isGlow = inner.shine != nullptr;
    if (inner.shine)
        seen.shine = *inner.shine;
    else
        seen.colour = round_Tint(inner.colour);
    const text_style& style = what.style;
    const double numbers[] = {inner.place.a,
                              inner.place.b,
                              inner.place.c,
                              inner.place.d,
                              what.box.x,
                              what.box.y,
                              what.box.width,
                              what.box.height,
                              style.size,
                              style.outlineWidth,
                              1.0 * style.colour,
                              1.0 * style.outlineColour,
                              1.0 * static_cast<int>(style.align) + 4 * style.centredDown + 8 * style.wraps +
                                  16 * what.isPassword + 32 * what.hasFocus + 64 * what.isInput,
                              1.0 * seen.colour.colour,
                              seen.colour.strength,
                              seen.isGlow ? seen.shine.size + 1 : 0,
                              1.0 * seen.shine.colour,
                              what.isInput ? 1.0 * static_cast<double>(what.caret) : 0,
                              what.isInput ? 1.0 * static_cast<double>(what.anchor) : 0};
    std::string key(sizeof numbers, '\0');
    std::memcpy(key.data(), numbers, sizeof numbers);
    key += style.font;
    key += '\n';
    key += what.text;
    sprite& found = writings[key];
    if (found.lastUse == 0)
        found = make_Sprite(texts.draw(what, inner.place), seen);
    found.lastUse = frame;
    show(found, inner);

    // The caret is there half of every second.
    if (what.isInput && what.hasFocus && !inner.shine && now / 15 % 2 == 0) {
        const rect caret = inner.place.apply(texts.get_Caret(what));
        const SDL_Rect line{static_cast<int>(std::lround(caret.x)), static_cast<int>(std::lround(caret.y)),
                            std::max(1, static_cast<int>(std::lround(caret.width))),
                            static_cast<int>(std::lround(caret.height))};
        SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
        SDL_SetRenderDrawColor(renderer, static_cast<Uint8>(style.colour >> 16), static_cast<Uint8>(style.colour >> 8),
                               static_cast<Uint8>(style.colour), 255);
        SDL_RenderFillRect(renderer, &line);
    }
}
