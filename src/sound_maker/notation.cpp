/*
 * Reads the words that scores and recipes share: lines stripped of remarks, and names of notes and
 * chords turned into hertz. A name first becomes a semitone key, its letter giving the step above
 * c and a sharp or flat moving it by one, and the key becomes hertz last. A name that cannot be
 * read gives 0 or an empty list instead of a throw, so a caller can try one reading after another.
 */
#include "sound_maker/notation.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <iterator>
#include <map>
#include <string_view>

namespace {

// The place in the string is the number of semitones above c: c is 0, e 4, f 5, b 11.
int get_Step(char letter) {
    constexpr std::string_view letters = "c d ef g a b";
    const auto at = letters.find(letter);
    return at == std::string_view::npos || letter == ' ' ? -1 : static_cast<int>(at);
}

double from_Key(int key) {
    return 440 * std::pow(2, (key - 69) / 12.0);
}

} // namespace

std::vector<score_line> read_Lines(const std::string& text) {
    std::vector<score_line> lines;
    std::istringstream all(text);
    std::string written;
    // Blank lines are dropped but still counted, so that a fault names the line as an editor shows
    // it.
    for (int number = 1; std::getline(all, written); ++number) {
        score_line line{number, {}, std::istringstream(written.substr(0, written.find("//")))};
        if (line.rest >> line.first)
            lines.push_back(std::move(line));
    }
    return lines;
}

double get_Hertz(const std::string& note) {
    if (note.size() < 2)
        return 0;
    const int step = get_Step(note[0]);
    std::size_t at = 1;
    int shift = 0;
    // A b is a flat only when something follows it: "bb3" is b flat, while "b3" has no shift.
    if (note[at] == '#' || (note[at] == 'b' && note.size() > 2))
        shift = note[at++] == '#' ? 1 : -1;
    if (step < 0 || at + 1 != note.size() || !std::isdigit(note[at]))
        return 0;
    // For "a4" this is 12 * 5 + 9 = 69, the key of 440 hertz.
    return from_Key(12 * (note[at] - '0' + 1) + step + shift);
}

std::vector<double> get_Chord(const std::string& symbol) {
    const int root = get_Step(static_cast<char>(std::tolower(symbol[0])));
    // The capital tells a chord from a note, so "a4" is never taken for one.
    if (root < 0 || !std::isupper(symbol[0]))
        return {};
    std::size_t at = 1;
    int shift = 0;
    if (at < symbol.size() && (symbol[at] == '#' || symbol[at] == 'b'))
        shift = symbol[at++] == '#' ? 1 : -1;
    static const std::map<std::string, std::vector<int>> kinds = {
        {"", {0, 4, 7}},           {"m", {0, 3, 7}},       {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
        {"maj7", {0, 4, 7, 11}},   {"6", {0, 4, 7, 9}},    {"sus", {0, 5, 7}},   {"dim", {0, 3, 6}},
        {"add9", {0, 4, 7, 14}},   {"m6", {0, 3, 7, 9}},   {"aug", {0, 4, 8}},   {"5", {0, 7, 12}},
        {"m9", {0, 3, 7, 10, 14}}, {"dim7", {0, 3, 6, 9}},
    };
    const auto kind = kinds.find(symbol.substr(at));
    if (kind == kinds.end())
        return {};
    std::vector<int> keys;
    // Keys end up from 55 to 66: C has 48, 52 and 55, which become 60, 64 and 55.
    for (const int step : kind->second) {
        // Every chord lies in the same octave and a half, so that the inner voices move little from one to the next.
        int key = 48 + (root + shift + step) % 12;
        if (key < 55)
            key += 12;
        keys.push_back(key);
    }
    std::ranges::sort(keys);
    std::vector<double> pitches;
    std::ranges::transform(keys, std::back_inserter(pitches), from_Key);
    return pitches;
}
