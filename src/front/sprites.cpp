/*
 * Draws pictures and texts from finished looks, which are kept from frame to frame. Each picture
 * or text has a family of looks, one for each size, turn and tint or glow that was needed. The
 * show methods for pictures and texts find the family and pass it to a common one, which copies
 * the exact look, stretches a similar one or makes a new one. The time spent on making is added up
 * in `spent` from one start to the next, and once it exceeds the budget, work is put off where
 * something else can be shown. Large pictures can be drawn in other threads; their textures are
 * made later by fill, on the caller's side.
 */
#include "front/sprites.h"

#include "front/recolour.h"
#include "platform/text_field.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstring>
#include <functional>
#include <utility>

namespace {

/// Pictures of more pixels than this may take longer than a frame.
constexpr double largePixels = 700'000;
/// How long drawing may take in one frame.
constexpr std::chrono::milliseconds budget(6);
/// Pictures of fewer pixels are kept beside their textures.
constexpr std::size_t mostKept = 65536;

// The way back from the whole numbers of a look: with 64 steps, 96 means a factor of 1.5.
matrix to_Matrix(int a, int b, int c, int d, double steps) {
    return {a / steps, b / steps, c / steps, d / steps, 0, 0};
}

// One factor for both directions, the root of the area: 2 across and 8 down give 4. Turning and
// mirroring do not change it.
double get_Size(const matrix& m) {
    return std::sqrt(std::abs(m.a * m.d - m.b * m.c));
}

/// How finely a size is told apart: the far end of the picture must not be off by half a pixel.
double get_Steps(const rect& box) {
    // A reach of 100 gives 2^(7 + 1) = 256 steps. Rounding is off by at most half a step, which at
    // the far end is 100 / 512, or about 0.2 pixels. The 16 keeps tiny boxes at 32 steps or more.
    const double reach =
        std::max({std::abs(box.x), std::abs(box.y), std::abs(box.right()), std::abs(box.bottom()), 16.0});
    return std::exp2(std::ceil(std::log2(reach)) + 1);
}

/// In thirty-two steps, so that a fading tint needs few pictures.
tint round_Tint(const tint& exact) {
    // A strength below 1/64 becomes no tint at all, so that the look equals the plain one and
    // shares its picture.
    const double strength = std::clamp(std::round(exact.strength * 32) / 32, 0.0, 1.0);
    return strength > 0 ? tint{exact.colour, strength} : tint{};
}

/// The size and turn in steps that move the far end of a picture by half a pixel.
matrix round_Coarsely(const matrix& m, double reach) {
    const auto round_Length = [reach](double length) { return std::round(length * reach) / reach; };
    const double width = std::hypot(m.a, m.b), height = std::hypot(m.c, m.d);
    // An angle of 1 / radius moves the far end by one unit: with a reach of 128 at full size, the
    // turns are 1/128 radian apart.
    const double step = 1 / std::max(1.0, reach * std::max(width, height));
    const double turn = std::round(std::atan2(m.b, m.a) / step) * step;
    // The second axis has an angle of its own, so that slanted and mirrored forms survive the
    // rounding.
    const double lean = std::round(std::atan2(-m.c, m.d) / step) * step;
    return {std::cos(turn) * round_Length(width),
            std::sin(turn) * round_Length(width),
            -std::sin(lean) * round_Length(height),
            std::cos(lean) * round_Length(height),
            0,
            0};
}

} // namespace

// With `waits` set no picture counts as late or large and expect does nothing, so each one is
// drawn sharp at the moment it is shown.
sprites::sprites(SDL_Renderer* onto, rgb ground, bool waits)
    : renderer(onto), screen(onto, ground), isPatient(waits), turnsSlowly(!has_Card(onto)) {}

// Has to come before the pictures of a frame: it gives them a new frame number and a fresh budget.
void sprites::start(double scale) {
    ++frame;
    spent = {};
    hasLateOne = false;
    stageScale = scale;
    screen.start();
    if (frame % 64 == 0)
        forget_Unused();
}

