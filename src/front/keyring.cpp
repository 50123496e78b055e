/*
 * Looks up and stores passwords through libsecret without holding up the caller. Each request runs
 * its blocking call in a thread kept in questions, and all of them share one GCancellable, through
 * which the destructor ends them.
 */
#include "front/keyring.h"

#include "platform/report.h"

#include <libsecret/secret.h>

namespace {

// The name and the attribute are part of what a lookup matches: change either, and passwords
// stored before are no longer found.
const SecretSchema* get_Schema() {
    static const SecretSchema schema = [] {
        SecretSchema made{};
        made.name = "kova3.account";
        made.flags = SECRET_SCHEMA_NONE;
        made.attributes[0] = {"account", SECRET_SCHEMA_ATTRIBUTE_STRING};
        return made;
    }();
    return &schema;
}

// Takes over the error and frees it. Null means success, and a cancelled request is passed over in
// silence.
void report(GError* error, const char* what) {
    if (!error)
        return;
    if (!g_error_matches(error, G_IO_ERROR, G_IO_ERROR_CANCELLED))
        report_Once(std::string(what) + ": " + error->message);
    g_error_free(error);
}

} // namespace

struct keyring::stopper {
    GCancellable* const all = g_cancellable_new();
    stopper() = default;
    stopper(const stopper&) = delete;
    stopper& operator=(const stopper&) = delete;
    ~stopper() { g_object_unref(all); }
};

keyring::keyring() : stop(std::make_unique<stopper>()) {}

keyring::~keyring() {
    // Cancel first: clear() joins the threads, which might otherwise wait for the player. They
    // hold only the bare pointer from stop, so they must be done before it goes.
    g_cancellable_cancel(stop->all);
    questions.clear();
}

std::future<std::string> keyring::find_Password(const std::string& account) {
    std::promise<std::string> answer;
    std::future<std::string> later = answer.get_future();
    questions.emplace_back([account, answer = std::move(answer), stopping = stop->all]() mutable {
        GError* error = nullptr;
        gchar* const password =
            secret_password_lookup_sync(get_Schema(), stopping, &error, "account", account.c_str(), nullptr);
        report(error, "the desktop keeps no passwords");
        // Answers after a failure too, with an empty string, so that whoever waits on the future
        // is released.
        answer.set_value(password ? password : "");
        secret_password_free(password);
    });
    return later;
}

void keyring::keep_Password(const std::string& account, const std::string& password) {
    // Account and password are copied, as the thread may outlast the caller's strings.
    questions.emplace_back([account, password, stopping = stop->all] {
        GError* error = nullptr;
        secret_password_store_sync(get_Schema(), SECRET_COLLECTION_DEFAULT, "Kova3", password.c_str(), stopping, &error,
                                   "account", account.c_str(), nullptr);
        report(error, "the desktop does not keep the password");
    });
}
