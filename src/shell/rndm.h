#pragma once

#include <cstddef>
#include <cstdint>

/// The one random source of the game's rules. All rules of a run share one sequence, so the same seed and the same
/// steps give the same game. What only looks random has a source of its own.
class Rndm {
public:
    static std::uint32_t seed() { return storedSeed; }
    static void seed(std::uint32_t value);
    static std::uint32_t currentSeed() { return state; }

    /// Above 0 and below 1.
    static double random();
    static double Float(double min, double max) { return random() * (max - min) + min; }
    static double Float(double max) { return Float(0, max); }
    static bool boolean(double chance = 0.5) { return random() < chance; }
    static int sign(double chance = 0.5) { return random() < chance ? 1 : -1; }
    static int bit(double chance = 0.5) { return random() < chance ? 1 : 0; }
    /// A whole number from min to max - 1.
    static int integer(double min, double max);
    static int integer(double max) { return integer(0, max); }
    /// One of a list that is not empty.
    template <class list>
    static auto& one_Of(list& from) {
        return from[static_cast<std::size_t>(integer(0, static_cast<double>(from.size())))];
    }
    /// The stored seed becomes the state reached; the sequence goes on.
    static void reset() { storedSeed = state; }

private:
    static inline std::uint32_t storedSeed = 1;
    static inline std::uint32_t state = 1;
};
