#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// Every drawing carries its own copies of the controls that it uses, so that it opens anywhere. They are drawn once,
/// in controls.svg; this finds the copies that differ from it, one line each.
std::vector<std::string> find_Stale_Controls(const std::filesystem::path& artFolder);

/// Puts the present form of each control in place of the stale copies; false when a file cannot be written.
[[nodiscard]] bool renew_Controls(const std::filesystem::path& artFolder);
