/*
 * Works out the shapes of a map's roads, waters, grounds and plateaus once and then answers how
 * free a place is. The constructor bends or softens the lines of the map; roads, shores and feet
 * are kept both as lines and as near_line or near_area for questions of distance. Indices go
 * together: nearRoads with roads, nearFeet with feet and map.plateaus. The map is held by
 * reference, so it must outlive the layout.
 */
#include "maps/map_layout.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double laneHalf = 14;

/// What people laid out has corners, what grew by itself has none.
line get_Outline(const line& corners, bool isWild) {
    if (isWild)
        return soften(corners);
    // From the middle of the first side all the way round.
    const point middle = (corners[0] + corners[1]) * 0.5;
    // The way starts and ends at the same middle, so the ends meet on a straight side and each
    // corner, the first one too, lies inside the way and gets bent.
    line way{middle};
    way.insert(way.end(), corners.begin() + 1, corners.end());
    way.push_back(corners.front());
    way.push_back(middle);
    return bend(way, 22, 60);
}

} // namespace

map_layout::map_layout(const map_source& source, const scenery& drawings, dice& chance) : map(source) {
    for (const map_source::path& path : map.paths) {
        if (path.hasRoad)
            add_Road(path, roadHalf, 26);
    }
    for (const map_source::path& lane : map.lanes)
        add_Road(lane, laneHalf, 22);
    for (const map_source::water& water : map.waters) {
        line shore = water.width > 0 ? widen(bend(water.way, 60, 18), water.width / 2, 7, chance) : water.way;
        // Where two overlap, the clip of the water would have a hole if they ran different ways round.
        turn_Round(shore);
        nearShores.emplace_back(shore);
        shores.push_back(std::move(shore));
    }
    for (const map_source::area& ground : map.grounds) {
        const scenery::thing& marks = *drawings.find_Ground(ground.kind);
        grounds.push_back(get_Outline(ground.outline, marks.isWild));
        // Ground that is grown is left out here, so get_Room does not block it.
        if (!marks.isGrown)
            bareGrounds.emplace_back(grounds.back());
    }
    for (const map_source::plateau& high : map.plateaus) {
        feet.push_back(soften(high.foot));
        nearFeet.emplace_back(feet.back());
    }
    for (const line& cliff : map.cliffs)
        nearCliffs.emplace_back(cliff);
    for (const map_source::barrier& barrier : map.barriers)
        nearBarriers.emplace_back(barrier.way);
    for (const map_source::spot& spot : map.spots)
        rings.push_back({spot.at, 34});
    for (const point& candy : map.candies)
        rings.push_back({candy, 40});
    // Each kind must be known to the scenery, as the result of find is used unchecked; read_Map
    // refuses lines with other kinds.
    for (const map_source::thing& thing : map.things)
        add_Room(thing, *drawings.find(thing.kind));
}

void map_layout::add_Road(const map_source::path& path, double half, double radius) {
    roads.push_back({bend(run_On(path), radius, 14), half, path.surface});
    nearRoads.emplace_back(roads.back().way);
}

void map_layout::add_Room(const map_source::thing& thing, const scenery::thing& marks) {
    if (marks.isFlat && marks.air > 0) {
        rings.push_back({thing.at, marks.air * thing.scale});
    } else if (marks.room) {
        // Example: a standing thing at y 100 with room from -50 and 50 high, at scale 1, hides 30,
        // so its box runs from y 80 to 100.
        rect box{marks.room->x * thing.scale, marks.room->y * thing.scale, marks.room->width * thing.scale,
                 marks.room->height * thing.scale};
        // What grows behind a thing that stands shows over its top.
        const double hidden = marks.isFlat ? 0 : box.height * 0.6;
        boxes.push_back({thing.at.x + box.x, thing.at.y + box.y + hidden, box.width, box.height - hidden});
    }
}

line map_layout::run_On(const map_source::path& path) const {
    line points = path.get_Points();
    // An end less than 30 from the edge, or beyond it, moves 70 further along its own leg: on a
    // map 800 wide, a start at x -400 that leads right goes to -470. This needs two different
    // points.
    const auto extend = [this](point& end, point from) {
        const point along = end - from;
        if (!is_Inside(end, 30))
            end = end + along * (70 / length(along));
    };
    extend(points.front(), points[1]);
    extend(points.back(), points[points.size() - 2]);
    return points;
}

bool map_layout::is_Inside(point p, double margin) const {
    return std::abs(p.x) < map.width / 2 - margin && std::abs(p.y) < map.height / 2 - margin;
}

// Takes the smallest distance to all that must stay free, at most 90. Bare ground and rock faces
// end the search at once with -20, whatever else is near.
double map_layout::get_Room(point p) const {
    constexpr double blocked = -20;
    constexpr double most = 90;
    double room = most;
    for (const near_area& ground : bareGrounds) {
        if (ground.contains(p))
            return blocked;
    }
    for (std::size_t i = 0; i < feet.size(); ++i) {
        // The top of a plateau is its foot shifted up by its height. So a place is on the top when
        // the point that much lower is within the foot, and on the face when only the place itself
        // is. The top is asked first, because both can hold.
        const point below = p + point{0, map.plateaus[i].height};
        if (nearFeet[i].contains(below))
            room = std::min(room, nearFeet[i].get_Distance(below, most) - 6);
        else if (nearFeet[i].contains(p))
            return blocked;
    }
    for (std::size_t i = 0; i < nearRoads.size(); ++i)
        room = std::min(room, nearRoads[i].get_Distance(p, room + roads[i].half) - roads[i].half);
    for (const near_area& shore : nearShores) {
        const double off = shore.get_Distance(p, most);
        room = std::min(room, shore.contains(p) ? -off : off);
    }
    for (const ring& one : rings)
        room = std::min(room, length(p - one.middle) - one.reach);
    for (const rect& box : boxes)
        room = std::min(room,
                        std::max(std::max(box.x - p.x, p.x - box.right()), std::max(box.y - p.y, p.y - box.bottom())));
    for (const near_line& cliff : nearCliffs)
        room = std::min(room, cliff.get_Distance(p, room + 14) - 14);
    for (const near_line& barrier : nearBarriers)
        room = std::min(room, barrier.get_Distance(p, room + 8) - 8);
    return room;
}

bool map_layout::is_On_Road(point p, double margin) const {
    for (std::size_t i = 0; i < roads.size(); ++i) {
        // A margin above 0 narrows the road, one below 0 widens it: -30 makes the half width of 24
        // count as 54.
        const double half = roads[i].half - margin;
        if (nearRoads[i].get_Distance(p, half) < half)
            return true;
    }
    return false;
}

double map_layout::get_Nearness(point p) const {
    // Under a sky this grows from 0.45 at the horizon to 1.95 at the lower edge of the picture.
    return map.sky > 0 ? 0.45 + 1.5 * (p.y - get_Horizon()) / (map.height - map.sky) : 1;
}

bool map_layout::is_Wet(point p) const {
    return std::ranges::any_of(nearShores, [p](const near_area& shore) { return shore.contains(p); });
}

bool map_layout::is_On_Face(point p) const {
    for (std::size_t i = 0; i < feet.size(); ++i) {
        if (nearFeet[i].contains(p) && !nearFeet[i].contains(p + point{0, map.plateaus[i].height}))
            return true;
    }
    return false;
}
