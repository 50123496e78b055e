/*
 * Paints a map into one SVG text, layer by layer from the ground up. The layers write to the pen
 * of a shared map_canvas and roll the same dice, seeded from the map, so their order decides both
 * what covers what and which numbers each layer gets. The definitions that the drawing uses are
 * looked up only when it is complete, and are put before it.
 */
#include "maps/map_painter.h"

#include "maps/map_layers.h"
#include "maps/map_life.h"

namespace {

/// The edges of the picture as attributes or as a plain list.
std::string say_Box(const map_canvas& on, bool asList) {
    std::ostringstream box;
    box << (asList ? "" : "x=\"") << on.get_Left() << (asList ? " " : "\" y=\"") << on.get_Top()
        << (asList ? " " : "\" width=\"") << on.map.width << (asList ? " " : "\" height=\"") << on.map.height
        << (asList ? "" : "\"");
    return std::move(box).str();
}

} // namespace

std::string paint_Map(const map_source& map, const scenery& kit) {
    dice chance(map.seed);
    const map_layout layout(map, kit, chance);
    map_canvas on{map, kit, layout, chance, pen(map.land)};
    paint_Ground(on);
    paint_Waters(on);
    paint_Sky(on);
    paint_Plateaus(on);
    paint_Roads(on);
    for (const map_source::thing& thing : map.things) {
        if (kit.find(thing.kind)->isFlat)
            on.out.use(thing.kind, thing.at, thing.scale);
    }
    paint_Cliffs(on);
    const std::vector<map_source::thing> things = paint_Things(on);
    paint_Light(on, things);
    paint_Play(on);
    // Closes the clipped group that is opened below, so the marks and the moving clips are not cut
    // off at the edge of the picture.
    on.out << "</g>\n";
    add_Play_Marks(on);
    add_Life(on);
    const std::string painted = on.out.take();

    // A map of 800 by 600 gives "-400 -300 800 600", with 0,0 in the middle.
    const std::string box = say_Box(on, true);
    std::ostringstream svg;
    svg << "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" width=\""
        << map.width << "\" height=\"" << map.height << "\" viewBox=\"" << box << "\" data-body=\"" << box << "\">\n"
        << kit.copy_Used(painted, map.land) << "<clipPath id=\"picture\"><rect " << say_Box(on, false)
        << "/></clipPath>\n<g clip-path=\"url(#picture)\">\n"
        << painted << "</svg>\n";
    return std::move(svg).str();
}