void sprites::forget_Unused() {
    // Large pictures take long to draw: the last ones stay for the way back to their screen, as far as there is room.
    constexpr std::size_t room = 64 << 20;
    std::vector<const sprite*> large;
    for (const auto& [what, looks] : known) {
        for (const auto& one : looks.all) {
            if (one->pieces.count_Pixels() >= mostKept)
                large.push_back(one.get());
        }
    }
    // The last used come first, and the sum below runs until the room is full. The one that goes
    // beyond it and all older ones lose their protection.
    std::ranges::sort(large, std::greater(), &sprite::lastUse);
    std::size_t taken = 0;
    const auto end = std::ranges::find_if(
        large, [&taken](const sprite* one) { return (taken += one->pieces.count_Pixels()) > room; });
    large.erase(end, large.end());
    // Now by address, as the binary search below needs it.
    std::ranges::sort(large);

    // 600 frames are ten seconds at 60 frames a second.
    const auto is_Old = [this](std::uint32_t use) { return frame - use > 600; };
    const auto clear = [&](auto& families) {
        for (auto& entry : families)
            std::erase_if(entry.second.all, [&](const auto& one) {
                return is_Old(one->lastUse) && !std::ranges::binary_search(large, one.get());
            });
        // A family goes only when it has no looks left and was not asked for lately either.
        std::erase_if(families,
                      [&](const auto& entry) { return is_Old(entry.second.lastUse) && entry.second.all.empty(); });
    };
    clear(known);
    clear(writings);
    if (frame % 1024 == 0)
        pictures.forget_Unused();
}

bool sprites::is_Late() const {
    return !isPatient && spent > budget;
}

// A look that another thread is still drawing has no pieces yet and does not count.
bool sprites::is_Drawn(const picture& what) const {
    const auto looks = known.find(&what);
    return looks != known.end() &&
           std::ranges::any_of(looks->second.all, [](const auto& one) { return !one->pieces.is_Empty(); });
}

void sprites::show(const std::shared_ptr<const picture>& what, const manner& how) {
    // One new picture always gets its turn: what turns or fades may need all the time, frame after frame.
    if (is_Late() && !is_Drawn(*what) && std::exchange(hasLateOne, true)) {
        // Goes back through the earlier pages to one that can be shown at once. The search ends at
        // the first page, or where a ring of pages comes round to this picture.
        auto page = what->pageBefore.lock();
        const bool isPage = page != nullptr;
        while (page && page != what && !is_Drawn(*page))
            page = page->pageBefore.lock();
        // This page is drawn already, so the call does not come back to this branch.
        if (page && page != what)
            show(page, how);
        // A new walker can wait for the next frame.
        if (isPage)
            return;
    }
    show(get_Family(what), how, [&](const matrix& size) { return pictures.draw(*what, size); });
}

// Families are found by the address of the picture. The family shares ownership of it, so no other
// picture can get the same address while the entry exists.
sprites::family& sprites::get_Family(const std::shared_ptr<const picture>& what) {
    family& looks = known[what.get()];
    if (!looks.what) {
        looks.what = what;
        looks.steps = get_Steps(what->bounds);
    }
    return looks;
}

bool sprites::is_Large(const picture& what, const matrix& place) const {
    // Measured in pixels on the screen: 1000 by 500 at a scale of 1.5 makes 1,125,000 and is
    // large, at a scale of 1 it is not.
    const double size = what.bounds.width * what.bounds.height;
    return !isPatient && size * std::abs(place.a * place.d - place.b * place.c) > largePixels;
}

// Prepares a picture that is not shown yet. Calling it in each frame keeps all looks of the
// picture from growing old, and takes over a large one as soon as its thread is done.
void sprites::expect(const std::shared_ptr<const picture>& what, const manner& how) {
    if (isPatient || how.moves)
        return;
    family& looks = get_Family(what);
    looks.lastUse = frame;
    for (const auto& one : looks.all)
        one->lastUse = frame;
    if (!is_Large(*what, how.place)) {
        // Small ones are drawn one after the other, as time allows.
        if (looks.all.empty() && spent < budget)
            make(looks, describe(how, how.place, looks.steps),
                 [&](const matrix& size) { return pictures.draw(*what, size); });
        return;
    }
    const look wanted = describe(how, how.place, looks.steps);
    // This also finds a look that is still being drawn, so a large one is not begun twice.
    sprite* coming = find(looks, wanted);
    if (!coming)
        coming = &make_Later(looks, wanted);
    coming->lastUse = frame;
    fill_If_Ready(*coming);
}

