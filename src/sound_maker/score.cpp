#include "sound_maker/score.h"

#include "sound_maker/instruments.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <sstream>
#include <string_view>

namespace {

int get_Step(char letter) {
    constexpr std::string_view letters = "c d ef g a b";
    const auto at = letters.find(letter);
    return at == std::string_view::npos || letter == ' ' ? -1 : static_cast<int>(at);
}

double from_Key(int key) {
    return 440 * std::pow(2, (key - 69) / 12.0);
}

/// The keys of a chord symbol such as C, Am, F#m7 or Gsus, laid close round middle C; empty when it is none.
std::vector<int> get_Chord(const std::string& symbol) {
    const int root = get_Step(static_cast<char>(std::tolower(symbol[0])));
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
    for (const int step : kind->second) {
        // Every chord lies in the same octave and a half, so that the inner voices move little from one to the next.
        int key = 48 + (root + shift + step) % 12;
        if (key < 55)
            key += 12;
        keys.push_back(key);
    }
    std::ranges::sort(keys);
    return keys;
}

void lay(wave& onto, const std::vector<float>& note, double start, double volume, double side, bool wraps) {
    const auto from = static_cast<std::size_t>(start * sampleRate);
    if (!wraps && onto.size() < from + note.size())
        onto.resize(from + note.size());
    const auto left = static_cast<float>(volume * std::sqrt(0.5 * (1 - side)));
    const auto right = static_cast<float>(volume * std::sqrt(0.5 * (1 + side)));
    for (std::size_t i = 0; i < note.size(); ++i) {
        const std::size_t at = wraps ? (from + i) % onto.size() : from + i;
        onto.left[at] += note[i] * left;
        onto.right[at] += note[i] * right;
    }
}

struct voice {
    std::string instrument;
    double volume = 1;
    double side = 0;
};

struct section {
    std::map<std::string, std::vector<std::string>> lines;
    std::size_t columns = 0;
};

struct score {
    double tempo = 110;
    int grid = 2;
    double swing = 0;
    double room = 0.2;
    double roomSeconds = 1.4;
    double loudness = 0.14;
    bool loops = false;
    std::map<std::string, voice> voices;
    std::map<std::string, section> sections;
    std::vector<std::string> order;
};

score read_Score(const std::string& text) {
    score s;
    std::istringstream lines(text);
    std::string line;
    std::string current;
    for (int number = 1; std::getline(lines, line); ++number) {
        line = line.substr(0, line.find("//"));
        std::istringstream words(line);
        std::string first;
        if (!(words >> first))
            continue;
        if (first == "tempo") {
            words >> s.tempo;
        } else if (first == "grid") {
            words >> s.grid;
        } else if (first == "swing") {
            words >> s.swing;
        } else if (first == "room") {
            words >> s.room >> s.roomSeconds;
        } else if (first == "loudness") {
            words >> s.loudness;
        } else if (first == "loop") {
            s.loops = true;
        } else if (first == "voice") {
            std::string name;
            voice v;
            words >> name >> v.instrument >> v.volume >> v.side;
            if (!is_Instrument(v.instrument))
                throw score_fault(number, "there is no instrument \"" + v.instrument + "\"");
            s.voices[name] = v;
        } else if (first == "order") {
            for (std::string name; words >> name;)
                s.order.push_back(name);
        } else if (first == "section") {
            words >> current;
        } else if (s.voices.contains(first) && !current.empty()) {
            std::vector<std::string>& columns = s.sections[current].lines[first];
            for (std::string column; words >> column;) {
                if (column != "|")
                    columns.push_back(column);
            }
        } else {
            throw score_fault(number, "\"" + first + "\" is neither a setting nor a voice");
        }
        if (words.fail() && !words.eof())
            throw score_fault(number, "\"" + first + "\" lacks a number");
    }
    for (auto& [name, part] : s.sections) {
        for (const auto& [who, columns] : part.lines)
            part.columns = std::max(part.columns, columns.size());
        for (const auto& [who, columns] : part.lines) {
            if (part.columns % columns.size() != 0)
                throw score_fault(0, "section " + name + ": " + who + " has " + std::to_string(columns.size()) +
                                         " columns, which do not fill " + std::to_string(part.columns));
        }
    }
    for (const std::string& name : s.order) {
        if (!s.sections.contains(name))
            throw score_fault(0, "there is no section \"" + name + "\"");
    }
    return s;
}

/// What one column says: the notes that begin there and how strongly.
struct column {
    std::vector<double> pitches;
    std::string drums;
    double strength = 0.75;
};

column read_Column(std::string word, const std::string& instrument, const std::string& where) {
    column c;
    while (word.ends_with('!') || word.ends_with(',')) {
        c.strength += word.back() == '!' ? 0.2 : -0.25;
        word.pop_back();
    }
    if (instrument == "drums") {
        c.drums = word;
        return c;
    }
    if (std::isupper(word[0])) {
        for (const int key : get_Chord(word))
            c.pitches.push_back(from_Key(key));
    } else {
        std::istringstream notes(word);
        for (std::string note; std::getline(notes, note, '+');) {
            if (const double hertz = get_Hertz(note); hertz > 0)
                c.pitches.push_back(hertz);
        }
    }
    if (c.pitches.empty())
        throw score_fault(0, where + ": \"" + word + "\" is no note");
    return c;
}

} // namespace

