/*
 * Reads and writes whole files and cuts their text into lines, cells, words and numbers. Assets
 * are looked up below one folder, which has to be set before the first of them is read.
 * read_Rows() builds on read_Lines(), and both use trim().
 */
#include "platform/data_file.h"

#include "platform/report.h"

#include <algorithm>
#include <cerrno>
#include <fstream>
#include <sstream>

#include <fcntl.h>
#include <unistd.h>

namespace {

// write() may take only part of the text or be interrupted, so it goes on with what is left. A
// count of 0 is a failure, or the loop might never end.
bool write_All(int file, std::string_view text) {
    while (!text.empty()) {
        const ssize_t count = write(file, text.data(), text.size());
        if (count < 0 && errno == EINTR)
            continue;
        if (count <= 0)
            return false;
        text.remove_prefix(static_cast<std::size_t>(count));
    }
    return fsync(file) == 0;
}

std::filesystem::path& get_Folder() {
    // Made at the first call, so it does not depend on the order in which other static objects are
    // set up.
    static std::filesystem::path folder;
    return folder;
}

} // namespace

void set_Asset_Folder(const std::filesystem::path& folder) {
    get_Folder() = folder;
}

std::optional<std::string> read_File(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    std::ostringstream text;
    text << stream.rdbuf();
    // Asks the file stream, not `text`: an empty file makes the insertion into `text` fail but
    // still counts as read.
    return stream ? std::optional(std::move(text).str()) : std::nullopt;
}

// Writes a new file beside the old one and renames it over that, so a failure before the rename
// leaves the old content whole. write_All() flushes to disk before the rename takes place.
bool write_File(const std::filesystem::path& file, std::string_view text) {
    const std::string fresh = file.string() + ".new";
    // One that was left behind may have other rights.
    unlink(fresh.c_str());
    const int opened = open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (opened < 0)
        return false;
    const bool isWritten = write_All(opened, text);
    // close() stands first so that it runs even when writing failed.
    const bool isDone = close(opened) == 0 && isWritten && rename(fresh.c_str(), file.c_str()) == 0;
    if (!isDone)
        unlink(fresh.c_str());
    return isDone;
}

// A file that cannot be read gives an empty text, just as an empty file does; only the report
// tells them apart.
std::string read_Asset(const std::string& way) {
    const std::optional<std::string> text = read_File(get_Folder() / way);
    if (!text)
        report_Once("the file \"" + way + "\" cannot be read");
    return text.value_or("");
}

std::string read_Data_File(const std::string& name) {
    return read_Asset("data/" + name);
}

std::vector<std::string> find_Assets(const std::string& folder, const std::string& ending) {
    std::vector<std::string> ways;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(get_Folder() / folder, none)) {
        const std::string name = entry.path().filename().string();
        if (name.ends_with(ending))
            ways.push_back(folder + "/" + name);
    }
    // A directory lists its entries in no fixed order, so sorting gives the same result
    // everywhere.
    std::ranges::sort(ways);
    return ways;
}

int data_row::number(std::size_t which) const {
    return to_Number(cell(which));
}

double data_row::real(std::size_t which) const {
    return to_Exact<double>(cell(which)).value_or(0);
}

std::vector<data_line> read_Lines(std::string_view text) {
    std::vector<data_line> lines;
    // Blank lines and comments are counted though left out, so the numbers match those in the
    // file.
    for (int number = 1; !text.empty(); ++number) {
        const auto end = std::min(text.find('\n'), text.size());
        const std::string_view line = trim(text.substr(0, end));
        // The last line may have no line break, and then end + 1 would lie past the end.
        text.remove_prefix(std::min(end + 1, text.size()));
        if (!line.empty() && !line.starts_with("//"))
            lines.push_back({number, line});
    }
    return lines;
}

std::vector<data_row> read_Rows(std::string_view text) {
    std::vector<data_row> rows;
    for (auto [number, line] : read_Lines(text)) {
        data_row row{number, {}};
        for (;;) {
            const auto bar = line.find('|');
            // There is always one cell more than there are bars: "a | b |" gives "a", "b" and an
            // empty one.
            row.cells.push_back(trim(line.substr(0, bar)));
            if (bar == std::string_view::npos)
                break;
            line = line.substr(bar + 1);
        }
        rows.push_back(std::move(row));
    }
    return rows;
}

std::string_view trim(std::string_view text) {
    constexpr const char* blanks = " \t\r\n";
    const auto first = std::min(text.find_first_not_of(blanks), text.size());
    // In a text of blanks alone the last search finds nothing and its result plus 1 wraps to 0; as
    // `first` is then the end, substr() gives an empty text.
    return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

std::string to_Small(std::string text) {
    // Changes only A to Z, so bytes of other letters in UTF-8 stay whole.
    std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return text;
}

// Splits at spaces only, so a tab between two letters stays in the word. The words point into
// `text`, which must outlive them.
std::vector<std::string_view> read_Words(std::string_view text) {
    std::vector<std::string_view> words;
    for (text = trim(text); !text.empty(); text = trim(text)) {
        const auto end = std::min(text.find(' '), text.size());
        words.push_back(text.substr(0, end));
        text.remove_prefix(end);
    }
    return words;
}

int to_Number(std::string_view text) {
    return to_Exact<int>(text).value_or(0);
}

// Takes "5" as 5 to 5 and "3-7" as 3 to 7. A span that runs backwards, such as "7-3", or ends
// above 100'000 gives none.
std::optional<std::pair<int, int>> read_Span(std::string_view word) {
    constexpr int largest = 100'000;
    const auto dash = std::min(word.find('-'), word.size());
    const std::optional<int> first = to_Exact<int>(word.substr(0, dash));
    const std::optional<int> last = dash == word.size() ? first : to_Exact<int>(word.substr(dash + 1));
    const bool isSpan = first && last && *first >= 0 && *first <= *last && *last <= largest;
    return isSpan ? std::optional(std::pair(*first, *last)) : std::nullopt;
}
