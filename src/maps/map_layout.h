#pragma once

#include "maps/lines.h"
#include "maps/map_source.h"
#include "maps/scenery.h"

#include <string>
#include <vector>

/// Where everything on a map lies, so that nothing grows or stands where it must not.
class map_layout {
public:
    map_layout(const map_source& source, const scenery& drawings, dice& chance);

    /// Half the width of a road that enemies walk.
    static constexpr double roadHalf = 24;

    struct road {
        line way;
        double half = roadHalf;
        std::string surface;
    };
    std::vector<road> roads;
    /// In the order of the waters, grounds and plateaus of the map.
    std::vector<line> shores;
    std::vector<line> grounds;
    std::vector<line> feet;

    /// How far a place is from all that must stay free, as far as anybody asks; below 0 on a road or in the water.
    double get_Room(point p) const;
    bool is_On_Road(point p, double margin) const;
    bool is_Wet(point p) const;
    /// Where the sky ends; above the picture on maps.
    double get_Horizon() const { return map.sky - map.height / 2 - (map.sky > 0 ? 0 : 1000); }
    /// How large things are at that place: 1 all over a map.
    double get_Nearness(point p) const;
    /// On the rock face of a plateau.
    bool is_On_Face(point p) const;
    bool is_Inside(point p, double margin) const;

private:
    /// The road goes on over the edge of the picture where a path begins or ends near it.
    line run_On(const map_source::path& path) const;
    void add_Road(const map_source::path& path, double half, double radius);
    void add_Room(const map_source::thing& thing, const scenery::thing& marks);

    const map_source& map;
    std::vector<near_line> nearRoads;
    std::vector<near_line> nearCliffs;
    std::vector<near_line> nearBarriers;
    std::vector<near_area> nearShores;
    std::vector<near_area> nearFeet;
    std::vector<near_area> bareGrounds;
    /// Places that must stay free, round and square.
    struct ring {
        point middle;
        double reach;
    };
    std::vector<ring> rings;
    std::vector<rect> boxes;
};
