/*
 * Keeps the three story slots of an account and fills them from server replies. The account owns
 * the stories, while playerProfile merely points at one, so it has to be cleared before that story
 * goes. load_Story_Data replaces all the slots from the short list; load_Story_Profile_Data then
 * fills the story playerProfile points at. Both build their result aside and put it in place after
 * the reply has passed its checks.
 */
#include "records/account.h"

#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "platform/data_file.h"
#include "shell/messages.h"

#include <algorithm>
#include <map>

// Clears playerProfile if it points into this account, since the slots are destroyed right after
// this body.
account::~account() {
    if (std::ranges::any_of(List_Story_profiles, [](const auto& slot) { return slot && slot.get() == playerProfile; }))
        playerProfile = nullptr;
}

// Slots count from 1 and the array from 0. Null means an empty slot as well as a number out of
// range.
profile_story* account::get_Story_Profile(int which) const {
    return which >= 1 && which <= 3 ? List_Story_profiles[static_cast<std::size_t>(which - 1)].get() : nullptr;
}

// Takes ownership in any case: with a number out of range the new story is destroyed. A null story
// empties the slot. Replacing the story in play leaves playerProfile null, not pointing at the new
// one.
void account::set_Story_Profile(int which, std::unique_ptr<profile_story> newValue) {
    if (which < 1 || which > 3)
        return;
    std::unique_ptr<profile_story>& slot = List_Story_profiles[static_cast<std::size_t>(which - 1)];
    if (slot && slot.get() == playerProfile)
        playerProfile = nullptr;
    slot = std::move(newValue);
}

bool account::load_Story_Data(const form_values& playerData) {
    std::array<std::unique_ptr<profile_story>, 3> slots;
    dataExtracter block(find_Value(playerData, "extra"));
    block.open_Block();
    const int count = block.get_Next_Value_Single_Digit();
    bool good = is_Between(count, 0, 3);
    for (int i = 0; good && i < count; ++i) {
        const int slot = block.get_Next_Value_Single_Digit();
        const int money = convertStringToInt(block.get_Next_Value_String_Form());
        const int completed = convertStringToInt(block.get_Next_Value_String_Form());
        const int attempted = convertStringToInt(block.get_Next_Value_String_Form());
        // Checked before the slot number serves as an index below.
        good = block.is_Good() && is_Between(slot, 1, 3) && money >= 0 && completed >= 0 && attempted >= 0;
        if (!good)
            break;
        auto story = std::make_unique<profile_story>(slot);
        story->money = money;
        story->levelCompleted = completed;
        story->levelAttempted = attempted;
        story->myName = find_Value(playerData, "Nickname" + std::to_string(slot));
        good = story->myName.size() <= profile_story::LONGEST_NAME &&
               read_Whole_Number(find_Value(playerData, "Version" + std::to_string(slot)), 0, VERSION_SECOND,
                                 story->currentVersion);
        slots[static_cast<std::size_t>(slot - 1)] = std::move(story);
    }
    if (!good || !block.is_Closed()) {
        send_Hacked(myParent);
        return false;
    }
    // Runs over all three slots, so one that the reply did not name is emptied; a count of 0
    // empties them all.
    for (int slot = 1; slot <= 3; ++slot)
        set_Story_Profile(slot, std::move(slots[static_cast<std::size_t>(slot - 1)]));
    return true;
}

bool account::check_Sum(const form_values& responseData) const {
    // An empty sum fails outright. Otherwise its number must equal the one computed over extra3
    // followed by CS, in that order.
    const std::string sum = find_Value(responseData, "extra5");
    const std::string text = to_Small(find_Value(responseData, "extra3") + find_Value(responseData, "CS"));
    return !sum.empty() && convertStringToInt(sum) == create_Check_Sum(text);
}

