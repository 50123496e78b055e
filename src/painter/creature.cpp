/*
 * Builds a creature in a fixed order: proportions from the design, the body from its plan, then
 * face, parts, pattern and variant on top. New pieces go through add and add_Plate, which fill the
 * shared list. The plan's measures, held in the frames, the spine and the balls for eyes and
 * mouth, are what the later steps build on.
 */
#include "painter/creature.h"

#include "painter/part_words.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace painting {

namespace {
constexpr double pi = std::numbers::pi;
constexpr double degree = pi / 180;
} // namespace

creature::creature(const design& row, variant kind) : how(row), which(kind), colours(get_Palette(row, kind)) {
    // A stage outside 1 to 3 is taken as the nearest, so the index always fits the three-entry
    // arrays below.
    const auto stage = static_cast<std::size_t>(std::clamp(how.stage, 1, 3) - 1);
    // A 5 gives 1, and each step changes it by a tenth: 8 gives 1.3 and 1 gives 0.6. A missing
    // digit counts as 5.
    const auto digit = [this](std::size_t i) { return how.build.size() > i ? 1 + (how.build[i] - '5') * 0.1 : 1; };
    girth = digit(0);
    head = digit(1) * std::array{1.25, 1.0, 0.9}[stage];
    limb = digit(2) * std::array{0.72, 1.0, 1.12}[stage];
    eyeSize = std::array{1.25, 1.1, 1.0}[stage];
    grown = std::array{0.8, 1.0, 1.2}[stage] * (how.isMega ? 1.35 : 1);
    // The first of the three wins: a design with both wool and fur gets fur.
    for (const char* word : {"fur", "wool", "facet"}) {
        if (edge.empty() && has(word))
            edge = word;
    }
    // Must come before the steps below: put_Face needs headPiece and the eye ball, and put_Variant
    // needs body, trunk and the frames.
    build_Plan(*this, how.plan);
    for (const auto& [limb, end] : limbEnds) {
        // If several arms on this side fit, the last one becomes the hand; without arms hand stays
        // null.
        if (limb->side > 0 && (limb->moves == joint::armA || limb->moves == joint::armB)) {
            hand = limb;
            handEnd = end;
        }
    }
    put_Face();
    put_Parts();
    put_Pattern();
    put_Variant();
}

bool creature::has(std::string_view word) const {
    return std::ranges::find(how.pattern, word) != how.pattern.end();
}

bool creature::holds_Something() const {
    return std::ranges::any_of(how.parts, [](const std::string& word) {
        const part* worn = kit::get().find_Part(word);
        // Only the first row of a part decides, and its anchor must not be empty.
        return worn && worn->rows.front().anchor[0] == 'G';
    });
}

piece& creature::add(joint on, std::vector<solid> solids) {
    // Each piece has its own allocation, so the returned reference and the pointers between pieces
    // stay valid when the list grows.
    pieces.push_back(std::make_unique<piece>(on, std::move(solids)));
    piece& p = *pieces.back();
    if (!p.solids.empty())
        p.pivot = p.solids.front().get_Start();
    // All on the head or tail turn round the same point.
    if (on == joint::head || on == joint::tail)
        p.pivot = pivots.try_emplace(on, p.pivot).first->second;
    return p;
}

piece& creature::add_Plate(joint on, place base, place along, double width, const std::string& shape,
                           const std::string& fill, const std::string& inner, place facing, int side) {
    piece& p = add(on, {});
    // At right angles to both along and facing, which therefore must not be parallel. A side of -1
    // mirrors the shape; 0 counts as 1.
    const place across = unit(cross(along, unit(facing))) * (width * (side ? side : 1));
    p.plate = piece::cutout{base, across, along, unit(facing), shape};
    p.pivot = on == joint::head || on == joint::tail ? pivots.try_emplace(on, base).first->second : base;
    p.fill = fill;
    p.inner = inner;
    p.side = side;
    return p;
}

