#include "shell/check.h"

#include "platform/library.h"

void check_Clip(fault_list& faults, const std::string& name, const std::vector<std::string>& children,
                const std::vector<std::string>& labels) {
    const std::shared_ptr<const clip_art> art = library::get().find(name);
    if (!art) {
        faults.add(name, "there is no such clip");
        return;
    }
    const clip shown(art);
    for (const std::string& child : children) {
        if (!shown.find(child))
            faults.add(name, "has no child \"" + child + "\"");
    }
    for (const std::string& label : labels) {
        if (!shown.has_Label(label))
            faults.add(name, "has no label \"" + label + "\"");
    }
}
