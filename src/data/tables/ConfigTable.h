#pragma once
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include <memory>
#include <string>
#include <vector>

class ConfigTables;
struct RecordInfo;
[[noreturn]] void NoSuchRow(const std::string &table, const std::string &id);
void LogUnreadableTable(const std::string &table, const std::exception &error);

// A table that is loaded on first use and then cached. Rows are found by id and iterated in file order:
//
//   config.levelInfoDic[12].gameTime                      the row must exist
//   config.levelInfoDic->Find(12)                         null when it does not
//   for(const auto &[id, row] : *config.levelInfoDic)
//
// Throws if the file cannot be read. References to rows stay valid when a variant replaces the table.
template <class Row, class Key = int> class ConfigTable
{
public:
    using Rows = OrderedMap<Key, Row>;

    ConfigTable(ConfigTables &tables, const char *name, const char *suffix = "", ConfigTable *standsInFor = nullptr);
    ConfigTable(const ConfigTable &) = delete;

    const Rows &operator*() const { return *(rows ? rows : load(*this)); }
    const Rows *operator->() const { return &**this; }
    const Row &operator[](const Key &id) const
    {
        const Row *row = (*this)->Find(id);
        if(!row)
            NoSuchRow(name, ToText(id));
        return *row;
    }

    // For tables that the game can do without: if the file cannot be read, this logs once and returns no rows for the rest of the run.
    const Rows &OrEmpty() const
    {
        static const Rows none;
        try
        {
            return rows || !unreadable ? **this : none;
        }
        catch(const std::exception &error)
        {
            unreadable = true;
            LogUnreadableTable(name, error);
            return none;
        }
    }

    Rows &Change() // changes are visible to all readers
    {
        if(!rows)
            load(*this);
        return *rows;
    }
    void Replace(const ConfigTable &with)
    {
        auto copy = std::make_shared<Rows>(*with);
        earlier.push_back(rows);
        rows = std::move(copy);
    }

private:
    using Shared = std::shared_ptr<Rows>;

    ConfigTables &tables;
    const std::string name, file;
    ConfigTable *const base;
    const Shared &(*load)(const ConfigTable &);
    mutable Shared rows;
    mutable bool unreadable = false;
    std::vector<Shared> earlier;
};
