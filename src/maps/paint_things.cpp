/*
 * Draws the grass, plants, barriers and standing things of a map, and the light over them.
 * paint_Things strews the grass, lets garden grow plants round the map's own things, and turns
 * each barrier section and thing into a string with the y of its foot. Sorting these strings by y
 * makes what stands nearer cover what stands behind it. The returned list holds the map's standing
 * things and the grown plants, and paint_Light uses such a list to place a glow at their lamps.
 */
#include "maps/lands.h"
#include "maps/map_layers.h"
#include "maps/map_life.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace {

using thing = map_source::thing;

/// What stands on the map, by how far in front its foot is.
struct standing {
    double y;
    std::string drawn;
};

void strew_Grass(map_canvas& on) {
    // A map of 600 by 400 with a growth of 1 gives 240000, which asks for 160 tufts, about 27
    // blades and 17 blooms.
    const double area = on.map.width * on.map.height * on.map.growth;
    on.strew("mTuft", area / 1500, [&on](point p) {
        const double room = on.layout.get_Room(p);
        return room > -2 && room < 12;
    });
    on.strew("mBlade", area / 9000, [&on](point p) { return on.layout.get_Room(p) > 4; });
    on.strew(get_Bloom(on.map.land), area / 14000, [&on](point p) { return on.layout.get_Room(p) > 10; });
}

/// Trees, bushes and rocks, never before a road or a spot.
class garden {
public:
    explicit garden(map_canvas& canvas) : on(canvas), size(canvas.map.plantSize) {
        for (const thing& one : on.map.things) {
            // Flat things are left out, so grow keeps no distance from them and take does not hand
            // them out. Each kind must be known to the kit.
            if (!on.kit.find(one.kind)->isFlat)
                things.push_back(one);
        }
    }

    /// A wood with trees in rows that are not quite even.
    void fill(const map_source::area& grove) {
        const rect box = get_Box(grove.outline);
        bool isOdd = false;
        // Odd rows start half a column further right, 19 of 38. Both steps are multiples of size,
        // so size must be above 0 for the loops to end.
        for (double y = box.y; y < box.bottom(); y += 23 * size, isOdd = !isOdd) {
            for (double x = box.x + (isOdd ? 19 * size : 0); x < box.right(); x += 38 * size) {
                // All four rolls come before the place is tested, so a refused place uses up as
                // many as an accepted one.
                const double offX = on.chance.roll(-9, 9), offY = on.chance.roll(-6, 6);
                const point p = point{x, y} + point{offX, offY} * size;
                const double scale = size * on.chance.roll(0.8, 1.15);
                const double pick = on.chance.roll(0, 1);
                if (!is_Inside(p, grove.outline) || !on.layout.is_Inside(p, -20))
                    continue;
                if (grove.kind == "mixed")
                    grow_Any(pick, p, scale, 17 * size);
                else
                    grow(grove.kind, p, scale, 17 * size);
            }
        }
    }

    /// Groups, thick at the borders and thin in the middle.
    void scatter() {
        const map_source& map = on.map;
        const int groups = static_cast<int>(map.width * map.height / 4200 * map.growth / size);
        for (int i = 0; i < groups; ++i) {
            const double left = on.get_Left(), top = on.get_Top();
            const double x = on.chance.roll(left - 10, 10 - left);
            const double y = on.chance.roll(top, 30 - top);
            const point middle{x, y};
            const double edge = std::min(map.width / 2 - std::abs(x), map.height / 2 - std::abs(y));
            // Within 60 sizes of a border every group stays, up to 110 about 45 in 100 do, and
            // further in 14. At size 1 on a map of 600 by 400, the point 260,0 lies 40 from the
            // border and stays.
            if (on.chance.roll(0, 1) > (edge < 60 * size ? 1 : edge < 110 * size ? 0.45 : 0.14))
                continue;
            for (int k = 0; k < 3; ++k) {
                const double offX = on.chance.roll(-38, 38), offY = on.chance.roll(-18, 18);
                const double scale = on.chance.roll(0.6, 1) * size;
                const double pick = on.chance.roll(0, 1);
                grow_Any(pick, middle + point{offX, offY} * size, scale, 21 * size);
            }
        }
    }

    // Moves the list out, so it comes after the last fill or scatter.
    std::vector<thing> take() { return std::move(things); }

private:
    /// One of the plants of this map; `pick` is between 0 and 1.
    void grow_Any(double pick, point p, double scale, double apart) {
        const std::vector<std::string>& plants = on.map.plants;
        if (!plants.empty()) {
            // With three plants a pick of 0.5 gives 1; a pick of 1 would give 3, one past the end,
            // and is held at 2.
            const auto which = static_cast<std::size_t>(pick * static_cast<double>(plants.size()));
            grow(plants[std::min(which, plants.size() - 1)], p, scale, apart);
            return;
        }
        // Where a tree does not fit, something lower may.
        static constexpr std::array<std::pair<double, const char*>, 4> usual{
            {{0.36, "oak"}, {0.7, "pine"}, {0.9, "bush"}, {1, "rock"}}};
        // The numbers are upper bounds: a pick of 0.8 starts at the bush and goes on to the rock
        // if the bush is refused.
        for (const auto& [until, kind] : usual) {
            if (pick < until && grow(kind, p, scale, apart))
                return;
        }
    }

