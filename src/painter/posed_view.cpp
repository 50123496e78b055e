/*
 * Turns a creature's pieces into a layered drawing seen from the front, left or back, and animates
 * it. The constructor does the costly work once: it sorts the pieces by depth, projects each to a
 * 2D outline, and records glow, ink and paint strokes per piece in layers. After that, draw(phase)
 * only replays those layers under a motion matrix per layer and one gait matrix for the whole
 * figure, so a view can be drawn at many phases. Screen y grows downwards, so negative shifts
 * lift. get_Room measures the three views together, and the constructor takes its box from there.
 */
#include "painter/creature.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace painting {

namespace {

constexpr double pi = std::numbers::pi;
constexpr double degree = pi / 180;

// The back view mirrors the front turn: a turn of 0.3 gives pi - 0.3. The left view ignores the
// creature's own turn and uses a fixed 80 degrees.
double get_Yaw(const creature& c, view from) {
    return from == view::front ? c.get_Turn() : from == view::left ? 80 * degree : pi - c.get_Turn();
}

// Sort key for painting, larger being nearer. A piece without a plate must have at least one
// solid, because solids.front() is read unchecked.
double get_Depth(const piece& p, double yaw) {
    // A rider takes its key from the piece it names, half a unit to either side, so the two stay
    // next to each other. isBehind counts only while the yaw is within 60 degrees of the front
    // (cosine above 0.5); at the left view's 80 degrees the rider comes in front.
    if (p.rider)
        return get_Depth(*p.rider, yaw) + (p.isBehind && std::cos(yaw) > 0.5 ? -0.5 : 0.5);
    place at = p.pivot;
    if (p.plate)
        at = p.plate->base + p.plate->along * 0.3;
    else if (p.solids.front().is == solid::kind::tube)
        at = p.solids.front().knots[p.solids.front().knots.size() / 2].at();
    else
        at = p.solids.front().middle;
    return project(at, yaw).near + p.bias;
}

// Unit vector at right angles to a-b, or zero when the points coincide. From (0,0) to (1,0) it
// gives (0,-1), which is up on screen, so it points outwards for outlines that run clockwise as
// seen.
point normal(point a, point b) {
    const double x = b.y - a.y;
    const double y = a.x - b.x;
    const double length = std::hypot(x, y);
    return length > 0 ? point{x / length, y / length} : point{};
}

/// A cut-out on the screen, never thinner than half and never much shorter: none is seen edge-on.
std::vector<point> lay_Cutout(const piece::cutout& c, double yaw, double k = 1, double lift = 0) {
    const seen base = project(c.base, yaw);
    const seen across = project(c.across, yaw);
    const seen along = project(c.along, yaw);
    double ux = across.x, uy = across.y;
    const double shown = std::hypot(along.x, along.y);
    // Stretches a foreshortened length back to 55% of its true size. The fallback of 1 avoids
    // dividing by zero when the cut-out points straight at the viewer.
    const double longer = std::max(1.0, 0.55 * size(c.along) / (shown > 0 ? shown : 1));
    const double vx = along.x * longer, vy = along.y * longer;
    const double length = std::hypot(vx, vy);
    const double nx = length > 0 ? -vy / length : 0, ny = length > 0 ? vx / length : 0;
    // Width is measured at right angles to the length, since that part alone makes the shape look
    // thick. With a true width of 10 the least is 5: a seen 2 gets 3 more, and a seen -2 gets -3.
    // Keeping the sign keeps the shape from flipping over.
    const double wide = ux * nx + uy * ny;
    const double least = 0.5 * size(c.across);
    if (std::abs(wide) < least) {
        const double more = (wide >= 0 ? least : -least) - wide;
        ux += nx * more;
        uy += ny * more;
    }
    std::vector<point> out;
    // k scales about the base point, while lift then slides the shape along its length as a
    // fraction of that length.
    for (const point p : kit::get().get_Cutout(c.shape))
        out.push_back({base.x + ux * p.x * k + vx * (p.y * k + lift), base.y + uy * p.x * k + vy * (p.y * k + lift)});
    return out;
}

/// Fur (saw teeth on sides and belly) or wool (scallops) along an outline.
std::vector<point> add_Tufts(const std::vector<point>& p, bool isFur) {
    const std::size_t n = p.size();
    const auto length = [&p, n](std::size_t i) {
        const point a = p[(i + n - 1) % n];
        return std::hypot(p[i].x - a.x, p[i].y - a.y);
    };
    double total = 0;
    for (std::size_t i = 0; i < n; ++i)
        total += length(i);
    // Rounds to a whole number of tufts, at least six, so the pattern meets itself where the
    // outline closes. A fur outline of 200 gives 18 teeth of about 11.1.
    const double tooth = total / std::max(6.0, std::round(total / (isFur ? 11 : 14)));
    std::vector<point> out;
    double run = 0;
    for (std::size_t i = 0; i < n; ++i) {
        // The direction comes from neighbours three points away on both sides, which evens out
        // small steps in the traced line.
        const point away = normal(p[(i + n - 3) % n], p[(i + 3) % n]);
        run += length(i);
        const double t = std::fmod(run / tooth, 1);
        // For fur, away.y is -1 on the back, 0 at the sides and 1 at the belly, so the tooth
        // height is scaled by 0, 0.45 and 1, and the back stays smooth.
        const double h =
            isFur ? 5 * t * std::clamp(0.45 + away.y, 0.0, 1.0) : 3.6 * std::pow(std::abs(std::sin(pi * t)), 0.7);
        out.push_back({p[i].x + away.x * h, p[i].y + away.y * h});
    }
    return out;
}

/// A piece as seen from one side.
struct shown_piece {
    // Borrowed pointer into the creature, which must outlive this object.
    const piece* from = nullptr;
    silhouette shape;
    // Left empty when the trace is too short to draw; the constructor then makes no layer for the
    // piece.
    std::vector<point> points;
    bool isAngular = false;

