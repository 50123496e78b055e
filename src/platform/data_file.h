#pragma once

#include <charconv>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// Where all that the game reads lies; set once before the start.
void set_Asset_Folder(const std::filesystem::path& folder);

/// A whole file, or none when it cannot be read.
std::optional<std::string> read_File(const std::filesystem::path& file);
/// Writes a whole file, or none and says false, with the reason in errno. What was there stays until the new one is
/// safe on the disk. Only its owner may read it.
[[nodiscard]] bool write_File(const std::filesystem::path& file, std::string_view text);

/// A whole file by its way from that folder, empty and reported when there is none.
std::string read_Asset(const std::string& way);
/// The same for the tables, which all lie in one folder.
std::string read_Data_File(const std::string& name);
/// The ways of the files in one of its folders that end like that, in order.
std::vector<std::string> find_Assets(const std::string& folder, const std::string& ending);

/// One row of a data file: its cells without the blanks around them, and where it stands.
struct data_row {
    int line = 0;
    std::vector<std::string_view> cells;

    std::string_view cell(std::size_t which) const { return which < cells.size() ? cells[which] : std::string_view(); }
    /// 0 where there is no number.
    int number(std::size_t which) const;
    double real(std::size_t which) const;
};

/// A line without the blanks around it.
struct data_line {
    int number = 0;
    std::string_view text;
};

/// The lines of a text. Empty ones and those that begin with "//" do not count. The text must outlive them.
std::vector<data_line> read_Lines(std::string_view text);

/// The rows of a text whose cells are parted by "|". Empty lines and those that begin with "//" do not count. The text
/// must outlive the rows.
std::vector<data_row> read_Rows(std::string_view text);

/// The text without the blanks at both ends.
std::string_view trim(std::string_view text);

/// The text with small letters in place of its capitals, those of English alone.
std::string to_Small(std::string text);

/// The words of a cell, which are parted by blanks.
std::vector<std::string_view> read_Words(std::string_view text);

/// The first and the last number of a word such as "4-6" or "9"; none for anything else.
std::optional<std::pair<int, int>> read_Span(std::string_view word);

/// The whole number that a text is, 0 for anything else.
int to_Number(std::string_view text);

/// The number that a text is from its first to its last letter, or none.
template <class kind>
std::optional<kind> to_Exact(std::string_view text) {
    kind number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool isNumber = error == std::errc() && end == text.data() + text.size();
    return isNumber ? std::optional(number) : std::nullopt;
}
