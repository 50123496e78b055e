/*
 * Gives the game services that need nothing from the machine behind them: sounds that are not
 * heard, settings and passwords in maps, web requests that have failed from the start. The
 * constructor puts one of each into its slot, and get_Services hands out a single set by
 * reference, so a slot replaced there is replaced for all who ask.
 */
#include "platform/services.h"

#include <random>

namespace {

class quiet_channel : public sound_channel {
public:
    void stop() override { playing = false; }
    void set_Volume(double) override {}
    double get_Position() const override { return 0; }
    bool is_Playing() const override { return playing; }

private:
    // Only stop ends it: no time passes in this channel, and its position stays 0.
    bool playing = true;
};

class quiet_sounds : public sound_output {
public:
    std::shared_ptr<sound_channel> play(const std::string&, int, double, double) override {
        return std::make_shared<quiet_channel>();
    }
    void stop_All() override {}
};

class settings_in_memory : public settings_store {
public:
    std::optional<value> get(const std::string& key) const override {
        const auto found = values.find(key);
        return found == values.end() ? std::nullopt : std::optional(found->second);
    }
    void set(const std::string& key, const value& what) override { values[key] = what; }
    void flush() override {}

private:
    std::map<std::string, value> values;
};

class passwords_in_memory : public credential_store {
public:
    std::future<std::string> find_Password(const std::string& account) override {
        std::promise<std::string> answer;
        const auto found = passwords.find(account);
        // The answer is set before the future is handed out, so waiting for it never blocks.
        answer.set_value(found == passwords.end() ? "" : found->second);
        return answer.get_future();
    }
    void keep_Password(const std::string& account, const std::string& password) override {
        passwords[account] = password;
    }

private:
    std::map<std::string, std::string> passwords;
};

class unanswered : public web_request {
public:
    // Failed and not waiting, so whoever polls the state comes to an end at once.
    state get_State() const override { return state::failed; }
    const std::string& get_Reply() const override { return reply; }

private:
    std::string reply;
};

class no_network : public network {
public:
    std::shared_ptr<web_request> post(const std::string&, const form&) override {
        return std::make_shared<unanswered>();
    }
    bool open_Page(const std::string&) override { return true; }
};

} // namespace

services::services()
    : sounds(std::make_shared<quiet_sounds>()), settings(std::make_shared<settings_in_memory>()),
      credentials(std::make_shared<passwords_in_memory>()), web(std::make_shared<no_network>()) {
    // The fixed seed gives the same series in every run. Each draw changes the generator kept in
    // the lambda, hence mutable.
    random_For_Looks = [source = std::minstd_rand(1)]() mutable {
        return std::uniform_real_distribution<double>(0, 1)(source);
    };
    now = [] {
        return std::chrono::duration_cast<std::chrono::milliseconds>(
                   std::chrono::system_clock::now().time_since_epoch())
            .count();
    };
    // Both lambdas own the one string, so paste gives what copy stored last.
    const auto clipboard = std::make_shared<std::string>();
    copy = [clipboard](const std::string& text) { *clipboard = text; };
    paste = [clipboard] { return *clipboard; };
    put_Saves_Aside = [] {};
}

services& get_Services() {
    static services all;
    return all;
}
