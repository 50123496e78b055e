/*
 * Works out where the elements of a parsed drawing lie, as boxes. The constructor indexes the
 * elements by id; add then walks down from an element, carries the transform and look gathered on
 * the way, and appends to the caller's list. A plain shape is measured in its own coordinates and
 * then placed, while a use goes through get_Used_Box, which calls add again on the definition and
 * keeps the joined box. The pugi nodes point into the document and the style sheet is held by
 * reference, so both must outlive the svg_measure.
 */
#include "platform/svg_measure.h"

#include "platform/drawing.h"
#include "platform/text_input.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

namespace {

// Rects that don't meet give a size of zero, not a negative one: x 0 to 10 against x 20 to 25
// gives left 20 and width max(0, 10 - 20) = 0.
rect common(const rect& a, const rect& b) {
    const double left = std::max(a.x, b.x), top = std::max(a.y, b.y);
    return {left, top, std::max(0.0, std::min(a.right(), b.right()) - left),
            std::max(0.0, std::min(a.bottom(), b.bottom()) - top)};
}

double get_Number(pugi::xml_node element, const char* name) {
    return read_Svg_Number(element.attribute(name).value());
}

// Takes both forms of reference: "url(#a)" has 7 characters, so 2 are kept from position 4, and
// "#a" then loses its sign.
std::string get_Id(std::string_view reference) {
    if (reference.starts_with("url(") && reference.ends_with(')'))
        reference = reference.substr(4, reference.size() - 5);
    return std::string(reference.starts_with('#') ? reference.substr(1) : reference);
}

std::string get_Link(pugi::xml_node element) {
    const pugi::xml_attribute link = element.attribute("xlink:href");
    return get_Id((link ? link : element.attribute("href")).value());
}

// The first element in document order keeps an id that occurs twice, because emplace doesn't
// replace an entry.
void collect_Ids(pugi::xml_node element, std::map<std::string, pugi::xml_node, std::less<>>& ids) {
    if (const pugi::xml_attribute id = element.attribute("id"))
        ids.emplace(id.value(), element);
    for (const pugi::xml_node child : element.children())
        collect_Ids(child, ids);
}

} // namespace

bool is_Svg_Drawn(pugi::xml_node element) {
    constexpr std::string_view others[] = {"defs",           "style",          "title", "desc",   "metadata",
                                           "symbol",         "clipPath",       "mask",  "marker", "pattern",
                                           "linearGradient", "radialGradient", "filter"};
    // The type check drops text and comment nodes. An element name that isn't listed counts as
    // drawn.
    return element.type() == pugi::node_element && std::ranges::find(others, element.name()) == std::end(others);
}

// Without the attribute the result is the default matrix and true. On false, place may already
// hold the steps before the bad one, so callers must reset it, as get_Svg_Place does.
bool read_Svg_Transform(pugi::xml_node element, matrix& place) {
    std::string_view left = element.attribute("transform").value();
    place = {};
    while (true) {
        const auto letter = left.find_first_not_of(" ,\t\r\n");
        if (letter == std::string_view::npos)
            return true;
        left.remove_prefix(letter);
        const auto open = left.find('('), close = left.find(')');
        if (open == std::string_view::npos || close == std::string_view::npos || close < open)
            return false;
        std::string_view kind = left.substr(0, open);
        // Cuts off a blank between the name and the bracket, as in "rotate (30)".
        kind = kind.substr(0, kind.find(' '));
        double n[6] = {};
        std::size_t count = 0;
        for (const char *at = left.data() + open + 1, *end = left.data() + close; at < end;) {
            // The plus sign is skipped here because from_chars doesn't accept one.
            if (*at == ' ' || *at == ',' || *at == '+') {
                ++at;
                continue;
            }
            const auto [next, error] = std::from_chars(at, end, n[count]);
            // Leaving after the sixth number keeps n[count] within the array.
            if (error != std::errc() || ++count > 5)
                break;
            at = next;
        }
        left.remove_prefix(close + 1);

        matrix step;
        if (kind == "translate" && count >= 1) {
            step = {1, 0, 0, 1, n[0], n[1]};
        } else if (kind == "scale" && count >= 1) {
            step = {n[0], 0, 0, count > 1 ? n[1] : n[0], 0, 0};
        } else if (kind == "rotate" && count >= 1) {
            // Shifts the centre to the origin first, then turns and puts it back. The centre is 0,
            // 0 when only the angle is given, since n starts zeroed.
            step = matrix{1, 0, 0, 1, -n[1], -n[2]}.inside(matrix::from_Pose(n[1], n[2], 1, 1, n[0]));
        } else if (kind == "matrix" && count == 6) {
            step = {n[0], n[1], n[2], n[3], n[4], n[5]};
        } else if (kind == "skewX" && count == 1) {
            step.c = std::tan(n[0] * std::numbers::pi / 180);
        } else if (kind == "skewY" && count == 1) {
            step.b = std::tan(n[0] * std::numbers::pi / 180);
        } else {
            return false;
        }
        // The step written last acts first: "translate(10,0) scale(2)" takes x = 3 to 6 and then
        // to 16.
        place = step.inside(place);
    }
}

matrix get_Svg_Place(pugi::xml_node element) {
    matrix place;
    if (!read_Svg_Transform(element, place))
        place = {};
    // The offset of a use lies within its own transform, so x = 10 under scale(2) ends up at 20.
    if (std::string_view(element.name()) == "use")
        place = matrix{1, 0, 0, 1, get_Number(element, "x"), get_Number(element, "y")}.inside(place);
    return place;
}

