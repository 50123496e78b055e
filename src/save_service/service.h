#pragma once

#include "save_service/doorkeeper.h"
#include "save_service/readers.h"
#include "save_service/service_settings.h"
#include "save_service/story_store.h"
#include "save_service/work_queue.h"

#include <chrono>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

/// What the game hears when a fault of the service keeps it from an answer. Only a player whose saves are on the same
/// machine can help with its cause, and is told.
std::string explain(const std::exception& fault, bool isAtHome);

/// Answers the requests of the game: who asks, whether what they say can be true, and what becomes of it. It knows
/// nothing of connections, and any number of threads may ask at once.
class save_service {
    struct action;

public:
    save_service(std::unique_ptr<database> kept, service_settings given);

    enum class endpoint { saves, gifts };
    /// A game sends a few KB. Whoever sends more than this comes after those who do.
    static constexpr std::size_t largeBody = 16 * 1024;
    /// A request on its way.
    struct question {
        endpoint at;
        doorkeeper::visitor who;
        form_values form;
        const action* what = nullptr;
        doorkeeper::login known;
        int slot = 0;
        /// The request counts among those of its account as long as this lasts.
        std::shared_ptr<void> counted;
    };

    /// Reads the form of a request, `body`, from the address `sender`, and answers it. Nothing when a password has to
    /// be compared or hashed first, which takes time and memory: `finish` does that.
    std::optional<std::string> begin(question& asked, endpoint at, const std::string& body, const std::string& sender);
    std::string finish(question& asked);

    /// The answer to those who come while too many others do.
    static std::string refuse_Crowd();

    std::string answer(endpoint at, const std::string& body, const std::string& sender) {
        question asked;
        const auto reply = begin(asked, at, body, sender);
        return reply ? *reply : finish(asked);
    }

private:
    static const action actions[];

    /// Why a request is refused before anybody looks at who sent it; empty when it is not.
    std::string read(question& asked, const std::string& body);
    std::string act(question& asked);
    std::string refuse_For_Now(const question& asked);
    std::string report(const std::exception& fault) const;
    /// True when what is left of the disk is for those who play already.
    bool is_Disk_Tight();

    std::string create_Account(question& asked);
    std::string load_Account(question& asked);
    std::string load_Story(question& asked);
    std::string load_Story_Profile(question& asked);
    std::string save_Story(question& asked);
    std::string delete_Story(question& asked);
    std::string give_Daily(question& asked);
    std::string give_Weekly(question& asked);

    const service_settings settings;
    std::unique_ptr<database> data;
    story_store stories;
    work_queue queue;
    readers reading;
    doorkeeper door;

    class visit;
    std::mutex lock;
    /// How many requests of each account are being answered.
    std::map<int, int> visits;
    std::chrono::steady_clock::time_point nextWarning{};
};
