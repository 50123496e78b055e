#pragma once

#include "platform/services.h"

#include <filesystem>

/// The settings as a small text file, one value a line. It is written beside the old one first and then takes its
/// place, so that a crash or a full disk leaves the old settings as they were.
class settings_file : public settings_store {
public:
    explicit settings_file(std::filesystem::path where);

    std::optional<value> get(const std::string& key) const override;
    void set(const std::string& key, const value& what) override;
    void flush() override;

private:
    void read();

    std::filesystem::path path;
    std::map<std::string, value> values;
};

/// The folder for what the player keeps between two games.
std::filesystem::path get_User_Folder();
