/*
 * Answers the requests of the game in two stages that share one `question`. `begin` reads the
 * form, finds its row in the table of actions and answers at once if the doorkeeper settles the
 * matter; otherwise it returns nothing, and `finish` compares the password or makes the account.
 * Known players then pass through `act`, which counts the requests of their account and calls the
 * method of the row. Changes to the stories run in `queue`, lookups in `reading`. An exception in
 * either stage is logged and becomes a failure reply, and `lock` guards the counts of visits and
 * the time of the next disk warning.
 */
#include "save_service/service.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <system_error>

#include <sodium.h>

using namespace std::chrono_literals;

namespace {

using steady = std::chrono::steady_clock;

constexpr int oldestVersion = 60;
/// Requests of one account at the same time.
constexpr int mostAtOnce = 4;

std::string make_Digest(const form_values& form) {
    crypto_generichash_state state;
    crypto_generichash_init(&state, nullptr, 0, crypto_generichash_BYTES);
    for (const char* key : {"extra", "extra2", "extra3", "extra4"}) {
        // The zero behind each part keeps the borders in the digest: without it "ab" and "c" would
        // give the same one as "a" and "bc".
        const std::string part = find_Value(form, key) + '\0';
        crypto_generichash_update(&state, reinterpret_cast<const unsigned char*>(part.data()), part.size());
    }
    std::string digest(crypto_generichash_BYTES, '\0');
    crypto_generichash_final(&state, reinterpret_cast<unsigned char*>(digest.data()), digest.size());
    return digest;
}

// Counts whole days since 1 January 1970 in UTC, so the day changes for all players at the same
// moment, wherever they live.
int get_Day() {
    return static_cast<int>(
        std::chrono::floor<std::chrono::days>(std::chrono::system_clock::now()).time_since_epoch().count());
}

} // namespace

struct save_service::action {
    const char* name;
    endpoint at;
    std::string (save_service::*answer)(question&);
    bool needsSlot = false;
    /// Everybody but a newcomer shows a password.
    bool needsAccount = true;
};

// Name and endpoint must both match: "daily" sent to the saves is unreadable. The row of
// "createAccount" has `needsAccount` off, so `begin` leaves it to `finish`, which calls the method
// directly and not through `act`.
const save_service::action save_service::actions[] = {
    {"loadAccount", endpoint::saves, &save_service::load_Account},
    {"createAccount", endpoint::saves, &save_service::create_Account, false, false},
    {"loadStory", endpoint::saves, &save_service::load_Story},
    {"loadStoryProfile", endpoint::saves, &save_service::load_Story_Profile, true},
    {"saveStory", endpoint::saves, &save_service::save_Story, true},
    {"deleteStory", endpoint::saves, &save_service::delete_Story, true},
    {"daily", endpoint::gifts, &save_service::give_Daily},
    {"weekly", endpoint::gifts, &save_service::give_Weekly},
};

// Members are initialised in the order in which the class declares them, not in the order written
// here. `data` has to stay declared before `stories`, `queue` and `reading`, which are built from
// it, and `settings` before `door`, because `given` is already moved from by then.
save_service::save_service(std::unique_ptr<database> kept, service_settings given)
    : settings(std::move(given)), data(std::move(kept)), stories(*data), queue(*data), reading(data->get_File()),
      door(settings.accounts) {}

/// One who asks for much at the same time must not slow the others.
class save_service::visit {
public:
    visit(save_service& in, int account) : service(in) {
        const std::lock_guard hold(service.lock);
        // Iterators of a map stay valid while other accounts come and go, so the destructor can
        // use this one without searching again.
        mine = service.visits.try_emplace(account, 0).first;
        number = ++mine->second;
    }
    ~visit() {
        const std::lock_guard hold(service.lock);
        // The entry goes with its last visit, so the map holds just the accounts that are being
        // answered and doesn't grow with every player who ever came.
        if (--mine->second == 0)
            service.visits.erase(mine);
    }
    visit(const visit&) = delete;
    visit& operator=(const visit&) = delete;

    /// Of those that are there at the same time, this one came as the so-many-th.
    int get_Number() const { return number; }

private:
    save_service& service;
    std::map<int, int>::iterator mine;
    int number = 0;
};

std::string explain(const std::exception& fault, bool isAtHome) {
    reply answer = reply::failure("DatabaseConnection");
    if (isAtHome) {
        const auto* stored = dynamic_cast<const database_fault*>(&fault);
        const auto* system = dynamic_cast<const std::system_error*>(&fault);
        // A database fault brings its own cause, and the code of a system error is translated into
        // one. Any other exception gives an empty cause.
        answer.add("Cause", stored ? stored->cause : system ? find_Cause(system->code().value()) : "");
    }
    return answer.get_Text();
}

