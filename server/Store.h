/*
 * Lets handlers bind plain C++ values to a query and read its columns by type. Ask converts the
 * values, runs the statement and moves the complete result into a Rows, so a loop over it can run
 * other statements meanwhile. Number, LastId and Changes are built on Ask.
 */
#pragma once
#include "engine/assets/Database.h"

// The rows of a query: for(auto row = store.Ask("SELECT ..."); row.Next();) row.Text(0)
class Rows
{
public:
    explicit Rows(std::vector<Database::Row> rows) : rows(std::move(rows)) {}
    // Afterwards next is one past the current row, hence the next - 1 in the readers. Next must
    // have returned true before a column is read.
    bool Next() { return next++ < rows.size(); }
    long long Integer(std::size_t column) const { return Get<long long>(column); }
    std::string Text(std::size_t column) const { return Get<std::string>(column); }
    double Float(std::size_t column) const
    {
        // SQLite may deliver a number as an integer, which Get<double> alone would read as 0.
        const auto *whole = std::get_if<long long>(&rows[next - 1][column]);
        return whole ? double(*whole) : Get<double>(column);
    }

private:
    template <class T> T Get(std::size_t column) const
    {
        const T *value = std::get_if<T>(&rows[next - 1][column]);
        // Null or a value of another type reads as 0 or an empty text; nothing is converted.
        return value ? *value : T();
    }
    std::vector<Database::Row> rows;
    std::size_t next = 0;
};

// The server's database.
class Store : public Database
{
public:
    using Database::Database;

    template <class... V> Rows Ask(std::string_view sql, const V &...values) { return Rows(Run(sql, {ToValue(values)...})); }
    template <class... V> void Do(std::string_view sql, const V &...values) { Run(sql, {ToValue(values)...}); }
    template <class... V> long long Number(std::string_view sql, const V &...values) // the first column of the first row, or 0
    {
        Rows rows = Ask(sql, values...);
        return rows.Next() ? rows.Integer(0) : 0;
    }
    long long LastId() { return Number("SELECT last_insert_rowid()"); }
    long long Changes() { return Number("SELECT total_changes()"); } // number of rows changed since the start

private:
    template <class V> static Value ToValue(const V &value)
    {
        if constexpr(std::is_integral_v<V>)
            return static_cast<long long>(value);
        else if constexpr(std::is_floating_point_v<V>)
            return double(value);
        else
            return std::string(value);
    }
};