    bool grow(const std::string& kind, point p, double scale, double apart) {
        // The front of a scene belongs to those who play in it.
        const double nearness = on.layout.get_Nearness(p);
        if (p.y < on.layout.get_Horizon() + 4 ||
            (nearness > 0.8 && on.map.sky > 0 && std::abs(p.x) < on.map.width * 0.4))
            return false;
        scale *= nearness;
        apart *= nearness;
        const auto* const what = on.kit.find(kind);
        if (!what || !what->size)
            return false;
        const point room = *what->size;
        // Asks for room at the foot and every 12 above it, as a tall plant also hides what lies
        // behind its crown. At size 1 a height of 40 is tested at 0, 12, 24 and 36.
        for (double up = 0; up <= room.y * size; up += 12) {
            if (on.layout.get_Room(p - point{0, up}) < room.x * scale)
                return false;
        }
        // The larger distance counts: 17 asked for beside a neighbour with an air of 40 makes 40.
        // Plants grown earlier are in the list too, so whichever comes first keeps its place.
        if (std::ranges::any_of(things, [&](const thing& other) {
                return length(p - other.at) < std::max(apart, on.kit.find(other.kind)->air);
            }))
            return false;
        things.push_back({kind, p, scale});
        return true;
    }

    map_canvas& on;
    double size;
    std::vector<thing> things;
};

void add_Fence(pen& out, point p, point q) {
    out.shade(draw_Line({p, q, q + point{12, 5}, p + point{12, 5}}) + 'z');
    // The dark line is drawn first and 1 lower, so it shows as the underside of the pale rail.
    for (const double up : {-6.0, -13.0}) {
        out.stroke("A88A86", 4, draw_Line({p, q}, {0, up + 1}));
        out.stroke("FFF3DC", 3, draw_Line({p, q}, {0, up}));
    }
}

void add_Wall(pen& out, point p, point q) {
    out.shade(draw_Line({p, q, q + point{14, 7}, p + point{14, 7}}) + 'z');
    // Strokes stacked 2 apart give the wall its height; those at 6 and 14 leave 6 when divided by
    // 8 and become dark bands.
    for (int up = 0; up <= 14; up += 2)
        out.stroke(up % 8 == 6 ? "6A5F88" : "8F86A8", 11, draw_Line({p, q}, {0, -1.0 * up}),
                   "stroke-linecap=\"round\"");
    out.stroke("C9C1D4", 10, draw_Line({p, q}, {0, -16}), "stroke-linecap=\"round\"");
    out.stroke("E4DDEA", 4, draw_Line({p, q}, {-2, -18}), "stroke-linecap=\"round\"");
}

/// Piece by piece, so that trees stand before and behind them.
void add_Barrier(map_canvas& on, const map_source::barrier& barrier, std::vector<standing>& pieces) {
    const bool isHedge = barrier.kind == "hedge", isFence = barrier.kind == "fence";
    const line way = space(barrier.way, isHedge ? 19 : isFence ? 26 : 22);
    for (std::size_t i = 0; i < way.size(); ++i) {
        pen out(on.map.land);
        double y = way[i].y;
        if (isHedge) {
            const double offX = on.chance.roll(-2, 2), offY = on.chance.roll(-1, 1);
            out.use("hedgeClump", way[i] + point{offX, offY}, on.chance.roll(0.85, 1.05));
        } else if (i + 1 < way.size()) {
            // A section counts by its nearer end, less 0.1: from y 100 to 110 it gets 109.9, so a
            // thing or the last post at 110 is drawn over it.
            y = std::max(y, way[i + 1].y) - 0.1;
            (isFence ? add_Fence : add_Wall)(out, way[i], way[i + 1]);
        }
        if (isFence)
            out.use("fencePost", way[i]);
        pieces.push_back({y, out.take()});
    }
}

} // namespace

std::vector<thing> paint_Things(map_canvas& on) {
    strew_Grass(on);
    garden plants(on);
    for (const map_source::area& grove : on.map.groves)
        plants.fill(grove);
    plants.scatter();
    std::vector<thing> things = plants.take();

    std::vector<standing> pieces;
    for (const map_source::barrier& barrier : on.map.barriers)
        add_Barrier(on, barrier, pieces);
    for (const thing& one : things) {
        // What floats is not drawn here but stays in the returned list, so its lamps still shine.
        if (is_Afloat(on, one))
            continue;
        pen out(on.map.land);
        out.use(one.kind, one.at, one.scale);
        pieces.push_back({one.at.y, out.take()});
    }
    // The sort is stable, so at the same y barriers stay before things.
    std::ranges::stable_sort(pieces, {}, &standing::y);
    for (const standing& piece : pieces)
        on.out << piece.drawn;
    return things;
}

void paint_Light(map_canvas& on, const std::vector<thing>& things) {
    const std::string& light = on.map.light;
    on.out << "<rect class=\"" << (light == "day" ? "day" : "light") << "\" x=\"" << on.get_Left() << "\" y=\""
           << on.get_Top() << "\" width=\"" << on.map.width << "\" height=\"" << on.map.height << "\" fill=\"url(#"
           << light << ")\"/>\n";
    const bool isNight = light == "night", isDark = isNight || light == "dusk";
    // Lamps show at night, dusk and evening, and in a cave at any hour.
    if (!isDark && light != "evening" && on.map.land != "cave")
        return;
    for (const thing& one : things) {
        for (const point& off : on.kit.find(one.kind)->lamps) {
            const point lamp = one.at + off * one.scale;
            on.out << "<circle cx=\"" << lamp.x << "\" cy=\"" << lamp.y << "\" r=\""
                   << (isNight  ? 44
                       : isDark ? 36
                                : 24) *
                          one.scale
                   << "\" fill=\"url(#lamp)\"" << (isDark ? "" : " opacity=\".75\"") << "/>\n";
            if (isNight)
                on.out << "<rect x=\"" << lamp.x - 5 << "\" y=\"" << lamp.y - 4
                       << "\" width=\"10\" height=\"9\" fill=\"#FFE58A\"/>\n";
        }
    }
}
