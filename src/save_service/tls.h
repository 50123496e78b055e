#pragma once

#include <filesystem>
#include <memory>

#include <openssl/ssl.h>

using tls_settings = std::unique_ptr<SSL_CTX, void (*)(SSL_CTX*)>;

/// Reads a certificate with its key. Throws when that cannot be done.
tls_settings open_Tls(const std::filesystem::path& certificate, const std::filesystem::path& key);
