#pragma once

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

struct sqlite3;
struct sqlite3_stmt;

/// What a database could not do. The request that asked for it is answered with a failure and has changed nothing.
struct database_fault : std::runtime_error {
    explicit database_fault(const std::string& what, std::string why = {})
        : runtime_error(what), cause(std::move(why)) {}
    /// In a word what players can help with when the saves are their own: "full", "closed", "damaged" or "newer".
    std::string cause;
};

/// The same word for the number that the system gives to a fault; empty when nobody can help.
std::string find_Cause(int error);

/// An open SQLite file. Values reach it only through the places of prepared statements. One thread at a time.
class database {
public:
    enum class access { writing, reading };
    /// Opens the file, or makes it for writing. What is committed is on the disk when commit returns.
    explicit database(const std::filesystem::path& file, access how = access::writing);
    ~database();
    database(const database&) = delete;
    database& operator=(const database&) = delete;

    /// The answer of a question, read row by row; it must end before the same question is asked again.
    class rows {
    public:
        rows(database& of, sqlite3_stmt* asked) : owner(of), statement(asked) {}
        ~rows();
        rows(const rows&) = delete;
        rows& operator=(const rows&) = delete;

        bool next();
        std::int64_t number(int column) const;
        std::string text(int column) const;

    private:
        database& owner;
        sqlite3_stmt* statement;
    };

    /// `sql` has a ? for each value. It is prepared once and kept: what changes from call to call must be a value.
    template <class... values>
    rows ask(const std::string& sql, const values&... given) {
        sqlite3_stmt* statement = prepare(sql);
        int place = 0;
        (bind(statement, ++place, given), ...);
        return rows(*this, statement);
    }
    /// Returns how many rows it changed.
    template <class... values>
    int run(const std::string& sql, const values&... given) {
        ask(sql, given...).next();
        return count_Changes();
    }
    /// The id of the last row put in.
    int get_Last_ID() const;
    /// Several statements without values.
    void run_Script(const std::string& sql);

    /// Before a commit. What is written beside the file while somebody reads for long has to fit into it later, so that
    /// must not fill the disk.
    void need_Room() const;
    /// Moves into the file what is written beside it, as far as those who read allow. Waits for nobody.
    void give_Room_Back();

    std::filesystem::path get_File() const;
    bool is_In_Transaction() const;
    sqlite3* get_Handle() const { return handle; }

private:
    friend class transaction;
    sqlite3_stmt* prepare(const std::string& sql);
    void bind(sqlite3_stmt* statement, int place, std::int64_t value);
    void bind(sqlite3_stmt* statement, int place, int value) { bind(statement, place, std::int64_t{value}); }
    void bind(sqlite3_stmt* statement, int place, std::string_view value);
    void bind(sqlite3_stmt* statement, int place, const std::string& value) {
        bind(statement, place, std::string_view(value));
    }
    void bind(sqlite3_stmt* statement, int place, const char* value) {
        bind(statement, place, std::string_view(value));
    }
    int count_Changes() const;
    /// What is written stands in a second file first, which begins anew when nobody reads it. Where stories are loaded
    /// without a pause it would grow until the disk is full: so when it is long, saving waits for those who read.
    void tidy_Up(int pages);
    void check(int result) const;
    [[noreturn]] void fail(const std::string& what) const;

    sqlite3* handle = nullptr;
    /// Without memory, something that should have been taken back is still there: nothing of the whole transaction may
    /// be committed.
    bool hasLeftovers = false;
    /// How many pages that second file has at most, unless somebody reads for long: 40 MB.
    static constexpr int usualPages = 10000;
    int mostPages = usualPages;
    std::unordered_map<std::string, sqlite3_stmt*> prepared;
};

/// All or nothing: what is not committed by the end of its life never happened. One inside another is safe on the disk
/// when the outermost is.
class transaction {
public:
    enum class kind {
        any,
        /// For an outermost one that writes: it waits until other programs have written, and cannot fail for them
        /// later.
        writing,
    };
    explicit transaction(database& in, kind how = kind::any);
    ~transaction();
    transaction(const transaction&) = delete;
    transaction& operator=(const transaction&) = delete;
    void commit();
    /// False when this one alone cannot be taken back; the outermost must not be committed then. On a full or broken
    /// disk SQLite may have ended that already, and without memory it may have taken back nothing.
    bool take_Back();

private:
    database& data;
    const kind how;
    bool isOpen = true;
};

/// Writes down what changes in the tables of a story, so that it can be taken back later.
class change_recorder {
public:
    explicit change_recorder(database& of);
    ~change_recorder();
    change_recorder(const change_recorder&) = delete;
    change_recorder& operator=(const change_recorder&) = delete;

    /// What `take_Back` needs.
    std::string get_Undo() const;

private:
    struct sqlite3_session* session = nullptr;
};

/// Also what has changed since in the same values. False when a row is gone; nothing has then happened.
[[nodiscard]] bool take_Back(database& in, const std::string& undo);
