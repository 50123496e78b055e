/*
 * Finds the art of a clip by its name and remembers the answer. set_Folder lists the drawings by
 * file name without reading them; find reads one when it is first asked for, and turns to the
 * makers if that gives nothing. A miss is remembered too, so a maker added later is not asked for
 * that name until set_Folder clears the answers.
 */
#include "platform/library.h"

#include "platform/report.h"
#include "platform/svg_art.h"

struct library::files {
    std::map<std::string, std::filesystem::path, std::less<>> drawings;
    std::map<std::string, std::shared_ptr<const clip_art>, std::less<>> known;
    std::vector<maker> makers;
    std::vector<std::string> faults;
};

library::library() : myFiles(std::make_shared<files>()) {}

library& library::get() {
    static library only;
    return only;
}

void library::set_Folder(const std::filesystem::path& folder) {
    myFiles->drawings.clear();
    myFiles->known.clear();
    myFiles->faults.clear();
    std::error_code error;
    // With the error code, a folder that cannot be opened gives an empty walk instead of an
    // exception.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, error)) {
        if (entry.path().extension() != ".svg")
            continue;
        // The folder is no part of the name: a/x.svg and b/x.svg clash, and the one met first
        // stays.
        const auto [other, isNew] = myFiles->drawings.emplace(entry.path().stem().string(), entry.path());
        if (!isNew)
            myFiles->faults.push_back(entry.path().string() + " has the name of " + other->second.string());
    }
    if (error)
        report_Once("the drawings in " + folder.string() + " cannot be read: " + error.message());
}

void library::add_Maker(maker made) {
    myFiles->makers.push_back(std::move(made));
}

std::shared_ptr<const clip_art> library::find(std::string_view name) {
    if (const auto found = myFiles->known.find(name); found != myFiles->known.end())
        return found->second;
    // Known as missing while it is read: a drawing that shows itself ends there.
    const auto place = myFiles->known.emplace(name, nullptr).first;
    std::shared_ptr<const clip_art> art;
    if (const auto drawing = myFiles->drawings.find(name); drawing != myFiles->drawings.end()) {
        // The list keeps growing for check_Files, so only what this reading added is reported.
        const std::size_t before = myFiles->faults.size();
        art = read_Svg_File(drawing->second, myFiles->faults);
        for (std::size_t i = before; i < myFiles->faults.size(); ++i)
            report_Once(myFiles->faults[i]);
    }
    for (std::size_t i = 0; !art && i < myFiles->makers.size(); ++i)
        art = myFiles->makers[i](name);
    // The place still holds after nested calls of find, since adding to a map moves no entry.
    place->second = art;
    return art;
}

std::vector<std::string> library::check_Files() {
    for (const auto& [name, path] : myFiles->drawings)
        find(name);
    return myFiles->faults;
}

std::unique_ptr<clip> new_Clip(std::string_view name) {
    std::shared_ptr<const clip_art> art = library::get().find(name);
    if (!art) {
        report_Gap("there is no clip \"" + std::string(name) + "\"");
        // The caller gets a clip in any case, here one with nothing but its name.
        auto empty = std::make_shared<clip_art>();
        empty->name = name;
        art = std::move(empty);
    }
    return std::make_unique<clip>(std::move(art));
}
