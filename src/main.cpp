#include "root/main.h"

#include "front/complaint.h"
#include "front/machine.h"
#include "front/save_companion.h"
#include "front/settings_file.h"
#include "front/window.h"
#include "platform/own_folder.h"
#include "root/assets.h"
#include "shell/addresses.h"
#include "workshop/workshop.h"

#include <exception>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace {

/// Opens the game in a window, with all that this machine offers.
int play(const std::filesystem::path& assets, const std::string& sponsor, bool once) {
    start_Services(find_Own_Folder("sounds", KOVA3_SOUNDS).string());
    const auto companion = is_Service_Chosen() ? nullptr : std::make_shared<save_companion>(get_User_Folder());
    connect_Saves(get_User_Folder(), companion);
    if (companion)
        set_Page_Folder((assets / "pages").string());
    int result = 0;
    {
        stage shown;
        kova3_main_web game;
        shown.root.add_Child(game);
        game.init(shown, sponsor);
        result = run_Window(shown, once);
    }
    end_Services();
    return result;
}

/// Empty when all is there.
std::string find_Missing(const std::filesystem::path& assets) {
    for (const char* part : {"art", "data", "maps"}) {
        if (assets.empty() || !std::filesystem::is_directory(assets / part))
            return "The folder \"assets/" + std::string(part) +
                   "\" with the pictures and texts of the game is missing. It belongs to the program: please install "
                   "the game again.";
    }
    return {};
}

} // namespace

/// Without words, or with a sponsor, it plays; all others are a developer's.
int main(int count, char** written) {
    const std::vector<std::string> words(written + 1, written + count);
    const bool isPlaying = words.empty() || (words.size() == 1 && !words[0].starts_with("-"));
    try {
        const std::filesystem::path assets = find_Own_Folder("assets", KOVA3_ASSETS);
        if (const std::string missing = find_Missing(assets); !missing.empty()) {
            complain(missing, isPlaying);
            return 1;
        }
        open_Assets(assets);
        if (isPlaying)
            return play(assets, words.empty() ? "main" : words[0], false);
        return words[0] == "--once" ? play(assets, "main", true) : work(words, assets);
    } catch (const std::exception& fault) {
        complain(std::string("The game cannot go on: ") + fault.what(), isPlaying);
        return 1;
    }
}
