/*
 * Works out the colours of a design and splits its texts into words and faces. get_Palette starts
 * from the coats of the types or from three colours written out, then changes them for shiny,
 * charge and shadow in that order, each step building on the one before. name_Colours turns the
 * four results into the full set of names that the painter looks up.
 */
#include "painter/design.h"

#include "painter/kit.h"
#include "platform/data_file.h"

#include <algorithm>
#include <cmath>

namespace painting {

namespace {

// The one list of colour names: is_Colour reads it too, so a name added here is known there at
// once.
palette name_Colours(rgb main, rgb soft, rgb accent, rgb eye) {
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

} // namespace

bool is_Colour(std::string_view name) {
    // Only the names matter here, so the colours may be anything.
    static const palette any = name_Colours(0, 0, 0, 0);
    return any.colours.contains(name);
}

std::vector<std::string> split_Words(std::string_view text) {
    const std::vector<std::string_view> words = read_Words(text);
    return {words.begin(), words.end()};
}

// Commas part the faces and empty ones are kept: "a b,c" gives "a b" and "c", an empty text gives
// one empty face. The results point into the text, which has to outlive them.
std::vector<std::string_view> split_Faces(std::string_view text) {
    std::vector<std::string_view> faces;
    for (;;) {
        const auto comma = text.find(',');
        faces.push_back(text.substr(0, comma));
        if (comma == std::string_view::npos)
            return faces;
        text.remove_prefix(comma + 1);
    }
}

rgb palette::operator[](std::string_view name) const {
    const auto found = colours.find(name);
    // An unknown name gives a glaring magenta and no error.
    return found == colours.end() ? 0xFF00FF : found->second;
}

palette get_Palette(const design& how, variant which) {
    const auto coat = [&how](int type) { return kit::get().get_Coat(type, how.coat[0]); };
    // People choose their colours, creatures have those of their types.
    const bool hasOwn = how.coat.size() == 20;
    auto [main, soft, accent] = coat(how.types.empty() ? 5 : how.types[0]);
    // Twenty characters are three colours of six digits with a separator after the first two,
    // hence the starts at 0, 7 and 14.
    if (hasOwn) {
        main = read_Hex(how.coat.substr(0, 6));
        soft = read_Hex(how.coat.substr(7, 6));
        accent = read_Hex(how.coat.substr(14, 6));
    } else if (how.types.size() > 1) {
        accent = coat(how.types[1])[0];
    }
    if (!hasOwn && how.coat.find('x') != std::string::npos)
        std::swap(main, accent);
    // Taken after the swap, so the eye has the final accent.
    rgb eye = accent;
    if (which == variant::shiny) {
        // The channels are turned round; greys take colour first, or nothing would change.
        const int r = (main >> 16) & 0xFF, g = (main >> 8) & 0xFF, b = main & 0xFF;
        if (std::max({r, g, b}) - std::min({r, g, b}) < 60)
            main = mix(main, 0xC83C4A, 0.6);
        // One way or the other, by the coat, so that not all brown ones turn violet.
        const bool goesLeft = how.coat[0] == 'a' || how.coat[0] == 'd';
        // Left turns 0x112233 into 0x223311, right into 0x331122.
        main = goesLeft ? (main & 0xFFFF) << 8 | main >> 16 : (main & 0xFF) << 16 | main >> 8;
        soft = mix(soft, 0xFFFFFF, 0.4);
        accent = 0xFFC83A;
        eye = 0xE8407A;
    }
    // Comes after shiny to override its accent and eye.
    if (how.charge != 0) {
        accent = coat(how.charge)[0];
        eye = accent;
    }
    if (which == variant::shadow) {
        main = mix(main, 0x241640, 0.84);
        // Has to read the accent before the next line replaces it; this is how a charge still
        // shows on a shadow.
        soft = mix(accent, 0x3A2468, 0.72);
        accent = 0xA060FF;
        eye = 0xFF5AC8;
    }
    return name_Colours(main, soft, accent, eye);
}

} // namespace painting
