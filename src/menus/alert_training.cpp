/*
 * Compares the story levels beaten with a rising list of thresholds, and records and announces a
 * training level when it is higher than the one in the profile.
 */
#include "menus/alert_training.h"

#include "records/account.h"

#include <iterator>

namespace {
/// How many story levels must be beaten for training level 1, 2, 3 ...
constexpr int thresholds[] = {1, 3, 6, 8, 11, 13, 16, 18};
} // namespace

void alertTraining::check_Training_Alert() {
    profile_story& profile = *account::playerProfile;
    int target = 0;
    // The last threshold reached wins, so the list must rise: 7 levels beaten pass 1, 3 and 6 and
    // give training level 3. Several levels gained at once bring one popup.
    for (int level = 1; level <= std::ssize(thresholds); ++level) {
        if (profile.get_Level_Completed() >= thresholds[level - 1])
            target = level;
    }
    if (target == 0 || target <= profile.get_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED))
        return;
    profile.add_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED, target);
    myScreen.add_Popup(
        std::make_unique<popup_Default>("New Training Level(s) unlocked!\nBeat more levels to unlock more!", myScreen));
}

bool alertTraining::would_Help() {
    const profile_story& profile = *account::playerProfile;
    return profile.defeats > 1 && !profile.playingTrainingLevel &&
           profile.get_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED) > 0;
}
