#pragma once

#include "platform/services.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <string_view>

/// Form requests over HTTPS. They are moved on a little whenever somebody asks for their state, and never wait.
class web_client : public network {
public:
    /// Stands in an address for the service that runs beside the game, until that is ready and says where it listens.
    static constexpr std::string_view companion = "https://companion";

    /// Services whose certificate is none of the machine's own are trusted by this file, where it exists.
    /// `findCompanion` is asked when the first request goes there.
    explicit web_client(std::filesystem::path certificate, std::function<std::string()> findCompanion = {});
    ~web_client() override;

    std::shared_ptr<web_request> post(const std::string& address, const form& fields) override;
    void open_Page(const std::string& address) override;
    bool is_Busy() const override;

private:
    struct line;
    class request;
    std::shared_ptr<line> myLine;
    std::function<std::string()> find_Companion;
};
