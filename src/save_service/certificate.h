#pragma once

#include <filesystem>

/// Makes a key and a certificate for this machine alone, unless both files are there. Only their owner can read the
/// key.
void make_Certificate(const std::filesystem::path& certificate, const std::filesystem::path& key);
