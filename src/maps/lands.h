#pragma once

#include <string>
#include <string_view>

/// A land is the meadow in other colours.
bool is_Land(std::string_view name);

/// What a colour of the meadow, such as "8ECF63", is there.
std::string_view get_Hue(std::string_view land, std::string_view meadow);

/// The marker that lies strewn about there, like the flowers of the meadow.
std::string_view get_Bloom(std::string_view land);

/// A piece of a drawing in the colours of that land.
void colour_As(std::string_view land, std::string& drawing);