double guess_Text_Width(std::string_view text, double fontSize) {
    const auto letters = std::ranges::count_if(text, is_Letter_Start);
    return static_cast<double>(letters) * fontSize * 0.6;
}

svg_measure::svg_measure(pugi::xml_node root, const svg_styles& sheet) : styles(sheet) {
    collect_Ids(root, byId);
}

rect svg_measure::get_Shape_Box(pugi::xml_node element, const svg_look& look) const {
    const std::string_view kind = element.name();
    rect box;
    if (kind == "rect" || kind == "image") {
        box = {get_Number(element, "x"), get_Number(element, "y"), get_Number(element, "width"),
               get_Number(element, "height")};
    } else if (kind == "circle" || kind == "ellipse") {
        const double r = get_Number(element, "r");
        const double rx = kind == "circle" ? r : get_Number(element, "rx");
        const double ry = kind == "circle" ? r : get_Number(element, "ry");
        box = {get_Number(element, "cx") - rx, get_Number(element, "cy") - ry, 2 * rx, 2 * ry};
    } else if (kind == "text") {
        // An element node has an empty value in pugixml, so a text that begins with a tspan falls
        // through to the words of its first tspan.
        const std::string text =
            element.first_child().value()[0] ? element.first_child().value() : element.child("tspan").text().get();
        const double width = guess_Text_Width(text, look.fontSize);
        // x is the anchor, not always the left edge: five letters at size 10 are 30 wide, and
        // centred they begin 15 before x.
        const double back = look.align == text_align::left ? 0 : look.align == text_align::middle ? width / 2 : width;
        return {get_Number(element, "x") - back, get_Number(element, "y") - look.fontSize * 0.8, width, look.fontSize};
    } else {
        outline line;
        if (kind == "path") {
            // What could be read still counts.
            static_cast<void>(line.add_Path(element.attribute("d").value()));
        } else if (kind == "polygon" || kind == "polyline") {
            // The reader takes further pairs after a move as lines, so a bare list of points needs
            // only the M. The closing edge of a polygon can't widen the bounds.
            static_cast<void>(line.add_Path(std::string("M") + element.attribute("points").value()));
        } else if (kind == "line") {
            line.move(get_Number(element, "x1"), get_Number(element, "y1"));
            line.line(get_Number(element, "x2"), get_Number(element, "y2"));
        }
        if (line.steps.empty())
            return {};
        box = line.get_Bounds();
    }
    if (look.isStroked) {
        // A line reaches half its width to each side. This also gives a flat line some height: 0,0
        // to 10,0 at width 2 becomes -1,-1 with size 12 by 2.
        const double half = look.strokeWidth / 2;
        box = {box.x - half, box.y - half, box.width + 2 * half, box.height + 2 * half};
    }
    return look.isFilled || look.isStroked || kind == "image" ? box : rect{};
}

rect svg_measure::get_Used_Box(const std::string& id, const svg_look& look) {
    const auto found = byId.find(id);
    // The depth limit ends the recursion when a definition uses itself, directly or through
    // others.
    if (found == byId.end() || depth > 12)
        return {};
    // The inherited line width is part of the key because it widens the shapes within, so one
    // definition can have several boxes.
    const std::pair key{id, look.isStroked ? look.strokeWidth : 0};
    if (const auto known = used.find(key); known != used.end())
        return known->second;
    std::vector<rect> boxes;
    ++depth;
    // Measured without the place of the use, so that the kept box serves each later use; add
    // places it afterwards.
    add(found->second, {}, look, boxes);
    --depth;
    rect all;
    for (const rect& box : boxes)
        all = all.joined(box);
    return used[key] = all;
}

void svg_measure::add(pugi::xml_node element, const matrix& place, const svg_look& outer, std::vector<rect>& boxes) {
    const std::string_view kind = element.name();
    // A symbol is let through because get_Used_Box passes one here when a use refers to it.
    if (!is_Svg_Drawn(element) && kind != "symbol")
        return;
    const svg_look look = styles.get(element, outer);
    const matrix inside = get_Svg_Place(element).inside(place);
    // Boxes from this index on come from this element and its children; only these are cut by its
    // clip below.
    const std::size_t first = boxes.size();
    if (kind == "g" || kind == "a" || kind == "svg" || kind == "symbol") {
        for (const pugi::xml_node child : element.children())
            add(child, inside, look, boxes);
    } else {
        const rect box = kind == "use" ? get_Used_Box(get_Link(element), look) : get_Shape_Box(element, look);
        if (!box.empty())
            boxes.push_back(inside.apply(box));
    }
    if (const pugi::xml_attribute clipped = element.attribute("clip-path")) {
        const auto window = byId.find(get_Id(clipped.value()));
        if (window == byId.end())
            return;
        rect all;
        std::vector<rect> open;
        // The children are added one by one because add would turn the clipPath itself away. They
        // take the transform of the clipped element, but not its look.
        for (const pugi::xml_node child : window->second.children())
            add(child, inside, {}, open);
        for (const rect& box : open)
            all = all.joined(box);
        // Boxes that lie wholly outside the clip stay in the list with no width or no height, so
        // the caller can still meet empty ones.
        for (std::size_t i = first; i < boxes.size(); ++i)
            boxes[i] = common(boxes[i], all);
    }
}
