#pragma once

#include <filesystem>
#include <map>
#include <string>

/// The pages that the game opens in the browser, kept in memory: a handful of small files.
class pages {
public:
    /// Throws when there are none.
    explicit pages(const std::filesystem::path& folder);

    struct page {
        const char* type;
        std::string text;
    };
    /// Null when there is no such page.
    const page* find(const std::string& path) const;

private:
    std::map<std::string, page> all;
};
