/*
 * Lays out many clips on one sheet and writes it as a picture, for looking them over side by side.
 * Critters stand in a grid of ten columns, with up to a hundred in each picture; maps stand in
 * rows that fill a given width. Either way a clip is measured first, then scaled to its place and
 * shifted by its own bounds, because its drawing need not begin at its origin.
 */
#include "workshop/sheets.h"

#include "catalogue/utilities.h"
#include "painter/critter_clips.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"
#include "workshop/show.h"

#include <algorithm>
#include <filesystem>
#include <vector>

namespace {

/// A line of text under something, in its middle.
void add_Label(clip& sheet, const std::string& written, point at, double width, double size) {
    // `at` is the upper left corner of the label's box; the text is centred within `width`.
    art_item::text_place label;
    label.box = {0, 0, width, size * 1.5};
    label.style.size = size;
    label.style.align = text_align::middle;
    label.text = written;
    text_field& text = sheet.add_Child(std::make_unique<text_field>(label));
    text.x = at.x;
    text.y = at.y;
}

// Owns its map until draw_Maps hands it to the sheet. The bounds are taken beforehand, at the
// map's own size.
struct map_tile {
    std::unique_ptr<clip> map;
    std::string title;
    rect body;
};

/// The maps in the order of the story, then those for training. Each file begins with its title: "// Level 3: the
/// hive."
std::vector<map_tile> get_Maps() {
    std::vector<std::string> files = find_Assets("maps", ".map");
    std::erase_if(files, [](const std::string& file) { return !file.starts_with("maps/gfx_level_"); });
    std::ranges::sort(files, {}, [](const std::string& file) {
        // Sorting by the number puts level 2 before level 10, which the order of the letters would
        // not. In the pair false comes before true, so training maps go last whatever their
        // number.
        const int number = std::atoi(file.c_str() + file.find_first_of("0123456789"));
        return std::pair(file.find("training") != std::string::npos, number);
    });
    std::vector<map_tile> maps;
    for (const std::string& file : files) {
        const std::string text = read_Asset(file);
        map_tile& one = maps.emplace_back();
        // Skips the slashes and the blank, and stops before the first dot or line end: "// Level
        // 3: the hive." gives "Level 3: the hive".
        one.title = text.substr(3, text.find_first_of(".\n") - 3);
        one.map = new_Clip(std::filesystem::path(file).stem().string());
        one.body = one.map->get_Content_Bounds();
    }
    return maps;
}

} // namespace

bool draw_Sheets(const std::string& folder, const std::string& kind, double height, const std::string& frame) {
    std::filesystem::create_directories(folder);
    const std::vector<std::string> names = painting::get_Clip_Names(kind);
    constexpr int columns = 10;
    const double cellWidth = height * 1.25 + 12;
    const double cellHeight = height + 18;
    constexpr double top = 8;
    // One picture for each round: 250 names give two full ones and one with 50.
    for (std::size_t begin = 0; begin < names.size(); begin += 100) {
        clip sheet;
        const std::size_t end = std::min(begin + 100, names.size());
        for (std::size_t i = begin; i < end; ++i) {
            const double x = static_cast<double>((i - begin) % columns) * cellWidth;
            const double y = top + static_cast<double>((i - begin) / columns) * cellHeight;
            clip& critter = sheet.add_Child(new_Clip(names[i]));
            critter.stop_At(frame);
            // Here the clip inside has frames of its own and must be stopped as well.
            if (kind == "ss_")
                critter.get_Clip("actual").stop_At(frame);
            // Horns and flames stay clear of the names above. Each picture has some air of its own.
            constexpr double air = 6;
            // Measured only after the frame is set, since the bounds depend on what is shown.
            const rect drawn = get_Drawn_Bounds(critter);
            // The smaller scale makes the drawing fit both ways. With a height of 100 the cell is
            // 137 wide, so a drawing of 200 by 100 gets 137 / 200 and not 112 / 100.
            const double scale = std::min((height + 2 * air) / drawn.height, cellWidth / drawn.width);
            critter.scaleX = critter.scaleY = scale;
            critter.x = x + cellWidth / 2 - drawn.middle().x * scale;
            // Puts the lower edge of each drawing at the same height, so that a row stands on one
            // line.
            critter.y = y + height + air - (drawn.y + drawn.height) * scale;
            std::string label = names[i].substr(8 + kind.size());
            if (utilities::CRITTER_INFO_UTILITY) {
                profile_critter who;
                who.num = std::atoi(label.c_str());
                utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.nameCost = true});
                label += " " + who.name;
            }
            add_Label(sheet, label, {x, y + height - 1}, cellWidth, 10);
        }
        const std::string file =
            folder + "/cast-" + kind + painting::get_Number_Text(static_cast<int>(begin / 100 + 1)) + ".png";
        // Rounds up, so 45 names take 5 rows, and the last picture is no higher than it needs to
        // be.
        const double rows = static_cast<double>((end - begin + columns - 1) / columns);
        if (!write_Shot(sheet, {0, 0, columns * cellWidth, top + rows * cellHeight}, 1, file, 0xF3EAD6))
            return false;
    }
    return true;
}

bool draw_Maps(const std::string& file, double width) {
    constexpr double gap = 12, labelHeight = 26;
    std::vector<map_tile> maps = get_Maps();
    clip sheet;
    double y = gap;
    for (std::size_t begin = 0; begin < maps.size();) {
        // As many side by side as keep the row high enough to see something; then the row fills the width.
        double shape = 0;
        std::size_t end = begin;
        for (; end < maps.size() && shape < 5.2; ++end)
            shape += maps[end].body.width / maps[end].body.height;
        // At equal height the maps of a row are together `shape` times as wide as high. With a
        // width of 1000 and three maps twice as wide as high, four gaps take 48, and 952 / 6 gives
        // a height of about 159. A last row with few maps comes out higher.
        const double height = (width - gap * static_cast<double>(end - begin + 1)) / shape;
        double x = gap;
        for (; begin < end; ++begin) {
            map_tile& one = maps[begin];
            const double scale = height / one.body.height;
            // The sheet owns the map from here on; the title and the bounds stay in the tile and
            // are still used below.
            clip& shown = sheet.add_Child(std::move(one.map));
            shown.scaleX = shown.scaleY = scale;
            shown.x = x - one.body.x * scale;
            shown.y = y - one.body.y * scale;
            add_Label(sheet, one.title, {x, y + height + 5}, one.body.width * scale, 13);
            x += one.body.width * scale + gap;
        }
        y += height + labelHeight;
    }
    return write_Shot(sheet, {0, 0, width, y}, 1, file, 0xF3EAD6);
}
