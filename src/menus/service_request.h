#pragma once

#include "platform/services.h"
#include "platform/web_form.h"

#include <memory>
#include <string>

class account;

/// A question to the save or the gift service and its answer. One is out at a time; a new one, or its end, drops the
/// old one with its answer. It carries the password and is never written to a log.
class service_request {
public:
    /// `further` stands between the password and the game's version.
    void send(const std::string& address, const std::string& action, const std::string& email,
              const std::string& password, const network::form& further = {}, const network::form& payload = {});
    void send(const std::string& address, const std::string& action, const account& who,
              const network::form& further = {}, const network::form& payload = {});
    void drop() { loader.reset(); }

    enum class state {
        none,
        waiting,
        /// The answer is here and is read at the next tick, so that the player sees that something came.
        arrived,
        answered,
        /// The answer cannot be read.
        faulty,
        /// No connection, or no answer in time.
        failed,
    };
    /// One tick. All but `none` and `waiting` are said once.
    state run();

    /// Named values of the last answer; empty for one that it lacks.
    std::string get(const std::string& key) const;
    const form_values& get_Values() const { return values; }
    bool is_Success() const { return get("Result") == "Success"; }
    bool is_Failure() const { return get("Result") == "Failure"; }

private:
    std::shared_ptr<web_request> loader;
    form_values values;
    int ticks = 0;
    bool hasArrived = false;
};
