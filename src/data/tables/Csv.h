#pragma once
#include "data/tables/Record.h"
#include <string_view>

// Reads the tables' source form: a header line with column names, then one line per row. List entries are separated by |.
namespace Csv
{
// An invalid row is skipped and reported in `findings` with file, line, row, column and the expected value. What spreadsheet programs add
// (a mark at the start, Windows line ends, empty rows) is no mistake.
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
