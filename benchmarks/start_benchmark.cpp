// From the start of the program to the first picture of the title, against the time that the plain converter takes for
// the same drawing. The ratio should stay below 1.1.

#include "platform/own_folder.h"

#include <chrono>
#include <cstdio>
#include <string>

#include <benchmark/benchmark.h>

namespace {

double get_Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

/// Seconds until the command has ended, or until the moment that it prints; below 0 when it fails.
double measure(const std::string& command) {
    const double start = get_Now();
    FILE* output = popen(command.c_str(), "r");
    double end = 0;
    const bool isTold = output && std::fscanf(output, "%lf", &end) == 1;
    if (!output || pclose(output) != 0)
        return -1;
    return (isTold ? end : get_Now()) - start;
}

void Start(benchmark::State& state) {
    const std::string title = find_Own_Folder("assets") / "art/menus/bg_main.svg";
    const std::string convert = "rsvg-convert '" + title + "' >/dev/null";
    const std::string open = "SDL_VIDEODRIVER=dummy SDL_AUDIODRIVER=dummy '" + std::string(KOVA3_PROGRAM) + "' --once";
    double plain = 0, own = 0;
    for (auto _ : state) {
        const double convertTime = measure(convert);
        const double openTime = measure(open);
        if (convertTime < 0 || openTime < 0) {
            state.SkipWithError("the converter or the game could not be started");
            break;
        }
        plain += convertTime;
        own += openTime;
        state.SetIterationTime(openTime);
    }
    state.counters["ratio"] = own / plain;
}
BENCHMARK(Start)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

} // namespace
