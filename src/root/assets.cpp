/*
 * Points the library and the data files at their folders, sets up the catalogue of species, and
 * then registers the makers of clips.
 */
#include "root/assets.h"

#include "attacks/attack_art.h"
#include "catalogue/utilities.h"
#include "maps/map_clips.h"
#include "menus/text_clips.h"
#include "painter/avatar_clips.h"
#include "painter/critter_clips.h"
#include "platform/data_file.h"
#include "platform/library.h"
#include "records/finder_critter_info.h"

void open_Assets(const std::filesystem::path& folder) {
    library::get().set_Folder(folder / "art");
    set_Asset_Folder(folder);
    // Pictures of critters and texts of items ask for species.
    utilities::CRITTER_INFO_UTILITY = std::make_unique<finder_Critter_Info>();
    // The initializer of a static runs once: a second call would set the folders and the catalogue
    // anew, but add no maker twice.
    static const bool areMakersKnown = [] {
        add_Map_Clips();
        add_Critter_Clips();
        add_Avatar_Clips();
        add_Text_Clips();
        add_Attack_Art();
        return true;
    }();
    static_cast<void>(areMakersKnown);
}
