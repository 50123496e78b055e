/*
 * Holds the critters, bag, money and progress of one story and turns what has changed into a save
 * request. The methods that change something set marks, and write_Save sends what is marked but
 * leaves the marks standing, so that a lost request can be written again. After the reply,
 * take_Save_Reply takes over the token and the new ids, and successful_Save clears the marks. New
 * critters are found in the reply by their place, so the list must keep its order between request
 * and reply.
 */
#include "records/profile_story.h"

#include "catalogue/constants.h"
#include "catalogue/last_numbers.h"
#include "catalogue/utilities.h"
#include "records/data_extracter.h"
#include "records/saved_critter.h"

#include <algorithm>
#include <array>

profile_story::profile_story(int slot) : currentProfile(slot) {
    const services& machine = get_Services();
    beginning =
        std::to_string(machine.now()) + "." + std::to_string(static_cast<int>(machine.random_For_Looks() * 1e9));
}

void profile_story::choose_Level(int number, bool isTraining) {
    // The same number in the other kind is another level. Choosing the same level again keeps the
    // count of defeats and the lesson.
    if (currentPlayingLevel != number || playingTrainingLevel != isTraining) {
        defeats = 0;
        lesson = 0;
    }
    currentPlayingLevel = number;
    playingTrainingLevel = isTraining;
}

profile_critter& profile_story::add_Critter(std::unique_ptr<profile_critter> which, bool) {
    // Makes save_Critter write the whole record instead of single changes.
    which->saveInfo.needCaptured = true;
    critterList.push_back(std::move(which));
    // The list holds pointers, so this reference stays good when the list grows.
    return *critterList.back();
}

int profile_story::get_Level_Max() const {
    return MAX_LEVEL;
}

void profile_story::setMoney(int howMuch) {
    // Spending 25 of 10 leaves 0. The mark follows the clamped amount: adding to a full purse
    // changes nothing and asks for no save.
    const int now = std::clamp(howMuch, 0, MOST_MONEY);
    needMoneySave = needMoneySave || now != money;
    money = now;
}

void profile_story::set_Level_Completed(int howMuch, bool doSave) {
    // Only a rise is marked; a lower number is taken over without asking for a save. The
    // comparison needs the old value, so it comes before the assignment.
    needLevelProgressSave = needLevelProgressSave || (doSave && howMuch > levelCompleted);
    levelCompleted = howMuch;
}

void profile_story::set_Level_Attempted(int howMuch, bool doSave) {
    needLevelProgressSave = needLevelProgressSave || (doSave && howMuch > levelAttempted);
    levelAttempted = howMuch;
}

int profile_story::get_Extra_Value(int which) const {
    const auto found = std::ranges::find(extraInfo, which, &extra_value::myStat);
    return found == extraInfo.end() ? -1 : found->myValue;
}

void profile_story::add_Extra_Value(int whichStat, int whichValue, bool needSaveValue) {
    const auto found = std::ranges::find(extraInfo, whichStat, &extra_value::myStat);
    if (found == extraInfo.end())
        extraInfo.push_back({whichStat, whichValue, needSaveValue});
    else if (found->myValue != whichValue)
        *found = {whichStat, whichValue, needSaveValue};
}

std::vector<profile_story::inventory_entry> profile_story::get_Items_From_Category(int whichCategory) const {
    std::vector<inventory_entry> items;
    std::ranges::copy_if(inventory, std::back_inserter(items),
                         [whichCategory](const inventory_entry& e) { return e.category == whichCategory; });
    return items;
}

const profile_story::inventory_entry* profile_story::get_Item_Object(int whichItem) const {
    const auto found = std::ranges::find(inventory, whichItem, &inventory_entry::num);
    // Points into the bag itself, so it holds only until an entry is added or erased.
    return found == inventory.end() ? nullptr : &*found;
}

