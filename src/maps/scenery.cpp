/*
 * Reads the SVG drawings of the maps folder into a table by id and answers questions about them.
 * For each definition, add reads the data- marks, takes the moving parts out, notes the stops of a
 * gradient and keeps the remaining markup as text. The find methods then give out the marks,
 * get_Light works out a gradient's colour at a place, and copy_Used collects the definitions that
 * a finished drawing refers to. Entries are not removed or replaced here, so the order given to
 * each one stays unique.
 */
#include "maps/scenery.h"

#include "maps/lands.h"
#include "platform/data_file.h"
#include "platform/svg_measure.h"

#include <algorithm>
#include <sstream>

#include <pugixml.hpp>

namespace {

// Takes numbers split by commas or spaces and stops at the first word that is not a number. A
// missing attribute gives an empty list.
std::vector<double> read_Numbers(pugi::xml_node element, const char* mark) {
    std::string text = element.attribute(mark).value();
    std::ranges::replace(text, ',', ' ');
    std::istringstream words(text);
    std::vector<double> numbers;
    for (double number = 0; words >> number;)
        numbers.push_back(number);
    return numbers;
}

scenery::thing read_Marks(pugi::xml_node element) {
    scenery::thing marks;
    for (const pugi::xml_attribute& mark : element.attributes())
        marks.isForMaps = marks.isForMaps || std::string_view(mark.name()).starts_with("data-");
    // Being there is what counts for these marks, not their value: data-flat="false" still makes a
    // thing flat.
    marks.isFlat = element.attribute("data-flat");
    marks.floats = element.attribute("data-floats");
    marks.isWild = element.attribute("data-wild");
    marks.isGrown = element.attribute("data-grown");
    marks.air = element.attribute("data-air").as_double();
    // The mark holds left, top, right and bottom, while a rect wants width and height: -20 -10 30
    // 5 becomes -20, -10, 50, 15. Any other count of numbers leaves the room unset.
    if (const auto sides = read_Numbers(element, "data-room"); sides.size() == 4)
        marks.room = rect{sides[0], sides[1], sides[2] - sides[0], sides[3] - sides[1]};
    if (const auto size = read_Numbers(element, "data-size"); size.size() == 2)
        marks.size = point{size[0], size[1]};
    const std::vector<double> lamps = read_Numbers(element, "data-lamp");
    for (std::size_t i = 0; i + 1 < lamps.size(); i += 2)
        marks.lamps.push_back({lamps[i], lamps[i + 1]});
    return marks;
}

std::string print(pugi::xml_node element) {
    std::ostringstream text;
    element.print(text, "", pugi::format_raw);
    return std::move(text).str();
}

/// Takes what moves out of the drawing of a thing.
std::vector<scenery::moving> take_Parts(pugi::xml_node element) {
    std::vector<scenery::moving> parts;
    // Works on a copy of the child list, as children are removed from the element during the loop.
    const std::vector<pugi::xml_node> children(element.begin(), element.end());
    for (pugi::xml_node child : children) {
        if (!child.attribute("data-frames"))
            continue;
        const std::string place = child.attribute("transform").value();
        matrix moved;
        static_cast<void>(read_Svg_Transform(child, moved));
        // The transform is saved before it goes, so the part is printed round its own origin.
        // Printing must come before remove_child, which destroys the node.
        child.remove_attribute("transform");
        parts.push_back({place, {moved.tx, moved.ty}, print(child)});
        element.remove_child(child);
    }
    return parts;
}

rgb to_Colour(std::string_view written) {
    // Without a '#', find gives npos, and npos + 1 wraps to 0, so the whole text is read.
    return read_Hex(written.substr(written.find('#') + 1));
}

/// The ids that a drawing refers to, as "#id" in a link or in url(...).
void find_Used(std::string_view drawing, std::vector<std::string_view>& ids) {
    // The ids are views into the drawing and hold only as long as its text does.
    for (const std::string_view before : {"href=\"#", "url(#"}) {
        for (std::size_t at = 0; (at = drawing.find(before, at)) != std::string_view::npos;) {
            at += before.size();
            const std::size_t end = drawing.find_first_of("\")", at);
            ids.push_back(drawing.substr(at, end - at));
        }
    }
}

} // namespace

