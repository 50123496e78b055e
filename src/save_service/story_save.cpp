/*
 * Turns the form of a save into a checked `story_save`. `read` compares the check sum first, then
 * takes the general values, the extra values, the items and the critters in turn, and stops at the
 * first part that fails. The blocks are read front to back, each value moving the reader on, so
 * the order of the calls is the format. Parts read before a failure stay filled, and the object
 * may be used only after a true.
 */
#include "save_service/story_save.h"

#include "catalogue/constants.h"
#include "catalogue/utilities.h"
#include "records/data_extracter.h"

#include <algorithm>
#include <set>

namespace {

constexpr std::size_t longestBase = 60;
constexpr int mostItems = 1000000;
constexpr int lastLevel = 1000;
/// The game keeps a few numbers of its own in each story.
constexpr int lastExtraValue = 1000;

bool is_Name(const std::string& text) {
    // The length counts bytes, not letters. Where `char` is signed, the bytes of letters beyond
    // ASCII are negative and must pass; control characters such as line breaks do not. An empty
    // name is allowed.
    return text.size() <= profile_story::LONGEST_NAME &&
           std::ranges::all_of(text, [](char c) { return c < 0 || c >= ' '; });
}

/// Tags travel as they are inside the letters of a block.
bool is_Tag(const std::string& text) {
    return !text.empty() && std::ranges::all_of(text, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
    });
}

void read_Whole(dataExtracter& block, profile_critter& who) {
    who.num = block.get_Next_Value();
    who.experience = block.get_Next_Value_Double();
    who.set_Level(block.get_Next_Value());
    for (int slot = 1; slot <= 4; ++slot)
        who.get_Move(slot) = block.get_Next_Value();
    who.targetingType = block.get_Next_Value();
    who.gender = block.get_Next_Value();
    who.pos = block.get_Next_Value();
    who.saveInfo.extra = block.get_Next_Value();
    who.set_HeldItem(block.get_Next_Value());
    who.myTag = block.get_Next_Value_String_Form();
    who.moveSelected = block.get_Next_Value();
    who.abilitySelected = block.get_Next_Value();
    who.shiny = block.get_Next_Value();
    // Read and dropped: left in the block, it would be taken for the code of the next entry.
    block.get_Next_Value();
}

/// False for an entry that there is not.
bool read_Entry(dataExtracter& block, change_code code, profile_critter& who) {
    // A release is known even without a row in the table, and needs no value then.
    bool isKnown = code == RELEASED;
    for (const saved_value& one : saved_critter::get_Values()) {
        if (one.code != code)
            continue;
        isKnown = true;
        if (code == TAG)
            who.myTag = block.get_Next_Value_String_Form();
        else if (one.number)
            who.*one.number = code == EXP ? block.get_Next_Value_Double() : block.get_Next_Value();
        else if (!one.text)
            block.get_Next_Value();
    }
    return isKnown;
}

} // namespace

bool story_save::read(const form_values& request, std::string& reason) {
    form_values info;
    const std::string& critterBlock = find_Value(request, "extra3");
    // Holds for every failure but that of the check sum. It stays set on success too, so the
    // caller has to go by the result.
    reason = "unreadable";
    if (!read_Form(find_Value(request, "extra"), info) || find_Value(info, "Save") != "true")
        return false;
    const std::string& token = find_Value(info, "CS");
    const std::string& sum = find_Value(request, "extra5");
    // The sum covers the critter block with the token joined to it, so a block sent with another
    // token doesn't match. A missing sum is refused before it is converted.
    if (sum.empty() || convertStringToInt(sum) != create_Check_Sum(critterBlock + token)) {
        reason = "hacking";
        return false;
    }
    return read_Info(info) && read_Pairs(find_Value(request, "extra2"), extraValues) &&
           std::ranges::all_of(extraValues,
                               [](const auto& value) { return is_Between(value.first, 0, lastExtraValue); }) &&
           read_Pairs(find_Value(request, "extra4"), items) &&
           std::ranges::all_of(items,
                               [](const auto& item) {
                                   return utilities::ITEM_UTILITY->get_Items(item.first) && item.second <= mostItems;
                               }) &&
           read_Critters(critterBlock, info);
}

