#pragma once
#include "data/config/ConfigManager.h"
#include "data/tables/RandomPlayerName.h"
#include "engine/base/Random.h"

// The names for simulated rivals in a random order. Empty if the table cannot be read.
inline std::vector<std::string> ShuffledRivalNames(Random &random)
{
    std::vector<std::string> names;
    for(const auto &[id, row] : GameEntry::ConfigManager().randomPlayerNameDic.OrEmpty())
        names.push_back(row.nameEnglish);
    random.Shuffle(names);
    return names;
}
