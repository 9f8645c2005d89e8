#pragma once
#include "engine/base/OrderedMap.h"
#include "engine/base/Text.h"
#include <memory>
#include <string>
#include <vector>

class ConfigTables;
struct RecordInfo;
[[noreturn]] void NoSuchRow(const std::string &table, const std::string &id);

// A table that is read when it is first asked for and then stays. Its rows are found by their id and walked in the order of the file:
//
//   config.levelInfoDic[12].gameTime                      the row must exist
//   config.levelInfoDic->Find(12)                         null when it does not
//   for(const auto &[id, row] : *config.levelInfoDic)
//
// Throws when there is no readable file. Whoever keeps a row may do so: it stays as it was when another table takes this one's place.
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

    Rows &Change() // for all who read it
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
    std::vector<Shared> earlier;
};
