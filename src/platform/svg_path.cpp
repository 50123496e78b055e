/*
 * Turns the text of a path into steps of an outline. add_Path makes a fresh path_reader, whose
 * loop picks up a command letter and has read_Step read the numbers for one step and add it. The
 * steps share the current place, the start of the part being drawn and the last control point,
 * which later relative or smooth commands build on. Quadratic bends and arcs are both turned into
 * cubic curves. Reading stops at the first fault, and the steps before it stay in the outline.
 */
#include "platform/drawing.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <numbers>

namespace {

/// Reads a path as vector drawings write it: letters for steps, capitals for places, small letters for distances.
class path_reader {
public:
    explicit path_reader(std::string_view written) : left(written) {}

    bool read(outline& into) {
        while (skip_Blanks(), !left.empty()) {
            if (std::isalpha(static_cast<unsigned char>(left.front()))) {
                command = left.front();
                // Without a new letter the last command goes on, so "L1 1 2 2" gives two lines.
                // Numbers after z must be refused: z reads none, so the loop would never get past
                // them.
                left.remove_prefix(1);
            } else if (command == 0 || command == 'z' || command == 'Z') {
                return false;
            }
            if (!read_Step(into))
                return false;
            // Further pairs after a move are lines.
            if (command == 'M')
                command = 'L';
            else if (command == 'm')
                command = 'l';
        }
        return true;
    }

private:
    void skip_Blanks() {
        while (!left.empty() && (std::isspace(static_cast<unsigned char>(left.front())) || left.front() == ','))
            left.remove_prefix(1);
    }

    bool read_Number(double& number) {
        skip_Blanks();
        if (left.starts_with('+'))
            left.remove_prefix(1);
        // from_chars stops where the number ends, so "10-5" gives 10 and then -5 with no blank
        // between. It takes no leading plus, hence the step above.
        const auto [end, error] = std::from_chars(left.data(), left.data() + left.size(), number);
        if (error != std::errc())
            return false;
        left.remove_prefix(static_cast<std::size_t>(end - left.data()));
        return true;
    }

    /// The flags of an arc may be written without a blank between them.
    bool read_Flag(bool& flag) {
        // read_Number won't do here: in "0110" it would take all four digits, where two flags and
        // the number 10 are meant.
        skip_Blanks();
        if (left.empty() || (left.front() != '0' && left.front() != '1'))
            return false;
        flag = left.front() == '1';
        left.remove_prefix(1);
        return true;
    }

    bool read_Point(point& p) {
        if (!read_Number(p.x) || !read_Number(p.y))
            return false;
        // The current place moves only once a step is complete, so all points of a small c count
        // from its start: from 20,20 "c0 5 10 5 10 0" gives 20,25, 30,25 and 30,20.
        if (std::islower(static_cast<unsigned char>(command)))
            p = {p.x + at.x, p.y + at.y};
        return true;
    }

    void curve(outline& into, point control1, point control2, point to) {
        into.curve(control1, control2, to);
        lastControl = control2;
        at = to;
    }

    void bend(outline& into, point control, point to) {
        // A quadratic bend is the same as a cubic one whose controls lie two thirds of the way
        // from each end to its control. From 0,0 by 3,6 to 6,0 they are 2,4 and 4,4.
        const point first{at.x + (control.x - at.x) * 2 / 3, at.y + (control.y - at.y) * 2 / 3};
        const point second{to.x + (control.x - to.x) * 2 / 3, to.y + (control.y - to.y) * 2 / 3};
        curve(into, first, second, to);
        // Must come after curve, which stores the cubic control; a following T has to mirror the
        // quadratic one.
        lastControl = control;
    }

    // Reflects the last control through the current place: 8,4 seen from 10,0 becomes 12,-4.
    point mirrored() const { return {2 * at.x - lastControl.x, 2 * at.y - lastControl.y}; }

