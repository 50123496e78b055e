/*
 * Places the moving clips of a map and later draws them from nothing but their names. add_Life
 * runs while the map is painted and writes land, thing, light, part, pace and colour into each
 * name through life_name. When such a clip is asked for, draw_Life reads the name back, takes the
 * drawing from the scenery, and applies the land's colours, the pace and the light. Whatever
 * changes the drawing therefore has to be in the name, and write and read must keep the same order
 * of words.
 */
#include "maps/map_life.h"

#include "maps/lands.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace {

/// How much slower a clip runs, so that two neighbours of a kind do not move as one.
constexpr std::array<double, 3> paces{1, 1.17, 1.36};

/// All that a clip of life is made from, written into its name.
struct life_name {
    std::string land;
    // Neither this nor the land or the light may contain a dot, since read splits the name there.
    std::string thing;
    /// Which of its moving parts; -1 for the whole thing, afloat.
    int part = 0;
    // An index into paces, not the factor itself.
    int pace = 0;
    std::string light;
    /// The colour of the light at its place.
    rgb shine = 0xFFFFFF;

    std::string write() const {
        std::array<char, 24> numbers{};
        // Follows land, thing and light, so a name may end in "glitter.none.0.2.FFFFFF": part 0,
        // pace 2, white.
        std::snprintf(numbers.data(), numbers.size(), ".%d.%d.%06X", part, pace, shine);
        return std::string(lifePrefix) + land + '.' + thing + '.' + light + numbers.data();
    }
    static life_name read(std::string_view written) {
        std::array<std::string, 6> words;
        std::size_t at = lifePrefix.size();
        for (std::string& word : words) {
            const std::size_t end = std::min(written.find('.', at), written.size());
            // After the last word, at lies one past the end, where substr would throw; the smaller
            // value gives an empty word instead, which atoi reads as 0.
            word = written.substr(std::min(at, end), end - std::min(at, end));
            at = end + 1;
        }
        life_name name{words[0], words[1], std::atoi(words[3].c_str()), std::atoi(words[4].c_str()), words[2], 0};
        name.shine = read_Hex(words[5]);
        // draw_Life uses the pace as an index unchecked, so a name with any other number must be
        // brought into range here.
        name.pace = std::clamp(name.pace, 0, static_cast<int>(paces.size()) - 1);
        return name;
    }
};

// The soft-light blend for one channel, from 0 to 1: light 0.5 changes nothing, less darkens and
// more brightens. A channel of 0.5 becomes 0.25 in light 0 and about 0.71 in light 1.
double mix_Soft(double below, double light) {
    if (light <= 0.5)
        return below - (1 - 2 * light) * below * (1 - below);
    const double root = below <= 0.25 ? ((16 * below - 12) * below + 4) * below : std::sqrt(below);
    return below + (2 * light - 1) * (root - below);
}

/// Every colour of a drawing as it looks in that light; the day is softer than the other ones.
void light_Up(std::string& drawing, rgb shine, bool isSoft) {
    for (std::size_t at = 0; (at = drawing.find("=\"#", at)) != std::string::npos; ++at) {
        // A lamp has a light of its own.
        if (std::string_view(drawing).substr(0, at).ends_with("stop-color"))
            continue;
        const std::string written = drawing.substr(at + 3, 6);
        // Only six hex digits with a quote right behind them are a colour; this passes over
        // references such as href="#name". The new colour is just as long, so the places in the
        // text stay valid.
        if (written.find_first_not_of("0123456789ABCDEFabcdef") != std::string::npos || drawing[at + 9] != '"')
            continue;
        const auto own = read_Hex(written);
        rgb lit = 0;
        for (const int shift : {16, 8, 0}) {
            const double below = (own >> shift & 255) / 255.0, light = (shine >> shift & 255) / 255.0;
            // Other lights multiply: 0x80 in light 0x80 becomes 0x40, and white light leaves a
            // colour as it is.
            const double mixed = isSoft ? mix_Soft(below, light) : below * light;
            lit |= static_cast<rgb>(std::lround(std::clamp(mixed, 0.0, 1.0) * 255)) << shift;
        }
        std::array<char, 8> colour{};
        std::snprintf(colour.data(), colour.size(), "%06X", lit);
        drawing.replace(at + 3, 6, colour.data());
    }
}

/// The frames of all marks, by so much slower.
void stretch_Time(std::string& drawing, double pace) {
    if (pace == 1)
        return;
    for (const std::string_view mark : {"data-frames=\"", "data-keys=\""}) {
        for (std::size_t at = 0; (at = drawing.find(mark, at)) != std::string::npos;) {
            at += mark.size();
            const std::size_t end = drawing.find('"', at);
            std::string slower;
            std::istringstream keys(drawing.substr(at, end - at));
            for (std::string key; std::getline(keys, key, ';');) {
                const std::size_t rest = std::min(key.find(':'), key.size());
                const int frame = std::atoi(key.c_str());
                // Frames count from 1, so frame 1 stays where it is. At pace 1.36 key 55 becomes
                // 74, and a length of 110 becomes 149 just like a key at 110, so the last key
                // still falls on the last frame.
                slower += (slower.empty() ? "" : "; ") + std::to_string(1 + std::lround((frame - 1) * pace)) +
                          key.substr(rest);
            }
            drawing.replace(at, end - at, slower);
            at += slower.size();
        }
    }
}

