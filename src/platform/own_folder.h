#pragma once

#include <filesystem>

/// A folder that the program brings along, such as "assets" or "sounds". It is looked for beside the program, so that a
/// built or installed game can be moved: in share/kova3, in the folder of the build and in that of the project, and at
/// last in the sources that it was built from. Empty when there is none.
std::filesystem::path find_Own_Folder(const std::filesystem::path& name);