    bool read_Step(outline& into) {
        const char kind = static_cast<char>(std::toupper(static_cast<unsigned char>(command)));
        // Read before previous is overwritten. Lines and moves leave an old lastControl behind,
        // and arcs store one too, so S and T may mirror it only after a curve of their own kind.
        const bool followsCurve = previous == 'C' || previous == 'S';
        const bool followsBend = previous == 'Q' || previous == 'T';
        previous = kind;
        point to, control1, control2;
        switch (kind) {
        case 'M':
            if (!read_Point(to))
                return false;
            into.move(to.x, to.y);
            at = start = to;
            return true;
        case 'L':
            if (!read_Point(to))
                return false;
            break;
        case 'H':
        case 'V': {
            double number = 0;
            if (!read_Number(number))
                return false;
            const bool near = std::islower(static_cast<unsigned char>(command));
            to = kind == 'H' ? point{near ? at.x + number : number, at.y} : point{at.x, near ? at.y + number : number};
            break;
        }
        case 'C':
            if (!read_Point(control1) || !read_Point(control2) || !read_Point(to))
                return false;
            curve(into, control1, control2, to);
            return true;
        case 'S':
            control1 = followsCurve ? mirrored() : at;
            if (!read_Point(control2) || !read_Point(to))
                return false;
            curve(into, control1, control2, to);
            return true;
        case 'Q':
            if (!read_Point(control1) || !read_Point(to))
                return false;
            bend(into, control1, to);
            return true;
        case 'T':
            control1 = followsBend ? mirrored() : at;
            if (!read_Point(to))
                return false;
            bend(into, control1, to);
            return true;
        case 'A': {
            double radiusX = 0, radiusY = 0, turn = 0;
            bool large = false, sweep = false;
            if (!read_Number(radiusX) || !read_Number(radiusY) || !read_Number(turn) || !read_Flag(large) ||
                !read_Flag(sweep) || !read_Point(to))
                return false;
            arc(into, std::abs(radiusX), std::abs(radiusY), turn * std::numbers::pi / 180, large, sweep, to);
            return true;
        }
        case 'Z':
            into.close();
            // A relative step after z counts from the start of the closed part, not from where the
            // pen was.
            at = start;
            return true;
        default:
            return false;
        }
        into.line(to.x, to.y);
        at = to;
        return true;
    }

    /// Finds the middle of the ellipse that both ends lie on, and follows it in steps of at most a quarter.
    void arc(outline& into, double rx, double ry, double turn, bool large, bool sweep, point to) {
        // A zero radius or equal ends would lead to divisions by zero below, so a straight line is
        // drawn.
        if (rx == 0 || ry == 0 || (at.x == to.x && at.y == to.y)) {
            into.line(to.x, to.y);
            at = to;
            return;
        }
        const double cosine = std::cos(turn), sine = std::sin(turn);
        const double dx = (at.x - to.x) / 2, dy = (at.y - to.y) / 2;
        // Half the way between the ends, turned into the axes of the ellipse. The start is at x, y
        // and the end at -x, -y, with their midpoint as origin.
        const double x = cosine * dx + sine * dy, y = -sine * dx + cosine * dy;
        // Radii too short to reach both ends grow by one factor: radius 5 with ends 20 apart gives
        // 2, so the radius becomes 10.
        const double tooSmall = std::sqrt(x * x / (rx * rx) + y * y / (ry * ry));
        if (tooSmall > 1) {
            rx *= tooSmall;
            ry *= tooSmall;
        }
        const double under = rx * rx * y * y + ry * ry * x * x;
        // Two ellipses fit both ends, and the flags choose the middle through the sign. Rounding
        // can take the value just below zero when the radii have been grown, hence the max.
        const double root = std::sqrt(std::max(0.0, rx * rx * ry * ry / under - 1)) * (large == sweep ? -1 : 1);
        const double cx = root * rx * y / ry, cy = -root * ry * x / rx;
        const point middle{cosine * cx - sine * cy + (at.x + to.x) / 2, sine * cx + cosine * cy + (at.y + to.y) / 2};
        double from = std::atan2((y - cy) / ry, (x - cx) / rx);
        double span = std::atan2((-y - cy) / ry, (-x - cx) / rx) - from;
        // The sign of the span must match the sweep: from 170 to -170 degrees is -340, which
        // becomes 20 when sweep is set.
        if (sweep && span < 0)
            span += 2 * std::numbers::pi;
        if (!sweep && span > 0)
            span -= 2 * std::numbers::pi;

        // The small deduction keeps a quarter turn with a rounding error from being split in two.
        // At least one part is needed, as the span is divided by it.
        const int parts = std::max(1, static_cast<int>(std::ceil(std::abs(span) / (std::numbers::pi / 2) - 1e-9)));
        const double part = span / parts;
        // Length of the control arms on a unit circle, about 0.552 for a quarter. It is negative
        // for a backward span, which turns the arms round as well.
        const double reach = 4.0 / 3 * std::tan(part / 4);
        const auto place = [&](double u, double v) {
            return point{middle.x + cosine * rx * u - sine * ry * v, middle.y + sine * rx * u + cosine * ry * v};
        };
        for (int i = 0; i < parts; ++i, from += part) {
            const double next = from + part;
            const point control1 =
                place(std::cos(from) - reach * std::sin(from), std::sin(from) + reach * std::cos(from));
            const point control2 =
                place(std::cos(next) + reach * std::sin(next), std::sin(next) - reach * std::cos(next));
            // The last part ends at the given point itself, so rounding leaves no gap before the
            // next step.
            curve(into, control1, control2, i == parts - 1 ? to : place(std::cos(next), std::sin(next)));
        }
    }

    std::string_view left;
    char command = 0;
    char previous = 0;
    point at;
    point start;
    point lastControl;
};

} // namespace

bool outline::add_Path(std::string_view written) {
    return path_reader(written).read(*this);
}
