#pragma once

#include "platform/svg_style.h"

#include <map>
#include <string>
#include <vector>

/// The transform written on an element; false when it cannot be read.
[[nodiscard]] bool read_Svg_Transform(pugi::xml_node element, matrix& place);
/// The transform of an element with the place of a <use>.
matrix get_Svg_Place(pugi::xml_node element);
/// False for definitions, styles and notes.
bool is_Svg_Drawn(pugi::xml_node element);

/// Finds out where the elements of a drawing lie, without drawing them. Texts are estimated.
class svg_measure {
public:
    svg_measure(pugi::xml_node root, const svg_styles& sheet);

    /// Adds a box for each shape, and one for each use of a definition, placed by the transform.
    void add(pugi::xml_node element, const matrix& place, const svg_look& outer, std::vector<rect>& boxes);

private:
    rect get_Shape_Box(pugi::xml_node element, const svg_look& look) const;
    rect get_Used_Box(const std::string& id, const svg_look& look);

    const svg_styles& styles;
    std::map<std::string, pugi::xml_node, std::less<>> byId;
    /// Boxes of definitions by id and the width of the line that they inherit.
    std::map<std::pair<std::string, double>, rect> used;
    int depth = 0;
};

/// Roughly how wide a text is drawn.
double guess_Text_Width(std::string_view text, double fontSize);
