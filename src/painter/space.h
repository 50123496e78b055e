#pragma once

#include "platform/drawing.h"

#include <vector>

/// The room in which a creature is built: x to its left hand, y up from the ground, z to where it looks, about 100
/// units high. No view is drawn by itself; each is the same creature turned and seen from a little above.
namespace painting {

struct place {
    double x = 0;
    double y = 0;
    double z = 0;
};

place operator+(place a, place b);
place operator*(place a, double k);
place cross(place a, place b);
place unit(place a);
double size(place a);
/// A direction: degrees to the left hand and upwards.
place way(double azimuth, double elevation);

/// A place as the viewer sees it; `near` grows towards him.
struct seen {
    double x = 0;
    double y = 0;
    double near = 0;
};
seen project(place p, double yaw);

/// One point of a tube.
struct knot {
    double x = 0;
    double y = 0;
    double z = 0;
    double r = 0;
    place at() const { return {x, y, z}; }
};

/// What bodies are made of.
struct solid {
    enum class kind { ball, drum, tube };
    kind is = kind::ball;
    place middle;
    place radii;
    double corner = 0;
    std::vector<knot> knots;

    place get_Start() const { return is == kind::tube ? knots.front().at() : middle; }
};

solid ball(place middle, double radius);
solid ball(place middle, double rx, double ry, double rz);
/// An upright can: a rounded box in every view.
solid drum(place middle, double rx, double ry, double rz, double corner);
/// A smooth chain through the knots.
solid tube(const std::vector<knot>& knots);
place on_Ball(const solid& b, double azimuth, double elevation, double k = 1);

/// The solids as one flat shape, melted into each other over the width k. Below 0 is inside.
class silhouette {
public:
    silhouette() = default;
    silhouette(const std::vector<solid>& solids, double yaw, double melting);

    double operator()(double x, double y) const;
    rect get_Bounds() const { return bounds; }
    /// The outline, clockwise, with a point about every `step`.
    std::vector<point> trace() const;
    bool empty() const { return parts.empty(); }

private:
    struct part {
        solid::kind is;
        double x, y, a, b, corner;
        std::vector<point> at;
        std::vector<double> radii;
    };
    std::vector<part> parts;
    double k = 1;
    double step = 1;
    rect bounds;
};

/// A closed soft curve through the points; a doubled point stays a corner.
outline smooth(const std::vector<point>& points);
/// Straight lines from point to point.
outline lines(const std::vector<point>& points, bool isClosed = true);
/// Drops points that lie within `allowed` of a straight line: soft outlines become cut stone.
std::vector<point> simplify(const std::vector<point>& points, double allowed);

} // namespace painting
