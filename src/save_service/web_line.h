#pragma once

#include <cstddef>
#include <string>

#include <openssl/ssl.h>

/// An encrypted connection that never waits: it says what it needs to go on.
class web_line {
public:
    /// Takes over an open socket.
    web_line(int taken, SSL_CTX* settings);
    ~web_line();
    web_line(const web_line&) = delete;
    web_line& operator=(const web_line&) = delete;

    enum class state { done, needsReading, needsWriting, closed };
    state greet();
    /// Puts what has come, one piece of it, behind `text`.
    state read(std::string& text);
    /// Sends the rest of a text and counts on in `sent`.
    state write(const std::string& text, std::size_t& sent);

    int get_Socket() const { return socket; }

private:
    state judge(int result);

    const int socket;
    SSL* tls;
    bool isSound = true;
};
