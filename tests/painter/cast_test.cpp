/*
 * Builds each species, reduces its front view to a coarse grid of flat colours and fails when two
 * species of different evolution lines look too much alike. The drawing's acts are replayed with a
 * stack of matrices, their outlines flattened to polygons and filled into the grid, and the
 * finished grids are then compared in pairs. On the way, the size of each creature and the
 * outlines of its pieces are checked as well.
 */
#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "painter/creature.h"
#include "painter/critter_clips.h"
#include "platform/data_file.h"
#include "platform/own_folder.h"
#include "root/assets.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

#include <gtest/gtest.h>

using namespace painting;

namespace {

constexpr int side = 24;
/// A small picture in plain colours, without line, light and marks; empty squares are none.
using small_picture = std::array<std::optional<rgb>, side * side>;

/// The corners of an outline, its curves cut into two.
std::vector<point> flatten(const outline& line, const matrix& place) {
    // The corners are returned in placed coordinates, but "last" stays unplaced, because the
    // control points of the next curve are unplaced, too.
    std::vector<point> corners;
    point last;
    for (const outline::step& step : line.steps) {
        // Closing adds no corner, since fill joins the last corner to the first by itself.
        if (step.kind == outline::step_kind::close)
            continue;
        if (step.kind == outline::step_kind::curve) {
            // A cubic curve at its half: 0, 0, 8, 8 gives (0 + 0 + 24 + 8) / 8 = 4.
            const auto middle = [](double a, double b, double c, double d) { return (a + 3 * b + 3 * c + d) / 8; };
            corners.push_back(place.apply(point{middle(last.x, step.control1.x, step.control2.x, step.to.x),
                                                middle(last.y, step.control1.y, step.control2.y, step.to.y)}));
        }
        corners.push_back(place.apply(step.to));
        last = step.to;
    }
    return corners;
}

// Scans each row along its middle, collects where the edges cross it and colours the squares
// between the first and second crossing, the third and fourth, and so on.
void fill(small_picture& into, const std::vector<point>& corners, const rect& room, rgb colour) {
    for (int row = 0; row < side; ++row) {
        const double y = room.y + (row + 0.5) * room.height / side;
        std::vector<double> crossings;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const point a = corners[i], b = corners[(i + 1) % corners.size()];
            // With > on one end and not on the other, a corner exactly on the scan line is counted
            // once when the outline passes through it, and a level edge never gets as far as the
            // division by zero.
            if ((a.y > y) != (b.y > y))
                crossings.push_back(a.x + (b.x - a.x) * (y - a.y) / (b.y - a.y));
        }
        std::ranges::sort(crossings);
        for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
            for (int column = 0; column < side; ++column) {
                const double x = room.x + (column + 0.5) * room.width / side;
                if (x >= crossings[i] && x < crossings[i + 1])
                    into[static_cast<std::size_t>(row * side + column)] = colour;
            }
        }
    }
}

small_picture make_Small(const creature& c) {
    const rect body = get_Room(c).get(view::front);
    const double size = std::max(body.width, body.height);
    // A square around the body, centred sideways and standing on the same ground. A body 60 wide
    // and 100 high gets a side of 100 and a margin of 20 left and right, so proportions count but
    // size does not.
    const rect room{body.middle().x - size / 2, body.bottom() - size, size, size};
    small_picture made;
    std::vector<matrix> places{{}};
    bool isBase = false;
    const drawing shown = posed_view(c, view::front).draw(0);
    for (const drawing::act& act : shown.acts) {
        if (act.kind == drawing::act_kind::push)
            places.push_back(act.place.inside(places.back()));
        else if (act.kind == drawing::act_kind::pop)
            places.pop_back();
        // What follows a clip is the piece that the clip is for.
        else if (act.kind == drawing::act_kind::fill && isBase)
            fill(made, flatten(act.shape, places.back()), room, act.colour.colour);
        // Holds for the very next act only, which keeps later fills, such as shading, out of the
        // picture.
        isBase = act.kind == drawing::act_kind::clip;
    }
    return made;
}

/// 0 for the same picture, 1 for two that have nothing in common.
double get_Distance(const small_picture& a, const small_picture& b) {
    double sum = 0;
    int filled = 0;
    for (std::size_t i = 0; i < a.size(); ++i) {
        // Squares empty in both are not counted, or wide margins would make any two pictures seem
        // alike.
        if (!a[i] && !b[i])
            continue;
        ++filled;
        if (!a[i] || !b[i]) {
            sum += 1;
            continue;
        }
        double off = 0;
        for (const int shift : {0, 8, 16}) {
            const double step =
                static_cast<double>((*a[i] >> shift) & 255) - static_cast<double>((*b[i] >> shift) & 255);
            off += step * step;
        }
        // 441.7 is about 255 times the root of 3, the way from black to white. That pair costs
        // 2/3, so a wrong colour always weighs less than a missing square.
        sum += std::sqrt(off) / 441.7 * 2 / 3;
    }
    return filled ? sum / filled : 0;
}

std::string get_Clip_Name(int num) {
    const std::string text = std::to_string(num);
    const std::string form = num == 19 || num == 152    ? "_2"
                             : num == 201 || num == 555 ? "_1"
                             : num == 668 || num == 678 ? "_m"
                                                        : "";
    // Pads to three digits: 7 gives "critter_007", 19 gives "critter_019_2". The test of the size
    // keeps the unsigned subtraction from wrapping for four digits and more.
    return "critter_" + std::string(text.size() < 3 ? 3 - text.size() : 0, '0') + text + form;
}

struct member {
    int num;
    int line;
    small_picture shown;
};

} // namespace

TEST(cast, every_species_has_its_own_picture_inside_its_room) {
    open_Assets(find_Own_Folder("assets"));
    std::vector<member> cast;
    int line = 0;
    for (int num = 1; num <= LAST_SPECIES; ++num) {
        if (!is_Species(num))
            continue;
        const design how = get_Design(*read_Clip_Name(get_Clip_Name(num)));
        // Adds 1 when the number before never evolves: if 3 is the last of its line, 4 opens the
        // next one.
        line += utilities::CRITTER_INFO_UTILITY->get_Evolve_Level(num - 1) == _critter_utility::NEVER_EVOLVES;
        const creature made(how, variant::regular);
        for (const auto& piece : made.pieces)
            EXPECT_TRUE(piece->plate || !silhouette(piece->solids, 0.3, piece->melting).trace().empty()) << num;
        const rect room = get_Room(made).whole;
        EXPECT_GT(room.height, 20) << num;
        EXPECT_LT(room.height, 260) << num;
        EXPECT_LT(room.width, 3 * room.height) << num;
        cast.push_back({num, line, make_Small(made)});
    }
    for (std::size_t i = 0; i < cast.size(); ++i) {
        for (std::size_t j = i + 1; j < cast.size(); ++j) {
            // Relatives may resemble each other. For others, 0.2 means that with equal outlines
            // the colours must differ by more than 0.3 of the whole range on average.
            if (cast[i].line == cast[j].line)
                continue;
            EXPECT_GT(get_Distance(cast[i].shown, cast[j].shown), 0.2)
                << cast[i].num << " and " << cast[j].num << " look alike";
        }
    }
}
