#pragma once
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// An SQLite file that only its owner may read. Failures are exceptions that name the file. Values are always bound as parameters, never
// written into the SQL text.
class Database
{
public:
    using Value = std::variant<std::nullptr_t, long long, double, std::string>;
    using Row = std::vector<Value>;
    struct Error : std::runtime_error
    {
        using runtime_error::runtime_error;
        bool damaged = false; // the file's content is corrupt
    };

    explicit Database(const std::string &file); // created if it is missing; "" keeps the database in memory
    std::vector<Row> Run(std::string_view sql, const Row &values = {});
    void CheckIntegrity(); // throws an Error with `damaged` set if any page is corrupt

    // Everything that runs while one exists is committed together, or rolled back if it ends without Commit.
    class Transaction
    {
    public:
        explicit Transaction(Database &database);
        ~Transaction();
        Transaction(const Transaction &) = delete;
        void Commit();

    private:
        Database &database;
        bool open = true;
    };

private:
    struct Closer
    {
        void operator()(sqlite3 *connection) const;
        void operator()(sqlite3_stmt *statement) const;
    };
    [[noreturn]] void Fail() const;

    std::string file;
    std::unique_ptr<sqlite3, Closer> connection;
    std::map<std::string, std::unique_ptr<sqlite3_stmt, Closer>, std::less<>> statements; // prepared once
};

// Renames a damaged file, with its database log if it has one, to a free name "<file>.damaged<n>" and returns that name.
std::string PutAside(const std::string &file);
