/*
 * Makes a self-signed certificate when there is none, loads it with its key, and hands the newest
 * loaded pair to GnuTLS for each greeting. open_Certificate builds an entry apart and appends it
 * to the list `shown` only when every GnuTLS step has succeeded; warn_Of_End and
 * choose_Certificate read the last entry of that list. So open_Certificate must have succeeded
 * once before either of them is called. No lock guards the list, so all three belong on one
 * thread.
 */
#include "save_service/certificate.h"

#include "platform/data_file.h"

#include <array>
#include <cstdio>
#include <ctime>
#include <list>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include <gnutls/crypto.h>
#include <gnutls/x509.h>
#include <sys/stat.h>

namespace {

template <class handle>
using owned = std::unique_ptr<std::remove_pointer_t<handle>, void (*)(handle)>;

// GnuTLS reports errors as negative numbers, so zero and positive results pass.
void check(int result, const char* what) {
    if (result < 0)
        throw std::runtime_error(std::string(what) + ": " + gnutls_strerror(result));
}

void keep(const std::filesystem::path& where, std::string_view text) {
    if (!write_File(where, text))
        throw std::runtime_error(where.string() + " cannot be written");
}

/// A certificate with those that vouch for it, and its key.
struct identity {
    identity() = default;
    identity(const identity&) = delete;
    identity& operator=(const identity&) = delete;
    ~identity() {
        for (gnutls_pcert_st& one : chain)
            gnutls_pcert_deinit(&one);
        gnutls_privkey_deinit(key);
    }

    // Zeroed, because the destructor passes over all eight entries even when fewer were read or
    // reading failed.
    std::array<gnutls_pcert_st, 8> chain{};
    // Goes into the import as the room in the chain and comes out as the number of certificates
    // read.
    unsigned length = chain.size();
    gnutls_privkey_t key = nullptr;
    std::time_t end = 0;
};

/// The last one is shown. Those before it stay until the program ends: somebody may be in the middle of a greeting.
std::list<identity> shown;

} // namespace

void make_Certificate(const std::filesystem::path& certificate, const std::filesystem::path& key) {
    // One file without the other is of no use: if either is missing, both are made anew and the
    // one still there is replaced.
    if (std::filesystem::exists(certificate) && std::filesystem::exists(key))
        return;
    const auto need = [](int result) { check(result, "the certificate cannot be made"); };
    gnutls_x509_privkey_t pair = nullptr;
    need(gnutls_x509_privkey_init(&pair));
    const owned<gnutls_x509_privkey_t> ownPair(pair, gnutls_x509_privkey_deinit);
    need(gnutls_x509_privkey_generate(pair, GNUTLS_PK_ECDSA, GNUTLS_CURVE_TO_BITS(GNUTLS_ECC_CURVE_SECP256R1), 0));

    gnutls_x509_crt_t made = nullptr;
    need(gnutls_x509_crt_init(&made));
    const owned<gnutls_x509_crt_t> ownMade(made, gnutls_x509_crt_deinit);
    std::array<unsigned char, 8> serial{};
    need(gnutls_rnd(GNUTLS_RND_NONCE, serial.data(), serial.size()));
    // The highest bit would make the serial number negative in its encoded form, and it has to be
    // positive: 0x9C becomes 0x1C.
    serial[0] &= 0x7F;
    need(gnutls_x509_crt_set_serial(made, serial.data(), serial.size()));
    need(gnutls_x509_crt_set_version(made, 3));
    // The game trusts this one certificate and no other, so it holds whatever the clocks say: one that was made while a
    // clock was wrong would shut everybody out.
    need(gnutls_x509_crt_set_activation_time(made, 0));
    need(gnutls_x509_crt_set_expiration_time(made, GNUTLS_X509_NO_WELL_DEFINED_EXPIRATION));
    need(gnutls_x509_crt_set_dn(made, "CN=Kova3 saves", nullptr));
    const auto add_Name = [&](gnutls_x509_subject_alt_name_t kind, const std::string& name) {
        need(gnutls_x509_crt_set_subject_alt_name(made, kind, name.data(), static_cast<unsigned>(name.size()),
                                                  GNUTLS_FSAN_APPEND));
    };
    add_Name(GNUTLS_SAN_DNSNAME, "localhost");
    add_Name(GNUTLS_SAN_IPADDRESS, {127, 0, 0, 1});
    // Sixteen bytes, fifteen zeros and a one, are the IPv6 address ::1; the four bytes above are
    // its IPv4 counterpart.
    add_Name(GNUTLS_SAN_IPADDRESS, std::string(15, '\0') + '\1');
    need(gnutls_x509_crt_set_basic_constraints(made, 0, -1));
    need(gnutls_x509_crt_set_key(made, pair));
    need(gnutls_x509_crt_sign2(made, made, pair, GNUTLS_DIG_SHA256, 0));

    std::array<char, 4096> text{};
    std::size_t size = text.size();
    need(gnutls_x509_privkey_export(pair, GNUTLS_X509_FMT_PEM, text.data(), &size));
    // The key goes first: if a first run stops between the two files, the certificate is missing
    // and the next call makes both again.
    keep(key, {text.data(), size});
    // The export has lowered this to the length of the key, so the full room must be set again.
    size = text.size();
    need(gnutls_x509_crt_export(made, GNUTLS_X509_FMT_PEM, text.data(), &size));
    keep(certificate, {text.data(), size});
}

