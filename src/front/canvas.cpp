/*
 * Collects the layers of one picture and draws only what differs from the picture before. A round
 * is start, then copy, stretch and fill from the lowest layer to the highest, then finish. finish
 * compares layers with layersBefore, turns the differences into rectangles by way of cells, and
 * lays every layer that shows in them. At the end it swaps the two lists, so that this picture is
 * the one the next is measured against. With a graphics card the squares are left out: either
 * everything is drawn or nothing.
 */
#include "front/canvas.h"

#include <algorithm>
#include <cmath>

namespace {

// Red is in the highest of three bytes: 0x336699 gives 0x33, 0x66 and 0x99, since each cast keeps
// the lowest eight bits. With blending off a fill replaces what was there.
void set_Colour(SDL_Renderer* renderer, rgb colour) {
    SDL_SetRenderDrawBlendMode(renderer, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(renderer, static_cast<Uint8>(colour >> 16), static_cast<Uint8>(colour >> 8),
                           static_cast<Uint8>(colour), 255);
}

} // namespace

// The pointer is not compared, since a picture of the round before may be gone by now; its number
// stands for it.
bool canvas::layer::operator==(const layer& other) const {
    const auto has_Same = [&](auto value) { return place.*value == other.place.*value; };
    return number == other.number && colour == other.colour && alpha == other.alpha &&
           isStretched == other.isStretched && has_Same(&matrix::tx) && has_Same(&matrix::ty) && has_Same(&matrix::a) &&
           has_Same(&matrix::b) && has_Same(&matrix::c) && has_Same(&matrix::d);
}

/// The window in squares, and those in which something has changed.
class canvas::cells {
public:
    // Rounds up, so that the edge has squares too: a width of 1000 needs 16, which reach to 1024.
    // take cuts off the rest.
    explicit cells(const SDL_Rect& window)
        : whole(window), across((window.w + size - 1) / size), down((window.h + size - 1) / size),
          marked(static_cast<std::size_t>(across * down)) {}

    void mark(const SDL_Rect& box) {
        walk(box, [](char& cell) { cell = 1; });
    }
    bool touch(const SDL_Rect& box) {
        bool any = false;
        walk(box, [&any](char cell) { any = any || cell; });
        return any;
    }
    // A box outside the window visits no square, so it counts as covered but not as touched.
    bool cover(const SDL_Rect& box) {
        bool all = true;
        walk(box, [&all](char cell) { all = all && cell; });
        return all;
    }

    /// Lets go of the squares and gives them as few rectangles that don't overlap.
    void take(std::vector<SDL_Rect>& parts) {
        for (int y = 0; y < down; ++y) {
            for (int x = 0; x < across; ++x) {
                // Takes the longest marked run to the right, then as many rows below as have the
                // whole run marked. With (0,0), (1,0) and (0,1) marked, this gives one part of 128
                // by 64 and below it one of 64 by 64. Squares are cleared as they are taken, which
                // keeps the parts from overlapping.
                int right = x;
                while (right < across && at(right, y))
                    ++right;
                if (right == x)
                    continue;
                int bottom = y;
                while (bottom < down && std::all_of(&at(x, bottom), &at(x, bottom) + (right - x), std::identity()))
                    std::fill_n(&at(x, bottom++), right - x, 0);
                SDL_Rect part{x * size, y * size, (right - x) * size, (bottom - y) * size};
                SDL_IntersectRect(&part, &whole, &part);
                parts.push_back(part);
            }
        }
    }

private:
    static constexpr int size = 64;

    char& at(int x, int y) { return marked[static_cast<std::size_t>(y * across + x)]; }

    template <class action>
    void walk(const SDL_Rect& box, action act) {
        SDL_Rect seen;
        if (!SDL_IntersectRect(&box, &whole, &seen))
            return;
        // The far edge is exclusive: a box from 60 with a width of 10 ends at 70 and visits
        // columns 0 and 1.
        for (int y = seen.y / size; y * size < seen.y + seen.h; ++y) {
            for (int x = seen.x / size; x * size < seen.x + seen.w; ++x)
                act(at(x, y));
        }
    }

