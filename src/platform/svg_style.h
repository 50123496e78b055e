#pragma once

#include "platform/art.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <pugixml.hpp>

/// What the game has to know of an element's style: how far it reaches, and how a text that code fills looks.
struct svg_look {
    bool isFilled = true;
    bool isStroked = false;
    double strokeWidth = 1;
    rgb fill = 0;
    rgb stroke = 0;
    rgb current = 0;
    std::string font = "Cabin";
    std::string weight;
    double fontSize = 13;
    double fillOpacity = 1;
    /// Of the element itself; what lies in it does not inherit it.
    double opacity = 1;
    text_align align = text_align::left;
};

/// The style sheet of one drawing, with the selectors that our drawings use: elements, classes, ids, and those inside
/// one another.
class svg_styles {
public:
    /// Reads every <style> element below.
    explicit svg_styles(pugi::xml_node root);

    /// The look of an element that lies in something of the outer look.
    svg_look get(pugi::xml_node element, const svg_look& outer) const;

private:
    struct selector_part {
        std::string element;
        std::string id;
        std::vector<std::string> classes;
        bool fits(pugi::xml_node what) const;
    };
    struct rule {
        std::vector<selector_part> selector;
        int weight = 0;
        std::vector<std::pair<std::string, std::string>> settings;
        bool fits(pugi::xml_node what) const;
    };
    void read_Sheet(std::string_view sheet);

    std::vector<rule> rules;
};

/// A number at the start of a text, whatever unit follows; the fallback when there is none.
double read_Svg_Number(std::string_view written, double fallback = 0);
