#pragma once

#include "painter/space.h"
#include "platform/drawing.h"

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace painting {

/// Something round, in units of what it hangs on: a tube through knots, a ball, or a drum.
struct solid_row {
    solid::kind is = solid::kind::ball;
    /// Middle or knots, each with its radius last.
    std::vector<std::array<double, 4>> knots;
    place middle;
    place radii;
    double corner = 0;

    place get_Start() const { return knots.empty() ? middle : place{knots[0][0], knots[0][1], knots[0][2]}; }
};

/// One thing of a part: a flat cut-out or something round.
struct part_row {
    enum class kind { spine, ring, plate, solids };
    kind is = kind::solids;
    /// The letter of what it hangs on, how many there are, and a sign for what it lies over.
    std::string anchor;
    std::string fill;
    std::string inner;
    /// The shape of a plate, or the edge of something round.
    std::string shape;
    /// Of a plate.
    place base;
    place along;
    std::optional<place> facing{};
    double width = 1;
    /// Of a spine or ring.
    double start = 0;
    double length = 1;
    int count = 0;
    std::vector<solid_row> solids{};
};

struct part {
    /// What is larger or smaller than usual grows from here.
    std::optional<place> root;
    std::vector<part_row> rows;
};

/// An oval on the body or the head, in degrees.
struct patch_row {
    bool isOnBody = false;
    std::string fill;
    double azimuth = 0;
    double elevation = 0;
    double width = 0;
    double height = 0;
};

/// One shape of an eye, in a box of 24 by 24.
struct eye_shape {
    outline line;
    /// Keys of colours: i eye, k ink, m main, w white; 0 for none.
    char fill = 0;
    char stroke = 0;
    double width = 1;
    double alpha = 1;
    /// Moves to the lit side by this much.
    double toLight = 0;
};

/// Shapes, parts, faces and colours that all creatures are made of, from assets/data/creature-parts.txt. An entry that
/// cannot be read is left out, and said with its line.
class kit {
public:
    static const kit& get();
    explicit kit(std::string_view text);

    bool has(std::string_view section, std::string_view name) const;
    /// The first of the words that names an entry of the section, or the usual one.
    std::string pick(std::string_view section, const std::vector<std::string>& words,
                     std::string_view usual = {}) const;

    /// Main, soft and accent colour of a type; each has four coats, "a" to "d".
    std::array<rgb, 3> get_Coat(int type, char letter) const;
    /// A flat shape: points across and along it.
    const std::vector<point>& get_Cutout(std::string_view name) const;
    const std::vector<eye_shape>& get_Eye(std::string_view name) const;
    /// A muzzle or a beak.
    const std::vector<solid_row>& get_Solids(std::string_view name) const;
    /// By its name with or without the signs for its size; none when there is no such part.
    const part* find_Part(std::string_view name) const;
    const patch_row* find_Patch(std::string_view name) const;

    const std::vector<std::string>& get_Faults() const { return faults; }

private:
    template <class kind>
    using table = std::map<std::string, kind, std::less<>>;

    void read(const std::string& section, const std::string& name, std::string_view entry, const std::string& where);

    /// The names of all entries, those with faults included.
    table<table<bool>> names;
    table<std::array<std::array<rgb, 3>, 4>> coats;
    table<std::vector<point>> cutouts;
    table<std::vector<eye_shape>> eyes;
    table<std::vector<solid_row>> solids;
    table<patch_row> patches;
    table<part> parts;
    std::vector<std::string> faults;
};

} // namespace painting
