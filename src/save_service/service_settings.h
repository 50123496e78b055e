#pragma once

#include <filesystem>
#include <string>

/// What the keeper of the service says when it starts; docs/save-service.md explains it.
struct service_settings {
    std::filesystem::path data;
    std::filesystem::path certificate;
    std::filesystem::path key;
    std::string address = "127.0.0.1";
    /// 0 takes the port of the last time, or any that is free.
    int port = 0;
    int connections = 64;
    int body = 1024; // KB
    int accounts = 60;
    bool companion = false;
    /// Whose password is to be changed.
    std::string newPassword;

    [[nodiscard]] bool read(int count, char** words);
    static void explain();
};
