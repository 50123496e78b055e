/*
 * Paints the pattern of a design on pieces that are already built, so body, headPiece, trunk,
 * eyeBall, belly and limbEnds must be ready. put_Pattern takes the words in order and turns them
 * into marks: wide fields go to the front of a piece's list, details to its end. Gloves and boots
 * are no marks but new pieces, which put_On_Limbs adds over the ends of the limbs.
 */
#include "painter/creature.h"
#include "painter/part_words.h"

#include <algorithm>

namespace painting {

namespace {

// Placed by a point and a radius in space, where make_Patch goes by angles on a solid.
mark blob(const std::string& fill, knot spot) {
    mark m;
    m.is = mark::kind::blob;
    m.fill = fill;
    m.spot = spot;
    return m;
}

} // namespace

void creature::put_Pattern() {
    // Where the head is the body, both names mean one list, and marks of head and body share one
    // order.
    std::vector<mark>& onBody = body->marks;
    std::vector<mark>& onHead = headPiece->marks;
    std::vector<std::pair<piece*, std::vector<knot>>> tails;
    // Tails are gathered before any word is read, each with a copy of its knots, for "tips" and
    // "bands". A tail whose first solid is no tube is left out.
    for (const auto& p : pieces) {
        if (p->moves == joint::tail && !p->solids.empty() && p->solids.front().is == solid::kind::tube)
            tails.emplace_back(p.get(), p->solids.front().knots);
    }
    if (hasMuzzle)
        onHead.push_back(make_Patch("soft", mouthBall, 0, -12, 78, 64));
    const auto belly_Patch = [this](const std::string& fill) {
        return make_Patch(fill, trunk, belly[0], belly[1], belly[2], belly[3]);
    };
    for (const std::string& written : how.pattern) {
        // A star at the end changes the colour, not the pattern: "stripes*" is handled as
        // "stripes" with accent for dark.
        const bool isAccent = written.ends_with('*');
        const std::string w = isAccent ? written.substr(0, written.size() - 1) : written;
        const std::string dark = isAccent ? "accent" : "dark";
        const std::string soft = isAccent ? "accent" : "soft";
        // The kit is asked first, so a patch of the kit named like one of the words below would
        // take its place.
        if (const patch_row* simple = kit::get().find_Patch(w)) {
            std::vector<mark>& marks = simple->isOnBody ? onBody : onHead;
            // Going in at the front, a later word comes before an earlier one, and both come
            // before muzzle, stripes and spots.
            marks.insert(marks.begin(),
                         make_Patch(isAccent ? "accent" : simple->fill, simple->isOnBody ? trunk : eyeBall,
                                    simple->azimuth, simple->elevation, simple->width, simple->height));
        } else if (w == "belly") {
            onBody.insert(onBody.begin(), belly_Patch(soft));
        } else if (w == "plates") {
            // Belly and ribs go in as one block to keep the belly ahead of its eight ribs, at
            // elevations -70 to 49. A star recolours the belly only.
            std::vector<mark> ribs{belly_Patch(soft)};
            for (int e = -70; e < 50; e += 17)
                ribs.push_back(make_Patch("dark", trunk, 0, e, belly[2], 1.6));
            onBody.insert(onBody.begin(), ribs.begin(), ribs.end());
        } else if (w == "cheeks") {
            for (const int s : {-1, 1})
                onHead.push_back(make_Patch("accent", eyeBall, s * 56, -16, 13, 10));
        } else if (w == "stripes") {
            for (const int s : {-1, 1}) {
                // Five stripes on either side, at azimuths 42, 66, 90, 114 and 138.
                for (int i = -2; i < 3; ++i)
                    onBody.push_back(make_Patch(dark, trunk, s * (90 + i * 24), 42, 6, 36));
            }
            for (const int i : {-1, 0, 1})
                onHead.push_back(make_Patch(dark, eyeBall, i * 26, 70, 6, 24));
        } else if (w == "spots") {
            // Steps of 137.5 degrees keep neighbours apart all round the trunk while the elevation
            // falls from 62 to -16.
            for (int i = 0; i < 14; ++i)
                onBody.push_back(make_Patch(dark, trunk, i * 137.5, 62 - i * 6, 8 + i % 3 * 4, 8 + i % 3 * 3));
            for (int i = 0; i < 5; ++i)
                onHead.push_back(make_Patch(dark, eyeBall, i * 76 - 20, 58 - i * 9, 13 - i % 3 * 2, 12 - i % 3 * 2));
        } else if (w == "bubbles") {
            for (int i = 0; i < 7; ++i) {
                // The remainder is taken of i * 29, so elevation stays between 40 and -39: for i 3
                // it is 40 - 87 % 80 = 33.
                const double azimuth = i * 51 - 150, elevation = 40 - i * 29 % 80, r = 9 - i % 3 * 2;
                // The light patch has to come first: the main one, 3 smaller and a little shifted,
                // leaves a rim of it.
                onBody.push_back(make_Patch("light", trunk, azimuth, elevation, r + 3, r + 3));
                onBody.push_back(make_Patch("main", trunk, azimuth + 1, elevation - 2, r, r));
            }
        } else if (w == "socks") {
            for (const auto& [p, end] : limbEnds)
                p->marks.push_back(blob(dark, {end.x, end.y - 1, end.z + 2, end.r * 2.1}));
        } else if (w == "gloves" || w == "boots") {
            // Accent is the usual colour here already, so a star turns to deep instead.
            put_On_Limbs(w == "boots", isAccent ? "deep" : "accent");
        } else if (w[0] == '@') {
            // A sign on the chest or flank.
            mark sign = make_Patch(isAccent ? "accent" : "light", trunk, belly[0], belly[1] + 18, 26, 26);
            sign.shape = w.substr(1);
            // With the belly this far below, a sign beside it would hardly be seen; it moves to
            // the flank.
            if (belly[1] < -60) {
                sign.azimuth = 78;
                sign.elevation = 12;
            }
            onBody.push_back(sign);
        } else if (w == "tips") {
            for (const auto& [p, t] : tails) {
                // The blob follows the thickest knot, not the last, which may be very thin: a
                // radius of 6 gives 10.2.
                const double thick = std::ranges::max(t, {}, &knot::r).r;
                p->marks.push_back(blob(soft, {t.back().x, t.back().y, t.back().z, thick * 1.7}));
            }
        } else if (w == "bands") {
            for (const auto& [p, t] : ringed.empty() ? tails : ringed) {
                // Every fourth knot from index 3 starts a band that runs to the next knot. Nine
                // knots give bands at 3 and 7, four knots give none.
                for (std::size_t i = 3; i + 1 < t.size(); i += 4) {
                    mark ring;
                    ring.is = mark::kind::band;
                    ring.fill = dark;
                    ring.spot = t[i];
                    ring.next = t[i + 1];
                    p->marks.push_back(ring);
                }
            }
        }
    }
}

void creature::put_On_Limbs(bool isFeet, const std::string& fill) {
    // Pieces are added meanwhile.
    const auto ends = limbEnds;
    for (const auto& [limb, end] : ends) {
        const bool isArm = limb->moves == joint::armA || limb->moves == joint::armB;
        // Boots skip the arms and gloves skip everything else.
        if (isArm == isFeet)
            continue;
        const double r = end.r * (isFeet ? 1.45 : 1.75);
        // The middle is kept at least 0.75 r above y 0, so a boot, 0.85 r high to each side, sinks
        // 0.1 r below it at most.
        piece& worn = add(limb->moves, {ball({end.x, std::max(end.y, r * 0.75), end.z + (isFeet ? r * 0.5 : r * 0.2)},
                                             r, r * (isFeet ? 0.85 : 1), r * (isFeet ? 1.5 : 1))});
        worn.fill = fill;
        // Side and pivot are those of the limb, so that the worn piece moves along with it; the
        // bias brings it just in front.
        worn.side = limb->side;
        worn.pivot = limb->pivot;
        worn.bias = limb->bias + 5;
    }
}

} // namespace painting