    outline get_Outline() const { return isAngular ? lines(points) : smooth(points); }
    outline get_Outline(double dx, double dy) const {
        // Shifts the corner points before the curve is built, so the copy has the same form as the
        // original and the two can be filled against each other.
        std::vector<point> moved = points;
        for (point& p : moved)
            p = {p.x + dx, p.y + dy};
        return isAngular ? lines(moved) : smooth(moved);
    }
};

// A plate returns early with an empty shape, which is how the constructor knows that nothing can
// be seamed to it. The other edges decide whether the traced line is simplified, tufted or thinned
// to every stride-th point for smoothing.
shown_piece look_At(const piece& p, double yaw, std::size_t stride) {
    shown_piece shown;
    shown.from = &p;
    if (p.plate) {
        shown.points = lay_Cutout(*p.plate, yaw);
        return shown;
    }
    shown.shape = silhouette(p.solids, yaw, p.melting);
    std::vector<point> traced = shown.shape.trace();
    if (traced.size() < 12)
        return shown;
    if (p.edge == "facet") {
        // The closed trace is cut into two open runs that share both end points, and each is
        // simplified alone. Each run then drops its last point, which is the other run's first, so
        // no corner appears twice.
        const auto half = traced.begin() + static_cast<std::ptrdiff_t>(traced.size() / 2);
        std::vector<point> first = simplify({traced.begin(), half + 1}, 2.6);
        std::vector<point> rest(half, traced.end());
        rest.push_back(traced.front());
        rest = simplify(rest, 2.6);
        first.pop_back();
        rest.pop_back();
        first.insert(first.end(), rest.begin(), rest.end());
        shown.points = std::move(first);
        shown.isAngular = true;
    } else if (!p.edge.empty()) {
        shown.points = add_Tufts(traced, p.edge == "fur");
        shown.isAngular = true;
    } else {
        for (std::size_t i = 0; i < traced.size(); i += stride)
            shown.points.push_back(traced[i]);
    }
    return shown;
}

/// A patch on a ball: it wraps round the rim and is gone on the far side.
outline lay_Patch(const mark& m, double yaw) {
    const place n = way(m.azimuth, m.elevation);
    // The limit loosens with size, because a large patch still reaches round the rim when its
    // middle is on the far side. A patch 50 across is dropped below -0.5.
    if (project(n, yaw).near < -0.3 - 0.004 * std::max(m.width, m.height))
        return {};
    // First tangent at n. Near the poles the cross term shrinks towards zero and has no usable
    // direction, so a fixed axis stands in.
    const place t1 = std::abs(n.y) < 0.99 ? unit({n.z, 0, -n.x}) : place{1, 0, 0};
    const place t2 = cross(n, t1);
    const seen middle = project(m.on.middle, yaw);
    std::vector<point> flat;
    for (const point p : kit::get().get_Cutout(m.shape))
        flat.push_back({p.x * 1.3, p.y * 2 - 1});
    // A patch without a shape name gets a circle of 20 points, 18 degrees apart.
    for (int i = 0; m.shape.empty() && i < 20; ++i)
        flat.push_back({std::cos(pi * i / 10), std::sin(pi * i / 10)});
    std::vector<point> points;
    for (const point f : flat) {
        const double X = m.width * degree * f.x;
        const double Y = m.height * degree * f.y;
        const double r = std::max(std::hypot(X, Y), 1e-6);
        // Walks r radians from n over the unit ball, so the patch bends with the surface. With
        // width 30 and f = (1,0), r is 30 degrees and q = n * 0.866 + t1 * 0.5. The lower limit on
        // r avoids 0/0 at the centre.
        const place q = n * std::cos(r) + (t1 * X + t2 * Y) * (std::sin(r) / r);
        seen p = project({q.x * m.on.radii.x, q.y * m.on.radii.y, q.z * m.on.radii.z}, yaw);
        if (p.near < 0) {
            // Past the rim: push it out, the outline cuts it off.
            const seen rim = project(q, yaw);
            const double length = std::max(std::hypot(rim.x, rim.y), 1e-6);
            p.x *= 1.3 / length;
            p.y *= 1.3 / length;
        }
        points.push_back({middle.x + p.x, middle.y + p.y});
    }
    return smooth(points);
}

outline lay_Mark(const mark& m, double yaw) {
    if (m.is == mark::kind::patch)
        return lay_Patch(m, yaw);
    const seen a = project(m.spot.at(), yaw);
    if (m.is == mark::kind::blob)
        return outline::circle({a.x, a.y}, m.spot.r);
    const seen b = project(m.next.at(), yaw);
    const double r = m.spot.r * 1.3;
    // Also catches two equal ends, for which normal() has no direction to give.
    if (std::hypot(b.x - a.x, b.y - a.y) < r * 0.2) // seen end-on
        return {};
    const point n = normal({a.x, a.y}, {b.x, b.y});
    return lines({{a.x + n.x * r, a.y + n.y * r},
                  {b.x + n.x * r, b.y + n.y * r},
                  {b.x - n.x * r, b.y - n.y * r},
                  {a.x - n.x * r, a.y - n.y * r}});
}

/// A piece of the body's own colour: its line stops where it sinks into the body.
void draw_Seam(drawing& on, const shown_piece& p, const silhouette& host, rgb ink, double width) {
    std::vector<point> run;
    const auto end_Run = [&] {
        if (run.size() > 4)
            on.stroke(lines(run, false), ink, width);
        run.clear();
    };
    // Runs one step past the end, back to the first point, so the line closes. The modulo needs at
    // least one point; the constructor skips pieces that have none.
    for (std::size_t i = 0; i <= p.points.size(); ++i) {
        const point q = p.points[i % p.points.size()];
        // The host's value falls as a point goes deeper inside, so the line is kept outside and
        // down to 3 within. Runs of four points or fewer are dropped as specks.
        if (host(q.x, q.y) > -3)
            run.push_back(q);
        else
            end_Run();
    }
    end_Run();
}

rect get_Bounds(const std::vector<point>& points) {
    rect box;
    // Each point counts as a tiny square, so even a single point gives a box with some area.
    for (const point& p : points)
        box = box.joined({p.x - 0.01, p.y - 0.01, 0.02, 0.02});
    return box;
}

// Puts both outlines in one path, so that an even-odd fill cancels where they overlap and leaves
// only the differences.
outline join(outline a, const outline& b) {
    a.steps.insert(a.steps.end(), b.steps.begin(), b.steps.end());
    return a;
}

/// Crescents, the outline against itself moved: shade at the lower right, light at the upper left.
void draw_Light(drawing& on, const shown_piece& p, const palette& colours) {
    const rect box = get_Bounds(p.points);
    const double s = std::min(box.width, box.height) * 0.11 + 0.8;
    const outline whole = p.get_Outline();
    on.fill_Even_Odd(join(whole, p.get_Outline(-0.6 * s, -s)), paint(colours["shade"], 0.34));
    if (!p.from->grownFrom && p.from->edge != "fur")
        on.fill_Even_Odd(join(whole, p.get_Outline(0.35 * s, 0.5 * s)), paint(0xFFFFFF, 0.3));
}

/// Cut stone: a bevel from each edge to a smaller plateau, lit by the edge's direction.
void draw_Facets(drawing& on, const shown_piece& p, const palette& colours) {
    const rect box = get_Bounds(p.points);
    const point m = box.middle();
    std::vector<point> plateau;
    // The plateau is 60% of the size and sits slightly up and left. Its points match the outline's
    // one to one, which the bevel quads below depend on.
    for (const point& q : p.points)
        plateau.push_back({m.x + (q.x - m.x) * 0.6 - box.width * 0.03, m.y + (q.y - m.y) * 0.6 - box.height * 0.05});
    const std::size_t n = p.points.size();
    for (std::size_t j = 0; j < n; ++j) {
        const std::size_t i = (j + n - 1) % n;
        const point away = normal(p.points[i], p.points[j]);
        // Positive for edges facing up or left. A top edge, normal (0,-1), gives 0.85 and white at
        // about 0.38 opacity; a bottom edge gets the shade colour at the same strength.
        const double lit = -away.x * 0.5 - away.y * 0.85;
        on.fill(lines({p.points[i], p.points[j], plateau[j], plateau[i]}),
                paint(lit > 0 ? 0xFFFFFF : colours["shade"], std::abs(lit) * 0.45));
    }
}

void append(drawing& to, const drawing& what) {
    to.acts.insert(to.acts.end(), what.acts.begin(), what.acts.end());
}

} // namespace

