/*
 * Takes the name of a map clip apart into the four fields of a walk point, and fills the point
 * only when all checks have passed.
 */
#include "battle/walk_point.h"

#include "platform/clip.h"

#include <array>
#include <charconv>

bool read_Walk_Point(const clip& shown, std::string_view path, walk_point& point) {
    std::string_view name = shown.name;
    std::array<std::string_view, 4> fields;
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const std::size_t end = name.find('_');
        fields[i] = name.substr(0, end);
        // The separator must be absent after the fourth field and present after the others, so
        // "w1_0_front" and a name with five fields both fail.
        if ((end == std::string_view::npos) != (i + 1 == fields.size()))
            return false;
        name.remove_prefix(end == std::string_view::npos ? name.size() : end + 1);
    }
    if (fields[0].empty() || fields[0].front() != 'w' || fields[0].substr(1) != path)
        return false;
    int index = 0;
    const char* end = fields[1].data() + fields[1].size();
    // The whole field must be a number: "3a" stops before the end and fails.
    if (std::from_chars(fields[1].data(), end, index).ptr != end || fields[1].empty())
        return false;
    point = {index, shown.x, shown.y, std::string(fields[2]), std::string(fields[3])};
    return true;
}
