/*
 * Builds the worn and grown parts of a creature from rows of the kit. put_Parts looks up the words
 * of the design and hands their rows to put_Part, which passes spines and rings on and otherwise
 * reads the anchor text to pick a frame, a joint and a depth. Plates then go through add_Plate,
 * solids through make_Solids and add. Frames, hand, spine, trunk and the head and body pieces are
 * read here as they stand, so they have to be settled before put_Parts runs.
 */
#include "painter/creature.h"
#include "painter/part_words.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace painting {

namespace {
constexpr double pi = std::numbers::pi;
} // namespace

std::vector<solid> make_Solids(const std::vector<solid_row>& rows, place from, double R, int side, double k,
                               place root) {
    const double f = R * k;
    // Growth goes out from the root, which itself stays put: with the root at y 1 and k 2, a point
    // at y 1.5 moves to y 2. Only then is it scaled by R, and side turns x alone.
    const auto put = [&](place p) {
        const place grown = root + (p + root * -1) * k;
        return from + place{grown.x * R * side, grown.y * R, grown.z * R};
    };
    std::vector<solid> out;
    for (const solid_row& row : rows) {
        if (row.is == solid::kind::tube) {
            std::vector<knot> knots;
            for (const auto& [x, y, z, radius] : row.knots) {
                const place at = put({x, y, z});
                knots.push_back({at.x, at.y, at.z, radius * f});
            }
            out.push_back(tube(knots));
        } else if (row.is == solid::kind::drum) {
            // The middle is mirrored by put, but radii carry no sign, so a left and a right solid
            // are equally big.
            out.push_back(drum(put(row.middle), row.radii.x * f, row.radii.y * f, row.radii.z * f, row.corner * f));
        } else {
            out.push_back(ball(put(row.middle), row.radii.x * f, row.radii.y * f, row.radii.z * f));
        }
    }
    return out;
}

mark make_Patch(const std::string& fill, const solid& on, double azimuth, double elevation, double width,
                double height) {
    mark m;
    m.fill = fill;
    m.on = on;
    m.azimuth = azimuth;
    m.elevation = elevation;
    m.width = width;
    m.height = height;
    return m;
}

void creature::put_Parts() {
    for (const std::string& word : how.parts) {
        const part* worn = kit::get().find_Part(word);
        if (!worn)
            continue;
        // Signs in the word multiply: "++" gives grown * 1.69, "-" gives grown * 0.75 and "+-"
        // gives grown * 0.975.
        const double k =
            grown * std::pow(1.3, std::ranges::count(word, '+')) * std::pow(0.75, std::ranges::count(word, '-'));
        for (const part_row& row : worn->rows)
            put_Part(row, worn->root.value_or(place{}), k);
    }
}

// One plate for each thorn, sized by the thorn and tilted by its lean. With k 1, size 10, row
// length 2 and lean 0.5 it reaches 20 along y and 10 along z.
void creature::put_Spine(const part_row& row, double k) {
    for (const thorn& t : spine) {
        const double r = k * t.size;
        add_Plate(joint::body, t.at, place{0, r * row.length, t.lean * r * row.length}, r * row.width, row.shape,
                  row.fill, row.inner, {1, 0, 0.3});
    }
}

// Plates stand at even steps round the eye ball. With a count of 4 the first is at x 0, y 1 and
// the second at x 1, y 0. A count of 0 adds none.
void creature::put_Ring(const part_row& row, double k) {
    for (int i = 0; i < row.count; ++i) {
        const double x = std::sin(2 * pi * i / row.count);
        const double y = std::cos(2 * pi * i / row.count);
        const place base =
            eyeBall.middle + place{x * row.start * eyeBall.radii.x, y * row.start * eyeBall.radii.y, -unitOfHead * 0.1};
        // Length and width grow with k while the base does not, so a bigger ring still starts from
        // the same outline.
        const place along{x * unitOfHead * row.length * k, y * unitOfHead * row.length * k, -unitOfHead * 0.15};
        piece& p = add_Plate(joint::head, base, along, unitOfHead * row.width * k, row.shape, row.fill, row.inner,
                             {0, 0, 1}, -1);
        // The -1 above only goes into the building of the plate; the piece itself gets 0, as
        // unpaired parts do in put_Part.
        p.side = 0;
        p.bias = -unitOfHead * 0.8;
    }
}

