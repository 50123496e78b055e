#pragma once

#include <string>

/// What the clips of a person are called, such as "keeper_boy_"; empty for a number that means nobody.
std::string get_Avatar_Name(int avatar);

/// Makes the pictures of people known to the library: each has clips such as "char_keeper_boy_walk_left".
void add_Avatar_Clips();
