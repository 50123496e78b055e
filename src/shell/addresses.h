#pragma once

#include "platform/web_form.h"

#include <string>

/// Where the game finds its services and the pages that it opens in the browser. The program around the game may change
/// them before the start.
struct web_addresses {
    /// The service that keeps accounts and saves, and the one that gives gifts.
    std::string saveService = "https://localhost:8643/kova3/swf/save.php";
    std::string giftService = "https://localhost:8643/kova3/swf/mystery.php";
    std::string communityPage = "https://localhost:8643/";
    std::string editionPage = "https://localhost:8643/edition.html";
    std::string giftPage = "https://localhost:8643/mystery.php";
    std::string forgotPasswordPage = "https://localhost:8643/forgotPassword.php";
    /// The folder of accounts and saves that never leave this machine; empty for those of a service elsewhere.
    std::string home = {};
};

inline web_addresses& get_Addresses() {
    static web_addresses addresses;
    return addresses;
}

/// Under what the desktop keeps the password of an account. No service may learn what opens another one.
inline std::string get_Lock(const std::string& email) {
    const web_addresses& all = get_Addresses();
    return !all.home.empty() ? email : email + " " + all.saveService;
}

/// Services and pages are one program; `where` is its address without a path.
inline void set_Service(std::string where) {
    where.erase(where.find_last_not_of('/') + 1);
    get_Addresses() = {where + "/kova3/swf/save.php", where + "/kova3/swf/mystery.php", where + "/",
                       where + "/edition.html",       where + "/mystery.php",           where + "/forgotPassword.php"};
}

/// The same pages from a folder of this machine, whatever it is called.
inline void set_Page_Folder(const std::string& folder) {
    std::string address = "file://";
    for (const char letter : folder)
        address += letter == '/' ? "/" : write_Form_Value({&letter, 1});
    web_addresses& all = get_Addresses();
    all.communityPage = address + "/index.html";
    all.editionPage = address + "/edition.html";
    all.giftPage = address + "/gifts.html";
    all.forgotPasswordPage = address + "/password.html";
}