void sprites::show(const text_field& what, const manner& how) {
    const text_style& style = what.style;
    // All that changes the drawn text has to be in the key, or an old picture would be shown for
    // it. The flags share one number: an alignment of 1 with wrapping gives 1 + 8 = 9. Caret and
    // anchor count only for input fields.
    const std::array<double, 11> numbers{what.box.x,
                                         what.box.y,
                                         what.box.width,
                                         what.box.height,
                                         style.size,
                                         style.outlineWidth,
                                         1.0 * style.colour,
                                         1.0 * style.outlineColour,
                                         1.0 * static_cast<int>(style.align) + 4 * style.centredDown + 8 * style.wraps +
                                             16 * what.isPassword + 32 * what.hasFocus + 64 * what.isInput,
                                         what.isInput ? 1.0 * static_cast<double>(what.caret) : 0,
                                         what.isInput ? 1.0 * static_cast<double>(what.anchor) : 0};
    std::string key(sizeof numbers, '\0');
    std::memcpy(key.data(), numbers.data(), sizeof numbers);
    key += style.font;
    key += '\n';
    key += what.text;
    family& looks = writings[key];
    // `what` stays empty for texts. They therefore never count as large and never get to
    // make_Later, whose thread needs a picture.
    looks.steps = get_Steps(what.box);
    show(looks, how, [&](const matrix& size) { return texts.draw(what, size); });
}

// The look found may still be without pieces; whoever copies it has to look at `coming` first.
sprites::sprite* sprites::find(family& looks, const look& wanted) const {
    for (const auto& one : looks.all) {
        if (one->seen == wanted)
            return one.get();
    }
    return nullptr;
}

double sprites::get_Scale(const look& seen, double steps) {
    return get_Size(to_Matrix(seen.a, seen.b, seen.c, seen.d, steps));
}

sprites::sprite* sprites::find_Near(family& looks, const look& wanted) const {
    const matrix size = to_Matrix(wanted.a, wanted.b, wanted.c, wanted.d, looks.steps);
    const double scale = get_Size(size);
    sprite* best = nullptr;
    double bestRatio = 0;
    for (const auto& one : looks.all) {
        if (one->seen.colour != wanted.colour || one->seen.shine.has_value() != wanted.shine.has_value() ||
            one->pieces.is_Empty())
            continue;
        // The 0.8 puts the ideal at 1.25 times the wanted size: a ratio of 1.5 (log 1.2 = 0.18)
        // beats an exact 1 (0.22 from zero). The 1e-6 is for things shrunk to nothing.
        const double ratio = get_Scale(one->seen, looks.steps) / std::max(scale, 1e-6);
        // Rather one that is too large than one that is too small.
        if (!best || std::abs(std::log(ratio * 0.8)) < std::abs(std::log(bestRatio * 0.8))) {
            best = one.get();
            bestRatio = ratio;
        }
    }
    return best;
}

// The position is left out, so that a picture that only moves keeps its look. With a glow the tint
// is ignored.
sprites::look sprites::describe(const manner& how, const matrix& size, double steps) {
    const auto to_Steps = [steps](double value) { return static_cast<int>(std::lround(value * steps)); };
    look seen{{}, to_Steps(size.a), to_Steps(size.b), to_Steps(size.c), to_Steps(size.d), {}};
    if (how.shine) {
        seen.shine = *how.shine;
        // The glow is laid on the finished pixels, so its size grows with the picture: 4 at a
        // scale of 1.5 becomes 6.
        seen.shine->size *= std::hypot(size.a, size.b);
    } else {
        seen.colour = round_Tint(how.colour);
    }
    return seen;
}

