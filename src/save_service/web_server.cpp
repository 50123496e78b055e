#include "save_service/web_server.h"

#include "platform/own_folder.h"
#include "save_service/certificate.h"
#include "save_service/sender.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <system_error>
#include <utility>

#include <fcntl.h>
#include <linux/tcp.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sodium.h>
#include <strings.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <sys/signalfd.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {

/// Greeting and head together; then the body, and the way back of the answer.
constexpr auto timeToAsk = 10s;
constexpr auto timeForBody = 30s;
constexpr auto timeToAnswer = 30s;
/// A player who comes back within this time finds the line still open.
constexpr auto timeToRest = 30s;
/// Requests and answers together.
constexpr std::size_t mostHeld = 256 << 20;
constexpr std::size_t longestHead = 16 * 1024;
/// Enough for many saves to share one write to the disk.
constexpr int helpers = 64;
/// Whoever sends much waits for others who do, and holds up nobody else.
constexpr int helpersForLarge = 2;
/// Whoever comes later would not wait for so long.
constexpr std::size_t mostComparisonsWaiting = 400;

/// Every client has one of these two groups. Others take this machine twenty times as long, and a stranger could choose
/// them.
constexpr const char* ciphers = "NORMAL:-VERS-ALL:+VERS-TLS1.3:+VERS-TLS1.2:-GROUP-ALL:+GROUP-X25519:+GROUP-SECP256R1";
constexpr const char* form = "application/x-www-form-urlencoded";
const std::string nothing;

/// How many lines can be open at the same time, with as many files as the system lets this program have.
std::size_t count_Lines(const service_settings& settings) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    getrlimit(RLIMIT_NOFILE, &files);
    constexpr rlim_t own = 300; // the database has some for each helper
    constexpr rlim_t least = 700;
    if (settings.companion)
        return static_cast<std::size_t>(settings.lines);
    if (files.rlim_cur < least)
        throw std::runtime_error("it may open only " + std::to_string(files.rlim_cur) + " files, and needs " +
                                 std::to_string(least));
    return std::min<std::size_t>(static_cast<std::size_t>(settings.connections), files.rlim_cur - own);
}

} // namespace

sigset_t get_Signals(bool isCompanion) {
    sigset_t all;
    sigemptyset(&all);
    for (const int one : isCompanion ? std::vector{SIGUSR1} : std::vector{SIGTERM, SIGINT, SIGHUP})
        sigaddset(&all, one);
    return all;
}

namespace {

int get_Socket(MHD_Connection* wire) {
    return MHD_get_connection_info(wire, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
}

/// To the library this looks as if the other side had closed the line.
void hang_Up(MHD_Connection* wire) {
    shutdown(get_Socket(wire), SHUT_RDWR);
}

/// False for whoever only takes a place.
bool has_Spoken(MHD_Connection* wire) {
    tcp_info known{};
    socklen_t size = sizeof known;
    getsockopt(get_Socket(wire), IPPROTO_TCP, TCP_INFO, &known, &size);
    return known.tcpi_bytes_received > 0;
}

} // namespace

struct web_server::line {
    line(MHD_Connection* its, std::string address) : wire(its), from(std::move(address)) {}

    MHD_Connection* const wire;
    const std::string from;
    bool isBalancer = false;

    phase now = phase::asking;
    clock::time_point until = clock::now() + timeToAsk;
    bool isGone = false;
    std::list<line>::iterator place;
    /// All lines from there.
    std::vector<line*>* neighbours = nullptr;

