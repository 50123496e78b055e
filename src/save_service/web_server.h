#pragma once

#include "save_service/crew.h"
#include "save_service/pages.h"
#include "save_service/service.h"
#include "save_service/service_settings.h"

#include <chrono>
#include <csignal>
#include <list>
#include <string>
#include <unordered_map>
#include <vector>

#include <microhttpd.h>

/// What asks the service to end, and to read its certificate again. It holds these back in all threads and waits for
/// them in one, so that what is being saved is finished first.
sigset_t get_Signals(bool isCompanion);

/// The lines of the service: they bring it requests over HTTPS and take its answers back, and show a few pages. Beside
/// the game they come through a file that the system opens to its owner alone.
///
/// libmicrohttpd reads and writes all lines in the thread that runs this, and never waits for any. Only a whole request
/// gets a thread of its own, so the slow, the silent and the idle cost nothing but a place; and when places run short,
/// the line goes that has kept the service waiting for longest.
class web_server {
public:
    /// `certificate` and `key` are read again whenever the keeper asks for it.
    web_server(save_service& answering, const service_settings& given, std::filesystem::path certificate,
               std::filesystem::path key);
    ~web_server();
    web_server(const web_server&) = delete;
    web_server& operator=(const web_server&) = delete;

    /// Takes the port of the settings, or else the last one or any that is free, and returns it. 0 when nothing can
    /// listen there.
    int open(int lastPort);
    /// Beside the game. The name is whole, or one in the folder of the saves.
    void open_File(const std::string& name);
    /// Answers until the program is asked to end.
    void run();

private:
    using clock = std::chrono::steady_clock;
    struct line;
    enum class phase { asking, working, answering };

    bool listen_At(int port);
    bool start(MHD_OptionItem place, unsigned kind);
    void take_Turn();
    void take_Signals();
    void end();

    line* accept(MHD_Connection* wire);
    void forget(line& one);
    void drop(line& one);
    void make_Room(line& fresh);
    template <class condition>
    bool drop_Oldest(condition isMeant);
    template <class condition>
    void drop_All(condition isMeant);
    void weigh(line& one);
    void go_To(line& one, phase next, clock::duration time);

    MHD_Result hear(line& one, bool isNew, std::string_view method, const char* path, std::string_view piece);
    MHD_Result take_Head(line& one, std::string_view method);
    MHD_Result take_Request(line& one, std::string_view method, const std::string& path);
    MHD_Result ask_Service(line& one, save_service::endpoint at);
    void hand_Over(crew& to, line& one, const std::function<void()>& what, const std::string& sender = {},
                   bool isKnown = false);
    /// For other threads.
    void deliver(line& to, std::string reply, std::shared_ptr<void> counted = nullptr);
    /// The text has to stay until it has been sent.
    MHD_Result say(line& one, unsigned status, const char* type, const std::string& text);

    save_service& service;
    const service_settings& settings;
    const std::filesystem::path certificate;
    const std::filesystem::path key;
    const std::size_t longestBody;
    const std::size_t mostLines;
    const pages shown;

    MHD_Daemon* daemon = nullptr;
    int signals = -1;
    int bell = -1; // rings when a reply is there
    bool isEnding = false;

    std::list<line> lines; // those that have waited longest stand first
    std::list<line> gone;  // until the library has closed them
    std::unordered_map<std::string, std::vector<line*>> senders;
    std::size_t held = 0; // bytes
    clock::time_point nextLook{};
    clock::time_point nextWarning{};

    crew quick;
    crew large;
    crew comparing;
};
