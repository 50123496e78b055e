#pragma once

#include <filesystem>

#include <gnutls/abstract.h>

/// Makes a key and a certificate for this machine alone, unless both files are there. Only their owner can read the
/// key.
void make_Certificate(const std::filesystem::path& certificate, const std::filesystem::path& key);

/// From now on everybody new is greeted with this certificate. Throws when it cannot be used; the last one then stays.
void open_Certificate(const std::filesystem::path& certificate, const std::filesystem::path& key);

/// Tells the keeper when the certificate has ended, or is about to.
void warn_Of_End();

/// Tells GnuTLS which certificate a greeting takes. It is called by the thread that opens them.
extern gnutls_certificate_retrieve_function2 choose_Certificate;
