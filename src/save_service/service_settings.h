#pragma once

#include <filesystem>
#include <string>
#include <vector>

/// What the keeper of the service says when it starts; docs/save-service.md explains it.
struct service_settings {
    /// Where a service beside the game listens, if the disk of the saves can hold such a file.
    static constexpr const char* socketFile = "service.socket";

    std::filesystem::path data = {};
    std::filesystem::path certificate = {};
    std::filesystem::path key = {};
    std::string address = "127.0.0.1";
    /// 0 takes the port of the last time, or any that is free.
    int port = 0;
    int connections = 4000;
    int lines = 100;
    /// Addresses of those who ask for others, and say for whom.
    std::vector<std::string> balancers = {};
    int body = 1024; // KB
    int accounts = 60;
    /// MB of the disk that strangers leave to those who play already.
    int room = 2048;
    /// Runs beside the game, for its player alone, and ends with it.
    bool companion = false;
    /// Begins without saves, and puts aside those that are there.
    bool anew = false;
    /// Asks for a player and a new password instead of serving.
    bool newPassword = false;

    [[nodiscard]] bool read(int count, char** words);
    static void explain();
};
