#pragma once

#include "platform/web_form.h"
#include "save_service/database.h"
#include "save_service/doorkeeper.h"
#include "save_service/story_save.h"

#include <string>

/// What the service answers: a text of named values.
class reply {
public:
    static reply success() { return reply("Success"); }
    static reply failure(const std::string& reason) { return reply("Failure").add("Reason", reason); }

    reply& add(const std::string& key, const std::string& value) {
        text += "&" + key + "=" + write_Form_Value(value);
        return *this;
    }
    reply& add(const std::string& key, int value) { return add(key, std::to_string(value)); }
    const std::string& get_Text() const { return text; }

private:
    explicit reply(const std::string& result) : text("Result=" + result) {}

    std::string text;
};

/// The same e-mail address however it is written; empty when it cannot be one.
std::string read_Email(std::string text);

/// Accounts, stories and gifts in the database. Every operation that writes is one transaction, and none reaches more
/// than the account that it is given. One thread at a time.
class story_store {
public:
    explicit story_store(database& in) : data(in) {}

    /// All zero when there is none.
    doorkeeper::login find_Account(const std::string& email, const std::string& device);
    /// Its id, or 0 when there is one with that e-mail address.
    int add_Account(const std::string& email, const std::string& hashedPassword);

    /// The account knows this machine from now on, and forgets one that it has not seen for long.
    void keep_Device(int account, const std::string& device);

    /// False when there is no such account. It then knows no machine any more: one may be the thief's.
    [[nodiscard]] bool change_Password(const std::string& email, const std::string& hashedPassword);

    reply list_Stories(int account);
    bool has_Gifts(int account);
    /// Puts the gifts that wait for the account into a story.
    void deliver_Gifts(int account, int slot);
    /// Writes nothing: it works on a full disk, and beside everything else.
    reply load_Story(int account, int slot);
    /// Stores the whole save or nothing of it. `digest` tells one request from another. A new story goes to another
    /// slot when its own has been filled since the game saw it empty; the answer then names that one.
    std::string save_Story(int account, int slot, const story_save& save, const std::string& digest);
    /// `seen` is what the player's game shows of the story: it stays when another one has begun there since, or when it
    /// has been played on. Older games say nothing.
    reply delete_Story(int account, int slot, const std::string& seen);

    /// `period` counts the days or weeks of the service's clock.
    reply claim_Gift(int account, const std::string& kind, int period);

private:
    int find_Story(int account, int slot);
    /// Where the first save of a story belongs.
    int choose_Slot(int account, int wanted, const story_save& save);
    int draw_Item(int account);
    /// The story that the save may change, brought to the state that the save follows; 0 when there is none.
    int open_Story(int account, int slot, const story_save& save);
    /// The game never heard of its last save and tells the same changes again, with others that came after. That is
    /// false for an older try that got lost on the way for a while.
    bool is_Retold(int story, const story_save& save, std::string& undo);
    /// False when the save tells of a critter that the story does not have.
    bool store_Critters(int story, const story_save& save, reply& answer);
    /// False when the critters of an account take more room than any player needs.
    bool has_Room(int account);
    /// For a new critter.
    int find_Free_ID();
    bool store_Whole(int story, int saveID, const profile_critter& who);
    bool store_Entry(int story, int saveID, change_code code, const profile_critter& who);

    database& data;
};
