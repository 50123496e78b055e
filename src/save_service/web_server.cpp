#include "save_service/web_server.h"

#include "platform/own_folder.h"
#include "save_service/end_signals.h"
#include "save_service/http_request.h"
#include "save_service/sender.h"
#include "save_service/web_line.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>
#include <stdexcept>

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/resource.h>
#include <sys/signalfd.h>
#include <sys/socket.h>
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
/// Enough for many saves to share one write to the disk.
constexpr int helpers = 64;
/// Whoever comes later would not wait for so long.
constexpr std::size_t mostComparisonsWaiting = 400;

constexpr const char* form = "application/x-www-form-urlencoded";

/// As many files as the system lets this program have.
std::size_t open_Limits() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    getrlimit(RLIMIT_NOFILE, &files);
    constexpr rlim_t own = 300; // the database has some for each helper
    return files.rlim_cur > 2 * own ? files.rlim_cur - own : own;
}

} // namespace

struct web_server::line {
    enum class phase { greeting, asking, working, answering };

    line(int socket, SSL_CTX* with, std::string address) : wire(socket, with), from(std::move(address)) {}

    web_line wire;
    const std::string from;
    phase now = phase::greeting;
    clock::time_point until = clock::now() + timeToAsk;
    /// Since its last answer nothing has come.
    bool isResting = false;
    bool isBalancer = false;
    bool isGone = false;

    std::string in;
    http_request request;
    std::size_t head = 0; // its length; 0 while it is not whole
    std::string out;
    std::size_t sent = 0;
    std::size_t weight = 0;

    std::list<line>::iterator place;
    std::list<line*>::iterator placeAtSender;
    bool isWaiting = false;
};

web_server::web_server(save_service& answering_For, const service_settings& given,
                       std::filesystem::path certificate_File, std::filesystem::path key_File)
    : service(answering_For), settings(given), certificate(std::move(certificate_File)), key(std::move(key_File)),
      longestBody(static_cast<std::size_t>(given.body) * 1024),
      shown(find_Own_Folder("assets", KOVA3_ASSETS) / "pages"), tls(open_Tls(certificate, key)),
      poll(epoll_create1(EPOLL_CLOEXEC)), bell(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK)),
      mostLines(std::min(static_cast<std::size_t>(given.connections), open_Limits())), quick(helpers, mostLines),
      comparing(doorkeeper::comparisonsAtOnce, mostComparisonsWaiting) {
    const sigset_t heard = get_Signals();
    signals = signalfd(-1, &heard, SFD_CLOEXEC | SFD_NONBLOCK);
    if (poll < 0 || bell < 0 || signals < 0)
        throw std::runtime_error("this machine lets nobody wait for connections");
    watch(bell, EPOLLIN, &bell);
    watch(signals, EPOLLIN, &signals);
}

web_server::~web_server() {
    quick.end();
    comparing.end();
    for (const int file : {listening, poll, bell, signals})
        close(file);
}

void web_server::watch(int file, std::uint32_t events, void* who) {
    epoll_event wanted{};
    wanted.events = events;
    wanted.data.ptr = who;
    if (epoll_ctl(poll, EPOLL_CTL_MOD, file, &wanted) != 0)
        epoll_ctl(poll, EPOLL_CTL_ADD, file, &wanted);
}