/// What went wrong is for the keeper of the service; no request is ever written down.
std::string save_service::report(const std::exception& fault) const {
    // On a full disk every save fails, and the log often fills the same one.
    static std::atomic<steady::rep> next = 0;
    const steady::rep now = steady::now().time_since_epoch().count();
    // Of several threads that find the minute over, one wins the exchange and prints; for the
    // others the value has changed, and they stay silent. After a line at second 0, a fault at
    // second 20 prints nothing and one at second 70 prints again.
    if (steady::rep due = next; now >= due && next.compare_exchange_strong(due, now + steady::duration(1min).count()))
        std::fprintf(stderr, "a request failed, and others may within this minute: %s\n", fault.what());
    return explain(fault, settings.companion);
}

bool save_service::is_Disk_Tight() {
    std::error_code fault;
    // Shifting by 20 turns bytes into whole MB, rounded down. With a room of 2048, exactly 2048 MB
    // free is still enough, and one byte less counts as 2047 and is tight. If the space can't be
    // found out, the disk counts as roomy, so that a failed question shuts nobody out.
    const std::uintmax_t left = std::filesystem::space(settings.data, fault).available >> 20;
    if (fault || settings.companion || left >= static_cast<std::uintmax_t>(settings.room))
        return false;
    const std::lock_guard hold(lock);
    if (const auto now = steady::now(); now >= nextWarning) {
        nextWarning = now + 24h;
        std::fprintf(stderr, "the disk of the saves is nearly full: %ju MB are left, and nobody new is let in\n", left);
    }
    return true;
}

std::string save_service::read(question& asked, const std::string& body) {
    // The longest request has a dozen fields. Thousands would fill the memory before anybody has shown a password.
    constexpr int mostFields = 40;
    // Counted in the raw text before the form is built, since building it is what takes the
    // memory. Forty separators still pass.
    if (std::ranges::count(body, '&') > mostFields || !read_Form(body, asked.form))
        return "unreadable";
    const std::string& name = find_Value(asked.form, "Action");
    // Points into the static table, so it stays valid until `finish`. It can be the end of the
    // table after a failure, and must not be followed then.
    asked.what = std::ranges::find_if(actions, [&](const action& a) { return a.at == asked.at && name == a.name; });
    if (asked.what == std::end(actions))
        return "unreadable";
    int version = 0;
    if (!read_Whole_Number(find_Value(asked.form, "ver"), oldestVersion, INT32_MAX, version))
        return "oldVersion";
    constexpr std::size_t longestDevice = 64;
    asked.who.email = read_Email(find_Value(asked.form, "Email"));
    asked.who.password = find_Value(asked.form, "Pass");
    // A longer name is cut, not refused. Looking up and keeping the device both use this cut text,
    // so they agree.
    asked.who.device = find_Value(asked.form, "Device").substr(0, longestDevice);
    const std::string& password = asked.who.password;
    return asked.who.email.empty() || password.empty() || password.size() > doorkeeper::longestPassword ? "NotFound"
                                                                                                        : "";
}

std::optional<std::string> save_service::begin(question& asked, endpoint at, const std::string& body,
                                               const std::string& sender) {
    try {
        asked.at = at;
        asked.who.sender = sender;
        if (const std::string reason = read(asked, body); !reason.empty())
            return reply::failure(reason).get_Text();
        const bool isNew = !asked.what->needsAccount;
        // Always looked at, so that the keeper hears of it early.
        const bool isTight = is_Disk_Tight();
        // The least length is asked of new accounts alone; a player who signs in with a shorter
        // password is not turned away for that.
        if (isNew && !settings.companion && asked.who.password.size() < doorkeeper::shortestPassword)
            return reply::failure("short").get_Text();
        // On a tight disk small requests of existing players still go through, saves among them.
        // Newcomers and bodies above 16 KB are refused.
        if (isTight && (isNew || body.size() > largeBody))
            return reply::failure("maintenance").get_Text();
        if (isNew)
            return {};
        // The result stays in the question, because `finish` compares the password with it and
        // doesn't look the account up again.
        asked.known =
            reading.run([&](story_store& stored) { return stored.find_Account(asked.who.email, asked.who.device); });
        switch (door.recognise(asked.who, asked.known)) {
        case doorkeeper::verdict::welcome:
            return act(asked);
        case doorkeeper::verdict::later:
            return refuse_For_Now(asked);
        default:
            // Neither recognised nor told to wait: the caller has to go on with `finish` and the
            // same question.
            return {};
        }
    } catch (const std::exception& fault) {
        return report(fault);
    }
}

