#pragma once
#include "data/tables/Csv.h"
#include "engine/assets/Bundle.h"
#include "packer/ui/Source.h"

// The rows of a CSV file, which messages call `shown`. Throws a Mistake with all that is wrong in it.
template <class Row> std::vector<Row> ReadTable(const std::string &file, const std::string &shown)
{
    Bytes text;
    if(!ReadFile(file, text))
        throw Mistake(shown + ": cannot be read");
    std::vector<std::string> findings;
    std::vector<Row> rows = Csv::Read<Row>(shown, {reinterpret_cast<const char *>(text.data()), text.size()}, findings);
    std::string all;
    for(const std::string &finding : findings)
        all += (all.empty() ? "" : "\n") + finding;
    if(!all.empty())
        throw Mistake(all);
    return rows;
}
