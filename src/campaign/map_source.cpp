/*
 * Parses the text form of a map line by line into a map_source, derives corner points and walk
 * names from its paths, and checks the placing of spots and candies. read_Map hands each line to
 * read_Line, which picks a reader by the first word and appends to the map. The two direction
 * tables are shared by the path reader, the corner points and the walk names. Coordinates have
 * their origin in the middle of the picture, and y grows towards the front. The later functions
 * expect paths with at least one leg, as read_Path demands.
 */
#include "campaign/map_source.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <sstream>

namespace {

const std::map<std::string, point, std::less<>> steps = {
    {"left", {-1, 0}}, {"right", {1, 0}}, {"front", {0, 1}}, {"back", {0, -1}}};

const std::map<std::string, std::string, std::less<>> opposites = {
    {"left", "right"}, {"right", "left"}, {"front", "back"}, {"back", "front"}};

/// "x,y" pairs up to the end of the line; false when one cannot be read.
bool read_Points(std::istringstream& words, std::vector<point>& points) {
    // Points are appended as they are read, so a bad pair leaves the earlier ones in the list
    // although the result is false.
    for (std::string word; words >> word;) {
        std::istringstream pair(word);
        point p;
        char comma = 0;
        if (!(pair >> p.x >> comma >> p.y) || comma != ',')
            return false;
        points.push_back(p);
    }
    return !points.empty();
}

bool read_Path(std::istringstream& words, map_source::path& path) {
    if (!(words >> path.name))
        return false;
    // Flags, legs and the start may come in any order; a repeated start replaces the earlier one,
    // while legs keep their order.
    for (std::string word; words >> word;) {
        if (word == "through") {
            path.isThrough = true;
        } else if (word == "bare") {
            path.hasRoad = false;
        } else if (steps.contains(word)) {
            // The direction alone carries the sign, so a length must be above zero.
            double length = 0;
            if (!(words >> length) || length <= 0)
                return false;
            path.legs.push_back({word, length});
        } else {
            std::istringstream start(word);
            char comma = 0;
            if (!(start >> path.start.x >> comma >> path.start.y) || comma != ',')
                return false;
        }
    }
    return !path.legs.empty();
}

bool read_Line(const std::string& first, std::istringstream& words, map_source& map) {
    if (first == "size")
        return static_cast<bool>(words >> map.width >> map.height);
    if (first == "land")
        return static_cast<bool>(words >> map.land);
    if (first == "light")
        return static_cast<bool>(words >> map.light);
    if (first == "seed")
        return static_cast<bool>(words >> map.seed);
    if (first == "growth")
        return static_cast<bool>(words >> map.growth);
    // The new path joins the map before it is read, so a failed line leaves an incomplete one
    // behind.
    if (first == "path")
        return read_Path(words, map.paths.emplace_back());
    if (first == "candies")
        return read_Points(words, map.candies);
    if (first == "pond")
        return read_Points(words, map.waters.emplace_back().line);
    if (first == "river") {
        map_source::water& river = map.waters.emplace_back();
        return (words >> river.width) && read_Points(words, river.line);
    }
    if (first == "cliff")
        return read_Points(words, map.cliffs.emplace_back());
    if (first == "spots") {
        // A word before the places says which type may stand there.
        std::string type;
        // Skipping blanks first lets peek see the next word: a letter means a type, while a digit
        // or minus sign begins a place. Without a type the string stays empty.
        if (std::isalpha((words >> std::ws).peek()))
            words >> type;
        std::vector<point> places;
        if (!read_Points(words, places))
            return false;
        for (const point& p : places)
            map.spots.push_back({p, type});
        return true;
    }
    // Anything else is a thing of the scenery by its name, with places and, where wanted, a size before them.
    double scale = 1;
    const auto start = words.tellg();
    // A word without a comma is the size, so "1.5 10,20" gives scale 1.5. Otherwise the word was
    // already the first place and is read again; seekg also clears the end-of-line state left by a
    // lone place.
    if (std::string word; words >> word && word.find(',') == std::string::npos)
        scale = std::stod(word);
    else
        words.seekg(start);
    std::vector<point> places;
    if (!read_Points(words, places))
        return false;
    for (const point& p : places)
        map.things.push_back({first, p, scale});
    return true;
}

} // namespace

