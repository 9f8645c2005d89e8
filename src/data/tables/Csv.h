#pragma once
#include "data/tables/Record.h"
#include <string_view>

// Tables as people write them: a line of column names, then a line for each row. Lists have | between their entries.
namespace Csv
{
// A row that does not fit is left out and gets a line in `findings`: file, row, column, and what was expected there.
std::vector<std::shared_ptr<void>> Read(const std::string &file, std::string_view text, const RecordInfo &record,
                                        std::vector<std::string> &findings);

template <class Row> std::vector<Row> Read(const std::string &file, std::string_view text, std::vector<std::string> &findings)
{
    std::vector<Row> rows;
    for(const auto &row : Read(file, text, InfoOf<Row>(), findings))
        rows.push_back(std::move(*static_cast<Row *>(row.get())));
    return rows;
}
}
