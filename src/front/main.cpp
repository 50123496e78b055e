/*
 * Reads the command line and runs the one job it names: the game, a script, drawings into files,
 * or a check. Before any of them main makes sure that the asset folders exist and opens them. play
 * works on the player's own user folder, drive on a temporary one that it removes afterwards.
 * Failures end in exit code 1, words that fit no job in 2.
 */
#include "front/complaint.h"
#include "front/driver.h"
#include "front/machine.h"
#include "front/save_companion.h"
#include "front/settings_file.h"
#include "front/sheets.h"
#include "front/show.h"
#include "front/window.h"
#include "platform/controls.h"
#include "platform/own_folder.h"
#include "root/assets.h"
#include "root/check_all.h"
#include "shell/addresses.h"

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <string>
#include <vector>

namespace {

// Gathers the faults of the tables and of the drawings in one list, so that a single run prints
// them all.
int check(const std::filesystem::path& assets) {
    fault_list faults = check_All();
    for (const std::string& line : find_Stale_Controls(assets / "art"))
        faults.add("assets/art", line);
    for (const std::string& line : faults.get())
        std::fprintf(stderr, "%s\n", line.c_str());
    return faults.get().empty() ? 0 : 1;
}

/// Opens the game in a window, with all that this machine offers.
int play(const std::filesystem::path& assets, const std::string& sponsor, bool once) {
    start_Services(find_Own_Folder("sounds", KOVA3_SOUNDS).string());
    // Null when a service has been chosen; then the saves are connected without a companion and no
    // page folder is set.
    const auto companion = is_Service_Chosen() ? nullptr : std::make_shared<save_companion>(get_User_Folder());
    connect_Saves(get_User_Folder(), companion);
    if (companion)
        set_Page_Folder((assets / "pages").string());
    int result = 0;
    {
        // The block ends the game, then the stage, before end_Services shuts down SDL and the
        // services they may use.
        stage shown;
        kova3_main_web game;
        shown.root.add_Child(game);
        game.init(shown, sponsor);
        result = run_Window(shown, once);
    }
    end_Services();
    return result;
}

/// Plays a script in a fresh user folder of its own. No sound is heard, and nothing of the player's is touched.
int drive(const std::string& script) {
    std::string folder = (std::filesystem::temp_directory_path() / "kova3-XXXXXX").string();
    // mkdtemp writes the real name over the six X in place, so folder holds the true path only
    // from here on.
    if (!mkdtemp(folder.data())) {
        std::perror("kova3: no fresh user folder");
        return 1;
    }
    // Each fresh start replaces the whole services record, so the credentials are kept aside and
    // put back.
    const auto passwords = get_Services().credentials;
    std::shared_ptr<save_companion> companion;
    // Takes companion by reference: it connects whichever one start_Saves has left, or none.
    const auto start_Fresh_Services = [&] {
        get_Services() = services();
        get_Services().credentials = passwords;
        get_Services().settings = std::make_shared<settings_file>(folder + "/settings");
        connect_Saves(folder, companion);
    };
    const auto start_Saves = [&](bool on) {
        // Lets go of the old companion before a new one is made for the same folder.
        companion.reset();
        if (on)
            companion = std::make_shared<save_companion>(folder);
        connect_Saves(folder, companion);
    };
    // The driver is a temporary and is gone at the end of this line, before the companion and the
    // folder are.
    const bool isGood = driver(start_Fresh_Services, start_Saves).play(script);
    companion.reset();
    std::error_code error;
    // With an error code it does not throw: a folder that cannot be removed leaves the result of
    // the script as it is.
    std::filesystem::remove_all(folder, error);
    return isGood ? 0 : 1;
}

int explain() {
    std::fputs("kova3 [SPONSOR]                        opens the game\n"
               "kova3 --drive SCRIPT                   plays what a script says; see docs/driving.md\n"
               "kova3 --show CLIP [FRAME] FILE [SCALE] draws a clip into a PNG file\n"
               "kova3 --sheets FOLDER [s_|ss_] [HEIGHT] [FRAME]  draws the whole cast\n"
               "kova3 --maps FILE [WIDTH]              draws all maps on one sheet\n"
               "kova3 --once                           opens the game for one picture and says when it was there\n"
               "kova3 --check                          looks for faults in the tables and drawings\n"
               "kova3 --controls                       renews the copies of the controls in all drawings\n",
               stderr);
    return 2;
}

/// True when the words behind the program ask for no work of a developer.
bool is_Playing(int count, char** written) {
    // Tells complain whether a window is wanted. It reads the raw arguments, so it also works
    // where words does not exist.
    return count < 2 || written[1][0] != '-';
}

} // namespace

int main(int count, char** written) try {
    const std::vector<std::string> words(written + 1, written + count);
    const std::filesystem::path assets = find_Own_Folder("assets", KOVA3_ASSETS);
    for (const char* part : {"art", "data", "maps"}) {
        // An empty path means that no folder was found, and is reported with the first part,
        // "art".
        if (assets.empty() || !std::filesystem::is_directory(assets / part)) {
            complain(
                "The folder \"assets/" + std::string(part) +
                    "\" with the pictures and texts of the game is missing. It belongs to the program: please install "
                    "the game again.",
                is_Playing(count, written));
            return 1;
        }
    }
    // The jobs below come after this, as they work with the assets.
    open_Assets(assets);
    const std::string what = words.empty() ? "" : words[0];
    if (what == "--check")
        return check(assets);
    if (what == "--controls")
        return renew_Controls(assets / "art") ? 0 : 1;
    if (what == "--sheets" && words.size() >= 2) {
        // A third word that begins with "s" is the kind and moves the others by one: in "--sheets
        // out s_ 120" the height is word 3, in "--sheets out 120" it is word 2. Without them the
        // height is 100 and the frame "front".
        const std::string kind = words.size() > 2 && words[2].starts_with("s") ? words[2] : "";
        const std::size_t next = kind.empty() ? 2 : 3;
        const double height = words.size() > next ? std::atof(words[next].c_str()) : 100;
        return draw_Sheets(words[1], kind, height, words.size() > next + 1 ? words[next + 1] : "front") ? 0 : 1;
    }
    if (what == "--maps" && words.size() >= 2)
        return draw_Maps(words[1], words.size() > 2 ? std::atof(words[2].c_str()) : 1600) ? 0 : 1;
    if (what == "--once")
        return play(assets, "main", true);
    if (what == "--drive" && words.size() == 2)
        return drive(words[1]);
    if (what == "--show" && words.size() >= 3) {
        // The last word is a scale if it has only digits and dots and at least four words are
        // there. The file stands before it: "--show c 5 a.png 2" gives scale 2, file 3 and frame
        // "5", while "--show c a.png" gives scale 1, file 2 and frame "1".
        const bool hasScale = words.size() > 3 && words.back().find_first_not_of("0123456789.") == std::string::npos;
        const double scale = hasScale ? std::atof(words.back().c_str()) : 1;
        const std::size_t file = words.size() - (hasScale ? 2 : 1);
        return show_Clip(words[1], file > 2 ? words[2] : "1", scale, words[file]) ? 0 : 1;
    }
    // Known commands with too few words end up here too, since they begin with a dash.
    if (words.size() > 1 || what.starts_with("-"))
        return explain();
    return play(assets, words.empty() ? "main" : what, false);
} catch (const std::exception& fault) {
    // The handler belongs to the whole function: the parameters can still be read here, the locals
    // of main cannot.
    complain(std::string("The game cannot go on: ") + fault.what(), is_Playing(count, written));
    return 1;
}
