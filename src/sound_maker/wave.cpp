/*
 * Mixes single-channel sounds into a stereo wave, gives it a room and an even loudness, and writes
 * it as a WAV file. Samples are added without a limit while mixing; level_Out brings them into
 * range afterwards, so it belongs after the last lay and add_Room. For loops, notes and room both
 * run on from the end into the beginning, and the length stays as it is.
 */
#include "sound_maker/wave.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <fstream>

namespace {

/// Eight delay lines that feed each other, each a little duller at every turn.
class room {
public:
    explicit room(double seconds) {
        constexpr std::array lengths{1487, 1601, 1867, 2053, 2251, 2399, 2617, 2797};
        for (std::size_t i = 0; i < lines.size(); ++i) {
            lines[i].memory.assign(lengths[i], 0);
            // After the given seconds a sound has faded to a thousandth, whatever the length of
            // its line. For 1.4 seconds the line of 1487 samples keeps about 0.85 per turn.
            lines[i].keep = static_cast<float>(std::pow(0.001, lengths[i] / (seconds * sampleRate)));
        }
    }

    std::pair<float, float> run(float left, float right) {
        std::array<float, 8> out;
        float sum = 0;
        // All outputs must be known before any line is written, because each takes in the sum of
        // all.
        for (std::size_t i = 0; i < lines.size(); ++i) {
            line& l = lines[i];
            l.dull += 0.45f * (l.memory[l.at] - l.dull);
            out[i] = l.dull * l.keep;
            sum += out[i];
        }
        for (std::size_t i = 0; i < lines.size(); ++i) {
            line& l = lines[i];
            // Taking off a quarter of the sum spreads sound among the eight lines without adding
            // or losing energy: eight outputs of 1 become eight of -1. Only keep and dull make it
            // fade, so another number of lines needs another factor, 2 divided by that number.
            l.memory[l.at] = (i % 2 ? right : left) + out[i] - sum * 0.25f;
            l.at = (l.at + 1) % l.memory.size();
        }
        return {out[0] + out[2] - out[4] - out[6], out[1] + out[3] - out[5] - out[7]};
    }

private:
    struct line {
        std::vector<float> memory;
        std::size_t at = 0;
        float dull = 0;
        float keep = 0;
    };
    std::array<line, 8> lines;
};

} // namespace

// In a loop the wave must already have its length, since places are wrapped by it. The start must
// not be negative.
void lay(wave& onto, const std::vector<float>& note, double start, double volume, double side, bool loops) {
    const auto from = static_cast<std::size_t>(start * sampleRate);
    if (!loops && onto.size() < from + note.size())
        onto.resize(from + note.size());
    // The squares of both factors add up to volume squared, so a sound stays equally strong
    // wherever it stands: 0.71 on each side in the middle, 1 and 0 at the far left.
    const auto left = static_cast<float>(volume * std::sqrt(0.5 * (1 - side)));
    const auto right = static_cast<float>(volume * std::sqrt(0.5 * (1 + side)));
    for (std::size_t i = 0; i < note.size(); ++i) {
        const std::size_t at = loops ? (from + i) % onto.size() : from + i;
        onto.left[at] += note[i] * left;
        onto.right[at] += note[i] * right;
    }
}

void add_Room(wave& sound, double amount, double seconds, bool loops) {
    if (amount <= 0)
        return;
    room hall(seconds);
    if (loops) {
        // A first pass only fills the delay lines and its output is dropped; the second then
        // starts with the echoes of the end.
        for (std::size_t i = 0; i < sound.size(); ++i)
            hall.run(sound.left[i], sound.right[i]);
    } else {
        // Makes space for the echoes after the last note.
        sound.resize(sound.size() + static_cast<std::size_t>(seconds * sampleRate));
    }
    const auto wet = static_cast<float>(amount * 0.5);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const auto [left, right] = hall.run(sound.left[i], sound.right[i]);
        sound.left[i] += left * wet;
        sound.right[i] += right * wet;
    }
}

void level_Out(wave& sound, double loudness) {
    // Silence between the notes of a short sound must not count, or it would come out too loud.
    double power = 0;
    double heard = 0;
    for (std::size_t i = 0; i < sound.size(); ++i) {
        const double both = 0.5 * (sound.left[i] * sound.left[i] + sound.right[i] * sound.right[i]);
        if (both > 1e-5) {
            power += both;
            ++heard;
        }
    }
    // Nothing was heard, so there is no mean to divide by, and the wave stays as it is.
    if (heard == 0)
        return;
    const auto gain = static_cast<float>(loudness / std::sqrt(power / heard));
    const auto bend = [gain](float& sample) {
        const float x = sample * gain;
        const float size = std::abs(x);
        // Up to 0.6 samples stay straight, and above that they approach 0.98: a 1 becomes about
        // 0.9. The curve leaves 0.6 with the same slope, so the bend has no corner.
        sample = size < 0.6f ? x : std::copysign(0.6f + 0.38f * std::tanh((size - 0.6f) / 0.38f), x);
    };
    std::ranges::for_each(sound.left, bend);
    std::ranges::for_each(sound.right, bend);
}

bool write_Wav(const wave& sound, const std::string& file) {
    std::ofstream out(file, std::ios::binary);
    // Lowest byte first, as WAV demands, whatever the order of the machine.
    const auto put = [&out](std::uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i)
            out.put(static_cast<char>(value >> (8 * i)));
    };
    const auto bytes = static_cast<std::uint32_t>(sound.size() * 4);
    out << "RIFF";
    // Counts all that follows this number: 36 more bytes of header and the samples.
    put(36 + bytes, 4);
    out << "WAVEfmt ";
    put(16, 4);
    put(1, 2); // plain samples
    put(2, 2); // channels
    put(sampleRate, 4);
    put(sampleRate * 4, 4);
    put(4, 2);
    put(16, 2);
    out << "data";
    put(bytes, 4);
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // Left and right take turns. A negative sample wraps to its two's complement, -1 becoming
        // 65535.
        for (const float sample : {sound.left[i], sound.right[i]})
            put(static_cast<std::uint16_t>(std::lround(std::clamp(sample, -1.f, 1.f) * 32767)), 2);
    }
    return static_cast<bool>(out.flush());
}
