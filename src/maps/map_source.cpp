/*
 * Reads the text of a map line by line into a map_source. The first word of a line picks the
 * reader: a barrier, a word from the readers table, or else a thing of the scenery. Each reader
 * takes the rest of the words from a map_line, fills the map and returns false when something is
 * wrong, with a fault text if there is more to say. read_Map lets each line work on a copy, so a
 * bad line leaves no trace. Lines take effect in order, and some use the size read before them.
 */
#include "maps/map_source.h"

#include "maps/lands.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <sstream>

namespace {

// y grows towards the front, which is the lower edge of the picture.
const std::map<std::string, point, std::less<>> steps = {
    {"left", {-1, 0}}, {"right", {1, 0}}, {"front", {0, 1}}, {"back", {0, -1}}};

const std::map<std::string, std::string, std::less<>> opposites = {
    {"left", "right"}, {"right", "left"}, {"front", "back"}, {"back", "front"}};

/// The words of one line after the first, and what is wrong with them.
struct map_line {
    std::istringstream words;
    const scenery& kit;
    /// Set where a name is unknown; a line that is wrong in another way needs no words of its own.
    std::string fault;

    bool accept(bool isKnown, const std::string& what, const std::string& name) {
        if (!isKnown)
            fault = "there is no " + what + " \"" + name + "\"";
        return isKnown;
    }
    /// True when the next word begins with a letter.
    bool is_Name_Next() { return std::isalpha((words >> std::ws).peek()) != 0; }
};

/// No side of a map is longer, nor anything on it.
constexpr double largestMap = 4000;

/// A number within bounds: a slip must not keep the painter at work for hours.
bool read_Size(map_line& from, double& size, double least, double most) {
    if (!(from.words >> size))
        return false;
    if (size >= least && size <= most)
        return true;
    std::ostringstream fault;
    fault << size << " is not between " << least << " and " << most;
    from.fault = fault.str();
    return false;
}

/// How large something is drawn.
bool read_Scale(map_line& from, double& scale) {
    return read_Size(from, scale, 0.1, 10);
}

bool read_Point(const std::string& word, point& p) {
    std::istringstream pair(word);
    char comma = 0;
    // The whole word must be used up, so "10,20x" is refused, and so is "10, 20", whose space
    // makes two words of it.
    return (pair >> p.x >> comma >> p.y) && comma == ',' && pair.peek() == EOF && std::abs(p.x) <= largestMap &&
           std::abs(p.y) <= largestMap;
}

/// "x,y" pairs up to the end of the line.
bool read_Points(map_line& from, line& points, std::size_t least = 1) {
    for (std::string word; from.words >> word;) {
        if (!read_Point(word, points.emplace_back()))
            return false;
    }
    return points.size() >= least;
}

// Shared by paths and lanes. The words may come in any order, but there must be exactly one start
// and at least one leg, which get_Points and get_Walk_Names rely on. "100,50 right 200 front 80"
// leads from 100,50 to 300,50 and then to 300,130.
bool read_Steps(map_line& from, map_source::path& path) {
    bool hasStart = false;
    for (std::string word; from.words >> word;) {
        if (word == "through") {
            path.isThrough = true;
        } else if (word == "bare") {
            path.hasRoad = false;
        } else if (word == "gate") {
            if (!read_Size(from, path.gateIn, 1, largestMap))
                return false;
        } else if (word == "paved" || word == "boards" || word == "rails") {
            path.surface = word;
        } else if (steps.contains(word)) {
            map_source::leg& leg = path.legs.emplace_back(map_source::leg{word, 0});
            if (!read_Size(from, leg.length, 1, largestMap))
                return false;
        } else if (hasStart || !read_Point(word, path.start)) {
            return false;
        } else {
            hasStart = true;
        }
    }
    // A gate stands on the first leg.
    return hasStart && !path.legs.empty() && path.gateIn < path.legs.front().length;
}

bool read_Path(map_line& from, map_source& map) {
    map_source::path& path = map.paths.emplace_back();
    return (from.words >> path.name) && read_Steps(from, path);
}

bool read_Lane(map_line& from, map_source& map) {
    return read_Steps(from, map.lanes.emplace_back());
}

bool read_Spots(map_line& from, map_source& map) {
    // A word before the places says which type may stand there.
    std::string type;
    if (from.is_Name_Next()) {
        from.words >> type;
        if (!from.accept(type == "rock" || type == "grass" || type == "flying" || type == "water", "type", type))
            return false;
    }
    // Without a word before them the places keep an empty type.
    line places;
    if (!read_Points(from, places))
        return false;
    for (const point& p : places)
        map.spots.push_back({p, type});
    return true;
}

/// Water along an edge of the picture: how far it reaches in, at equal steps along that edge.
bool read_Sea(map_line& from, map_source& map) {
    std::string side;
    from.words >> side;
    std::vector<double> depths;
    while (!(from.words >> std::ws).eof()) {
        if (!read_Size(from, depths.emplace_back(), 0, largestMap))
            return false;
    }
    if (!steps.contains(side) || depths.empty())
        return false;
    // A single depth holds along the whole edge; doubling it gives the loop below the two values
    // it blends between.
    if (depths.size() == 1)
        depths.push_back(depths.front());
    const bool isAcross = side == "back" || side == "front";
    constexpr double beyond = 60;
    // The shore is computed from the size known at this point, so a size line further down the
    // file does not move it.
    const double along = (isAcross ? map.width : map.height) / 2 + beyond;
    const double edge = (isAcross ? map.height : map.width) / 2 + beyond;
    const double sign = side == "back" || side == "left" ? -1 : 1;
    line& shore = map.waters.emplace_back().way;
    const auto add = [&](double at, double depth) {
        const double off = sign * (edge - depth);
        shore.push_back(isAcross ? point{at, off} : point{off, at});
    };
    // Twice, so that the soft shore line still reaches the corners.
    add(-along, 0);
    add(-along, 0);
    constexpr int between = 4;
    const int parts = static_cast<int>(depths.size() - 1) * between;
    for (int i = 0; i <= parts; ++i) {
        const double part = 1.0 * i / between;
        // At the last step part equals the last index; k stays one below it, so that depths[k + 1]
        // exists and f becomes 1.
        const auto k = std::min(static_cast<std::size_t>(part), depths.size() - 2);
        const double f = part - static_cast<double>(k);
        const double soft = f * f * (3 - 2 * f);
        const double wave = i % 2 ? 9 : -9;
        // Each pair of depths is blended in four steps that start and end gently, and the 9 in and
        // out makes the shore wavy. For depths 100 and 200, step 1 has f 0.25 and soft about
        // 0.156, which gives about 115.6, plus 60 and 9.
        add(-along + 2 * along * i / parts, beyond + depths[k] * (1 - soft) + depths[k + 1] * soft + wave);
    }
    add(along, 0);
    add(along, 0);
    return true;
}

bool read_River(map_line& from, map_source& map) {
    map_source::water& river = map.waters.emplace_back();
    // The width must be above 0, as this is how map_layout tells a line to be widened from a
    // finished shore.
    return read_Size(from, river.width, 1, largestMap) && read_Points(from, river.way, 2);
}

bool read_Plateau(map_line& from, map_source& map) {
    map_source::plateau& high = map.plateaus.emplace_back();
    return read_Size(from, high.height, 1, largestMap) && read_Points(from, high.foot, 3);
}

bool read_Ground(map_line& from, map_source& map) {
    map_source::area& area = map.grounds.emplace_back();
    from.words >> area.kind;
    // map_layout uses the result of find_Ground unchecked, so an unknown kind must be stopped
    // here.
    return from.accept(from.kit.find_Ground(area.kind), "ground", area.kind) && read_Points(from, area.outline, 3);
}

bool grows(map_line& from, const std::string& plant) {
    // Only things to which the scenery gives a size can grow.
    const scenery::thing* thing = from.kit.find(plant);
    return from.accept(thing && thing->size, "plant", plant);
}

bool read_Grove(map_line& from, map_source& map) {
    map_source::area& area = map.groves.emplace_back();
    from.words >> area.kind;
    // "mixed" is no plant of the scenery, so it is let through before the check.
    return (area.kind == "mixed" || grows(from, area.kind)) && read_Points(from, area.outline, 3);
}

bool read_Plants(map_line& from, map_source& map) {
    if (!read_Size(from, map.plantSize, 0.7, 10))
        return false;
    for (std::string kind; from.words >> kind;) {
        if (!grows(from, kind))
            return false;
        // Kinds add up over several such lines, while the plant size is that of the last one.
        map.plants.push_back(kind);
    }
    return true;
}

bool read_Thing(map_line& from, map_source& map, const std::string& kind) {
    // The layout and the painter look up the kinds of things without a check, so none may get in
    // that the scenery does not have.
    if (!from.accept(from.kit.find(kind), "word or thing", kind))
        return false;
    // Where wanted, a size stands before the places.
    double scale = 1;
    // Looks at the next word and goes back. Without a comma it must be a size: a thing followed by
    // "1.5 10,20 30,40" stands twice at scale 1.5. The stream is cleared because reading the last
    // word marks it as ended.
    const auto start = from.words.tellg();
    std::string word;
    from.words >> word;
    from.words.clear();
    from.words.seekg(start);
    if (word.find(',') == std::string::npos && !read_Scale(from, scale))
        return false;
    line places;
    if (!read_Points(from, places))
        return false;
    for (const point& p : places)
        map.things.push_back({kind, p, scale});
    return true;
}

/// The same thing again and again along a line: how far apart, what, how large, from where to where.
bool read_Row(map_line& from, map_source& map) {
    double apart = 0, scale = 1;
    std::string kind;
    // Unlike for a single thing, the scale has to be given here. At least 10 apart keeps the
    // number of things in bounds.
    if (!read_Size(from, apart, 10, largestMap) || !(from.words >> kind) || !read_Scale(from, scale))
        return false;
    line way;
    if (!from.accept(from.kit.find(kind), "thing", kind) || !read_Points(from, way, 2))
        return false;
    double next = 0;
    for (std::size_t i = 0; i + 1 < way.size(); ++i) {
        const double size = length(way[i + 1] - way[i]);
        for (; next <= size; next += apart)
            map.things.push_back({kind, way[i] + (way[i + 1] - way[i]) * (next / size), scale});
        // What is left of the distance carries over the corner. With 100 apart and sides of 250
        // and 200, things stand at 0, 100 and 200 on the first side and at 50 and 150 on the
        // second.
        next -= size;
    }
    return true;
}

/// The place of a person who may come: the figure, how it stands, and where.
bool read_Person(map_line& from, map_source& map) {
    std::string figure, posture;
    from.words >> figure >> posture;
    const auto is_One_Of = [](const std::string& word, std::initializer_list<const char*> all) {
        return std::ranges::find(all, word) != all.end();
    };
    line places;
    // Figure and posture are joined to one name, such as "trainer2_Stand_left", and there must be
    // exactly one place.
    if (!from.accept(is_One_Of(figure, {"avatar", "trainer", "trainer2", "trainer3"}), "figure", figure) ||
        !from.accept(is_One_Of(posture, {"Walk_left", "Stand_left", "Stand_right", "Stand_back", "Stand_front"}),
                     "posture", posture) ||
        !read_Points(from, places) || places.size() != 1)
        return false;
    map.people.push_back({figure + "_" + posture, places.front()});
    return true;
}

using reader = bool (*)(map_line&, map_source&);

/// The words with which a line may begin; any other one is a thing of the scenery.
const std::map<std::string, reader, std::less<>> readers = {
    {"size",
     [](map_line& from, map_source& map) {
         // Later lines such as a sea or a sky measure against these, so the size belongs above
         // them.
         return read_Size(from, map.width, 100, largestMap) && read_Size(from, map.height, 100, largestMap);
     }},
    {"land",
     [](map_line& from, map_source& map) {
         std::string land;
         from.words >> land;
         if (!from.accept(is_Land(land), "land", land))
             return false;
         map.land = land;
         return true;
     }},
    {"light",
     [](map_line& from, map_source& map) {
         std::string light;
         from.words >> light;
         if (!from.accept(from.kit.is_Light(light), "light", light))
             return false;
         map.light = light;
         return true;
     }},
    {"sky", [](map_line& from, map_source& map) { return read_Size(from, map.sky, 0, map.height - 1); }},
    {"seed", [](map_line& from, map_source& map) { return static_cast<bool>(from.words >> map.seed); }},
    {"growth", [](map_line& from, map_source& map) { return read_Size(from, map.growth, 0, 4); }},
    {"plants", read_Plants},
    {"path", read_Path},
    {"lane", read_Lane},
    {"spots", read_Spots},
    {"candies", [](map_line& from, map_source& map) { return read_Points(from, map.candies); }},
    {"pond", [](map_line& from, map_source& map) { return read_Points(from, map.waters.emplace_back().way, 3); }},
    {"river", read_River},
    {"sea", read_Sea},
    {"cliff", [](map_line& from, map_source& map) { return read_Points(from, map.cliffs.emplace_back(), 2); }},
    {"plateau", read_Plateau},
    {"ground", read_Ground},
    {"grove", read_Grove},
    {"row", read_Row},
    {"person", read_Person},
};

bool is_Barrier(std::string_view word) {
    return word == "fence" || word == "hedge" || word == "wall";
}

bool read_Line(map_line& from, map_source& map, const std::string& first) {
    // Barriers and the words of the table win over the scenery, so a thing with the same name
    // cannot be placed by a line that begins with it.
    if (is_Barrier(first)) {
        map.barriers.push_back({first, {}});
        return read_Points(from, map.barriers.back().way, 2);
    }
    const auto known = readers.find(first);
    return known != readers.end() ? known->second(from, map) : read_Thing(from, map, first);
}

} // namespace

