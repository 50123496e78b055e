/*
 * Registers two clip makers with the library and checks the map files. One maker reads a map text
 * and paints it, the other draws the small moving clips whose names begin with lifePrefix. Both
 * end in make_Clip, which turns an SVG text into a clip and reports its faults. They share one
 * scenery, read when it is first needed.
 */
#include "maps/map_clips.h"

#include "maps/check_map.h"
#include "maps/map_life.h"
#include "maps/map_painter.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "platform/report.h"
#include "platform/svg_art.h"

#include <string>

namespace {

/// Levels and the places where scenes play.
bool is_Map(std::string_view name) {
    return name.starts_with("gfx_level_") || name.starts_with("gfx_scene_");
}

const scenery& get_Scenery() {
    static const scenery kit = scenery::read();
    return kit;
}

std::shared_ptr<const clip_art> make_Clip(std::string_view name, const std::string& drawing) {
    std::vector<std::string> faults;
    auto art = read_Svg_Clip(std::string(name), drawing, faults);
    for (const std::string& line : faults)
        report_Once(line);
    return art;
}

std::shared_ptr<const clip_art> make_Life(std::string_view name) {
    return name.starts_with(lifePrefix) ? make_Clip(name, draw_Life(name, get_Scenery())) : nullptr;
}

std::shared_ptr<const clip_art> make_Map(std::string_view name) {
    if (!is_Map(name))
        return nullptr;
    const std::string file = std::string(name) + ".map";
    const std::string text = read_Asset("maps/" + file);
    // An empty text counts as no map and gives null. Lines that cannot be read are only reported,
    // and the map is painted from the rest.
    if (text.empty())
        return nullptr;
    std::vector<std::string> faults;
    const map_source map = read_Map(text, get_Scenery(), faults);
    for (const std::string& line : faults)
        report_Once(file + ", " + line);
    return make_Clip(name, paint_Map(map, get_Scenery()));
}

} // namespace

void add_Map_Clips() {
    library::get().add_Maker(make_Map);
    library::get().add_Maker(make_Life);
}

void check_Maps(fault_list& faults) {
    const scenery& kit = get_Scenery();
    for (const std::string& name : find_Assets("maps", ".map")) {
        std::vector<std::string> lines;
        const map_source map = read_Map(read_Asset(name), kit, lines);
        // Faults of reading come first, then those found in the map as a whole.
        for (const std::string& line : find_Map_Faults(map, kit))
            lines.push_back(line);
        for (const std::string& line : lines)
            faults.add(name, line);
    }
}
