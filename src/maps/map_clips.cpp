#include "maps/map_clips.h"

#include "maps/check_map.h"
#include "maps/map_painter.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "platform/svg_art.h"

#include <string>

namespace {

constexpr std::string_view prefix = "gfx_level_";

std::shared_ptr<const clip_art> make_Map(std::string_view name) {
    if (!name.starts_with(prefix))
        return nullptr;
    const std::string file = std::string(name) + ".map";
    const std::string text = read_Data_File("../maps/" + file);
    if (text.empty())
        return nullptr;
    const scenery kit = scenery::read();
    std::vector<std::string> faults;
    const map_source map = read_Map(text, kit, faults);
    for (const std::string& line : faults)
        report_Once(file + ", " + line);
    faults.clear();
    auto art = read_Svg_Clip(std::string(name), paint_Map(map, kit), faults);
    for (const std::string& line : faults)
        report_Once(line);
    return art;
}

} // namespace

void add_Map_Clips() {
    library::get().add_Maker(make_Map);
}

void check_Maps(fault_list& faults) {
    const scenery kit = scenery::read();
    for (const std::string& name : find_Data_Files("../maps", ".map")) {
        std::vector<std::string> lines;
        const map_source map = read_Map(read_Data_File("../maps/" + name), kit, lines);
        for (const std::string& line : find_Map_Faults(map, kit))
            lines.push_back(line);
        for (const std::string& line : lines)
            faults.add(name, line);
    }
}
