#pragma once

#include "platform/services.h"

/// The protected store of the desktop. Where there is none, or it does not answer at once, there is no password.
class keyring : public credential_store {
public:
    std::optional<std::string> find_Password(const std::string& account) override;
    void keep_Password(const std::string& account, const std::string& password) override;
};