void profile_story::add_Item(int whichItem, int whichCategory, bool save) {
    auto found = std::ranges::find(inventory, whichItem, &inventory_entry::num);
    // A new entry starts with quantity 0, so that the step below counts the first one for old and
    // new entries alike. The category of an entry that exists is not changed.
    if (found == inventory.end())
        found = inventory.insert(inventory.end(), {whichItem, 0, whichCategory, false});
    ++found->quantity;
    found->changed = found->changed || save;
}

bool profile_story::use_Item(int whichItem) {
    const auto found = std::ranges::find(inventory, whichItem, &inventory_entry::num);
    if (found == inventory.end() || found->quantity <= 0)
        return true;
    found->changed = true;
    // The ball is tested first, so its quantity is never lowered. Others go from 2 to 1 with false
    // and from 1 to 0 with true. The entry stays at 0, because the next save has to tell that
    // number.
    return whichItem != ITEM_CRITTERBALL && --found->quantity == 0;
}

void profile_story::remove_Item(int whichItem) {
    // The mark goes with the entry, so no save tells of the removal.
    std::erase_if(inventory, [whichItem](const inventory_entry& e) { return e.num == whichItem; });
}

void profile_story::take_Held_Item(profile_critter& who) {
    if (const bag_item* held = utilities::ITEM_UTILITY->get_Items(who.get_HeldItem())) {
        // Both sides are marked, the critter's item here and the bag entry in add_Item, so one
        // save carries the whole move.
        who.set_HeldItem(0, true);
        add_Item(held->num, held->category);
    }
}

void profile_story::add_CritterBall() {
    add_Item(ITEM_CRITTERBALL, CATEGORY_CRITTERBALL, false);
}

bool profile_story::need_Critter_Save() const {
    return std::ranges::any_of(critterList, [](const auto& who) { return who->saveInfo.need_Save(); });
}

bool profile_story::need_Extra_2() const {
    return std::ranges::any_of(extraInfo, &extra_value::needSave);
}

bool profile_story::need_Item_Save() const {
    return std::ranges::any_of(inventory, &inventory_entry::changed);
}

bool profile_story::need_Any_Save() const {
    return needLevelProgressSave || needSave || needMoneySave || need_Extra_2() || need_Critter_Save() ||
           need_Item_Save();
}

bool profile_story::check_Legal_Save() const {
    return std::ranges::all_of(critterList, [](const auto& who) { return is_Legal(*who); });
}

bool profile_story::is_Shiny_Legal(int myShiny) {
    // An elemental code is 2 + type, which ends at 21 for Fairy. 20 would be the type Shadow,
    // which has the code 2 of its own.
    return myShiny >= 0 && myShiny <= 21 && myShiny != 20;
}

bool profile_story::is_Legal(const profile_critter& who) {
    // Asks for the real level, as a level screen's cap would hide one that is too high.
    const int level = who.get_Level(true);
    return level >= 1 && level <= MAX_LEVEL_2 && is_Shiny_Legal(who.shiny) && is_Species(who.num);
}

bool profile_story::is_Whole(const profile_critter& who) {
    const int item = who.get_HeldItem();
    // Holding nothing is fine. Any other item must be in the catalogue, so without ITEM_UTILITY a
    // record that holds something does not pass.
    return is_Legal(who) && who.experience >= 0 && is_Between(who.targetingType, 1, 9) &&
           is_Between(who.gender, 0, 3) && is_Between(who.moveSelected, 1, 4) &&
           is_Between(who.abilitySelected, 0, 3) &&
           std::ranges::all_of(std::array{who.move1, who.move2, who.move3, who.move4},
                               [](int move) { return is_Between(move, 0, LAST_ATTACK); }) &&
           (item == 0 || (utilities::ITEM_UTILITY && utilities::ITEM_UTILITY->get_Items(item)));
}

