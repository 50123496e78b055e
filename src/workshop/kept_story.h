#pragma once

#include <filesystem>

class profile_story;

/// Writes how far a story has come and who belongs to it. What is left out: the bag, the money, the party.
void keep_Story(const profile_story& story, const std::filesystem::path& file);
/// Lets a story go on where that one stood; false when the file holds none.
[[nodiscard]] bool take_Up_Story(profile_story& story, const std::filesystem::path& file);