line map_source::path::get_Points() const {
    line points{start};
    for (const leg& l : legs)
        points.push_back(points.back() + steps.find(l.direction)->second * l.length);
    return points;
}

map_source read_Map(std::string_view text, const scenery& kit, std::vector<std::string>& faults) {
    map_source map;
    std::istringstream lines{std::string(text)};
    std::string written;
    for (int number = 1; std::getline(lines, written); ++number) {
        // Everything from "//" on is a remark; a line with nothing before it is skipped but still
        // counted.
        map_line from{std::istringstream(written.substr(0, written.find("//"))), kit, {}};
        std::string first;
        if (!(from.words >> first))
            continue;
        // Readers add their entry before they know whether the line is right, so they work on a
        // copy that replaces the map only on success.
        map_source more = map;
        if (read_Line(from, more, first)) {
            // Readers only append things, so those past the old count come from this line and get
            // its number.
            for (std::size_t i = map.things.size(); i < more.things.size(); ++i)
                more.things[i].written = number;
            map = std::move(more);
            continue;
        }
        faults.push_back("line " + std::to_string(number) + ": " +
                         (from.fault.empty() ? "\"" + first + "\" cannot be read" : from.fault));
    }
    return map;
}

// Names each point of the path by its number, the direction onwards and the direction back. A path
// "1" going right and then to the front gives w1_0_right_left, w1_1_front_left and
// w1_2_front_back. There must be at least one leg, or the index of the last one would wrap around.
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
