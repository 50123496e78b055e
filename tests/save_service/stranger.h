/*
 * Speaks raw text to the service over an OpenSSL BIO, either through TLS from the start or in
 * plain text until greet puts a TLS layer on top.
 */
#pragma once

#include "save_service/real_service.h"

#include <memory>
#include <string>

#include <openssl/bio.h>
#include <openssl/ssl.h>

/// Somebody who says what they like.
class stranger {
public:
    stranger(const real_service& service, bool isGreeting)
        : tls(SSL_CTX_new(TLS_client_method()), SSL_CTX_free),
          line(isGreeting ? BIO_new_ssl_connect(tls.get()) : BIO_new(BIO_s_connect()), BIO_free_all) {
        BIO_set_conn_hostname(line.get(), ("127.0.0.1:" + std::to_string(service.get_Port())).c_str());
        isThere = BIO_do_connect(line.get()) == 1;
    }
    /// For one who has not greeted yet.
    void greet() { line.reset(BIO_push(BIO_new_ssl(tls.get(), 1), line.release())); }
    bool say(const std::string& text) {
        return isThere && BIO_write(line.get(), text.data(), static_cast<int>(text.size())) > 0;
    }
    /// What comes until the line is closed.
    std::string hear() {
        std::string all;
        char piece[1000];
        // BIO_read gives 0 or less at the end or on an error, and both end the loop.
        for (int size = 0; (size = BIO_read(line.get(), piece, sizeof piece)) > 0;)
            all.append(piece, static_cast<std::size_t>(size));
        return all;
    }

private:
    // Stands before line because line's initialiser uses it, and members are built in order of
    // declaration.
    std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)> tls;
    std::unique_ptr<BIO, void (*)(BIO*)> line;
    bool isThere = false;
};
