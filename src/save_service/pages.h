#pragma once

#include <filesystem>
#include <map>
#include <string>

/// The pages that the game opens in the browser, kept in memory: a handful of small files.
class pages {
public:
    /// Throws when there are none.
    explicit pages(const std::filesystem::path& folder);

    /// The whole answer to somebody who asks for a path.
    std::string answer(const std::string& path, bool staysOpen) const;

private:
    struct page {
        std::string type;
        std::string text;
    };
    std::map<std::string, page> all;
};
