#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// Clips and sounds that the sources call by names which nothing bears, and sounds that no source names. Says nothing
/// where there are no sources, as beside an installed game.
std::vector<std::string> find_Lost_Names(const std::filesystem::path& project);
