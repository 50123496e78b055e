/*
 * Compares the names written as quoted words in the sources with the clips and sounds that exist,
 * and reports what is missing on either side. The sources are searched as plain text and not
 * parsed, so a name counts wherever it stands in quotes, even in a remark. Clips are checked one
 * way only, sounds both ways.
 */
#include "workshop/names.h"

#include "platform/data_file.h"
#include "platform/library.h"

#include <algorithm>
#include <set>
#include <string_view>

namespace {

struct source_names {
    /// All texts that are a single word. One that ends with a line goes on with a number or the like.
    std::set<std::string, std::less<>> all;
    /// Those among them of which a clip is made where they stand.
    std::set<std::string, std::less<>> clips;
};

source_names read_Names(const std::filesystem::path& sources) {
    constexpr const char* letters = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz";
    source_names names;
    std::error_code none;
    // With the error code, a missing folder gives an empty walk instead of an exception.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(sources, none)) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h")
            continue;
        const std::string text = read_File(entry.path()).value_or("");
        const auto read_Name = [&](std::size_t at, auto& into) {
            const auto end = text.find_first_not_of(letters, at + 1);
            // The word must run up to a closing quote: "atk_fire" is taken, "two words" is not.
            // Nor is "atk_", whose rest is added only when the program runs.
            if (end != std::string::npos && text[end] == '"' && text[end - 1] != '_')
                into.insert(text.substr(at + 1, end - at - 1));
        };
        for (auto at = text.find('"'); at != std::string::npos; at = text.find('"', at + 1))
            read_Name(at, names.all);
        for (const std::string_view call : {"new_Clip(", "new_Mark("}) {
            for (auto at = text.find(call); at != std::string::npos; at = text.find(call, at + 1)) {
                // A quote must come before any bracket or semicolon, so that the text belongs to
                // this call. `new_Clip(names[i])` meets the closing bracket first and gives no
                // name.
                const auto first = text.find_first_of("();\"", at + call.size());
                if (first != std::string::npos && text[first] == '"')
                    read_Name(first, names.clips);
            }
        }
    }
    return names;
}

} // namespace

std::vector<std::string> find_Lost_Names(const std::filesystem::path& project) {
    // What only clips are called.
    constexpr std::string_view clipNames[] = {"atk_",      "do_",    "focus_", "gfx_",  "hit_",
                                              "particle_", "popup_", "proj_",  "stack_"};
    const auto [names, clips] = read_Names(project / "src");
    std::vector<std::string> lost;
    // Without sources each sound would seem unused, so nothing is reported at all.
    if (names.empty())
        return lost;
    for (const std::string& name : names) {
        // A name counts as a clip if a call makes one of it or if its beginning is used for clips
        // alone. Other words may mean anything and are left out.
        const bool isClip = clips.contains(name) || std::ranges::any_of(clipNames, [&](std::string_view start) {
                                return name.starts_with(start);
                            });
        if (isClip && !library::get().find(name))
            lost.push_back("there is no clip \"" + name + "\", which the code names");
    }
    std::set<std::string, std::less<>> sounds;
    for (const char* ending : {".music", ".sound"}) {
        for (const std::filesystem::path way : find_Assets("sounds", ending))
            sounds.insert(way.stem().string());
    }
    for (const std::string& name : names) {
        if ((name.starts_with("sound_") || name.starts_with("music_")) && !sounds.contains(name))
            lost.push_back("there is no sound \"" + name + "\", which the code names");
    }
    // The other direction: with a file called cry_25, either "cry_25" or "25" in the sources is
    // enough.
    for (const std::string& sound : sounds) {
        // Scenes call cries by the number of who cries.
        if (!names.contains(sound) && !(sound.starts_with("cry_") && names.contains(sound.substr(4))))
            lost.push_back("nothing plays the sound \"" + sound + "\"");
    }
    return lost;
}
