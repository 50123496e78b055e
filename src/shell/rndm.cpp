/*
 * Steps one shared sequence by multiplication and remainder, and scales its state to the range
 * asked for.
 */
#include "shell/rndm.h"

#include <cmath>

namespace {
constexpr std::uint32_t modulus = 2147483647;
constexpr std::uint64_t multiplier = 16807;
} // namespace

void Rndm::seed(std::uint32_t value) {
    storedSeed = value;
    state = value % modulus;
    // The sequence would never leave 0.
    if (state == 0)
        state = 1;
}

double Rndm::random() {
    // The 64-bit multiplier widens the product, which would overflow 32 bits.
    state = static_cast<std::uint32_t>(state * multiplier % modulus);
    // The largest state, 2147483646, gives about 1 - 4.66e-10, so the sum stays below 1.
    return 1.0 * state / modulus + 0.000000000233;
}

int Rndm::integer(double min, double max) {
    return static_cast<int>(std::floor(Float(min, max)));
}
