#pragma once

#include "save_service/database.h"

#include <condition_variable>
#include <exception>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

/// Lets many threads use one database, by group commit: work that waits at the same time shares one, since that is what
/// takes the time. Each piece is still stored whole or not at all, and nobody hears of it before it is on the disk.
class work_queue {
public:
    using work = std::function<std::string()>;

    explicit work_queue(database& of) : data(of) {}

    /// Does the work and returns its answer once everything it wrote is safe.
    std::string run(const work& what);

private:
    struct piece {
        const work& what;
        std::string answer;
        std::exception_ptr fault;
        bool isDone = false;
    };
    void run_All(const std::vector<piece*>& pieces);

    database& data;
    std::mutex lock;
    std::condition_variable hasEnded;
    std::vector<piece*> waiting;
    bool isBusy = false;
};
