/*
 * Works out how an SVG element looks from its attributes, the drawing's style sheets and its own
 * style attribute. The constructor reads the sheets into rules once and sorts them by weight.
 * After that, get starts from the outer look and lets each source write over the one before:
 * attributes, then fitting rules, then the style attribute. All three go through apply, which
 * ignores property names it does not know.
 */
#include "platform/svg_style.h"

#include "platform/data_file.h"

#include <algorithm>
#include <charconv>

namespace {

// Visits the trimmed parts between the separators and skips empty ones, so a closing semicolon or
// a doubled space yields nothing.
template <class visitor>
void split(std::string_view text, char at, visitor visit) {
    while (!text.empty()) {
        const auto end = text.find(at);
        if (const std::string_view part = trim(text.substr(0, end)); !part.empty())
            visit(part);
        text = end == std::string_view::npos ? std::string_view{} : text.substr(end + 1);
    }
}

std::vector<std::pair<std::string, std::string>> read_Settings(std::string_view text) {
    std::vector<std::pair<std::string, std::string>> settings;
    split(text, ';', [&](std::string_view setting) {
        // The first colon parts name and value, so a value may hold further colons; a setting
        // without a colon is dropped.
        if (const auto colon = setting.find(':'); colon != std::string_view::npos)
            settings.emplace_back(trim(setting.substr(0, colon)), trim(setting.substr(colon + 1)));
    });
    return settings;
}

/// The colour, or the fallback for what is no plain colour (a gradient counts as some fill).
rgb read_Colour(std::string_view text, rgb current, rgb fallback) {
    if (text == "currentColor")
        return current;
    if (text == "white")
        return 0xFFFFFF;
    if (text == "black")
        return 0;
    if (!text.starts_with('#'))
        return fallback;
    const rgb value = read_Hex(text.substr(1));
    // In the short form each digit stands for a pair: #1af is read as 0x1AF and gives 0x110000 +
    // 0xAA00 + 0xFF = 0x11AAFF. The size counts the # sign.
    if (text.size() == 4)
        return (value >> 8 & 15) * 0x110000 + (value >> 4 & 15) * 0x1100 + (value & 15) * 0x11;
    return value;
}

void apply(svg_look& look, std::string_view name, std::string_view value) {
    if (value == "inherit")
        return;
    if (name == "color") {
        look.current = read_Colour(value, look.current, look.current);
    } else if (name == "fill") {
        look.isFilled = value != "none";
        // For none or a gradient the earlier fill colour stays. currentColor takes the colour
        // known at this moment, so color has to be applied first.
        look.fill = read_Colour(value, look.current, look.fill);
    } else if (name == "stroke") {
        look.isStroked = value != "none";
        look.stroke = read_Colour(value, look.current, look.stroke);
    } else if (name == "stroke-width") {
        look.strokeWidth = read_Svg_Number(value, look.strokeWidth);
    } else if (name == "fill-opacity") {
        look.fillOpacity = read_Svg_Number(value, 1);
    } else if (name == "opacity") {
        look.opacity = read_Svg_Number(value, 1);
    } else if (name == "font-size") {
        look.fontSize = read_Svg_Number(value, look.fontSize);
    } else if (name == "font-weight") {
        look.weight = value == "700" || value == "bold" ? "Bold" : value == "600" ? "SemiBold" : "";
    } else if (name == "font-family") {
        look.font.clear();
        for (const char c : value.substr(0, value.find(','))) {
            if (c != '\'' && c != '"')
                look.font += c;
        }
    } else if (name == "text-anchor") {
        look.align = value == "middle" ? text_align::middle : value == "end" ? text_align::right : text_align::left;
    }
}

// color stands first because get applies these in order, and a fill or stroke of currentColor
// needs the element's new colour.
constexpr const char* attributeNames[] = {"color",       "fill",      "stroke",      "stroke-width", "font-family",
                                          "font-weight", "font-size", "text-anchor", "fill-opacity", "opacity"};

} // namespace

