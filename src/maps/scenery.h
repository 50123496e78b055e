#pragma once

#include "maps/lines.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// All that can stand or lie on a map: the drawings of assets/maps, found by their id. Marks on them say how they are
/// to be placed; docs/maps.md lists these.
class scenery {
public:
    /// Reads every drawing of that folder.
    static scenery read();
    /// Adds what stands in the definitions of a drawing; an id that is known already stays as it is.
    void add(std::string_view drawing);

    struct moving {
        /// Its transform in the drawing, and the place to which that leads.
        std::string place;
        point at;
        std::string drawing;
    };
    struct thing {
        /// Maps may name it; other drawings are only parts of things or marks of play.
        bool isForMaps = false;
        /// It lies under everything that stands.
        bool isFlat = false;
        /// The place that it covers, round its foot; nothing grows there, nor so close before it that it would be
        /// hidden.
        std::optional<rect> room;
        /// How far other things keep away from its foot.
        double air = 0;
        /// For what grows by itself: half its width, and its height.
        std::optional<point> size;
        /// Where it shines after sunset.
        line lamps;
        /// It rocks where it lies in water.
        bool floats = false;
        /// What turns, burns or smokes on it: each is drawn by itself, at its place.
        std::vector<moving> parts;
        /// For grounds: a soft outline; trees may stand on it.
        bool isWild = false;
        bool isGrown = false;
    };
    /// None for a name that no map may use.
    const thing* find(std::string_view name) const;
    /// What moves on a thing; nothing where there is no such thing.
    std::span<const moving> get_Parts(std::string_view name) const;
    /// The pattern of a ground such as "wheat".
    const thing* find_Ground(std::string_view name) const;
    bool is_Light(std::string_view name) const;
    /// The colour of a light at a place of the picture, from 0,0 in the upper left corner to 1,1.
    rgb get_Light(std::string_view name, point at) const;

    /// The definitions that a drawing needs, in the colours of a land.
    std::string copy_Used(std::string_view drawing, std::string_view land) const;

private:
    /// A light runs from the upper left corner to its end and changes its colour at some places on the way.
    struct light {
        point end;
        std::vector<std::pair<double, rgb>> stops;
    };
    struct piece {
        thing marks;
        light shine;
        /// Where it stood among the others.
        std::size_t order = 0;
        std::string text;
    };
    std::map<std::string, piece, std::less<>> pieces;
    std::string style;
};
