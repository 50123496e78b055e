#pragma once

#include "shell/game_obj.h"

#include <memory>
#include <string>

/// The player who is signed in, and what the whole game knows of the run: the options and how many levels there are.
class account {
public:
    /// `parent` hears when loaded data cannot be true.
    account(std::string email, std::string password, _obj& parent)
        : myEmail(std::move(email)), myPass(std::move(password)), myParent(parent) {}

    /// Replaced at every login.
    static inline std::unique_ptr<account> playerAccount;

    static inline int TOTAL_LEVELS = 0;
    static inline int TOTAL_CHAPTERS = 0;
    static inline int TOTAL_ACTIVE_TRAINING_LEVEL = 0;
    static inline int TOTAL_TRAINING_LEVELS_VIEWABLE = 0;
    static inline double MUSIC_VOLUME = 0.3;
    static inline double EFFECTS_VOLUME = 0.5;
    static inline bool SHOW_BATTLE_TEXT = true;

    std::string myEmail;
    /// Kept in memory only; it never goes into a log or a settings store.
    std::string myPass;
    std::string myId;

protected:
    _obj& myParent;
};
