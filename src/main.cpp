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

#include <cstdint>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include <malloc.h>
#include <sys/mman.h>

namespace {

/// The first picture is drawn in many large pieces of memory. Taken from the system once and in large pages, not page
/// by page, they bring it a fifth sooner: leave it out, and the benchmark "Start" tells the difference.
void take_Memory_For_Pictures() {
    constexpr int room = 96 << 20;
    constexpr std::uintptr_t page = 4096;
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 2 * room);
    mallopt(M_TOP_PAD, room);
    void* const first = std::malloc(1 << 20);
    const std::uintptr_t start = (reinterpret_cast<std::uintptr_t>(first) + page) / page * page;
    madvise(reinterpret_cast<void*>(start), room, MADV_HUGEPAGE);
    std::free(first);
    mallopt(M_TOP_PAD, 0);
}

/// Opens the game in a window, with all that this machine offers.
int play(const std::filesystem::path& assets, const std::string& sponsor, bool once) {
    take_Memory_For_Pictures();
    start_Services(find_Own_Folder("sounds").string());
    const auto companion = is_Service_Chosen() ? nullptr : std::make_shared<save_companion>(get_User_Folder());
    connect_Saves(get_User_Folder(), companion);
    if (companion)
        set_Page_Folder((assets / "pages").string());
    read_Addresses();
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
    // Without these two tables the save service refuses everybody.
    for (const char* part : {"art", "data", "data/items.txt", "data/learned.txt", "maps"}) {
        if (assets.empty() || !std::filesystem::exists(assets / part))
            return "\"assets/" + std::string(part) +
                   "\" is missing, and with it pictures and texts of the game. It belongs to the program: please "
                   "install the game again.";
    }
    return {};
}

} // namespace

/// Without words it plays, also with a sponsor and a website; all others are a developer's. The website changes
/// nothing, a sponsor the edition: "hacked" and "tobin" multiply money and experience, and "hacked" (or "hacked1") also
/// makes enemies easy to catch and marks critters in the player's saves for good.
int main(int count, char** written) {
    const std::vector<std::string> words(written + 1, written + count);
    const bool isPlaying = words.size() <= 2 && (words.empty() || !words[0].starts_with("-"));
    try {
        const std::filesystem::path assets = find_Own_Folder("assets");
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
