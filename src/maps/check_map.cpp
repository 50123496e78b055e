/*
 * Measures the places on a map against each other and against its roads, water and scenery, and
 * gathers a text for each fault. Four checks run in turn and append to one shared list, so a map
 * with several faults shows them all at once. Distances to paths come from `near_line`; whether
 * scenery covers something is decided with upright boxes, which `get_Place` derives from the marks
 * in the kit.
 */
#include "maps/check_map.h"

#include "maps/map_layout.h"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace {

double get_Distance(point p, const map_source::path& path) {
    // The limit of 1e9 stands for "no limit". A path of fewer than two points has no legs and
    // answers 1e9, so it reaches no candy and touches no spot.
    return near_line(path.get_Points()).get_Distance(p, 1e9);
}

std::string say(point p) {
    std::ostringstream text;
    text << p.x << ',' << p.y;
    return text.str();
}

void check_Spots(const map_source& map, std::vector<std::string>& faults) {
    constexpr double leastBetweenSpots = 60;
    constexpr double leastToRoad = 43;
    for (std::size_t i = 0; i < map.spots.size(); ++i) {
        const point at = map.spots[i].at;
        // Looking back at earlier spots only names each close pair once and never compares a spot
        // with itself.
        for (std::size_t k = 0; k < i; ++k) {
            if (length(at - map.spots[k].at) < leastBetweenSpots)
                faults.push_back("the spots at " + say(at) + " and " + say(map.spots[k].at) + " are too close");
        }
        for (const map_source::path& path : map.paths) {
            if (path.hasRoad && get_Distance(at, path) < leastToRoad)
                faults.push_back("the spot at " + say(at) + " lies on the road");
        }
        // The origin is the middle of the map: at a width of 800, x may run from -370 to 370.
        if (std::abs(at.x) > map.width / 2 - 30 || std::abs(at.y) > map.height / 2 - 20)
            faults.push_back("the spot at " + say(at) + " sticks out of the picture");
    }
}

void check_Candies(const map_source& map, std::vector<std::string>& faults) {
    constexpr double reachOfWalkers = 45;
    for (const point& candy : map.candies) {
        // Paths without a road count here too, unlike in the checks of spots and views.
        if (std::ranges::none_of(map.paths,
                                 [candy](const auto& path) { return get_Distance(candy, path) < reachOfWalkers; }))
            faults.push_back("no path reaches the candy at " + say(candy));
    }
}

// The room is given relative to the thing and grows with it: at x 100 and scale 2, a room that
// begins at -20 begins at 60 on the map.
rect get_Place(const map_source::thing& thing, const rect& room) {
    return {thing.at.x + room.x * thing.scale, thing.at.y + room.y * thing.scale, room.width * thing.scale,
            room.height * thing.scale};
}

/// A place in the water needs something to stand on.
void check_Rafts(const map_source& map, const scenery& kit, std::vector<std::string>& faults) {
    // The dice start from the map's own seed, so the layout does not depend on earlier draws.
    dice chance(map.seed);
    const map_layout layout(map, kit, chance);
    for (const map_source::spot& spot : map.spots) {
        const auto carries = [&](const map_source::thing& thing) {
            // Every kind on the map has to be in the kit by now, since the result is dereferenced
            // at once.
            const scenery::thing& marks = *kit.find(thing.kind);
            return marks.isFlat && marks.room && get_Place(thing, *marks.room).contains(spot.at);
        };
        if (spot.type != "water" && layout.is_Wet(spot.at) && std::ranges::none_of(map.things, carries))
            faults.push_back("the spot at " + say(spot.at) + " lies in the water, with no raft under it");
    }
}

/// Things that stand before a road, a spot or a candy.
void check_Views(const map_source& map, const scenery& kit, std::vector<std::string>& faults) {
    for (const map_source::thing& thing : map.things) {
        const scenery::thing& marks = *kit.find(thing.kind);
        if (marks.isFlat || !marks.room)
            continue;
        // A drawing seldom fills the corners of its place.
        rect body = get_Place(thing, *marks.room);
        // A room of 100 by 100 at the origin shrinks to x 15 to 85 and y 15 to 84: the bottom edge
        // rises by 16 only.
        body = {body.x + body.width * 0.15, body.y + body.height * 0.15, body.width * 0.7, body.height * 0.85 - 16};
        const auto hides = [&](point p, double wide, double high) {
            return body.overlaps({p.x - wide, p.y - high, 2 * wide, 2 * high});
        };
        const auto add = [&](const std::string& what) {
            faults.push_back("line " + std::to_string(thing.written) + ": the " + thing.kind + " at " + say(thing.at) +
                             " hides " + what);
        };
        for (const map_source::spot& spot : map.spots) {
            if (hides(spot.at, 24, 14))
                add("the spot at " + say(spot.at));
        }
        for (const point& candy : map.candies) {
            if (hides(candy, 14, 10))
                add("the candy at " + say(candy));
        }
        // A post beside the road does no harm.
        constexpr double slim = 30;
        // The width is the one already trimmed: a room 42 wide counts as 29.4 and may stand on the
        // road.
        for (const map_source::path& path : map.paths) {
            const line way = path.get_Points();
            for (std::size_t i = 0; path.hasRoad && body.width > slim && i + 1 < way.size(); ++i) {
                // A slanted leg counts with its whole upright box, widened by 4 on each side. Each
                // leg is tested for itself, so one thing can name the same path several times.
                const rect leg = get_Box({way[i], way[i + 1]});
                if (body.overlaps({leg.x - 4, leg.y - 4, leg.width + 8, leg.height + 8}))
                    add("path " + path.name);
            }
        }
    }
}

} // namespace

std::vector<std::string> find_Map_Faults(const map_source& map, const scenery& kit) {
    std::vector<std::string> faults;
    check_Spots(map, faults);
    check_Candies(map, faults);
    check_Rafts(map, kit, faults);
    check_Views(map, kit, faults);
    return faults;
}
