/*
 * Paints the roads of the layout in layers, then the stairs and bridges on them. The outline of
 * each road is rolled once and kept as text, because the clip, the dark edge, the surface and the
 * paving must all have the same shape. Wear, rails and pebbles are drawn inside the clip.
 * Crossings come after it is closed, as decks are wider than the road and their rails stand above
 * it.
 */
#include "maps/map_layers.h"

#include <algorithm>
#include <array>

namespace {

using road = map_layout::road;

/// The worn middle: long brush strokes with gaps between them.
void paint_Wear(map_canvas& on, const road& way) {
    const line& points = way.way;
    for (std::size_t at = 0; at + 6 < points.size();) {
        // A stroke takes 14 to 26 points, or what is left of the road.
        const std::size_t end = std::min(points.size(), at + static_cast<std::size_t>(on.chance.roll(14, 26)));
        if (end > at + 5) {
            line part;
            for (std::size_t i = at; i < end; ++i)
                part.push_back(points[i] + point{1, 3});
            on.out.fill("F5DDAA", draw_Curve(widen(part, way.half * 10 / 24, 2, on.chance, 0.3)));
        }
        if (end == points.size())
            break;
        // The next stroke begins two points before the end of this one: after points 0 to 19 it
        // starts at 18. Since an unfinished stroke has at least 14 points, the loop moves on by at
        // least 12.
        at = end - 2;
    }
}

void paint_Rails(map_canvas& on, const line& road) {
    const line way = space(road, 13);
    std::string sleepers;
    line left, right;
    for (std::size_t i = 0; i < way.size(); ++i) {
        const point side = get_Side(way, i);
        // Sleepers reach 16 to each side and the rails lie at 9, so the wood juts out by 7.
        sleepers += draw_Line({way[i] - side * 16, way[i] + side * 16});
        left.push_back(way[i] + side * 9);
        right.push_back(way[i] - side * 9);
    }
    on.out.stroke("6B4048", 5, sleepers);
    on.out.stroke("A06A4C", 3, sleepers, "transform=\"translate(0,-1)\"");
    for (const line& rail : {left, right}) {
        on.out.stroke("5E5480", 3.5, draw_Line(rail));
        on.out.stroke("E4DDEA", 1.6, draw_Line(rail, {-0.5, -1}));
    }
}

/// Both sides of a way, and the outline between them.
struct ribbon {
    line left;
    line right;
    line outline;

