/*
 * Stores the world's records in one SQLite table, over one connection that keeps the file locked
 * for itself. Opening prepares the file and the table, after which rows() reads everything and
 * write() puts a batch into a single transaction. All commands go through Statement, which turns
 * each unexpected result into an exception that names the file.
 */
#include "server/database.h"

#include <filesystem>
#include <initializer_list>
#include <stdexcept>

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

namespace server {

namespace {

constexpr int patience = 1000; // milliseconds for a server that is just ending

[[noreturn]] void fail(const std::string& file, const std::string& why)
{
    throw std::runtime_error("the world in " + file + " can't be used: " + why);
}

// SQLite would let everybody read a new file.
void begin(const std::string& file)
{
    std::error_code ignored; // the file will tell
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    // An existing file keeps its content and its mode, as 0600 matters only when it is created;
    // SQLite takes an empty file for a new database. The handle is closed before SQLite opens the
    // file, because closing it later would drop the locks that this process holds on it.
    const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0)
        fail(file, "the folder can't be written");
    close(handle);
}

// Refers to the connection and the file's name without owning them, so it must not outlive the
// Database that made it.
class Statement {
public:
    Statement(sqlite3* ownConnection, const std::string& ownFile, const char* command)
        : connection(ownConnection)
        , file(ownFile)
        , statement(nullptr, sqlite3_finalize)
    {
        sqlite3_stmt* prepared = nullptr;
        check(sqlite3_prepare_v2(connection, command, -1, &prepared, nullptr), SQLITE_OK);
        statement.reset(prepared);
    }

    bool hasRow()
    {
        const int result = sqlite3_step(statement.get());
        // There are three outcomes: a row, the end, or an exception for anything else.
        return result == SQLITE_ROW || (check(result, SQLITE_DONE), false);
    }

    std::string text(int column)
    {
        // The bytes are copied, since SQLite's pointer lasts only until the next step. It is null
        // for an empty value, and the length is asked for so that a zero byte within the text
        // doesn't cut it.
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement.get(), column));
        return {bytes ? bytes : "", std::size_t(sqlite3_column_bytes(statement.get(), column))};
    }

    void runWith(std::initializer_list<std::string_view> values)
    {
        int place = 0;
        // SQLITE_STATIC means that SQLite makes no copy: the values have to live until the step
        // below is done. The reset then readies the statement for the next row.
        for (const std::string_view value : values)
            check(sqlite3_bind_text64(
                      statement.get(), ++place, value.data(), value.size(), SQLITE_STATIC, SQLITE_UTF8),
                SQLITE_OK);
        hasRow();
        sqlite3_reset(statement.get());
    }

private:
    void check(int result, int wanted)
    {
        if (result == SQLITE_BUSY)
            fail(file, "another game is using it");
        if (result != wanted)
            fail(file, sqlite3_errmsg(connection));
    }

    sqlite3* connection;
    const std::string& file;
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement;
};

}

Database::Database(const std::string& file)
    : name(file)
    , connection(nullptr, sqlite3_close)
{
    begin(file);
    sqlite3* opened = nullptr;
    const int result = sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
    // Owned before the result is looked at, because SQLite may hand out a connection even when
    // opening fails, and that one has to be closed, too.
    connection.reset(opened);
    if (result != SQLITE_OK)
        fail(file, sqlite3_errstr(result));
    // Has to come before the first command that needs a lock, or a server that is just ending
    // would make this one fail at once.
    sqlite3_busy_timeout(opened, patience);
    run("PRAGMA locking_mode = EXCLUSIVE"); // a second server would write an older world over this one
    run("PRAGMA journal_mode = WAL");       // one write to the disk for each deed
    run("CREATE TABLE IF NOT EXISTS records"
        " (owner TEXT NOT NULL, package TEXT NOT NULL, content TEXT NOT NULL, PRIMARY KEY (owner, package))");
}

void Database::run(const char* command) const
{
    Statement statement(connection.get(), name, command);
    while (statement.hasRow()) { }
}

std::vector<Database::Row> Database::rows() const
{
    std::vector<Row> rows;
    // An update leaves the rowid as it was, so a record keeps its place however often it changes.
    // One that was removed and is written again goes to the end.
    Statement all(connection.get(), name, "SELECT owner, package, content FROM records ORDER BY rowid");
    while (all.hasRow())
        rows.push_back({all.text(0), all.text(1), all.text(2)});
    return rows;
}

void Database::write(const std::vector<Row>& rows) const
{
    if (rows.empty())
        return;
    run("BEGIN IMMEDIATE");
    // Both statements live within the try block, so they are gone before a rollback begins.
    try {
        Statement put(connection.get(), name,
            "INSERT INTO records VALUES (?, ?, ?)"
            " ON CONFLICT (owner, package) DO UPDATE SET content = excluded.content");
        Statement remove(connection.get(), name, "DELETE FROM records WHERE owner = ? AND package = ?");
        for (const Row& row : rows)
            row.content.empty() ? remove.runWith({row.owner, row.package})
                                : put.runWith({row.owner, row.package, row.content});
        run("COMMIT");
    } catch (...) {
        // Without an open transaction ROLLBACK would itself fail, and its exception would hide the
        // one that tells the cause.
        if (!sqlite3_get_autocommit(connection.get())) // a full disk may have ended the transaction already
            run("ROLLBACK");
        throw;
    }
}

}