scenery scenery::read() {
    scenery all;
    for (const std::string& file : find_Assets("maps", ".svg"))
        all.add(read_Asset(file));
    return all;
}

void scenery::add(std::string_view drawing) {
    pugi::xml_document document;
    document.load_buffer(drawing.data(), drawing.size());
    const pugi::xml_node root = document.document_element();
    if (style.empty())
        style = root.child("style").text().get();
    for (pugi::xml_node element : root.child("defs").children()) {
        const std::string id = element.attribute("id").value();
        if (id.empty() || pieces.contains(id))
            continue;
        piece& one = pieces[id];
        // The new entry is counted already, so the first piece gets 1 and later ones higher
        // numbers.
        one.order = pieces.size();
        one.marks = read_Marks(element);
        one.marks.parts = take_Parts(element);
        if (std::string_view(element.name()) == "linearGradient") {
            one.shine.end = {element.attribute("x2").as_double(1), element.attribute("y2").as_double()};
            for (const pugi::xml_node stop : element.children("stop"))
                one.shine.stops.emplace_back(stop.attribute("offset").as_double(),
                                             to_Colour(stop.attribute("stop-color").value()));
        }
        // The marks go only after read_Marks has used them, and are left out of the printed text.
        // Each round searches anew because the removed attribute can no longer be used to step on.
        while (pugi::xml_attribute mark = element.find_attribute(
                   [](pugi::xml_attribute a) { return std::string_view(a.name()).starts_with("data-"); }))
            element.remove_attribute(mark);
        one.text = print(element);
    }
}

const scenery::thing* scenery::find(std::string_view name) const {
    const auto there = pieces.find(name);
    // Grounds are stored under "g_" and are refused here; find_Ground adds that prefix itself.
    return there != pieces.end() && there->second.marks.isForMaps && !name.starts_with("g_") ? &there->second.marks
                                                                                             : nullptr;
}

std::span<const scenery::moving> scenery::get_Parts(std::string_view name) const {
    const thing* there = find(name);
    return there ? std::span<const moving>(there->parts) : std::span<const moving>();
}

const scenery::thing* scenery::find_Ground(std::string_view name) const {
    const auto there = pieces.find("g_" + std::string(name));
    return there != pieces.end() ? &there->second.marks : nullptr;
}

bool scenery::is_Light(std::string_view name) const {
    const auto there = pieces.find(name);
    return there != pieces.end() && !there->second.shine.stops.empty();
}

rgb scenery::get_Light(std::string_view name, point at) const {
    if (!is_Light(name))
        return 0xFFFFFF;
    const auto& [end, stops] = pieces.find(name)->second.shine;
    // Projects the place onto the line from 0,0 to the end: with the end at 1,1 the place 1,0
    // gives 0.5. The end must not be 0,0 itself.
    const double way = (at.x * end.x + at.y * end.y) / (end.x * end.x + end.y * end.y);
    const auto next = std::ranges::find_if(stops, [way](const auto& stop) { return stop.first >= way; });
    if (next == stops.begin())
        return stops.front().second;
    if (next == stops.end())
        return stops.back().second;
    const auto& [from, before] = *(next - 1);
    // Stops must be in rising order. The one before next lies below way, so the divisor is above
    // 0: between stops at 0.2 and 0.6, a way of 0.3 gives 0.25.
    const double part = (way - from) / (next->first - from);
    return mix(before, next->second, part);
}

std::string scenery::copy_Used(std::string_view drawing, std::string_view land) const {
    std::vector<std::string_view> open;
    find_Used(drawing, open);
    std::map<std::size_t, const piece*> used;
    while (!open.empty()) {
        const auto there = pieces.find(open.back());
        open.pop_back();
        // A piece is searched for further ids only when it is first met, so pieces that refer to
        // each other do not loop for ever. The map's key puts them back in the order in which they
        // were added.
        if (there != pieces.end() && used.emplace(there->second.order, &there->second).second)
            find_Used(there->second.text, open);
    }
    std::string copied;
    for (const auto& [order, one] : used)
        copied += one->text + '\n';
    colour_As(land, copied);
    return "<style>" + style + "</style>\n<defs>\n" + copied + "</defs>\n";
}