    ribbon(const line& way, double half) {
        for (std::size_t i = 0; i < way.size(); ++i) {
            const point side = get_Side(way, i) * half;
            left.push_back(way[i] + side);
            right.push_back(way[i] - side);
        }
        // Out along the left and back along the right, so that the ring does not cross itself:
        // three points give L0 L1 L2 R2 R1 R0. It is left open, and callers that fill it add the
        // 'z'.
        outline = left;
        outline.insert(outline.end(), right.rbegin(), right.rend());
    }
};

void paint_Stair(map_canvas& on, const line& way, double half) {
    const ribbon stair(way, half - 1);
    on.out.fill("8F86A8", draw_Line(stair.outline) + 'z');
    // One step for each point. At the spacing of 9 from paint_Crossings, strokes of 4.5 leave
    // about as much rock between them.
    for (std::size_t i = 0; i < way.size(); ++i)
        on.out.stroke("E4DDEA", 4.5, draw_Line({stair.left[i], stair.right[i]}));
    on.out.stroke("B9B0C8", 6, draw_Line(stair.left));
    on.out.stroke("5E5480", 6, draw_Line(stair.right));
}

void paint_Bridge(map_canvas& on, const line& way, double half) {
    const ribbon deck(way, half + 3);
    // From the bottom up: the shadow, the thickness of the deck 8 lower, then the deck itself,
    // which shows as dark gaps between the planks.
    on.out.shade(draw_Line(deck.outline, {8, 16}) + 'z');
    on.out.fill("5A3444", draw_Line(deck.outline, {0, 8}) + 'z');
    on.out.fill("7A4B4A", draw_Line(deck.outline) + 'z');
    std::string planks, worn;
    for (std::size_t i = 0; i < way.size(); ++i) {
        // The half length varies from half to half + 3, so plank ends are uneven but do not pass
        // the deck.
        const point side = get_Side(way, i) * (half + 2 + on.chance.roll(-2, 1));
        (i * 7 % 5 < 2 ? worn : planks) += draw_Line({way[i] - side, way[i] + side});
    }
    on.out.stroke("C08A5E", 7.4, planks);
    on.out.stroke("D9A672", 7.4, worn);
    // Posts and a rail on both sides, the far one first.
    std::array<line, 2> sides{deck.right, deck.left};
    // The side whose middle point has the smaller y is the far one; the near rail must be painted
    // over the planks and over it.
    std::ranges::sort(sides, {}, [](const line& side) { return side[side.size() / 2].y; });
    for (const line& side : sides) {
        on.out.stroke("6B4048", 4, draw_Line(side, {0, -9}), "stroke-linejoin=\"round\"");
        on.out.stroke("E2B583", 3, draw_Line(side, {-0.5, -11}), "stroke-linejoin=\"round\"");
        std::string posts;
        for (const point& p : space(side, 38))
            posts += draw_Line({p + point{0, 3}, p + point{0, -15}});
        on.out.stroke("6B4048", 7, posts, "stroke-linecap=\"round\" transform=\"translate(1)\"");
        on.out.stroke("D9A672", 4, posts, "stroke-linecap=\"round\" transform=\"translate(-.5)\"");
    }
}

/// Where a road climbs a rock face, it becomes a stair; where it crosses water, a bridge.
void paint_Crossings(map_canvas& on, const road& walked) {
    const line way = space(walked.way, 9);
    // For the first two points i - 2 wraps round to a huge number, so this one test guards both
    // ends of the way.
    const auto is_Wet = [&](std::size_t i) { return i < way.size() && on.layout.is_Wet(way[i]); };
    line deck, stair;
    // Paints a finished piece and empties it for the next. Pieces with too few points are dropped
    // unpainted.
    const auto end = [&on, &walked](line& part, std::size_t least, auto paint) {
        if (part.size() >= least)
            paint(on, part, walked.half);
        part.clear();
    };
    for (std::size_t i = 0; i < way.size(); ++i) {
        // A bridge reaches a little over both banks.
        const bool isFace = on.layout.is_On_Face(way[i]);
        // Rock goes before water, so a point is never in both. With points 10 and 11 wet, the deck
        // runs from 8 to 13, six points and enough for a bridge. A road of boards is all deck
        // except on rock.
        const bool isDeck = !isFace && (walked.surface == "boards" || is_Wet(i) || is_Wet(i - 2) || is_Wet(i + 2));
        if (isFace)
            stair.push_back(way[i]);
        else
            end(stair, 2, paint_Stair);
        if (isDeck)
            deck.push_back(way[i]);
        else
            end(deck, 4, paint_Bridge);
    }
    // A road may end on rock or over water, so the last piece is still open here.
    end(stair, 2, paint_Stair);
    end(deck, 4, paint_Bridge);
}

} // namespace

void paint_Roads(map_canvas& on) {
    const std::vector<road>& roads = on.layout.roads;
    std::vector<std::string> outlines;
    for (const road& one : roads)
        outlines.push_back(draw_Curve(widen(one.way, one.half, 3.5, on.chance)));
    on.out << "<clipPath id=\"road\">";
    for (const std::string& outline : outlines)
        on.out << "<path d=\"" << outline << "\"/>";
    on.out << "</clipPath>\n";
    for (const std::string& outline : outlines)
        on.out.fill("A5765A", outline);
    on.out << "<g clip-path=\"url(#road)\">\n";
    // The shift leaves the darker fill showing as a rim along the upper left.
    for (const std::string& outline : outlines)
        on.out.fill("E6C389", outline, "transform=\"translate(2,5)\"");
    for (const road& one : roads)
        paint_Wear(on, one);
    for (std::size_t i = 0; i < roads.size(); ++i) {
        if (roads[i].surface == "paved")
            on.out << "<path fill=\"url(#g_paved)\" transform=\"translate(2,5)\" d=\"" << outlines[i] << "\"/>\n";
        if (roads[i].surface == "rails")
            paint_Rails(on, roads[i].way);
    }
    // A map of 800 by 580 asks for about 51 pebbles, and the test keeps them to the roads.
    on.strew("mPebble", on.map.width * on.map.height / 9000, [&on](point p) { return on.layout.is_On_Road(p, 6); });
    on.out << "</g>\n";
    for (const road& one : roads)
        paint_Crossings(on, one);
}