// The views share one top and one foot, so the creature keeps its height when it turns. Wisps do
// not enlarge these boxes; they count only in drawn, which covers a view's box and its wisps
// together.
room get_Room(const creature& c) {
    room made;
    double top = 0, foot = 0;
    for (const view from : {view::front, view::left, view::back}) {
        const double yaw = get_Yaw(c, from);
        rect box, wisps;
        for (const auto& p : c.pieces) {
            rect& into = p->moves == joint::wisp ? wisps : box;
            into = into.joined(p->plate ? get_Bounds(lay_Cutout(*p->plate, yaw))
                                        : silhouette(p->solids, yaw, p->melting).get_Bounds());
        }
        made.drawn[static_cast<std::size_t>(from)] = wisps;
        // The axis of the creature is the middle.
        const double half = std::max(std::abs(box.x), std::abs(box.right()));
        made.views[static_cast<std::size_t>(from)] = {-half, 0, 2 * half, 0};
        top = std::min(top, box.y);
        foot = std::max(foot, box.bottom());
    }
    // Needs a second pass because top and foot are known only after the last view has been
    // measured.
    for (std::size_t i = 0; i < made.views.size(); ++i) {
        rect& box = made.views[i];
        box.y = top;
        box.height = foot - top;
        made.whole = made.whole.joined(box);
        made.drawn[i] = made.drawn[i].joined(box);
    }
    return made;
}

