#pragma once

#include <chrono>
#include <functional>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

/// A sound that plays. It may have ended; every question is then still answered.
class sound_channel {
public:
    virtual ~sound_channel() = default;
    virtual void stop() = 0;
    virtual void set_Volume(double volume) = 0;
    virtual double get_Position() const = 0; // milliseconds
    virtual bool is_Playing() const = 0;
};

class sound_output {
public:
    virtual ~sound_output() = default;
    /// Plays the sound of that name once and then `loops` - 1 times more (0 is once), from a position in milliseconds.
    /// None when there is no such sound.
    virtual std::shared_ptr<sound_channel> play(const std::string& sound, int loops, double volume, double start) = 0;
    virtual void stop_All() = 0;
};

/// Named values that outlive the program. What is set is on disk after the next flush, whole or not at all.
class settings_store {
public:
    using value = std::variant<bool, double, std::string>;
    virtual ~settings_store() = default;
    virtual std::optional<value> get(const std::string& key) const = 0;
    /// The same for one kind of value; none where another kind was kept.
    template <class kind>
    std::optional<kind> find(const std::string& key) const {
        const std::optional<value> kept = get(key);
        const kind* const found = kept ? std::get_if<kind>(&*kept) : nullptr;
        return found ? std::optional(*found) : std::nullopt;
    }
    virtual void set(const std::string& key, const value& what) = 0;
    virtual void flush() = 0;
};

/// The protected place of this machine for secrets.
class credential_store {
public:
    virtual ~credential_store() = default;
    /// The answer may take as long as the player needs to open the place. Empty when there is none.
    virtual std::future<std::string> find_Password(const std::string& account) = 0;
    virtual void keep_Password(const std::string& account, const std::string& password) = 0;
};

/// A request that is out or has been answered. Dropping it drops the answer.
class web_request {
public:
    enum class state { waiting, answered, failed };
    virtual ~web_request() = default;
    virtual state get_State() const = 0;
    virtual const std::string& get_Reply() const = 0;
};

class network {
public:
    using form = std::vector<std::pair<std::string, std::string>>;
    virtual ~network() = default;
    /// Sends a form over HTTPS and returns at once; the answer is there some ticks later.
    virtual std::shared_ptr<web_request> post(const std::string& address, const form& fields) = 0;
    /// Shows a page in the player's browser; false when none can be started here.
    [[nodiscard]] virtual bool open_Page(const std::string& address) = 0;
    /// True while somebody waits for an answer.
    virtual bool is_Busy() const { return false; }
};

/// All that the game asks of the machine it runs on. Without a front everything answers, and nothing happens.
struct services {
    std::shared_ptr<sound_output> sounds;
    std::shared_ptr<settings_store> settings;
    std::shared_ptr<credential_store> credentials;
    std::shared_ptr<network> web;
    /// From 0 up to, not including, 1. Never for rules; only the bubbles of attack 11 begin a little off by it, so what
    /// they hit hangs on it too.
    std::function<double()> random_For_Looks;
    std::function<std::int64_t()> now;            // milliseconds since 1970
    std::function<void(const std::string&)> copy; // to the clipboard
    std::function<std::string()> paste;
    std::function<void()> put_Saves_Aside; // those of this machine, when nobody can read them any more

    /// Quiet services that keep settings in memory: what tests start with.
    services();
};

services& get_Services();
