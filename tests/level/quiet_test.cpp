#include "level/test_level.h"

#include <cstdlib>
#include <new>

#include <gtest/gtest.h>

// A program of its own: here everything that asks for memory is counted. Inlined by half, the pair would look
// mismatched.

namespace {
long allocations = 0;
}

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size);
}
void* operator new(std::size_t size) {
    if (void* made = operator new(size, std::nothrow))
        return made;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* what) noexcept {
    std::free(what);
}
[[gnu::noinline]] void operator delete(void* what, std::size_t) noexcept {
    std::free(what);
}

TEST(quiet, a_tick_in_which_nothing_happens_asks_for_no_memory) {
    test_level level;
    for (int i = 1; i <= 6; ++i)
        level.place(25, 5, i);
    for (critter_Tower* who : level.screen->myBattle.get_Tower_List())
        who->y = 100000;
    for (int i = 0; i < 30; ++i)
        level.add_Enemy(25, 5).stopped = 1;
    level.run(60);
    const long before = allocations;
    level.run(60);
    EXPECT_EQ(allocations, before);
}
