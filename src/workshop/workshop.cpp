/*
 * Runs the developer's commands from the shell. work looks the first word up in the table of
 * commands, checks how many words follow, and calls the function of that row with them and the
 * assets folder. The functions answer true or false, which becomes 0 or 1 for the shell; a call
 * that fits no row prints the list of commands and gives 2. Since the table has checked the
 * counts, the functions read their required words without looking again.
 */
#include "workshop/workshop.h"

#include "front/save_companion.h"
#include "front/settings_file.h"
#include "root/check_all.h"
#include "workshop/controls.h"
#include "workshop/driver.h"
#include "workshop/names.h"
#include "workshop/sheets.h"
#include "workshop/show.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <memory>

namespace {

/// The words behind the name of a command.
using arguments = std::vector<std::string>;

bool check(const arguments&, const std::filesystem::path& assets) {
    // Faults from the tables, the drawings and the sources are gathered first and printed
    // together, so one run shows them all. A single one makes the command fail.
    fault_list faults = check_All();
    for (const std::string& line : find_Stale_Controls(assets / "art"))
        faults.add("assets/art", line);
    for (const std::string& line : find_Lost_Names(assets.parent_path()))
        faults.add("src", line);
    for (const std::string& line : faults.get())
        std::fprintf(stderr, "%s\n", line.c_str());
    return faults.get().empty();
}

bool renew(const arguments&, const std::filesystem::path& assets) {
    return renew_Controls(assets / "art");
}

/// Plays a script in a fresh user folder of its own. No sound is heard, and nothing of the player's is touched.
bool drive(const arguments& given, const std::filesystem::path&) {
    // mkdtemp writes the name it has chosen over the X's in this very string, so `folder` is the
    // real path from then on.
    std::string folder = (std::filesystem::temp_directory_path() / "kova3-XXXXXX").string();
    if (!mkdtemp(folder.data())) {
        std::perror("kova3: no fresh user folder");
        return false;
    }
    // Resetting the services clears the credentials as well, so they are kept here and put back at
    // each fresh start.
    const auto passwords = get_Services().credentials;
    std::shared_ptr<save_companion> companion;
    const auto start_Fresh_Services = [&] {
        get_Services() = services();
        get_Services().credentials = passwords;
        get_Services().settings = std::make_shared<settings_file>(folder + "/settings");
        connect_Saves(folder, companion);
    };
    const auto start_Saves = [&](bool on) {
        // The old companion is let go before another is made for the same folder. With `on` false
        // none follows, and the saves are connected with an empty pointer.
        companion.reset();
        if (on)
            companion = std::make_shared<save_companion>(folder);
        connect_Saves(folder, companion);
    };
    const auto set_Password = [&](const std::string& email, const std::string& password) {
        const auto service = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kova3_save_service";
        // Address and password go through the pipe, not the command line, where other processes
        // could read them. The service is looked for beside the running program, and its exit
        // status, which pclose waits for, tells whether it worked.
        std::FILE* const keeper =
            popen((service.string() + " --data " + folder + " --new-password 2>/dev/null").c_str(), "w");
        if (!keeper)
            return false;
        std::fprintf(keeper, "%s\n%s\n", email.c_str(), password.c_str());
        return pclose(keeper) == 0;
    };
    const bool isGood = driver(start_Fresh_Services, start_Saves, set_Password).play(given[0]);
    // The companion works on this folder, so it is let go before the folder is deleted. A failed
    // deletion only fills `error` and does not change the result.
    companion.reset();
    std::error_code error;
    std::filesystem::remove_all(folder, error);
    return isGood;
}

bool show(const arguments& given, const std::filesystem::path&) {
    const std::string& last = given.back();
    // A last word of digits and dots is a scale, but only behind two others, so in a call with two
    // words the last is always the file. "CLIP 3 out.png 2" has its file at 4 - 2 = 2 and frame
    // "3"; "CLIP out.png 2" has it at 1 and takes frame "1".
    const bool hasScale = given.size() > 2 && last.find_first_not_of("0123456789.") == std::string::npos;
    const std::size_t file = given.size() - (hasScale ? 2 : 1);
    return show_Clip(given[0], file > 1 ? given[1] : "1", hasScale ? std::atof(last.c_str()) : 1, given[file]);
}

bool draw_Cast(const arguments& given, const std::filesystem::path&) {
    // The kind may be left out, and the words behind it then move up by one: "FOLDER 150" is a
    // height of 150 for the regular ones, "FOLDER s_ 150" the same for the shiny ones.
    const std::string kind = given.size() > 1 && given[1].starts_with("s") ? given[1] : "";
    const std::size_t next = kind.empty() ? 1 : 2;
    const double height = given.size() > next ? std::atof(given[next].c_str()) : 100;
    return draw_Sheets(given[0], kind, height, given.size() > next + 1 ? given[next + 1] : "front");
}

bool draw_All_Maps(const arguments& given, const std::filesystem::path&) {
    return draw_Maps(given[0], given.size() > 1 ? std::atof(given[1].c_str()) : 1600);
}

struct command {
    const char* name;
    // The fewest and most words that may follow the name. The functions index into their words
    // relying on these, so change them together.
    std::size_t least;
    std::size_t most;
    bool (*run)(const arguments& given, const std::filesystem::path& assets);
    const char* words;
    const char* what;
};

constexpr command commands[] = {
    {"--drive", 1, 1, drive, "SCRIPT", "plays what a script says; see docs/driving.md"},
    {"--show", 2, 4, show, "CLIP [FRAME] FILE [SCALE]", "draws a clip into a PNG file"},
    {"--sheets", 1, 4, draw_Cast, "FOLDER [s_|ss_] [HEIGHT] [FRAME]", "draws the whole cast"},
    {"--maps", 1, 2, draw_All_Maps, "FILE [WIDTH]", "draws all maps on one sheet"},
    {"--check", 0, 0, check, "", "looks for faults in the tables and drawings"},
    {"--controls", 0, 0, renew, "", "renews the copies of the controls in all drawings"},
};

int explain() {
    std::fprintf(stderr, "%-50s opens the game\n", "kova3 [SPONSOR]");
    std::fprintf(stderr, "%-50s opens it for one picture and says when it was there\n", "kova3 --once");
    for (const command& one : commands)
        std::fprintf(stderr, "%-50s %s\n", (std::string("kova3 ") + one.name + " " + one.words).c_str(), one.what);
    return 2;
}

} // namespace

int work(const std::vector<std::string>& words, const std::filesystem::path& assets) {
    // Needs at least one word: with an empty list, begin() + 1 would already lie past the end.
    const arguments given(words.begin() + 1, words.end());
    const auto* const asked = std::ranges::find_if(commands, [&](const command& one) { return words[0] == one.name; });
    if (asked == std::end(commands) || given.size() < asked->least || given.size() > asked->most)
        return explain();
    return asked->run(given, assets) ? 0 : 1;
}