    /// Whom a balancer asks for.
    std::string forwardedFor;
    std::string body;
    std::string reply;
    std::size_t weight = 0;
    /// Counts among the requests of its account until the answer has been sent.
    std::shared_ptr<void> counted;
};

web_server::web_server(save_service& answering, const service_settings& given, std::filesystem::path certificate_File,
                       std::filesystem::path key_File)
    : service(answering), settings(given), certificate(std::move(certificate_File)), key(std::move(key_File)),
      longestBody(static_cast<std::size_t>(given.body) * 1024), mostLines(count_Lines(given)),
      shown(find_Own_Folder("assets") / "pages"), quick(helpers, mostLines), large(helpersForLarge, mostLines),
      comparing(doorkeeper::comparisonsAtOnce, mostComparisonsWaiting) {
    if (!settings.companion)
        open_Certificate(certificate, key);
    const sigset_t heard = get_Signals(settings.companion);
    signals = signalfd(-1, &heard, SFD_CLOEXEC | SFD_NONBLOCK);
    bell = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    if (signals < 0 || bell < 0)
        throw std::runtime_error("this machine has no files left");
}

web_server::~web_server() {
    if (daemon)
        MHD_stop_daemon(daemon);
    close(signals);
    close(bell);
}

bool web_server::listen_At(int port) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = AI_PASSIVE | AI_NUMERICSERV;
    addrinfo* found = nullptr;
    if (getaddrinfo(settings.address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        return false;
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> own(found, freeaddrinfo);
    if (!start({MHD_OPTION_SOCK_ADDR, 0, found->ai_addr},
               MHD_USE_TLS | (found->ai_family == AF_INET6 ? MHD_USE_DUAL_STACK : MHD_NO_FLAG)))
        return false;
    // The system keeps a line to itself until somebody speaks there, or for about as long as they have to greet.
    constexpr int seconds = std::chrono::seconds(timeToAsk).count();
    setsockopt(MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_LISTEN_FD)->listen_fd, IPPROTO_TCP, TCP_DEFER_ACCEPT,
               &seconds, sizeof seconds);
    return true;
}

void web_server::open_File(const std::string& name) {
    const int folder = ::open(settings.data.c_str(), O_PATH | O_CLOEXEC);
    sockaddr_un file{AF_UNIX, {}};
    // The name of the folder itself may be longer than such an address can be.
    const auto place = std::filesystem::path("/proc/self/fd") / std::to_string(folder) / name;
    std::snprintf(file.sun_path, sizeof file.sun_path, "%s", place.c_str());
    unlink(file.sun_path);
    const int door = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const bool isOpen =
        bind(door, reinterpret_cast<const sockaddr*>(&file), sizeof file) == 0 && listen(door, SOMAXCONN) == 0;
    const int fault = errno;
    ::close(folder);
    if (!isOpen)
        throw std::system_error(fault, std::generic_category(), "no game can reach " + settings.data.string());
    if (!start({MHD_OPTION_LISTEN_SOCKET, door, nullptr}, MHD_NO_FLAG))
        throw std::runtime_error("nothing can listen beside the game");
}

bool web_server::start(MHD_OptionItem place, unsigned kind) {
    const auto hear = [](void* self, MHD_Connection* wire, const char* path, const char* method, const char*,
                         const char* piece, std::size_t* size, void** request) {
        const auto one =
            static_cast<line*>(MHD_get_connection_info(wire, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context);
        const bool isNew = !std::exchange(*request, one);
        try {
            return one ? static_cast<web_server*>(self)->hear(*one, isNew, method, path,
                                                              {piece, std::exchange(*size, 0)})
                       : MHD_NO;
        } catch (const std::exception&) {
            // Without memory this one goes, and the service stays.
            return MHD_NO;
        }
    };
    const auto end_Request = [](void* self, MHD_Connection*, void** request, MHD_RequestTerminationCode) {
        if (*request)
            static_cast<web_server*>(self)->forget(*static_cast<line*>(*request));
    };
    const auto come_And_Go = [](void* self, MHD_Connection* wire, void** its, MHD_ConnectionNotificationCode what) {
        web_server& server = *static_cast<web_server*>(self);
        if (what == MHD_CONNECTION_NOTIFY_STARTED) {
            *its = server.accept(wire);
        } else if (const auto one = static_cast<line*>(*its)) {
            server.drop(*one);
            server.gone.erase(one->place);
        }
    };
    MHD_OptionItem limits[] = {
        place,
        // Many may knock at once, for example after a restart.
        {MHD_OPTION_LISTEN_BACKLOG_SIZE, 4096, nullptr},
        // Those that are told to go are still there for a moment.
        {MHD_OPTION_CONNECTION_LIMIT, static_cast<std::intptr_t>(mostLines + 100), nullptr},
        {MHD_OPTION_CONNECTION_MEMORY_LIMIT, longestHead, nullptr},
        {MHD_OPTION_END, 0, nullptr},
    };
    // The end for lines that need no certificate.
    const MHD_OPTION last = kind & MHD_USE_TLS ? MHD_OPTION_HTTPS_CERT_CALLBACK : MHD_OPTION_END;
    daemon = MHD_start_daemon(MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME | kind, 0, nullptr, nullptr, +hear, this,
                              MHD_OPTION_NOTIFY_COMPLETED, +end_Request, this, MHD_OPTION_NOTIFY_CONNECTION,
                              +come_And_Go, this, MHD_OPTION_ARRAY, limits, last, choose_Certificate,
                              MHD_OPTION_HTTPS_PRIORITIES, ciphers, MHD_OPTION_END);
    return daemon;
}

int web_server::open(int lastPort) {
    const int port = settings.port != 0 ? settings.port : lastPort;
    if (!listen_At(port) && (settings.port != 0 || !listen_At(0)))
        return 0;
    return MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
}

void web_server::run() {
    while (!isEnding)
        take_Turn();
    end();
}

/// Waits until somebody has something to say, and sees to all who do.
void web_server::take_Turn() {
    MHD_UNSIGNED_LONG_LONG patience = 500;
    MHD_get_timeout(daemon, &patience);
    pollfd all[] = {{MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd, POLLIN, 0},
                    {signals, POLLIN, 0},
                    {bell, POLLIN, 0}};
    poll(all, std::size(all), static_cast<int>(std::min(patience, 500ULL)));
    if (all[1].revents != 0)
        take_Signals();
    if (std::uint64_t count = 0; all[2].revents != 0)
        (void)!read(bell, &count, sizeof count);
    MHD_run(daemon);
    if (const auto now = clock::now(); now >= nextLook) {
        drop_All([now](const line& one) { return one.now != phase::working && one.until < now; });
        nextLook = now + 500ms;
        if (!settings.companion && now >= nextWarning) {
            warn_Of_End();
            nextWarning = now + 24h;
        }
    }
}

void web_server::take_Signals() {
    signalfd_siginfo what{};
    while (read(signals, &what, sizeof what) == sizeof what) {
        if (what.ssi_signo != SIGHUP) {
            isEnding = true;
            continue;
        }
        try {
            open_Certificate(certificate, key);
        } catch (const std::exception& fault) {
            std::fprintf(stderr, "%s: the old one stays\n", fault.what());
        }
        nextWarning = {};
    }
}

/// What has begun is finished and answered; the rest goes.
void web_server::end() {
    close(MHD_quiesce_daemon(daemon));
    quick.end();
    large.end();
    comparing.end();
    for (const line& one : lines) {
        if (one.now == phase::working && one.reply.empty())
            MHD_resume_connection(one.wire);
    }
    for (const auto latest = clock::now() + 5s; clock::now() < latest; take_Turn()) {
        drop_All([](const line& one) { return one.now == phase::asking; });
        if (lines.empty())
            break;
    }
    MHD_stop_daemon(std::exchange(daemon, nullptr));
}

/// None when there is no memory for it.
web_server::line* web_server::accept(MHD_Connection* wire) {
    try {
        const std::string address =
            write_Address(*MHD_get_connection_info(wire, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr);
        std::list<line> fresh;
        line& one = fresh.emplace_back(wire, get_Sender(address));
        one.isBalancer = std::ranges::find(settings.balancers, address) != settings.balancers.end();
        one.neighbours = &senders[one.from];
        one.neighbours->push_back(&one);
        one.place = fresh.begin();
        lines.splice(lines.end(), fresh);
        make_Room(one);
        return &one;
    } catch (const std::exception&) {
        hang_Up(wire);
        return nullptr;
    }
}

/// At worst the new one goes.
void web_server::make_Room(line& fresh) {
    const std::vector<line*>& near = *fresh.neighbours;
    if (near.size() > static_cast<std::size_t>(settings.lines) && !fresh.isBalancer) {
        // Of the older half by chance, and rather a silent one: whoever shares the address with somebody who comes
        // again and again has time to greet.
        const auto choose = [&near] { return randombytes_uniform(static_cast<std::uint32_t>(near.size() / 2)); };
        std::size_t next = choose();
        for (int tries = 0; tries < 4 && has_Spoken(near[next]->wire); ++tries)
            next = choose();
        while (near[next]->now == phase::working)
            next = (next + 1) % near.size();
        drop(*near[next]);
    }
    if (lines.size() <= mostLines)
        return;
    // Those go first who have more lines than others: a crowd must not push out a player who greets from far away.
    const std::size_t share = lines.size() / senders.size();
    if (!drop_Oldest([&](const line& one) { return one.now != phase::working && one.neighbours->size() >= share; }))
        drop_Oldest([](const line& one) { return one.now != phase::working; });
}

void web_server::drop(line& one) {
    if (one.isGone)
        return;
    if (std::erase(*one.neighbours, &one); one.neighbours->empty())
        senders.erase(one.from);
    held -= one.weight;
    one.isGone = true;
    gone.splice(gone.end(), lines, one.place);
    hang_Up(one.wire);
}

template <class condition>
void web_server::drop_All(condition isMeant) {
    for (auto next = lines.begin(); next != lines.end();) {
        line& one = *next++;
        if (isMeant(one))
            drop(one);
    }
}

template <class condition>
bool web_server::drop_Oldest(condition isMeant) {
    const auto found = std::ranges::find_if(lines, isMeant);
    if (found == lines.end())
        return false;
    drop(*found);
    return true;
}

void web_server::weigh(line& one) {
    if (one.isGone)
        return;
    const std::size_t now = one.body.capacity() + one.reply.capacity();
    held += now - one.weight;
    one.weight = now;
    // Whoever holds more than others and has done so for longest goes, be it a request or an answer that nobody reads.
    while (held > mostHeld && drop_Oldest([share = held / lines.size()](const line& other) {
               return other.now != phase::working && other.weight >= share;
           })) {
    }
}

void web_server::go_To(line& one, phase next, clock::duration time) {
    if (one.isGone)
        return;
    one.now = next;
    one.until = clock::now() + time;
    lines.splice(lines.end(), lines, one.place);
}

/// The library tells of a request piece by piece: first its head, then its body, and at last that it is whole.
MHD_Result web_server::hear(line& one, bool isNew, std::string_view method, const char* path, std::string_view piece) {
    if (one.isGone || (isEnding && one.now == phase::asking))
        return MHD_NO;
    if (isNew)
        return take_Head(one, method);
    if (piece.empty())
        return take_Request(one, method, path);
    one.body.append(piece);
    weigh(one);
    return MHD_YES;
}

MHD_Result web_server::take_Head(line& one, std::string_view method) {
    struct fields {
        std::string length;
        std::string forwardedFor;
        unsigned status = 0;
    } head;
    const auto take = [](void* to, MHD_ValueKind, const char* name, const char* value) {
        fields& all = *static_cast<fields*>(to);
        if (strcasecmp(name, MHD_HTTP_HEADER_CONTENT_LENGTH) == 0) {
            // Two lengths would let two programs on the way part the same bytes differently.
            if (!all.length.empty() && all.length != value)
                all.status = MHD_HTTP_BAD_REQUEST;
            all.length = value;
        } else if (strcasecmp(name, MHD_HTTP_HEADER_TRANSFER_ENCODING) == 0) {
            all.status = MHD_HTTP_LENGTH_REQUIRED;
        } else if (strcasecmp(name, "X-Forwarded-For") == 0) {
            all.forwardedFor = value;
        }
        return MHD_YES;
    };
    MHD_get_connection_values(one.wire, MHD_HEADER_KIND, take, &head);
    if (head.status == 0 && head.length.empty() && method == MHD_HTTP_METHOD_POST)
        head.status = MHD_HTTP_LENGTH_REQUIRED;
    if (head.status == 0 && std::strtoull(head.length.c_str(), nullptr, 10) > longestBody)
        head.status = MHD_HTTP_CONTENT_TOO_LARGE;
    if (head.status != 0)
        return say(one, head.status, "text/plain", nothing);
    one.forwardedFor = std::move(head.forwardedFor);
    one.until = clock::now() + timeForBody;
    return MHD_YES;
}

MHD_Result web_server::take_Request(line& one, std::string_view method, const std::string& path) {
    if (one.now == phase::working)
        return one.reply.empty() ? MHD_NO : say(one, MHD_HTTP_OK, form, one.reply);
    const bool isPost = method == MHD_HTTP_METHOD_POST;
    if (isPost && path == "/kova3/swf/save.php")
        return ask_Service(one, save_service::endpoint::saves);
    if (isPost && path == "/kova3/swf/mystery.php")
        return ask_Service(one, save_service::endpoint::gifts);
    if (!isPost && method != MHD_HTTP_METHOD_GET)
        return say(one, MHD_HTTP_METHOD_NOT_ALLOWED, "text/plain", nothing);
    const pages::page* page = isPost ? nullptr : shown.find(path);
    static const std::string none = "There is no such page.\n";
    return page ? say(one, MHD_HTTP_OK, page->type, page->text) : say(one, MHD_HTTP_NOT_FOUND, "text/plain", none);
}

MHD_Result web_server::ask_Service(line& one, save_service::endpoint at) {
    std::string from = one.isBalancer ? get_Sender(one.forwardedFor) : std::string();
    if (from.empty())
        from = one.from;
    const auto see_To = [this, &one, at, from = std::move(from)] {
        const auto asked = std::make_shared<save_service::question>();
        if (auto reply = service.begin(*asked, at, one.body, from)) {
            deliver(one, std::move(*reply), std::move(asked->counted));
            return;
        }
        const auto compare = [this, &one, asked] {
            std::string reply = service.finish(*asked);
            deliver(one, std::move(reply), std::move(asked->counted));
        };
        hand_Over(comparing, one, compare, asked->who.sender, asked->known.knowsDevice);
    };
    go_To(one, phase::working, 0s);
    MHD_suspend_connection(one.wire);
    hand_Over(one.body.size() > save_service::largeBody ? large : quick, one, see_To);
    return MHD_YES;
}

/// Whatever happens, this request is answered. When there is no memory for it, its line is closed.
void web_server::hand_Over(crew& to, line& one, const std::function<void()>& what, const std::string& sender,
                           bool isKnown) {
    try {
        const auto work = [this, &one, what](bool hasRoom) {
            try {
                if (hasRoom)
                    what();
                else
                    deliver(one, save_service::refuse_Crowd());
            } catch (const std::exception&) {
                deliver(one, {});
            }
        };
        to.add(work, sender, isKnown);
    } catch (const std::exception&) {
        deliver(one, {});
    }
}

void web_server::deliver(line& to, std::string reply, std::shared_ptr<void> counted) {
    to.reply = std::move(reply);
    to.counted = std::move(counted);
    MHD_resume_connection(to.wire);
    const std::uint64_t once = 1;
    (void)!write(bell, &once, sizeof once);
}

MHD_Result web_server::say(line& one, unsigned status, const char* type, const std::string& text) {
    const std::unique_ptr<MHD_Response, void (*)(MHD_Response*)> answer(
        MHD_create_response_from_buffer(text.size(), const_cast<char*>(text.data()), MHD_RESPMEM_PERSISTENT),
        MHD_destroy_response);
    MHD_add_response_header(answer.get(), MHD_HTTP_HEADER_CONTENT_TYPE, type);
    if (isEnding)
        MHD_add_response_header(answer.get(), MHD_HTTP_HEADER_CONNECTION, "close");
    one.body = {};
    weigh(one);
    go_To(one, phase::answering, timeToAnswer);
    return MHD_queue_response(one.wire, status, answer.get());
}

/// Ready for the next request.
void web_server::forget(line& one) {
    one.counted.reset();
    one.body = one.reply = {};
    weigh(one);
    go_To(one, phase::asking, timeToRest);
}
