#include "save_service/web_server.h"

#include "save_service/end_signals.h"

#include <stdexcept>
#include <thread>

namespace {

/// People share an address of the old kind and own many of the new one.
std::string get_Sender(const std::string& address) {
    std::size_t end = 0;
    for (int part = 0; part < 4 && end != std::string::npos; ++part)
        end = address.find(':', end + 1);
    return address.find('.') == std::string::npos ? address.substr(0, end) : address;
}

} // namespace

web_server::web_server(save_service& answering, const service_settings& given, const std::filesystem::path& certificate,
                       const std::filesystem::path& key)
    : service(answering), settings(given), longestBody(static_cast<std::size_t>(given.body) * 1024),
      server([&](SSL_CTX& context) {
          return SSL_CTX_set_min_proto_version(&context, TLS1_2_VERSION) == 1 &&
                 SSL_CTX_use_certificate_chain_file(&context, certificate.c_str()) == 1 &&
                 SSL_CTX_use_PrivateKey_file(&context, key.c_str(), SSL_FILETYPE_PEM) == 1;
      }) {
    if (!server.is_valid())
        throw std::runtime_error("the certificate or its key cannot be read");
    for (const auto& [path, at] : {std::pair{R"(/kova3/swf/save\.php)", save_service::endpoint::saves},
                                   {R"(/kova3/swf/mystery\.php)", save_service::endpoint::gifts}}) {
        server.Post(path, [this, at = at](const httplib::Request& request, httplib::Response& response,
                                          const httplib::ContentReader& read) { answer(at, request, response, read); });
    }
    add_Pages();
    set_Limits();
}

void web_server::answer(save_service::endpoint at, const httplib::Request& request, httplib::Response& response,
                        const httplib::ContentReader& read) {
    std::string body;
    const bool isWhole = read([&](const char* part, std::size_t size) {
        if (size > longestBody - body.size())
            return false;
        body.append(part, size);
        return true;
    });
    if (isWhole)
        response.set_content(service.answer(at, body, get_Sender(request.remote_addr)),
                             "application/x-www-form-urlencoded");
    else
        response.status = 413;
}

void web_server::add_Pages() {
    server.set_mount_point("/", KOVA3_ASSETS "/pages");
    for (const auto& [path, page] :
         {std::pair{R"(/mystery\.php)", "/gifts.html"}, {R"(/forgotPassword\.php)", "/password.html"}}) {
        server.Get(path, [page = page](const httplib::Request&, httplib::Response& to) { to.set_redirect(page); });
    }
}

void web_server::set_Limits() {
    server.set_payload_max_length(longestBody);
    server.set_read_timeout(10);
    server.set_write_timeout(10);
    // A quiet line holds one of the places.
    server.set_keep_alive_timeout(2);
    server.set_keep_alive_max_count(1000);
    server.set_tcp_nodelay(true);
    server.new_task_queue = [this] { return new httplib::ThreadPool(static_cast<std::size_t>(settings.connections)); };
    // Only a port that nobody listens on: the usual options would let two services share one.
    server.set_socket_options([this](socket_t socket) {
        listening = socket;
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
}

int web_server::open(int lastPort) {
    int port = settings.port != 0 ? settings.port : lastPort;
    if (port == 0 || !server.bind_to_port(settings.address, port))
        port = settings.port != 0 ? 0 : server.bind_to_any_port(settings.address);
    if (port <= 0)
        return 0;
    // Many may knock at once, for example after a restart.
    listen(listening, 512);
    return port;
}

bool web_server::run() {
    std::thread ender([this] {
        const sigset_t ends = get_End_Signals();
        int which = 0;
        sigwait(&ends, &which);
        // A server that has not begun yet cannot be stopped.
        while (!server.is_running())
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        server.stop();
    });
    ender.detach();
    return server.listen_after_bind();
}
