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
// Fills `row` with one row after the other; `next` takes it away and empties it. Throws a text that names row and column when the table
// is no such text or a cell does not fit its column.
void Read(std::string_view json, const RecordInfo &record, void *row, const std::function<void()> &next);
std::string Write(const RecordInfo &record, const std::vector<std::shared_ptr<void>> &rows);
}
