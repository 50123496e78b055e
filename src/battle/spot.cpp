/*
 * Reads a spot's number and type out of the name of its clip. The constructor settles the type
 * once through set_Limited, and check_Limited later compares it with the critter that wants to
 * stand there.
 */
#include "battle/spot.h"

#include "catalogue/constants.h"
#include "platform/clip.h"
#include "records/profile_critter.h"

#include <charconv>
#include <string_view>

spot::spot(clip& shown) : gfx(shown) {
    set_Limited();
}

namespace {

/// The parts of "spot_4_water": 0 is the first one; empty when there is no such part.
std::string_view get_Field(std::string_view name, int which) {
    // For "spot_4_water" and 2, the first round leaves "4_water", the second "water".
    for (; which > 0; --which) {
        const std::size_t cut = name.find('_');
        if (cut == std::string_view::npos)
            return {};
        name.remove_prefix(cut + 1);
    }
    return name.substr(0, name.find('_'));
}

} // namespace

void spot::set_Limited() {
    static constexpr std::pair<std::string_view, int> kinds[] = {
        {"rock", ROCK}, {"grass", GRASS}, {"flying", FLYING}, {"water", WATER}};
    const std::string_view kind = get_Field(gfx.name, 2);
    limited = !kind.empty();
    // A word that is not in the table leaves limitedType at 0 while limited is true, so
    // check_Limited then turns everyone away.
    for (const auto& [word, type] : kinds) {
        if (kind == word)
            limitedType = type;
    }
}

bool spot::check_Limited(const profile_critter& who) const {
    return !limited || (limitedType != 0 && who.is_Type(limitedType));
}

bool spot::isCollision(const node& what) const {
    return gfx.touches(what);
}

int spot::get_Spot_Number() const {
    const std::string_view number = get_Field(gfx.name, 1);
    int value = 0;
    // Without leading digits the value stays 0.
    std::from_chars(number.data(), number.data() + number.size(), value);
    return value;
}
