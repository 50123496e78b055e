#include "painter/design.h"

#include "platform/data_file.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <sstream>

namespace painting {

namespace {

rgb read_Colour(std::string_view text) {
    rgb colour = 0;
    std::from_chars(text.data(), text.data() + text.size(), colour, 16);
    return colour;
}

/// "%x,%y" with numbers.
point read_Pair(const std::string& text) {
    std::istringstream pair(text);
    point p;
    char comma = 0;
    pair >> p.x >> comma >> p.y;
    return p;
}

kit::eye_shape read_Eye_Shape(const std::string& text) {
    kit::eye_shape shape;
    std::istringstream words(text);
    std::string word;
    words >> word;
    shape.fill = word == "-" ? '\0' : word[0];
    while (words >> std::ws && !words.eof()) {
        const auto start = words.tellg();
        words >> word;
        if (word.starts_with("line=")) {
            shape.stroke = word[5];
            shape.width = std::stod(word.substr(6));
        } else if (word.starts_with("alpha=")) {
            shape.alpha = std::stod(word.substr(6));
        } else if (word.starts_with("light=")) {
            shape.toLight = std::stod(word.substr(6));
        } else if (word == "oval") {
            std::string middle, radii;
            words >> middle >> radii;
            const point r = read_Pair(radii);
            shape.line = outline::ellipse(read_Pair(middle), r.x, r.y);
            break;
        } else {
            static_cast<void>(shape.line.add_Path(text.substr(static_cast<std::size_t>(start))));
            break;
        }
    }
    return shape;
}

constexpr std::string_view typeNames[] = {"",       "Grass",  "Poison", "Water",   "Fire",     "Normal", "Flying",
                                          "Bug",    "Ghost",  "Steel",  "Rock",    "Electric", "Ice",    "Fighting",
                                          "Ground", "Dragon", "Dark",   "Psychic", "Dark",     "Fairy"};

} // namespace

std::vector<std::string> split_Words(std::string_view text) {
    std::istringstream words{std::string(text)};
    return {std::istream_iterator<std::string>(words), {}};
}

rgb mix(rgb a, rgb b, double t) {
    rgb out = 0;
    for (const int shift : {16, 8, 0}) {
        const double from = (a >> shift) & 0xFF;
        const double to = (b >> shift) & 0xFF;
        out |= static_cast<rgb>(std::lround(from + (to - from) * t)) << shift;
    }
    return out;
}

rgb palette::operator[](std::string_view name) const {
    const auto found = colours.find(name);
    return found == colours.end() ? 0xFF00FF : found->second;
}

palette get_Palette(const design& how, variant which) {
    const auto coat = [&how](int type) {
        const std::string& coats = kit::get().find("coats", typeNames[type >= 1 && type <= 19 ? type : 5]);
        std::istringstream all(coats);
        std::string one;
        for (char letter = 'a'; std::getline(all, one, '|') && letter != how.coat[0]; ++letter) {
        }
        std::vector<std::string> words = split_Words(one);
        words.resize(3);
        return std::array<rgb, 3>{read_Colour(words[0]), read_Colour(words[1]), read_Colour(words[2])};
    };
    // People choose their colours, creatures have those of their types.
    const bool hasOwn = how.coat.size() == 20;
    auto [main, soft, accent] = coat(how.types.empty() ? 5 : how.types[0]);
    if (hasOwn) {
        main = read_Colour(how.coat.substr(0, 6));
        soft = read_Colour(how.coat.substr(7, 6));
        accent = read_Colour(how.coat.substr(14, 6));
    } else if (how.types.size() > 1) {
        accent = coat(how.types[1])[0];
    }
    if (!hasOwn && how.coat.find('x') != std::string::npos)
        std::swap(main, accent);
    rgb eye = accent;
    if (which == variant::shiny) {
        // The channels are turned round; greys take colour first, or nothing would change.
        const int r = (main >> 16) & 0xFF, g = (main >> 8) & 0xFF, b = main & 0xFF;
        if (std::max({r, g, b}) - std::min({r, g, b}) < 40)
            main = mix(main, 0xC83C4A, 0.6);
        // One way or the other, by the coat, so that not all brown ones turn violet.
        const bool goesLeft = how.coat[0] == 'a' || how.coat[0] == 'd';
        main = goesLeft ? (main & 0xFFFF) << 8 | main >> 16 : (main & 0xFF) << 16 | main >> 8;
        soft = mix(soft, 0xFFFFFF, 0.4);
        accent = 0xFFC83A;
        eye = 0xE8407A;
    }
    if (how.charge != 0) {
        accent = coat(how.charge)[0];
        eye = accent;
    }
    if (which == variant::shadow) {
        main = mix(main, 0x241640, 0.84);
        soft = mix(accent, 0x3A2468, 0.72);
        accent = 0xA060FF;
        eye = 0xFF5AC8;
    }
    return {{{"main", main},
             {"soft", soft},
             {"accent", accent},
             {"eye", eye},
             {"white", 0xFFFAF0},
             {"bone", 0xF6EAD0},
             {"ink", mix(main, 0x1C1030, 0.84)},
             {"shade", mix(main, 0x2A1470, 0.75)},
             {"dark", mix(main, 0x2A1A3A, 0.5)},
             {"light", mix(main, 0xFFFFFF, 0.35)},
             {"deep", mix(accent, 0x2A1A3A, 0.38)},
             {"glow", mix(accent, 0xFFF08A, 0.86)}}};
}

const kit& kit::get() {
    static const kit only;
    return only;
}

kit::kit() {
    std::istringstream lines(read_Data_File("creature-parts.txt"));
    std::string line;
    std::string section;
    while (std::getline(lines, line)) {
        if (line.starts_with('[')) {
            section = line.substr(1, line.find(']') - 1);
        } else if (!line.empty() && line[0] != '#') {
            const auto colon = line.find(':');
            const auto start = line.find_first_not_of(' ', colon + 1);
            sections[section][line.substr(0, colon)] = start == std::string::npos ? "" : line.substr(start);
        }
    }
    for (const auto& [name, text] : sections["shapes"]) {
        for (std::string word : split_Words(text)) {
            const bool isCorner = word.ends_with('!');
            const point p = read_Pair(word);
            cutouts[name].insert(cutouts[name].end(), isCorner ? 2 : 1, {p.x / 100, p.y / 100});
        }
    }
    for (const auto& [name, text] : sections["eyes"]) {
        std::istringstream shapes(text);
        for (std::string shape; std::getline(shapes, shape, ';');)
            eyes[name].push_back(read_Eye_Shape(shape));
    }
}

const std::map<std::string, std::string, std::less<>>& kit::get_Section(std::string_view name) const {
    static const std::map<std::string, std::string, std::less<>> none;
    const auto found = sections.find(name);
    return found == sections.end() ? none : found->second;
}

const std::string& kit::find(std::string_view section, std::string_view name) const {
    static const std::string none;
    const auto& entries = get_Section(section);
    const auto found = entries.find(name);
    return found == entries.end() ? none : found->second;
}

const std::vector<point>& kit::get_Cutout(std::string_view name) const {
    static const std::vector<point> none;
    const auto found = cutouts.find(name);
    return found == cutouts.end() ? none : found->second;
}

const std::vector<kit::eye_shape>& kit::get_Eye(std::string_view name) const {
    static const std::vector<eye_shape> none;
    const auto found = eyes.find(name);
    return found == eyes.end() ? none : found->second;
}

std::string kit::pick(std::string_view section, const std::vector<std::string>& words, std::string_view usual) const {
    const auto& entries = get_Section(section);
    for (const std::string& word : words) {
        if (entries.contains(word))
            return word;
    }
    return std::string(usual);
}

} // namespace painting
