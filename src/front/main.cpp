#include "front/show.h"
#include "platform/library.h"
#include "shell/check.h"

#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

namespace {

int check() {
    const fault_list faults = check_All();
    for (const std::string& line : faults.get())
        std::fprintf(stderr, "%s\n", line.c_str());
    return faults.get().empty() ? 0 : 1;
}

int explain() {
    std::fputs("kova3                                  opens the game\n"
               "kova3 --drive SCRIPT                   plays what a script says; see docs/driving.md\n"
               "kova3 --show CLIP [FRAME] FILE [SCALE] draws a clip into a PNG file\n"
               "kova3 --check                          looks for faults in the tables and drawings\n",
               stderr);
    return 2;
}

} // namespace

int main(int count, char** written) {
    const std::vector<std::string> words(written + 1, written + count);
    library::get().set_Folder(std::string(KOVA3_ASSETS) + "/art");
    const std::string what = words.empty() ? "" : words[0];
    if (what == "--check")
        return check();
    if (what == "--show" && words.size() >= 3) {
        const bool hasScale = words.size() > 3 && words.back().find_first_not_of("0123456789.") == std::string::npos;
        const double scale = hasScale ? std::atof(words.back().c_str()) : 1;
        const std::size_t file = words.size() - (hasScale ? 2 : 1);
        return show_Clip(words[1], file > 2 ? words[2] : "1", scale, words[file]) ? 0 : 1;
    }
    return explain();
}
