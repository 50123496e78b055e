/*
 * Paints what the game is played on and marks the places the level needs. paint_Play draws the
 * visible parts, from gates and cloths up to the bases of the spots. add_Play_Marks then writes
 * groups with a data-name, many of them hidden, at the walk points, spots, people and candies.
 * Spots and candies are numbered from 1 in map order, so reordering them in the map changes their
 * names.
 */
#include "maps/map_layers.h"

#include <algorithm>

namespace {

void mark_Gate(map_canvas& on, point end, point inner, std::string_view post, double scale, double in = 0) {
    // An end that stops within the map gets no posts.
    if (on.layout.is_Inside(end, 30))
        return;
    const point along = inner - end;
    // A direction of length 1, so end and inner must be different points.
    const point step = along * (1 / length(along));
    // From the end of the path to the edge of the picture, then a little way in.
    const double right = on.map.width / 2, bottom = on.map.height / 2;
    // On a map 800 wide, an end at -430,50 is moved to -400,50. With no further inset the posts
    // then stand at x = -358 and the brambles at -394.
    const point edge{std::clamp(end.x, -right, right), std::clamp(end.y, -bottom, bottom)};
    // A level path has its posts above and below it, any other has them left and right.
    const bool across = step.y == 0;
    const double off = map_layout::roadHalf + 4;
    const point near = edge + step * (in + 42);
    const point far = edge + step * (in + 6);
    const point side = across ? point{0, off} : point{off + 4, 0};
    const point other = near + side + (across ? point{3, 2} : point{});
    if (post == "gate") {
        // The order is the painting order: on a level path the upper bramble and post come first
        // and the lower ones last, so that the nearer cover the farther.
        on.out.use("thicket", far - side * (across ? 1.3 : 1.6), scale);
        on.out.use(post, near - side, scale);
        on.out.use("thicket", far + side * (across ? 1.7 : 1.6), scale * 1.1);
        on.out.use(post, other, scale);
        // Pennons are only noted here, not drawn.
        for (const point& at : {near - side, other})
            on.pennons.push_back({"pennon", at, scale});
    } else {
        on.out.use(post, near - side, scale);
        on.out.use(post, other, scale);
    }
}

/// Brambles and posts where a path comes in, posts alone where it only goes out. On maps that are first seen from afar
/// all is half as large again.
void paint_Entrances(map_canvas& on) {
    const double scale = on.map.width > 1200 ? 1.5 : 1;
    for (const map_source::path& path : on.map.paths) {
        if (!path.hasRoad)
            continue;
        // A path needs at least one leg, since the second point and the last but one give the
        // directions.
        const line points = path.get_Points();
        mark_Gate(on, points[0], points[1], "gate", scale, path.gateIn);
        if (path.isThrough)
            mark_Gate(on, points.back(), points[points.size() - 2], "post", scale);
    }
}

/// One cloth for all candies that lie together, with a pale ring under each.
void paint_Cloth(pen& out, const line& candies) {
    rect box;
    // Each candy counts as a small box of 2 by 2 around its point.
    for (const point& c : candies)
        box = box.joined({c.x - 1, c.y - 1, 2, 2});
    const point m = box.middle();
    // These are half sizes. One candy gives 2 * 0.62 + 46 = 47.24, so the least width of 50 holds;
    // two candies 100 apart on a level give 102 * 0.62 + 46 = 109.24.
    const double wide = std::max(50.0, box.width * 0.62 + 46);
    const double high = std::max(31.0, box.height * 0.62 + 30);
    // The factor scales the cloth about its middle, so 0.82 gives the hem inside the edge. The
    // small shifts of 1, 2 and 4 are not scaled and keep the corners uneven.
    const auto diamond = [&](double f) {
        std::ostringstream d;
        d << 'M' << m.x - wide * f << ',' << m.y + 2 << 'Q' << m.x - wide * f * 0.5 << ',' << m.y - high * f * 0.42
          << ' ' << m.x - 4 << ',' << m.y - high * f << 'Q' << m.x + wide * f * 0.45 << ',' << m.y - high * f * 0.4
          << ' ' << m.x + wide * f << ',' << m.y - 1 << 'Q' << m.x + wide * f * 0.55 << ',' << m.y + high * f * 0.55
          << ' ' << m.x + 4 << ',' << m.y + high * f << 'Q' << m.x - wide * f * 0.45 << ',' << m.y + high * f * 0.5
          << ' ' << m.x - wide * f << ',' << m.y + 2 << 'z';
        return d.str();
    };
    out.shade(diamond(1), "transform=\"translate(5,7)\"");
    out << "<path fill=\"#FFFAEF\" d=\"" << diamond(1) << "\"/>\n"
        << "<path fill=\"none\" stroke=\"#6FD3C2\" stroke-width=\"3\" d=\"" << diamond(0.82) << "\"/>\n";
    for (const point& c : candies)
        out << "<ellipse fill=\"#BFEFE4\" cx=\"" << c.x << "\" cy=\"" << c.y + 3 << "\" rx=\"12\" ry=\"7.5\"/>\n";
}

void paint_Cloths(map_canvas& on) {
    constexpr double apart = 120;
    std::vector<line> heaps;
    for (const point& c : on.map.candies) {
        // Only the first candy of a heap is measured. With candies at 0, 100 and 200 in a row, the
        // second joins the first, but the third is 200 away from it and starts a new heap.
        const auto near =
            std::ranges::find_if(heaps, [&](const line& heap) { return length(heap.front() - c) < apart; });
        (near == heaps.end() ? heaps.emplace_back() : *near).push_back(c);
    }
    for (const line& heap : heaps)
        paint_Cloth(on.out, heap);
}

/// The base of a place, in the colour of the type that may stand there.
void use_Base(pen& out, const map_source::spot& spot) {
    struct base {
        std::string_view type;
        std::string_view drawing;
        std::string_view colour;
    };
    constexpr base bases[] = {{"rock", "spotRock", "#B8A038"},
                              {"grass", "spotGrass", "#78C850"},
                              {"flying", "spotSky", "#A890F0"},
                              {"water", "spotWater", "#6890F0"},
                              {"", "spot", "#B98AD0"}};
    // The result is used without a test for the end, so the type must be one of those in the
    // table.
    const base& own = *std::ranges::find(bases, spot.type, &base::type);
    out.use(own.drawing, spot.at, 1, own.colour);
}

// The group is moved to the point, so what is inside is drawn around 0,0. The marks go in as
// finished attributes.
void place(pen& out, const std::string& name, point at, std::string_view marks, std::string_view inside = {}) {
    out << "<g data-name=\"" << name << "\" transform=\"translate(" << at.x << ',' << at.y << ")\" " << marks << '>'
        << inside << "</g>\n";
}

} // namespace

