#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// What stands above the body of a request, as far as it matters here.
struct http_request {
    static constexpr std::size_t longestHead = 16 * 1024;
    static constexpr int mostLines = 100;

    std::string method;
    std::string path; // up to the question mark
    std::size_t length = 0;
    /// Whom a balancer asks for.
    std::string forwardedFor;
    bool staysOpen = true;
    /// The sender holds its body back until it is told to go on.
    bool isWaiting = false;

    /// Reads a head with its empty line. Returns 0, or the status that refuses the request.
    [[nodiscard]] int read(std::string_view head);

private:
    int read_First_Line(std::string_view line);
    int read_Field(std::string_view line);

    bool hasLength = false;
};

/// An answer with all that stands above it.
std::string write_Answer(int status, std::string_view type, std::string_view body, bool staysOpen);
/// Sends a reader on to another page.
std::string write_Way(std::string_view page, bool staysOpen);
