/*
 * Holds the layout of the database as a row of SQL scripts and brings a folder's saves up to the
 * newest one when they are opened. SQLite's user_version counts how many scripts a file has been
 * through, so it is also the index of the next one to run. A new file starts at 0 and goes through
 * all of them; an older one is copied first and then gets only what it lacks.
 */
#include "save_service/schema.h"

#include <array>

namespace {

// The place in this array is the version, so new steps go at the end, and those that files have
// already been through must keep their place and effect. A file of version 3 goes on with
// steps[3], which adds the item to gifts. Steps that rewrite rows must run just once: the one for
// species 382 turns abilities 0, 1, 2 into 1, 2, 0, and a second run would turn them again.
// Columns added later as NOT NULL carry a default, which SQLite demands for the rows already
// there.
constexpr std::array steps = {
    R"(
CREATE TABLE accounts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    email TEXT NOT NULL UNIQUE,
    password TEXT NOT NULL
) STRICT;

CREATE TABLE stories (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts,
    slot INTEGER NOT NULL,
    name TEXT NOT NULL,
    version INTEGER NOT NULL,
    gender INTEGER NOT NULL,
    money INTEGER NOT NULL DEFAULT 0,
    attempted INTEGER NOT NULL DEFAULT 0,
    completed INTEGER NOT NULL DEFAULT 0,
    UNIQUE (account, slot)
) STRICT;

CREATE TABLE critters (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    story INTEGER NOT NULL REFERENCES stories ON DELETE CASCADE,
    pos INTEGER NOT NULL,
    num INTEGER NOT NULL,
    shiny INTEGER NOT NULL,
    gender INTEGER NOT NULL,
    level INTEGER NOT NULL,
    experience INTEGER NOT NULL,
    move1 INTEGER NOT NULL,
    move2 INTEGER NOT NULL,
    move3 INTEGER NOT NULL,
    move4 INTEGER NOT NULL,
    move_selected INTEGER NOT NULL,
    ability_selected INTEGER NOT NULL,
    targeting INTEGER NOT NULL,
    item INTEGER NOT NULL,
    tag TEXT NOT NULL,
    nickname TEXT NOT NULL
) STRICT;
CREATE INDEX critters_of_story ON critters (story);

CREATE TABLE items (
    story INTEGER NOT NULL REFERENCES stories ON DELETE CASCADE,
    num INTEGER NOT NULL,
    quantity INTEGER NOT NULL,
    PRIMARY KEY (story, num)
) STRICT, WITHOUT ROWID;

CREATE TABLE extra_values (
    story INTEGER NOT NULL REFERENCES stories ON DELETE CASCADE,
    stat INTEGER NOT NULL,
    value INTEGER NOT NULL,
    PRIMARY KEY (story, stat)
) STRICT, WITHOUT ROWID;

-- The last save of a story: which save it followed, what it said, how it was answered, and how to take it back.
CREATE TABLE saves (
    story INTEGER PRIMARY KEY REFERENCES stories ON DELETE CASCADE,
    base TEXT NOT NULL,
    request BLOB NOT NULL,
    reply TEXT NOT NULL,
    undo BLOB NOT NULL
) STRICT;

-- The name of the present state of a story.
CREATE TABLE tokens (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    story INTEGER NOT NULL REFERENCES stories ON DELETE CASCADE,
    token TEXT NOT NULL
) STRICT;
CREATE INDEX tokens_of_story ON tokens (story);
)",
    R"(
-- When each gift was last given, counted in days and weeks, and what waits for the next load of a story.
ALTER TABLE accounts ADD COLUMN daily INTEGER NOT NULL DEFAULT 0;
ALTER TABLE accounts ADD COLUMN weekly INTEGER NOT NULL DEFAULT 0;
CREATE TABLE gifts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts,
    kind TEXT NOT NULL
) STRICT;
CREATE INDEX gifts_of_account ON gifts (account);
)",
    R"(
-- A game counts how often it has tried to save: an older try that arrives late is known by its number.
ALTER TABLE saves ADD COLUMN attempt INTEGER NOT NULL DEFAULT 0;

-- Machines on which a player has signed in, by the names that their games gave them.
CREATE TABLE devices (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    account INTEGER NOT NULL REFERENCES accounts,
    name TEXT NOT NULL,
    UNIQUE (account, name)
) STRICT;
)",
    R"(
-- The bag item of a daily gift, drawn when it is claimed so that its owner hears what it is; 0 in older ones.
ALTER TABLE gifts ADD COLUMN item INTEGER NOT NULL DEFAULT 0;
)",
    R"(
-- The last of the three abilities of species 382 has become the first: each keeps the one that it has.
UPDATE critters SET ability_selected = (ability_selected + 1) % 3 WHERE num = 382;
)",
    R"(
-- The two abilities of species 23 and 24 have changed places.
UPDATE critters SET ability_selected = 1 - ability_selected WHERE num IN (23, 24) AND ability_selected < 2;
)",
    R"(
-- Items that were given change the name of a story's state. A game that does not know it has not seen them: before its
-- next save they are taken back, and wait for another load.
ALTER TABLE tokens ADD COLUMN undo BLOB NOT NULL DEFAULT x'';
)",
    R"(
-- How the last story in each slot began, by which its first save is known when it arrives after the story is deleted.
-- Under higher numbers stand those that were deleted before another one began in their slot.
CREATE TABLE beginnings (
    account INTEGER NOT NULL REFERENCES accounts,
    slot INTEGER NOT NULL,
    name TEXT NOT NULL,
    PRIMARY KEY (account, slot)
) STRICT, WITHOUT ROWID;
)",
};

} // namespace

// The span points at a constant array, so it holds as long as the program runs.
std::span<const char* const> get_Schema_Steps() {
    return steps;
}

std::unique_ptr<database> open_Saves(const std::filesystem::path& folder) {
    auto saves = std::make_unique<database>(folder / "saves.db");
    // The answer lives only within this lambda, so that no statement is still being read when
    // VACUUM runs below.
    const auto version = [&] {
        auto answer = saves->ask("PRAGMA user_version");
        answer.next();
        return static_cast<std::size_t>(answer.number(0));
    }();
    // Checked before anything is written: steps that this program does not know cannot be taken
    // back by it.
    if (version > steps.size())
        throw database_fault("the saves were written by a newer version of this program", "newer");
    if (version == steps.size())
        return saves;
    // Version 0 has no earlier layout worth a copy.
    if (version > 0) {
        const auto copy = folder / ("saves-of-version-" + std::to_string(version) + ".db");
        // VACUUM INTO refuses a target that already holds something, such as the copy of an
        // upgrade that was broken off.
        std::filesystem::remove(copy);
        // Has to come before the transaction, for SQLite does not allow VACUUM within one.
        saves->run("VACUUM INTO ?", copy.string());
    }
    // All steps and the new version number take hold together at the commit. An exception on the
    // way skips it, so the number cannot run ahead of the tables.
    transaction change(*saves, transaction::kind::writing);
    // From version 6 this runs steps[6] and steps[7], and 8 is written as the new version.
    for (std::size_t step = version; step < steps.size(); ++step)
        saves->run_Script(steps[step]);
    saves->run_Script("PRAGMA user_version = " + std::to_string(steps.size()));
    change.commit();
    return saves;
}
