/*
 * Prints each distinct text once to stderr and remembers whether a gap was among them.
 */
#include "platform/report.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <set>

void report_Once(const std::string& fault) {
    // Drawings are also read beside the game.
    static std::mutex one;
    static std::set<std::string> said;
    const std::lock_guard alone(one);
    // The insert also tells whether the text is new, so a repeat stays silent.
    if (said.insert(fault).second)
        std::fprintf(stderr, "kova3: %s\n", fault.c_str());
}

static std::atomic<bool> hasGap = false;

void report_Gap(const std::string& fault) {
    hasGap = true;
    report_Once(fault);
}

bool was_Gap_Found() {
    return hasGap;
}
