#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <string>

/// Keeps strangers out. It checks passwords, makes those who got one wrong wait longer and longer before their next
/// try, and remembers who has shown the right one, since that is checked with every request.
class doorkeeper {
public:
    using clock = std::chrono::steady_clock;

    /// `most_New` accounts can be made by one sender in an hour.
    explicit doorkeeper(int most_New);

    static std::string hash_Password(const std::string& password);

    /// What the database knows of an account: its id, and 0 when there is none.
    struct login {
        int account = 0;
        std::string password; // hashed
    };
    enum class verdict { welcome, unknown, busy };

    /// Waits its turn, then compares. An unknown account takes as long as a wrong password. `find` is asked for the
    /// account only when it is needed.
    verdict check(const std::string& email, const std::string& password, const std::string& sender,
                  const std::function<login(const std::string&)>& find, int& account);

    /// False when a sender has made too many accounts.
    [[nodiscard]] bool may_Make_Account(const std::string& sender);

private:
    struct tries {
        int failed = 0;
        int made = 0;
        clock::time_point next{};
        clock::time_point last{};
    };
    struct guest {
        int account = 0;
        clock::time_point last{};
    };

    const int mostNew;

    tries& find_Tries(std::map<std::string, tries>& list, const std::string& who);
    bool wait_Turn(const std::string& email, const std::string& sender);
    void count_Failure(tries& of);
    void forget_Old();
    std::string get_Proof(const std::string& email, const std::string& password) const;

    std::mutex lock;
    std::condition_variable hasRoom;
    int comparing = 0;
    std::map<std::string, tries> accounts;
    std::map<std::string, tries> senders;
    std::map<std::string, guest> guests;
    std::string proofKey;
};
