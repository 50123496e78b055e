#include "save_service/tls.h"

#include <cstdio>
#include <stdexcept>

#include <sys/stat.h>

tls_settings open_Tls(const std::filesystem::path& certificate, const std::filesystem::path& key) {
    tls_settings made(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    if (!made || SSL_CTX_use_certificate_chain_file(made.get(), certificate.c_str()) != 1 ||
        SSL_CTX_use_PrivateKey_file(made.get(), key.c_str(), SSL_FILETYPE_PEM) != 1 ||
        SSL_CTX_check_private_key(made.get()) != 1)
        throw std::runtime_error("the certificate or its key cannot be read");
    struct stat about {};
    if (stat(key.c_str(), &about) == 0 && (about.st_mode & S_IROTH) != 0)
        std::fprintf(stderr, "everybody on this machine can read the key %s\n", key.c_str());
    SSL_CTX_set_min_proto_version(made.get(), TLS1_2_VERSION);
    SSL_CTX_set_options(made.get(), SSL_OP_NO_RENEGOTIATION | SSL_OP_IGNORE_UNEXPECTED_EOF);
    // Every client has one of these two. Others take this machine twenty times as long, and a stranger could choose
    // them.
    SSL_CTX_set1_groups_list(made.get(), "X25519:P-256");
    // The certificate's file has all that players need: to look for more would slow each greeting. And a quiet line
    // needs no buffers.
    SSL_CTX_set_mode(made.get(), SSL_MODE_NO_AUTO_CHAIN | SSL_MODE_RELEASE_BUFFERS | SSL_MODE_ENABLE_PARTIAL_WRITE |
                                     SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
    // The game greets anew on each line, which costs less than a ticket that nobody takes.
    SSL_CTX_set_num_tickets(made.get(), 0);
    SSL_CTX_set_session_cache_mode(made.get(), SSL_SESS_CACHE_OFF);
    return made;
}
