/*
 * Turns drawings of the meadow into those of other lands by exchanging their colours. One table
 * holds, for each land, pairs of a meadow colour and its replacement, and the marker strewn about
 * there. `colour_As` walks through a drawing and asks `get_Hue` about each colour it meets. What
 * the table does not know, be it a land or a colour, stays as in the meadow.
 */
#include "maps/lands.h"

#include <map>
#include <utility>
#include <vector>

namespace {

/// Colours of the meadow and what they become in other lands: one table, so that every drawing changes its land at
/// once.
using colour_change = std::pair<std::string_view, std::string_view>;
// The views point at literals and so stay valid for the whole run; text built at run time must not
// go in here. A row that names no bloom gets the flower of the meadow.
struct land_row {
    std::vector<colour_change> colours;
    /// What lies strewn about where nothing else is.
    std::string_view bloom = "mFlower";
};
// `std::less<>` lets the lookups take a `string_view` without building a string first. Colours are
// written as six capital digits without the '#', exactly as they are compared: a small letter or a
// short form finds nothing. The map is filled at program start, so static initialisers elsewhere
// must not rely on it.
const std::map<std::string, land_row, std::less<>> lands = {
    {"meadow", {}},
    {"shore",
     {{{"8ECF63", "F2DCA2"},
       {"9FD869", "F9EBC0"},
       {"80C65F", "E9CC8E"},
       {"5DAE58", "8DB870"},
       {"B4E374", "D6E79A"},
       {"62B158", "C3B071"},
       {"A5765A", "96664F"},
       {"E6C389", "DDA267"},
       {"F5DDAA", "ECBD86"},
       {"4F9E55", "CFAE74"},
       {"9FDB72", "F6E4B4"},
       {"B7E67C", "FDF1CF"}}}},
    {"snow",
     {{{"8ECF63", "E4EEF8"}, {"9FD869", "F6FAFE"}, {"80C65F", "CFDFF0"}, {"5DAE58", "9FBFD8"}, {"B4E374", "FFFFFF"},
       {"62B158", "A9C4DC"}, {"1F7467", "2F6E86"}, {"35995F", "6FA9BE"}, {"72C455", "D5E9F4"}, {"BDE56B", "FFFFFF"},
       {"1C6A66", "2B6480"}, {"37A067", "7FB4C6"}, {"8FD45F", "FFFFFF"}, {"A5765A", "8B80A8"}, {"E6C389", "BDB4D4"},
       {"F5DDAA", "D9D2E8"}, {"4F9E55", "A7C3DC"}, {"9FDB72", "EFF6FC"}, {"B7E67C", "FFFFFF"}, {"B68C66", "8F8AB4"}},
      "mSparkle"}},
    {"cave",
     {{{"8ECF63", "75679A"},
       {"9FD869", "8374A8"},
       {"80C65F", "695B8C"},
       {"5DAE58", "5E8F9E"},
       {"B4E374", "9FE3D8"},
       {"62B158", "8B7DB2"},
       {"1F7467", "3A3266"},
       {"35995F", "5A4E94"},
       {"72C455", "8A7BC8"},
       {"BDE56B", "C8B9F6"},
       {"1C6A66", "3A3266"},
       {"37A067", "6A5CA6"},
       {"8FD45F", "B9A9EE"},
       {"A5765A", "463A68"},
       {"E6C389", "A596C2"},
       {"F5DDAA", "BEB0D6"},
       {"4F9E55", "564A80"},
       {"9FDB72", "8F80B4"},
       {"B7E67C", "A394C6"}},
      "mGlow"}},
    {"volcano",
     {{{"8ECF63", "8C5A5E"}, {"9FD869", "9C6864"}, {"80C65F", "784A54"}, {"5DAE58", "B0604A"}, {"B4E374", "FFB45E"},
       {"62B158", "A8706A"}, {"1F7467", "4C3040"}, {"35995F", "7C4648"}, {"72C455", "B8644A"}, {"BDE56B", "FFB45E"},
       {"1C6A66", "4C3040"}, {"37A067", "84504C"}, {"8FD45F", "E0844E"}, {"A5765A", "4A2E3E"}, {"E6C389", "C4957C"},
       {"F5DDAA", "DDB294"}, {"4F9E55", "5E3A46"}, {"9FDB72", "A8746C"}, {"B7E67C", "BC8678"}, {"2B86BC", "C23A1C"},
       {"45AFD8", "F5752E"}, {"74CFE4", "FFC85A"}, {"5BBFE0", "FF9638"}, {"D6F7F2", "FFF0A8"}, {"8A5F5A", "3C2436"}},
      "mEmber"}},
    {"autumn",
     {{{"8ECF63", "D3C863"},
       {"9FD869", "E2D478"},
       {"80C65F", "C0B656"},
       {"5DAE58", "A98E3E"},
       {"B4E374", "F6E084"},
       {"62B158", "B39C48"},
       {"4F9E55", "A07E3C"},
       {"9FDB72", "E6D67C"},
       {"B7E67C", "F4E692"}}}},
    {"town",
     {{{"8ECF63", "A9CF7E"},
       {"9FD869", "B9DA8A"},
       {"80C65F", "9AC276"},
       {"A5765A", "85749A"},
       {"E6C389", "D3C8DC"},
       {"F5DDAA", "E8E0EC"},
       {"B68C66", "9C8CAE"}}}},
};

} // namespace

// The meadow is a land as well, with an empty row.
bool is_Land(std::string_view name) {
    return lands.contains(name);
}

std::string_view get_Hue(std::string_view land, std::string_view meadow) {
    if (const auto there = lands.find(land); there != lands.end()) {
        for (const auto& [from, to] : there->second.colours) {
            if (from == meadow)
                return to;
        }
    }
    // This hands back the caller's own view, which lives no longer than the text behind it. In the
    // cave "8ECF63" becomes "75679A" from the table, while "B68C66" has no pair there and comes
    // back as it went in.
    return meadow;
}

std::string_view get_Bloom(std::string_view land) {
    const auto there = lands.find(land);
    // An unknown land gets the default of a fresh row, so the marker's name is written in one
    // place only.
    return there == lands.end() ? land_row().bloom : there->second.bloom;
}

void colour_As(std::string_view land, std::string& drawing) {
    // Colour by colour from the left, so that what has become another one is not changed again.
    for (std::size_t at = 0; (at = drawing.find('#', at)) != std::string::npos; ++at) {
        // For a colour without a pair, the view points into the drawing itself and the replacement
        // writes the same characters again. Old and new are equally long, so nothing behind them
        // moves and the search can go on from `at`. A '#' at the very end yields an empty view and
        // changes nothing.
        const std::string_view hue = get_Hue(land, std::string_view(drawing).substr(at + 1, 6));
        drawing.replace(at + 1, hue.size(), hue);
    }
}
