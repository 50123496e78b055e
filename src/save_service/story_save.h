#pragma once

#include "platform/web_form.h"
#include "records/profile_story.h"
#include "records/saved_critter.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

/// What a save request says has changed in a story, read and checked as a whole.
struct story_save {
    /// No account has room for more, so no place in a list lies behind it.
    static constexpr int mostCritters = 20000;

    struct critter_change {
        int saveID = 0;
        /// Told from the start: the service does not know it yet, or is to forget what it knows.
        bool isWhole = false;
        /// What is told of it. Of one that is known already these entries alone count.
        std::unique_ptr<profile_critter> who;
        std::vector<change_code> entries;
    };
    struct beginning {
        std::string name;
        int version;
        int gender;
    };

    /// The save that this one follows: its token, or for a new game what tells it from others.
    std::string base;
    /// Rises with every try of a game to save.
    int attempt = 0;
    std::optional<beginning> newGame;
    std::optional<int> money;
    /// Highest level attempted and completed.
    std::optional<std::pair<int, int>> progress;
    std::map<int, int> extraValues;
    std::map<int, int> items;
    std::vector<critter_change> critters;

    /// Reads the fields of a request. False with the reason for the player's game when anything in it cannot be true.
    [[nodiscard]] bool read(const form_values& request, std::string& reason);

private:
    bool read_Info(const form_values& info);
    bool read_Pairs(const std::string& block, std::map<int, int>& pairs);
    bool read_Critters(const std::string& block, const form_values& info);
};
