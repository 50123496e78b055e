/*
 * Turns the text above a request's body into fields, and writes the heads of answers. The first
 * line gives method, path and version, and each further line is one field, of which only those
 * that matter here are kept. Every step returns 0 to go on or the HTTP status that refuses the
 * request, and the first refusal ends the reading. Body bytes are not touched here: the caller
 * learns from length how many follow.
 */
#include "save_service/http_request.h"

#include "platform/data_file.h"

#include <algorithm>
#include <charconv>

namespace {

/// A line break within a value is no blank.
std::string_view trim_Value(std::string_view text) {
    const auto first = text.find_first_not_of(" \t");
    return first == std::string_view::npos ? std::string_view()
                                           : text.substr(first, text.find_last_not_of(" \t") - first + 1);
}

const char* get_Name(int status) {
    switch (status) {
    case 200:
        return "OK";
    case 302:
        return "Found";
    case 404:
        return "Not Found";
    case 405:
        return "Method Not Allowed";
    case 411:
        return "Length Required";
    case 413:
        return "Content Too Large";
    case 431:
        return "Request Header Fields Too Large";
    case 503:
        return "Service Unavailable";
    default:
        return "Bad Request";
    }
}

// Leaves the head open: whoever calls it adds the last fields and the empty line that ends it.
std::string write_Head(int status, std::size_t length, bool staysOpen) {
    return "HTTP/1.1 " + std::to_string(status) + " " + get_Name(status) +
           "\r\nContent-Length: " + std::to_string(length) + "\r\nConnection: " + (staysOpen ? "keep-alive" : "close") +
           "\r\n";
}

} // namespace

// Needs a fresh object for each head, since length, hasLength, forwardedFor and isWaiting are not
// cleared here.
int http_request::read(std::string_view head) {
    int status = 0;
    int lines = 0;
    while (status == 0) {
        const auto end = head.find("\r\n");
        const std::string_view line = head.substr(0, end);
        if (line.empty() || end == std::string_view::npos)
            break;
        head.remove_prefix(end + 2);
        // The first line counts too, so 99 fields pass and one more line gives 431.
        if (++lines > mostLines)
            return 431;
        status = lines == 1 ? read_First_Line(line) : read_Field(line);
    }
    // With an empty line at the very start both numbers are 0, and max turns that into 400; a 411
    // or 431 stays as it is.
    if (status != 0 || lines == 0)
        return std::max(status, 400);
    return method == "POST" && !hasLength ? 411 : 0;
}

int http_request::read_First_Line(std::string_view line) {
    const auto first = line.find(' ');
    const auto last = line.rfind(' ');
    // With a single blank both searches meet at the same place. In "GET /a?b=1 HTTP/1.1" they find
    // 3 and 10, which leaves "/a?b=1" as target and "/a" as path.
    if (first == std::string_view::npos || first == last)
        return 400;
    const std::string_view version = line.substr(last + 1);
    if (version != "HTTP/1.1" && version != "HTTP/1.0")
        return 400;
    // Only the default of the version: a Connection field, read later, may still change it.
    staysOpen = version == "HTTP/1.1";
    method = line.substr(0, first);
    const std::string_view target = line.substr(first + 1, last - first - 1);
    path = target.substr(0, target.find('?'));
    return path.starts_with('/') ? 0 : 400;
}

int http_request::read_Field(std::string_view line) {
    const auto colon = line.find(':');
    if (colon == std::string_view::npos || colon == 0 || line[0] == ' ' || line[0] == '\t')
        return 400;
    const std::string name = to_Small(std::string(line.substr(0, colon)));
    const std::string_view value = trim_Value(line.substr(colon + 1));
    if (name == "content-length") {
        std::size_t told = 0;
        const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), told);
        // Two lengths would let two programs on the way part the same bytes differently.
        if (error != std::errc() || end != value.data() + value.size() || (hasLength && told != length))
            return 400;
        length = told;
        hasLength = true;
    } else if (name == "transfer-encoding") {
        return 411;
    } else if (name == "connection") {
        const std::string how = to_Small(std::string(value));
        // Within one value "close" wins over "keep-alive", and the latter matters only where the
        // connection would otherwise end, as with HTTP/1.0.
        staysOpen =
            how.find("close") == std::string::npos && (staysOpen || how.find("keep-alive") != std::string::npos);
    } else if (name == "expect") {
        isWaiting = true;
    } else if (name == "x-forwarded-for") {
        // What stands before the last address was told to the balancer by whoever asked it.
        const auto comma = value.rfind(',');
        forwardedFor = trim_Value(comma == std::string_view::npos ? value : value.substr(comma + 1));
    }
    return 0;
}

std::string write_Answer(int status, std::string_view type, std::string_view body, bool staysOpen) {
    std::string answer = write_Head(status, body.size(), staysOpen);
    answer.append("Content-Type: ").append(type).append("\r\n\r\n").append(body);
    return answer;
}

std::string write_Way(std::string_view page, bool staysOpen) {
    return write_Head(302, 0, staysOpen).append("Location: ").append(page).append("\r\n\r\n");
}
