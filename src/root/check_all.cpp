/*
 * Gathers the faults of the whole game in one list: first those of the art files, then files that
 * were cut off, then what each table's own check finds. The list is handed by reference from check
 * to check, and each adds to it.
 */
#include "root/check_all.h"

#include "attacks/attack_utility.h"
#include "campaign/level_utility.h"
#include "campaign/scene_level.h"
#include "campaign/wave_utility.h"
#include "items/finder_held_items.h"
#include "items/finder_items.h"
#include "items/item_uses.h"
#include "level/check_level.h"
#include "maps/map_clips.h"
#include "menus/check_menus.h"
#include "painter/check_looks.h"
#include "platform/library.h"

namespace {

/// A copy that was cut off on its way mostly ends in the middle of a line.
void check_Ends(fault_list& faults) {
    for (const auto& [folder, ending] : {std::pair{"data", ".txt"}, {"maps", ".map"}}) {
        for (const std::string& way : find_Assets(folder, ending)) {
            // An empty file is reported too, since an empty text ends with nothing.
            if (!read_Asset(way).ends_with('\n'))
                faults.add("assets/" + way, "ends in the middle of a line");
        }
    }
}

} // namespace

fault_list check_All() {
    fault_list faults;
    // The library gives plain lines without a place, so all of them are filed under the art
    // folder.
    for (const std::string& line : library::get().check_Files())
        faults.add("assets/art", line);
    check_Ends(faults);
    check_Items(faults);
    check_Held_Items(faults);
    check_Item_Uses(faults);
    check_Attacks(faults);
    check_Species(faults);
    check_Looks(faults);
    check_Menus(faults);
    check_Level_Art(faults);
    check_Maps(faults);
    check_Levels(faults);
    check_Scenes(faults);
    check_Waves(faults);
    return faults;
}