posed_view::posed_view(const creature& c, view from)
    : isSide(from == view::left), hovers(c.hovers()), sparkles(c.which == variant::shiny), box(get_Room(c).whole) {
    if (c.how.plan == "hopper") {
        hop = 6;
        wobble = 0.05;
    } else if (c.how.plan == "blob") {
        wobble = 0.09;
    }
    const double yaw = get_Yaw(c, from);
    std::vector<const piece*> order;
    for (const auto& p : c.pieces)
        order.push_back(p.get());
    // Far pieces come first, so nearer ones paint over them. The stable sort leaves pieces of
    // equal depth in the creature's own order.
    std::ranges::stable_sort(order, {}, [yaw](const piece* p) { return get_Depth(*p, yaw); });

    // Small ones need fewer corners to be round.
    const std::size_t stride = c.how.px < 80 ? 5 : 3;
    // Every piece is projected before any is painted, because a seam needs its host's silhouette
    // wherever the host falls in the order. grownFrom must name a piece of this same creature, or
    // at() throws.
    std::map<const piece*, shown_piece> shown;
    for (const piece* p : order)
        shown.emplace(p, look_At(*p, yaw, stride));

    // 1.4 px at 40 px height, 2.7 px at 150.
    const double px = std::max(c.how.px, 20.0);
    // Converts pixels to drawing units: at 40 px and a box height of 120, 1.38 px becomes 4.14
    // units.
    const double width = (0.9 + 0.012 * px) / px * box.height;
    const palette& colours = c.colours;
    const rgb ink = colours["ink"];
    for (const piece* p : order) {
        const shown_piece& s = shown.at(p);
        if (s.points.empty())
            continue;
        const seen pivot = project(p->pivot, yaw);
        layer l{{}, {}, {}, p->moves, p->side, {pivot.x, pivot.y}, p->pivot};
        const outline whole = s.get_Outline();
        if (c.how.isMega && p->fill == "accent")
            l.glow.stroke(whole, paint(mix(colours["glow"], 0xFFFFFF, 0.3), 0.7), width * 5.5);
        // The stroke is centred on the outline and the fill later hides its inner half, so one
        // full width shows outside.
        l.ink.stroke(whole, ink, width * 2);

        if (p->grownFrom && !shown.at(p->grownFrom).shape.empty())
            draw_Seam(l.paint, s, shown.at(p->grownFrom).shape, ink, width * 0.85);
        else
            l.paint.stroke(whole, ink, width * 0.85);
        // Fill, marks, inner side and light are confined to the outline by this clip. The matching
        // pop() must come before the over painters run, so that they may draw beyond the edge.
        l.paint.push({});
        l.paint.clip(whole);
        l.paint.fill(whole, colours[p->fill]);
        for (const mark& m : p->marks) {
            const outline patch = lay_Mark(m, yaw);
            if (!patch.steps.empty())
                l.paint.fill(patch, colours[m.fill]);
        }
        // The inside of ears and wings is seen from its own side only.
        if (!p->inner.empty() && p->plate && project(p->plate->facing, yaw).near > 0)
            l.paint.fill(smooth(lay_Cutout(*p->plate, yaw, 0.66, 0.06)), colours[p->inner]);
        if (p->edge == "facet")
            draw_Facets(l.paint, s, colours);
        else
            draw_Light(l.paint, s, colours);
        l.paint.pop();
        for (const auto& draw_Over : p->over)
            draw_Over(l.paint, yaw);
        layers.push_back(std::move(l));
    }
}