bool story_save::read_Info(const form_values& info) {
    // Stores the value even when it refuses it; an empty text fails whatever number it converts
    // to.
    const auto letters = [&](const char* key, int most, int& value) {
        const std::string& text = find_Value(info, key);
        value = convertStringToInt(text);
        return !text.empty() && is_Between(value, 0, most);
    };
    base = find_Value(info, "CS");
    // A story whose token is "null" is told apart by its beginning: with "17" in `Begun` the base
    // becomes "null17". The length is checked after the joining.
    if (base == "null")
        base += find_Value(info, "Begun");
    if (base.empty() || base.size() > longestBase)
        return false;
    const std::string& number = find_Value(info, "Try");
    // A missing number is no fault and leaves `attempt` as it was.
    if (!number.empty() && !read_Whole_Number(number, 0, INT32_MAX, attempt))
        return false;
    if (find_Value(info, "NewGameSave") == "true") {
        beginning& begun = newGame.emplace();
        begun.name = find_Value(info, "Nickname");
        if (!is_Name(begun.name) || !read_Whole_Number(find_Value(info, "Color"), 0, VERSION_SECOND, begun.version) ||
            !read_Whole_Number(find_Value(info, "Gender"), 0, profile_critter::GENDERLESS, begun.gender))
            return false;
    }
    if (find_Value(info, "MSave") == "true" && !letters("MA", profile_story::MOST_MONEY, money.emplace()))
        return false;
    if (find_Value(info, "LevelSave") == "true") {
        // The names refer to the pair inside `progress`, so `letters` writes straight into the
        // save.
        auto& [attempted, completed] = progress.emplace();
        return letters("LevelA", lastLevel, attempted) && letters("LevelC", lastLevel, completed);
    }
    return true;
}

bool story_save::read_Pairs(const std::string& block, std::map<int, int>& pairs) {
    dataExtracter read(block);
    read.open_Block();
    // The count comes from the request. Checking the reader each time ends the loop when the data
    // run out, however large a count was claimed.
    for (int left = read.get_Count(); left > 0 && read.is_Good(); --left) {
        const int key = read.get_Next_Value();
        // The last word counts: each is stored once, however often it is told.
        pairs[key] = read.get_Next_Value();
    }
    return read.is_Closed();
}

bool story_save::read_Critters(const std::string& block, const form_values& info) {
    dataExtracter read(block);
    read.open_Block();
    const int count = read.get_Count();
    std::set<int> ids;
    std::set<int> places;
    for (int k = 1; k <= count && read.is_Good(); ++k) {
        critter_change change;
        // Nicknames travel in the general form, not in the block, and are numbered from 1: the
        // first critter has "CritterNick1".
        const std::string& nickname = find_Value(info, "CritterNick" + std::to_string(k));
        int entries = read.get_Next_Value();
        // An id of 0 may occur several times, as it is left out of the check for duplicates, but
        // such a critter must come with its whole record.
        change.saveID = read.get_Next_Value_Double();
        // One critter told twice, or two at one place, would make the answer ambiguous.
        if (!is_Name(nickname) || (change.saveID != 0 && !ids.insert(change.saveID).second))
            return false;
        // What is not told passes the check of the whole record.
        change.who = std::make_unique<profile_critter>();
        profile_critter& who = *change.who;
        who.num = 1;
        who.set_Level(1);
        who.nickname = nickname;
        // The game tells each thing once; the same one told half a million times would hold up all others.
        std::set<int> told;
        for (; entries > 0 && read.is_Good(); --entries) {
            const auto code = static_cast<change_code>(read.get_Next_Value());
            if (!told.insert(code).second)
                return false;
            if (code == CAPTURED) {
                read_Whole(read, who);
                // A whole record is marked by this flag; the codes of single entries are listed in
                // `entries`.
                change.isWhole = true;
            } else if (read_Entry(read, code, who)) {
                change.entries.push_back(code);
            } else {
                return false;
            }
            // Checked right after the two codes that set a place. A critter that tells none claims
            // none, so its default can't clash with another.
            if ((code == CAPTURED || code == POS) &&
                (!is_Between(who.pos, 0, mostCritters) || !places.insert(who.pos).second))
                return false;
        }
        if (!profile_story::is_Whole(who) || !is_Tag(who.myTag) || (change.saveID == 0 && !change.isWhole))
            return false;
        critters.push_back(std::move(change));
    }
    // A block that ended early, or has something left after the last critter, is caught here.
    return read.is_Closed();
}
