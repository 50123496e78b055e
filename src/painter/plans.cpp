/*
 * Turns the name of a body plan into the pieces of a creature. build_Plan finds the function in a
 * table, and that function fills the creature it is given, using make_Body, make_Head and
 * make_Limb for what plans share. Here y is the height above the ground, z runs towards the face
 * and x to the sides. Order matters: c.edge is copied when a piece is made, limbs grow from
 * c.body, and c.eyeBall and c.muzzle are read only after set_Face.
 */
#include "painter/creature.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// Body plans: each sets the body, the piece with the face, the ball for patterns, the belly and the frames for parts.
// The figures are units of a creature about 100 high; c.girth, c.head and c.limb come from its row.

namespace painting {

namespace {

constexpr double pi = std::numbers::pi;

// Picks one of two joints that move in opposite phase.
joint swing(joint a, joint b, bool isA) {
    return isA ? a : b;
}

void make_Head(creature& c, place at, double R, double wide = 1.08, double bias = 8) {
    R *= c.head;
    // Has to come first: the next lines take the ball and the muzzle from the creature.
    c.set_Face(ball(at, R * wide, R * 0.95, R), R);
    std::vector<solid> solids{c.eyeBall};
    solids.insert(solids.end(), c.muzzle.begin(), c.muzzle.end());
    // The first face word that is listed as a skull counts. Without one the plain ball stays,
    // since none of the branches fits.
    const std::string skull = kit::get().pick("skulls", c.how.face);
    if (skull == "jowl") {
        for (const int s : {1, -1})
            solids.push_back(ball(at + place{0.5 * R * s, -0.4 * R, 0.1 * R}, 0.55 * R, 0.45 * R, 0.6 * R));
    } else if (skull == "egg") {
        // Raises the crown: the upper knot lies 0.75 R up with radius 0.5 R, so the top reaches
        // 1.25 R instead of 0.95 R.
        solids.push_back(tube({{at.x, at.y, at.z, 0.8 * R}, {at.x, at.y + 0.75 * R, at.z - 0.2 * R, 0.5 * R}}));
    } else if (skull == "swept") {
        // Draws the back of the head out to a point that ends 1 R up and 1.6 R behind the middle.
        solids.push_back(tube({{at.x, at.y + 0.25 * R, at.z - 0.2 * R, 0.7 * R},
                               {at.x, at.y + 0.6 * R, at.z - R, 0.42 * R},
                               {at.x, at.y + R, at.z - 1.6 * R, 0.1 * R}}));
    }
    piece& p = c.add(joint::head, std::move(solids));
    // Grows with the head, so that large and small heads blend with their muzzle in the same
    // proportion.
    p.melting = R * 0.35;
    p.edge = c.edge;
    p.bias = bias;
    // The pointer is kept while further pieces are added, so adding must not move the ones already
    // there. The same goes for c.body and c.limbEnds.
    c.headPiece = &p;
}

// Size of a paw as multiples of the radius at the end of its limb.
struct foot {
    double length;
    double height;
};

/// A leg or arm through knots on one side; both sides swing against each other.
piece& make_Limb(creature& c, bool isLeg, int s, std::vector<knot> knots, const foot* paw = nullptr, bool swap = false,
                 const std::string& fill = "main", double bias = 0) {
    // Plans give the knots for the side of positive x; s = -1 mirrors them. The vector is a copy,
    // so one list can serve both sides.
    for (knot& k : knots)
        k.x *= s;
    // Arms swing against the legs of their side.
    const bool isA = isLeg ? (s > 0) != swap : (s > 0) == swap;
    // Without swap the leg at s = 1 is A and the arm at s = 1 is B. With swap both change over,
    // which lets plans with more than two legs set the pairs against each other.
    const joint on = isLeg ? swing(joint::legA, joint::legB, isA) : swing(joint::armA, joint::armB, isA);
    piece& p = c.add(on, {tube(knots)});
    p.fill = fill;
    // Only limbs in the main colour grow out of the body. This needs make_Body to have run before,
    // as c.body is read here.
    p.grownFrom = fill == "main" ? c.body : nullptr;
    p.bias = bias;
    p.melting = 4;
    p.side = s;
    // Taken after the mirroring, so the paw and c.limbEnds get the true side.
    const knot end = knots.back();
    if (paw) {
        // The middle is lifted to at least the paw's own height, so the sole never sinks below 0.
        // An end at y 5.5 with radius 5.8 and height 0.95 is raised to 5.51. The paw also reaches
        // forward by 0.45 of its length.
        const solid made = ball({end.x, std::max(end.y, paw->height * end.r), end.z + paw->length * end.r * 0.45},
                                end.r * 1.15, paw->height * end.r, paw->length * end.r);
        p.solids.push_back(made);
        const bool hasTalons = c.has("talons");
        // Two marks on the paw, 24 degrees to each side: broad and bone-coloured as talons, thin
        // ink lines otherwise.
        for (const int a : {-24, 24}) {
            mark toe;
            toe.fill = hasTalons ? "bone" : "ink";
            toe.on = made;
            toe.azimuth = a;
            toe.elevation = -12;
            toe.width = hasTalons ? 11 : 3;
            toe.height = 26;
            p.marks.push_back(toe);
        }
    }
    c.limbEnds.emplace_back(&p, end);
    return p;
}

// Adds the main body and remembers it as c.body. Called before the limbs, because they take it
// from there.
piece& make_Body(creature& c, std::vector<solid> solids, double melting = 6) {
    piece& p = c.add(joint::body, std::move(solids));
    p.melting = melting;
    p.edge = c.edge;
    c.body = &p;
    return p;
}

// For plans whose face sits on the body: the muzzle joins the solids of that piece and melts into
// it. Plans with make_Head get it there instead.
std::vector<solid> with_Muzzle(const creature& c, std::vector<solid> solids) {
    solids.insert(solids.end(), c.muzzle.begin(), c.muzzle.end());
    return solids;
}

/// The plan's own cut-outs can be changed by naming a shape among the pattern words.
std::string cut(const creature& c, const std::string& usual) {
    return kit::get().pick("shapes", c.how.pattern, usual);
}

// Four legs under a level trunk. Usual proportions give y 33. Legs longer than usual also stretch
// the neck: c.limb 1.2 gives up 4.8, which lifts the last knot and the head alike, so they stay
// joined.
void runner(creature& c) {
    const double G = c.girth, y = 24 * c.limb + 9 * G, up = 24 * std::max(0.0, c.limb - 1);
    make_Body(c,
              {tube({{0, y - 1, -19, 12.5 * G},
                     {0, y, 0, 12 * G},
                     {0, y + 2, 14, 14 * G},
                     {0, y + 12, 22, 10 * G},
                     {0, y + 20 + up, 25, 8}})},
              5);
    c.trunk = ball({0, y, -2}, 14 * G, 14 * G, 30);
    c.belly = {0, -75, 55, 45};
    make_Head(c, {0, y + 19 + 9 * c.head + up, 28}, 18.5);
    const foot paw{1.35, 0.85};
    for (const int s : {-1, 1}) {
        // Hind knees bend 3 back, front ones 1 forward. The swap for hind legs sets each front leg
        // in step with the hind leg across from it.
        for (const double z : {13.0, -19.0})
            make_Limb(
                c, true, s,
                {{7.5 * G, y - 3, z, 8 * G}, {8.5 * G, y * 0.5, z - (z < 0 ? 3 : -1), 5.4 * G}, {8.5 * G, 6, z, 5 * G}},
                &paw, z < 0);
    }
    c.set_Frames({y + 9, 19, 13 * G}, {y + 8, 6, 13 * G}, {y + 4, -5, 14 * G}, {y + 4, -28, 12 * G},
                 {y + 13 * G, 10, y + 11 * G, -27, 15 * G, 5, -0.5});
}

// A low, heavy walker whose head hangs in front of the trunk instead of on a neck.
void hulk(creature& c) {
    const double G = c.girth, y = 15 * c.limb + 16 * G;
    make_Body(
        c, {tube({{0, y - 2, -25, 14 * G}, {0, y + 2, -6, 17 * G}, {0, y + 8, 13, 20 * G}, {0, y + 2, 26, 12 * G}})});
    c.trunk = ball({0, y + 3, 0}, 20 * G, 19 * G, 34);
    c.belly = {0, -80, 60, 50};
    // Large heads on short legs would reach the ground. With girth 0.8, limb 0.6 and head 1.3, y +
    // 2 is 23.8, so 26.1 is used; the ball is 19.76 high as a radius and stays 6.3 above the
    // ground.
    make_Head(c, {0, std::max(y + 2, 17 * c.head + 4), 36}, 16, 1.15);
    const foot paw{1.15, 0.8};
    for (const int s : {-1, 1}) {
        for (const double z : {15.0, -22.0})
            make_Limb(c, true, s,
                      {{11 * G, y - 4, z, 10 * G}, {12.5 * G, y * 0.5, z, 8 * G}, {12.5 * G, 7, z, 7.6 * G}}, &paw,
                      z < 0);
    }
    c.set_Frames({y + 4, 24, 17 * G}, {y + 12, 8, 17 * G}, {y + 8, 2, 19 * G}, {y + 4, -37, 12 * G},
                 {y + 26 * G, 14, y + 10 * G, -34, 19 * G, 5, -0.5});
}

// Stands upright on two legs. Stilts add 34 to y, and everything above the feet is measured from
// there, so the body rises unchanged.
void biped(creature& c) {
    const double G = c.girth, legs = 13 * c.limb + 10 * G, stilts = c.has("stilts") ? 34 : 0, y = legs + stilts;
    // Slim ones are pears, stout ones have shoulders.
    const double hip = 14 * std::sqrt(G), chest = 11.5 * std::pow(G, 1.6);
    make_Body(c, {tube({{0, y, -6, hip}, {0, y + 11, -3, (hip + chest) * 0.5}, {0, y + 22, 2, chest}}),
                  ball({0, y + 22, 1}, chest * 1.25, chest * 0.85, chest)});
    c.trunk = ball({0, y + 8, -2}, hip * 1.05, 22, hip * 1.1);
    c.belly = {0, -8, 46, 58};
    make_Head(c, {0, y + 21 + chest * 0.5 + 10 * c.head, 11}, 20);
    const double x = chest * 1.15;
    std::vector<knot> arm{
        {x, y + 23, 2, 5.4 * G}, {x + 8, y + 13, 2, 4.6 * G}, {x + 6, y + 8, 11, 4.6 * G}, {x + 4, y + 9, 15, 6.4 * G}};
    // The other poses keep the shoulder knot and replace the rest. "ape" comes later and so wins
    // over "guard".
    if (c.has("guard"))
        arm = {arm[0], {x + 9, y + 12, 4, 4.6 * G}, {x + 7, y + 17, 15, 5 * G}, {x + 4, y + 23, 18, 7.6 * G}};
    if (c.has("ape"))
        arm = {arm[0], {x + 11, y + 12, 2, 6 * G}, {x + 13, y * 0.5, 8, 6.4 * G}, {x + 13, 8, 11, 8.4 * G}};
    // The hand that holds something stands off, so that the thing does not hide the face.
    const std::vector<knot> holding{
        arm[0], {x + 9, y + 14, 3, 4.8 * G}, {x + 14, y + 12, 9, 4.8 * G}, {x + 16, y + 14, 12, 6.4 * G}};
    const foot paw{2.1, 0.9};
    for (const int s : {-1, 1}) {
        // The heights are shares of the leg alone, put on top of the stilts, so the leg keeps its
        // shape with or without them.
        piece& leg = make_Limb(c, true, s,
                               {{hip * 0.66, y + 1, -3, 9.5 * G},
                                {hip * 0.98, stilts + legs * 0.62, 5, 7.4 * G},
                                {hip * 0.98, stilts + legs * 0.32, -2, 5 * G},
                                {hip * 1.02, stilts + 5, 0, 5.2 * G}},
                               &paw);
        if (stilts > 0) {
            // Pieces made with c.add are not mirrored, so the side is put into x by hand, here
            // under the end of the leg.
            const double side = s * hip * 1.02;
            // The lower knot lies as high as its radius, 2.6, so the pole ends just on the ground.
            piece& pole = c.add(leg.moves, {tube({{side, stilts + 2, 3, 2.6}, {side, 2.6, 3, 2.6}})});
            pole.fill = "deep";
            pole.side = s;
            // The pole shares joint and pivot with its leg; otherwise it would part from the foot
            // when walking.
            pole.pivot = leg.pivot;
        }
        // Only the arm at s = 1 holds something, and that pose then goes before "guard" and "ape".
        make_Limb(c, false, s, s > 0 && c.holds_Something() ? holding : arm);
    }
    c.set_Frames({y + 25, 3, 12.5 * G}, {y + 22, -4, 13 * G}, {y + 10, -8, 14 * G}, {y - 2, -6 - hip * 0.8, 12 * G},
                 {y + 30, -7, y, -8 - hip, 14 * G, 5, -1.2});
}

// One round piece that is head and body at once, with short limbs. The trunk is set first because
// it is one of the solids.
void hopper(creature& c) {
    const double R = 25 * c.girth, y = 9 + 23 * c.girth;
    c.trunk = ball({0, y, 0}, R * 1.04, R * 0.94, R * 0.98);
    c.belly = {0, -42, 48, 36};
    // A pear or an acorn, by the head digit.
    c.set_Face(ball({0, y + R * (0.75 - 0.42 * c.head), 1}, R * (0.3 + 0.62 * c.head), R * 0.92, R * 0.9), R * 0.86);
    // Face and body are the same piece here, so c.headPiece and c.body point to one thing.
    c.headPiece = &make_Body(c, with_Muzzle(c, {c.trunk, c.eyeBall}), 10);
    const foot paw{1.9, 0.95};
    for (const int s : {-1, 1}) {
        const double x = R * 0.55, z = R * 0.42;
        make_Limb(c, true, s, {{x, 6, z - 4, 5.5 * c.limb}, {x, 5.5, z + 2, 5.8 * c.limb}}, &paw, false, "main", 9);
        make_Limb(
            c, false, s,
            {{R * 0.9, y - 3, 2, 5 * c.limb}, {R * 1.15, y - 9, 4, 5.4 * c.limb}, {R * 1.18, y - 11, 5, 5.4 * c.limb}},
            nullptr, false, "main", 2);
    }
    c.set_Frames({y - R * 0.6, 0, R * 0.96}, {y + 4, -R * 0.3, R * 0.8}, {y, -R * 0.2, R},
                 {y - R * 0.35, -R * 0.8, R * 0.55},
                 {y + R * 1.15, -R * 0.45, y - R * 0.4, -R * 0.95, R * 0.8, 4, -1.2});
}

void bird(creature& c) {
    // Long limbs make waders with a long neck.
    const double G = c.girth, y = 16 * c.limb + 14 * G, up = 50 * std::max(0.0, c.limb - 1.1);
    make_Body(c, {tube({{0, y - 2, -22, 6 * G},
                        {0, y, -9, 13 * G},
                        {0, y + 3, 4, 16.5 * G},
                        {0, y + 16, 9, 11 * G},
                        {0, y + 24 + up * 0.6, 8, 7},
                        {0, y + 24 + up, 11, 6.5}})});
    c.trunk = ball({0, y + 4, 2}, 16 * G, 18 * G, 20);
    c.belly = {0, -18, 62, 55};
    make_Head(c, {0, y + 23 + 9 * c.head + up, 13}, 16);
    const foot claw{3.4, 0.9};
    for (const int s : {-1, 1}) {
        make_Limb(c, true, s, {{6 * G, y - 9 * G, 0, 4.5 * G}, {6.5 * G, y * 0.4, -1, 2.6}, {6.5 * G, 3.4, 1, 2.4}},
                  &claw, false, "accent", -4);
        // Folded wings lie along the flanks, pointing down and back, and face outwards by the sign
        // of s.
        c.add_Plate(joint::wing, {s * 12 * G, y + 13 * G, 7}, {s * 7 * G, -13 * G, -33 * G}, 26 * G, "fold", "main",
                    "dark", {static_cast<double>(s), 0.1, 0.25}, s);
    }
    // The number is both place and colour: the feathers at -1 and 1 spread to the sides in dark,
    // the one at 0 is straight and accent. It comes last in the list.
    for (const int i : {-1, 1, 0})
        c.add_Plate(joint::tail, {i * 2.0, y, -24}, {i * 7 * G, 5, -22 * G}, 13 * G, cut(c, "feather"),
                    i ? "dark" : "accent", "", {0, 1, -0.5});
    c.set_Frames({y + 18, 9, 9.5 * G}, {y + 13, 0, 14 * G}, {y + 8, -4, 15 * G}, {y, -24, 11 * G},
                 {y + 17 * G, 0, y + 5, -24, 12 * G, 5, -0.5});
}

// Floats at a fixed height, since there are no legs to measure from. Here c.limb sizes the fins
// instead.
void fish(creature& c) {
    const double G = c.girth, y = 34;
    const solid T = tube({{0, y, 22, 10 * G},
                          {0, y + 1, 9, 17 * G},
                          {0, y + 1, -6, 15 * G},
                          {0, y + 3, -24, 7 * G},
                          {0, y + 5, -34, 4.5}});
    // This ball only carries the face and is not among the solids, so it has to follow the front
    // of the tube closely; otherwise the face would float or sink in.
    c.set_Face(ball({0, y + 1, 11}, 17.5 * G, 17 * G, 19), 16 * G);
    c.headPiece = &make_Body(c, with_Muzzle(c, {T}));
    c.trunk = ball({0, y, 0}, 16 * G, 17 * G, 34);
    c.belly = {0, -75, 60, 50};
    c.add_Plate(joint::tail, {0, y + 5, -35}, {0, 5, -24 * c.limb}, 24 * c.limb, cut(c, "fluke"), "accent", "soft",
                {1, 0, 0.3});
    for (const int s : {-1, 1})
        c.add_Plate(joint::wing, {s * 14 * G, y - 7, -3}, {s * 15 * c.limb, -13, -15 * c.limb}, 16 * c.limb, "drop",
                    "accent", "soft", {0, 0.8, 0.6}, s);
    c.set_Frames({y, 4, 16 * G}, {y + 8, 2, 15 * G}, {y + 6, -2, 15 * G}, {y + 4, -30, 10 * G},
                 {y + 17 * G, 6, y + 9 * G, -26, 14 * G, 4, -0.5});
}

// Two coils and a tail on the ground with a raised neck. The neck goes through make_Body, so
// c.body is the neck and not a coil.
void serpent(creature& c) {
    const double G = c.girth * 1.05, h = 34 + 22 * c.limb;
    const bool isBright = c.has("bands*");
    piece& tail = c.add(joint::tail,
                        {tube({{10, 8, -16, 8.5 * G}, {27, 7, -20, 6.5 * G}, {40, 8, -12, 4.5 * G}, {46, 15, -4, 1}})});
    tail.melting = 3;
    tail.edge = c.edge;
    tail.bias = 2;
    // The upper coil is smaller and set on the lower one; its middle at 25 G and that at 9.5 G lie
    // closer than their heights of 9 G and 10 G together, so they overlap.
    const solid coils[] = {ball({0, 9.5 * G, 0}, 29 * G, 10 * G, 25 * G), ball({2, 25 * G, -2}, 20 * G, 9 * G, 17 * G)};
    for (int i = 0; i < 2; ++i) {
        piece& p = c.add(joint::body, {coils[i]});
        p.melting = 3;
        p.edge = c.edge;
        p.bias = i * 4;
        // The test for bands stands in the loop condition, so without such a word there is no pass
        // at all. Otherwise eight marks stand 45 degrees apart, shifted by 20 on the upper coil so
        // that they do not line up.
        for (int a = 0; (isBright || c.has("bands")) && a < 8; ++a) {
            mark ring;
            ring.fill = isBright ? "accent" : "dark";
            ring.on = coils[i];
            ring.azimuth = a * 45 + i * 20;
            ring.width = 6 + i * 2;
            ring.height = 60;
            p.marks.push_back(ring);
        }
    }
    const solid up = tube({{6, 28, -7, 9 * G},
                           {9, 34, -1, 10.5 * G},
                           {2, h * 0.75, 1, 11.5 * G},
                           {0, h, 0, 9.5 * G},
                           {0, h + 10, 5, 8 * G}});
    // The bias rises from the lower coil at 0 over the upper at 4 and the neck at 9 to the head at
    // 18.
    make_Body(c, {up}, 3).bias = 9;
    c.trunk = ball({0, h * 0.78, 3}, 12.5 * G, h * 0.4, 12 * G);
    c.belly = {0, -5, 40, 72};
    // Leaves out the lowest stretch of the neck. The 8 counts knots of the finished tube, not the
    // five given above, so it depends on how densely tube sets them.
    c.ringed = {{c.body, {up.knots.begin() + 8, up.knots.end()}}};
    make_Head(c, {0, h + 9 + 7 * c.head, 10}, 16.5, 1.08, 18);
    c.set_Frames({h + 1, 1, 12 * G}, {h - 4, 0, 12 * G}, {h * 0.6, -2, 13 * G}, {12, -22, 9 * G},
                 {h + 12, -7, 36, -10, 13 * G, 4, -1.4});
}

// A row of four balls with three pairs of legs, low above the ground.
void crawler(creature& c) {
    const double G = c.girth, y = 8 * c.limb + 9 * G;
    std::vector<solid> rings;
    for (int i = 0; i < 4; ++i)
        rings.push_back(ball({0, y + 3 * (i == 1), 14.0 - i * 15}, 13 * G - i * 1.3, 12.5 * G - i * 1.4, 11 * G));
    make_Body(c, rings, 3);
    c.trunk = ball({0, y, -8}, 14 * G, 13 * G, 32);
    c.belly = {0, -70, 55, 40};
    make_Head(c, {0, y + 4 * c.head, 29}, 14.5);
    for (int i = 0; i < 3; ++i) {
        for (const int s : {-1, 1}) {
            const double z = 14 - i * 15;
            // Swapping the middle pair puts the front and hind leg of one side in step with the
            // middle leg of the other, so three feet move together. The feet fan out: 3 forward,
            // level, 3 back.
            make_Limb(c, true, s,
                      {{9 * G, y - 3, z, 3.8}, {17 * G, y * 0.75, z + 2 - i * 2, 3.2}, {19 * G, 3, z + 3 - i * 3, 2.6}},
                      nullptr, i == 1, "dark", -2);
        }
    }
    c.set_Frames({y + 2, 18, 13 * G}, {y + 7, 2, 13 * G}, {y + 4, -9, 15 * G}, {y, -37, 10 * G},
                 {y + 12 * G, 12, y + 9 * G, -34, 14 * G, 5, -0.5});
}

// Hovers at a fixed height with a slim body, two pairs of wings and small arms but no legs. Here
// c.limb is the size of the wings.
void moth(creature& c) {
    const double G = c.girth, L = c.limb, y = 40;
    make_Body(
        c, {tube({{0, y - 18, -9, 5 * G}, {0, y - 8, -4, 8.5 * G}, {0, y + 5, 0, 11.5 * G}, {0, y + 11, 2, 10 * G}})},
        5);
    c.trunk = ball({0, y, -1}, 12 * G, 18, 12 * G);
    c.belly = {0, -10, 45, 60};
    make_Head(c, {0, y + 14 + 9 * c.head, 6}, 14.5);
    // A pair of wings: how far it rises or falls and reaches out, before the build is applied, and
    // its two colours.
    struct wing {
        double up, width;
        const char *fill, *inner;
    };
    for (const int s : {-1, 1}) {
        // Slim ones have narrow wings.
        for (const wing& w : {wing{30, 42, "accent", "soft"}, wing{-24, 32 * c.head, "dark", "accent"}})
            c.add_Plate(joint::wing, {s * 6.0, y + 4 + w.up / 8, -5},
                        {s * w.width * L, w.up * L * (1.6 - 0.6 * G), -18}, w.width * L * (2.2 * G - 1.2),
                        cut(c, "moth"), w.fill, w.inner, {0, 0.1, 1}, s);
        // These arms are dark, so make_Limb does not let them grow from the body.
        make_Limb(c, false, s, {{7 * G, y + 1, 5, 2.6}, {11 * G, y - 5, 9, 2.3}, {7 * G, y - 9, 13, 2}}, nullptr, false,
                  "dark", 4);
    }
    c.set_Frames({y + 11, 1, 12 * G}, {y + 6, -3, 12 * G}, {y, -5, 12 * G}, {y - 18, -9, 9 * G},
                 {y + 12, -8, y - 10, -13, 11 * G, 4, -1.4});
}

// A bulb with the face on it, leaves as arms and a ring of leaves as legs.
void plant(creature& c) {
    const double G = c.girth, y = 9 + 17 * G, R = 19 * G;
    c.set_Face(ball({0, y + 6, 1}, R * 0.98, R, R * 0.96), R * 0.95);
    c.trunk = ball({0, y, 0}, R * 1.12, R * 0.85, R * 1.08);
    // The bulb narrows to a point at 1.5 R; c.head sets only how thick it is in between.
    c.belly = {0, -45, 50, 30};
    const solid bulb =
        tube({{0, y + 8, 0, R * 0.85}, {0, y + R * 1.15, 0, R * 0.35 * c.head}, {0, y + R * 1.5, 0, 2.5}});
    c.headPiece = &make_Body(c, with_Muzzle(c, {c.trunk, bulb}), 7);
    // A skirt of leaves does the walking.
    for (int i = 0; i < 8; ++i) {
        // The half step starts the ring at 22.5 degrees, so no leaf points straight ahead and two
        // frame the front evenly. Neighbours get opposite leg joints and swing against each other.
        const double a = std::sin(pi * (i + 0.5) / 4) * R, b = std::cos(pi * (i + 0.5) / 4) * R;
        // Each leaf starts at 11 G and falls by 9 G, so its tip ends 2 G above the ground. As a
        // and b already hold R, the facing divides by it to get back to a plain direction.
        c.add_Plate(swing(joint::legA, joint::legB, i % 2 == 0), {a * 0.6, 11 * G, b * 0.6},
                    {a * 0.95, -9 * G, b * 0.95}, R * 0.95, cut(c, "leaf"), "accent", "light",
                    {a * 0.3 / R, 1, b * 0.3 / R});
    }
    // The joint is chosen by s < 0, the same sides as in make_Limb without swap.
    for (const int s : {-1, 1})
        c.add_Plate(swing(joint::armA, joint::armB, s < 0), {s * R * 0.95, y - 1, 2},
                    {s * 20 * c.limb, 10 * c.limb, -9}, 15 * c.limb, cut(c, "leaf"), "accent", "light", {0, -0.3, 1},
                    s);
    c.set_Frames({y - R * 0.6, 0, R}, {y + 4, -6, R * 0.8}, {y + 2, -4, R}, {y - 6, -R, R * 0.6},
                 {y + R, -R * 0.5, y - 4, -R * 1.05, R * 0.8, 4, -1.2});
    // Set after set_Frames, so that this frame stands for 'H' whatever the call put there.
    c.frames['H'] = {{0, y + R * 0.5, 0}, R * 0.95};
}

// A drop on a flat puddle, and the plan for names that are not known. Having no limbs, it uses
// c.limb only for the height of the bent tip on top.
void blob(creature& c) {
    const double R = 26 * c.girth, tip = 16 * c.limb;
    c.set_Face(ball({0, R * 0.72, 2}, R * 0.95, R * 0.8, R * 0.9), R * 0.85);
    c.trunk = ball({0, R * 0.62, 0}, R * 1.05, R * 0.66, R);
    c.belly = {0, -38, 60, 22};
    // The two flat balls near the ground, one to each side, widen the foot; they differ in size
    // and place, so the outline is not even.
    c.headPiece = &make_Body(c,
                             with_Muzzle(c, {c.trunk,
                                             tube({{0, R * 0.9, 0, R * 0.72},
                                                   {0, R * 1.45, -1, R * 0.4},
                                                   {3, R * 1.6 + tip * 0.7, -4, 5},
                                                   {9, R * 1.6 + tip, -6, 1.5}}),
                                             ball({R * 0.7, 4, R * 0.3}, R * 0.55, 4.4, R * 0.5),
                                             ball({-R * 0.72, 4, R * 0.2}, R * 0.6, 4.4, R * 0.5)}),
                             9);
    c.set_Frames({R * 0.5, 0, R}, {R * 0.9, -4, R * 0.7}, {R * 0.6, -4, R}, {R * 0.3, -R * 0.9, R * 0.5},
                 {R * 1.5, -8, R * 0.4, -R, R * 0.8, 4, -1.2});
}

// Floats with a round head, a short robe and four tails of cloth. The whole head is scaled by
// c.head, as it does not go through make_Head.
void spirit(creature& c) {
    const double G = c.girth, y = 56;
    c.set_Face(ball({0, y, 2}, 19 * G * c.head, 19 * c.head, 18 * c.head), 18 * c.head);
    std::vector<solid> solids{c.eyeBall,
                              tube({{0, y - 5, 0, 17 * G}, {0, y - 20, -1, 15 * G}, {0, y - 27, -2, 13 * G}})};
    // These points lie on the ground plane: x is the side, and the y of the point is used as
    // depth. Each tail starts inside the robe and spreads to 1.5 times the distance at its tip,
    // which hangs 8 above the ground at c.limb 1.
    for (const point p : {point{-12 * G, 3}, point{0, 9}, point{12 * G, 2}, point{0, -10}})
        solids.push_back(tube({{p.x * 0.6, y - 18, p.y * 0.6, 9 * G},
                               {p.x, y - 36, p.y, 5.5 * G},
                               {p.x * 1.5, y - 48 * c.limb, p.y * 1.5 - 5, 1}}));
    c.headPiece = &make_Body(c, with_Muzzle(c, solids));
    c.trunk = ball({0, y - 18, 0}, 17 * G, 22, 16 * G);
    c.belly = {0, 0, 40, 45};
    // Short arms that stand free of the body. make_Limb ties main-coloured limbs to c.body, so the
    // link is taken off again to keep them loose.
    for (const int s : {-1, 1})
        make_Limb(c, false, s,
                  {{25 * G, y - 13, 8, 4}, {27 * G, y - 17, 10, 6.4 * c.limb}, {26 * G, y - 22, 12, 4 * c.limb}},
                  nullptr, false, "main", 6)
            .grownFrom = nullptr;
    c.set_Frames({y - 21, 0, 15 * G}, {y - 10, -4, 15 * G}, {y - 14, -4, 16 * G}, {y - 26, -12, 11 * G},
                 {y + 17, -8, y - 24, -15, 15 * G, 4, -1.2});
}

// Separate blocks with heavy fists. Longer limbs raise the body and enlarge the fists, while the
// arms keep their length.
void golem(creature& c) {
    const double G = c.girth, y = 15 * c.limb + 13 * G;
    // A row that names its own edge keeps it. This has to come before the pieces are made, since
    // they copy the edge.
    if (c.edge.empty())
        c.edge = "facet";
    c.trunk = ball({0, y + 17 * G, 0}, 23 * G, 17 * G, 17 * G);
    c.belly = {0, -20, 36, 30};
    make_Body(c, {ball({0, y, 0}, 13 * G, 10 * G, 12 * G), c.trunk});
    make_Head(c, {0, y + 29 * G + 3 * c.head, 14 * G}, 13.5, 1.15);
    const foot paw{1.8, 0.9};
    for (const int s : {-1, 1}) {
        // make_Limb does not pass on the edge, so it is given to legs and arms by hand.
        make_Limb(c, true, s, {{9 * G, y - 2, 0, 8.5 * G}, {10.5 * G, 8, 1, 8 * G}}, &paw).edge = c.edge;
        piece& arm =
            make_Limb(c, false, s,
                      {{24 * G, y + 23 * G, 0, 8 * G}, {30 * G, y + 12 * G, 3, 7 * G}, {31 * G, y + 3 * G, 6, 8 * G}},
                      nullptr, false, "main", 3);
        arm.edge = c.edge;
        const double size = c.limb * G;
        // A piece of its own that is mirrored by hand and takes the arm's joint and pivot, so that
        // it stays at the end of the arm. Its higher bias goes with the arm's 3.
        piece& fist = c.add(arm.moves, {ball({s * 32 * G, y - 4 * G, 8}, 12 * size, 11 * size, 12 * size)});
        fist.edge = c.edge;
        fist.bias = 6;
        fist.side = s;
        fist.pivot = arm.pivot;
    }
    c.set_Frames({y + 17 * G, 2, 17 * G}, {y + 25 * G, -3, 20 * G}, {y + 20 * G, -6, 19 * G}, {y, -13 * G, 11 * G},
                 {y + 34 * G, -8, y + 8 * G, -17 * G, 16 * G, 4, -1});
}

// A floating double point with splinters around it.
void crystal(creature& c) {
    const double G = c.girth, y = 46;
    // Unlike the golem, it is faceted whatever the row says.
    c.edge = "facet";
    c.set_Face(ball({0, y, 0}, 20 * G, 20 * G, 19 * G), 18 * G);
    // c.limb draws out the lower point and c.head the upper one; the thick middle with the face
    // stays the same.
    const solid core =
        tube({{0, y - 34 * c.limb, 0, 1}, {0, y - 8, 0, 19 * G}, {0, y + 6, 0, 20 * G}, {0, y + 30 * c.head, 0, 1.5}});
    c.headPiece = &make_Body(c, with_Muzzle(c, {core}), 3);
    c.trunk = c.eyeBall;
    c.belly = {0, -30, 45, 30};
    // Shards float round it, none before the face.
    for (int i = 0; i < 6; ++i) {
        // The angles run from 62 to 298 degrees, evenly about the back at 180, which leaves 124
        // degrees open in front. Shards start 12 below or above the middle in turn and point to
        // the other side of it.
        const double turn = (62 + i * 47.2) * pi / 180, x = std::sin(turn), z = std::cos(turn), up = i % 2 ? 1 : -1;
        c.add_Plate(joint::orbit, {x * 29 * G, y - 12 * up, z * 25 * G}, {x * 8, 24 * c.limb * up, z * 8}, 17 * c.limb,
                    cut(c, "shard"), i % 2 ? "accent" : "soft", "", {x * 0.3, 0, 1});
    }
    c.set_Frames({y - 15 * G, 0, 17 * G}, {y + 6, -4, 18 * G}, {y, -6, 20 * G}, {y - 12, -16, 12 * G},
                 {y + 24, -6, y - 14, -19 * G, 15 * G, 4, -1.2});
}

// A rounded can with thin arms on legs or a wheel. At stage 1 the face is on the can; later stages
// get a second can as head.
void machine(creature& c) {
    const double G = c.girth, y = 14 * c.limb + 15 * G, R = 15.5 * c.head;
    const bool isYoung = c.how.stage == 1;
    c.trunk = ball({0, y + 4, 0}, 24 * G, 22 * G, 22 * G);
    c.belly = {0, -6, 24, 22};
    // A single can; adults carry a second one as head.
    if (isYoung)
        c.set_Face(ball({0, y + 6, 0}, 21 * G, 19 * G, 19 * G), 17 * G);
    else
        c.set_Face(ball({0, y + 20 * G + R * 0.8, 2}, R * 1.25, R * 0.95, R * 1.15), R);
    const solid can = drum({0, y + 4, 0}, 19 * G, 17 * G, 17 * G, 7);
    // A jaw tells from the side which way it goes.
    const double chin = isYoung ? 17 * G : R;
    const solid jaw = ball(c.eyeBall.middle + place{0, -0.5 * chin, 0.95 * chin}, 0.7 * chin, 0.34 * chin, 0.55 * chin);
    // For adults this is only the body, without muzzle or jaw, and c.headPiece is replaced further
    // down when the head is made.
    c.headPiece = &make_Body(c, isYoung ? with_Muzzle(c, {can, jaw}) : std::vector<solid>{can}, 3);
    for (int i = 0; i < 3; ++i) {
        mark vent;
        vent.fill = "dark";
        // Marks lie on a ball, so the vents use the trunk instead of the can. They sit at the back
        // at elevations 10, -6 and -22.
        vent.on = c.trunk;
        vent.azimuth = 180;
        vent.elevation = 10 - i * 16;
        vent.width = 30;
        vent.height = 4;
        c.body->marks.push_back(vent);
    }
    if (!isYoung) {
        piece& p =
            c.add(joint::head, with_Muzzle(c, {drum(c.eyeBall.middle, R * 1.3, R * 0.85, R * 1.15, R * 0.6), jaw}));
        p.melting = 3;
        p.edge = c.edge;
        p.bias = 5;
        c.headPiece = &p;
    }
    const bool rolls = c.has("wheel");
    if (rolls) {
        // The middle is as high as the radius, so the wheel rests on the ground: y 29 gives a
        // radius of 15.95. It also replaces the legs.
        const double r = y * 0.55;
        piece& wheel = c.add(joint::body, {drum({0, r, 0}, 9, r, r, 9)});
        wheel.fill = "dark";
        wheel.bias = -2;
        mark hub;
        hub.fill = "accent";
        // A ball with the same radii as the drum carries the mark; 90 degrees turns it to the
        // side.
        hub.on = ball({0, r, 0}, 9, r, r);
        hub.azimuth = 90;
        hub.width = hub.height = 34;
        wheel.marks.push_back(hub);
    }
    for (const int s : {-1, 1}) {
        if (!rolls) {
            piece& leg =
                make_Limb(c, true, s, {{10 * G, y - 8 * G, 0, 4}, {11 * G, 9, 0, 4}}, nullptr, false, "dark", -3);
            // Half as high as it is thick, 6 at height 6, so the shoe stands on the ground. It
            // follows its leg by joint and pivot.
            piece& shoe = c.add(leg.moves, {drum({s * 11 * G, 6, 6}, 8.5, 6, 15, 4)});
            shoe.bias = 4;
            shoe.side = s;
            shoe.fill = "accent";
            shoe.pivot = leg.pivot;
        }
        piece& arm =
            make_Limb(c, false, s, {{18 * G, y + 11 * G, 0, 3.6}, {27 * G, y + 9 * G, 0, 3.4}, {29 * G, y - G, 6, 3.4}},
                      nullptr, false, "dark");
        const double size = c.limb;
        // A palm and two fingers in one piece, so they melt together and swing with the arm.
        piece& hand = c.add(arm.moves, {ball({s * 29 * G, y - 5 * G, 8}, 7.5 * size),
                                        ball({s * 25 * G, y - 12 * G, 10}, 3 * size, 5 * size, 3 * size),
                                        ball({s * 33 * G, y - 12 * G, 10}, 3 * size, 5 * size, 3 * size)});
        hand.melting = 2;
        hand.bias = 4;
        hand.side = s;
        hand.pivot = arm.pivot;
    }
    c.set_Frames({y + 14 * G, 0, 18 * G}, {y + 14 * G, -3, 18 * G}, {y + 6 * G, -10, 18 * G}, {y - 4, -17 * G, 12 * G},
                 {y + 24 * G, -12, y - 6, -19 * G, 15 * G, 4, -1});
}

// Upright on strong legs, with small arms, a long neck and a tail. c.limb lengthens both legs and
// neck: at 1 they give y 34 and n 18.
void dragon(creature& c) {
    const double G = c.girth, y = 22 * c.limb + 12 * G, n = 18 * c.limb;
    make_Body(c,
              {tube({{0, y - 2, -16, 12 * G},
                     {0, y + 1, -3, 15 * G},
                     {0, y + 8, 8, 14 * G},
                     {0, y + 18, 11, 9.5 * G},
                     {0, y + 20 + n, 6, 7 * G},
                     {0, y + 28 + n, 14, 7}})},
              4);
    // Begins inside the end of the body, which reaches to z -16, so that no gap opens when the
    // tail moves on its own joint.
    const solid tail = tube({{0, y, -14, 12 * G},
                             {0, y - 4, -30, 9 * G},
                             {0, y - 1, -46, 6 * G},
                             {0, y + 9, -60, 3.5},
                             {0, y + 18, -66, 1}});
    piece& p = c.add(joint::tail, {tail});
    p.grownFrom = c.body;
    p.edge = c.edge;
    p.melting = 4;
    // The knots are taken from the finished tail, so the rings follow it from the root to the tip.
    c.ringed = {{&p, tail.knots}};
    c.trunk = ball({0, y + 6, 2}, 15 * G, 24, 22);
    c.belly = {0, -22, 42, 62};
    make_Head(c, {0, y + 28 + n + 5 * c.head, 22}, 19.5);
    const foot paw{2.1, 0.85};
    for (const int s : {-1, 1}) {
        // The knee goes forward to z 4 and the heel back to -5, which gives the leg its bend.
        make_Limb(c, true, s,
                  {{10 * G, y, -5, 11.5 * G},
                   {13 * G, y * 0.55, 4, 7.5 * G},
                   {13 * G, y * 0.3, -5, 4.8 * G},
                   {13 * G, 5, -1, 5 * G}},
                  &paw);
        make_Limb(c, false, s,
                  {{10 * G, y + 13, 10, 4.4 * G}, {17 * G, y + 7, 14, 3.6 * G}, {16 * G, y + 4, 23, 3.8 * G}}, nullptr,
                  false, "main", 3);
    }
    c.set_Frames({y + 20, 11, 12 * G}, {y + 14, 0, 14 * G}, {y + 6, -5, 15 * G}, {y + 17, -64, 10 * G},
                 {y + 17 * G, -2, y + 8, -42, 14 * G, 5, -0.6});
}

/// People wear their main colour; skin is soft, hair and hats are accent.
void person(creature& c) {
    // Without a gown the hem ends just below y and the legs show. With one it drops to 4, and at
    // girth 1 the lowest knot, at 13 with radius 13, just touches the ground.
    const double G = c.girth, y = 17 * c.limb + 4, hem = c.has("gown") ? 4 : y - 1;
    make_Body(
        c,
        {tube({{0, hem + 9 * G, 0, (c.has("gown") ? 13 : 10) * G}, {0, y + 10, 0, 10 * G}, {0, y + 21, 0, 7.5 * G}}),
         ball({0, y + 19, 0}, 11 * G, 6, 8 * G)},
        5);
    c.trunk = ball({0, y + 9, 0}, 12 * G, 17, 11 * G);
    c.belly = {0, 0, 24, 70};
    make_Head(c, {0, y + 23 + 13 * c.head, 2}, 19);
    // Set after make_Head, which has no choice of colour.
    c.headPiece->fill = "soft";
    const foot shoe{1.7, 0.9};
    for (const int s : {-1, 1}) {
        make_Limb(c, true, s, {{5.5 * G, y + 3, 0, 5.4 * G}, {6 * G, 5, 0, 5 * G}}, &shoe, false, "dark", -2);
        piece& arm = make_Limb(
            c, false, s, {{11 * G, y + 20, 0, 4.6 * G}, {16 * G, y + 12, 1, 4.4 * G}, {17 * G, y + 6, 4, 4.6 * G}},
            nullptr, false, "main", 2);
        // The hand is not part of the arm because its colour differs and a piece has one fill.
        piece& hand = c.add(arm.moves, {ball({s * 17 * G, y + 3, 5}, 4.6)});
        hand.fill = "soft";
        hand.bias = 3;
        hand.side = s;
        hand.pivot = arm.pivot;
    }
    c.set_Frames({y + 21, 1, 11 * G}, {y + 18, -2, 12 * G}, {y + 12, -5, 12 * G}, {y + 3, -9, 9 * G},
                 {y + 22, -7, y + 4, -10, 10 * G, 4, -1.2});
}

struct plan_entry {
    std::string_view name;
    void (*build)(creature&);
};
// The one place that links names to functions. is_Plan and build_Plan both search it, so a new
// plan needs a row here.
constexpr plan_entry plans[] = {{"runner", runner}, {"hulk", hulk},       {"biped", biped},     {"hopper", hopper},
                                {"bird", bird},     {"fish", fish},       {"serpent", serpent}, {"crawler", crawler},
                                {"moth", moth},     {"plant", plant},     {"blob", blob},       {"spirit", spirit},
                                {"golem", golem},   {"crystal", crystal}, {"machine", machine}, {"dragon", dragon},
                                {"person", person}};

} // namespace

bool is_Plan(std::string_view name) {
    return std::ranges::find(plans, name, &plan_entry::name) != std::end(plans);
}

void build_Plan(creature& c, std::string_view plan) {
    // A name that is not in the table falls back to blob, so the creature gets a body in any case.
    const auto* found = std::ranges::find(plans, plan, &plan_entry::name);
    (found == std::end(plans) ? blob : found->build)(c);
}

} // namespace painting
