#include "save_service/work_queue.h"

#include <cstdio>

std::string work_queue::run(const work& what) {
    piece mine{what, {}, {}};
    std::unique_lock hold(lock);
    waiting.push_back(&mine);
    hasEnded.wait(hold, [&] { return mine.isDone || !isBusy; });
    if (!mine.isDone) {
        // The first to find the database free does the work of all who wait.
        isBusy = true;
        const std::vector<piece*> all = std::move(waiting);
        waiting.clear();
        hold.unlock();
        run_All(all);
        hold.lock();
        for (piece* done : all)
            done->isDone = true;
        isBusy = false;
        hasEnded.notify_all();
    }
    if (mine.fault)
        std::rethrow_exception(mine.fault);
    return std::move(mine.answer);
}

void work_queue::run_All(const std::vector<piece*>& pieces) {
    try {
        transaction all(data, transaction::kind::writing);
        for (piece* one : pieces) {
            try {
                transaction own(data);
                one->answer = one->what();
                own.commit();
            } catch (...) {
                one->fault = std::current_exception();
            }
        }
        all.commit();
        watch_Disk();
    } catch (...) {
        // Nothing of it can be relied on.
        for (piece* one : pieces)
            one->fault = std::current_exception();
    }
}

/// Tells the keeper while there is still room: once the disk is full, nobody can save.
void work_queue::watch_Disk() {
    constexpr std::uintmax_t enough = 1 << 30;
    std::error_code fault;
    const std::uintmax_t left = std::filesystem::space(data.get_File(), fault).available;
    const auto now = std::chrono::steady_clock::now();
    if (fault || left >= enough || now < nextWarning)
        return;
    nextWarning = now + std::chrono::hours(24);
    std::fprintf(stderr, "the disk of the saves is nearly full: %ju MB are left\n", left >> 20);
}
