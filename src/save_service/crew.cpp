#include "save_service/crew.h"

crew::crew(int members, std::size_t mostWaiting) : longest(mostWaiting) {
    for (int i = 0; i < members; ++i)
        threads.emplace_back([this] { run(); });
}

bool crew::add(work what, bool isUrgent) {
    const std::lock_guard hold(lock);
    std::deque<work>& line = isUrgent ? urgent : waiting;
    if (isOver || line.size() >= longest)
        return false;
    line.push_back(std::move(what));
    hasWork.notify_one();
    return true;
}

void crew::end() {
    {
        const std::lock_guard hold(lock);
        isOver = true;
        urgent.clear();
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
        hasWork.wait(hold, [this] { return isOver || !urgent.empty() || !waiting.empty(); });
        if (isOver)
            return;
        std::deque<work>& line = urgent.empty() ? waiting : urgent;
        const work next = std::move(line.front());
        line.pop_front();
        hold.unlock();
        next();
        hold.lock();
    }
}
