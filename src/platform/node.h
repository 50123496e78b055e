#pragma once

#include "platform/geometry.h"

#include <memory>
#include <string>
#include <vector>

class clip;
class picture;

/// A colour laid over a node and all in it: strength 0 shows nothing of it, 1 nothing else.
struct tint {
    rgb colour = 0;
    double strength = 0;

    bool operator==(const tint&) const = default;
};

/// A soft line of light round the outside.
struct glow {
    rgb colour = 0;
    double size = 6;
    double strength = 1;

    bool operator==(const glow&) const = default;
};

/// Whether a node shows only while the pointer does something to the button it belongs to.
enum class pointer_look : std::uint8_t { up = 1, hot = 2, down = 4 };

/// Anything on the display list: a clip, a text or a drawn shape.
/// A node leaves the list by itself when it ends, so whoever owns it need not take it off first.
class node {
public:
    node() = default;
    node(const node&) = delete;
    node& operator=(const node&) = delete;
    virtual ~node();

    std::string name;
    double x = 0;
    double y = 0;
    double scaleX = 1;
    double scaleY = 1;
    /// Degrees, clockwise.
    double rotation = 0;
    double alpha = 1;
    bool visible = true;
    /// While it is hidden: it will soon be shown in this size, so the front may draw it beforehand.
    bool isExpected = false;
    /// Which looks of the button that it lies in show it, as a sum of `pointer_look` values.
    std::uint8_t looks = 7;
    tint colour;
    std::vector<glow> glows;

    /// The clip that shows this node, or none.
    clip* get_Holder() const { return holder; }
    /// False while the holder's timeline stands on a frame without this node.
    bool is_On_Frame() const { return onFrame; }
    /// True when the node hangs, over any number of clips, in the given one or is it.
    bool is_In(const node& outer) const;

    matrix get_Matrix() const { return matrix::from_Pose(x, y, scaleX, scaleY, rotation); }
    matrix get_Stage_Matrix() const;

    /// What the node shows now, in its own coordinates.
    virtual rect get_Content_Bounds() const = 0;
    /// The same in the coordinates of its holder.
    rect get_Bounds() const { return get_Matrix().apply(get_Content_Bounds()); }
    rect get_Stage_Bounds() const { return get_Stage_Matrix().apply(get_Content_Bounds()); }
    double get_Width() const { return get_Bounds().width; }
    double get_Height() const { return get_Bounds().height; }
    /// True when the bounding rectangles of both overlap on the stage.
    bool touches(const node& other) const { return get_Stage_Bounds().overlaps(other.get_Stage_Bounds()); }

    /// This node when it is a clip, else none. That is asked of all that is shown, in every tick and for every picture:
    /// too often for a cast.
    virtual clip* as_Clip() { return nullptr; }
    virtual const clip* as_Clip() const { return nullptr; }

    /// One tick of whatever moves by itself; a clip hands it on to all that it shows.
    virtual void advance() {}

    /// The last two places, kept by the front so that motion looks smooth between two ticks.
    struct place {
        std::uint32_t tick = 0;
        double x = 0;
        double y = 0;
        double scaleX = 1;
        double scaleY = 1;
        double rotation = 0;
    };
    mutable place before;
    mutable place now;

private:
    friend class clip;
    template <class kind>
    friend class node_link;
    clip* holder = nullptr;
    bool onFrame = true;
    /// Lives as long as the node and knows it; made for the first link.
    mutable std::shared_ptr<const int> life;
};

/// Points at a node that somebody else owns, and at nothing once that has ended.
template <class kind>
class node_link {
public:
    node_link() = default;
    node_link(kind* what) : target(what) {
        if (!what)
            return;
        if (!what->life)
            what->life = std::make_shared<const int>(0);
        life = what->life;
    }
    kind* get() const { return life.expired() ? nullptr : target; }

private:
    kind* target = nullptr;
    std::weak_ptr<const int> life;
};

/// A piece of drawn art. The pointer that hits it hits the clip that it lies in.
class shape : public node {
public:
    explicit shape(std::shared_ptr<const picture> look) : myPicture(std::move(look)) {}

    std::shared_ptr<const picture> myPicture;

    rect get_Content_Bounds() const override;
};
