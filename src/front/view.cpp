/*
 * Walks the tree of nodes and hands shapes and texts to the sprites, with place, alpha and colour
 * gathered on the way down. Each level works on its own copy of these, so siblings do not affect
 * each other. Places are noted once a tick, and drawing puts a node between its last two. For
 * that, the places must have been noted with the tick that draw is given; otherwise nodes simply
 * stand where they are now.
 */
#include "front/view.h"

#include "platform/text_field.h"

#include <algorithm>
#include <cmath>

namespace {

/// Colours over colours, as one.
tint mix(const tint& inner, const tint& outer) {
    if (outer.strength <= 0)
        return inner;
    if (inner.strength <= 0)
        return outer;
    // What shows through both is multiplied: two strengths of 0.5 make 0.75. A channel of 200
    // under one of 100 then gives 50 + 50, divided by 0.75, which is 133. Both strengths are above
    // 0 here, so the division is sound.
    const double strength = 1 - (1 - inner.strength) * (1 - outer.strength);
    tint both{0, strength};
    for (const int shift : {0, 8, 16}) {
        const double value = (inner.colour >> shift & 255) * inner.strength * (1 - outer.strength) +
                             (outer.colour >> shift & 255) * outer.strength;
        both.colour |= static_cast<rgb>(std::lround(value / strength)) << shift;
    }
    return both;
}

// Exact comparison is enough, because noted places are plain copies of the node's values. The tick
// is left out.
bool is_Same_Place(const node::place& a, const node::place& b) {
    return a.x == b.x && a.y == b.y && a.scaleX == b.scaleX && a.scaleY == b.scaleY && a.rotation == b.rotation;
}

node::place get_Place(const node& what, std::uint32_t tick) {
    return {tick, what.x, what.y, what.scaleX, what.scaleY, what.rotation};
}

} // namespace

// To be called once for each tick: a second call with the same number would wipe out the movement.
// The root itself is not noted, so it is drawn without smoothing.
void note_Places(const clip& root, std::uint32_t tick) {
    for (const node* child : root.get_Children()) {
        // What is skipped here keeps its old tick, with all it contains. If it was noted at 7 and
        // next at 9, it starts afresh instead of gliding in from its old place.
        if (!child->visible || !child->is_On_Frame())
            continue;
        const node::place here = get_Place(*child, tick);
        // Tick 0 never was: what is new has no place before.
        child->before = child->now.tick != 0 && child->now.tick + 1 == tick ? child->now : here;
        child->now = here;
        if (const clip* const inner = child->as_Clip())
            note_Places(*inner, tick);
    }
}

/// Between its last two places; but at once where the pointer moved it since, or where it jumped.
matrix stage_view::find_Place(const node& what, bool& moves) const {
    const node::place &from = what.before, &to = what.now;
    if (to.tick != now || !is_Same_Place(get_Place(what, now), to)) {
        // Both places are overwritten, so the node also stays put for the rest of this tick.
        what.now = get_Place(what, now);
        what.before = what.now;
        return what.get_Matrix();
    }
    if (is_Same_Place(from, to))
        return what.get_Matrix();
    // A scale that changes sign would pass through 0 and vanish halfway, and a turn from 179 to
    // -179 would go the long way round, so both are shown at once.
    constexpr double jump = 120;
    if (std::abs(to.x - from.x) > jump || std::abs(to.y - from.y) > jump || from.scaleX * to.scaleX <= 0 ||
        from.scaleY * to.scaleY <= 0 || std::abs(to.rotation - from.rotation) > 90)
        return what.get_Matrix();
    // Only added, not cleared, so what lies in a growing clip counts as moving too. A mere shift
    // does not count.
    moves = moves || from.scaleX != to.scaleX || from.scaleY != to.scaleY || from.rotation != to.rotation;
    // At 0.25, a way from 10 to 20 has come to 12.5.
    const auto mix = [this](double a, double b) { return a + (b - a) * between; };
    return matrix::from_Pose(mix(from.x, to.x), mix(from.y, to.y), mix(from.scaleX, to.scaleX),
                             mix(from.scaleY, to.scaleY), mix(from.rotation, to.rotation));
}