void creature::set_Frames(std::array<double, 3> neck, std::array<double, 3> shoulders, std::array<double, 3> back,
                          std::array<double, 3> tail, std::array<double, 7> row) {
    const auto put = [this](char name, const std::array<double, 3>& f) { frames[name] = {{0, f[0], f[1]}, f[2]}; };
    put('N', neck);
    put('W', shoulders);
    put('B', back);
    put('T', tail);
    // Reads what set_Face stores, so set_Face has to be called before set_Frames.
    frames['H'] = {eyeBall.middle, unitOfHead};
    const auto [y0, z0, y1, z1, r, count, lean] = row;
    for (int i = 0; i < count; ++i) {
        // count is a double, so this keeps its fraction: five thorns stand at 0, 0.25, 0.5, 0.75
        // and 1. A count must be 0 or at least 2, since 1 would divide by zero.
        const double part = i / (count - 1);
        // The sine makes the middle thorns largest: of five, the first has about 0.83 r and the
        // third about 1.15 r.
        spine.push_back({{0, y0 + (y1 - y0) * part, z0 + (z1 - z0) * part},
                         lean,
                         r * (0.65 + 0.5 * std::sin(pi * (i + 0.6) / count))});
    }
}

void creature::set_Face(const solid& skull, double radius) {
    eyeBall = skull;
    unitOfHead = radius;
    // The mouth lies on the skull unless a muzzle with solids is found below.
    mouthBall = skull;
    const std::string kind = kit::get().pick("muzzles", how.face);
    hasMuzzle = !kind.empty();
    if (!hasMuzzle)
        return;
    muzzle = make_Solids(kit::get().get_Solids(kind), skull.middle, radius);
    hasMuzzle = !muzzle.empty();
    if (!hasMuzzle)
        return;
    const solid& first = muzzle.front();
    // A tube carries the mouth at its far end, on a ball slightly thicker than the last knot.
    // Other muzzles use their first solid, moved to x = 0 so that the mouth stays in the middle.
    if (first.is == solid::kind::tube)
        mouthBall = ball(first.knots.back().at(), first.knots.back().r * 1.12);
    else
        mouthBall = ball({0, first.middle.y, first.middle.z}, first.radii.x * (kind == "pug" ? 1.7 : 1), first.radii.y,
                         first.radii.z);
}

double creature::get_Turn() const {
    static const std::map<std::string, double, std::less<>> turns = {
        {"runner", 33}, {"hulk", 36}, {"crawler", 34}, {"fish", 30}, {"dragon", 32}, {"moth", 7}, {"bird", 26}};
    const auto found = turns.find(how.plan);
    return (found == turns.end() ? 20 : found->second) * degree;
}

bool creature::hovers() const {
    return how.plan == "fish" || how.plan == "moth" || how.plan == "spirit" || how.plan == "crystal";
}

void creature::put_Variant() {
    if (how.isMega) {
        // A broken halo floats behind the head, and light runs over the flanks.
        for (int i = 0; i < 5; ++i) {
            // The five shards stand at -72, -36, 0, 36 and 72 degrees from straight up, with the
            // second and fourth narrower.
            const double R = unitOfHead * 1.1;
            const double x = std::sin((i * 36 - 72) * degree);
            const double y = std::cos((i * 36 - 72) * degree);
            add_Plate(joint::orbit, eyeBall.middle + place{x * R * 1.7, y * R * 1.7, -R * 0.5},
                      {x * R * 1.1, y * R * 1.1, 0}, R * (0.7 - i % 2 * 0.2), "shard", "glow", "", {0, 0, 1});
        }
        for (const int m : {-1, 1}) {
            // Three stripes on each flank, at 64, 90 and 116 degrees from the front.
            for (const int i : {-1, 0, 1})
                body->marks.push_back(make_Patch("glow", trunk, m * (90 + i * 26), 30, 4, 30));
        }
        const place root{0.8, 0.3, -0.1};
        put_Part({.is = part_row::kind::plate,
                  .anchor = "W2",
                  .fill = "accent",
                  .inner = "glow",
                  .shape = "blade",
                  .base = root,
                  .along = {1.5, 1.2, -0.9},
                  .width = 0.8},
                 root, grown);
    }
    if (which == variant::shadow || how.charge != 0) {
        // Wisps rise round the body and sway.
        const frame& back = frames['B'];
        for (int i = 0; i < 6; ++i) {
            // The angles run from 1.7 to 4.6 radians, where the cosine is negative, so the wisps
            // form a half circle behind the back from one side to the other.
            const double a = std::sin(1.7 + i * 0.58);
            const double b = std::cos(1.7 + i * 0.58);
            const double R = back.unit;
            add_Plate(joint::wisp, back.at + place{a * R * 1.4, i % 3 * R * 0.3, b * R * 1.3},
                      {a * R * 0.6, R * (1.3 + i % 2 * 0.5), 0}, R * 0.75, "wisp", "accent", i % 2 ? "eye" : "",
                      {0, 0, 1});
        }
    }
}

} // namespace painting
