#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

/// Threads that share one kind of work.
class crew {
public:
    using work = std::function<void()>;

    crew(int members, std::size_t mostWaiting);
    ~crew() { end(); }
    crew(const crew&) = delete;
    crew& operator=(const crew&) = delete;

    /// What is urgent comes before what is not. False when too much waits already.
    [[nodiscard]] bool add(work what, bool isUrgent = false);
    /// Waits for what has begun and drops the rest.
    void end();

private:
    void run();

    const std::size_t longest;
    std::mutex lock;
    std::condition_variable hasWork;
    std::deque<work> urgent;
    std::deque<work> waiting;
    bool isOver = false;
    std::vector<std::thread> threads;
};