namespace {

/// Reads one record, or none when the game could not have made it.
std::unique_ptr<profile_critter> read_Critter(dataExtracter& block, const std::string& nickname) {
    auto who = std::make_unique<profile_critter>();
    who->num = block.get_Next_Value();
    who->experience = block.get_Next_Value_Double();
    const int level = block.get_Next_Value();
    for (int slot = 1; slot <= 4; ++slot)
        who->get_Move(slot) = block.get_Next_Value();
    who->targetingType = block.get_Next_Value();
    who->gender = block.get_Next_Value();
    who->saveID = block.get_Next_Value_Double();
    who->pos = block.get_Next_Value();
    who->shiny = block.get_Next_Value();
    const int item = block.get_Next_Value();
    who->myTag = block.get_Next_Value_String_Form();
    // Not kept, but it has to be read so that the next values are taken from their right places.
    block.get_Next_Value();
    who->moveSelected = block.get_Next_Value();
    who->abilitySelected = block.get_Next_Value();
    block.get_Next_Value();
    block.get_Next_Value();
    // Set before is_Whole, so that it judges the critter with its level and item.
    who->set_Level(level);
    who->set_HeldItem(item);
    if (!block.is_Good() || !profile_story::is_Whole(*who) || nickname.size() > profile_story::LONGEST_NAME)
        return nullptr;
    // An empty nickname becomes the name of the species.
    who->nickname = nickname;
    if (utilities::CRITTER_INFO_UTILITY)
        utilities::CRITTER_INFO_UTILITY->get_Critter_Info(*who, {.abilities = true, .nameCost = true});
    return who;
}

} // namespace

// Fills the story in play from four blocks: progress in extra, the bag in extra4, the values in
// extra2 and the critters in extra3, whose nicknames come as PN1, PN2 and so on. The first fault
// stops the later loops through good and ends in send_Hacked; having no story in play just returns
// false. A missing or out-of-range Money is no fault: the known amount stays.
bool account::load_Story_Profile_Data(const form_values& playerData) {
    if (!playerProfile)
        return false;
    // Everything is read into a story of its own first, so that a faulty reply leaves the present one as it was.
    profile_story loaded(playerProfile->currentProfile);

    dataExtracter progress(find_Value(playerData, "extra"));
    progress.open_Block();
    loaded.levelCompleted = progress.get_Next_Value();
    loaded.levelAttempted = progress.get_Next_Value();
    bool good = progress.is_Closed();

    dataExtracter bag(find_Value(playerData, "extra4"));
    bag.open_Block();
    for (int left = bag.get_Count(); good && left > 0; --left) {
        const int number = bag.get_Next_Value();
        const int quantity = bag.get_Next_Value();
        const bag_item* item = utilities::ITEM_UTILITY ? utilities::ITEM_UTILITY->get_Items(number) : nullptr;
        // An item has to be known and not yet in the loaded bag. Without ITEM_UTILITY none is
        // known, so a bag with any entries fails.
        good = bag.is_Good() && item && !loaded.get_Item_Object(number);
        // A quantity of 0 or less is accepted but leaves no entry.
        if (good && quantity > 0)
            loaded.inventory.push_back({number, quantity, item->category, false});
    }
    good = good && bag.is_Closed();

    dataExtracter values(find_Value(playerData, "extra2"));
    values.open_Block();
    // The map keeps one value for each stat, the last one told, so extraInfo gets no stat twice.
    std::map<int, int> told;
    for (int left = values.get_Count(); good && left > 0; --left) {
        const int stat = values.get_Next_Value();
        told[stat] = values.get_Next_Value();
    }
    for (const auto& [stat, value] : told)
        loaded.extraInfo.push_back({stat, value, false});
    good = good && values.is_Closed();

    dataExtracter critters(find_Value(playerData, "extra3"));
    critters.open_Block();
    const int count = critters.get_Count();
    for (int i = 1; good && i <= count; ++i) {
        std::unique_ptr<profile_critter> who = read_Critter(critters, find_Value(playerData, "PN" + std::to_string(i)));
        good = who != nullptr;
        if (!good)
            break;
        // The first six critters form the party. partyList points at critters that critterList
        // owns; the pointer is taken before the move empties who, and stays good because the
        // critter itself does not change its address.
        if (i <= 6)
            loaded.partyList[static_cast<std::size_t>(i - 1)] = who.get();
        loaded.critterList.push_back(std::move(who));
    }
    if (!good || !critters.is_Closed()) {
        send_Hacked(myParent);
        return false;
    }

    // The list of stories told these.
    loaded.myName = playerProfile->myName;
    // loaded began as a new story, so without these copies the move below would overwrite name and
    // version.
    loaded.currentVersion = playerProfile->currentVersion;
    // Money may have changed since then, in another window or on another machine.
    if (!read_Whole_Number(find_Value(playerData, "Money"), 0, profile_story::MOST_MONEY, loaded.money))
        loaded.money = playerProfile->money;
    loaded.currentSave = find_Value(playerData, "CS");
    loaded.add_CritterBall();
    *playerProfile = std::move(loaded);
    return true;
}