double get_Hertz(const std::string& note) {
    if (note.size() < 2)
        return 0;
    const int step = get_Step(note[0]);
    std::size_t at = 1;
    int shift = 0;
    if (note[at] == '#' || (note[at] == 'b' && note.size() > 2))
        shift = note[at++] == '#' ? 1 : -1;
    if (step < 0 || at + 1 != note.size() || !std::isdigit(note[at]))
        return 0;
    return from_Key(12 * (note[at] - '0' + 1) + step + shift);
}

wave play_Score(const std::string& text) {
    const score s = read_Score(text);
    const double width = 60 / s.tempo / s.grid;
    std::size_t columns = 0;
    for (const std::string& name : s.order)
        columns += s.sections.at(name).columns;
    wave out;
    out.resize(static_cast<std::size_t>(columns * width * sampleRate));

    std::size_t begin = 0;
    for (const std::string& name : s.order) {
        const section& part = s.sections.at(name);
        for (const auto& [who, line] : part.lines) {
            const voice& v = s.voices.at(who);
            for (std::size_t i = 0; i < part.columns; ++i) {
                const std::string& word = line[i % line.size()];
                if (word == "." || word == "-")
                    continue;
                const column c = read_Column(word, v.instrument, name + " " + who);
                std::size_t held = 1;
                while (i + held < part.columns && line[(i + held) % line.size()] == "-")
                    ++held;
                // Off-beats come late by the swing, and nobody plays quite like a machine.
                const double late = i % 2 ? s.swing * width : 0;
                const double human = 0.004 * std::sin(12.9898 * (begin + i) + who.size());
                const double start = std::max(0.0, (begin + i) * width + late + human);
                const double strength = std::clamp(c.strength + 0.05 * std::sin(7.3 * (begin + i)), 0.1, 1.0);
                for (const char drum : c.drums)
                    lay(out, play_Drum(drum, strength), start, v.volume, v.side, s.loops);
                for (std::size_t n = 0; n < c.pitches.size(); ++n) {
                    const double volume = v.volume / std::sqrt(static_cast<double>(c.pitches.size()));
                    lay(out, play_Note(v.instrument, c.pitches[n], held * width * 0.95, strength), start + 0.011 * n,
                        volume, v.side, s.loops);
                }
            }
        }
        begin += part.columns;
    }
    add_Room(out, s.room, s.roomSeconds, s.loops);
    level_Out(out, s.loudness);
    return out;
}

namespace {

/// Numbers joined by ">" that a value runs through from the beginning to the end of a sound.
class curve {
public:
    explicit curve(const std::string& word) {
        std::istringstream parts(word);
        for (std::string part; std::getline(parts, part, '>');)
            points.push_back(get_Hertz(part) > 0 ? get_Hertz(part) : std::stod(part));
    }
    double at(double part) const {
        const double place = std::clamp(part, 0.0, 1.0) * (points.size() - 1);
        const auto from = static_cast<std::size_t>(place);
        const std::size_t to = std::min(from + 1, points.size() - 1);
        return points[from] + (points[to] - points[from]) * (place - from);
    }

private:
    std::vector<double> points;
};

/// The settings of one layer by name, such as "at .2 for .5 vol .8".
class layer_settings {
public:
    layer_settings(std::istringstream& words, int line) {
        for (std::string key, value; words >> key;) {
            if (!(words >> value))
                throw score_fault(line, "\"" + key + "\" lacks a value");
            values[key] = value;
        }
    }
    std::string text(const std::string& key, const std::string& otherwise) const {
        const auto found = values.find(key);
        return found == values.end() ? otherwise : found->second;
    }
    double number(const std::string& key, double otherwise) const {
        const auto found = values.find(key);
        return found == values.end() ? otherwise : std::stod(found->second);
    }

private:
    std::map<std::string, std::string> values;
};

/// A tone whose pitch, shape and mouth move: chirps, growls, jingles. The mouth is two places in the sound that ring.
std::vector<float> sing(const layer_settings& set) {
    const double seconds = set.number("for", 0.3);
    const curve pitch(set.text("pitch", "440"));
    const curve low(set.text("mouth", "0"));
    const curve high(set.text("teeth", "0"));
    const bool hasMouth = low.at(0) > 0;
    const double edge = set.number("edge", hasMouth ? 0.9 : 0);
    const double attack = set.number("attack", 0.01);
    const double rate = set.number("rate", 6);
    const double depth = set.number("wobble", 0);
    const double growl = set.number("growl", 0);
    const double fade = set.number("fade", 1);
    std::vector<float> out(static_cast<std::size_t>(seconds * sampleRate));
    double phase = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double t = 1.0 * i / sampleRate;
        const double part = t / seconds;
        const double hertz = pitch.at(part) * (1 + depth * std::sin(6.2832 * rate * t));
        phase += hertz / sampleRate;
        double sum = 0;
        double share = 1;
        for (int h = 1; h <= 24 && hertz * h < 12000; ++h) {
            double ring = 1;
            if (hasMouth) {
                const auto near = [&](double place, double width) {
                    const double off = (hertz * h - place) / width;
                    return 1 / (1 + off * off);
                };
                ring = 0.08 + 1.2 * near(low.at(part), 130) + 0.8 * near(high.at(part), 220);
            }
            sum += share * ring * std::sin(6.283185307 * phase * h);
            share *= edge;
            if (share < 0.01)
                break;
        }
        const double rough = 1 - growl * (0.5 + 0.5 * std::sin(6.2832 * 31 * t));
        const double up = std::min(1.0, t / attack);
        const double down = std::pow(std::max(0.0, 1 - part), fade);
        out[i] = static_cast<float>(sum * rough * up * down * 0.5);
    }
    return out;
}