network::form profile_story::write_Save() {
    // Comes first, since it renumbers the places, and its result serves three fields: the
    // nicknames, the block and the check sum.
    const critter_save critters = save_Critter();
    // One that got lost on the way for a while must not replace what is saved after it.
    const std::string number = "&Try=" + std::to_string(++triesToSave);
    // The check sum covers the critter block together with the token, so it fits only the save
    // that this request follows.
    return {{"extra", save_Info() + number + critters.nicknames},
            {"extra2", save_Extra_2()},
            {"extra3", critters.block},
            {"extra4", save_Inventory()},
            {"extra5", convertIntToString(create_Check_Sum(critters.block + get_Token()))}};
}

void profile_story::take_Save_Reply(const form_values& reply) {
    currentSave = find_Value(reply, "CS");
    // Another window may have begun a story in the slot of this one.
    (void)read_Whole_Number(find_Value(reply, "whichProfile"), 1, 3, currentProfile);
    // Relies on the places that save_Critter numbered for this request.
    assign_IDs(reply);
}

std::string profile_story::get_Token() const {
    // The first request sends the word "null", and its check sum is made with the same word.
    return currentSave.empty() ? "null" : currentSave;
}

std::string profile_story::save_Info() const {
    std::string text = "Save=true";
    if (newGame) {
        text += "&NewGameSave=true&Nickname=" + write_Form_Value(myName) + "&Color=" + std::to_string(currentVersion) +
                "&Gender=" + std::to_string(myGender);
    }
    text += "&CS=" + write_Form_Value(get_Token());
    // Without a token, two games begun in one slot on two machines would look like the same save sent twice.
    if (currentSave.empty())
        text += "&Begun=" + beginning;
    if (needMoneySave)
        text += "&MSave=true&MA=" + convertIntToString(money);
    // One mark sends both numbers, whichever of them has risen.
    if (needLevelProgressSave) {
        text += "&LevelSave=true&LevelA=" + convertIntToString(levelAttempted) +
                "&LevelC=" + convertIntToString(levelCompleted);
    }
    return text;
}

std::string profile_story::save_Extra_2() const {
    dataExtracter block;
    // The number of pairs goes ahead of them and is counted by the same mark as the loop tests.
    // Two marked values give 2, stat, value, stat, value.
    block.create_Value(static_cast<int>(std::ranges::count_if(extraInfo, &extra_value::needSave)));
    for (const extra_value& extra : extraInfo) {
        if (extra.needSave) {
            block.create_Value(extra.myStat);
            block.create_Value(extra.myValue);
        }
    }
    block.close_Block();
    return block.data;
}

std::string profile_story::save_Inventory() const {
    dataExtracter block;
    block.create_Value(static_cast<int>(std::ranges::count_if(inventory, &inventory_entry::changed)));
    for (const inventory_entry& item : inventory) {
        if (item.changed) {
            block.create_Value(item.num);
            // The quantity is the total and not the difference, and a 0 is written too: that is
            // how a used-up item is told.
            block.create_Value(item.quantity);
        }
    }
    block.close_Block();
    return block.data;
}