    SDL_Rect whole;
    int across;
    int down;
    std::vector<char> marked;
};

canvas::canvas(SDL_Renderer* onto, rgb colour) : renderer(onto), ground(colour), keepsPicture(!has_Card(onto)) {}

void canvas::start() {
    const SDL_Rect before = window;
    SDL_RenderGetViewport(renderer, &window);
    // Only ever adds a reason to draw everything; a forget() since the last finish must not get
    // lost here.
    isFresh = isFresh || !SDL_RectEquals(&before, &window);
    layers.clear();
}

// Layers wholly outside the window are dropped, so one that moves in or out counts as come or
// gone.
void canvas::add(const layer& made) {
    const SDL_Rect seen{0, 0, window.w, window.h};
    if (SDL_HasIntersection(&made.box, &seen))
        layers.push_back(made);
}

void canvas::copy(const tiles& what, int x, int y, double alpha) {
    SDL_Rect box = what.get_Box();
    box.x += x;
    box.y += y;
    add({.what = &what,
         .number = what.get_Number(),
         .alpha = alpha,
         .place = {1, 0, 0, 1, 1.0 * x, 1.0 * y},
         .box = box});
}

void canvas::stretch(const tiles& what, const matrix& place, double alpha) {
    const SDL_Rect from = what.get_Box();
    const rect to = place.apply(rect{1.0 * from.x, 1.0 * from.y, 1.0 * from.w, 1.0 * from.h});
    // One pixel more than the rounding needs on each side: from 10.3 to 20.6 the box begins at 9
    // and is 13 wide.
    const int left = static_cast<int>(std::floor(to.x)) - 1, top = static_cast<int>(std::floor(to.y)) - 1;
    const SDL_Rect box{left, top, static_cast<int>(std::ceil(to.right())) + 1 - left,
                       static_cast<int>(std::ceil(to.bottom())) + 1 - top};
    add({.what = &what, .number = what.get_Number(), .alpha = alpha, .isStretched = true, .place = place, .box = box});
}

void canvas::fill(const SDL_Rect& box, rgb colour) {
    // The matrix carries position and size because the comparison of layers does not look at the
    // box.
    add({.colour = colour, .place = {1.0 * box.w, 0, 0, 1.0 * box.h, 1.0 * box.x, 1.0 * box.y}, .box = box});
}

/// Both lists have the same order, but for what has come, gone or changed.
void canvas::mark_Changes(cells& changed) const {
    const auto begin = layersBefore.begin(), end = layersBefore.end();
    auto old = begin;
    // Where the next one stood before, if nothing comes or goes until there.
    std::ptrdiff_t expected = 0;
    // Walks both lists side by side. From A B C to A X B C, A is found at once, X is not and gets
    // marked, and B and C are found again behind A, so only the box of X is drawn anew.
    for (const layer& one : layers) {
        constexpr std::ptrdiff_t reach = 8;
        const auto get_Place = [&](std::ptrdiff_t place) {
            return begin + std::clamp(place, old - begin, end - begin);
        };
        // Looks at most 8 places back and 7 ahead, and never before old. A layer that moved
        // farther in the list counts as changed, which costs drawing but leaves no wrong picture.
        const auto last = get_Place(expected + reach);
        const auto same = std::find(get_Place(expected - reach), last, one);
        ++expected;
        if (same == last) {
            changed.mark(one.box);
            continue;
        }
        // Old layers that were passed over are gone from here, and what they covered has to be
        // drawn again.
        for (; old != same; ++old)
            changed.mark(old->box);
        expected = ++old - begin;
    }
    for (; old != end; ++old)
        changed.mark(old->box);
    // A stretched picture would not fit together where it is cut: it is laid whole.
    for (bool grows = true; grows;) {
        grows = false;
        for (const layer& one : layers) {
            // Marking one stretched layer may touch another, hence the repetition. It ends because
            // each further round has marked at least one new square.
            if (one.isStretched && changed.touch(one.box) && !changed.cover(one.box)) {
                changed.mark(one.box);
                grows = true;
            }
        }
    }
}

/// The last opaque picture that covers the part: nothing under it can be seen.
std::optional<std::size_t> canvas::find_Cover(const SDL_Rect& part) const {
    for (std::size_t i = layers.size(); i-- > 0;) {
        const layer& one = layers[i];
        SDL_Rect both;
        if (one.what && one.what->is_Opaque() && one.alpha == 1 && !one.isStretched &&
            SDL_IntersectRect(&one.box, &part, &both) && SDL_RectEquals(&both, &part))
            return i;
    }
    return {};
}

void canvas::lay(const layer& one, const std::vector<SDL_Rect>& where) const {
    if (one.isStretched) {
        // Laid once and whole, whatever the parts. Where a part has a cover above this layer, the
        // cover is laid later and hides it again.
        if (!where.empty())
            one.what->stretch(renderer, one.place, one.alpha, {0, 0, window.w, window.h});
        return;
    }
    if (!one.what)
        set_Colour(renderer, one.colour);
    for (const SDL_Rect& part : where) {
        if (one.what)
            one.what->copy(renderer, static_cast<int>(one.place.tx), static_cast<int>(one.place.ty), one.alpha, part);
        else
            SDL_RenderFillRect(renderer, &part);
    }
}

const std::vector<SDL_Rect>& canvas::finish() {
    const SDL_Rect whole{0, 0, window.w, window.h};
    parts.clear();
    set_Colour(renderer, ground);
    // With a card, any difference redraws the whole window; without one, only the changed squares.
    // If nothing differs, parts stays empty and nothing is drawn.
    if (isFresh || (!keepsPicture && layers != layersBefore)) {
        parts.push_back(whole);
        // Also what lies beside the viewport.
        SDL_RenderClear(renderer);
    } else if (keepsPicture) {
        cells changed(whole);
        mark_Changes(changed);
        changed.take(parts);
    }
    std::vector<std::size_t> lowest;
    for (const SDL_Rect& part : parts) {
        const std::optional<std::size_t> cover = find_Cover(part);
        // Has to happen before any layer is laid, while the renderer still has the colour of the
        // ground.
        if (!cover)
            SDL_RenderFillRect(renderer, &part);
        // Layers below this index are skipped for the part; 0 skips none.
        lowest.push_back(cover.value_or(0));
    }
    std::vector<SDL_Rect> where;
    for (std::size_t i = 0; i < layers.size() && !parts.empty(); ++i) {
        where.clear();
        for (std::size_t part = 0; part < parts.size(); ++part) {
            SDL_Rect seen;
            if (lowest[part] <= i && SDL_IntersectRect(&layers[i].box, &parts[part], &seen))
                where.push_back(seen);
        }
        lay(layers[i], where);
    }
    // The list that ends up in layers is out of date; start clears it.
    std::swap(layers, layersBefore);
    isFresh = false;
    return parts;
}
