/*
 * Writes a story as plain numbers parted by blanks and reads them back by position, so a change to
 * the order in one function must be made in the other. The first line holds the progress, and each
 * line after it one critter that was not released.
 */
#include "workshop/kept_story.h"

#include "catalogue/utilities.h"
#include "records/profile_story.h"

#include <fstream>

void keep_Story(const profile_story& story, const std::filesystem::path& file) {
    std::ofstream to(file);
    to << story.get_Level_Completed() << ' '
       << story.get_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED) << '\n';
    for (const auto& one : story.critterList) {
        if (one->released)
            continue;
        to << one->num << ' ' << one->get_Level(true) << ' ' << one->experience << ' ' << one->move1 << ' '
           << one->move2 << ' ' << one->move3 << ' ' << one->move4 << ' ' << one->gender << ' ' << one->shiny << ' '
           << one->get_HeldItem() << ' ' << one->abilitySelected << '\n';
    }
}

bool take_Up_Story(profile_story& story, const std::filesystem::path& file) {
    std::ifstream from(file);
    int completed = 0;
    int open = 0;
    // Both numbers are read before the story is touched, so a file that cannot be read leaves it
    // as it was.
    if (!(from >> completed >> open))
        return false;
    story.set_Level_Completed(completed);
    story.set_Level_Attempted(completed);
    story.add_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED, open);
    story.reset_Party_List();
    story.critterList.clear();
    int num = 0;
    int level = 0;
    while (from >> num >> level) {
        auto one = std::make_unique<profile_critter>();
        int item = 0;
        one->num = num;
        one->set_Level(level);
        from >> one->experience >> one->move1 >> one->move2 >> one->move3 >> one->move4 >> one->gender >> one->shiny >>
            item >> one->abilitySelected;
        one->set_HeldItem(item);
        // The file holds no name and nothing else that the catalogue knows. It is looked up here,
        // which needs `num` to be set already.
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*one, {.abilities = true, .nameCost = true});
        story.add_Critter(std::move(one), false);
    }
    return true;
}