// Adds up the legs from the start: from 0,0 "right 100 front 50" gives 0,0, then 100,0, then
// 100,50. There is one point more than legs. Each direction must be a key of steps, since the
// lookup is not checked.
std::vector<point> map_source::path::get_Points() const {
    std::vector<point> points{start};
    for (const leg& l : legs) {
        const point step = steps.find(l.direction)->second;
        points.push_back({points.back().x + step.x * l.length, points.back().y + step.y * l.length});
    }
    return points;
}

// Adds to whatever the map already holds and stops at the first bad line, keeping what was read
// before it.
bool read_Map(std::string_view text, map_source& map, std::string& fault) {
    std::istringstream lines{std::string(text)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        // Cutting at "//" can leave nothing, and such lines are skipped but still counted, so the
        // number in the fault matches the text.
        std::istringstream words(line.substr(0, line.find("//")));
        std::string first;
        if (!(words >> first))
            continue;
        bool good = false;
        try {
            // std::stod throws for a size that is no number or out of range, which then counts as
            // an unreadable line.
            good = read_Line(first, words, map);
        } catch (const std::exception&) {
            // A number that is none.
        }
        if (!good) {
            fault = "line " + std::to_string(number) + ": \"" + first + "\" cannot be read";
            return false;
        }
    }
    return true;
}

// Gives one name per point: the direction leading on, then the one leading back. For a path A with
// legs right and front: wA_0_right_left, wA_1_front_left, wA_2_front_back.
std::vector<std::string> get_Walk_Names(const map_source::path& path) {
    std::vector<std::string> names;
    for (std::size_t i = 0; i <= path.legs.size(); ++i) {
        // At both ends the missing neighbour is taken to lie straight on.
        const std::string& on = path.legs[std::min(i, path.legs.size() - 1)].direction;
        const std::string& back = opposites.find(path.legs[i == 0 ? 0 : i - 1].direction)->second;
        names.push_back("w" + path.name + "_" + std::to_string(i) + "_" + on + "_" + back);
    }
    return names;
}

namespace {

// Sorting the ends with min and max matters because left and back legs run towards smaller values,
// and std::clamp needs its lower bound first.
double get_Distance(point p, point from, point to) {
    // Legs run along one axis, so the nearest place lies between the two ends in both coordinates.
    const double x = std::clamp(p.x, std::min(from.x, to.x), std::max(from.x, to.x));
    const double y = std::clamp(p.y, std::min(from.y, to.y), std::max(from.y, to.y));
    return std::hypot(p.x - x, p.y - y);
}

double get_Distance(point p, const map_source::path& path) {
    const std::vector<point> points = path.get_Points();
    // Stays this large when there is no leg to measure.
    double least = 1e9;
    for (std::size_t i = 0; i + 1 < points.size(); ++i)
        least = std::min(least, get_Distance(p, points[i], points[i + 1]));
    return least;
}

std::string say(point p) {
    std::ostringstream text;
    text << p.x << ',' << p.y;
    return text.str();
}

} // namespace

std::vector<std::string> find_Map_Faults(const map_source& map) {
    constexpr double leastBetweenSpots = 60;
    constexpr double leastToRoad = 43;
    constexpr double reachOfWalkers = 45;
    std::vector<std::string> faults;
    for (std::size_t i = 0; i < map.spots.size(); ++i) {
        const point at = map.spots[i].at;
        // Looking only at earlier spots reports each close pair once.
        for (std::size_t k = 0; k < i; ++k) {
            if (std::hypot(at.x - map.spots[k].at.x, at.y - map.spots[k].at.y) < leastBetweenSpots)
                faults.push_back("the spots at " + say(at) + " and " + say(map.spots[k].at) + " are too close");
        }
        for (const map_source::path& path : map.paths) {
            // Bare paths are passed over here, yet they still count for reaching candies below.
            if (path.hasRoad && get_Distance(at, path) < leastToRoad)
                faults.push_back("the spot at " + say(at) + " lies on the road");
        }
        // Measured from the middle: at width 800 a spot may lie up to 370 to either side.
        if (std::abs(at.x) > map.width / 2 - 30 || std::abs(at.y) > map.height / 2 - 20)
            faults.push_back("the spot at " + say(at) + " sticks out of the picture");
    }
    for (const point& candy : map.candies) {
        if (std::ranges::none_of(map.paths,
                                 [candy](const auto& path) { return get_Distance(candy, path) < reachOfWalkers; }))
            faults.push_back("no path reaches the candy at " + say(candy));
    }
    return faults;
}
