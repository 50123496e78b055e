#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "platform/data_file.h"
#include "save_service/certificate.h"
#include "save_service/schema.h"
#include "save_service/service.h"

#include <charconv>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <string>
#include <thread>
#include <vector>

#include <fcntl.h>
#include <httplib.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <termios.h>
#include <unistd.h>

namespace {

struct service_settings {
    std::filesystem::path data;
    std::filesystem::path certificate;
    std::filesystem::path key;
    std::string address = "127.0.0.1";
    /// 0 takes the port of the last time, or any that is free.
    int port = 0;
    int connections = 64;
    int body = 1024; // KB
    int accounts = 60;
    bool companion = false;
    /// Whose password is to be changed.
    std::string newPassword;
};

bool read_Settings(int count, char** words, service_settings& settings) {
    const auto number = [](const std::string& text, int least, int most, int& value) {
        const auto read = std::from_chars(text.data(), text.data() + text.size(), value);
        return read.ec == std::errc() && read.ptr == text.data() + text.size() && value >= least && value <= most;
    };
    for (int i = 1; i < count; ++i) {
        const std::string name = words[i];
        if (name == "--companion") {
            settings.companion = true;
            continue;
        }
        if (++i >= count)
            return false;
        const std::string value = words[i];
        const bool isGood = name == "--data"           ? (settings.data = value, true)
                            : name == "--certificate"  ? (settings.certificate = value, true)
                            : name == "--key"          ? (settings.key = value, true)
                            : name == "--address"      ? (settings.address = value, true)
                            : name == "--port"         ? number(value, 0, 65535, settings.port)
                            : name == "--connections"  ? number(value, 1, 10000, settings.connections)
                            : name == "--body"         ? number(value, 1, 1 << 20, settings.body)
                            : name == "--new-password" ? (settings.newPassword = value, true)
                            : name == "--accounts"     ? number(value, 0, 1 << 30, settings.accounts)
                                                       : false;
        if (!isGood)
            return false;
    }
    if (settings.certificate.empty() != settings.key.empty())
        return false;
    return !settings.data.empty();
}

int explain() {
    std::fputs("kova3_save_service --data FOLDER [SETTINGS]\n"
               "  --address 127.0.0.1  where it listens; 0.0.0.0 or :: for other machines\n"
               "  --port N             any free one without it\n"
               "  --certificate FILE --key FILE  instead of those that it makes itself\n"
               "  --connections 64     players answered at the same time\n"
               "  --body 1024          KB of the largest request\n"
               "  --accounts 60        new accounts in an hour from one address\n"
               "  --companion          ends with the program that started it\n"
               "kova3_save_service --data FOLDER --new-password E-MAIL  asks for the new password of a player\n",
               stderr);
    return 2;
}

sigset_t get_End_Signals() {
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGINT);
    return ends;
}

/// One service at a time keeps the saves of a folder. A second one says where the first listens, and takes its place
/// when it ends: two games can be open, and the one that is closed last keeps its service.
class folder_lock {
public:
    explicit folder_lock(const std::filesystem::path& folder)
        : portFile(folder / "service.port"),
          file(open((folder / "service.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        if (file < 0)
            throw std::runtime_error("the folder " + folder.string() + " cannot be written");
    }
    ~folder_lock() { close(file); }
    folder_lock(const folder_lock&) = delete;
    folder_lock& operator=(const folder_lock&) = delete;

    bool try_Take() { return flock(file, LOCK_EX | LOCK_NB) == 0; }
    /// False when this program is asked to end first.
    bool wait() {
        const sigset_t ends = get_End_Signals();
        constexpr timespec moment{0, 200'000'000};
        while (!try_Take()) {
            if (sigtimedwait(&ends, nullptr, &moment) > 0)
                return false;
        }
        return true;
    }
    int read_Port() const {
        int port = 0;
        std::ifstream(portFile) >> port;
        return port;
    }
    /// A service that starts for the first time at this very moment tells its port a little later.
    int wait_For_Port() const {
        int port = read_Port();
        for (int tries = 0; port == 0 && tries < 100; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            port = read_Port();
        }
        return port;
    }
    void write_Port(int port) { std::ofstream(portFile) << port << std::flush; }

private:
    std::filesystem::path portFile;
    int file;
};

void say_Ready(const std::string& address, int port) {
    const bool isSix = address.find(':') != std::string::npos;
    std::printf("https://%s:%d\n", isSix ? ("[" + address + "]").c_str() : address.c_str(), port);
    std::fflush(stdout);
}

/// People share an address of the old kind and own many of the new one.
std::string get_Sender(const std::string& address) {
    std::size_t end = 0;
    for (int part = 0; part < 4 && end != std::string::npos; ++part)
        end = address.find(':', end + 1);
    return address.find('.') == std::string::npos ? address.substr(0, end) : address;
}

int bind_Port(httplib::Server& server, const std::string& address, int wanted, int last) {
    if (wanted != 0)
        return server.bind_to_port(address, wanted) ? wanted : -1;
    if (last != 0 && server.bind_to_port(address, last))
        return last;
    return server.bind_to_any_port(address);
}

/// For a player who has forgotten theirs. The service may be running.
int change_Password(const service_settings& settings) {
    termios shown{};
    const bool isTyped = tcgetattr(STDIN_FILENO, &shown) == 0;
    if (isTyped) {
        termios hidden = shown;
        hidden.c_lflag &= ~static_cast<tcflag_t>(ECHO);
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &hidden);
        std::fputs("New password: ", stderr);
    }
    std::string password;
    std::getline(std::cin, password);
    if (isTyped) {
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &shown);
        std::fputs("\n", stderr);
    }
    if (password.empty()) {
        std::fputs("nothing has been changed\n", stderr);
        return 1;
    }
    const auto saves = open_Saves(settings.data);
    if (!story_store(*saves).change_Password(settings.newPassword, doorkeeper::hash_Password(password))) {
        std::fputs("there is no such account\n", stderr);
        return 1;
    }
    std::fputs("the new password holds from now on\n", stderr);
    return 0;
}

