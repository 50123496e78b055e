/*
 * Keeps the settings in a map that is read from a text file once, on construction, and written
 * back whole by flush; set changes only the map. Each line holds key, kind and value with tabs
 * between them. wrap and unwrap keep tabs and line breaks inside keys and texts from being taken
 * for those separators.
 */
#include "front/settings_file.h"

#include "platform/data_file.h"
#include "platform/report.h"

#include <cerrno>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <utility>

#include <pwd.h>
#include <unistd.h>

namespace {

/// Keys and texts stand between tabs on one line.
std::string wrap(const std::string& text) {
    std::string safe;
    for (const char c : text) {
        // The backslash is doubled too, so that a text with a real backslash and n does not come
        // back as a line break.
        if (c == '\\')
            safe += "\\\\";
        else if (c == '\n')
            safe += "\\n";
        else if (c == '\t')
            safe += "\\t";
        else
            safe += c;
    }
    return safe;
}

std::string unwrap(const std::string& safe) {
    std::string text;
    for (std::size_t i = 0; i < safe.size(); ++i) {
        // A lone backslash at the very end stands for itself. After any other, the next letter is
        // used up, and one without a meaning of its own is kept as it is.
        if (safe[i] != '\\' || i + 1 == safe.size())
            text += safe[i];
        else if (const char c = safe[++i]; c == 'n')
            text += '\n';
        else
            text += c == 't' ? '\t' : c;
    }
    return text;
}

std::optional<settings_store::value> read_Value(const std::string& kind, const std::string& written) {
    if (kind == "yes-no" && (written == "yes" || written == "no"))
        return written == "yes";
    if (kind == "text")
        return unwrap(written);
    if (kind == "number") {
        if (const std::optional<double> number = to_Exact<double>(written); number && std::isfinite(*number))
            return *number;
    }
    return {};
}

std::string write_Value(const settings_store::value& what) {
    if (const bool* yes = std::get_if<bool>(&what))
        return std::string("yes-no\t") + (*yes ? "yes" : "no");
    if (const double* number = std::get_if<double>(&what)) {
        char digits[64];
        // Without a precision, to_chars writes the shortest digits that read back as the same
        // number, whatever the locale.
        const auto [end, error] = std::to_chars(digits, digits + sizeof digits, *number);
        return "number\t" + std::string(digits, error == std::errc() ? end : digits);
    }
    return "text\t" + wrap(std::get<std::string>(what));
}

} // namespace

std::filesystem::path get_User_Folder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    // Only an absolute path counts here; otherwise HOME is asked, then the user database, and last
    // the current folder.
    if (data && *data == '/')
        return std::filesystem::path(data) / "kova3";
    const char* home = std::getenv("HOME");
    if (!home || !*home) {
        const passwd* const user = getpwuid(getuid());
        home = user ? user->pw_dir : ".";
    }
    return std::filesystem::path(home) / ".local/share/kova3";
}

settings_file::settings_file(std::filesystem::path where) : path(std::move(where)) {
    read();
}

void settings_file::read() {
    std::error_code error;
    // No file yet is a normal first start and is not reported.
    if (!std::filesystem::exists(path, error) && !error)
        return;
    std::ifstream file(path);
    int broken = 0;
    for (std::string line; std::getline(file, line);) {
        // In "volume", "number" and "0.5" with tabs between, first is 6 and second 13, so the kind
        // is the 6 letters from 7. A missing tab makes the line count as broken. Of two lines with
        // one key, the later wins.
        const auto first = line.find('\t');
        const auto second = first == std::string::npos ? first : line.find('\t', first + 1);
        const auto read = second == std::string::npos
                              ? std::nullopt
                              : read_Value(line.substr(first + 1, second - first - 1), line.substr(second + 1));
        if (read)
            values[unwrap(line.substr(0, first))] = *read;
        else
            ++broken;
    }
    // Reading to the end sets eof; a file that could not be opened never gets there.
    if (!file.eof() || error)
        report_Once("the settings in " + path.string() + " cannot be read; the game starts with its defaults");
    else if (broken > 0)
        report_Once("some settings in " + path.string() + " make no sense and are left out");
}

std::optional<settings_store::value> settings_file::get(const std::string& key) const {
    const auto found = values.find(key);
    return found == values.end() ? std::nullopt : std::optional(found->second);
}

void settings_file::set(const std::string& key, const value& what) {
    values[key] = what;
}

void settings_file::flush() {
    // Built from the map alone, so lines that read left out are not written again.
    std::string text;
    for (const auto& [key, what] : values)
        text += wrap(key) + "\t" + write_Value(what) + "\n";

    std::error_code error;
    std::filesystem::create_directories(path.parent_path(), error);
    if (!write_File(path, text))
        report_Once("the settings cannot be written to " + path.string() + ": " + std::strerror(errno));
}
