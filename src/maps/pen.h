#pragma once

#include "maps/lines.h"

#include <sstream>
#include <string>
#include <string_view>
#include <utility>

/// Writes the elements of a map's drawing, in the colours of its land.
class pen {
public:
    explicit pen(std::string_view landName);

    /// A drawing of the scenery, with its foot at that place.
    void use(std::string_view what, point at, double scale = 1, std::string_view colour = {});
    /// Another clip of the game. `inner` is its place within the thing that stands there.
    void show_Clip(std::string_view name, point at, double scale, std::string_view inner);
    void fill(std::string_view colour, const std::string& path, std::string_view more = {});
    void stroke(std::string_view colour, double width, const std::string& path, std::string_view more = {});
    /// What lies behind is darker there.
    void shade(const std::string& path, std::string_view more = {});

    template <class anything>
    pen& operator<<(const anything& part) {
        out << part;
        return *this;
    }
    /// All that was written; the pen is empty then.
    std::string take() { return std::exchange(out, start()).str(); }

private:
    static std::ostringstream start();

    std::string_view land;
    std::ostringstream out;
};

/// One thing on every corner of a line that is never drawn itself: the quickest way to show a thousand of them.
class strewn_line {
public:
    explicit strewn_line(std::string_view marker);
    void add(point p);
    /// With the closing tag.
    std::string take();

private:
    std::ostringstream out;
};
