/*
 * Drives one TLS connection over a socket that it owns: greeting, reading and writing hand
 * OpenSSL's result to judge, which tells the caller what to wait for before the same call is
 * repeated.
 */
#include "save_service/web_line.h"

#include <algorithm>
#include <array>
#include <climits>

#include <openssl/err.h>
#include <unistd.h>

web_line::web_line(int taken, SSL_CTX* settings) : socket(taken), tls(SSL_new(settings)) {
    if (tls)
        SSL_set_fd(tls, socket);
}

web_line::~web_line() {
    // OpenSSL forbids a shutdown after a fatal error or during the handshake.
    if (tls && isSound && SSL_is_init_finished(tls))
        SSL_shutdown(tls);
    SSL_free(tls);
    // The error queue belongs to the thread; leftovers would make SSL_get_error misjudge the next
    // connection.
    ERR_clear_error();
    close(socket);
}

web_line::state web_line::judge(int result) {
    if (result > 0)
        return state::done;
    switch (SSL_get_error(tls, result)) {
    case SSL_ERROR_WANT_READ:
        return state::needsReading;
    case SSL_ERROR_WANT_WRITE:
        return state::needsWriting;
    default:
        isSound = false;
        ERR_clear_error();
        return state::closed;
    }
}

web_line::state web_line::greet() {
    return tls ? judge(SSL_accept(tls)) : state::closed;
}

web_line::state web_line::read(std::string& text) {
    // As long as the longest piece that TLS sends: nothing stays behind where epoll cannot see it.
    std::array<char, 16384> piece;
    const int size = SSL_read(tls, piece.data(), static_cast<int>(piece.size()));
    if (size > 0)
        text.append(piece.data(), static_cast<std::size_t>(size));
    return judge(size);
}

web_line::state web_line::write(const std::string& text, std::size_t& sent) {
    while (sent < text.size()) {
        const std::size_t rest = std::min<std::size_t>(text.size() - sent, INT_MAX);
        // After needsReading or needsWriting, OpenSSL expects the same bytes again, so text and
        // sent must stay unchanged until the next call.
        const int size = SSL_write(tls, text.data() + sent, static_cast<int>(rest));
        if (size <= 0)
            return judge(size);
        sent += static_cast<std::size_t>(size);
    }
    return state::done;
}
