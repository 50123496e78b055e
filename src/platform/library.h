#pragma once

#include "platform/clip.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// The art of the game by name. A name is looked for among the files first and then asked of the makers, so that a
/// hand-drawn file takes the place of a picture made by code.
class library {
public:
    static library& get();

    /// Every drawing below the folder is a clip with the file's name; it is read when it is first asked for.
    void set_Folder(const std::filesystem::path& folder);

    using maker = std::function<std::shared_ptr<const clip_art>(std::string_view name)>;
    /// Makers answer none for names that are not theirs.
    void add_Maker(maker made);

    /// The art of that name, or none.
    std::shared_ptr<const clip_art> find(std::string_view name);

    /// Reads every file of the folder and says what is wrong in them, one line each.
    std::vector<std::string> check_Files();

private:
    library();
    struct files;
    std::shared_ptr<files> myFiles;
};

/// A new clip of that art. A name without art is reported once and gives an empty clip of one frame.
std::unique_ptr<clip> new_Clip(std::string_view name);
