#include "front/keyring.h"

#include "platform/report.h"

// The Secret Service library declares a schema type whose unused fields are left out here on purpose.
#include <chrono>
#include <functional>
#include <memory>

#include <libsecret/secret.h>

namespace {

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

/// Starts a request and waits for its end, but only for a moment: then it is called off.
void ask(const std::function<void(GCancellable*, GAsyncReadyCallback, gpointer)>& start,
         const std::function<void(GAsyncResult*)>& finish) {
    struct waiting {
        const std::function<void(GAsyncResult*)>& finish;
        bool isDone = false;
    } state{finish};
    const std::unique_ptr<GMainContext, void (*)(GMainContext*)> loop(g_main_context_new(), g_main_context_unref);
    const std::unique_ptr<GCancellable, void (*)(gpointer)> stopper(g_cancellable_new(), g_object_unref);
    g_main_context_push_thread_default(loop.get());
    start(
        stopper.get(),
        [](GObject*, GAsyncResult* result, gpointer data) {
            auto& waited = *static_cast<waiting*>(data);
            waited.finish(result);
            waited.isDone = true;
        },
        &state);
    const auto limit = std::chrono::steady_clock::now() + std::chrono::milliseconds(400);
    while (!state.isDone) {
        if (std::chrono::steady_clock::now() > limit)
            g_cancellable_cancel(stopper.get());
        if (!g_main_context_iteration(loop.get(), FALSE))
            g_usleep(1000);
    }
    g_main_context_pop_thread_default(loop.get());
}

void report(GError* error, const char* what) {
    if (!error)
        return;
    report_Once(std::string(what) + ": " + error->message);
    g_error_free(error);
}

} // namespace

std::optional<std::string> keyring::find_Password(const std::string& account) {
    std::optional<std::string> found;
    ask(
        [&](GCancellable* stopper, GAsyncReadyCallback done, gpointer data) {
            secret_password_lookup(get_Schema(), stopper, done, data, "account", account.c_str(), nullptr);
        },
        [&](GAsyncResult* result) {
            GError* error = nullptr;
            if (gchar* password = secret_password_lookup_finish(result, &error)) {
                found = password;
                secret_password_free(password);
            }
            report(error, "the desktop keeps no passwords");
        });
    return found;
}

void keyring::keep_Password(const std::string& account, const std::string& password) {
    ask(
        [&](GCancellable* stopper, GAsyncReadyCallback done, gpointer data) {
            secret_password_store(get_Schema(), SECRET_COLLECTION_DEFAULT, "Kova3", password.c_str(), stopper, done,
                                  data, "account", account.c_str(), nullptr);
        },
        [](GAsyncResult* result) {
            GError* error = nullptr;
            secret_password_store_finish(result, &error);
            report(error, "the desktop does not keep the password");
        });
}
