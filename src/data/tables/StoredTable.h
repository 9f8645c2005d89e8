#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct RecordInfo;

// The compact form of a table, {"data":[{"K":id,"V1":..,"V2":..},..]}: the columns are numbered, and an empty cell may be left out.
namespace StoredTable
{
// Reads each row into `row` and calls `next`, which must take the row and reset it. Throws, naming row and column, if the text is malformed
// or a cell has the wrong type.
void Read(std::string_view json, const RecordInfo &record, void *row, const std::function<void()> &next);
std::string Write(const RecordInfo &record, const std::vector<std::shared_ptr<void>> &rows);
}
