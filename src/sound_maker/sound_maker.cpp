// Turns a score (.music) or a recipe (.sound) into a WAV file: kova3_sound_maker SOURCE WAV

#include "sound_maker/recipe.h"
#include "sound_maker/score.h"

#include <cstdio>
#include <fstream>
#include <iterator>

// Returns 0 when the WAV is written, 1 when reading, playing or writing fails, and 2 for wrong
// arguments.
int main(int count, char** arguments) {
    if (count != 3) {
        std::fprintf(stderr, "usage: %s SOURCE WAV\n", arguments[0]);
        return 2;
    }
    const std::string source = arguments[1];
    std::ifstream file(source);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    // An empty file counts as unreadable too.
    if (!file || text.empty()) {
        std::fprintf(stderr, "%s cannot be read\n", source.c_str());
        return 1;
    }
    try {
        // Whatever does not end in .music is played as a recipe. The sound is complete before
        // writing starts, so a faulty text leaves an existing WAV untouched.
        const wave sound = source.ends_with(".music") ? play_Score(text) : play_Recipe(text);
        if (write_Wav(sound, arguments[2]))
            return 0;
        std::fprintf(stderr, "%s cannot be written\n", arguments[2]);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "%s, %s\n", source.c_str(), fault.what());
    }
    return 1;
}