bool web_server::listen_At(int port) {
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    wanted.ai_flags = AI_PASSIVE | AI_NUMERICSERV;
    addrinfo* found = nullptr;
    if (getaddrinfo(settings.address.c_str(), std::to_string(port).c_str(), &wanted, &found) != 0)
        return false;
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> own(found, freeaddrinfo);
    listening = socket(found->ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    // Only a port that nobody listens on, but also one that was in use a moment ago.
    const int yes = 1;
    const int no = 0;
    setsockopt(listening, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (found->ai_family == AF_INET6)
        setsockopt(listening, IPPROTO_IPV6, IPV6_V6ONLY, &no, sizeof no);
    // Many may knock at once, for example after a restart.
    if (bind(listening, found->ai_addr, found->ai_addrlen) == 0 && listen(listening, 4096) == 0)
        return true;
    close(std::exchange(listening, -1));
    return false;
}

int web_server::open(int lastPort) {
    const int port = settings.port != 0 ? settings.port : lastPort;
    if (!listen_At(port) && (settings.port != 0 || !listen_At(0)))
        return 0;
    watch(listening, EPOLLIN, &listening);
    sockaddr_in6 taken{};
    socklen_t size = sizeof taken;
    getsockname(listening, reinterpret_cast<sockaddr*>(&taken), &size);
    return ntohs(taken.sin6_port); // which stands at the same place in an address of the old kind
}

void web_server::run() {
    std::array<epoll_event, 256> events{};
    clock::time_point nextLook{};
    while (!isEnding) {
        const int count = epoll_wait(poll, events.data(), static_cast<int>(events.size()), 500);
        for (int i = 0; i < count; ++i) {
            void* const who = events[static_cast<std::size_t>(i)].data.ptr;
            if (who == &listening)
                accept_All();
            else if (who == &bell)
                take_Replies();
            else if (who == &signals)
                take_Signal();
            else if (line& one = *static_cast<line*>(who); !one.isGone)
                go_On(one);
        }
        while (held > mostHeld && drop_Oldest()) {
        }
        if (clock::now() >= nextLook) {
            drop_Late();
            nextLook = clock::now() + 500ms;
        }
        gone.clear();
    }
    end();
}

void web_server::accept_All() {
    // Those who wait inside have their turn between.
    for (int i = 0; i < 64; ++i) {
        sockaddr_storage from{};
        socklen_t size = sizeof from;
        const int socket = accept4(listening, reinterpret_cast<sockaddr*>(&from), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket >= 0) {
            accept(socket, write_Address(reinterpret_cast<sockaddr&>(from)));
            continue;
        }
        if (errno == EMFILE || errno == ENFILE || errno == ENOMEM || errno == ENOBUFS)
            drop_Oldest();
        return;
    }
}

void web_server::accept(int socket, const std::string& address) {
    const bool isBalancer = std::ranges::find(settings.balancers, address) != settings.balancers.end();
    const std::string from = get_Sender(address);
    if (!make_Room(from, isBalancer)) {
        close(socket);
        return;
    }
    const int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    line& one = asking.emplace_back(socket, tls.get(), from);
    one.place = std::prev(asking.end());
    one.isBalancer = isBalancer;
    ++senders[from].lines;
    set_Waiting(one, true);
    go_On(one);
}

bool web_server::make_Room(const std::string& from, bool isBalancer) {
    if (const auto known = senders.find(from); !isBalancer && known != senders.end()) {
        const sender& they = known->second;
        if (they.lines >= settings.lines) {
            if (they.waiting.empty())
                return false;
            drop(*they.waiting.front());
        }
    }
    return asking.size() + working.size() + answering.size() < mostLines || drop_Oldest();
}

void web_server::set_Waiting(line& one, bool isWaiting) {
    if (one.isWaiting == isWaiting)
        return;
    one.isWaiting = isWaiting;
    std::list<line*>& list = senders[one.from].waiting;
    if (isWaiting)
        one.placeAtSender = list.insert(list.end(), &one);
    else
        list.erase(one.placeAtSender);
}

void web_server::weigh(line& one) {
    const std::size_t now = one.in.capacity() + one.out.capacity();
    held += now - one.weight;
    one.weight = now;
}

void web_server::drop(line& one) {
    set_Waiting(one, false);
    if (const auto from = senders.find(one.from); --from->second.lines == 0)
        senders.erase(from);
    held -= one.weight;
    one.isGone = true;
    gone.splice(gone.end(), one.now == line::phase::answering ? answering : asking, one.place);
}

bool web_server::drop_Oldest() {
    if (asking.empty() && answering.empty())
        return false;
    drop(asking.empty() ? answering.front() : asking.front());
    return true;
}

void web_server::drop_Late() {
    const auto now = clock::now();
    for (std::list<line>* lines : {&asking, &answering}) {
        for (auto next = lines->begin(); next != lines->end();) {
            line& one = *next++;
            if (one.until < now)
                drop(one);
        }
    }
}

void web_server::go_On(line& one) {
    using state = web_line::state;
    state now = state::done;
    // Nobody holds up the others for longer than a few pieces take.
    for (int pieces = 0; now == state::done && pieces < 8; ++pieces) {
        switch (one.now) {
        case line::phase::greeting:
            now = one.wire.greet();
            if (now == state::done)
                one.now = line::phase::asking;
            break;
        case line::phase::asking:
            if (take_Request(one))
                break;
            now = one.wire.read(one.in);
            if (now == state::done && std::exchange(one.isResting, false))
                one.until = clock::now() + timeToAsk;
            weigh(one);
            break;
        case line::phase::answering:
            now = one.wire.write(one.out, one.sent);
            if (now != state::done)
                break;
            if (!one.request.staysOpen) {
                now = state::closed;
                break;
            }
            one.out = {};
            one.now = line::phase::asking;
            one.isResting = one.in.empty();
            one.until = clock::now() + (one.isResting ? std::chrono::seconds(timeToRest) : timeToAsk);
            asking.splice(asking.end(), answering, one.place);
            set_Waiting(one, true);
            weigh(one);
            break;
        case line::phase::working:
            // It is heard again when its answer is there.
            return;
        }
    }
    if (now == state::closed) {
        drop(one);
        return;
    }
    // Whoever has more to say than their turn allows is called again at once, since a line can nearly always be
    // written.
    const std::uint32_t wanted = now == state::needsReading   ? EPOLLIN
                                 : now == state::needsWriting ? EPOLLOUT
                                                              : EPOLLIN | EPOLLOUT;
    watch(one.wire.get_Socket(), wanted | EPOLLONESHOT, &one);
}

int web_server::read_Head(line& one) {
    const auto end = one.in.find("\r\n\r\n");
    if (end == std::string::npos)
        return one.in.size() > http_request::longestHead ? 431 : 0;
    one.head = end + 4;
    one.request = {};
    if (one.head > http_request::longestHead)
        return 431;
    const int status = one.request.read(std::string_view(one.in).substr(0, one.head));
    return status == 0 && one.request.length > longestBody ? 413 : status;
}

bool web_server::take_Request(line& one) {
    if (one.head == 0) {
        if (const int status = read_Head(one); status != 0) {
            one.request.staysOpen = false;
            begin_Answer(one, write_Answer(status, "text/plain", "", false));
            return true;
        }
        if (one.head == 0)
            return false;
        one.until = clock::now() + timeForBody;
        if (one.request.isWaiting && one.in.size() == one.head) {
            std::size_t sent = 0;
            (void)one.wire.write("HTTP/1.1 100 Continue\r\n\r\n", sent);
        }
    }
    const std::size_t whole = one.head + one.request.length;
    if (one.in.size() < whole)
        return false;
    std::string body = one.in.substr(one.head, one.request.length);
    one.in.erase(0, whole);
    if (one.in.empty())
        one.in = {};
    one.head = 0;
    answer(one, std::move(body));
    return true;
}

void web_server::answer(line& one, std::string body) {
    const http_request& asked = one.request;
    const bool isPost = asked.method == "POST";
    if (isPost && asked.path == "/kova3/swf/save.php")
        ask_Service(one, save_service::endpoint::saves, std::move(body));
    else if (isPost && asked.path == "/kova3/swf/mystery.php")
        ask_Service(one, save_service::endpoint::gifts, std::move(body));
    else if (asked.method == "GET")
        begin_Answer(one, shown.answer(asked.path, asked.staysOpen));
    else
        begin_Answer(one, write_Answer(isPost ? 404 : 405, "text/plain", "", asked.staysOpen));
}

void web_server::ask_Service(line& one, save_service::endpoint at, std::string body) {
    std::string from = one.isBalancer ? get_Sender(one.request.forwardedFor) : std::string();
    if (from.empty())
        from = one.from;
    set_Waiting(one, false);
    one.now = line::phase::working;
    working.splice(working.end(), asking, one.place);
    // The body weighs as much as before until it has been answered.
    auto see_To = [this, &one, at, body = std::move(body), from = std::move(from)] {
        const auto asked = std::make_shared<save_service::question>();
        if (const auto reply = service.begin(*asked, at, body, from)) {
            deliver(one, *reply);
            return;
        }
        // Players whom the service knows come before strangers, however many knock.
        const bool isWaiting =
            comparing.add([this, &one, asked] { deliver(one, service.finish(*asked)); }, asked->known.knowsDevice);
        if (!isWaiting)
            deliver(one, reply::failure("maintenance").get_Text());
    };
    if (!quick.add(std::move(see_To)))
        deliver(one, reply::failure("maintenance").get_Text());
}

void web_server::begin_Answer(line& one, std::string text) {
    set_Waiting(one, false);
    answering.splice(answering.end(), one.now == line::phase::working ? working : asking, one.place);
    one.now = line::phase::answering;
    one.until = clock::now() + timeToAnswer;
    one.out = std::move(text);
    one.sent = 0;
    weigh(one);
}

void web_server::deliver(line& to, const std::string& reply) {
    const std::lock_guard hold(lock);
    replies.emplace_back(&to, reply);
    const std::uint64_t once = 1;
    (void)!write(bell, &once, sizeof once);
}

void web_server::take_Replies() {
    std::uint64_t count = 0;
    (void)!read(bell, &count, sizeof count);
    std::vector<std::pair<line*, std::string>> all;
    {
        const std::lock_guard hold(lock);
        all.swap(replies);
    }
    for (const auto& [to, reply] : all) {
        to->request.staysOpen = to->request.staysOpen && !isEnding;
        begin_Answer(*to, write_Answer(200, form, reply, to->request.staysOpen));
        go_On(*to);
    }
}

void web_server::take_Signal() {
    signalfd_siginfo what{};
    while (read(signals, &what, sizeof what) == sizeof what) {
        if (what.ssi_signo != SIGHUP) {
            isEnding = true;
            continue;
        }
        try {
            tls = open_Tls(certificate, key);
        } catch (const std::exception& fault) {
            std::fprintf(stderr, "%s: the old one stays\n", fault.what());
        }
    }
}

/// What has begun is finished and answered; the rest goes.
void web_server::end() {
    close(std::exchange(listening, -1));
    while (!asking.empty())
        drop(asking.front());
    quick.end();
    comparing.end();
    take_Replies();
    const auto latest = clock::now() + 5s;
    std::array<epoll_event, 256> events{};
    while (!answering.empty() && clock::now() < latest) {
        const int count = epoll_wait(poll, events.data(), static_cast<int>(events.size()), 100);
        for (int i = 0; i < count; ++i) {
            void* const who = events[static_cast<std::size_t>(i)].data.ptr;
            if (who == &bell || who == &signals || static_cast<line*>(who)->isGone)
                continue;
            go_On(*static_cast<line*>(who));
        }
        while (!asking.empty())
            drop(asking.front());
    }
}
