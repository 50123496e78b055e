#include "platform/library.h"

#include <cstdio>
#include <set>

struct library::files {
    std::filesystem::path folder;
    std::map<std::string, std::shared_ptr<const clip_art>, std::less<>> known;
    std::vector<maker> makers;
};

library::library() : myFiles(std::make_shared<files>()) {}

library& library::get() {
    static library only;
    return only;
}

void library::set_Folder(const std::filesystem::path& folder) {
    myFiles->folder = folder;
    myFiles->known.clear();
}

void library::add_Maker(maker made) {
    myFiles->makers.push_back(std::move(made));
}

std::shared_ptr<const clip_art> library::find(std::string_view name) {
    if (const auto found = myFiles->known.find(name); found != myFiles->known.end())
        return found->second;
    std::shared_ptr<const clip_art> art;
    for (const maker& make : myFiles->makers) {
        art = make(name);
        if (art)
            break;
    }
    myFiles->known.emplace(name, art);
    return art;
}

std::unique_ptr<clip> new_Clip(std::string_view name) {
    std::shared_ptr<const clip_art> art = library::get().find(name);
    if (!art) {
        report_Once("there is no clip \"" + std::string(name) + "\"");
        auto empty = std::make_shared<clip_art>();
        empty->name = name;
        art = std::move(empty);
    }
    return std::make_unique<clip>(std::move(art));
}

void report_Once(const std::string& fault) {
    static std::set<std::string> said;
    if (said.insert(fault).second)
        std::fprintf(stderr, "kova3: %s\n", fault.c_str());
}
