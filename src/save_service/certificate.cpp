#include "save_service/certificate.h"

#include <cstdio>
#include <memory>
#include <stdexcept>
#include <string>

#include <fcntl.h>
#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>
#include <unistd.h>

namespace {

void check(bool went, const char* what) {
    if (!went)
        throw std::runtime_error(std::string("the certificate cannot be made: ") + what);
}

void add_Extension(X509* to, int which, const char* value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, to, to, nullptr, nullptr, 0);
    const std::unique_ptr<X509_EXTENSION, void (*)(X509_EXTENSION*)> made(
        X509V3_EXT_conf_nid(nullptr, &context, which, value), X509_EXTENSION_free);
    check(made && X509_add_ext(to, made.get(), -1), value);
}

/// Writes a whole file or none.
template <class writer>
void write_File(const std::filesystem::path& where, mode_t mode, writer write) {
    const std::string fresh = where.string() + ".new";
    std::filesystem::remove(fresh);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL, mode);
    FILE* stream = file < 0 ? nullptr : fdopen(file, "w");
    check(stream, fresh.c_str());
    const bool went = write(stream) == 1 && std::fflush(stream) == 0 && fsync(file) == 0;
    check(std::fclose(stream) == 0 && went, fresh.c_str());
    std::filesystem::rename(fresh, where);
}

} // namespace

void make_Certificate(const std::filesystem::path& certificate, const std::filesystem::path& key) {
    if (std::filesystem::exists(certificate) && std::filesystem::exists(key))
        return;
    const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> pair(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, void (*)(X509*)> made(X509_new(), X509_free);
    check(pair && made, "no key");

    unsigned char serial[8];
    check(RAND_bytes(serial, sizeof serial) == 1, "no chance");
    serial[0] &= 0x7F;
    const std::unique_ptr<BIGNUM, void (*)(BIGNUM*)> number(BN_bin2bn(serial, sizeof serial, nullptr), BN_free);
    BN_to_ASN1_INTEGER(number.get(), X509_get_serialNumber(made.get()));
    X509_set_version(made.get(), X509_VERSION_3);
    // The game trusts this one certificate and no other, so it has to last as long as the saves.
    constexpr long years = 50;
    X509_gmtime_adj(X509_getm_notBefore(made.get()), -24 * 3600L);
    X509_gmtime_adj(X509_getm_notAfter(made.get()), years * 365 * 24 * 3600L);
    X509_set_pubkey(made.get(), pair.get());
    X509_NAME* name = X509_get_subject_name(made.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Kova3 saves"), -1, -1,
                               0);
    X509_set_issuer_name(made.get(), name);
    add_Extension(made.get(), NID_basic_constraints, "critical,CA:FALSE");
    add_Extension(made.get(), NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1,IP:::1");
    check(X509_sign(made.get(), pair.get(), EVP_sha256()) != 0, "no signature");

    write_File(key, 0600,
               [&](FILE* to) { return PEM_write_PrivateKey(to, pair.get(), nullptr, nullptr, 0, nullptr, nullptr); });
    write_File(certificate, 0644, [&](FILE* to) { return PEM_write_X509(to, made.get()); });
}