double read_Svg_Number(std::string_view written, double fallback) {
    written = trim(written);
    double number = fallback;
    // from_chars leaves number untouched when it finds none, so the fallback stands; 12px gives
    // 12.
    std::from_chars(written.data(), written.data() + written.size(), number);
    return number;
}

bool svg_styles::selector_part::fits(pugi::xml_node what) const {
    if (!element.empty() && element != "*" && element != what.name())
        return false;
    if (!id.empty() && id != what.attribute("id").value())
        return false;
    return std::ranges::all_of(classes, [what](const std::string& wanted) {
        bool found = false;
        split(what.attribute("class").value(), ' ', [&](std::string_view one) { found = found || one == wanted; });
        return found;
    });
}

bool svg_styles::rule::fits(pugi::xml_node what) const {
    if (!selector.back().fits(what))
        return false;
    // Walks outwards and ticks off the remaining parts from right to left. Taking the nearest
    // fitting ancestor is enough, since it leaves the most ancestors for the parts still to be
    // found.
    std::size_t left = selector.size() - 1;
    for (pugi::xml_node outer = what.parent(); left > 0 && outer; outer = outer.parent()) {
        if (selector[left - 1].fits(outer))
            --left;
    }
    return left == 0;
}

svg_styles::svg_styles(pugi::xml_node root) {
    for (const pugi::xpath_node found : root.select_nodes("//*[local-name()='style']"))
        read_Sheet(found.node().text().get());
    // Stable, so that of two rules with equal weight the later one in the sheets is also applied
    // later and wins.
    std::ranges::stable_sort(rules, {}, &rule::weight);
}

void svg_styles::read_Sheet(std::string_view sheet) {
    std::string plain;
    for (std::size_t i = 0; i < sheet.size(); ++i) {
        if (sheet.substr(i).starts_with("/*")) {
            // Searching from i + 2 keeps the star of the opening sign from closing the comment. An
            // unclosed comment drops the rest of the sheet.
            i = sheet.find("*/", i + 2);
            if (i == std::string_view::npos)
                break;
            ++i;
        } else {
            plain += sheet[i];
        }
    }
    split(plain, '}', [&](std::string_view text) {
        const auto brace = text.find('{');
        if (brace == std::string_view::npos)
            return;
        const auto settings = read_Settings(text.substr(brace + 1));
        // Each selector of a list becomes a rule of its own with a copy of the settings, because
        // their weights can differ.
        split(text.substr(0, brace), ',', [&](std::string_view selector) {
            rule made;
            made.settings = settings;
            split(selector, ' ', [&](std::string_view part) {
                selector_part& read = made.selector.emplace_back();
                while (!part.empty()) {
                    // Starting at 1 passes over the word's own leading sign: text.big#x falls into
                    // text, .big and #x.
                    const auto end = std::min(part.find_first_of(".#", 1), part.size());
                    const std::string_view word = part.substr(0, end);
                    if (word.front() == '.')
                        read.classes.emplace_back(word.substr(1));
                    else if (word.front() == '#')
                        read.id = word.substr(1);
                    else
                        read.element = word;
                    // g.a #b weighs 1 + 100 + 10000 = 10101.
                    made.weight += word.front() == '#' ? 10000 : word.front() == '.' ? 100 : 1;
                    part.remove_prefix(end);
                }
            });
            // rule::fits reads the last part, so a rule without parts must not get in.
            if (!made.selector.empty())
                rules.push_back(std::move(made));
        });
    });
}

svg_look svg_styles::get(pugi::xml_node element, const svg_look& outer) const {
    svg_look look = outer;
    look.opacity = 1;
    for (const char* name : attributeNames) {
        if (const pugi::xml_attribute written = element.attribute(name))
            apply(look, name, written.value());
    }
    for (const rule& one : rules) {
        if (!one.fits(element))
            continue;
        for (const auto& [name, value] : one.settings)
            apply(look, name, value);
    }
    for (const auto& [name, value] : read_Settings(element.attribute("style").value()))
        apply(look, name, value);
    return look;
}
