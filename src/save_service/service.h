#pragma once

#include "save_service/doorkeeper.h"
#include "save_service/story_store.h"
#include "save_service/work_queue.h"

#include <memory>
#include <string>

/// Answers the requests of the game: who asks, whether what they say can be true, and what becomes of it. It knows
/// nothing of connections, and any number of threads may ask at once.
class save_service {
public:
    save_service(std::unique_ptr<database> kept, int mostNewAccounts);

    enum class endpoint { saves, gifts };
    /// `body` is the form of a request, `sender` the address that it came from.
    std::string answer(endpoint at, const std::string& body, const std::string& sender);

private:
    struct action;
    struct question {
        const form_values& form;
        const std::string& sender;
        std::string email;
        std::string password;
        int account = 0;
        int slot = 0;
    };
    static const action actions[];

    std::string answer_Checked(endpoint at, const form_values& form, const std::string& sender);
    std::string create_Account(question& asked);
    std::string load_Account(question& asked);
    std::string load_Story(question& asked);
    std::string load_Story_Profile(question& asked);
    std::string save_Story(question& asked);
    std::string delete_Story(question& asked);
    std::string give_Daily(question& asked);
    std::string give_Weekly(question& asked);

    std::unique_ptr<database> data;
    story_store stories;
    work_queue queue;
    doorkeeper door;
};
