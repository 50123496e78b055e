#pragma once

#include "platform/services.h"

#include <memory>
#include <thread>
#include <vector>

/// The protected store of the desktop. It may ask the player to open it first, so each question has a thread of its own
/// and all the time it needs. Where there is no store, there is no password.
class keyring : public credential_store {
public:
    keyring();
    /// Calls off what is still being asked.
    ~keyring() override;

    std::future<std::string> find_Password(const std::string& account) override;
    void keep_Password(const std::string& account, const std::string& password) override;

private:
    struct stopper;
    std::unique_ptr<stopper> stop;
    std::vector<std::jthread> questions;
};