void paint_Play(map_canvas& on) {
    paint_Entrances(on);
    paint_Cloths(on);
    for (const map_source::spot& spot : on.map.spots)
        use_Base(on.out, spot);
}

void add_Play_Marks(map_canvas& on) {
    pen& out = on.out;
    // Without spots nothing is marked, not even paths, people or candies.
    if (on.map.spots.empty())
        return;
    out << "<g data-name=\"hl_spot\" data-hidden=\"yes\" data-mouse=\"no\">\n";
    for (std::size_t i = 0; i < on.map.spots.size(); ++i) {
        out << "<g data-name=\"mark_" << i + 1 << "\">";
        // The glow goes in first and the base is drawn again over it, because this group lies
        // above the base that paint_Play made.
        out.use("spotHot", on.map.spots[i].at);
        use_Base(out, on.map.spots[i]);
        out << "</g>\n";
    }
    out << "</g>\n";
    for (const map_source::path& path : on.map.paths) {
        const line points = path.get_Points();
        const std::vector<std::string> names = get_Walk_Names(path);
        // Names and points run side by side, so get_Walk_Names must give at least one name for
        // each corner, in the same order.
        for (std::size_t i = 0; i < points.size(); ++i)
            place(out, names[i], points[i], "data-hidden=\"yes\" data-mouse=\"no\" data-body=\"-2 -2 4 4\"");
    }
    for (std::size_t i = 0; i < on.map.spots.size(); ++i) {
        const std::string& type = on.map.spots[i].type;
        // The third spot becomes "spot_3", or "spot_3_rock" if it is for rock.
        place(out, "spot_" + std::to_string(i + 1) + (type.empty() ? "" : "_" + type), on.map.spots[i].at,
              "data-hidden=\"yes\" data-mouse=\"no\" data-body=\"-28 -17 56 34\"");
    }
    // People keep their kind as their name and, unlike walk points and spots, are not hidden.
    for (const map_source::thing& person : on.map.people)
        place(out, person.kind, person.at, "data-mouse=\"no\"");
    for (std::size_t i = 0; i < on.map.candies.size(); ++i)
        place(out, "candy_" + std::to_string(i + 1), on.map.candies[i], "data-mouse=\"no\"",
              i % 2 ? "<use xlink:href=\"#candy\" transform=\"rotate(-12)\"/>"
                    : "<use xlink:href=\"#candy\" transform=\"rotate(9)\"/>");
}
