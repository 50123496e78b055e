#pragma once

#include <filesystem>

/// Opens the folder with the art and data of the game, and tells the library who makes the clips that are no files.
/// Called once, before anything is shown.
void open_Assets(const std::filesystem::path& folder);
