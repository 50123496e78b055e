#pragma once

#include "platform/drawing.h"
#include "platform/node.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class clip;
struct clip_art;

enum class text_align : std::uint8_t { left, middle, right };

struct text_style {
    std::string font = "Cabin Bold";
    double size = 13;
    rgb colour = 0x33194A;
    text_align align = text_align::left;
    /// Text stands in the middle of its box from top to bottom, or at its top.
    bool centredDown = true;
    /// Width of the ink line round the letters, 0 for none.
    double outlineWidth = 0;
    rgb outlineColour = 0x33194A;
    bool wraps = false;
};

/// Where a node stands on a frame. Between two keys it moves in a straight line.
struct art_key {
    int frame = 1;
    double x = 0;
    double y = 0;
    double scaleX = 1;
    double scaleY = 1;
    double rotation = 0;
    double alpha = 1;
};

/// One thing that a clip brings with it: a drawing, a text, an input field or a clip of its own.
struct art_item {
    std::string name;
    /// First and last frames between which it is there; none means always.
    std::vector<std::pair<int, int>> frames;
    /// One key: it starts there and code may move it. More: the timeline moves it.
    std::vector<art_key> keys;
    std::uint8_t looks = 7;
    bool visible = true;

    /// One of these says what it is.
    std::shared_ptr<const picture> drawn;
    /// A picture for each frame, shown one after the other like the pages of a flip-book.
    std::vector<std::shared_ptr<const picture>> pages;
    std::shared_ptr<const clip_art> inner;
    struct text_place {
        rect box;
        text_style style;
        std::string text;
        bool isInput = false;
        bool isPassword = false;
        std::size_t longest = 200;
        /// Texts that follow the frame, such as the names of all attacks.
        std::function<std::string(int frame)> byFrame;
    };
    std::shared_ptr<const text_place> text;

    bool is_On(int frame) const;
};

/// How a clip looks and plays. Made once, from a file or by code, and shared by all clips of that name.
struct clip_art {
    std::string name;
    int frames = 1;
    /// Labels by the frame on which they begin.
    std::map<int, std::string> labels;
    std::vector<art_item> items;
    /// What a frame does whenever the playhead arrives there.
    std::map<int, std::function<void(clip&)>> actions;
    /// The body for bounds and collisions, by the frame from which it holds, in rising order. Without one, the
    /// rectangle round all that is shown counts.
    std::vector<std::pair<int, rect>> bodies;
    bool playsAtStart = true;
    bool takesMouse = true;
    /// The pointer becomes a hand, and the looks `hot` and `down` follow it.
    bool isButton = false;
    /// The keys that press the button too.
    std::vector<int> pressedBy;

    int find_Frame(const std::string& label) const;
};