void add_Clip(map_canvas& on, const map_source::thing& thing, int part, std::string_view place, bool isLit = true) {
    life_name name{on.map.land, thing.kind, part, static_cast<int>(on.chance.roll(0, 2.99)), on.map.light, 0};
    // In steps, so that neighbours share a drawing.
    name.shine = on.kit.get_Light(on.map.light, {(thing.at.x - on.get_Left()) / on.map.width,
                                                 (thing.at.y - on.get_Top()) / on.map.height}) &
                 0xF8F8F8;
    // Any light but "day" multiplies, and with white that keeps the drawing's own colours; under
    // "day" white would brighten them.
    if (!isLit) {
        name.light = "none";
        name.shine = 0xFFFFFF;
    }
    on.out.show_Clip(name.write(), thing.at, thing.scale, place);
}

/// Light on the waves, or bubbles in the lava.
void add_Glitter(map_canvas& on) {
    constexpr double areaOfOne = 50'000;
    constexpr int most = 12;
    for (const line& shore : on.layout.shores) {
        const rect box = get_Box(shore);
        // One for each started 50'000 of the box around the water: 500 by 300 gives 4 tries. A try
        // that does not fit is not repeated, so fewer may appear.
        const int count = std::min(most, static_cast<int>(box.width * box.height / areaOfOne) + 1);
        for (int i = 0; i < count; ++i) {
            const double x = on.chance.roll(box.x, box.right()), y = on.chance.roll(box.y, box.bottom());
            const point at{x, y};
            const auto is_Free = [&](point off) {
                return is_Inside(at + off, shore) && !on.layout.is_On_Road(at + off, -30);
            };
            // Two opposite corners of the glitter must lie in the water and at least 30 off the
            // roads.
            if (is_Free({-24, -20}) && is_Free({24, 14}) && on.layout.is_Inside(at, 20))
                add_Clip(on, {"glitter", at, 1}, 0, "");
        }
    }
}

} // namespace

bool is_Afloat(const map_canvas& on, const map_source::thing& thing) {
    return on.kit.find(thing.kind)->floats && on.layout.is_Wet(thing.at);
}

void add_Life(map_canvas& on) {
    for (const map_source::thing& thing : on.map.things) {
        const std::span<const scenery::moving> parts = on.kit.get_Parts(thing.kind);
        if (is_Afloat(on, thing))
            add_Clip(on, thing, -1, "");
        for (std::size_t i = 0; i < parts.size(); ++i) {
            // Nothing may smoke beyond the edge of the picture.
            if (on.layout.is_Inside(thing.at + parts[i].at * thing.scale, 40))
                add_Clip(on, thing, static_cast<int>(i), parts[i].place);
        }
    }
    for (const map_source::thing& pennon : on.pennons) {
        for (const scenery::moving& part : on.kit.get_Parts(pennon.kind))
            add_Clip(on, pennon, 0, part.place, false);
    }
    add_Glitter(on);
}

std::string draw_Life(std::string_view written, const scenery& kit) {
    const life_name name = life_name::read(written);
    const scenery::thing* thing = kit.find(name.thing);
    std::string drawn;
    // An unknown thing or a part that it does not have gives an empty drawing.
    if (thing && name.part >= 0 && name.part < static_cast<int>(thing->parts.size()))
        drawn = thing->parts[static_cast<std::size_t>(name.part)].drawing;
    else if (thing && name.part < 0)
        drawn = "<g data-frames=\"110\"><g data-keys=\"1: turn=-1; 28: y=1.5; 55: turn=1.2 y=0; 82: y=-1.5; 110: "
                "turn=-1\"><use xlink:href=\"#" +
                name.thing + "\"/></g></g>";
    else
        return {};
    // The land's colours come before the light, which has to fall on the final ones.
    colour_As(name.land, drawn);
    stretch_Time(drawn, paces[static_cast<std::size_t>(name.pace)]);
    // The part is a group; here it is the whole drawing.
    const std::size_t marks = drawn.find("data-frames");
    const std::string svg = "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
                            "data-mouse=\"no\" " +
                            drawn.substr(marks, drawn.find('>', marks) + 1 - marks);
    std::string inside = kit.copy_Used(drawn, name.land) + drawn.substr(drawn.find('>', marks) + 1);
    // The opening tag of the group was left out above, so its end, the last one, has to go too.
    inside.erase(inside.rfind("</g>"));
    light_Up(inside, name.shine, name.light == "day");
    return svg + inside + "</svg>";
}
