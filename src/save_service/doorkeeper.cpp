#include "save_service/doorkeeper.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <new>
#include <semaphore>
#include <stdexcept>

#include <sodium.h>

using namespace std::chrono_literals;

namespace {

constexpr double mostGuesses = 10;
/// At one account from one address, by whatever names the machines there call themselves.
constexpr double mostFromHousehold = 30;
/// What is left to those whom an account does not know while many others guess at it.
constexpr double fewGuesses = 2;
constexpr double manyForAccount = 50;
/// Many people can share an address.
constexpr double mostFromSender = 200;

/// Hashed like any other, from chance that nobody has kept: who asks for an unknown account waits for its comparison.
constexpr const char* nobodysPassword =
    "$argon2id$v=19$m=65536,t=2,p=1$QmO0ECwLRaUnaonig/DRJA$tFH+04ik4tbgOk+6ZLdv/TDXOTLe8n+OlhvbQqubL/w";

/// The library that hashes and draws has to be opened once, however often that is asked.
void open_Chance() {
    if (sodium_init() < 0)
        throw std::runtime_error("this machine has no source of chance");
}

/// Holds one of the places for work that takes much memory.
class hashing_place {
public:
    hashing_place() { places.acquire(); }
    ~hashing_place() { places.release(); }
    hashing_place(const hashing_place&) = delete;
    hashing_place& operator=(const hashing_place&) = delete;

private:
    static inline std::counting_semaphore<> places{doorkeeper::comparisonsAtOnce};
};

bool fits(const std::string& hashed, const std::string& password) {
    const hashing_place mine;
    errno = 0;
    if (crypto_pwhash_str_verify(hashed.c_str(), password.data(), password.size()) == 0)
        return true;
    if (errno == ENOMEM)
        throw std::bad_alloc();
    return false;
}

std::string get_Household(const doorkeeper::visitor& who) {
    return who.email + "\nfrom " + who.sender;
}

/// Whose guesses they are. A machine that the account knows has its own, wherever it is.
std::string get_Name(const doorkeeper::visitor& who, const doorkeeper::login& known) {
    return (known.knowsDevice ? who.email : get_Household(who)) + "\nat " + who.device;
}

} // namespace

doorkeeper::doorkeeper(int newAccounts)
    : mostNew(newAccounts), guesses(60s), accounts(60s), senders(5s), newcomers(3600s / std::max(1, newAccounts)),
      proofKey(crypto_generichash_KEYBYTES, '\0') {
    open_Chance();
    randombytes_buf(proofKey.data(), proofKey.size());
}

std::string doorkeeper::hash_Password(const std::string& password) {
    open_Chance();
    const hashing_place mine;
    std::string hashed(crypto_pwhash_STRBYTES, '\0');
    if (crypto_pwhash_str(hashed.data(), password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::bad_alloc();
    hashed.resize(hashed.find('\0'));
    return hashed;
}

/// The hashed password is part of it, so that a new password ends whatever was remembered.
std::string doorkeeper::get_Proof(const visitor& who, const login& known) const {
    const std::string all = get_Name(who, known) + '\0' + who.password + '\0' + known.password;
    std::string proof(crypto_generichash_BYTES, '\0');
    crypto_generichash(reinterpret_cast<unsigned char*>(proof.data()), proof.size(),
                       reinterpret_cast<const unsigned char*>(all.data()), all.size(),
                       reinterpret_cast<const unsigned char*>(proofKey.data()), proofKey.size());
    return proof;
}

tally::seconds doorkeeper::find_Wait(const visitor& who, const login& known) {
    const std::string name = get_Name(who, known);
    if (known.knowsDevice)
        return guesses.get_Wait(name, mostGuesses);
    const bool isUnderSiege = accounts.get(who.email) >= manyForAccount;
    return std::max({guesses.get_Wait(name, mostGuesses),
                     guesses.get_Wait(get_Household(who), isUnderSiege ? fewGuesses : mostFromHousehold),
                     senders.get_Wait(who.sender, mostFromSender)});
}

int doorkeeper::get_Wait(const visitor& who, const login& known) {
    const std::lock_guard hold(lock);
    return std::max(1, static_cast<int>(std::ceil(find_Wait(who, known).count())));
}

doorkeeper::verdict doorkeeper::recognise(const visitor& who, const login& known) {
    const std::lock_guard hold(lock);
    // Without this limit somebody at the same address could try passwords here as fast as the line allows.
    if (guesses.get_Wait(get_Name(who, known), mostGuesses) > 0s)
        return verdict::later;
    if (known.account != 0 && guests.find(get_Proof(who, known)))
        return verdict::welcome;
    return find_Wait(who, known) > 0s ? verdict::later : verdict::unsure;
}

doorkeeper::verdict doorkeeper::compare(const visitor& who, const login& known) {
    const std::string name = get_Name(who, known);
    const auto count = [&](double guess) {
        guesses.add(name, guess);
        guesses.add(get_Household(who), guess);
        accounts.add(who.email, guess);
        senders.add(who.sender, guess);
    };
    {
        const std::lock_guard hold(lock);
        if (find_Wait(who, known) > 0s)
            return verdict::later;
        // Each counts as wrong until it is found right, or many could be tried at the same moment.
        count(1);
    }
    bool isRight = false;
    try {
        isRight = fits(known.account != 0 ? known.password : nobodysPassword, who.password);
    } catch (...) {
        const std::lock_guard hold(lock);
        count(-1);
        throw;
    }
    if (!isRight || known.account == 0)
        return verdict::unknown;
    const std::lock_guard hold(lock);
    // Typing errors of a player are forgiven, those of others at the same address are not.
    count(-guesses.get(name));
    keep_Proofs(who, known);
    return verdict::welcome;
}

void doorkeeper::remember(const visitor& who, login known) {
    const std::lock_guard hold(lock);
    keep_Proofs(who, std::move(known));
}

void doorkeeper::keep_Proofs(const visitor& who, login known) {
    // The account may know this machine by the next request, or may not, when nothing can be written.
    for (const bool knowsDevice : {false, true}) {
        known.knowsDevice = knowsDevice;
        guests[get_Proof(who, known)] = true;
    }
}

bool doorkeeper::may_Make_Account(const std::string& sender) {
    const std::lock_guard hold(lock);
    if (newcomers.get_Wait(sender, mostNew) > 0s)
        return false;
    newcomers.add(sender, 1);
    return true;
}
