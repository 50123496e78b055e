/*
 * Plays many stories at once and prints what came of them. main puts the words of the command line
 * over the defaults in wishes, and play checks them, opens the game and has the attacks learned.
 * It then forks one process for each seed; live runs the career there and writes its notes into a
 * temporary file. When all of them have ended, the parent reads the files in order of seed and
 * prints the summary.
 */
#include "root/main.h"

#include "campaign/level_utility.h"
#include "career.h"
#include "platform/own_folder.h"
#include "platform/services.h"
#include "records/account.h"
#include "root/assets.h"

#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <string>
#include <thread>

#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr const char* usage =
    R"(simulated_player [WORD VALUE]...  plays whole stories and prints how each level went

  careers 24      how many
  first 1         the seed of the first one
  last 12         the last story level; all without it
  beginner 1      somebody who knows only what the screen has said so far
  hours 2         of play at speed 4, after which a level counts as a wall
  assets FOLDER   plays with other maps, species and drawings
  without 476     plays as if there were no such species
  keep FOLDER     every story as it stands after each level, and runs.txt with everything that was played
  pictures FOLDER the fullest moment of each story level, as SEED_LEVEL.png

  exam 14         one level alone, eight times for each
  story FILE      that was kept; an exam needs one
  strength 45     all of them at this level
  training 1      it is a training level
)";

// The defaults are also the list of words that are allowed, since main refuses a word that is not
// among them.
struct wishes {
    std::map<std::string, std::string> words = {
        {"careers", "24"}, {"first", "1"},    {"last", std::to_string(levelUtility::count_Levels(false))},
        {"hours", "2"},    {"exam", "0"},     {"strength", "0"},
        {"training", "0"}, {"beginner", "0"}, {"assets", find_Own_Folder("assets")},
        {"without", "0"},  {"keep", ""},      {"pictures", ""},
        {"story", ""}};
    // Throws when the word is unknown or its value does not begin with a number.
    int number(const char* word) const { return std::stoi(words.at(word)); }
};

void open_Game(const std::string& assets, bool isSeen) {
    get_Services() = services();
    account::SHOW_BATTLE_TEXT = isSeen;
    open_Assets(assets);
    // The root object sets what the whole game reaches.
    class main root;
    root.init();
}

/// The game keeps its story and catalogues in one place, so each career has a process of its own. It writes what it
/// plays into a file and is done.
void live(int seed, const attack_experience& attacks, const wishes& wanted, const std::string& file) {
    std::ofstream notes(file);
    const std::string& folder = wanted.words.at("pictures");
    album pictures(folder, seed);
    // Flushed after each run, so that the parent can still read the finished runs of a career that
    // broke off.
    career mine(
        seed, attacks, [&notes](const run_note& run) { notes << run << std::flush; },
        folder.empty() ? nullptr : &pictures);
    mine.avoid(wanted.number("without"));
    if (wanted.number("exam") > 0)
        mine.examine(wanted.words.at("story"), wanted.number("exam"), wanted.number("training") != 0, 8,
                     wanted.number("strength"));
    else
        mine.play(wanted.number("last"), std::stod(wanted.words.at("hours")), wanted.words.at("keep"));
}

// Gives 2 for wishes that cannot be met, 1 when a career failed and 0 otherwise. The checks come
// first because learning the attacks takes time.
int play(const wishes& wanted) {
    const int exam = wanted.number("exam");
    if (exam > 0 && !std::filesystem::is_regular_file(wanted.words.at("story"))) {
        std::cerr << "An exam needs a story that was kept: exam LEVEL story FILE\n";
        return 2;
    }
    const bool isTraining = exam > 0 && wanted.number("training") != 0;
    // Training levels are counted apart from story levels, so the limit depends on the kind of
    // exam.
    if ((exam > 0 ? exam : wanted.number("last")) > levelUtility::count_Levels(isTraining)) {
        std::cerr << "There is no such level.\n";
        return 2;
    }
    if (!std::filesystem::exists(wanted.words.at("assets") + "/data/species.txt")) {
        std::cerr << "There are no assets in " << wanted.words.at("assets") << '\n';
        return 2;
    }
    for (const char* word : {"keep", "pictures"}) {
        if (const std::string& folder = wanted.words.at(word); !folder.empty())
            std::filesystem::create_directories(folder);
    }
    // Opened once before the forks, so that each child starts with the assets and the learned
    // attacks already in its memory.
    open_Game(wanted.words.at("assets"), !wanted.words.at("pictures").empty());
    const attack_experience attacks = wanted.number("beginner") ? attack_experience() : learn_Attacks();
    // The process number keeps the files of two programs running side by side apart.
    const std::string notes =
        (std::filesystem::temp_directory_path() / "simulated_player_").string() + std::to_string(getpid()) + "_";
    const int first = wanted.number("first");
    const int end = first + wanted.number("careers");
    // Half of the processors, but at least one: 12 give 6, while 1, or 0 for an unknown number,
    // gives 1.
    const int atOnce = std::max(1U, std::thread::hardware_concurrency() / 2);
    int running = 0;
    bool failed = false;
    const auto wait_For_One = [&] {
        int how = 0;
        wait(&how);
        // A status other than 0 means that a child crashed or ended with an error.
        failed = failed || how != 0;
        --running;
    };
    for (int seed = first; seed < end; ++seed) {
        if (running == atOnce)
            wait_For_One();
        ++running;
        if (fork() == 0) {
            live(seed, attacks, wanted, notes + std::to_string(seed));
            // Without this the child would go on with the parent's loop and fork careers of its
            // own. It also skips the parent's cleanup at exit.
            _exit(0);
        }
    }
    // No file may be read before its writer has ended.
    while (running > 0)
        wait_For_One();

    curve all;
    std::ofstream kept;
    if (!wanted.words.at("keep").empty())
        kept.open(wanted.words.at("keep") + "/runs.txt");
    // Going by seed and not by who was ready first gives the same order each time.
    for (int seed = first; seed < end; ++seed) {
        const std::string file = notes + std::to_string(seed);
        std::ifstream from(file);
        for (run_note run; from >> run;) {
            all.add(run);
            // Without a folder to keep things in, the stream was never opened and this writes
            // nothing.
            kept << run;
        }
        std::filesystem::remove(file);
    }
    all.print(std::cout);
    if (failed)
        std::cerr << "a career ended before its time\n";
    return failed;
}

} // namespace

int main(int count, char** arguments) {
    wishes wanted;
    // Words and values come in pairs. A last word without a value shows the usage, and a word
    // given twice keeps its later value.
    for (int i = 1; i < count; i += 2) {
        const auto word = wanted.words.find(arguments[i]);
        if (word == wanted.words.end() || i + 1 == count) {
            std::cerr << usage;
            return 2;
        }
        word->second = arguments[i + 1];
    }
    return play(wanted);
}
