#pragma once

#include "catalogue/item_utility.h"
#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "platform/own_folder.h"
#include "records/account.h"
#include "records/saved_critter.h"
#include "root/assets.h"
#include "save_service/real_service.h"

#include <sstream>

#include <gtest/gtest.h>
#include <sodium.h>

/// A hashed password that is compared in no time, for tests that need many.
inline std::string hash_Cheaply(const std::string& password) {
    std::string hashed(crypto_pwhash_STRBYTES, '\0');
    EXPECT_EQ(crypto_pwhash_str(hashed.data(), password.data(), password.size(), crypto_pwhash_OPSLIMIT_MIN,
                                crypto_pwhash_MEMLIMIT_MIN),
              0);
    hashed.resize(hashed.find('\0'));
    return hashed;
}

/// What one run of the game has in memory for a signed-in player.
class game_memory {
public:
    explicit game_memory(visitor& who) : by(who) {
        if (!utilities::ITEM_UTILITY) {
            open_Assets(find_Own_Folder("assets"));
            utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
        }
        account::playerAccount = std::make_unique<account>(who.myEmail, who.myPass, root);
    }
    ~game_memory() { account::playerAccount.reset(); }
    game_memory(const game_memory&) = delete;
    game_memory& operator=(const game_memory&) = delete;

    profile_story& begin(int slot) {
        account::playerAccount->set_Story_Profile(slot, std::make_unique<profile_story>(slot));
        profile_story& story = *account::playerAccount->get_Story_Profile(slot);
        story.newGame = story.needSave = story.needMoneySave = true;
        story.add_CritterBall();
        return story;
    }

    /// Loads a story as the menus do; none when the service or the loader refuses.
    profile_story* load(int slot) {
        const auto list = by.ask("loadStory");
        if (!list || !account::playerAccount->load_Story_Data(*list))
            return nullptr;
        account::playerProfile = account::playerAccount->get_Story_Profile(slot);
        const auto reply = by.ask("loadStoryProfile", {{"whichProfile", std::to_string(slot)}});
        const bool isLoaded = reply && account::playerProfile && account::playerAccount->check_Sum(*reply) &&
                              account::playerAccount->load_Story_Profile_Data(*reply);
        return isLoaded ? account::playerProfile : nullptr;
    }

private:
    visitor& by;
    gameObj root{nullptr};
};

inline network::form write_Request(profile_story& story) {
    network::form fields = story.write_Save();
    fields.emplace_back("whichProfile", std::to_string(story.currentProfile));
    return fields;
}

/// Saves as the menus do; the reason of a refusal, or nothing when all went well.
inline std::string save(visitor& by, profile_story& story) {
    const auto reply = by.ask("saveStory", write_Request(story));
    if (!reply)
        return "no answer";
    if (reply->at("Result") != "Success")
        return reply->at("Reason");
    story.take_Save_Reply(*reply);
    story.successful_Save();
    return {};
}

/// Everything that a save keeps, a line for each thing.
inline std::string describe(const profile_story& story) {
    std::ostringstream text;
    text << story.myName << " version " << story.currentVersion << " money " << story.getMoney() << " levels "
         << story.get_Level_Attempted() << " " << story.get_Level_Completed() << " training "
         << story.get_Extra_Value(profile_story::INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED) << "\n";
    for (const auto& who : story.critterList) {
        if (who->released)
            continue;
        text << "critter " << who->saveID << " variant " << who->shiny << " gender " << who->gender;
        for (const saved_value& one : saved_critter::get_Values()) {
            if (one.text)
                text << " " << one.column << " " << (*who).*one.text;
            else if (one.number && one.code != POS)
                text << " " << one.column << " " << (*who).*one.number;
        }
        text << "\n";
    }
    std::map<int, int> bag;
    for (const auto& item : story.get_Inventory())
        bag[item.num] = item.quantity;
    // Each load brings one more ball, of which one is as good as many.
    for (const auto& [num, quantity] : bag)
        text << "item " << num << " x" << (num == ITEM_CRITTERBALL ? 1 : quantity) << "\n";
    return text.str();
}
