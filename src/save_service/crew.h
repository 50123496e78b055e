#pragma once

#include "save_service/tally.h"

#include <array>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

/// Threads that share one kind of work: a thread pool.
class crew {
public:
    /// Is told whether there was room for it. If not, somebody still has to hear of that.
    using work = std::function<void(bool hasRoom)>;

    crew(int members, std::size_t mostWaiting);
    ~crew() { end(); }
    crew(const crew&) = delete;
    crew& operator=(const crew&) = delete;

    /// Work is done in the order in which it comes. Where it has senders, each has a turn before anybody has the next
    /// one. In each turn those come first who are known: thirty of them share one, which strangers from the same place
    /// do not use up. When too much waits, what would come last finds no room.
    void add(work what, const std::string& sender = {}, bool isKnown = false);
    /// Waits for what has begun and drops the rest.
    void end();

private:
    void run();

    const std::size_t longest;
    std::mutex lock;
    std::condition_variable hasWork;
    std::multimap<std::pair<long, bool>, work> waiting; // by turns, and strangers last
    long turn = 1;
    std::array<lately<long>, 2> turns; // the last share of each sender, for strangers and for those who are known
    bool isOver = false;
    std::vector<std::thread> threads;
};
