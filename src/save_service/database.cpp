/*
 * Wraps an SQLite connection with cached statements, nested transactions, control over the
 * write-ahead file and undo by changesets. Questions go through prepare, bind and rows, and a
 * failing result becomes a database_fault with a cause. A transaction shares the flag hasLeftovers
 * with its database: a rollback that fails sets it, and every commit is then refused until the
 * outer transaction is gone. Commits of a writing connection lead through the hook to tidy_Up,
 * which decides how hard to press for moving pages into the main file.
 */
#include "save_service/database.h"

#include <cerrno>
#include <memory>

// The recorder of changes is an extension that the header only declares when asked.
#define SQLITE_ENABLE_SESSION
#define SQLITE_ENABLE_PREUPDATE_HOOK
#include <sqlite3.h>

namespace {

constexpr int patience = 5000; // ms

} // namespace

std::string find_Cause(int error) {
    switch (error) {
    case ENOSPC:
    case EDQUOT:
        return "full";
    case EACCES:
    case EPERM:
    case EROFS:
    case ENOTDIR:
        return "closed";
    default:
        return {};
    }
}

database::database(const std::filesystem::path& file, access how) {
    const int flags = how == access::reading ? SQLITE_OPEN_READONLY : SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE;
    try {
        if (sqlite3_open_v2(file.c_str(), &handle, flags, nullptr) != SQLITE_OK)
            fail(file.string() + ": ");
        sqlite3_busy_timeout(handle, patience);
        // It opens what it may not write all the same, and would say so when the first player saves.
        if (how == access::writing && sqlite3_db_readonly(handle, "main") == 1)
            throw database_fault(file.string() + " cannot be written", "closed");
        // There is one that reads for each thread; together they must not fill the memory.
        run_Script(how == access::reading
                       ? "PRAGMA cache_size = -500"
                       : "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA foreign_keys = ON; "
                         "PRAGMA journal_size_limit = " +
                             std::to_string(usualPages * 4000));
        if (how == access::writing) {
            // In place of what the library does by itself after so many pages.
            const auto hook = [](void* self, sqlite3*, const char*, int pages) {
                static_cast<database*>(self)->tidy_Up(pages);
                // Any other result would reach whoever commits as an error, though the commit has
                // already happened.
                return SQLITE_OK;
            };
            sqlite3_wal_hook(handle, +hook, this);
        }
    } catch (...) {
        // No destructor runs for a constructor that throws, and SQLite usually gives out a handle
        // even when opening fails, so it is closed here.
        sqlite3_close(handle);
        throw;
    }
}

database::~database() {
    // Statements go first: sqlite3_close refuses to close a connection that still has some.
    for (const auto& [sql, statement] : prepared)
        sqlite3_finalize(statement);
    sqlite3_close(handle);
}

void database::tidy_Up(int pages) {
    constexpr int some = 1000;
    if (pages < some)
        return;
    if (pages < mostPages) {
        sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
        return;
    }
    // One second instead of five, as this wait happens inside somebody's commit.
    sqlite3_busy_timeout(handle, patience / 5);
    const int result = sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_RESTART, nullptr, nullptr);
    sqlite3_busy_timeout(handle, patience);
    // Somebody may read for very long, and everybody who saves has waited.
    mostPages = result == SQLITE_OK ? usualPages : 2 * pages;
}

void database::need_Room() const {
    constexpr std::uintmax_t usual = usualPages * 5000; // bytes, with some to spare
    std::error_code none;
    const std::filesystem::path file = get_File();
    const std::uintmax_t beside = std::filesystem::file_size(file.string() + "-wal", none);
    // With 60 MB beside the file, 120 MB must be free. If the second file is missing nothing is
    // checked, and if the free space cannot be read it comes back as the largest number, which
    // passes.
    if (!none && beside > usual && std::filesystem::space(file, none).available < 2 * beside)
        throw database_fault("somebody has read the saves for too long", "full");
}

