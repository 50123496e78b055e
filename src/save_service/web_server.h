#pragma once

#include "save_service/service.h"
#include "save_service/service_settings.h"

#include <httplib.h>

/// The connections of the service: they bring it requests over HTTPS and take its answers back, and show a few pages.
class web_server {
public:
    web_server(save_service& answering, const service_settings& settings, const std::filesystem::path& certificate,
               const std::filesystem::path& key);

    /// Takes the port of the settings, or else the last one or any that is free. 0 when nothing can listen there.
    int open(int lastPort);
    /// Answers until the program is asked to end.
    bool run();

private:
    void answer(save_service::endpoint at, const httplib::Request& request, httplib::Response& response,
                const httplib::ContentReader& read);
    void add_Pages();
    void set_Limits();

    save_service& service;
    const service_settings& settings;
    const std::size_t longestBody;
    httplib::SSLServer server;
    socket_t listening = -1;
};
