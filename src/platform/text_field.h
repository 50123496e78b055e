#pragma once

#include "platform/art.h"
#include "platform/node.h"

/// A text that code fills. It never leaves its box: the front squeezes and shortens what is too long.
/// Texts let the pointer through, except input fields.
class text_field : public node {
public:
    explicit text_field(const art_item::text_place& place);

    std::string text;
    rect box;
    text_style style;

    bool isInput = false;
    bool isPassword = false;
    std::size_t longest = 200;
    /// Places in the text, in bytes, always at the start of a letter; equal when nothing is selected.
    std::size_t caret = 0;
    std::size_t anchor = 0;
    bool hasFocus = false;

    void select_All() {
        anchor = 0;
        caret = text.size();
    }
    rect get_Content_Bounds() const override { return box; }
};