void database::give_Room_Back() {
    // With no patience the checkpoint gives up at once when somebody is in the way. Its result is
    // ignored, since a destructor calls this and must not throw.
    sqlite3_busy_timeout(handle, 0);
    sqlite3_wal_checkpoint_v2(handle, nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    sqlite3_busy_timeout(handle, patience);
}

void database::check(int result) const {
    if (result != SQLITE_OK && result != SQLITE_ROW && result != SQLITE_DONE)
        fail({});
}

void database::fail(const std::string& what) const {
    // The low byte is the basic kind of an extended code: 778, a failed write, becomes 10,
    // SQLITE_IOERR.
    const int kind = sqlite3_errcode(handle) & 0xFF;
    throw database_fault(what + sqlite3_errmsg(handle), kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB ? "damaged"
                                                        : kind == SQLITE_FULL                           ? "full"
                                                        : kind == SQLITE_READONLY                       ? "closed"
                                                        : kind == SQLITE_IOERR || kind == SQLITE_CANTOPEN
                                                            ? find_Cause(sqlite3_system_errno(handle))
                                                            : "");
}

sqlite3_stmt* database::prepare(const std::string& sql) {
    // A reference into the map, so the new statement is stored directly. If preparing fails it
    // stays null, and the next call tries again.
    sqlite3_stmt*& statement = prepared[sql];
    if (!statement)
        check(sqlite3_prepare_v3(handle, sql.c_str(), -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
    return statement;
}

void database::bind(sqlite3_stmt* statement, int place, std::int64_t value) {
    check(sqlite3_bind_int64(statement, place, value));
}

void database::bind(sqlite3_stmt* statement, int place, std::string_view value) {
    // SQLite takes its own copy, because the text may be gone before the statement is stepped.
    check(sqlite3_bind_text(statement, place, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT));
}

int database::count_Changes() const {
    return sqlite3_changes(handle);
}

int database::get_Last_ID() const {
    return static_cast<int>(sqlite3_last_insert_rowid(handle));
}

std::filesystem::path database::get_File() const {
    return sqlite3_db_filename(handle, "main");
}

bool database::is_In_Transaction() const {
    return sqlite3_get_autocommit(handle) == 0;
}

void database::run_Script(const std::string& sql) {
    check(sqlite3_exec(handle, sql.c_str(), nullptr, nullptr, nullptr));
}

database::rows::~rows() {
    // Makes the kept statement ready for its next use and ends its hold on the database. An error
    // repeated here was already thrown by next.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

bool database::rows::next() {
    const int result = sqlite3_step(statement);
    owner.check(result);
    return result == SQLITE_ROW;
}

std::int64_t database::rows::number(int column) const {
    return sqlite3_column_int64(statement, column);
}

std::string database::rows::text(int column) const {
    // The pointer is asked for before the length, as SQLite advises. It is null for NULL and for
    // an empty value, and both come back as an empty string.
    const void* bytes = sqlite3_column_blob(statement, column);
    return bytes ? std::string(static_cast<const char*>(bytes),
                               static_cast<std::size_t>(sqlite3_column_bytes(statement, column)))
                 : std::string();
}

transaction::transaction(database& in, kind which) : data(in), how(which) {
    // Without memory the last one may not have ended.
    if (how == kind::writing && data.is_In_Transaction())
        data.run_Script("ROLLBACK");
    // Leftovers matter only while the transaction that holds them is open; once none is, the mark
    // is dropped.
    data.hasLeftovers = data.hasLeftovers && data.is_In_Transaction();
    // IMMEDIATE takes the write lock at the start. A savepoint can stand inside another
    // transaction, or begins one itself when there is none.
    data.run(how == kind::writing ? "BEGIN IMMEDIATE" : "SAVEPOINT change");
}

transaction::~transaction() {
    if (!isOpen)
        return;
    take_Back();
    // The disk may be full of what was written beside the saves while somebody read for long.
    if (how == kind::writing)
        data.give_Room_Back();
}

bool transaction::take_Back() {
    isOpen = false;
    // Called directly rather than through run, which throws, because the destructor comes here
    // too. ROLLBACK TO leaves the savepoint standing, so RELEASE has to remove it.
    if (sqlite3_exec(data.get_Handle(), how == kind::writing ? "ROLLBACK" : "ROLLBACK TO change; RELEASE change",
                     nullptr, nullptr, nullptr) != SQLITE_OK)
        data.hasLeftovers = true;
    return !data.hasLeftovers;
}

void transaction::commit() {
    if (data.hasLeftovers)
        throw database_fault("what was refused cannot be taken back");
    if (how == kind::writing)
        data.need_Room();
    data.run(how == kind::writing ? "COMMIT" : "RELEASE change");
    // Reached only after success: if anything above throws, isOpen stays true and the destructor
    // takes the changes back.
    isOpen = false;
}

change_recorder::change_recorder(database& of) {
    if (sqlite3session_create(of.get_Handle(), "main", &session) != SQLITE_OK)
        throw database_fault("changes cannot be written down");
    // The widest first: SQLite 3.40 crashes when there is no memory for a wider one later.
    for (const char* table : {"critters", "stories", "items", "extra_values", "gifts"}) {
        if (sqlite3session_attach(session, table) != SQLITE_OK) {
            sqlite3session_delete(session);
            throw database_fault("changes cannot be written down");
        }
    }
}

change_recorder::~change_recorder() {
    // SQLite wants a session deleted before its connection is closed, so a recorder must not
    // outlive its database.
    sqlite3session_delete(session);
}

std::string change_recorder::get_Undo() const {
    const auto own = [](void* bytes) { return std::unique_ptr<void, void (*)(void*)>(bytes, sqlite3_free); };
    int size = 0;
    void* bytes = nullptr;
    int result = sqlite3session_changeset(session, &size, &bytes);
    const auto changes = own(bytes);
    int backSize = 0;
    void* back = nullptr;
    if (result == SQLITE_OK)
        result = sqlite3changeset_invert(size, changes.get(), &backSize, &back);
    const auto undo = own(back);
    if (result != SQLITE_OK)
        throw database_fault("changes cannot be written down");
    return {static_cast<const char*>(undo.get()), static_cast<std::size_t>(backSize)};
}

bool take_Back(database& in, const std::string& undo) {
    const auto settle = +[](void*, int conflict, sqlite3_changeset_iter*) -> int {
        // A row whose values have changed since is overwritten. Any other conflict, such as a
        // missing row, aborts; SQLite then undoes what it had applied, and the result SQLITE_ABORT
        // becomes false below instead of an exception.
        return conflict == SQLITE_CHANGESET_DATA ? SQLITE_CHANGESET_REPLACE : SQLITE_CHANGESET_ABORT;
    };
    const int result = sqlite3changeset_apply(in.get_Handle(), static_cast<int>(undo.size()),
                                              const_cast<char*>(undo.data()), nullptr, settle, nullptr);
    if (result != SQLITE_OK && result != SQLITE_ABORT)
        throw database_fault("changes cannot be taken back: " + std::string(sqlite3_errstr(result)),
                             result == SQLITE_FULL ? "full" : "");
    return result == SQLITE_OK;
}
