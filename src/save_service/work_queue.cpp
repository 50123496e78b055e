/*
 * Callers queue their pieces under one lock; whoever finds the database free takes the whole
 * queue, runs it in one transaction and wakes the others, who return their answer or rethrow their
 * fault.
 */
#include "save_service/work_queue.h"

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
        // Newcomers can queue for the next round meanwhile.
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
            transaction own(data);
            try {
                one->answer = one->what();
                own.commit();
            } catch (...) {
                // A failed piece is undone alone and the rest go on; when that is impossible, the
                // whole batch fails.
                if (!own.take_Back())
                    throw;
                one->fault = std::current_exception();
            }
        }
        // If this fails, even pieces that have an answer get a fault, which run checks first.
        all.commit();
    } catch (...) {
        // Nothing of it can be relied on.
        for (piece* one : pieces)
            one->fault = std::current_exception();
    }
}
