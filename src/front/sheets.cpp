/*
 * Draws contact sheets of critters: PNG pictures with up to a hundred figures each, ten to a row,
 * with a label below each figure. draw_Sheets takes the list of names from get_Cast once and cuts
 * it into hundreds. Each hundred fills a fresh clip, which is written out before the next one
 * begins.
 */
#include "front/sheets.h"

#include "catalogue/utilities.h"
#include "front/show.h"
#include "platform/library.h"
#include "platform/text_field.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <filesystem>
#include <vector>

namespace {

// At least three digits: 7 becomes "007", while 1010 stays as it is.
std::string pad(int number) {
    const std::string text = std::to_string(number);
    return std::string(text.size() < 3 ? 3 - text.size() : 0, '0') + text;
}

// Only names that the library finds are taken, so the ranges below may have gaps.
std::vector<std::string> get_Cast(const std::string& kind) {
    std::vector<std::string> names;
    const auto take = [&](int num) {
        for (const char* form : {"", "_1", "_2", "_3", "_4", "_f", "_m", "_m_2", "_t"}) {
            const std::string name = "critter_" + kind + pad(num) + form;
            if (library::get().find(name))
                names.push_back(name);
        }
    };
    for (int num = 1; num <= 721; ++num)
        take(num);
    for (const int num : {776, 1010})
        take(num);
    for (int num = 2500; num <= 2508; ++num)
        take(num);
    return names;
}

} // namespace

bool draw_Sheets(const std::string& folder, const std::string& kind, double height, const std::string& frame) {
    std::filesystem::create_directories(folder);
    const std::vector<std::string> names = get_Cast(kind);
    constexpr int columns = 10;
    const double cellWidth = height * 1.25 + 12;
    const double cellHeight = height + 22;
    for (std::size_t begin = 0; begin < names.size(); begin += 100) {
        clip sheet;
        const std::size_t end = std::min(begin + 100, names.size());
        for (std::size_t i = begin; i < end; ++i) {
            // For i = 123 and begin = 100 this is column 3 of row 2, both counted from 0.
            const double x = static_cast<double>((i - begin) % columns) * cellWidth;
            const double y = static_cast<double>((i - begin) / columns) * cellHeight;
            clip& critter = sheet.add_Child(new_Clip(names[i]));
            critter.stop_At(frame);
            if (kind == "ss_")
                critter.get_Clip("actual").stop_At(frame);
            const rect body = critter.get_Content_Bounds();
            // The tighter side decides. With a height of 100 the cell is 137 wide, so a body of
            // 200 by 100 gets 127 / 200 = 0.635; it is then 63.5 high, and y below moves it down
            // by half of what is left, 18.25.
            const double scale = std::min(height / body.height, (cellWidth - 10) / body.width);
            critter.scaleX = critter.scaleY = scale;
            critter.x = x + cellWidth / 2;
            critter.y = y + height / 2 + 3 + (height - body.height * scale) / 2;
            art_item::text_place label;
            label.box = {0, 0, cellWidth, 14};
            label.style.size = 10;
            label.style.align = text_align::middle;
            // The 8 is the length of "critter_". What stays is number and form, such as "007_f",
            // of which atoi below reads the 7.
            label.text = names[i].substr(8 + kind.size());
            if (utilities::CRITTER_INFO_UTILITY) {
                profile_critter who;
                who.num = std::atoi(label.text.c_str());
                utilities::CRITTER_INFO_UTILITY->get_Critter_Info(who, {.nameCost = true});
                label.text += " " + who.name;
            }
            text_field& text = sheet.add_Child(std::make_unique<text_field>(label));
            text.x = x;
            text.y = y + height + 6;
        }
        const std::string file = folder + "/cast-" + kind + pad(static_cast<int>(begin / 100 + 1)) + ".png";
        // Rounded up: 23 names need (23 + 9) / 10 = 3 rows.
        const double rows = static_cast<double>((end - begin + columns - 1) / columns);
        if (!write_Shot(sheet, {0, 0, columns * cellWidth, rows * cellHeight}, 1, file, 0xF3EAD6))
            return false;
    }
    return true;
}
