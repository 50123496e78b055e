#pragma once

#include "save_service/story_store.h"

#include <memory>
#include <mutex>
#include <vector>

/// Reads the stories beside the one connection that writes: who loads a large story holds up nobody who saves. There
/// are as many connections as threads that have ever read at the same moment: a connection pool.
class readers {
public:
    explicit readers(std::filesystem::path saves) : file(std::move(saves)) {}

    /// `what` gets a story_store and sees one state of it, whatever is saved meanwhile.
    template <class work>
    auto run(const work& what) {
        const place mine(*this);
        const transaction moment(mine.mine->data);
        return what(mine.mine->stories);
    }

private:
    struct reader {
        explicit reader(const std::filesystem::path& from) : data(from, database::access::reading), stories(data) {}
        database data;
        story_store stories;
    };
    struct place {
        explicit place(readers& in) : owner(in), mine(in.take()) {}
        ~place() { owner.give_Back(std::move(mine)); }
        place(const place&) = delete;
        place& operator=(const place&) = delete;

        readers& owner;
        std::unique_ptr<reader> mine;
    };
    std::unique_ptr<reader> take();
    void give_Back(std::unique_ptr<reader> one);

    const std::filesystem::path file;
    std::mutex lock;
    std::vector<std::unique_ptr<reader>> idle;
};