void creature::put_Part(const part_row& row, place from, double k) {
    if (row.is == part_row::kind::spine)
        return put_Spine(row, k);
    if (row.is == part_row::kind::ring)
        return put_Ring(row, k);
    const std::string& anchor = row.anchor;
    const bool isCarried = anchor[0] == 'G';
    const bool isHeld = isCarried && hand;
    const frame& shoulders = frames['W'];
    // A held thing is sized by the head unless the hand is big: with a unit of 20 and a hand
    // radius of 10 the unit is 18, with a radius of 14 it is 21.
    const frame f =
        isHeld ? frame{handEnd.at() + place{handEnd.r * 0.5, 0, 0}, std::max(unitOfHead * 0.9, handEnd.r * 1.5)}
        // Who has no hands wears it at the side.
        : isCarried ? frame{shoulders.at + place{shoulders.unit * 0.95, 0, 0}, unitOfHead * 0.8}
                    : frames[anchor[0]];
    const piece* host = anchor[0] == 'H' ? headPiece : body;
    // A carried part without a hand falls through to the body joint, although its frame comes from
    // the shoulders.
    const joint on = isHeld             ? hand->moves
                     : anchor[0] == 'H' ? joint::head
                     : anchor[0] == 'W' ? joint::wing
                     : anchor[0] == 'T' ? joint::tail
                                        : joint::body;
    // Shells ride on the body, hats and fringes on the head. What is worn before the face or held in the hand only
    // comes nearer.
    const bool isOver = anchor.ends_with('^') || (anchor[0] == 'B' && headPiece != body);
    // Where the face is on the body, a ruff can only lie behind it.
    const bool isCollar = anchor == "N1" && headPiece == body;
    const double nearer = isHeld ? 7 : anchor.ends_with('!') ? 10 : isCollar ? -f.unit : 0;
    // Shared by plates and solids, and called once the piece exists. A held part takes over the
    // pivot of the hand so that both turn about the same point.
    const auto place_It = [&](piece& p) {
        p.rider = isOver ? host : nullptr;
        p.isBehind = anchor[0] == 'B' && trunk.radii.y >= trunk.radii.z;
        p.bias = nearer;
        if (isHeld)
            p.pivot = hand->pivot;
    };
    // For an anchor of one letter this reads the closing null, so the part counts as single.
    const bool isPair = anchor[1] == '2';
    // A pair runs for both values, a single part for 1 alone, which leaves its x as written.
    for (const int m : {-1, 1}) {
        if (!isPair && m < 0)
            continue;
        const int side = isPair ? m : 0;
        if (row.is == part_row::kind::plate) {
            const place facing = row.facing         ? *row.facing
                                 : anchor[0] == 'H' ? place{0.5, 0, 0.87}
                                 : anchor[0] == 'W' ? place{0, 0.2, 1}
                                                    : place{1, 0, 0.3};
            // The base grows about the root as in make_Solids. The along below is a direction, so
            // it takes k without the root.
            const place grownBase = from + (row.base + from * -1) * k;
            const place base = f.at + place{grownBase.x * m, grownBase.y, grownBase.z} * f.unit;
            const place along = place{row.along.x * m, row.along.y, row.along.z} * (f.unit * k);
            place_It(add_Plate(on, base, along, row.width * f.unit * k, row.shape, row.fill, row.inner,
                               {facing.x * m, facing.y, facing.z}, side));
            continue;
        }
        // Here m is needed and not side: side is 0 for a single part and would press all its
        // points onto x 0.
        piece& p = add(on, make_Solids(row.solids, f.at, f.unit, m, k, from));
        p.fill = row.fill;
        p.edge = row.shape;
        p.melting = f.unit * 0.15;
        p.grownFrom = row.fill == "main" ? host : nullptr;
        p.side = side;
        place_It(p);
        // For solids the inner fill means dots, all on the first solid, so such a row needs at
        // least one. They wind downwards from elevation 74 to 2 while the sizes go round in
        // threes: 15 by 13, 12 by 10, 9 by 7.
        if (!row.inner.empty()) {
            // Dots on caps and shells.
            const solid dotted = p.solids.front();
            for (int i = 0; i < 9; ++i)
                p.marks.push_back(make_Patch(row.inner, dotted, i * 137, 74 - i * 9, 15 - i % 3 * 3, 13 - i % 3 * 3));
        }
    }
}

} // namespace painting