void open_Certificate(const std::filesystem::path& certificate, const std::filesystem::path& key) {
    const auto need = [](int result) { check(result, "the certificate or its key cannot be used"); };
    // This also looks whether they belong together.
    gnutls_certificate_credentials_t both = nullptr;
    need(gnutls_certificate_allocate_credentials(&both));
    const owned<gnutls_certificate_credentials_t> own(both, gnutls_certificate_free_credentials);
    need(gnutls_certificate_set_x509_key_file(both, certificate.c_str(), key.c_str(), GNUTLS_X509_FMT_PEM));

    gnutls_x509_privkey_t secret = nullptr;
    need(gnutls_certificate_get_x509_key(both, 0, &secret));
    const owned<gnutls_x509_privkey_t> ownSecret(secret, gnutls_x509_privkey_deinit);
    // A list of one, because an identity cannot be copied: splice moves the whole node, which
    // cannot fail and leaves its address as it was.
    std::list<identity> read(1);
    identity& fresh = read.front();
    need(gnutls_pcert_list_import_x509_file(fresh.chain.data(), &fresh.length, certificate.c_str(), GNUTLS_X509_FMT_PEM,
                                            nullptr, nullptr, 0));
    need(gnutls_privkey_init(&fresh.key));
    // Copied, since `secret` is freed when this function returns while the entry lives on.
    need(gnutls_privkey_import_x509(fresh.key, secret, GNUTLS_PRIVKEY_IMPORT_COPY));
    gnutls_x509_crt_t first = nullptr;
    need(gnutls_pcert_export_x509(fresh.chain.data(), &first));
    fresh.end = gnutls_x509_crt_get_expiration_time(first);
    gnutls_x509_crt_deinit(first);
    shown.splice(shown.end(), read);

    struct stat about {};
    if (stat(key.c_str(), &about) == 0 && (about.st_mode & S_IROTH) != 0)
        std::fprintf(stderr, "everybody on this machine can read the key %s\n", key.c_str());
}

void warn_Of_End() {
    // Whatever renews it should have done so before.
    constexpr std::time_t early = 14 * 24 * 60 * 60;
    const std::time_t end = shown.back().end;
    // With 15 days left nothing is said; with 14 or fewer, or after the end, when the difference
    // is negative, each call warns.
    if (end - std::time(nullptr) > early)
        return;
    // A date such as "2031-05-09 14:30" takes 16 characters and the closing zero.
    std::array<char, 20> date{};
    std::strftime(date.data(), date.size(), "%F %R", std::gmtime(&end));
    std::fprintf(stderr, "the certificate ends on %s UTC, and nobody can come in after that: renew it\n", date.data());
}

// GnuTLS gets pointers into the entry, not copies, which is why older entries are never removed
// from the list.
int choose_Certificate(gnutls_session_t, const gnutls_datum_t*, int, const gnutls_pk_algorithm_t*, int,
                       gnutls_pcert_st** chain, unsigned* length, gnutls_privkey_t* key) {
    identity& now = shown.back();
    *chain = now.chain.data();
    *length = now.length;
    *key = now.key;
    return 0;
}