const std::vector<SDL_Rect>& stage_view::draw(const clip& root, const matrix& place, std::uint32_t tick, double part) {
    now = tick;
    between = part;
    pictures.start(place.a);
    passed outer;
    outer.how.place = place;
    // While the window is dragged to another size, what is there is stretched.
    constexpr int settled = 10;
    // The first picture counts as settled and is sharp at once. After a change of scale the count
    // restarts at 0, so ten frames are stretched before new pictures are drawn.
    if (scale == 0)
        picturesAtScale = settled;
    else
        picturesAtScale = place.a == scale ? picturesAtScale + 1 : 0;
    scale = place.a;
    outer.how.moves = picturesAtScale < settled;
    draw_Node(root, outer);
    return pictures.get_Canvas().finish();
}

// The node itself may be hidden, but hidden children are passed over. It takes the plain matrix
// and not find_Place, which could overwrite the noted places.
void stage_view::expect(const node& what, const passed& outer) {
    if (!what.is_On_Frame())
        return;
    passed inner = outer;
    inner.how.place = what.get_Matrix().inside(outer.how.place);
    if (const auto* drawn = dynamic_cast<const shape*>(&what)) {
        if (drawn->myPicture)
            pictures.expect(drawn->myPicture, inner.how);
    } else if (const clip* const inside = what.as_Clip()) {
        for (const node* child : inside->get_Children()) {
            if (child->visible)
                expect(*child, inner);
        }
    }
}

void stage_view::draw_Node(const node& what, const passed& outer) {
    if (what.isExpected && !what.visible)
        expect(what, outer);
    // The looks are a set of bits; a node is drawn only if it has the bit of the look passed down
    // from the button around it.
    if (!what.visible || !what.is_On_Frame() || what.alpha <= 0 ||
        !(what.looks & static_cast<std::uint8_t>(outer.look)))
        return;
    passed inner = outer;
    inner.how.place = find_Place(what, inner.how.moves).inside(outer.how.place);
    // Capped at 1 so that a node cannot undo the fading of what contains it.
    inner.how.alpha = outer.how.alpha * std::min(what.alpha, 1.0);
    inner.how.colour = mix(what.colour, outer.how.colour);
    // Glows are drawn first and so lie beneath. Each one walks through the whole content again:
    // with two glows, a clip is drawn three times. During such a walk, glows further inside are
    // left out.
    if (!outer.how.shine && !what.glows.empty()) {
        for (const glow& shine : what.glows) {
            inner.how.shine = &shine;
            draw_Content(what, inner);
        }
        inner.how.shine = nullptr;
    }
    draw_Content(what, inner);
}

void stage_view::draw_Content(const node& what, const passed& inner) {
    if (const auto* drawn = dynamic_cast<const shape*>(&what)) {
        if (drawn->myPicture)
            pictures.show(drawn->myPicture, inner.how);
    } else if (const clip* const inside = what.as_Clip()) {
        passed below = inner;
        // The button's state replaces the look for all below it, until another button sets its
        // own.
        if (inside->isButton)
            below.look = inside->look;
        for (const node* child : inside->get_Children())
            draw_Node(*child, below);
    } else if (const auto* text = dynamic_cast<const text_field*>(&what)) {
        // An empty field has nothing to show but can still have a caret. That is left out while a
        // glow is drawn; otherwise it shows in ticks 0 to 14, is gone from 15 to 29, and so on.
        if (!text->text.empty())
            pictures.show(*text, inner.how);
        // The caret is there half of every second.
        if (text->isInput && text->hasFocus && !inner.how.shine && now / 15 % 2 == 0)
            draw_Caret(*text, inner.how.place);
    }
}

void stage_view::draw_Caret(const text_field& what, const matrix& place) {
    const rect caret = place.apply(get_Texts().get_Caret(what));
    // Rounded to whole pixels but at least one wide: at a scale of 0.3, a width of 1.5 would round
    // to 0 and the caret would be lost.
    const SDL_Rect line{static_cast<int>(std::lround(caret.x)), static_cast<int>(std::lround(caret.y)),
                        std::max(1, static_cast<int>(std::lround(caret.width))),
                        static_cast<int>(std::lround(caret.height))};
    pictures.get_Canvas().fill(line, what.style.colour);
}
