/*
 * Posts one form to a web service and turns the progress of the reply into states that a screen
 * can ask for once per tick. A screen calls send(), then run() on each tick until it says
 * something other than waiting or arrived, and after that reads the named values. The pending
 * request in loader marks that something is out; run() gives it up when it reports the outcome.
 */
#include "menus/service_request.h"

#include "catalogue/utilities.h"
#include "platform/stage.h"
#include "records/account.h"

#include <random>

namespace {
constexpr int patience = 20 * stage::ticksPerSecond;

/// A secret name of this machine. The service lets a player try passwords here even while others guess at the account.
std::string get_Device() {
    settings_store& settings = *get_Services().settings;
    if (const auto kept = settings.find<std::string>("Device"))
        return *kept;
    // Made once and kept in the settings, so later requests carry the same name. It is flushed at
    // once, since a lost name would be replaced by a different one.
    std::random_device chance;
    std::string name;
    for (int i = 0; i < 4; ++i)
        name += std::to_string(chance());
    settings.set("Device", name);
    settings.flush();
    return name;
}

} // namespace

void service_request::send(const std::string& address, const std::string& action, const std::string& email,
                           const std::string& password, const network::form& further, const network::form& payload) {
    network::form form = {{"Action", action}, {"Email", email}, {"Pass", password}};
    form.insert(form.end(), further.begin(), further.end());
    form.emplace_back("ver", std::to_string(utilities::GAME_VER));
    form.emplace_back("Device", get_Device());
    form.insert(form.end(), payload.begin(), payload.end());
    // The time keeps stores on the way from answering with an old reply.
    loader = get_Services().web->post(address + "?Date=" + std::to_string(get_Services().now()), form);
    ticks = 0;
    hasArrived = false;
}

void service_request::send(const std::string& address, const std::string& action, const account& who,
                           const network::form& further, const network::form& payload) {
    send(address, action, who.myEmail, who.myPass, further, payload);
}

service_request::state service_request::run() {
    if (!loader)
        return state::none;
    const auto now = loader->get_State();
    // Only ticks without a reply count. With a patience of 600, the first 599 return waiting and
    // the 600th falls through to failed.
    if (now == web_request::state::waiting && ++ticks < patience)
        return state::waiting;
    if (now == web_request::state::answered && !hasArrived) {
        hasArrived = true;
        return state::arrived;
    }
    // Moving the request out empties loader, so the next run() says none, while done keeps the
    // reply alive until it is read.
    const auto done = std::move(loader);
    // Cleared before the outcome is looked at, so that a failed request leaves no values of an
    // earlier answer behind.
    values.clear();
    if (now != web_request::state::answered)
        return state::failed;
    return read_Form(done->get_Reply(), values) ? state::answered : state::faulty;
}

std::string service_request::get(const std::string& key) const {
    return find_Value(values, key);
}
