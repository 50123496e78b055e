/*
 * Queues work in an ordered map and lets a fixed set of threads take it from the front. add works
 * out each place from the turn that run moves on, under one lock. The work itself is called
 * outside that lock, so it may add more.
 */
#include "save_service/crew.h"

#include <algorithm>
#include <iterator>

crew::crew(int members, std::size_t mostWaiting) : longest(mostWaiting) {
    for (int i = 0; i < members; ++i)
        threads.emplace_back([this] { run(); });
}

void crew::add(work what, const std::string& sender, bool isKnown) {
    // After a restart all friends behind one address come back at once.
    const long sharers = isKnown ? 30 : 1;
    decltype(waiting)::node_type refused;
    {
        const std::lock_guard hold(lock);
        long& latest = turns.at(isKnown)[sender];
        // At turn 5 a known sender gets share 150, then 151, and thirty such shares divide back to
        // turn 5; a stranger gets 5, then 6.
        const long mine = sender.empty() ? 0 : std::max(turn * sharers, latest + 1);
        const auto added = waiting.emplace(std::pair(mine / sharers, !isKnown), std::move(what));
        const auto last = isOver || waiting.size() > longest ? std::prev(waiting.end()) : waiting.end();
        // Work refused on arrival uses up no share.
        if (last != added)
            latest = mine;
        if (last != waiting.end())
            refused = waiting.extract(last);
        hasWork.notify_one();
    }
    if (refused)
        refused.mapped()(false);
}

void crew::end() {
    {
        const std::lock_guard hold(lock);
        isOver = true;
        waiting.clear();
        hasWork.notify_all();
    }
    for (std::thread& thread : threads)
        thread.join();
    threads.clear();
}

void crew::run() {
    std::unique_lock hold(lock);
    for (;;) {
        hasWork.wait(hold, [this] { return isOver || !waiting.empty(); });
        if (isOver)
            return;
        const auto next = waiting.extract(waiting.begin());
        turn = std::max(turn, next.key().first);
        hold.unlock();
        next.mapped()(true);
        hold.lock();
    }
}
