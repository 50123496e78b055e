#pragma once

#include "save_service/tally.h"

#include <mutex>
#include <string>

/// Keeps strangers out: compares passwords, lets nobody guess for long, and remembers who has shown the right one,
/// since that is asked with every request. Guesses count against the one who guesses, never against the account alone:
/// else anybody could lock a player out.
class doorkeeper {
public:
    static constexpr std::size_t longestPassword = 1000;
    /// Of a new one, on a service that everybody can reach.
    static constexpr std::size_t shortestPassword = 8;
    /// Each comparison needs 64 MB of memory for a moment.
    static constexpr int comparisonsAtOnce = 6;

    /// `newAccounts` can be made by one sender in an hour.
    explicit doorkeeper(int newAccounts);

    /// Throws when there is no memory for it.
    static std::string hash_Password(const std::string& password);

    struct visitor {
        std::string email;
        std::string password;
        std::string sender;
        /// What the game on this machine calls itself, a secret; empty for games that have no such name.
        std::string device;
    };
    /// What the database knows of an account: its id, and 0 when there is none.
    struct login {
        int account = 0;
        std::string password; // hashed
        bool knowsDevice = false;
    };
    enum class verdict {
        welcome,
        unknown,
        /// The password has to be compared.
        unsure,
        /// Too many wrong ones came before.
        later,
    };

    /// Quick: whether the visitor has shown the right password before.
    verdict recognise(const visitor& who, const login& known);
    /// Compares. An unknown account takes as long as a wrong password.
    verdict compare(const visitor& who, const login& known);
    /// Whoever has shown a password, or just chosen it, need not show it again as long as it holds.
    void remember(const visitor& who, login known);
    /// Seconds until a visitor who came too often is heard again.
    int get_Wait(const visitor& who, const login& known);

    /// False when a sender has made too many accounts.
    [[nodiscard]] bool may_Make_Account(const std::string& sender);

private:
    void keep_Proofs(const visitor& who, login known);
    std::string get_Proof(const visitor& who, const login& known) const;
    tally::seconds find_Wait(const visitor& who, const login& known);

    const int mostNew;

    std::mutex lock;
    tally guesses;  // of one machine, and of one address, at one account
    tally accounts; // all wrong passwords for an account
    tally senders;  // all wrong passwords from a sender
    tally newcomers;
    lately<bool> guests;
    std::string proofKey;
};
