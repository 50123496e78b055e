#include "save_service/pages.h"

#include "save_service/http_request.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

pages::pages(const std::filesystem::path& folder) {
    static const std::map<std::string, std::string> types = {
        {".html", "text/html; charset=utf-8"}, {".css", "text/css"}, {".svg", "image/svg+xml"}, {".png", "image/png"}};
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const auto type = types.find(entry.path().extension());
        std::ifstream file(entry.path(), std::ios::binary);
        if (type != types.end() && file)
            all["/" + entry.path().filename().string()] = {type->second, {std::istreambuf_iterator<char>(file), {}}};
    }
    if (!all.contains("/index.html"))
        throw std::runtime_error("the pages in " + folder.string() + " cannot be read");
    all["/"] = all["/index.html"];
}

std::string pages::answer(const std::string& path, bool staysOpen) const {
    // Addresses that the game has for two of them.
    if (path == "/mystery.php")
        return write_Way("/gifts.html", staysOpen);
    if (path == "/forgotPassword.php")
        return write_Way("/password.html", staysOpen);
    const auto found = all.find(path);
    return found == all.end() ? write_Answer(404, "text/plain", "There is no such page.\n", staysOpen)
                              : write_Answer(200, found->second.type, found->second.text, staysOpen);
}
