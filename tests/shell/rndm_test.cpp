/*
 * Checks the generator's fixed sequence and seeds that might stall it.
 */
#include "shell/rndm.h"

#include <gtest/gtest.h>

TEST(rndm, follows_the_same_sequence_from_the_same_seed) {
    Rndm::seed(1);
    EXPECT_DOUBLE_EQ(Rndm::random(), 16807.0 / 2147483647 + 2.33e-10);
    Rndm::random();
    // Two steps from seed 1: 16807 * 16807 = 282475249, still below 2147483647.
    EXPECT_EQ(Rndm::currentSeed(), 282475249u);
}

TEST(rndm, never_freezes) {
    for (const std::uint32_t seed : {0u, 2147483647u, 4294967294u}) {
        Rndm::seed(seed);
        const double first = Rndm::random();
        EXPECT_GT(first, 0);
        EXPECT_NE(first, Rndm::random());
    }
}
