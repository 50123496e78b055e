/*
 * Keeps accounts, stories and waiting gifts in an SQLite database and answers the game with texts
 * of named values. A load hands out the newest token of a story, and the next save names it as its
 * base. Before that save is written, open_Story takes back what was stored after the base, with
 * the undo that was recorded beside each state. Saves and deliveries of gifts therefore run under
 * a change_recorder and end with a new token. A method that returns before its commit is meant to
 * leave nothing behind.
 */
#include "save_service/story_store.h"

#include "platform/data_file.h"
#include "records/data_extracter.h"
#include "save_service/gifts.h"

#include <algorithm>
#include <vector>

#include <sodium.h>

namespace {

/// Letters of the name that a save gives to the state of its story. Each load adds some of its own, so that two games
/// that go on from the same save can be told apart.
constexpr int savedName = 32;
// A loaded game names a base of 32 + 16 = 48 letters; open_Story compares the first 32 with the
// tokens, is_Retold the whole.
constexpr int loadedName = 16;

// Each random byte becomes two hex digits, so `count` has to be even: an odd one would leave a
// zero character at the end. sodium_bin2hex also writes a closing zero, for which there is one
// letter more until pop_back.
std::string draw_Letters(int count) {
    std::string bytes(static_cast<std::size_t>(count) / 2, '\0');
    randombytes_buf(bytes.data(), bytes.size());
    std::string letters(static_cast<std::size_t>(count) + 1, '\0');
    sodium_bin2hex(letters.data(), letters.size(), reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    letters.pop_back();
    return letters;
}

} // namespace

// Blanks and control characters go wherever they stand. Where char is signed, bytes beyond ASCII
// are negative, and `c >= 0` keeps them. The length is measured after that, in bytes.
std::string read_Email(std::string text) {
    constexpr std::size_t longest = 254;
    // Copying and typing bring blanks along.
    std::erase_if(text, [](char c) { return c >= 0 && c <= ' '; });
    return text.size() > longest ? std::string() : to_Small(std::move(text));
}

// The address is compared as it comes, unlike in change_Password, which passes it through
// read_Email first. The device belongs to the first placeholder, although it is the second
// parameter.
doorkeeper::login story_store::find_Account(const std::string& email, const std::string& device) {
    auto found =
        data.ask("SELECT id, password, EXISTS (SELECT 1 FROM devices WHERE account = accounts.id AND name = ?) "
                 "FROM accounts WHERE email = ?",
                 device, email);
    return found.next() ? doorkeeper::login{static_cast<int>(found.number(0)), found.text(1), found.number(2) != 0}
                        : doorkeeper::login{};
}

void story_store::keep_Device(int account, const std::string& device) {
    constexpr int mostDevices = 20;
    data.run("INSERT OR REPLACE INTO devices (account, name) VALUES (?, ?)", account, device);
    // The subquery finds the 21st device counted from the newest, and it goes with all older ones.
    // With 20 or fewer it yields NULL, the comparison is not true, and nothing is deleted.
    data.run("DELETE FROM devices WHERE account = ?1 AND id <= (SELECT id FROM devices WHERE account = ?1 "
             "ORDER BY id DESC LIMIT 1 OFFSET ?2)",
             account, mostDevices);
}

int story_store::add_Account(const std::string& email, const std::string& hashedPassword) {
    // The last digit of the id decides which element is the player's own, for each of the nine by the same chance.
    // No id comes a second time: whatever was left behind under it would belong to a stranger.
    const int digit = static_cast<int>(randombytes_uniform(9));
    // The tens come from the highest id ever given and the last digit from the draw: after 47, a
    // digit of 3 makes (47 / 10 + 1) * 10 + 3 = 53. The first account gets an id from 10 to 18. A
    // conflict inserts no row, which the caller sees as 0.
    const int added = data.run("INSERT INTO accounts (id, email, password) "
                               "VALUES ((SELECT ifnull(max(seq), 0) / 10 + 1 FROM sqlite_sequence "
                               "WHERE name = 'accounts') * 10 + ?, ?, ?) "
                               "ON CONFLICT DO NOTHING",
                               digit, email, hashedPassword);
    return added ? data.get_Last_ID() : 0;
}

// Devices and password change in one transaction, so that the new password never stands beside the
// old devices. For an unknown address the subquery is NULL, no device goes, and the update counts
// no row.
bool story_store::change_Password(const std::string& player, const std::string& hashedPassword) {
    const std::string email = read_Email(player);
    transaction change(data, transaction::kind::writing);
    data.run("DELETE FROM devices WHERE account = (SELECT id FROM accounts WHERE email = ?)", email);
    const bool isKnown = data.run("UPDATE accounts SET password = ? WHERE email = ?", hashedPassword, email) == 1;
    change.commit();
    return isKnown;
}

// Callers take 0 for "no story", so a story's id must never be 0.
int story_store::find_Story(int account, int slot) {
    auto found = data.ask("SELECT id FROM stories WHERE account = ? AND slot = ?", account, slot);
    return found.next() ? static_cast<int>(found.number(0)) : 0;
}

reply story_store::list_Stories(int account) {
    auto stories = data.ask("SELECT slot, money, completed, attempted, name, version FROM stories "
                            "WHERE account = ? ORDER BY slot",
                            account);
    dataExtracter list;
    reply answer = reply::success();
    int count = 0;
    while (stories.next()) {
        ++count;
        const std::string slot = std::to_string(stories.number(0));
        list.data += convertIntToString(static_cast<int>(stories.number(0)));
        for (const int column : {1, 2, 3})
            list.create_Value_From_String(convertIntToString(static_cast<int>(stories.number(column))));
        // The keys carry the slot and not the running count: stories in slots 1 and 3 give
        // Nickname1 and Nickname3, with a count of 2.
        answer.add("Nickname" + slot, stories.text(4)).add("Version" + slot, stories.text(5));
    }
    // The count stands in front of the block but is known only when the rows have run out, so the
    // list is gathered apart.
    dataExtracter block(convertIntToString(count) + list.data);
    block.close_Block();
    return answer.add("extra", block.data);
}

namespace {

/// Puts the rows of an answer into a block of pairs.
std::string write_Pairs(database::rows pairs) {
    // Two items, 5 with quantity 3 and 9 with quantity 1, become the values 2, 5, 3, 9, 1. Without
    // rows the block holds the count 0 alone.
    dataExtracter list;
    int count = 0;
    for (; pairs.next(); ++count) {
        list.create_Value(static_cast<int>(pairs.number(0)));
        list.create_Value(static_cast<int>(pairs.number(1)));
    }
    dataExtracter block;
    block.create_Value(count);
    block.data += list.data;
    block.close_Block();
    return block.data;
}

} // namespace

// Two games loaded from the same state share the stored letters and differ in the added ones. Once
// one of them has saved, the other's base fits neither a token nor a row of `saves`, and its save
// is refused. The added letters are not stored here; they come back within the base.
reply story_store::load_Story(int account, int slot) {
    const int story = find_Story(account, slot);
    if (story == 0)
        return reply::failure("NotFound");
    std::string token;
    {
        auto state = data.ask("SELECT token FROM tokens WHERE story = ? ORDER BY id DESC LIMIT 1", story);
        // There is a row to read: save_Story commits a story only together with a token, and
        // deliver_Gifts only adds further ones.
        state.next();
        token = state.text(0) + draw_Letters(loadedName);
    }
    reply answer = reply::success();
    dataExtracter progress;
    {
        auto found = data.ask("SELECT completed, attempted, money FROM stories WHERE id = ?", story);
        found.next();
        progress.create_Value(static_cast<int>(found.number(0)));
        progress.create_Value(static_cast<int>(found.number(1)));
        progress.close_Block();
        answer.add("Money", static_cast<int>(found.number(2)));
    }
    dataExtracter records;
    int count = 0;
    {
        // The order of the columns is the order of the values in a record, so a change here
        // changes what the game reads. Critters in the same place follow by id.
        auto found = data.ask("SELECT num, experience, level, move1, move2, move3, move4, targeting, gender, id, pos, "
                              "shiny, item, tag, move_selected, ability_selected, nickname "
                              "FROM critters WHERE story = ? ORDER BY pos, id",
                              story);
        while (found.next()) {
            ++count;
            // These are places in the query above. The numbers before the tag go out in one loop,
            // in which experience and id alone get `true` as second argument. The zeros that
            // follow are the same for each critter and come from no column.
            constexpr int experience = 1, id = 9, tag = 13, nickname = 16;
            for (int column = 0; column < tag; ++column)
                records.create_Value(static_cast<int>(found.number(column)), column == experience || column == id);
            records.create_Value_From_String(found.text(tag));
            records.create_Value(0);
            records.create_Value(static_cast<int>(found.number(tag + 1)));
            records.create_Value(static_cast<int>(found.number(tag + 2)));
            records.create_Value(0);
            records.create_Value(0);
            // Nicknames travel outside the block, under the critter's place in this list counted
            // from 1: that of the third one is PN3. A critter without a nickname sends no key.
            if (!found.text(nickname).empty())
                answer.add("PN" + std::to_string(count), found.text(nickname));
        }
    }
    dataExtracter critters;
    critters.create_Value(count);
    critters.data += records.data;
    critters.close_Block();
    // The check sum covers the block of critters and the whole token, added letters included, both
    // in small letters. It can be made only when both are complete.
    answer.add("CS", token)
        .add("extra", progress.data)
        .add("extra2", write_Pairs(data.ask("SELECT stat, value FROM extra_values WHERE story = ?", story)))
        .add("extra3", critters.data)
        .add("extra4", write_Pairs(data.ask("SELECT num, quantity FROM items WHERE story = ? ORDER BY num", story)))
        .add("extra5", convertIntToString(create_Check_Sum(to_Small(critters.data + token))));
    return answer;
}

// With attempt 5 stored for this base, a try numbered 5 or 6 may replace it, while a late 4 finds
// no row. `undo` is written only when the answer is true.
bool story_store::is_Retold(int story, const story_save& save, std::string& undo) {
    auto last = data.ask("SELECT undo FROM saves WHERE story = ? AND base = ? AND attempt <= ?", story, save.base,
                         save.attempt);
    if (!last.next())
        return false;
    undo = last.text(0);
    return true;
}

// Finds out whether the save follows the present state, an earlier one, or none, and brings the
// story there. Nothing is taken back before that is settled: when `goesOn` is false, all_of does
// not run. A 0 makes save_Story leave without a commit, so steps already taken back are not kept.
int story_store::open_Story(int account, int slot, const story_save& save) {
    if (const int story = find_Story(account, slot)) {
        // What the game has not heard of, the newest first: gifts, and perhaps its own last save.
        std::vector<std::string> unheard;
        // Walks from the newest token to the one that the base begins with and gathers the undo of
        // those passed. After a delivery of gifts, a game loaded before it finds its token second,
        // and only the delivery is unheard. When no token fits, all of them have been gathered.
        const bool isNext = [&] {
            auto states = data.ask("SELECT undo, token = substr(?, 1, ?) FROM tokens WHERE story = ? ORDER BY id DESC",
                                   save.base, savedName, story);
            while (states.next()) {
                if (states.number(1) != 0)
                    return true;
                unheard.push_back(states.text(0));
            }
            return false;
        }();
        // A new game never follows a token; its repeated first save comes in through is_Retold.
        // The undo of the last save is appended behind those of the tokens, because it is the
        // oldest change and has to be taken back last.
        const bool goesOn = isNext ? !save.newGame : is_Retold(story, save, unheard.emplace_back());
        const auto take = [&](const std::string& undo) { return take_Back(data, undo); };
        return goesOn && std::ranges::all_of(unheard, take) ? story : 0;
    }
    // The first save of a story may arrive when that has been played on or deleted.
    if (!save.newGame || data.ask("SELECT 1 FROM beginnings WHERE account = ? AND name = ?", account, save.base).next())
        return 0;
    // The one before it moves behind the slots, where it is over for good.
    constexpr int mostOver = 20;
    // With beginnings in slots 1, 2 and 5, the one in slot 2 moves to max(3, 5) + 1 = 6. Its name
    // stays known, so a late first save of that game is still turned away.
    data.run("UPDATE beginnings SET slot = (SELECT max(3, max(slot)) + 1 FROM beginnings WHERE account = ?1) "
             "WHERE account = ?1 AND slot = ?2",
             account, slot);
    // With 24 as the highest slot, those up to 4 go and 5 to 24 stay, which are 20. Below that the
    // limit is 3 or less, and none goes.
    data.run("DELETE FROM beginnings WHERE account = ?1 AND slot > 3 "
             "AND slot <= (SELECT max(slot) FROM beginnings WHERE account = ?1) - ?2",
             account, mostOver);
    data.run("INSERT INTO beginnings (account, slot, name) VALUES (?, ?, ?)", account, slot, save.base);
    data.run("INSERT INTO stories (account, slot, name, version, gender) VALUES (?, ?, ?, ?, ?)", account, slot,
             save.newGame->name, save.newGame->version, save.newGame->gender);
    return data.get_Last_ID();
}

// When all three slots are taken, `wanted` comes back unchanged. open_Story then finds a story
// there that this new game does not follow, and the save fails instead of overwriting it.
int story_store::choose_Slot(int account, int wanted, const story_save& save) {
    // An earlier try may have arrived, and the game has not heard where.
    auto begun = data.ask("SELECT slot FROM stories JOIN saves ON story = stories.id WHERE account = ? AND base = ?",
                          account, save.base);
    if (begun.next())
        return static_cast<int>(begun.number(0));
    // The comparison is 0 for the wanted slot and 1 for the others, so the wanted one comes first
    // if it is free.
    auto free = data.ask("SELECT column1 FROM (VALUES (1), (2), (3)) "
                         "WHERE column1 NOT IN (SELECT slot FROM stories WHERE account = ?) ORDER BY column1 <> ?",
                         account, wanted);
    return free.next() ? static_cast<int>(free.number(0)) : wanted;
}

std::string story_store::save_Story(int account, int wanted, const story_save& save, const std::string& digest) {
    transaction change(data);
    const int slot = save.newGame ? choose_Slot(account, wanted, save) : wanted;
    if (const int story = find_Story(account, slot)) {
        // The very same request gets its stored answer again and changes nothing. Otherwise it
        // would count as retold, and new critters could come back under other ids than those
        // already answered.
        auto last = data.ask("SELECT reply FROM saves WHERE story = ? AND base = ? AND request = CAST(? AS BLOB)",
                             story, save.base, digest);
        if (last.next())
            return last.text(0);
    }
    const int story = open_Story(account, slot, save);
    if (story == 0)
        return reply::failure("NotFound").get_Text();

    // Starts only after open_Story, so that the undo leads back to the state of the base. Started
    // earlier, it would also cover what was taken back there, or the creation of a new story.
    const change_recorder recorder(data);
    if (save.money)
        data.run("UPDATE stories SET money = ? WHERE id = ?", *save.money, story);
    if (save.progress) {
        data.run("UPDATE stories SET attempted = ?, completed = ? WHERE id = ?", save.progress->first,
                 save.progress->second, story);
    }
    for (const auto& [stat, value] : save.extraValues)
        data.run("INSERT OR REPLACE INTO extra_values (story, stat, value) VALUES (?, ?, ?)", story, stat, value);
    // A quantity of zero or less removes the row, so a save leaves only items that the player has.
    for (const auto& [num, quantity] : save.items) {
        if (quantity > 0)
            data.run("INSERT OR REPLACE INTO items (story, num, quantity) VALUES (?, ?, ?)", story, num, quantity);
        else
            data.run("DELETE FROM items WHERE story = ? AND num = ?", story, num);
    }
    reply answer = reply::success();
    if (!store_Critters(story, save, answer))
        return reply::failure("refused").get_Text();
    // Measured after storing, so it judges the state that would result. A save that tells of no
    // critters is not held up by it.
    if (!save.critters.empty() && !has_Room(account))
        return reply::failure("full").add("Cause", "critters").get_Text();

    // The save now stands for all earlier states. A game that still names one of the old tokens
    // can go on only as a retold save.
    data.run("DELETE FROM tokens WHERE story = ?", story);
    const std::string token = draw_Letters(savedName);
    data.run("INSERT INTO tokens (story, token) VALUES (?, ?)", story, token);
    answer.add("CS", token);
    if (slot != wanted)
        answer.add("whichProfile", slot);
    // Comes last because the stored reply must be complete: the new token, the ids of new critters
    // and the slot are in it, and a repeated request gets exactly this text.
    data.run("INSERT OR REPLACE INTO saves (story, base, attempt, request, reply, undo) "
             "VALUES (?, ?, ?, CAST(? AS BLOB), ?, CAST(? AS BLOB))",
             story, save.base, save.attempt, digest, answer.get_Text(), recorder.get_Undo());
    change.commit();
    return answer.get_Text();
}

// Stops at the first critter that cannot be stored. What was written before that is left to the
// caller, who returns without a commit.
bool story_store::store_Critters(int story, const story_save& save, reply& answer) {
    for (const story_save::critter_change& told : save.critters) {
        if (told.isWhole) {
            if (!store_Whole(story, told.saveID, *told.who))
                return false;
            // The game knows a new critter only by its place, so for place 7 the answer carries
            // its id as PID7. The id has to be read before the next insert.
            if (told.saveID == 0)
                answer.add("PID" + std::to_string(told.who->pos), data.get_Last_ID());
        }
        for (const change_code code : told.entries) {
            if (!store_Entry(story, told.saveID, code, *told.who))
                return false;
        }
    }
    return true;
}

bool story_store::has_Room(int account) {
    // Enough for more than ten thousand critters, with their names as they travel.
    constexpr int most = 2 << 20;
    // Counts 100 for each critter and three for each byte of its nickname, since a byte can grow
    // to three characters in a form value. The cast makes length count bytes instead of
    // characters. Without nicknames 2097152 / 100 allows 20971 critters, with ten bytes each
    // 2097152 / 130 allows 16131.
    auto all = data.ask("SELECT sum(100 + 3 * length(CAST(nickname AS BLOB))) FROM critters "
                        "JOIN stories ON stories.id = story WHERE account = ?",
                        account);
    return all.next() && all.number(0) <= most;
}

// Normally takes the number after the highest ever used, so the id of a released critter does not
// return. Past INT32_MAX it would no longer fit an int, and ids are drawn at random until one is
// free.
int story_store::find_Free_ID() {
    {
        auto last = data.ask("SELECT seq FROM sqlite_sequence WHERE name = 'critters'");
        const std::int64_t next = last.next() ? last.number(0) + 1 : 1;
        if (next <= INT32_MAX)
            return static_cast<int>(next);
    }
    // One player who saves and releases without end can use up the count within a day. Most of it is free then.
    int id = 0;
    // The draw can yield 0, which stands for a critter without an id, so 0 is drawn again without
    // asking the database.
    while (id == 0 || data.ask("SELECT 1 FROM critters WHERE id = ?", id).next())
        id = static_cast<int>(randombytes_uniform(INT32_MAX));
    return id;
}

// A known critter is deleted and inserted again under its old id, so the game can go on using that
// id. The delete also asks for the story: an id that belongs elsewhere matches no row, and the
// insert is not reached.
bool story_store::store_Whole(int story, int saveID, const profile_critter& who) {
    if (saveID != 0 && data.run("DELETE FROM critters WHERE id = ? AND story = ?", saveID, story) == 0)
        return false;
    data.run("INSERT INTO critters (id, story, pos, num, shiny, gender, level, experience, move1, move2, move3, move4, "
             "move_selected, ability_selected, targeting, item, tag, nickname) "
             "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
             saveID != 0 ? saveID : find_Free_ID(), story, who.pos, who.num, who.shiny, who.gender, who.get_Level(true),
             who.experience, who.move1, who.move2, who.move3, who.move4, who.moveSelected, who.abilitySelected,
             who.targetingType, who.get_HeldItem(), who.myTag, who.nickname);
    return true;
}

bool story_store::store_Entry(int story, int saveID, change_code code, const profile_critter& who) {
    if (code == RELEASED)
        return data.run("DELETE FROM critters WHERE id = ? AND story = ?", saveID, story) == 1;
    // Goes through the whole table, since more than one entry may carry the code. An entry without
    // a column writes nothing, and a code without any column still counts as stored.
    for (const saved_value& one : saved_critter::get_Values()) {
        if (one.code != code || !one.column)
            continue;
        // A placeholder cannot stand for a column's name, so that comes from the program's own
        // table, while the values are bound.
        const std::string set = "UPDATE critters SET " + std::string(one.column) + " = ? WHERE id = ? AND story = ?";
        const int changed =
            one.text ? data.run(set, who.*one.text, saveID, story) : data.run(set, who.*one.number, saveID, story);
        if (changed != 1)
            return false;
    }
    return true;
}

// A story named Red with completed 3 and money 500 goes only if `seen` is Red/3/500 or empty. The
// answer depends on whether the slot is empty afterwards and not on the number of rows deleted.
reply story_store::delete_Story(int account, int slot, const std::string& seen) {
    data.run("DELETE FROM stories WHERE account = ? AND slot = ? "
             "AND ? IN ('', name || '/' || completed || '/' || money)",
             account, slot, seen);
    // One that is gone already may be told again by a game that never heard the answer.
    return find_Story(account, slot) == 0 ? reply::success() : reply::failure("changed");
}

// Without any saved story `story` stays 0, the list of critters is empty, and only the account's
// gifts count as had.
int story_store::draw_Item(int account) {
    // The gift will most likely come into the story that was played last.
    auto last = data.ask("SELECT story FROM tokens JOIN stories ON stories.id = story WHERE account = ? "
                         "ORDER BY tokens.id DESC LIMIT 1",
                         account);
    const int story = last.next() ? static_cast<int>(last.number(0)) : 0;
    std::vector<profile_critter> friends;
    // Everybody who saves waits meanwhile, so of thousands those in front have to be enough.
    auto critters = data.ask("SELECT DISTINCT num, gender, move1, move2, move3, move4 "
                             "FROM (SELECT * FROM critters WHERE story = ? ORDER BY pos LIMIT 1000)",
                             story);
    while (critters.next()) {
        profile_critter& who = friends.emplace_back();
        who.num = static_cast<int>(critters.number(0));
        who.gender = static_cast<int>(critters.number(1));
        // The moves are columns 2 to 5, so slot 1 reads column 2.
        for (int slot = 1; slot <= 4; ++slot)
            who.get_Move(slot) = static_cast<int>(critters.number(slot + 1));
    }
    // What the player has already: items in the story, items held by its critters, and gifts that
    // still wait. Without the last, two draws before a delivery would not know of each other.
    std::set<int> had;
    auto items = data.ask("SELECT num FROM items WHERE story = ?1 UNION SELECT item FROM critters WHERE story = ?1 "
                          "UNION SELECT item FROM gifts WHERE account = ?2",
                          story, account);
    while (items.next())
        had.insert(static_cast<int>(items.number(0)));
    return draw_Gift_Item(friends, had);
}

// The update tests and marks the period in one step: a second claim with the same number changes
// no row and gets CodeUsed. Any kind but "daily" is counted by the weekly column and stored with
// item 0, for its critter is drawn on delivery.
reply story_store::claim_Gift(int account, const std::string& kind, int period) {
    const bool isDaily = kind == "daily";
    transaction change(data);
    // A gift from the future was taken while the clock was wrong, and counts as none.
    const int claimed =
        isDaily ? data.run("UPDATE accounts SET daily = ?1 WHERE id = ?2 AND daily <> ?1", period, account)
                : data.run("UPDATE accounts SET weekly = ?1 WHERE id = ?2 AND weekly <> ?1", period, account);
    if (claimed == 0)
        return reply::failure("CodeUsed");
    const int item = isDaily ? draw_Item(account) : 0;
    data.run("INSERT INTO gifts (account, kind, item) VALUES (?, ?, ?)", account, kind, item);
    change.commit();
    return reply::success().add("Reason", kind + "Done").add("Item", item);
}

bool story_store::has_Gifts(int account) {
    return data.ask("SELECT 1 FROM gifts WHERE account = ?", account).next();
}

// Without a story in the slot the gifts go on waiting. Critters are stored before the recorder
// starts and items after it, so an older game's save takes back the items but keeps the critters.
void story_store::deliver_Gifts(int account, int slot) {
    transaction change(data);
    const int story = find_Story(account, slot);
    if (story == 0)
        return;
    std::vector<int> items;
    int friends = 0;
    {
        auto waiting = data.ask("SELECT kind, item FROM gifts WHERE account = ? ORDER BY id", account);
        while (waiting.next()) {
            if (waiting.text(0) == "daily")
                items.push_back(static_cast<int>(waiting.number(1)));
            else
                ++friends;
        }
    }
    for (; friends > 0; --friends) {
        // Asked anew for each gift, so that the second critter is drawn with the first already
        // counted.
        auto known = data.ask("SELECT completed, (SELECT count(*) FROM critters WHERE story = stories.id AND num = ?) "
                              "FROM stories WHERE id = ?",
                              firstFriend, story);
        known.next();
        const std::unique_ptr<profile_critter> who =
            draw_Gift_Critter(static_cast<int>(known.number(0)), static_cast<int>(known.number(1)));
        auto last = data.ask("SELECT ifnull(max(pos), -1) FROM critters WHERE story = ?", story);
        last.next();
        // Behind the party, so that its owner sees it at once. Of two in one place the younger one comes second.
        constexpr int lastOfParty = 5;
        // With the places 0 to 2 filled the new one gets 3, in a story without critters 0, and
        // behind a full party min(6, 5) = 5.
        who->pos = std::min(static_cast<int>(last.number(0)) + 1, lastOfParty);
        store_Whole(story, 0, *who);
    }
    data.run("DELETE FROM gifts WHERE account = ? AND kind <> 'daily'", account);

    // A game that was loaded before would write its own number over that of the items.
    const change_recorder recorder(data);
    // An item of 0 is drawn now. The gifts are still in their table and earlier items already in
    // the story, so each draw knows of the others.
    for (const int item : items) {
        data.run("INSERT INTO items (story, num, quantity) VALUES (?, ?, 1) "
                 "ON CONFLICT DO UPDATE SET quantity = quantity + 1",
                 story, item > 0 ? item : draw_Item(account));
    }
    // The daily gifts go only now, under the recorder, so that their removal belongs to the same
    // undo as the items they brought.
    data.run("DELETE FROM gifts WHERE account = ?", account);
    data.run("INSERT INTO tokens (story, token, undo) VALUES (?, ?, CAST(? AS BLOB))", story, draw_Letters(savedName),
             recorder.get_Undo());
    change.commit();
}
