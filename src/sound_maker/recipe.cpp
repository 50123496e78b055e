/*
 * Builds one short sound from a text in which each line is a layer or a setting for the whole. A
 * layer's words become settings, these make a single-channel sound, and that is laid into a stereo
 * wave which grows as needed. Room, loudness and trimming come after the last layer, in that
 * order, so their lines may stand anywhere in the text. Faults in the text are thrown as
 * score_fault with the line number.
 */
#include "sound_maker/recipe.h"

#include "platform/data_file.h"
#include "sound_maker/instruments.h"
#include "sound_maker/notation.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <utility>
#include <vector>

namespace {

/// Numbers joined by ">" that a value runs through from the beginning to the end of a sound.
class curve {
public:
    // Needs at least one point, since at() takes one from their number.
    explicit curve(std::vector<double> values) : points(std::move(values)) {}

    // Spreads the points evenly over the sound and goes straight from one to the next. With
    // 400>800>600 a part of 0.75 is place 1.5, halfway between 800 and 600, so 700. At the very
    // end both neighbours are the last point.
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
    // Uses up the rest of the line, so any word that is not part of a pair must be taken before. A
    // key given twice keeps its last value.
    explicit layer_settings(score_line& from) : line(from.number) {
        for (std::string key, value; from.rest >> key;) {
            if (!(from.rest >> value))
                throw score_fault(line, "\"" + key + "\" lacks a value");
            values[key] = value;
        }
    }
    double number(const std::string& key, double otherwise) const {
        // Noted even when the fallback is used, because check_All_Asked compares what was written
        // with what was asked.
        asked.insert(key);
        const auto found = values.find(key);
        return found == values.end() ? otherwise : read(found->second);
    }
    /// Numbers or notes.
    curve run(const std::string& key, double otherwise) const {
        asked.insert(key);
        const auto found = values.find(key);
        if (found == values.end())
            return curve({otherwise});
        std::vector<double> points;
        std::istringstream parts(found->second);
        // Each part is tried as a note first and as a number second, so "c4>500" may mix both.
        for (std::string part; std::getline(parts, part, '>');)
            points.push_back(get_Hertz(part) > 0 ? get_Hertz(part) : read(part));
        return curve(std::move(points));
    }
    /// Once the layer has been made: a setting that nobody asked for is a slip of the pen.
    void check_All_Asked() const {
        for (const auto& [key, value] : values) {
            if (!asked.contains(key))
                throw score_fault(line, "\"" + key + "\" says nothing about this layer");
        }
    }

private:
    double read(const std::string& word) const {
        const std::optional<double> number = to_Exact<double>(word);
        if (!number)
            throw score_fault(line, "\"" + word + "\" is no number");
        return *number;
    }

    const int line;
    std::map<std::string, std::string> values;
    // Changes in const methods, as asking for a setting is what marks it as known.
    mutable std::set<std::string> asked;
};

/// A tone whose pitch, shape and mouth move: chirps, growls, jingles. The mouth is two places in the sound that ring.
std::vector<float> sing(const layer_settings& set) {
    // Every setting is read before the first sample, so that even those without effect here, such
    // as teeth without a mouth, count as asked.
    const double seconds = set.number("for", 0.3);
    const curve pitch = set.run("pitch", 440);
    const curve low = set.run("mouth", 0);
    const curve high = set.run("teeth", 0);
    const bool hasMouth = low.at(0) > 0;
    // An edge of 0 leaves only the first partial, a plain sine. A mouth needs many partials to
    // shape, hence 0.9.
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
        // Adding up the phase keeps the wave unbroken while the pitch moves; hertz times t would
        // jump in phase.
        phase += hertz / sampleRate;
        double sum = 0;
        double share = 1;
        // Partials stop at 12000 hertz, well below half the sample rate, beyond which they would
        // fold back as false tones.
        for (int h = 1; h <= 24 && hertz * h < 12000; ++h) {
            double ring = 1;
            if (hasMouth) {
                // Is 1 at the place itself and 0.5 one width away, so partials close to the mouth
                // or teeth stand out over the floor of 0.08.
                const auto near = [&](double place, double width) {
                    const double off = (hertz * h - place) / width;
                    return 1 / (1 + off * off);
                };
                ring = 0.08 + 1.2 * near(low.at(part), 130) + 0.8 * near(high.at(part), 220);
            }
            sum += share * ring * std::sin(6.283185307 * phase * h);
            share *= edge;
            // Too faint to matter from here on: with an edge of 0.5 this ends the sum after seven
            // partials.
            if (share < 0.01)
                break;
        }
        // Swings between 1 and 1 - growl, 31 times a second.
        const double rough = 1 - growl * (0.5 + 0.5 * std::sin(6.2832 * 31 * t));
        const double up = std::min(1.0, t / attack);
        // A fade of 1 falls in a straight line, a higher one drops sooner, and 0 keeps the full
        // level to the end.
        const double down = std::pow(std::max(0.0, 1 - part), fade);
        out[i] = static_cast<float>(sum * rough * up * down * 0.5);
    }
    return out;
}