void sprites::show(family& looks, const manner& how, const maker& draw) {
    looks.lastUse = frame;
    // Without a graphics card, turning a texture takes far longer than drawing the picture in its turned form once.
    const bool isTurned = how.place.b != 0 || how.place.c != 0;
    // 512 steps stand for a reach of up to 256; larger pictures are stretched even without a card.
    const bool isCoarse = how.moves && turnsSlowly && isTurned && looks.steps <= 512;
    const matrix place = isCoarse ? round_Coarsely(how.place, looks.steps / 2) : how.place;
    const look wanted = describe(how, place, looks.steps);
    sprite* exact = find(looks, wanted);
    if (exact)
        fill_If_Ready(*exact);
    if (exact && !exact->coming.valid()) {
        exact->lastUse = frame;
        copy(*exact, how);
        return;
    }

    if (isCoarse) {
        copy(make_Turned(looks, wanted, draw), how);
        return;
    }
    sprite* near = find_Near(looks, wanted);
    // There is nothing else to show, so this waits for the thread.
    if (exact && !near) {
        // It was expected later than this: the rest of the way is shorter than a new one.
        fill(*exact, exact->coming.get());
        copy(*exact, how);
        return;
    }
    const bool isLarge = looks.what && is_Large(*looks.what, place);
    // What does not fit into this frame is sharpened in the next ones.
    const bool isLate = is_Late();
    if (how.moves) {
        // A moving picture may be stretched from 0.6 of its size upwards: for a wanted size of 1,
        // a look of 0.7 will do and one of 0.5 is replaced, if there is time.
        if (!near || (!isLarge && !isLate && get_Scale(near->seen, looks.steps) < 0.6 * get_Size(place)))
            near = &make_For_Motion(looks, wanted, draw);
    } else if (!near || (!isLarge && !isLate)) {
        // Without a similar look even a large or late picture is drawn here at once, since nothing
        // could stand in for it.
        copy(make(looks, wanted, draw), how);
        return;
    } else if (isLarge) {
        // It is shown stretched until another thread has drawn it.
        if (!exact)
            exact = &make_Later(looks, wanted);
        exact->lastUse = frame;
    }
    near->lastUse = frame;
    stretch(*near, how, looks.steps);
}

// Draws each axis at least as long as the stage scale makes it, so that something growing into
// place needs no new picture on the way. With 256 steps and a stage scale of 1.5, an axis of 96
// becomes 384, and one of 500 stays. The direction is kept; an axis of length 0 has none and gets
// the upright one.
sprites::sprite& sprites::make_For_Motion(family& looks, const look& wanted, const maker& draw) {
    // Most things come to rest at the size of the stage.
    look rest = wanted;
    const int full = static_cast<int>(std::lround(stageScale * looks.steps));
    const auto enlarge = [full](int& x, int& y) {
        const double length = std::hypot(x, y);
        if (length == 0 || length >= full)
            return length != 0;
        x = static_cast<int>(std::lround(x * full / length));
        y = static_cast<int>(std::lround(y * full / length));
        return true;
    };
    if (!enlarge(rest.a, rest.b))
        rest.a = full;
    if (!enlarge(rest.c, rest.d))
        rest.d = full;
    sprite* there = find(looks, rest);
    return there ? *there : make(looks, rest, draw);
}

// The caller sets lastUse. Dropping the look before its drawing is done would wait for the thread,
// as the last future of std::async does.
sprites::sprite& sprites::make_Later(family& looks, const look& wanted) const {
    sprite& later = *looks.all.emplace_back(std::make_unique<sprite>());
    later.seen = wanted;
    // The thread works on copies and a rasteriser of its own, as the family may change meanwhile.
    // It must not touch the renderer.
    later.coming = std::async(std::launch::async, [what = looks.what, wanted, steps = looks.steps] {
        return colour(rasteriser().draw(*what, to_Matrix(wanted.a, wanted.b, wanted.c, wanted.d, steps)), wanted);
    });
    return later;
}

