#pragma once

#include "platform/art.h"
#include "platform/node.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class text_field;

/// A node that holds others and has a timeline of numbered and labelled frames, the first being frame 1.
/// Children are shown in their order, the first one lowest. A playing clip moves on one frame a tick.
class clip : public node {
public:
    clip() = default;
    explicit clip(std::shared_ptr<const clip_art> made);
    ~clip() override;

    // --- children -----------------------------------------------------------------------------------------------
    /// Shows a node that somebody else owns; it is taken off its old holder first.
    void add_Child(node& child) { add_Child_At(child, children.size()); }
    void add_Child_At(node& child, std::size_t depth);
    /// Shows a node and owns it until it is removed.
    template <class kind>
    kind& add_Child(std::unique_ptr<kind> child) {
        kind& shown = *child;
        owned.push_back(std::move(child));
        add_Child(shown);
        return shown;
    }
    /// Takes a child off the list; an owned one ends with that.
    void remove_Child(node& child);
    const std::vector<node*>& get_Children() const { return children; }
    /// Shows the children that stand upright in the order of their feet, the lowest in front. The others keep their
    /// places.
    void sort_By_Depth();
    /// Among what its holder sorts, as creatures are.
    bool standsUpright = false;
    std::size_t get_Depth(const node& child) const;

    /// A child by name, or by a path of names such as "block_2/a1"; none when there is no such child.
    node* find(std::string_view path) const;
    clip* find_Clip(std::string_view path) const;
    text_field* find_Text(std::string_view path) const;
    /// The same for children that the art must have: a missing one is reported once and replaced by an empty one.
    clip& get_Clip(std::string_view path);
    text_field& get_Text(std::string_view path);

    // --- timeline -----------------------------------------------------------------------------------------------
    int get_Frame() const { return frame; }
    int get_Total_Frames() const { return art ? art->frames : 1; }
    /// The label of the frame shown, or else of the last labelled frame before it.
    const std::string& get_Label() const;
    bool has_Label(const std::string& label) const { return art && art->find_Frame(label) != 0; }
    bool is_Playing() const { return playing; }
    void play() { playing = true; }
    void stop() { playing = false; }
    void play_From(int which);
    void play_From(const std::string& label);
    void stop_At(int which);
    void stop_At(const std::string& label);
    /// Moves on one frame, the last being followed by the first, and leaves the clip stopped.
    void step();
    /// One tick for this clip and all in it.
    void advance() override;
    clip* as_Clip() override { return this; }
    const clip* as_Clip() const override { return this; }

    // --- pointer ------------------------------------------------------------------------------------------------
    /// False lets the pointer through to what lies beneath, for the clip and all in it.
    bool takesMouse = true;
    bool isButton = false;
    pointer_look look = pointer_look::up;
    /// The topmost clip at a place of this clip's own coordinates, or none.
    clip* find_Under(point p);

    rect get_Content_Bounds() const override;
    const std::shared_ptr<const clip_art>& get_Art() const { return art; }

private:
    friend class node;
    void forget_Child(node& child);
    void arrive_At(int which);
    void show_Frame();

    std::shared_ptr<const clip_art> art;
    std::vector<node*> children;
    std::vector<std::unique_ptr<node>> owned;
    /// The nodes that the art brought, beside its items.
    std::vector<node*> fromArt;
    int frame = 1;
    bool playing = false;
    bool hasTimeline = false;
};
