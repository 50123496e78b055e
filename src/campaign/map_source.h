#pragma once

#include "platform/geometry.h"

#include <string>
#include <string_view>
#include <vector>

/// A map as its author writes it: what is where. docs/maps.md tells how.
struct map_source {
    struct leg {
        std::string direction; // "left", "right", "front", "back"
        double length = 0;
    };
    struct path {
        std::string name;
        point start;
        std::vector<leg> legs;
        /// Walkers leave at its far end; else they turn there and come back.
        bool isThrough = false;
        bool hasRoad = true;

        /// The corners, the start first.
        std::vector<point> get_Points() const;
    };
    struct spot {
        point at;
        std::string type; // empty for anyone, or "rock", "grass", "flying", "water"
    };
    /// A closed shore line, or the line of a river with its width.
    struct water {
        std::vector<point> line;
        double width = 0;
    };
    struct thing {
        std::string kind;
        point at;
        double scale = 1;
    };

    double width = 800;
    double height = 580;
    std::string land = "meadow";
    std::string light = "day";
    unsigned seed = 1;
    /// How thickly the painter plants the free ground, 1 being usual.
    double growth = 1;
    std::vector<path> paths;
    std::vector<spot> spots;
    std::vector<point> candies;
    std::vector<water> waters;
    /// The foot of each cliff; the high ground lies behind it.
    std::vector<std::vector<point>> cliffs;
    std::vector<thing> things;
};

/// Reads a map; on false, `fault` names the line and what is wrong with it.
[[nodiscard]] bool read_Map(std::string_view text, map_source& map, std::string& fault);

/// The names of the walk points of a path, as the level reads them: path, index, way on and way back.
std::vector<std::string> get_Walk_Names(const map_source::path& path);

/// What is wrong with the places on a map, one text each: spots on a road or too close to each other, candies that no
/// path reaches, legs that leave the picture.
std::vector<std::string> find_Map_Faults(const map_source& map);
