#pragma once

#include "platform/art.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// A drawing as the front gets it: every piece that is shown by itself stands in a group with an id of its own.
struct svg_drawing {
    std::string name;
    std::string text;
    /// Holds all that is drawn.
    rect page;
};

/// One layer of a drawing.
class svg_picture : public picture {
public:
    std::shared_ptr<const svg_drawing> drawn;
    /// The id of the group in the drawing.
    std::string layer;
    /// From the coordinates of the drawing to those of this picture.
    matrix place;
};

/// Makes the clip of a drawing, as docs/art.md describes it. Each fault is added as a line that begins with the name;
/// what is faulty is left out. None when the text is no drawing at all.
std::shared_ptr<const clip_art> read_Svg_Clip(const std::string& name, std::string_view text,
                                              std::vector<std::string>& faults);
std::shared_ptr<const clip_art> read_Svg_File(const std::filesystem::path& file, std::vector<std::string>& faults);
