#pragma once

#include "painter/design.h"
#include "painter/kit.h"
#include "painter/space.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace painting {

/// What moves together when a creature walks.
enum class joint : std::uint8_t { body, head, tail, wing, legA, legB, armA, armB, wisp, orbit };

/// A coloured mark on a piece.
struct mark {
    enum class kind { patch, blob, band } is = kind::patch;
    std::string fill;
    /// Patch: the ball that it lies on, where, and how wide and high, in degrees.
    solid on;
    double azimuth = 0;
    double elevation = 0;
    double width = 0;
    double height = 0;
    /// A cut-out to lay there instead of an oval.
    std::string shape;
    /// Blob: a spot in space. Band: a ring round a tube between two knots.
    knot spot;
    knot next;
};

/// A soft piece of the body under one outline, or a flat cut-out on two vectors.
struct piece {
    piece(joint on, std::vector<solid> made) : moves(on), solids(std::move(made)) {}

    joint moves;
    std::vector<solid> solids;

    struct cutout {
        place base;
        place across;
        place along;
        place facing;
        std::string shape;
    };
    std::optional<cutout> plate;

    std::string fill = "main";
    std::string inner;
    /// "fur", "wool" or "facet" change the outline itself.
    std::string edge;
    double melting = 6;
    /// The body of the same colour that it grows from.
    const piece* grownFrom = nullptr;
    double bias = 0;
    int side = 0;
    place pivot;
    /// What it lies on: hats over the head, shells and bushes over the body.
    const piece* rider = nullptr;
    /// Whoever stands upright has its shell behind it when it looks at the viewer.
    bool isBehind = false;
    std::vector<mark> marks;
    /// What is drawn over it: eyes and mouth.
    std::vector<std::function<void(drawing&, double yaw)>> over;
};

/// A creature built from its design row: the plan sets the body, parts and pattern dress it. Pieces keep their place in
/// memory, since they point at each other.
class creature {
public:
    creature(const design& how, variant which);
    creature(const creature&) = delete;
    creature& operator=(const creature&) = delete;

    const design how;
    const variant which;
    const palette colours;
    std::vector<std::unique_ptr<piece>> pieces;

    // --- what the plans set -----------------------------------------------------------------------------------------
    double girth;
    double head;
    double limb;
    double eyeSize;
    double grown;
    std::string edge;
    piece* body = nullptr;
    /// Carries the face.
    piece* headPiece = nullptr;
    solid eyeBall;
    double unitOfHead = 1;
    solid mouthBall;
    bool hasMuzzle = false;
    std::vector<solid> muzzle;
    /// The ball that patterns on the trunk lie on, and the place of the belly on it.
    solid trunk;
    std::array<double, 4> belly{};
    std::vector<std::pair<piece*, knot>> limbEnds;
    /// The left one, which holds things.
    piece* hand = nullptr;
    knot handEnd;
    std::vector<std::pair<piece*, std::vector<knot>>> ringed;

    struct frame {
        place at;
        double unit = 1;
    };
    std::map<char, frame> frames;
    struct thorn {
        place at;
        double lean;
        double size;
    };
    std::vector<thorn> spine;

    bool has(std::string_view word) const;
    bool holds_Something() const;
    piece& add(joint on, std::vector<solid> solids);
    piece& add_Plate(joint on, place base, place along, double width, const std::string& shape, const std::string& fill,
                     const std::string& inner, place facing, int side = 0);
    /// Attaches points for neck, shoulders, back and tail root as height, depth and unit, and the run of the spine.
    void set_Frames(std::array<double, 3> neck, std::array<double, 3> shoulders, std::array<double, 3> back,
                    std::array<double, 3> tail, std::array<double, 7> row);
    void set_Face(const solid& skull, double radius);

    /// The angle of the front view.
    double get_Turn() const;
    bool hovers() const;

private:
    void put_Face();
    void put_Spine(const part_row& row, double k);
    void put_Ring(const part_row& row, double k);
    void put_Part(const part_row& row, place from, double k);
    void put_Parts();
    void put_Pattern();
    void put_On_Limbs(bool isFeet, const std::string& fill);
    void put_Variant();
    void draw_Eye(drawing& on, double yaw, const std::string& kind, int s, double azimuth, double elevation,
                  double size) const;
    void draw_Mouth(drawing& on, double yaw, const std::string& kind) const;

    std::map<joint, place> pivots;
};

/// Builds the body of a plan; one function for each.
void build_Plan(creature& c, std::string_view plan);
bool is_Plan(std::string_view name);

/// Where the view stands: the creature looks at the viewer, to its left or away.
enum class view { front, left, back };

/// One view of a creature, worked out once; each moment of the walk only moves its layers.
class posed_view {
public:
    posed_view(const creature& c, view from);
    /// The picture at a part of the walk from 0 to 1, in the creature's own units with the ground at y = 0.
    drawing draw(double phase) const;

private:
    struct layer {
        drawing glow;
        drawing ink;
        drawing paint;
        joint moves;
        int side;
        point pivot;
        place corner;
    };
    matrix get_Motion(const layer& l, double phase) const;
    /// What the whole creature does as it goes: round ones hop, drops wobble.
    matrix get_Gait(double phase) const;

    std::vector<layer> layers;
    bool isSide;
    bool hovers;
    bool sparkles;
    double hop = 0;
    double wobble = 0;
    rect box;
};

/// The room that a creature needs. All views have the same head and foot, so that it never jumps when it turns.
struct room {
    std::array<rect, 3> views;
    /// The same with the wisps of a charge, which belong to the picture but not to the body.
    std::array<rect, 3> drawn;
    rect whole;

    const rect& get(view from) const { return views[static_cast<std::size_t>(from)]; }
};
room get_Room(const creature& c);

} // namespace painting
