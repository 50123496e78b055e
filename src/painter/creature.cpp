#include "painter/creature.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

namespace painting {

namespace {

constexpr double pi = std::numbers::pi;
constexpr double degree = pi / 180;

std::vector<double> read_Numbers(const std::string& text) {
    std::vector<double> numbers;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');)
        numbers.push_back(std::stod(part));
    return numbers;
}

/// Pieces of a catalogue entry, parted by " ; " or " + ".
std::vector<std::string> split_At(std::string_view text, std::string_view between) {
    std::vector<std::string> pieces;
    for (;;) {
        const auto at = text.find(between);
        pieces.emplace_back(text.substr(0, at));
        if (at == std::string_view::npos)
            return pieces;
        text = text.substr(at + between.size());
    }
}

/// Solids from text in units of R round a place; `side` -1 mirrors them, k grows them from their root.
std::vector<solid> read_Solids(const std::string& text, place from, double R, int side = 1, double k = 1,
                               place root = {}) {
    std::vector<solid> out;
    for (const std::string& one : split_At(text, " + ")) {
        const std::vector<std::string> words = split_Words(one);
        const auto put = [&](const std::vector<double>& p) {
            const place grown = root + (place{p[0], p[1], p[2]} + root * -1) * k;
            return from + place{grown.x * R * side, grown.y * R, grown.z * R};
        };
        if (words[0] == "tube") {
            std::vector<knot> knots;
            for (std::size_t i = 1; i < words.size(); ++i) {
                const std::vector<double> p = read_Numbers(words[i]);
                const place at = put(p);
                knots.push_back({at.x, at.y, at.z, p[3] * R * k});
            }
            out.push_back(tube(knots));
        } else {
            const std::vector<double> r = read_Numbers(words[2]);
            const double f = R * k;
            if (words[0] == "drum") {
                out.push_back(drum(put(read_Numbers(words[1])), r[0] * f, r[1] * f, r[2] * f, r[3] * f));
                continue;
            }
            out.push_back(r.size() == 1 ? ball(put(read_Numbers(words[1])), r[0] * f)
                                        : ball(put(read_Numbers(words[1])), r[0] * f, r[1] * f, r[2] * f));
        }
    }
    return out;
}

mark patch(const std::string& fill, const solid& on, double azimuth, double elevation, double width, double height) {
    mark m;
    m.fill = fill;
    m.on = on;
    m.azimuth = azimuth;
    m.elevation = elevation;
    m.width = width;
    m.height = height;
    return m;
}

mark blob(const std::string& fill, knot spot) {
    mark m;
    m.is = mark::kind::blob;
    m.fill = fill;
    m.spot = spot;
    return m;
}

} // namespace

creature::creature(const design& row, variant kind) : how(row), which(kind), colours(get_Palette(row, kind)) {
    const auto stage = static_cast<std::size_t>(std::clamp(how.stage, 1, 3) - 1);
    const auto digit = [this](std::size_t i) { return how.build.size() > i ? 1 + (how.build[i] - '5') * 0.1 : 1; };
    girth = digit(0);
    head = digit(1) * std::array{1.25, 1.0, 0.9}[stage];
    limb = digit(2) * std::array{0.72, 1.0, 1.12}[stage];
    eyeSize = std::array{1.25, 1.1, 1.0}[stage];
    grown = std::array{0.8, 1.0, 1.2}[stage] * (how.isMega ? 1.35 : 1);
    for (const char* word : {"fur", "wool", "facet"}) {
        if (edge.empty() && has(word))
            edge = word;
    }
    build_Plan(*this, how.plan);
    for (const auto& [limb, end] : limbEnds) {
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
        return kit::get().find("parts", word.substr(0, word.find_first_of("+-"))).starts_with('G');
    });
}

piece& creature::add(joint on, std::vector<solid> solids) {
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
    frames['H'] = {eyeBall.middle, unitOfHead};
    const auto [y0, z0, y1, z1, r, count, lean] = row;
    for (int i = 0; i < count; ++i) {
        const double part = i / (count - 1);
        spine.push_back({{0, y0 + (y1 - y0) * part, z0 + (z1 - z0) * part},
                         lean,
                         r * (0.65 + 0.5 * std::sin(pi * (i + 0.6) / count))});
    }
}

