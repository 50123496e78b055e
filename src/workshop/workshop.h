#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// Does what a developer asks the program for, such as `--show CLIP FILE`, and explains itself when it is asked for
/// nothing that it knows. The value is for the shell.
int work(const std::vector<std::string>& words, const std::filesystem::path& assets);
