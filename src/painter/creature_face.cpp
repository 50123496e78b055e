/*
 * Gives a head its eyes and its mouth or beak. put_Face turns the face words into angles and sizes
 * and leaves functions on headPiece that call draw_Eye and draw_Mouth later, when the yaw of a
 * view is known. Both place their shapes on a ball in degrees, project them at that yaw and leave
 * out what has turned away. A beak replaces the mouth and becomes a piece of its own. The stored
 * functions point back to the creature, so they must not outlive it.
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

void creature::put_Face() {
    const std::vector<std::string>& w = how.face;
    const auto says = [&w](std::string_view word) { return std::ranges::find(w, word) != w.end(); };
    const std::string beak = kit::get().pick("beaks", w);
    const bool isOne = says("one");
    // Thick beaks begin between the eyes.
    const bool isThick = beak == "hook" || beak == "drill";
    // Truth values count as 0 or 1 here: plain eyes stand at 30 degrees, "wide" at 39, "close" at
    // 22, and beside a hook at 44. A single eye sits in the middle.
    const double azimuth = isOne ? 0 : 30 + 9 * (says("wide") || beak == "trunk") - 8 * says("close") + 14 * isThick;
    // Plain eyes are at 4 degrees and "low" ones at -8. Any beak lifts them by 9, a trunk by 5
    // more and a thick beak by 16 more, so a hook gives 29.
    const double elevation =
        4 + 14 * says("high") - 12 * says("low") + 9 * !beak.empty() + 5 * (beak == "trunk") + 16 * isThick;
    // A shadow has glowing eyes whatever its face says; otherwise "bead" is used when no word
    // names an eye.
    const std::string kind = which == variant::shadow ? "glow" : kit::get().pick("eyes", w, "bead");
    const double size = eyeSize * (isOne ? 1.5 : 1) * unitOfHead * 0.034;
    if (beak.empty()) {
        // A face without a mouth word smiles; with several, the last in the row wins.
        std::string lips = "smile";
        for (const std::string& word : w) {
            for (const char* known : {"cat", "frown", "fang", "open", "grin", "oh", "flat", "buck", "blep", "none"}) {
                if (word == known)
                    lips = known;
            }
        }
        headPiece->over.emplace_back([this, lips](drawing& on, double yaw) { draw_Mouth(on, yaw, lips); });
    }
    for (const int s : {-1, 1}) {
        // A single eye is drawn for s = 1 only, or it would be painted twice in the same place.
        if (isOne && s < 0)
            continue;
        const std::string look = s < 0 && says("wink") ? "happy" : kind;
        headPiece->over.emplace_back(
            [=, this](drawing& on, double yaw) { draw_Eye(on, yaw, look, s, azimuth, elevation, size); });
    }
    if (beak.empty())
        return;
    piece& p = add(joint::head, make_Solids(kit::get().get_Solids(beak), eyeBall.middle, unitOfHead));
    p.bias = 4;
    // A trunk grows out of the head in its colour; other beaks get the accent colour and a dark
    // patch on their underside.
    if (beak == "trunk") {
        p.grownFrom = headPiece;
    } else {
        p.fill = "accent";
        const double R = unitOfHead;
        const solid lower = ball(eyeBall.middle + place{0, -0.3 * R, R}, R * 0.62, R * 0.3, R * 1.1);
        p.marks.push_back(make_Patch("deep", lower, 0, -88, 80, 80));
    }
}

void creature::draw_Eye(drawing& on, double yaw, const std::string& kind, int s, double azimuth, double elevation,
                        double size) const {
    const place w = way(s * azimuth, elevation);
    const place r = eyeBall.radii;
    // Dividing by the radii gives the direction of the surface itself, which on a flattened skull
    // differs from the direction of the eye. The result is near 1 when the surface faces the
    // viewer and falls as it turns away.
    const double facing = project(unit({w.x / r.x, w.y / r.y, w.z / r.z}), yaw).near;
    if (facing < 0.1)
        return;
    // It narrows as it turns away, and the far eye stays inside the outline.
    const seen at = project(on_Ball(eyeBall, s * azimuth, elevation, std::min(1.0, 0.8 + 0.28 * facing)), yaw);
    // Fully open down to a facing of about 0.83, then narrower: 0.6 gives 0.72, and below about
    // 0.46 it stays at 0.55.
    const double narrow = std::clamp(facing * 1.2, 0.55, 1.0);
    // Multiplying by s mirrors the shapes, so one set serves both eyes.
    on.push({narrow * size * s, 0, 0, size, at.x, at.y});
    const auto colour = [this](char key) -> rgb {
        return key == 'i'   ? mix(colours["eye"], 0xFFFFFF, 0.12)
               : key == 'm' ? colours["main"]
               : key == 'w' ? 0xFFFFFF
                            : colours["ink"];
    };
    for (const eye_shape& shape : kit::get().get_Eye(kind)) {
        const bool isMoved = shape.toLight != 0;
        if (isMoved)
            on.push({1, 0, 0, 1, -shape.toLight * s, 0});
        if (shape.fill)
            on.fill(shape.line, paint(colour(shape.fill), shape.alpha));
        if (shape.stroke)
            on.stroke(shape.line, colour(shape.stroke), shape.width);
        if (isMoved)
            on.pop();
    }
    on.pop();
}

void creature::draw_Mouth(drawing& on, double yaw, const std::string& kind) const {
    const solid& F = mouthBall;
    const double R = unitOfHead;
    const rgb ink = colours["ink"];
    const bool isWide = kind == "grin" || kind == "open";
    // Half the span in degrees, as t runs from -1 to 1: a plain mouth of 16 reaches from -16 to
    // 16.
    double width = hasMuzzle ? 46 : isWide ? 25 : 16;
    double height = hasMuzzle ? -28 : isWide ? -27 : -26;
    double k = !hasMuzzle && isWide ? 0.7 : 1;
    // A jaw overrides the sizes for muzzles and wide mouths, and it has no nose.
    if (std::ranges::find(how.face, "jaw") != how.face.end()) {
        width = 50;
        height = -14;
        k = 1.7;
    } else if (hasMuzzle) {
        const seen nose = project(on_Ball(F, 0, 30), yaw);
        // The nose is dropped once it lies more than 2 units behind the middle of the mouth ball.
        if (nose.near > F.middle.z * std::cos(yaw) - 2)
            on.fill(outline::ellipse({nose.x, nose.y}, R * (0.1 + 0.1 * std::abs(std::cos(yaw))), R * 0.14), ink);
    }
    // Only what faces the viewer is drawn.
    const auto curve = [&](auto bend) {
        std::vector<point> points;
        for (int i = 0; i <= 12; ++i) {
            const double t = i / 6.0 - 1;
            // The test uses the base height and not the bend, so two curves at the same yaw keep
            // the same steps and have equally many points.
            if (project(way(t * width, height), yaw).near <= 0.05)
                continue;
            const seen p = project(on_Ball(F, t * width, height + bend(t) * k), yaw);
            points.push_back({p.x, p.y});
        }
        return points;
    };
    // Degrees added to the base height: a smile rises 15 at its ends, a frown drops 13, and a
    // cat's line is at 8 in the middle and at the ends but at -5 halfway between.
    const auto upper = [&kind](double t) {
        return kind == "cat"     ? 8 - 13 * std::abs(std::sin(t * pi))
               : kind == "frown" ? -13 * t * t
               : kind == "flat"  ? 0
               : kind == "open"  ? 9 * t * t
               : kind == "grin"  ? 11 * t * t
               : kind == "oh"    ? 16 - 16 * t * t
                                 : 15 * t * t;
    };
    // Comes after the nose, so a muzzle without a mouth still keeps it.
    if (kind == "none")
        return;
    const std::vector<point> top = curve(upper);
    // Too little of the mouth is in sight. The fangs below also rely on at least three points.
    if (top.size() < 3)
        return;
    if (isWide || kind == "oh") {
        // Each lower curve meets the upper at t = -1 and 1: for "open" both give 9, for "grin" 11
        // and for "oh" 0. Since the points pair up by index, tongue and teeth can use top[i] with
        // low[i].
        const std::vector<point> low = curve([&kind](double t) {
            return kind == "open" ? -27 + 36 * t * t : kind == "grin" ? -15 + 26 * t * t : -20 + 20 * t * t;
        });
        std::vector<point> round = top;
        round.insert(round.end(), low.rbegin(), low.rend());
        on.fill(lines(round), kind == "grin" ? 0xFFFFFF : 0x8A2440);
        on.stroke(lines(round), ink, R * 0.08);
        if (kind == "open" && top.size() > 8) {
            std::vector<point> tongue;
            // Leaves out four points at each end: of 13, points 4 to 8 remain. The upper edge lies
            // 70 percent of the way down to the lower lip, and the way back follows that lip.
            for (std::size_t i = 4; i + 4 < top.size(); ++i)
                tongue.push_back({low[i].x, top[i].y * 0.3 + low[i].y * 0.7});
            for (std::size_t i = top.size() - 4; i-- > 4;)
                tongue.push_back(low[i]);
            on.fill(lines(tongue), 0xF08A8A);
        }
        if (kind == "grin") {
            // Every second point gets a line between the teeth: with 13 points these are 2, 4, 6,
            // 8 and 10.
            for (std::size_t i = 2; i + 2 < top.size(); i += 2)
                on.stroke(lines({top[i], low[i]}, false), ink, R * 0.045);
        }
        return;
    }
    on.stroke(lines(top, false), ink, R * 0.085);
    if (kind == "buck" || kind == "blep") {
        // Two front teeth, or the tip of a tongue.
        const bool isTongue = kind == "blep";
        // The middle of the part in sight, so teeth or tongue stay on the lip when the head turns.
        const point at = top[top.size() / 2];
        const outline shown = outline::box({at.x - R * 0.13, at.y - R * 0.02, R * 0.26, R * (isTongue ? 0.28 : 0.23)},
                                           R * (isTongue ? 0.12 : 0.04));
        on.fill(shown, isTongue ? 0xF07A8A : 0xFFFFFF);
        on.stroke(shown, ink, R * 0.05);
        on.stroke(lines({{at.x, at.y}, {at.x, at.y + R * 0.18}}, false), ink, R * 0.035);
        return;
    }
    if (kind == "fang") {
        // The third point from each end of what is in sight: 2 and 10 of 13. The open line leaves
        // the top of the tooth to the lip.
        for (const point p : {top[2], top[top.size() - 3]}) {
            const outline tooth = lines({{p.x - R * 0.09, p.y}, {p.x, p.y + R * 0.24}, {p.x + R * 0.09, p.y}}, false);
            on.fill(tooth, 0xFFFFFF);
            on.stroke(tooth, ink, R * 0.05);
        }
    }
}

} // namespace painting
