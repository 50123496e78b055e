/*
 * Writes SVG elements as text, with fill and stroke colours passed through get_Hue for the land of
 * the pen. Numbers get one digit after the point; a scale gets two, and the stream must be set
 * back to one right after it.
 */
#include "maps/pen.h"

#include "maps/lands.h"

std::ostringstream pen::start() {
    std::ostringstream fresh;
    fresh.precision(1);
    fresh << std::fixed;
    return fresh;
}

// Keeps only a view of the land's name, so that text must outlive the pen.
pen::pen(std::string_view landName) : land(landName), out(start()) {}

void pen::use(std::string_view what, point at, double scale, std::string_view colour) {
    out << "<use xlink:href=\"#" << what << "\" transform=\"translate(" << at.x << ',' << at.y << ')';
    if (scale != 1) {
        // With one digit, scales such as 1.12 and 1.08 would both become 1.1.
        out.precision(2);
        out << " scale(" << scale << ')';
        out.precision(1);
    }
    out << '"';
    if (!colour.empty())
        out << " color=\"" << colour << '"';
    out << "/>\n";
}

void pen::show_Clip(std::string_view name, point at, double scale, std::string_view inner) {
    out << "<g data-clip=\"" << name << "\" transform=\"translate(" << at.x << ',' << at.y << ") scale(";
    out.precision(2);
    out << scale << ") " << inner << "\"/>\n";
    out.precision(1);
}

void pen::fill(std::string_view colour, const std::string& path, std::string_view more) {
    out << "<path fill=\"#" << get_Hue(land, colour) << "\" " << more << " d=\"" << path << "\"/>\n";
}

void pen::stroke(std::string_view colour, double width, const std::string& path, std::string_view more) {
    out << "<path fill=\"none\" stroke=\"#" << get_Hue(land, colour) << "\" stroke-width=\"" << width << "\" " << more
        << " d=\"" << path << "\"/>\n";
}

void pen::shade(const std::string& path, std::string_view more) {
    out << "<path class=\"cast\" " << more << " d=\"" << path << "\"/>\n";
}

strewn_line::strewn_line(std::string_view marker) {
    out.precision(1);
    // A marker-mid is not drawn on the first and last point of a polyline, so 0,0 stands at both
    // ends and each added point gets its marker.
    out << std::fixed << "<polyline class=\"strew\" marker-mid=\"url(#" << marker << ")\" points=\"0,0";
}

void strewn_line::add(point p) {
    out << ' ' << p.x << ',' << p.y;
}

std::string strewn_line::take() {
    out << " 0,0\"/>\n";
    return std::move(out).str();
}
