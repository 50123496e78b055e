/*
 * Reads the files of one folder into a map when it is built, and afterwards answers from memory
 * alone. Keys are request paths with their leading slash, so a changed file is seen only by a new
 * object.
 */
#include "save_service/pages.h"

#include <fstream>
#include <iterator>
#include <stdexcept>

pages::pages(const std::filesystem::path& folder) {
    static const std::map<std::string, const char*> types = {
        {".html", "text/html; charset=utf-8"}, {".css", "text/css"}, {".svg", "image/svg+xml"}, {".png", "image/png"}};
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        // Files with other endings are passed over; the comparison minds capitals.
        const auto type = types.find(entry.path().extension());
        std::ifstream file(entry.path(), std::ios::binary);
        if (type != types.end() && file)
            all["/" + entry.path().filename().string()] = {type->second, {std::istreambuf_iterator<char>(file), {}}};
    }
    if (!all.contains("/index.html"))
        throw std::runtime_error("the pages in " + folder.string() + " cannot be read");
    // Addresses that the game has for three of them.
    all["/"] = all["/index.html"];
    all["/mystery.php"] = all["/gifts.html"];
    all["/forgotPassword.php"] = all["/password.html"];
}

// The pointer leads into the map and holds as long as this object does.
const pages::page* pages::find(const std::string& path) const {
    const auto found = all.find(path);
    return found == all.end() ? nullptr : &found->second;
}
