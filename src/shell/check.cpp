#include "shell/check.h"

#include "attacks/attack_utility.h"
#include "campaign/level_utility.h"
#include "campaign/map_clips.h"
#include "campaign/wave_utility.h"
#include "catalogue/finder_critter_info.h"
#include "items/finder_items.h"
#include "level/check_level.h"
#include "menus/check_menus.h"
#include "painter/check_looks.h"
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

fault_list check_All() {
    fault_list faults;
    for (const std::string& line : library::get().check_Files())
        faults.add("assets/art", line);
    check_Items(faults);
    check_Attacks(faults);
    check_Species(faults);
    check_Looks(faults);
    check_Menus(faults);
    check_Level_Art(faults);
    check_Maps(faults);
    check_Levels(faults);
    check_Waves(faults);
    return faults;
}