void creature::set_Face(const solid& skull, double radius) {
    eyeBall = skull;
    unitOfHead = radius;
    mouthBall = skull;
    const std::string kind = kit::get().pick("muzzles", how.face);
    hasMuzzle = !kind.empty();
    if (!hasMuzzle)
        return;
    muzzle = read_Solids(kit::get().find("muzzles", kind), skull.middle, radius);
    const solid& first = muzzle.front();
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

// --- parts -----------------------------------------------------------------------------------------------------------

void creature::put_Parts() {
    for (const std::string& word : how.parts) {
        const std::string name = word.substr(0, word.find_first_of("+-"));
        const std::string& entry = kit::get().find("parts", name);
        if (entry.empty())
            continue;
        // What is larger or smaller than usual grows from where it is rooted.
        place root;
        bool hasRoot = false;
        for (const std::string& w : split_Words(entry)) {
            if (w.find(',') != std::string::npos) {
                const std::vector<double> p = read_Numbers(w);
                root = {p[0], p[1], p[2]};
                hasRoot = true;
                break;
            }
        }
        const double k =
            grown * std::pow(1.3, std::ranges::count(word, '+')) * std::pow(0.75, std::ranges::count(word, '-'));
        for (const std::string& one : split_At(entry, " ; "))
            put_Part(one, hasRoot ? &root : nullptr, k);
    }
}

void creature::put_Part(std::string_view entry, const place* root, double k) {
    const std::vector<std::string> words = split_Words(entry);
    const std::string& anchor = words[0];
    const std::string fill = words[1].substr(0, words[1].find('/'));
    const std::string inner = words[1].find('/') == std::string::npos ? "" : words[1].substr(words[1].find('/') + 1);
    const std::string& kind = words[2];
    const place from = root ? *root : place{};

    if (anchor == "S") {
        const double length = std::stod(words[3]);
        const double width = std::stod(words[4]);
        for (const thorn& t : spine) {
            const double r = k * t.size;
            add_Plate(joint::body, t.at, place{0, r * length, t.lean * r * length}, r * width, kind, fill, inner,
                      {1, 0, 0.3});
        }
        return;
    }
    if (anchor[0] == 'R') {
        const int count = std::stoi(anchor.substr(1));
        const double start = std::stod(words[3]), length = std::stod(words[4]), width = std::stod(words[5]);
        for (int i = 0; i < count; ++i) {
            const double x = std::sin(2 * pi * i / count);
            const double y = std::cos(2 * pi * i / count);
            const place base =
                eyeBall.middle + place{x * start * eyeBall.radii.x, y * start * eyeBall.radii.y, -unitOfHead * 0.1};
            const place along{x * unitOfHead * length * k, y * unitOfHead * length * k, -unitOfHead * 0.15};
            piece& p = add_Plate(joint::head, base, along, unitOfHead * width * k, kind, fill, inner, {0, 0, 1}, -1);
            p.side = 0;
            p.bias = -unitOfHead * 0.8;
        }
        return;
    }
    const bool isCarried = anchor[0] == 'G';
    const bool isHeld = isCarried && hand;
    const frame& shoulders = frames['W'];
    const frame f =
        isHeld ? frame{handEnd.at() + place{handEnd.r * 0.5, 0, 0}, std::max(unitOfHead * 0.9, handEnd.r * 1.5)}
        // Who has no hands wears it at the side.
        : isCarried ? frame{shoulders.at + place{shoulders.unit * 0.95, 0, 0}, unitOfHead * 0.8}
                    : frames[anchor[0]];
    const piece* host = anchor[0] == 'H' ? headPiece : body;
    const joint on = isHeld             ? hand->moves
                     : anchor[0] == 'H' ? joint::head
                     : anchor[0] == 'W' ? joint::wing
                     : anchor[0] == 'T' ? joint::tail
                                        : joint::body;
    // Shells ride on the body, hats and fringes on the head: in every view they lie over it. What is worn before the
    // face or held in the hand only comes nearer.
    const bool isOver = anchor.ends_with('^') || (anchor[0] == 'B' && headPiece != body);
    // Where the face is on the body, a ruff can only lie behind it.
    const bool isCollar = anchor == "N1" && headPiece == body;
    const double nearer = isHeld ? 7 : anchor.ends_with('!') ? 10 : isCollar ? -f.unit : 0;
    const auto place_It = [&](piece& p) {
        p.rider = isOver ? host : nullptr;
        p.bias = nearer;
        if (isHeld)
            p.pivot = hand->pivot;
    };
    const bool isPair = anchor[1] == '2';
    for (const int m : {-1, 1}) {
        if (!isPair && m < 0)
            continue;
        const int side = isPair ? m : 0;
        if (!kit::get().get_Cutout(kind).empty()) {
            const std::vector<double> b = read_Numbers(words[3]), v = read_Numbers(words[4]);
            const double width = std::stod(words[5]);
            place facing = anchor[0] == 'H'   ? place{0.5, 0, 0.87}
                           : anchor[0] == 'W' ? place{0, 0.2, 1}
                                              : place{1, 0, 0.3};
            if (words.size() > 6) {
                const std::vector<double> n = read_Numbers(words[6]);
                facing = {n[0], n[1], n[2]};
            }
            const place grownBase = from + (place{b[0], b[1], b[2]} + from * -1) * k;
            const place base = f.at + place{grownBase.x * m, grownBase.y, grownBase.z} * f.unit;
            const place along = place{v[0] * m, v[1], v[2]} * (f.unit * k);
            place_It(add_Plate(on, base, along, width * f.unit * k, kind, fill, inner,
                               {facing.x * m, facing.y, facing.z}, side));
            continue;
        }
        const bool hasEdge = kind == "fur" || kind == "wool" || kind == "facet";
        std::string solids;
        for (std::size_t i = hasEdge ? 3 : 2; i < words.size(); ++i)
            solids += (solids.empty() ? "" : " ") + words[i];
        piece& p = add(on, read_Solids(solids, f.at, f.unit, m, k, from));
        p.fill = fill;
        p.edge = hasEdge ? kind : "";
        p.melting = f.unit * 0.15;
        p.grownFrom = fill == "main" ? host : nullptr;
        p.side = side;
        place_It(p);
        if (!inner.empty()) {
            // Dots on caps and shells.
            const solid dotted = p.solids.front();
            for (int i = 0; i < 9; ++i)
                p.marks.push_back(patch(inner, dotted, i * 137, 74 - i * 9, 15 - i % 3 * 3, 13 - i % 3 * 3));
        }
    }
}

// --- pattern ---------------------------------------------------------------------------------------------------------

void creature::put_Pattern() {
    std::vector<mark>& onBody = body->marks;
    std::vector<mark>& onHead = headPiece->marks;
    std::vector<std::pair<piece*, std::vector<knot>>> tails;
    for (const auto& p : pieces) {
        if (p->moves == joint::tail && !p->solids.empty() && p->solids.front().is == solid::kind::tube)
            tails.emplace_back(p.get(), p->solids.front().knots);
    }
    if (hasMuzzle)
        onHead.push_back(patch("soft", mouthBall, 0, -12, 78, 64));
    const auto belly_Patch = [this](const std::string& fill) {
        return patch(fill, trunk, belly[0], belly[1], belly[2], belly[3]);
    };
    for (const std::string& written : how.pattern) {
        const bool isAccent = written.ends_with('*');
        const std::string w = isAccent ? written.substr(0, written.size() - 1) : written;
        const std::string dark = isAccent ? "accent" : "dark";
        const std::string soft = isAccent ? "accent" : "soft";
        const std::string& simple = kit::get().find("patterns", w);
        if (!simple.empty()) {
            const std::vector<std::string> words = split_Words(simple);
            std::vector<mark>& marks = words[0] == "T" ? onBody : onHead;
            marks.insert(marks.begin(),
                         patch(isAccent ? "accent" : words[1], words[0] == "T" ? trunk : eyeBall, std::stod(words[2]),
                               std::stod(words[3]), std::stod(words[4]), std::stod(words[5])));
        } else if (w == "belly") {
            onBody.insert(onBody.begin(), belly_Patch(soft));
        } else if (w == "plates") {
            std::vector<mark> ribs{belly_Patch(soft)};
            for (int e = -70; e < 50; e += 17)
                ribs.push_back(patch("dark", trunk, 0, e, belly[2], 1.6));
            onBody.insert(onBody.begin(), ribs.begin(), ribs.end());
        } else if (w == "cheeks") {
            for (const int s : {-1, 1})
                onHead.push_back(patch("accent", eyeBall, s * 56, -16, 13, 10));
        } else if (w == "stripes") {
            for (const int s : {-1, 1}) {
                for (int i = -2; i < 3; ++i)
                    onBody.push_back(patch(dark, trunk, s * (90 + i * 24), 42, 6, 36));
            }
            for (const int i : {-1, 0, 1})
                onHead.push_back(patch(dark, eyeBall, i * 26, 70, 6, 24));
        } else if (w == "spots") {
            for (int i = 0; i < 14; ++i)
                onBody.push_back(patch(dark, trunk, i * 137.5, 62 - i * 6, 8 + i % 3 * 4, 8 + i % 3 * 3));
            for (int i = 0; i < 5; ++i)
                onHead.push_back(patch(dark, eyeBall, i * 76 - 20, 58 - i * 9, 13 - i % 3 * 2, 12 - i % 3 * 2));
        } else if (w == "bubbles") {
            for (int i = 0; i < 7; ++i) {
                const double azimuth = i * 51 - 150, elevation = 40 - i * 29 % 80, r = 9 - i % 3 * 2;
                onBody.push_back(patch("light", trunk, azimuth, elevation, r + 3, r + 3));
                onBody.push_back(patch("main", trunk, azimuth + 1, elevation - 2, r, r));
            }
        } else if (w == "socks") {
            for (const auto& [p, end] : limbEnds)
                p->marks.push_back(blob(dark, {end.x, end.y - 1, end.z + 2, end.r * 2.1}));
        } else if (w == "gloves" || w == "boots") {
            put_On_Limbs(w == "boots", isAccent ? "deep" : "accent");
        } else if (w[0] == '@') {
            // A sign on the chest or flank.
            mark sign = patch(isAccent ? "accent" : "light", trunk, belly[0], belly[1] + 18, 26, 26);
            sign.shape = w.substr(1);
            if (belly[1] < -60) {
                sign.azimuth = 78;
                sign.elevation = 12;
            }
            onBody.push_back(sign);
        } else if (w == "tips") {
            for (const auto& [p, t] : tails) {
                const double thick = std::ranges::max(t, {}, &knot::r).r;
                p->marks.push_back(blob(soft, {t.back().x, t.back().y, t.back().z, thick * 1.7}));
            }
        } else if (w == "bands") {
            for (const auto& [p, t] : ringed.empty() ? tails : ringed) {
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
        if (isArm == isFeet)
            continue;
        const double r = end.r * (isFeet ? 1.45 : 1.75);
        piece& worn = add(limb->moves, {ball({end.x, std::max(end.y, r * 0.75), end.z + (isFeet ? r * 0.5 : r * 0.2)},
                                             r, r * (isFeet ? 0.85 : 1), r * (isFeet ? 1.5 : 1))});
        worn.fill = fill;
        worn.side = limb->side;
        worn.pivot = limb->pivot;
        worn.bias = limb->bias + 5;
    }
}

void creature::put_Variant() {
    if (how.isMega) {
        // A broken halo floats behind the head, and light runs over the flanks.
        for (int i = 0; i < 5; ++i) {
            const double R = unitOfHead * 1.1;
            const double x = std::sin((i * 36 - 72) * degree);
            const double y = std::cos((i * 36 - 72) * degree);
            add_Plate(joint::orbit, eyeBall.middle + place{x * R * 1.7, y * R * 1.7, -R * 0.5},
                      {x * R * 1.1, y * R * 1.1, 0}, R * (0.7 - i % 2 * 0.2), "shard", "glow", "", {0, 0, 1});
        }
        for (const int m : {-1, 1}) {
            for (const int i : {-1, 0, 1})
                body->marks.push_back(patch("glow", trunk, m * (90 + i * 26), 30, 4, 30));
        }
        const place root{0.8, 0.3, -0.1};
        put_Part("W2 accent/glow blade .8,.3,-.1 1.5,1.2,-.9 .8", &root, grown);
    }
    if (which == variant::shadow || how.charge != 0) {
        // Wisps rise round the body and sway.
        const frame& back = frames['B'];
        for (int i = 0; i < 6; ++i) {
            const double a = std::sin(1.7 + i * 0.58);
            const double b = std::cos(1.7 + i * 0.58);
            const double R = back.unit;
            add_Plate(joint::wisp, back.at + place{a * R * 1.4, i % 3 * R * 0.3, b * R * 1.3},
                      {a * R * 0.6, R * (1.3 + i % 2 * 0.5), 0}, R * 0.75, "wisp", "accent", i % 2 ? "eye" : "",
                      {0, 0, 1});
        }
    }
}

// --- face ------------------------------------------------------------------------------------------------------------

void creature::put_Face() {
    const std::vector<std::string>& w = how.face;
    const auto says = [&w](std::string_view word) { return std::ranges::find(w, word) != w.end(); };
    const std::string beak = kit::get().pick("beaks", w);
    const bool isOne = says("one");
    const double azimuth = isOne ? 0 : 30 + 9 * (says("wide") || beak == "trunk") - 8 * says("close");
    const double elevation = 4 + 14 * says("high") - 12 * says("low") + 9 * !beak.empty() + 5 * (beak == "trunk");
    const std::string kind = which == variant::shadow ? "glow" : kit::get().pick("eyes", w, "bead");
    const double size = eyeSize * (isOne ? 1.5 : 1) * unitOfHead * 0.034;
    if (beak.empty()) {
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
        if (isOne && s < 0)
            continue;
        const std::string look = s < 0 && says("wink") ? "happy" : kind;
        headPiece->over.emplace_back(
            [=, this](drawing& on, double yaw) { draw_Eye(on, yaw, look, s, azimuth, elevation, size); });
    }
    if (beak.empty())
        return;
    piece& p = add(joint::head, read_Solids(kit::get().find("beaks", beak), eyeBall.middle, unitOfHead));
    p.bias = 4;
    if (beak == "trunk") {
        p.grownFrom = headPiece;
    } else {
        p.fill = "accent";
        const double R = unitOfHead;
        const solid lower = ball(eyeBall.middle + place{0, -0.3 * R, R}, R * 0.62, R * 0.3, R * 1.1);
        p.marks.push_back(patch("deep", lower, 0, -88, 80, 80));
    }
}

void creature::draw_Eye(drawing& on, double yaw, const std::string& kind, int s, double azimuth, double elevation,
                        double size) const {
    const place w = way(s * azimuth, elevation);
    const place r = eyeBall.radii;
    const double facing = project(unit({w.x / r.x, w.y / r.y, w.z / r.z}), yaw).near;
    if (facing < 0.1)
        return;
    // It narrows as it turns away, and the far eye stays inside the outline.
    const seen at = project(on_Ball(eyeBall, s * azimuth, elevation, std::min(1.0, 0.8 + 0.28 * facing)), yaw);
    const double narrow = std::clamp(facing * 1.2, 0.55, 1.0);
    on.push({narrow * size * s, 0, 0, size, at.x, at.y});
    const auto colour = [this](char key) -> rgb {
        return key == 'i'   ? mix(colours["eye"], 0xFFFFFF, 0.12)
               : key == 'm' ? colours["main"]
               : key == 'w' ? 0xFFFFFF
                            : colours["ink"];
    };
    for (const kit::eye_shape& shape : kit::get().get_Eye(kind)) {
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
    double width = hasMuzzle ? 46 : isWide ? 25 : 16;
    double height = hasMuzzle ? -28 : isWide ? -27 : -26;
    double k = !hasMuzzle && isWide ? 0.7 : 1;
    if (std::ranges::find(how.face, "jaw") != how.face.end()) {
        width = 50;
        height = -14;
        k = 1.7;
    } else if (hasMuzzle) {
        const seen nose = project(on_Ball(F, 0, 30), yaw);
        if (nose.near > F.middle.z * std::cos(yaw) - 2)
            on.fill(outline::ellipse({nose.x, nose.y}, R * (0.1 + 0.1 * std::abs(std::cos(yaw))), R * 0.14), ink);
    }
    // Only what faces the viewer is drawn.
    const auto curve = [&](auto bend) {
        std::vector<point> points;
        for (int i = 0; i <= 12; ++i) {
            const double t = i / 6.0 - 1;
            if (project(way(t * width, height), yaw).near <= 0.05)
                continue;
            const seen p = project(on_Ball(F, t * width, height + bend(t) * k), yaw);
            points.push_back({p.x, p.y});
        }
        return points;
    };
    const auto upper = [&kind](double t) {
        return kind == "cat"     ? 8 - 13 * std::abs(std::sin(t * pi))
               : kind == "frown" ? -13 * t * t
               : kind == "flat"  ? 0
               : kind == "open"  ? 9 * t * t
               : kind == "grin"  ? 11 * t * t
               : kind == "oh"    ? 16 - 16 * t * t
                                 : 15 * t * t;
    };
    if (kind == "none")
        return;
    const std::vector<point> top = curve(upper);
    if (top.size() < 3)
        return;
    if (isWide || kind == "oh") {
        const std::vector<point> low = curve([&kind](double t) {
            return kind == "open" ? -27 + 36 * t * t : kind == "grin" ? -15 + 26 * t * t : -20 + 20 * t * t;
        });
        std::vector<point> round = top;
        round.insert(round.end(), low.rbegin(), low.rend());
        on.fill(lines(round), kind == "grin" ? 0xFFFFFF : 0x8A2440);
        on.stroke(lines(round), ink, R * 0.08);
        if (kind == "open" && top.size() > 8) {
            std::vector<point> tongue;
            for (std::size_t i = 4; i + 4 < top.size(); ++i)
                tongue.push_back({low[i].x, top[i].y * 0.3 + low[i].y * 0.7});
            for (std::size_t i = top.size() - 4; i-- > 4;)
                tongue.push_back(low[i]);
            on.fill(lines(tongue), 0xF08A8A);
        }
        if (kind == "grin") {
            for (std::size_t i = 2; i + 2 < top.size(); i += 2)
                on.stroke(lines({top[i], low[i]}, false), ink, R * 0.045);
        }
        return;
    }
    on.stroke(lines(top, false), ink, R * 0.085);
    if (kind == "buck" || kind == "blep") {
        // Two front teeth, or the tip of a tongue.
        const bool isTongue = kind == "blep";
        const point at = top[top.size() / 2];
        const outline shown = outline::box({at.x - R * 0.13, at.y - R * 0.02, R * 0.26, R * (isTongue ? 0.28 : 0.23)},
                                           R * (isTongue ? 0.12 : 0.04));
        on.fill(shown, isTongue ? 0xF07A8A : 0xFFFFFF);
        on.stroke(shown, ink, R * 0.05);
        on.stroke(lines({{at.x, at.y}, {at.x, at.y + R * 0.18}}, false), ink, R * 0.035);
        return;
    }
    if (kind == "fang") {
        for (const point p : {top[2], top[top.size() - 3]}) {
            const outline tooth = lines({{p.x - R * 0.09, p.y}, {p.x, p.y + R * 0.24}, {p.x + R * 0.09, p.y}}, false);
            on.fill(tooth, 0xFFFFFF);
            on.stroke(tooth, ink, R * 0.05);
        }
    }
}

} // namespace painting