/// Air: noise between two pitches that move.
std::vector<float> blow_Air(const layer_settings& set) {
    const double seconds = set.number("for", 0.2);
    const curve low(set.text("low", "400"));
    const curve high(set.text("high", "6000"));
    const double attack = set.number("attack", 0.003);
    const double fade = set.number("fade", 2);
    std::vector<float> out(static_cast<std::size_t>(seconds * sampleRate));
    std::uint32_t state = 777;
    double slow = 0, fast = 0, faster = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double t = 1.0 * i / sampleRate;
        const double part = t / seconds;
        state = state * 1664525u + 1013904223u;
        const double noise = static_cast<double>(state >> 8) / 8388608 - 1;
        fast += (1 - std::exp(-6.2832 * high.at(part) / sampleRate)) * (noise - fast);
        faster += (1 - std::exp(-6.2832 * high.at(part) / sampleRate)) * (fast - faster);
        slow += (1 - std::exp(-6.2832 * low.at(part) / sampleRate)) * (faster - slow);
        out[i] = static_cast<float>((faster - slow) * std::min(1.0, t / attack) *
                                    std::pow(std::max(0.0, 1 - part), fade) * 1.6);
    }
    return out;
}

/// A hand on the string or the bar: what rings on after its time is gone within a moment.
void damp(std::vector<float>& note, double seconds) {
    constexpr double life = 0.03;
    const auto held = static_cast<std::size_t>(seconds * sampleRate);
    for (std::size_t i = held; i < note.size(); ++i)
        note[i] *= static_cast<float>(std::exp(-(static_cast<double>(i - held)) / (life * sampleRate)));
}

/// Takes off the end that nobody hears; it would count as a sound that still plays.
void trim(wave& sound) {
    constexpr float heard = 0.0005F;
    std::size_t end = sound.size();
    while (end > 0 && std::abs(sound.left[end - 1]) < heard && std::abs(sound.right[end - 1]) < heard)
        --end;
    sound.resize(end);
    const std::size_t fall = std::min<std::size_t>(end, sampleRate / 200);
    for (std::size_t i = 0; i < fall; ++i) {
        const float left = static_cast<float>(i) / static_cast<float>(fall);
        sound.left[end - 1 - i] *= left;
        sound.right[end - 1 - i] *= left;
    }
}

} // namespace

wave play_Recipe(const std::string& text) {
    wave out;
    double room = 0;
    double roomSeconds = 0.8;
    double loudness = 0.2;
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        line = line.substr(0, line.find("//"));
        std::istringstream words(line);
        std::string first;
        if (!(words >> first))
            continue;
        if (first == "room") {
            words >> room >> roomSeconds;
            continue;
        }
        if (first == "loudness") {
            words >> loudness;
            continue;
        }
        const bool isPlayed = is_Instrument(first);
        std::string what;
        if (isPlayed)
            words >> what;
        const layer_settings set(words, number);
        std::vector<float> made;
        if (first == "tone" || first == "voice") {
            made = sing(set);
        } else if (first == "air") {
            made = blow_Air(set);
        } else if (first == "drums") {
            made = play_Drum(what[0], set.number("strength", 0.9));
        } else if (isPlayed) {
            if (get_Hertz(what) <= 0)
                throw score_fault(number, "\"" + what + "\" is no note");
            made = play_Note(first, get_Hertz(what), set.number("for", 0.3), set.number("strength", 0.8));
            damp(made, set.number("for", 0.3));
        } else {
            throw score_fault(number, "there is no layer \"" + first + "\"");
        }
        lay(out, made, set.number("at", 0), set.number("vol", 1), set.number("side", 0), false);
    }
    add_Room(out, room, roomSeconds, false);
    level_Out(out, loudness);
    trim(out);
    return out;
}