/// Air: noise between two pitches that move.
std::vector<float> blow_Air(const layer_settings& set) {
    const double seconds = set.number("for", 0.2);
    const curve low = set.run("low", 400);
    const curve high = set.run("high", 6000);
    const double attack = set.number("attack", 0.003);
    const double fade = set.number("fade", 2);
    std::vector<float> out(static_cast<std::size_t>(seconds * sampleRate));
    // A fixed start gives the same noise on each run, so a recipe makes the same sound again.
    std::uint32_t state = 777;
    double slow = 0, fast = 0, faster = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        const double t = 1.0 * i / sampleRate;
        const double part = t / seconds;
        state = state * 1664525u + 1013904223u;
        // The upper 24 bits divided by 2^23 run from 0 to just under 2, so the noise lies between
        // -1 and 1.
        const double noise = static_cast<double>(state >> 8) / 8388608 - 1;
        // Two smoothing steps in a row take away what lies above high. The third follows only what
        // lies below low, and subtracting it leaves the band between them. At 6000 hertz a step
        // covers about 0.57 of the distance, at 400 hertz about 0.06.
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
    // The level falls to about 0.37 after 0.03 seconds and to about 0.04 after 0.1. A note shorter
    // than the held time is left alone.
    constexpr double life = 0.03;
    const auto held = static_cast<std::size_t>(seconds * sampleRate);
    for (std::size_t i = held; i < note.size(); ++i)
        note[i] *= static_cast<float>(std::exp(-(static_cast<double>(i - held)) / (life * sampleRate)));
}

/// Takes off the end that nobody hears; it would count as a sound that still plays.
void trim(wave& sound) {
    constexpr float heard = 0.0005F;
    std::size_t end = sound.size();
    // Both channels must be quiet, or a sound far to one side would lose its end. A silent wave
    // shrinks to nothing.
    while (end > 0 && std::abs(sound.left[end - 1]) < heard && std::abs(sound.right[end - 1]) < heard)
        --end;
    sound.resize(end);
    // The cut may fall on a sample that is not zero, which would click, so the last 220 samples or
    // fewer slide down to 0.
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
    for (score_line& line : read_Lines(text)) {
        const std::string& first = line.first;
        if (first == "room") {
            line.take(room, roomSeconds);
            continue;
        }
        if (first == "loudness") {
            line.take(loudness);
            continue;
        }
        const bool isPlayed = is_Instrument(first);
        std::string what;
        // The note or drum must be taken before the settings, which would otherwise read it as a
        // key.
        if (isPlayed)
            line.take(what);
        const layer_settings set(line);
        std::vector<float> made;
        if (first == "tone" || first == "voice") {
            made = sing(set);
        } else if (first == "air") {
            made = blow_Air(set);
        } else if (first == "drums") {
            made = play_Drum(what[0], set.number("strength", 0.9));
            if (made.empty())
                throw score_fault(line.number, "there is no drum \"" + what + '"');
            // Without "for" the held time is the whole stroke, so damping changes practically
            // nothing.
            damp(made, set.number("for", 1.0 * made.size() / sampleRate));
        } else if (isPlayed) {
            if (get_Hertz(what) <= 0)
                throw score_fault(line.number, "\"" + what + "\" is no note");
            made = play_Note(first, get_Hertz(what), set.number("for", 0.3), set.number("strength", 0.8));
            damp(made, set.number("for", 0.3));
        } else {
            throw score_fault(line.number, "there is no layer \"" + first + "\"");
        }
        lay(out, made, set.number("at", 0), set.number("vol", 1), set.number("side", 0), false);
        // Comes after the layer is made and laid, since only then has every setting it knows been
        // asked for, at, vol and side included.
        set.check_All_Asked();
    }
    add_Room(out, room, roomSeconds, false);
    // The room is already in the sound, so it counts towards the loudness. Trimming follows
    // because its threshold is meant for the final level.
    level_Out(out, loudness);
    trim(out);
    return out;
}
