#include "painter/creature.h"
#include "painter/part_words.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

namespace painting {

namespace {
constexpr double pi = std::numbers::pi;
} // namespace

std::vector<double> read_Numbers(const std::string& text) {
    std::vector<double> numbers;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');)
        numbers.push_back(std::stod(part));
    return numbers;
}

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

std::vector<solid> read_Solids(const std::string& text, place from, double R, int side, double k, place root) {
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
                p.marks.push_back(make_Patch(inner, dotted, i * 137, 74 - i * 9, 15 - i % 3 * 3, 13 - i % 3 * 3));
        }
    }
}

} // namespace painting