namespace {

// The order of the values is the format, as nothing but their position tells them apart. The whole
// record counts as one entry.
void write_Whole_Record(dataExtracter& block, const profile_critter& who) {
    block.create_Value(CAPTURED);
    block.create_Value(who.num);
    block.create_Value(who.experience, true);
    block.create_Value(who.get_Level(true));
    for (const int number : {who.move1, who.move2, who.move3, who.move4, who.targetingType, who.gender, who.pos,
                             who.saveInfo.extra, who.get_HeldItem()})
        block.create_Value(number);
    block.create_Value_From_String(who.myTag);
    // The variant code goes with the record: for some species the proof value before alone does not tell it.
    for (const int number : {who.moveSelected, who.abilitySelected, who.shiny, 0})
        block.create_Value(number);
}

/// The entries of a record that the service knows already, and how many there are.
int write_Changes(dataExtracter& block, const profile_critter& who) {
    int entries = 0;
    // Stands for no code yet, so the table must not use the code with the value 0.
    change_code last = {};
    for (const saved_value& one : saved_critter::get_Values()) {
        if (!(who.saveInfo.*one.changed))
            continue;
        // Neighbouring rows with the same code share one entry. If two marked rows have code A and
        // the next has B, this writes A, value, value, B, value and returns 2. Rows of one code
        // must therefore stand together in the table.
        if (one.code != std::exchange(last, one.code)) {
            ++entries;
            block.create_Value(one.code);
        }
        // Only the tag is written as text here. Any other text leaves just its code, and
        // save_Critter sends nicknames as form fields.
        if (one.code == TAG)
            block.create_Value_From_String(who.myTag);
        else if (!one.text)
            block.create_Value(one.number ? who.*one.number : 0, one.code == EXP);
    }
    return entries;
}

} // namespace

profile_story::critter_save profile_story::save_Critter() {
    dataExtracter records;
    critter_save save;
    int written = 0;
    for (std::size_t i = 0; i < critterList.size(); ++i) {
        profile_critter& who = *critterList[i];
        critter_save_info& need = who.saveInfo;
        // Compares before the place is overwritten. Every critter gets its place here, also those
        // skipped below, because assign_IDs looks them up by it.
        need.posChange = need.posChange || who.pos != static_cast<int>(i);
        who.pos = static_cast<int>(i);
        // Who is released is told once, and not at all when the service has never heard of it.
        if (!need.need_Save() || (who.released && (need.needCaptured || !need.needRelease)))
            continue;
        // Counts those sent and not the places: if 0, 3 and 4 are sent, the nickname of the last
        // is CritterNick3.
        ++written;
        dataExtracter entries;
        int count = 1;
        // A new record goes whole whatever else is marked, as there is nothing yet that single
        // changes could refer to. A release makes other changes needless.
        if (need.needCaptured)
            write_Whole_Record(entries, who);
        else if (need.needRelease)
            entries.create_Value(RELEASED);
        else
            count = write_Changes(entries, who);
        // The count stands before the entries but is known only after them, hence their separate
        // buffer.
        records.create_Value(count);
        // Still 0 for a new critter, until assign_IDs has read the reply.
        records.create_Value(who.saveID, true);
        records.data += entries.data;
        if (need.needCaptured || (need.needNickname && !need.needRelease))
            save.nicknames += "&CritterNick" + std::to_string(written) + "=" + write_Form_Value(who.nickname);
    }
    // The number of records is also known only now. The block is closed once, after all of them.
    dataExtracter block;
    block.create_Value(written);
    block.data += records.data;
    block.close_Block();
    save.block = std::move(block.data);
    return save;
}

void profile_story::assign_IDs(const form_values& reply) {
    // A new critter at place 4 takes the value of PID4. One that already has an id keeps it, and a
    // number below 1 is not taken.
    for (const auto& who : critterList) {
        int id = 0;
        // One that was not sent is not in the reply either.
        if (who->saveID == 0 &&
            read_Whole_Number(find_Value(reply, "PID" + std::to_string(who->pos)), 1, INT32_MAX, id))
            who->saveID = id;
    }
}

// Clears all marks, also one set after write_Save, so the story must not change while a reply is
// awaited.
void profile_story::successful_Save() {
    newGame = false;
    needSave = false;
    needMoneySave = false;
    needLevelProgressSave = false;
    for (extra_value& extra : extraInfo)
        extra.needSave = false;
    for (inventory_entry& item : inventory)
        item.changed = false;
    // Used-up items leave the bag only now, after their 0 has been sent.
    std::erase_if(inventory, [](const inventory_entry& e) { return e.quantity <= 0; });
    // This also puts extra back to 0, which write_Whole_Record must have sent before.
    for (const auto& who : critterList)
        who->saveInfo.reset();
}
