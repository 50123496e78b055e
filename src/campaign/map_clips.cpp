/*
 * Lets the library make map clips on demand and checks the map files. For a name with the level
 * prefix, make_Map reads the file, has it painted as SVG text and reads that text into a clip.
 * check_Maps stops after parsing and paints nothing.
 */
#include "campaign/map_clips.h"

#include "campaign/map_painter.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "platform/svg_art.h"

#include <string>

namespace {

constexpr std::string_view prefix = "gfx_level_";

std::shared_ptr<const clip_art> make_Map(std::string_view name) {
    // Other names are not maps, so they give null without a report.
    if (!name.starts_with(prefix))
        return nullptr;
    const std::string file = "../maps/" + std::string(name) + ".map";
    const std::string text = read_Data_File(file);
    map_source map;
    std::string fault;
    // An empty text is caught before parsing and gets its own message below.
    if (text.empty() || !read_Map(text, map, fault)) {
        report_Once(std::string(name) + ".map, " + (fault.empty() ? "nothing in it" : fault));
        return nullptr;
    }
    std::vector<std::string> faults;
    auto art = read_Svg_Clip(std::string(name), paint_Map(map, read_Data_File("../maps/scenery.svg")), faults);
    for (const std::string& line : faults)
        report_Once(line);
    // Faults in the drawing are reported, but the clip is still handed back.
    return art;
}

} // namespace

void add_Map_Clips() {
    library::get().add_Maker(make_Map);
}

void check_Maps(fault_list& faults) {
    for (const std::string& name : find_Data_Files("../maps", ".map")) {
        const std::string text = read_Data_File("../maps/" + name);
        map_source map;
        std::string fault;
        if (!read_Map(text, map, fault)) {
            faults.add(name, fault);
            // A map that was not read through is not searched for further faults.
            continue;
        }
        for (const std::string& line : find_Map_Faults(map))
            faults.add(name, line);
    }
}
