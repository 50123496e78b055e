/*
 * Writes socket addresses as text and boils a told address down to the text under which its sender
 * is counted; either way a mapped address comes out in its short old form.
 */
#include "save_service/sender.h"

#include <algorithm>
#include <array>
#include <cstdint>

#include <arpa/inet.h>
#include <netinet/in.h>

namespace {

std::string write(int family, const void* address) {
    std::array<char, INET6_ADDRSTRLEN> text{};
    return inet_ntop(family, address, text.data(), text.size()) ? text.data() : "";
}

/// One of the old kind can come in the clothes of the new one.
std::string write_New(const in6_addr& address) {
    return IN6_IS_ADDR_V4MAPPED(&address) ? write(AF_INET, &address.s6_addr[12]) : write(AF_INET6, &address);
}

} // namespace

std::string write_Address(const sockaddr& address) {
    return address.sa_family == AF_INET6  ? write_New(reinterpret_cast<const sockaddr_in6&>(address).sin6_addr)
           : address.sa_family == AF_INET ? write(AF_INET, &reinterpret_cast<const sockaddr_in&>(address).sin_addr)
                                          : "";
}

std::string get_Sender(const std::string& told) {
    const std::string all = told.substr(0, told.find_last_not_of(' ') + 1);
    // Without a comma or space the search gives npos, which wraps to 0 with the 1 added, so the
    // whole text is taken.
    const std::string address = all.substr(all.find_last_of(", ") + 1);
    in6_addr parts{};
    if (inet_pton(AF_INET, address.c_str(), &parts) == 1)
        return address;
    if (inet_pton(AF_INET6, address.c_str(), &parts) != 1)
        return {};
    // Bytes 6 to 15 are cleared. A mapped address is spared: its own part lies in the last four,
    // and all such senders would become one.
    if (!IN6_IS_ADDR_V4MAPPED(&parts))
        std::fill(std::begin(parts.s6_addr) + 6, std::end(parts.s6_addr), std::uint8_t{0});
    return write_New(parts);
}