// One cycle is t from 0 to 1. The sines run a whole number of times in it, so the motion loops
// without a jump.
matrix posed_view::get_Motion(const layer& l, double t) const {
    const double a = std::sin(2 * pi * t);
    const double b = std::cos(2 * pi * t);
    // The absolute value gives a walker two upward bobs per cycle, one for each step; a hovering
    // creature sways up and down once.
    double dy = hovers ? 3 * a : -2.4 * std::abs(a);
    double turn = 0;
    switch (l.moves) {
    case joint::legA:
    case joint::legB: {
        const double f = l.moves == joint::legA ? 1 : -1;
        turn = isSide ? 21 * a * f : 0;
        // Legs replace the body's bob instead of adding to it. From the side, a leg is lifted
        // during the half cycle in which its turn grows: legA at t = 0, legB at t = 0.5. Otherwise
        // the legs rise in turn, peaking at 0.25 and 0.75.
        dy = isSide ? -3.5 * std::max(0.0, b * f) : -6.5 * std::max(0.0, a * f);
        break;
    }
    case joint::armA:
    case joint::armB:
        turn = isSide ? 17 * a * (l.moves == joint::armA ? 1 : -1) : 5 * a;
        break;
    case joint::tail:
        turn = 7 * std::sin(2 * pi * t - 1);
        break;
    case joint::wing:
        // Two beats per cycle. Outside the side view, l.side sets the direction for each wing.
        turn = 15 * std::sin(4 * pi * t) * (isSide ? 1 : l.side);
        break;
    case joint::head:
        dy += 0.9 * std::sin(4 * pi * t - 1);
        turn = 1.5 * a;
        break;
    case joint::wisp:
        // The phase comes from the unprojected pivot, so wisps at different places drift out of
        // step, and each keeps its timing in the other views.
        dy = 4 * std::sin(2 * pi * t + l.corner.x);
        turn = 14 * std::sin(2 * pi * t + l.corner.z);
        break;
    case joint::orbit:
        dy = 4 * std::sin(2 * pi * t + l.corner.x);
        break;
    case joint::body:
        break;
    }
    // A turn round the pivot, then the shift.
    const matrix back{1, 0, 0, 1, -l.pivot.x, -l.pivot.y};
    return back.inside(matrix::from_Pose(l.pivot.x, l.pivot.y + dy, 1, 1, turn));
}

