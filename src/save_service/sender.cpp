#include "save_service/sender.h"

#include <algorithm>
#include <array>
#include <cstdint>

#include <arpa/inet.h>
#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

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
    return address.sa_family == AF_INET6 ? write_New(reinterpret_cast<const sockaddr_in6&>(address).sin6_addr)
                                         : write(AF_INET, &reinterpret_cast<const sockaddr_in&>(address).sin_addr);
}

std::string get_Sender(const std::string& told) {
    const std::string all = told.substr(0, told.find_last_not_of(' ') + 1);
    const std::string address = all.substr(all.find_last_of(", ") + 1);
    in6_addr parts{};
    if (inet_pton(AF_INET, address.c_str(), &parts) == 1)
        return address;
    if (inet_pton(AF_INET6, address.c_str(), &parts) != 1)
        return {};
    if (!IN6_IS_ADDR_V4MAPPED(&parts))
        std::fill(std::begin(parts.s6_addr) + 6, std::end(parts.s6_addr), std::uint8_t{0});
    return write_New(parts);
}

bool is_From_Another_User(int line) {
    sockaddr_in own{}, other{};
    socklen_t ownSize = sizeof own, otherSize = sizeof other;
    if (getsockname(line, reinterpret_cast<sockaddr*>(&own), &ownSize) != 0 || own.sin_family != AF_INET ||
        getpeername(line, reinterpret_cast<sockaddr*>(&other), &otherSize) != 0)
        return false;
    // The other end of the line, as the system knows it.
    struct {
        nlmsghdr head{};
        inet_diag_req_v2 end{};
    } question;
    question.head.nlmsg_len = sizeof question;
    question.head.nlmsg_type = SOCK_DIAG_BY_FAMILY;
    question.head.nlmsg_flags = NLM_F_REQUEST;
    question.end.sdiag_family = AF_INET;
    question.end.sdiag_protocol = IPPROTO_TCP;
    question.end.idiag_states = ~0U;
    question.end.id.idiag_sport = other.sin_port;
    question.end.id.idiag_dport = own.sin_port;
    question.end.id.idiag_src[0] = other.sin_addr.s_addr;
    question.end.id.idiag_dst[0] = own.sin_addr.s_addr;
    std::ranges::fill(question.end.id.idiag_cookie, static_cast<std::uint32_t>(INET_DIAG_NOCOOKIE));
    struct {
        nlmsghdr head{};
        inet_diag_msg end{};
        std::array<char, 1024> more{};
    } answer;
    const int system = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    const bool isKnown = system >= 0 && send(system, &question, sizeof question, 0) == sizeof question &&
                         recv(system, &answer, sizeof answer, 0) > 0 && answer.head.nlmsg_type == SOCK_DIAG_BY_FAMILY;
    close(system);
    return isKnown && answer.end.idiag_uid != getuid();
}
