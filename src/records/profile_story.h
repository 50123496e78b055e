#pragma once

#include "platform/services.h"
#include "platform/web_form.h"
#include "records/profile_critter.h"

#include <array>
#include <memory>
#include <string>
#include <vector>

/// One story of the player: everything that a save keeps, and what has changed since the last one.
/// The account owns the three of them.
class profile_story {
public:
    /// Numbers that a story keeps: the highest training level that is open, and 1 once somebody who has won the story
    /// has opened the secrets.
    static constexpr int INFO_CATERGORY_TRAINING_LEVEL_UNLOCKED = 1;
    static constexpr int INFO_CATERGORY_SECRETS_OPENED = 2;
    /// The list of stories has room for nine digits.
    static constexpr int MOST_MONEY = 999999999;
    /// Bytes of any name: 16 letters of any kind, in any writing, with their accents. Longer ones would hold up the
    /// game.
    static constexpr std::size_t LONGEST_NAME = 128;

    struct inventory_entry {
        int num = 0;
        int quantity = 0;
        int category = 0;
        bool changed = false;
    };
    struct extra_value {
        int myStat = 0;
        int myValue = 0;
        bool needSave = false;
    };
    struct critter_save {
        std::string block;
        /// The nicknames, as further fields of the query text.
        std::string nicknames;
    };

    explicit profile_story(int slot);

    /// Slot 1 to 3.
    int currentProfile;
    std::string myName;
    int currentVersion = 0;
    int myGender = 0;
    std::string myAvatarGender = "boy";
    /// Never saved yet.
    bool newGame = false;
    /// Names the last save, empty before the first.
    std::string currentSave;
    int latestID = 0;

    /// The level being played, its kind, and its time of day from 0 to 240: morning to 69, day to 179, then night.
    int currentPlayingLevel = 0;
    bool playingTrainingLevel = false;
    /// 0 in a training level.
    int get_Story_Level() const { return playingTrainingLevel ? 0 : currentPlayingLevel; }
    void choose_Level(int number, bool isTraining);
    /// How often in a row it has been lost. No save keeps that.
    int defeats = 0;
    /// The next one of its lessons.
    std::size_t lesson = 0;
    /// A scene or a level has been shown since the story was loaded. Each of them leaves silence behind.
    bool hasPlayed = false;
    int currentTime = 100;
    void set_Time(int which) { currentTime = which; }

    // --- critters -----------------------------------------------------------------------------------------------
    std::array<profile_critter*, 6> partyList{};
    /// Every owned critter in saved order. Released ones keep their places until the next load: whoever takes the place
    /// of one in the party takes it here as well.
    std::vector<std::unique_ptr<profile_critter>> critterList;
    profile_critter& add_Critter(std::unique_ptr<profile_critter> which, bool updateDex = true);
    void reset_Party_List() { partyList = {}; }
    int get_Level_Max() const;

    // --- money and progress ---------------------------------------------------------------------------------------
    int getMoney() const { return money; }
    /// A change of money is a change to save.
    void setMoney(int howMuch);
    int get_Level_Completed() const { return levelCompleted; }
    int get_Level_Attempted() const { return levelAttempted; }
    void set_Level_Completed(int howMuch, bool doSave = true);
    void set_Level_Attempted(int howMuch, bool doSave = true);
    /// -1 when there is none.
    int get_Extra_Value(int which) const;
    void add_Extra_Value(int whichStat, int whichValue, bool needSaveValue = true);

    // --- bag --------------------------------------------------------------------------------------------------------
    const std::vector<inventory_entry>& get_Inventory() const { return inventory; }
    std::vector<inventory_entry> get_Items_From_Category(int whichCategory) const;
    const inventory_entry* get_Item_Object(int whichItem) const;
    void add_Item(int whichItem, int whichCategory, bool save = true);
    /// Uses one up and tells whether none is left; the capture ball is never used up.
    bool use_Item(int whichItem);
    /// For levels that take all of an item away: those of the story do without.
    void remove_Item(int whichItem);
    /// What a critter holds goes back into the bag.
    void take_Held_Item(profile_critter& who);
    /// Every story has its capture ball.
    void add_CritterBall();
    /// The teachable attacks that the player owns; a story has none.
    std::vector<int> get_TM_HM_List() const { return {}; }

    // --- saving -----------------------------------------------------------------------------------------------------
    bool needSave = false;
    bool needMoneySave = false;
    bool needLevelProgressSave = false;
    bool need_Critter_Save() const;
    bool need_Extra_2() const;
    bool need_Item_Save() const;
    /// Anything at all has changed.
    bool need_Any_Save() const;

    /// False when a critter is such as the game cannot make.
    bool check_Legal_Save() const;
    static bool is_Legal(const profile_critter& who);
    static bool is_Shiny_Legal(int myShiny);
    /// Legal, and every other number that a save keeps of it in its range. Game and service ask it of all they read.
    static bool is_Whole(const profile_critter& who);

    /// The fields of a save request: all that is marked.
    network::form write_Save();
    /// The service keeps everything that was sent: takes the name of the save and the ids of new critters.
    void take_Save_Reply(const form_values& reply);

    /// The parts of a save request. The critters number their places and so come before the others.
    std::string save_Info() const;
    std::string save_Extra_2() const;
    critter_save save_Critter();
    std::string save_Inventory() const;

    /// Takes the numbers that the service gave to new critters.
    void assign_IDs(const form_values& reply);
    /// Forgets what had changed. Only after the service has said that it keeps all of it.
    void successful_Save();

private:
    friend class account;

    /// How a request names the save that it follows.
    std::string get_Token() const;

    int money = 10;
    int levelCompleted = 0;
    int levelAttempted = 0;
    std::vector<extra_value> extraInfo;
    std::vector<inventory_entry> inventory;
    /// Tells a new game from others that were begun in the same slot, as long as no save names it.
    std::string beginning;
    int triesToSave = 0;
};
