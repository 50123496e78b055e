#pragma once

#include "platform/services.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string_view>

/// Form requests over HTTPS, and through a socket file to the service that runs beside the game. They are moved on a
/// little whenever somebody asks for their state, and never wait.
class web_client : public network {
public:
    /// Where the service beside the game is, in an address.
    static constexpr std::string_view companion = "http://companion";

    /// Answers at once: the socket file where the service listens, nothing yet while it gets ready, or what it answers
    /// to everything when it cannot; an empty text when there is none. `isNew` says that a request begins; later it
    /// only goes on waiting.
    using companion_finder = std::function<std::optional<std::string>(bool isNew)>;

    /// Services whose certificate is none of the machine's own are trusted by this file, where it exists.
    explicit web_client(std::filesystem::path certificate, companion_finder findCompanion = {});
    ~web_client() override;

    std::shared_ptr<web_request> post(const std::string& address, const form& fields) override;
    bool open_Page(const std::string& address) override;
    bool is_Busy() const override;

private:
    struct line;
    class request;
    std::shared_ptr<line> myLine;
    companion_finder find_Companion;
};
