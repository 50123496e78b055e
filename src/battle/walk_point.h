#pragma once

#include <string>
#include <string_view>
#include <vector>

class clip;

/// One point of a path over the map. The two words are the directions taken when somebody leaves it.
struct walk_point {
    int index = 0;
    double x = 0;
    double y = 0;
    std::string forward = "front";
    std::string back = "front";
};

/// The points of one path, in any order: they are looked up by their index.
using walk_points = std::vector<walk_point>;

/// Reads a clip of the map named "w" + path + "_" + index + "_" + forward word + "_" + back word. False for clips of
/// other paths and other names.
[[nodiscard]] bool read_Walk_Point(const clip& shown, std::string_view path, walk_point& point);