std::string save_service::finish(question& asked) {
    try {
        if (!asked.what->needsAccount)
            return create_Account(asked);
        switch (door.compare(asked.who, asked.known)) {
        case doorkeeper::verdict::welcome:
            break;
        case doorkeeper::verdict::later:
            return refuse_For_Now(asked);
        default:
            // With a wrong password, loading the account or asking for a gift gets a bare
            // "NotFound". Saving gets "login", and the other story actions "NotFound", both with
            // the cause "password".
            if (asked.what->answer == &save_service::load_Account || asked.at == endpoint::gifts)
                return reply::failure("NotFound").get_Text();
            // Whoever has signed in before learns that it is not their story that is gone. To a save the other reason
            // would mean that, and the player would lose what is new.
            return reply::failure(asked.what->answer == &save_service::save_Story ? "login" : "NotFound")
                .add("Cause", "password")
                .get_Text();
        }
        // Comes after the comparison, so a machine is kept for an account only once its password
        // was right. Known machines skip the queue.
        if (!asked.who.device.empty() && !asked.known.knowsDevice) {
            try {
                queue.run([&] {
                    stories.keep_Device(asked.known.account, asked.who.device);
                    return std::string();
                });
            } catch (const database_fault& fault) {
                // On a full disk the machine stays a stranger, and the player still gets in.
                report(fault);
            }
        }
        return act(asked);
    } catch (const std::exception& fault) {
        return report(fault);
    }
}

std::string save_service::refuse_Crowd() {
    return reply::failure("maintenance").add("Cause", "crowd").get_Text();
}

/// Games that do not know the waiting time tell their players that the service is closed for now.
std::string save_service::refuse_For_Now(const question& asked) {
    return reply::failure("maintenance").add("Wait", door.get_Wait(asked.who, asked.known)).get_Text();
}

std::string save_service::act(question& asked) {
    const auto mine = std::make_shared<visit>(*this, asked.known.account);
    // The question shares the visit, so the count lasts beyond this method until the question is
    // gone. The visit refers back to the service, which therefore has to outlive its questions.
    asked.counted = mine;
    // The fifth request at the same time is refused, but it counts as well until its question
    // ends.
    if (mine->get_Number() > mostAtOnce)
        return reply::failure("maintenance").get_Text();
    if (asked.what->needsSlot && !read_Whole_Number(find_Value(asked.form, "whichProfile"), 1, 3, asked.slot))
        return reply::failure("hacking").get_Text();
    return (this->*asked.what->answer)(asked);
}

std::string save_service::create_Account(question& asked) {
    // Counted only now: whoever found no room in a crowd may come again.
    if (!door.may_Make_Account(asked.who.sender))
        return refuse_Crowd();
    // Hashing is slow on purpose and is done before the queue is entered, so that the writes of
    // others don't wait for it.
    asked.known.password = doorkeeper::hash_Password(asked.who.password);
    queue.run([&] {
        // An account of 0 means that the address is taken; no device is kept then. The number is
        // read right after `run`, so the work must be finished when it returns.
        asked.known.account = stories.add_Account(asked.who.email, asked.known.password);
        if (asked.known.account != 0 && !asked.who.device.empty())
            stories.keep_Device(asked.known.account, asked.who.device);
        return std::string();
    });
    if (asked.known.account == 0)
        return reply::failure("taken").get_Text();
    door.remember(asked.who, asked.known);
    return load_Account(asked);
}

std::string save_service::load_Account(question& asked) {
    return reply::success().add("Reason", "loadedAccount").add("UID", asked.known.account).get_Text();
}

std::string save_service::load_Story(question& asked) {
    return reading.run([&](story_store& stored) { return stored.list_Stories(asked.known.account).get_Text(); });
}

std::string save_service::load_Story_Profile(question& asked) {
    const int account = asked.known.account;
    // Asking first through `reading` spares the queue a job when there is nothing to deliver. The
    // story is loaded after the delivery, so it shows the gifts that have just arrived.
    if (reading.run([&](story_store& stored) { return stored.has_Gifts(account); })) {
        try {
            queue.run([&] {
                stories.deliver_Gifts(account, asked.slot);
                return std::string();
            });
        } catch (const database_fault& fault) {
            // On a full disk they wait for the next load.
            report(fault);
        }
    }
    return reading.run([&](story_store& stored) { return stored.load_Story(account, asked.slot).get_Text(); });
}

std::string save_service::save_Story(question& asked) {
    story_save save;
    std::string reason;
    if (!save.read(asked.form, reason))
        return reply::failure(reason).get_Text();
    // Checking and hashing both happen before the queue, whose job is left with the storing alone.
    const std::string digest = make_Digest(asked.form);
    return queue.run([&] { return stories.save_Story(asked.known.account, asked.slot, save, digest); });
}

std::string save_service::delete_Story(question& asked) {
    const std::string& seen = find_Value(asked.form, "Seen");
    return queue.run([&] { return stories.delete_Story(asked.known.account, asked.slot, seen).get_Text(); });
}

std::string save_service::give_Daily(question& asked) {
    // The day is taken when the job runs: a request that waits past midnight counts for the new
    // day.
    return queue.run([&] { return stories.claim_Gift(asked.known.account, "daily", get_Day()).get_Text(); });
}

std::string save_service::give_Weekly(question& asked) {
    // Weeks begin on Monday; the first day of the count was a Thursday.
    const int week = (get_Day() + 3) / 7;
    return queue.run([&] { return stories.claim_Gift(asked.known.account, "weekly", week).get_Text(); });
}
