#include "fuzz/readers.h"

#include <filesystem>
#include <fstream>
#include <iterator>

#include <gtest/gtest.h>

namespace {

/// Every file of the folder goes through the reader, which must come to an end with it.
int read_All(const std::string& folder, void (*reader)(std::string_view)) {
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator(KOVA3_FOUND "/" + folder)) {
        SCOPED_TRACE(file.path().filename());
        std::ifstream stream(file.path(), std::ios::binary);
        const std::string body{std::istreambuf_iterator<char>(stream), {}};
        reader(body);
        // Cut off anywhere, it is rubbish of another kind.
        for (std::size_t length = 0; length < body.size(); length += 1 + body.size() / 50)
            reader(std::string_view(body).substr(0, length));
        ++count;
    }
    return count;
}

TEST(found, replies_that_once_made_trouble) {
    EXPECT_GT(read_All("replies", read_Reply), 0);
}

TEST(found, requests_that_once_made_trouble) {
    EXPECT_GT(read_All("requests", read_Request), 0);
}

} // namespace
