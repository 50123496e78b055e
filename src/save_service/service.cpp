#include "save_service/service.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

#include <sodium.h>

namespace {

constexpr int oldestVersion = 60;

/// The same address however it is written; empty when it cannot be one.
std::string read_Email(std::string text) {
    constexpr std::size_t longest = 254;
    const bool isPlain = std::ranges::none_of(text, [](char c) { return c >= 0 && c <= ' '; });
    if (!isPlain || text.size() > longest)
        return {};
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return text;
}

std::string make_Digest(const form_values& form) {
    crypto_generichash_state state;
    crypto_generichash_init(&state, nullptr, 0, crypto_generichash_BYTES);
    for (const char* key : {"extra", "extra2", "extra3", "extra4"}) {
        const std::string part = find_Value(form, key) + '\0';
        crypto_generichash_update(&state, reinterpret_cast<const unsigned char*>(part.data()), part.size());
    }
    std::string digest(crypto_generichash_BYTES, '\0');
    crypto_generichash_final(&state, reinterpret_cast<unsigned char*>(digest.data()), digest.size());
    return digest;
}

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

save_service::save_service(std::unique_ptr<database> kept, int mostNewAccounts)
    : data(std::move(kept)), stories(*data), queue(*data), door(mostNewAccounts) {}

std::string save_service::answer(endpoint at, const std::string& body, const std::string& sender) {
    try {
        form_values form;
        return read_Form(body, form) ? answer_Checked(at, form, sender) : reply::failure("unreadable").get_Text();
    } catch (const std::exception& fault) {
        // What went wrong is for the keeper of the service; no request is ever written down.
        std::fprintf(stderr, "a request failed: %s\n", fault.what());
        return reply::failure("DatabaseConnection").get_Text();
    }
}

std::string save_service::answer_Checked(endpoint at, const form_values& form, const std::string& sender) {
    const std::string name = find_Value(form, "Action");
    const auto found = std::ranges::find_if(actions, [&](const action& a) { return a.at == at && name == a.name; });
    if (found == std::end(actions))
        return reply::failure("unreadable").get_Text();
    int version = 0;
    if (!read_Whole_Number(find_Value(form, "ver"), oldestVersion, INT32_MAX, version))
        return reply::failure("oldVersion").get_Text();

    question asked{form, sender, read_Email(find_Value(form, "Email")), find_Value(form, "Pass")};
    constexpr std::size_t longestPassword = 1000;
    if (asked.email.empty() || asked.password.empty() || asked.password.size() > longestPassword)
        return reply::failure("NotFound").get_Text();
    if (found->needsAccount) {
        const auto find_Account = [this](const std::string& email) {
            doorkeeper::login known;
            queue.run([&] {
                known = stories.find_Account(email);
                return std::string();
            });
            return known;
        };
        const auto verdict = door.check(asked.email, asked.password, sender, find_Account, asked.account);
        if (verdict != doorkeeper::verdict::welcome)
            return reply::failure(verdict == doorkeeper::verdict::busy ? "maintenance" : "NotFound").get_Text();
    }
    if (found->needsSlot && !read_Whole_Number(find_Value(form, "whichProfile"), 1, 3, asked.slot))
        return reply::failure("hacking").get_Text();
    return (this->*found->answer)(asked);
}

std::string save_service::load_Account(question& asked) {
    return reply::success().add("Reason", "loadedAccount").add("UID", asked.account).get_Text();
}

std::string save_service::create_Account(question& asked) {
    if (!door.may_Make_Account(asked.sender))
        return reply::failure("maintenance").get_Text();
    const std::string hashed = door.hash_Password(asked.password);
    return queue.run([&] {
        asked.account = stories.add_Account(asked.email, hashed);
        return asked.account != 0 ? load_Account(asked) : reply::failure("taken").get_Text();
    });
}

std::string save_service::load_Story(question& asked) {
    return queue.run([&] { return stories.list_Stories(asked.account).get_Text(); });
}

std::string save_service::load_Story_Profile(question& asked) {
    return queue.run([&] { return stories.load_Story(asked.account, asked.slot).get_Text(); });
}

std::string save_service::save_Story(question& asked) {
    story_save save;
    std::string reason;
    if (!save.read(asked.form, reason))
        return reply::failure(reason).get_Text();
    const std::string digest = make_Digest(asked.form);
    return queue.run([&] { return stories.save_Story(asked.account, asked.slot, save, digest); });
}

std::string save_service::delete_Story(question& asked) {
    return queue.run([&] { return stories.delete_Story(asked.account, asked.slot).get_Text(); });
}

std::string save_service::give_Daily(question& asked) {
    return queue.run([&] { return stories.claim_Gift(asked.account, "daily", get_Day()).get_Text(); });
}

std::string save_service::give_Weekly(question& asked) {
    // Weeks begin on Monday; the first day of the count was a Thursday.
    const int week = (get_Day() + 3) / 7;
    return queue.run([&] { return stories.claim_Gift(asked.account, "weekly", week).get_Text(); });
}
