#pragma once

#include "records/data_extracter.h"
#include "records/profile_story.h"
#include "shell/game_obj.h"

#include <array>
#include <memory>
#include <string>

/// The player who is signed in with the three stories, and what the whole game knows of the run: the options and how
/// many levels there are.
class account {
public:
    /// `parent` hears when loaded data cannot be true.
    account(std::string email, std::string password, _obj& parent)
        : myEmail(std::move(email)), myPass(std::move(password)), myParent(parent) {}
    ~account();

    /// Replaced at every login.
    static inline std::unique_ptr<account> playerAccount;
    /// The story being played, one of the account's three, or none.
    static inline profile_story* playerProfile = nullptr;

    static inline int TOTAL_LEVELS = 0;
    static inline int TOTAL_CHAPTERS = 0;
    static inline int TOTAL_ACTIVE_TRAINING_LEVEL = 0;
    static inline int TOTAL_TRAINING_LEVELS_VIEWABLE = 0;
    static inline double MUSIC_VOLUME = 0.3;
    static inline double EFFECTS_VOLUME = 0.5;
    static inline bool SHOW_BATTLE_TEXT = true;
    /// Rare variants met in this run of the game.
    static inline int totalShiny = 0;

    std::string myEmail;
    /// Kept in memory only; it never goes into a log or a settings store.
    std::string myPass;
    std::string myId;

    /// The story of slot 1 to 3, or none.
    profile_story* get_Story_Profile(int which) const;
    void set_Story_Profile(int which, std::unique_ptr<profile_story> newValue);

    static std::string convertIntToString(int number) { return ::convertIntToString(number); }
    static int convertStringToInt(std::string_view text) { return ::convertStringToInt(text); }
    static int create_Check_Sum(std::string_view text) { return ::create_Check_Sum(text); }

    /// Fills the slots from the service's list of stories. On false nothing has changed, and the root has been told
    /// that the data cannot be true.
    [[nodiscard]] bool load_Story_Data(const form_values& playerData);
    /// True when a profile reply carries the right check value.
    [[nodiscard]] bool check_Sum(const form_values& responseData) const;
    /// Fills the story being played from the service's reply, whole or not at all, like the list.
    [[nodiscard]] bool load_Story_Profile_Data(const form_values& playerData);

protected:
    _obj& myParent;
    std::array<std::unique_ptr<profile_story>, 3> List_Story_profiles;
};