int serve(const service_settings& settings) {
    std::filesystem::create_directories(settings.data);
    folder_lock folder(settings.data);
    if (!folder.try_Take()) {
        if (!settings.companion) {
            std::fputs("another service keeps the saves of this folder\n", stderr);
            return 1;
        }
        say_Ready(settings.address, folder.wait_For_Port());
        if (!folder.wait())
            return 0;
    }
    auto saves = open_Saves(settings.data);

    const bool isOwn = settings.certificate.empty();
    const auto certificate = isOwn ? settings.data / "service.pem" : settings.certificate;
    const auto key = isOwn ? settings.data / "service.key" : settings.key;
    if (isOwn)
        make_Certificate(certificate, key);

    httplib::SSLServer server([&](SSL_CTX& context) {
        return SSL_CTX_set_min_proto_version(&context, TLS1_2_VERSION) == 1 &&
               SSL_CTX_use_certificate_chain_file(&context, certificate.c_str()) == 1 &&
               SSL_CTX_use_PrivateKey_file(&context, key.c_str(), SSL_FILETYPE_PEM) == 1;
    });
    if (!server.is_valid()) {
        std::fputs("the certificate or its key cannot be read\n", stderr);
        return 1;
    }
    save_service service(std::move(saves), settings.accounts);
    const std::size_t longest = static_cast<std::size_t>(settings.body) * 1024;
    const auto answer = [&](save_service::endpoint at) {
        return [&service, at, longest](const httplib::Request& request, httplib::Response& response,
                                       const httplib::ContentReader& read) {
            std::string body;
            const bool isWhole = read([&](const char* part, std::size_t size) {
                if (size > longest - body.size())
                    return false;
                body.append(part, size);
                return true;
            });
            if (!isWhole) {
                response.status = 413;
                return;
            }
            response.set_content(service.answer(at, body, get_Sender(request.remote_addr)),
                                 "application/x-www-form-urlencoded");
        };
    };
    server.Post(R"(/kova3/swf/save\.php)", answer(save_service::endpoint::saves));
    server.Post(R"(/kova3/swf/mystery\.php)", answer(save_service::endpoint::gifts));
    server.set_mount_point("/", KOVA3_ASSETS "/pages");
    for (const auto& [path, page] :
         {std::pair{R"(/mystery\.php)", "/gifts.html"}, {R"(/forgotPassword\.php)", "/password.html"}})
        server.Get(
            path, [page = page](const httplib::Request&, httplib::Response& response) { response.set_redirect(page); });
    server.set_payload_max_length(longest);
    server.set_read_timeout(5);
    server.set_write_timeout(5);
    server.set_keep_alive_timeout(2);
    server.set_keep_alive_max_count(1000);
    server.set_tcp_nodelay(true);
    server.new_task_queue = [&] { return new httplib::ThreadPool(static_cast<std::size_t>(settings.connections)); };
    // Only a port that nobody listens on: the usual options would let two services share one.
    socket_t listening = -1;
    server.set_socket_options([&listening](socket_t socket) {
        listening = socket;
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    const int port = bind_Port(server, settings.address, settings.port, folder.read_Port());
    if (port <= 0) {
        std::fprintf(stderr, "nothing can listen on %s, port %d\n", settings.address.c_str(), settings.port);
        return 1;
    }
    // Many may knock at once, for example after a restart.
    listen(listening, 512);
    folder.write_Port(port);

    std::thread([&server] {
        const sigset_t ends = get_End_Signals();
        int which = 0;
        sigwait(&ends, &which);
        // A server that has not begun yet cannot be stopped.
        while (!server.is_running())
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        server.stop();
    }).detach();
    say_Ready(settings.address, port);
    return server.listen_after_bind() ? 0 : 1;
}

} // namespace

int main(int count, char** words) {
    service_settings settings;
    if (!read_Settings(count, words, settings))
        return explain();
    // What it keeps is for its own eyes.
    umask(077);
    // Whoever waits for these signals gets them; what is being saved is finished first.
    const sigset_t ends = get_End_Signals();
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);
    if (settings.companion) {
        std::thread([] {
            char byte = 0;
            while (read(STDIN_FILENO, &byte, 1) > 0) {
            }
            kill(getpid(), SIGTERM);
        }).detach();
    }
    set_Data_Folder(KOVA3_ASSETS "/data");
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
    try {
        return settings.newPassword.empty() ? serve(settings) : change_Password(settings);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "the save service cannot go on: %s\n", fault.what());
        return 1;
    }
}
