#pragma once

#include "maps/map_layout.h"
#include "maps/pen.h"

#include <vector>

/// What the layers of one map share while they are painted, from the ground up.
struct map_canvas {
    const map_source& map;
    const scenery& kit;
    const map_layout& layout;
    dice& chance;
    pen out;
    /// The flags of the entrances, which fly over the finished picture.
    std::vector<map_source::thing> pennons = {};

    double get_Left() const { return -map.width / 2; }
    double get_Top() const { return -map.height / 2; }
    /// Somewhere on the picture.
    point roll_Place() {
        const double x = chance.roll(get_Left(), -get_Left());
        const double y = chance.roll(get_Top(), -get_Top());
        return {x, y};
    }
    /// Loose groups of up to four of a marker, where it fits.
    template <class test>
    void strew(std::string_view marker, double count, test fits) {
        strewn_line marks(marker);
        for (int i = 0; i < count; ++i) {
            const point middle = roll_Place();
            const int group = static_cast<int>(chance.roll(1, 5));
            for (int k = 0; k < group; ++k) {
                const double x = chance.roll(-15, 15);
                const double y = chance.roll(-9, 9);
                const point p = middle + point{x, y};
                if (p.y > layout.get_Horizon() + 6 && fits(p))
                    marks.add(p);
            }
        }
        out << marks.take();
    }
};

void paint_Ground(map_canvas& on);
/// With the hills at its foot, where there is one.
void paint_Sky(map_canvas& on);
void paint_Waters(map_canvas& on);
/// High ground with rock faces.
void paint_Plateaus(map_canvas& on);
/// With their bridges and stairs.
void paint_Roads(map_canvas& on);
void paint_Cliffs(map_canvas& on);
/// Grass, flowers, and all that stands, from the back to the front. Returns what stands there, with what has grown.
std::vector<map_source::thing> paint_Things(map_canvas& on);
void paint_Light(map_canvas& on, const std::vector<map_source::thing>& things);
/// Entrances, cloths and places: what belongs to play and is never dimmed.
void paint_Play(map_canvas& on);
/// What the level finds by name, above the picture.
void add_Play_Marks(map_canvas& on);
