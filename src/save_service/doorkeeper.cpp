#include "save_service/doorkeeper.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include <sodium.h>

using namespace std::chrono_literals;

namespace {

constexpr auto firstDelay = 500ms;
constexpr auto longestDelay = 8s;
/// Who would have to wait longer is sent away, so that nobody fills the house with waiting guesses.
constexpr auto longestWait = 10s;
constexpr auto memory = 1h;
/// Each comparison needs 64 MB of memory for a moment.
constexpr int comparisonsAtOnce = 6;
constexpr std::size_t mostRemembered = 100000;
/// Hashed like any other, from chance that nobody has kept: who asks for an unknown account waits for its comparison.
constexpr const char* nobodysPassword =
    "$argon2id$v=19$m=65536,t=2,p=1$QmO0ECwLRaUnaonig/DRJA$tFH+04ik4tbgOk+6ZLdv/TDXOTLe8n+OlhvbQqubL/w";

doorkeeper::clock::duration get_Delay(int failed) {
    return failed == 0
               ? doorkeeper::clock::duration(0)
               : std::min<doorkeeper::clock::duration>(firstDelay * (1 << std::min(failed - 1, 10)), longestDelay);
}

/// The library that hashes and draws has to be opened once, however often that is asked.
void open_Chance() {
    if (sodium_init() < 0)
        throw std::runtime_error("this machine has no source of chance");
}

} // namespace

doorkeeper::doorkeeper(int most_New) : mostNew(most_New), proofKey(crypto_generichash_KEYBYTES, '\0') {
    open_Chance();
    randombytes_buf(proofKey.data(), proofKey.size());
}

std::string doorkeeper::hash_Password(const std::string& password) {
    open_Chance();
    std::string hashed(crypto_pwhash_STRBYTES, '\0');
    if (crypto_pwhash_str(hashed.data(), password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
                          crypto_pwhash_MEMLIMIT_INTERACTIVE) != 0)
        throw std::bad_alloc();
    hashed.resize(hashed.find('\0'));
    return hashed;
}

std::string doorkeeper::get_Proof(const std::string& email, const std::string& password) const {
    const std::string both = email + '\0' + password;
    std::string proof(crypto_generichash_BYTES, '\0');
    crypto_generichash(reinterpret_cast<unsigned char*>(proof.data()), proof.size(),
                       reinterpret_cast<const unsigned char*>(both.data()), both.size(),
                       reinterpret_cast<const unsigned char*>(proofKey.data()), proofKey.size());
    return proof;
}

void doorkeeper::forget_Old() {
    const auto now = clock::now();
    const auto clean = [now](auto& list) {
        if (list.size() > mostRemembered)
            std::erase_if(list, [now](const auto& entry) { return now - entry.second.last > memory; });
        // A flood of new names: better to forget them all than to run out of memory.
        if (list.size() > 10 * mostRemembered)
            list.clear();
    };
    clean(accounts);
    clean(senders);
    clean(guests);
}

doorkeeper::tries& doorkeeper::find_Tries(std::map<std::string, tries>& list, const std::string& who) {
    tries& past = list[who];
    const auto now = clock::now();
    if (now - past.last > memory)
        past = {};
    past.last = now;
    return past;
}

bool doorkeeper::wait_Turn(const std::string& email, const std::string& sender) {
    clock::time_point turn = clock::now();
    {
        const std::lock_guard hold(lock);
        forget_Old();
        tries& account = find_Tries(accounts, email);
        tries& from = find_Tries(senders, sender);
        turn = std::max({turn, account.next, from.next});
        if (turn - clock::now() > longestWait)
            return false;
        // The next one stands behind this one, which may fail as well.
        account.next = turn + get_Delay(account.failed);
        from.next = turn + get_Delay(from.failed);
    }
    std::this_thread::sleep_until(turn);
    return true;
}

void doorkeeper::count_Failure(tries& of) {
    ++of.failed;
    of.next = std::max(of.next, clock::now() + get_Delay(of.failed));
}

bool doorkeeper::may_Make_Account(const std::string& sender) {
    const std::lock_guard hold(lock);
    forget_Old();
    return ++find_Tries(senders, sender).made <= mostNew;
}

doorkeeper::verdict doorkeeper::check(const std::string& email, const std::string& password, const std::string& sender,
                                      const std::function<login(const std::string&)>& find, int& account) {
    const std::string proof = get_Proof(email, password);
    {
        const std::lock_guard hold(lock);
        const auto known = guests.find(proof);
        if (known != guests.end() && clock::now() - known->second.last < memory) {
            known->second.last = clock::now();
            account = known->second.account;
            return verdict::welcome;
        }
    }
    if (!wait_Turn(email, sender))
        return verdict::busy;
    login found = find(email);
    if (found.account == 0)
        found.password = nobodysPassword;
    {
        std::unique_lock hold(lock);
        hasRoom.wait(hold, [this] { return comparing < comparisonsAtOnce; });
        ++comparing;
    }
    const bool fits = crypto_pwhash_str_verify(found.password.c_str(), password.data(), password.size()) == 0;
    const std::lock_guard hold(lock);
    --comparing;
    hasRoom.notify_one();
    if (!fits || found.account == 0) {
        count_Failure(accounts[email]);
        count_Failure(senders[sender]);
        return verdict::unknown;
    }
    accounts.erase(email);
    guests[proof] = {found.account, clock::now()};
    account = found.account;
    return verdict::welcome;
}
