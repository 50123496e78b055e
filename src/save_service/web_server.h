#pragma once

#include "save_service/crew.h"
#include "save_service/pages.h"
#include "save_service/service.h"
#include "save_service/service_settings.h"
#include "save_service/tls.h"

#include <chrono>
#include <list>
#include <mutex>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

/// The lines of the service: they bring it requests over HTTPS and take its answers back, and show a few pages.
///
/// One thread looks after all lines and never waits for any. Only a whole request gets a thread of its own, so the
/// slow, the silent and the idle cost nothing but a place; and when places run short, the line that has waited longest
/// goes.
class web_server {
public:
    /// `certificate` and `key` are read again whenever the keeper asks for it.
    web_server(save_service& answering, const service_settings& given, std::filesystem::path certificate,
               std::filesystem::path key);
    ~web_server();
    web_server(const web_server&) = delete;
    web_server& operator=(const web_server&) = delete;

    /// Takes the port of the settings, or else the last one or any that is free. 0 when nothing can listen there.
    int open(int lastPort);
    /// Answers until the program is asked to end.
    void run();

private:
    using clock = std::chrono::steady_clock;
    struct line;
    struct sender {
        int lines = 0;
        /// Those without a whole request, the oldest first.
        std::list<line*> waiting;
    };

    bool listen_At(int port);
    void watch(int file, std::uint32_t events, void* who);

    void accept_All();
    void accept(int socket, const std::string& address);
    bool make_Room(const std::string& from, bool isBalancer);
    void drop(line& one);
    bool drop_Oldest();
    void drop_Late();
    void set_Waiting(line& one, bool isWaiting);
    void weigh(line& one);

    void go_On(line& one);
    /// True when a line has a request or an answer and reads no further.
    bool take_Request(line& one);
    int read_Head(line& one);
    void answer(line& one, std::string body);
    void ask_Service(line& one, save_service::endpoint at, std::string body);
    void begin_Answer(line& one, std::string text);
    /// For other threads.
    void deliver(line& to, const std::string& reply);
    void take_Replies();

    void take_Signal();
    void end();

    save_service& service;
    const service_settings& settings;
    const std::filesystem::path certificate;
    const std::filesystem::path key;
    const std::size_t longestBody;
    const pages shown;
    tls_settings tls;

    int listening = -1;
    int poll = -1;
    int bell = -1; // rings when a reply is there
    int signals = -1;
    bool isEnding = false;
    std::size_t mostLines;

    std::list<line> asking;    // without a whole request, the oldest first
    std::list<line> working;   // somebody sees to their requests
    std::list<line> answering; // with an answer on its way
    std::list<line> gone;      // until nobody points at them any more
    std::unordered_map<std::string, sender> senders;
    std::size_t held = 0; // bytes

    std::mutex lock;
    std::vector<std::pair<line*, std::string>> replies;

    crew quick;
    crew comparing;
};
