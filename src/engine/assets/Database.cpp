/*
 * Runs SQL on one SQLite connection and turns its results into plain C++ values. Run prepares a
 * statement the first time it sees an SQL text and reuses it afterwards: it binds the values,
 * steps through the rows, copies them out and resets the statement. Errors go through Fail, which
 * marks those that mean a corrupt file, so that a caller can move the file away with PutAside and
 * start again.
 */
#include "engine/assets/Database.h"
#include <fcntl.h>
#include <filesystem>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

// SQLite refuses to close a connection that still has statements. The statements are declared
// after the connection in Database, so they are destroyed first.
void Database::Closer::operator()(sqlite3 *connection) const { sqlite3_close(connection); }
void Database::Closer::operator()(sqlite3_stmt *statement) const { sqlite3_finalize(statement); }

Database::Database(const std::string &file) : file(file)
{
    // SQLite gives its journal files the access rights of the database file. An existing file is never opened here: closing it would drop
    // the locks of this process's other connections, and another program could then delete their log.
    if(const int made = file.empty() ? -1 : open(file.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600); made >= 0)
        close(made);
    else if(!file.empty())
        chmod(file.c_str(), 0600);
    sqlite3 *opened = nullptr;
    const int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    const int result = sqlite3_open_v2(file.empty() ? ":memory:" : file.c_str(), &opened, flags, nullptr);
    // Stored before the check, because Fail reads the message from it and even a connection that
    // failed to open must be closed.
    connection.reset(opened);
    if(result != SQLITE_OK)
        Fail();
    sqlite3_busy_timeout(opened, 2000);
}

void Database::Fail() const
{
    Error error(file + ": " + sqlite3_errmsg(connection.get()));
    const int code = sqlite3_errcode(connection.get());
    error.damaged = code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
    throw error;
}

static Database::Value ReadColumn(sqlite3_stmt *statement, int column)
{
    switch(sqlite3_column_type(statement, column))
    {
    case SQLITE_INTEGER:
        return static_cast<long long>(sqlite3_column_int64(statement, column));
    case SQLITE_FLOAT:
        return sqlite3_column_double(statement, column);
    case SQLITE_NULL:
        return nullptr;
    default:
        // Covers text and blobs, which both become strings. The pointer is null for an empty
        // value, and the separate length keeps zero bytes inside.
        const auto *text = static_cast<const char *>(sqlite3_column_blob(statement, column));
        return std::string(text ? text : "", sqlite3_column_bytes(statement, column));
    }
}

std::vector<Database::Row> Database::Run(std::string_view sql, const Row &values)
{
    auto known = statements.find(sql);
    if(known == statements.end())
    {
        sqlite3_stmt *made = nullptr;
        if(sqlite3_prepare_v2(connection.get(), sql.data(), int(sql.size()), &made, nullptr) != SQLITE_OK)
            Fail();
        known = statements.emplace(sql, made).first;
    }
    sqlite3_stmt *statement = known->second.get();
    // Resets the statement on every way out, exceptions included, so that it holds no lock and can
    // run again.
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> finished(statement, sqlite3_reset);

    int place = 0;
    // Places count from 1. Text is bound without a copy, which works because the values outlive
    // all steps of this call.
    for(const Value &value : values)
    {
        ++place;
        if(const auto *number = std::get_if<long long>(&value))
            sqlite3_bind_int64(statement, place, *number);
        else if(const auto *real = std::get_if<double>(&value))
            sqlite3_bind_double(statement, place, *real);
        else if(const auto *text = std::get_if<std::string>(&value))
            sqlite3_bind_text(statement, place, text->data(), int(text->size()), SQLITE_STATIC);
        else
            sqlite3_bind_null(statement, place);
    }

    std::vector<Row> rows;
    int state;
    while((state = sqlite3_step(statement)) == SQLITE_ROW)
    {
        Row &row = rows.emplace_back();
        for(int column = 0; column < sqlite3_column_count(statement); ++column)
            row.push_back(ReadColumn(statement, column));
    }
    if(state != SQLITE_DONE)
        Fail();
    return rows;
}

void Database::CheckIntegrity()
{
    const auto result = std::get<std::string>(Run("PRAGMA integrity_check(1)")[0][0]);
    if(result == "ok")
        return;
    // The check reports damage as an ordinary row, not as an error code, so Fail would not
    // recognise it.
    Error error(file + ": " + result);
    error.damaged = true;
    throw error;
}

std::string PutAside(const std::string &file)
{
    std::string aside = file + ".damaged";
    // Tries "x.damaged", then "x.damaged2", "x.damaged3" and so on.
    for(int i = 2; std::filesystem::exists(aside); ++i)
        aside = file + ".damaged" + std::to_string(i);
    std::filesystem::rename(file, aside);
    std::error_code missing;
    // The log can hold changes that the main file lacks, so it moves along under the matching
    // name.
    std::filesystem::rename(file + "-wal", aside + "-wal", missing);
    std::filesystem::remove(file + "-shm", missing);
    return aside;
}

// IMMEDIATE takes the write lock now, so a wait for another writer happens here and not halfway
// through.
Database::Transaction::Transaction(Database &database) : database(database) { database.Run("BEGIN IMMEDIATE"); }

Database::Transaction::~Transaction()
{
    // Run could throw, which a destructor must not do, so the result is ignored here.
    if(open)
        sqlite3_exec(database.connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit()
{
    database.Run("COMMIT");
    // Reached only if COMMIT succeeded; otherwise the destructor rolls back.
    open = false;
}
