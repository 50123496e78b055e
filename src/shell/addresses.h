#pragma once

#include <string>

/// Where the game finds its services and the pages that it opens in the browser. The program around the game may change
/// them before the start.
struct web_addresses {
    /// The service that keeps accounts and saves, and the one that gives gifts.
    std::string saveService = "https://localhost:8643/kova3/swf/save.php";
    std::string giftService = "https://localhost:8643/kova3/swf/mystery.php";
    std::string communityPage = "https://localhost:8643/";
    std::string editionPage = "https://localhost:8643/edition";
    std::string giftPage = "https://localhost:8643/mystery.php";
    std::string forgotPasswordPage = "https://localhost:8643/forgotPassword.php";
};

inline web_addresses& get_Addresses() {
    static web_addresses addresses;
    return addresses;
}

/// Both services are one program; `where` is its address without a path.
inline void set_Service(const std::string& where) {
    get_Addresses().saveService = where + "/kova3/swf/save.php";
    get_Addresses().giftService = where + "/kova3/swf/mystery.php";
}
