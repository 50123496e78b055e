#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <thread>

/// A sound file as samples, two sides side by side. It is read beside the game: what has been read can be played while
/// the rest is still to come.
class sound_file {
public:
    static constexpr int rate = 44100;
    static constexpr int sides = 2;

    explicit sound_file(const std::filesystem::path& file);

    /// How many samples the whole sound has; 0 for a file that cannot be played.
    std::size_t get_Length() const { return length; }
    /// How many of them are there.
    std::size_t get_Ready() const { return ready.load(std::memory_order_acquire); }
    const std::int16_t* get_Samples() const { return samples.get(); }
    /// What lies before that sample is wanted at once; the rest is read at leisure, so that the game has the machine.
    void need(std::size_t upTo) const { needed = upTo; }

private:
    /// Not filled beforehand, which would hold up the start: only what is ready may be read.
    std::unique_ptr<std::int16_t[]> samples;
    std::size_t length = 0;
    std::atomic<std::size_t> ready = 0;
    mutable std::atomic<std::size_t> needed = 0;
    std::jthread reader;
};
