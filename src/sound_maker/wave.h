#pragma once

#include <cstddef>
#include <string>
#include <vector>

constexpr int sampleRate = 44100;

/// Stereo sound in memory, 1 being full volume.
struct wave {
    std::vector<float> left;
    std::vector<float> right;

    std::size_t size() const { return left.size(); }
    void resize(std::size_t samples) {
        left.resize(samples);
        right.resize(samples);
    }
};

/// Lays a sound of one channel over another, from `start` seconds on. `side` goes from -1, left, to 1, right. In a loop
/// whatever runs over the end goes on at the beginning.
void lay(wave& onto, const std::vector<float>& note, double start, double volume, double side, bool loops);

/// Adds the sound of a room. In a loop the room already sounds when it begins, so that the seam cannot be heard.
void add_Room(wave& sound, double amount, double seconds, bool loops);

/// Brings the sound to the given mean loudness; peaks are bent, never cut.
void level_Out(wave& sound, double loudness);

/// Writes 16-bit WAV; false when the file cannot be written whole.
[[nodiscard]] bool write_Wav(const wave& sound, const std::string& file);
