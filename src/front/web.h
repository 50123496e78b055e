#pragma once

#include "platform/services.h"

#include <filesystem>
#include <memory>

/// Form requests over HTTPS. They are moved on a little whenever somebody asks for their state, and never wait.
class web_client : public network {
public:
    /// Services whose certificate is none of the machine's own are trusted by this file, where it exists.
    explicit web_client(std::filesystem::path certificate);
    ~web_client() override;

    std::shared_ptr<web_request> post(const std::string& address, const form& fields) override;
    void open_Page(const std::string& address) override;
    bool is_Busy() const override;

private:
    struct line;
    class request;
    std::shared_ptr<line> myLine;
};
