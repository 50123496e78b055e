/*
 * Keeps the copies of shared controls in the drawings of a folder equal to their originals in
 * controls.svg. Definitions are found by id in the text itself, as spans of places, and compared
 * without regard to layout. visit_Stale does the search and hands each drawing with outdated
 * copies to a visitor: one only reports them, the other replaces them and writes the file. Spans
 * hold only for the text they were found in, as long as it is unchanged.
 */
#include "workshop/controls.h"

#include "platform/data_file.h"

#include <fstream>
#include <map>
#include <sstream>
#include <string_view>

namespace {

struct span {
    std::size_t begin = 0;
    std::size_t end = 0;
};

/// The element that begins at a place, up to its closing tag; an empty span when it never closes.
span find_Element(std::string_view text, std::size_t begin) {
    const std::size_t nameEnd = text.find_first_of(" />\t\r\n", begin);
    const std::size_t tagEnd = text.find('>', begin);
    if (nameEnd == std::string_view::npos || tagEnd == std::string_view::npos)
        return {};
    // An element closed in its own tag has no content to search.
    if (text[tagEnd - 1] == '/')
        return {begin, tagEnd + 1};
    const std::string name(text.substr(begin + 1, nameEnd - begin - 1));
    // Counts open elements of the same name, so that in <g><g></g></g> the first closing tag does
    // not end the outer one. Other names do not matter.
    int depth = 1;
    for (std::size_t at = tagEnd + 1; at < text.size(); ++at) {
        at = text.find('<', at);
        if (at == std::string_view::npos)
            break;
        const std::string_view rest = text.substr(at);
        if (rest.starts_with("</" + name + ">")) {
            // The closing tag is three characters longer than the name, and the end lies just
            // behind it.
            if (--depth == 0)
                return {begin, at + name.size() + 3};
        } else if (rest.starts_with("<" + name) && rest.find_first_of(" />\t\r\n") == name.size() + 1) {
            const std::size_t close = text.find('>', at);
            if (close != std::string_view::npos && text[close - 1] != '/')
                ++depth;
        }
    }
    return {};
}

/// The definitions of a drawing by id: what stands directly in its <defs>.
std::map<std::string, span> find_Definitions(std::string_view text) {
    std::map<std::string, span> found;
    std::size_t at = text.find("<defs");
    const std::size_t end = text.find("</defs>");
    if (at == std::string_view::npos || end == std::string_view::npos)
        return found;
    // Goes from one direct child to the next by jumping behind each element, so ids deeper inside
    // are not listed. When no further tag is found, the place is npos, which is past the end and
    // stops the loop.
    for (at = text.find('<', at + 1); at < end;) {
        if (text.substr(at).starts_with("<!--")) {
            // A tag inside a remark is no definition, so the search resumes behind the remark.
            at = text.find('<', text.find("-->", at));
            continue;
        }
        const span element = find_Element(text, at);
        if (element.end == 0)
            break;
        const std::string_view tag = text.substr(at, text.find('>', at) - at);
        // The blank in front keeps attributes that merely end in id from matching; 5 is the length
        // of the text searched for.
        if (const std::size_t id = tag.find(" id=\""); id != std::string_view::npos)
            found[std::string(tag.substr(id + 5, tag.find('"', id + 5) - id - 5))] = element;
        at = text.find('<', element.end);
    }
    return found;
}

/// Without the blanks that only lay out the file.
std::string get_Plain(std::string_view text) {
    std::istringstream words{std::string(text)};
    std::string plain;
    for (std::string word; words >> word;)
        plain += (word.starts_with('<') ? "" : " ") + word;
    return plain;
}

// Calls visit(path, text, changes) once for each drawing with at least one outdated copy. The text
// may be altered by the visitor, as it is read anew for each file. If controls.svg cannot be read,
// no original is known and nothing is visited.
template <class visitor>
void visit_Stale(const std::filesystem::path& artFolder, visitor visit) {
    const std::filesystem::path master = artFolder / "controls.svg";
    const std::string controls = read_File(master).value_or("");
    const std::map<std::string, span> known = find_Definitions(controls);
    std::error_code error;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(artFolder, error)) {
        if (entry.path().extension() != ".svg" || entry.path() == master)
            continue;
        std::string text = read_File(entry.path()).value_or("");
        const std::map<std::string, span> own = find_Definitions(text);
        // Sorted by the place of the copy in the drawing, which renew_Controls relies on to work
        // backwards.
        std::map<std::size_t, std::pair<span, std::string>> changes;
        for (const auto& [id, copy] : own) {
            const auto original = known.find(id);
            // Definitions that controls.svg does not have belong to the drawing alone and are left
            // as they are.
            if (original == known.end())
                continue;
            const std::string now =
                controls.substr(original->second.begin, original->second.end - original->second.begin);
            if (get_Plain(now) != get_Plain(std::string_view(text).substr(copy.begin, copy.end - copy.begin)))
                changes[copy.begin] = {copy, now};
        }
        if (!changes.empty())
            visit(entry.path(), text, changes);
    }
}

} // namespace

std::vector<std::string> find_Stale_Controls(const std::filesystem::path& artFolder) {
    std::vector<std::string> faults;
    visit_Stale(artFolder, [&](const std::filesystem::path& file, const std::string&, const auto& changes) {
        for (const auto& [begin, change] : changes) {
            // The id is always found, as an original is only known by the id in its own tag, and
            // that tag opens the text.
            const std::size_t id = change.second.find(" id=\"") + 5;
            faults.push_back(file.filename().string() + ": has an old copy of the control " +
                             change.second.substr(id, change.second.find('"', id) - id) + "; tools/controls renews it");
        }
    });
    return faults;
}

// Goes on after a file that cannot be written, but then returns false.
bool renew_Controls(const std::filesystem::path& artFolder) {
    bool isWritten = true;
    visit_Stale(artFolder, [&](const std::filesystem::path& file, std::string& text, const auto& changes) {
        // From the end, so that the earlier places stay right.
        for (auto change = changes.rbegin(); change != changes.rend(); ++change) {
            // The new text may be longer or shorter than the old, which moves only what lies
            // behind it.
            const auto& [copy, now] = change->second;
            text.replace(copy.begin, copy.end - copy.begin, now);
        }
        std::ofstream out(file, std::ios::binary);
        out << text;
        isWritten = isWritten && out.flush().good();
    });
    return isWritten;
}