void sprites::fill_If_Ready(sprite& made) const {
    if (made.coming.valid() && made.coming.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        fill(made, made.coming.get());
}

// Also called from the threads of make_Later, so it must not use anything shared.
raster sprites::colour(raster drawn, const look& wanted) {
    if (wanted.shine)
        return make_Glow(drawn, *wanted.shine);
    if (wanted.colour.strength > 0)
        lay_Over(drawn, wanted.colour);
    return drawn;
}

sprites::sprite& sprites::make(family& looks, const look& wanted, const maker& draw) {
    const auto begin = std::chrono::steady_clock::now();
    // What turns or fades for a long time leaves many looks behind.
    constexpr std::size_t most = 96;
    if (looks.all.size() >= most) {
        const auto oldest = std::ranges::min_element(looks.all, {}, [](const auto& one) { return one->lastUse; });
        // A look used in this frame may still be held by a caller, so it stays, even if the family
        // then grows beyond the limit.
        if ((*oldest)->lastUse != frame)
            looks.all.erase(oldest);
    }
    sprite& made = *looks.all.emplace_back(std::make_unique<sprite>());
    made.seen = wanted;
    made.lastUse = frame;
    look plain = wanted;
    plain.colour = {};
    plain.shine.reset();
    // If the wanted look is plain itself, this finds the one just added. It has no pixels yet, so
    // the picture is drawn, and no second plain look is added below.
    const sprite* base = find(looks, plain);
    raster drawn = base && !base->drawn.pixels.empty()
                       ? base->drawn
                       : draw(to_Matrix(wanted.a, wanted.b, wanted.c, wanted.d, looks.steps));
    // Keeps the untinted form of a small picture, so that its next tint only has to be laid over a
    // copy.
    if (!base && drawn.pixels.size() < mostKept) {
        sprite& kept = *looks.all.emplace_back(std::make_unique<sprite>());
        kept.seen = plain;
        kept.lastUse = frame;
        fill(kept, drawn);
    }
    fill(made, colour(std::move(drawn), wanted));
    spent += std::chrono::steady_clock::now() - begin;
    return made;
}

sprites::sprite& sprites::make_Turned(family& looks, const look& wanted, const maker& draw) {
    // From an upright one of at least the same size; the next turns will need it again.
    const matrix size = to_Matrix(wanted.a, wanted.b, wanted.c, wanted.d, looks.steps);
    const double scale = std::max(std::hypot(size.a, size.b), std::hypot(size.c, size.d));
    // Rounded up to the next half power of two, so that a growing picture needs few upright ones:
    // 1.2 becomes 1.41, and 1 stays 1.
    const double larger = std::exp2(std::ceil(std::log2(std::max(scale, 0.01)) * 2) / 2);
    look upright;
    upright.a = upright.d = static_cast<int>(std::lround(larger * looks.steps));
    const matrix uprightSize = to_Matrix(upright.a, 0, 0, upright.d, looks.steps);
    sprite* base = find(looks, upright);
    if (!base)
        base = &make(looks, upright, draw);
    // Must come before the last call of make, which may drop an old look and only then reads the
    // pixels of this one.
    base->lastUse = frame;
    // Also a large one: drawn anew for each turn it would hold up every picture.
    if (base->drawn.pixels.empty())
        base->drawn = draw(uprightSize);
    // From the pixels of the upright picture back to its own units, then on to the turned form:
    // from 1.41 to 1.2 it shrinks to 0.85.
    const matrix back = uprightSize.inverse();
    return make(looks, wanted, [&](const matrix& turned) { return redraw(base->drawn, back.inside(turned)); });
}

void sprites::fill(sprite& made, raster drawn) const {
    // Only small plain looks keep their pixels, as others are made from them. The copy has to be
    // taken before the tiles get the raster.
    if (made.seen.is_Plain() && drawn.pixels.size() < mostKept)
        made.drawn = drawn;
    made.pieces = tiles(renderer, std::move(drawn));
}

// Size and turn are already in the pixels, so only the position counts, rounded to whole pixels to
// keep them sharp.
void sprites::copy(const sprite& what, const manner& how) {
    screen.copy(what.pieces, static_cast<int>(std::lround(how.place.tx)), static_cast<int>(std::lround(how.place.ty)),
                how.alpha);
}

void sprites::stretch(const sprite& what, const manner& how, double steps) {
    // Only the difference is stretched: drawn at 2 and wanted at 1.5, the pieces shrink to 0.75.
    const matrix drawn = to_Matrix(what.seen.a, what.seen.b, what.seen.c, what.seen.d, steps);
    screen.stretch(what.pieces, drawn.inverse().inside(how.place), how.alpha);
}