matrix posed_view::get_Gait(double phase) const {
    // Two hops per cycle, matching the two bobs of the walk.
    const double u = std::fmod(2 * phase, 1);
    // Long on the way up, flat when it comes down.
    const double tall = 1 + wobble * std::sin(2 * pi * u);
    // Width shrinks by the square root of the height, as if depth shrank equally and volume stayed
    // the same. With wobble 0.09 at u = 0.25, the height is 1.09 and the width about 0.96.
    return {1 / std::sqrt(tall), 0, 0, tall, 0, -hop * std::sin(pi * u)};
}

drawing posed_view::draw(double phase) const {
    drawing all;
    all.push(get_Gait(phase));
    // One pass over the layers for a single part. Depth order holds within a pass, while the order
    // of the passes puts all glow below all ink, and all ink below all paint.
    const auto add_All = [&](drawing layer::*part) {
        for (const layer& l : layers) {
            if ((l.*part).acts.empty())
                continue;
            all.push(get_Motion(l, phase));
            append(all, l.*part);
            all.pop();
        }
    };
    // All ink first: together it gives one strong silhouette.
    add_All(&layer::glow);
    add_All(&layer::ink);
    add_All(&layer::paint);
    all.pop();
    // Drawn after the gait is popped, so the stars stay in place against the box while the
    // creature moves.
    if (sparkles) {
        struct star {
            // u and v are fractions of the box's width and height; r is a fraction of its height.
            double u, v, r;
        };
        constexpr star stars[] = {{0.02, 0.2, 0.09}, {0.95, 0.08, 0.07}, {0.99, 0.62, 0.09}, {0.1, 0.78, 0.06}};
        for (int i = 0; i < 4; ++i) {
            // The size swings between half and full, and each star is a quarter cycle apart from
            // the next.
            const double r = stars[i].r * box.height * (0.75 + 0.25 * std::cos(2 * pi * (phase + i / 4.0)));
            const point at{box.x + box.width * stars[i].u, box.y + box.height * stars[i].v};
            std::vector<point> points;
            for (int k = 0; k < 8; ++k) {
                // Eight corners alternate between full and 0.3 reach, which makes four points, the
                // first straight up.
                const double reach = r * (k % 2 ? 0.3 : 1);
                points.push_back({at.x + std::sin(pi * k / 4) * reach, at.y - std::cos(pi * k / 4) * reach});
            }
            all.fill(lines(points), 0xFFFBE0);
            all.stroke(lines(points), 0xE8A020, 1.2);
        }
    }
    return all;
}

} // namespace painting
