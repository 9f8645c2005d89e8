/*
 * Converts between JSON text and rows that a RecordInfo describes. Read passes the parser's events
 * to a Reader, which tracks the nesting by depth, picks a column at each key, stores values
 * through ColumnInfo::In and calls next when a row ends. Write goes the other way through
 * ColumnInfo::Visit. The first column is named K, the second V1, the third V2. All rows are read
 * into the same object, which Reader does not clear, so next must take the values out and reset
 * it.
 */
#include "data/tables/StoredTable.h"
#include "data/tables/Record.h"
#include "engine/base/Text.h"
#include <limits>
#include <nlohmann/json.hpp>
#include <stdexcept>

using nlohmann::json;

namespace
{
// Writes cells into the row's fields while the text is parsed. Unknown members are ignored.
class Reader final : public nlohmann::json_sax<json>
{
public:
    Reader(const RecordInfo &record, void *row, const std::function<void()> &next) : columns(record.columns), row(row), next(next) {}

    // A null cell leaves the field as it is, and a null in a list adds no element.
    bool null() override { return true; }
    bool boolean(bool value) override
    {
        if(const ColumnInfo *column = Cell())
            column->type == CellType::Bool ? void(column->In<bool>(row) = value) : Refuse("true or false");
        return true;
    }
    bool number_integer(number_integer_t value) override { return Number(value); }
    bool number_unsigned(number_unsigned_t value) override
    {
        // The parser reports whole numbers without a minus sign here. One beyond long long goes on
        // as a double: Float columns take it, and Whole refuses it for the others.
        return value <= std::uint64_t(std::numeric_limits<long long>::max()) ? Number((long long)value) : Number(double(value));
    }
    bool number_float(number_float_t value, const string_t &) override { return Number(value); }
    bool string(string_t &value) override
    {
        if(const ColumnInfo *column = Cell())
            switch(column->type)
            {
            case CellType::Text:
                // The parser no longer needs the text after this call, so it is moved instead of
                // copied.
                column->In<std::string>(row) = std::move(value);
                break;
            case CellType::Texts:
                column->In<std::vector<std::string>>(row).push_back(std::move(value));
                break;
            default:
                Refuse("a text");
            }
        return true;
    }
    bool binary(binary_t &) override { return true; }

    bool start_object(std::size_t) override
    {
        if(inData && cell && depth == inRow + listed)
            Refuse("an object");
        // Only the outermost object opens at depth 0, so a text like [] leaves isTable false.
        isTable |= depth++ == 0;
        return true;
    }
    bool end_object() override
    {
        if(depth-- == inRow && inData)
        {
            next();
            ++number;
        }
        return true;
    }
    bool start_array(std::size_t) override
    {
        // Only a list directly under "data" holds rows; lists under other names are skipped.
        if(depth == 1)
            inData = atData;
        if(inData && cell && depth == inRow + listed)
        {
            // Lists begin at Ints in CellType, so anything below it takes a single value. A list
            // within a list is refused too.
            if(listed || cell->type < CellType::Ints)
                Refuse("a list");
            listed = true;
        }
        ++depth;
        return true;
    }
    bool end_array() override
    {
        --depth;
        if(depth == inRow)
            listed = false;
        if(depth == 1)
            inData = false;
        return true;
    }
    bool key(string_t &name) override
    {
        if(depth == 1)
            atData = name == "data";
        else if(depth == inRow)
            cell = inData ? Find(name) : nullptr;
        return true;
    }
    bool parse_error(std::size_t place, const std::string &, const nlohmann::detail::exception &) override
    {
        throw std::runtime_error(Format("no JSON at character {0}, after {1} rows", place, number));
    }

private:
    // In {"data":[{"K":7,"V2":[5,6]}]} the 7 comes at depth 3 and the 5 at depth 4, which is why
    // the checks use inRow + listed.
    static constexpr int inRow = 3; // object, list, row

    const ColumnInfo *Find(const std::string &name) const
    {
        // With three columns, K is place 0 and V2 place 2, while V3 lies past the end and its cell
        // is ignored.
        const std::size_t place = name == "K"      ? 0
                                  : name[0] == 'V' ? ToInteger(std::string_view(name).substr(1), columns.size())
                                                   : columns.size();
        return place < columns.size() ? &columns[place] : nullptr;
    }
    const ColumnInfo *Cell() const
    {
        if(!inData || !cell || depth != inRow + listed)
            return nullptr;
        // A list column refuses a bare 5; the cell must be [5].
        if(!listed && cell->type >= CellType::Ints)
            Refuse("a single value");
        return cell;
    }
    template <class Value> bool Number(Value value)
    {
        if(const ColumnInfo *column = Cell())
            switch(column->type)
            {
            case CellType::Int:
                column->In<int>(row) = Whole<int>(value);
                break;
            case CellType::Ints:
                column->In<std::vector<int>>(row).push_back(Whole<int>(value));
                break;
            case CellType::Longs:
                column->In<std::vector<long long>>(row).push_back(Whole<long long>(value));
                break;
            case CellType::Float:
                column->In<float>(row) = float(value);
                break;
            case CellType::Floats:
                column->In<std::vector<float>>(row).push_back(float(value));
                break;
            default:
                Refuse("a number");
            }
        return true;
    }
    template <class To, class From> To Whole(From value) const
    {
        // Numbers with a decimal point are refused even if they are whole, such as 3.0. 3000000000
        // passes for Longs but not for Int, which ends at 2147483647.
        if(std::is_floating_point_v<From> || value < From(std::numeric_limits<To>::min()) || value > From(std::numeric_limits<To>::max()))
            Refuse("a number that is too large or not whole");
        return To(value);
    }
    [[noreturn]] void Refuse(const char *found) const
    {
        // `number` counts finished rows, so the row being read is one more, and the first is row
        // 1.
        throw std::runtime_error(Format("row {0}, column {1}: cannot hold {2}", number + 1, cell ? cell->name : "?", found));
    }

    // Both references must outlive the Reader; it lives only during one call of Read.
    const std::vector<ColumnInfo> &columns;
    void *row;
    const std::function<void()> &next;
    const ColumnInfo *cell = nullptr; // the column of the next value
    int depth = 0, number = 0;
    bool atData = false, inData = false, listed = false;

public:
    bool isTable = false;
};
}

void StoredTable::Read(std::string_view text, const RecordInfo &record, void *row, const std::function<void()> &next)
{
    // Tested first so that a blank text is reported as such and not as broken JSON.
    if(text.find_first_not_of(" \t\r\n") == std::string_view::npos)
        throw std::runtime_error("empty");
    Reader reader(record, row, next);
    // The result can be ignored: the handlers return true or throw, and parse_error throws. Rows
    // before a bad cell have already gone to next by then.
    json::sax_parse(text, &reader);
    if(!reader.isTable)
        throw std::runtime_error("no table");
}

std::string StoredTable::Write(const RecordInfo &record, const std::vector<std::shared_ptr<void>> &rows)
{
    // The ordered kind keeps the cells in column order, and the list is there even without rows:
    // {"data":[]}.
    nlohmann::ordered_json table = {{"data", json::array()}};
    for(const auto &source : rows)
    {
        auto &row = table["data"].emplace_back(nlohmann::ordered_json::object());
        for(std::size_t i = 0; i < record.columns.size(); ++i)
        {
            const std::string name = i ? "V" + std::to_string(i) : "K";
            record.columns[i].Visit(source.get(), [&]<class Value>(const Value &value) {
                // Zeros, false and empty values are left out: id 7, BundlesType 0 and BundleGroup
                // 5, 6 become {"K":7,"V2":[5,6]}. Reading restores them from the row's defaults,
                // so fields must default to zero, false or empty.
                if(value != Value())
                    row[name] = value;
            });
        }
    }
    // Throws if a text is not valid UTF-8.
    return table.dump();
}
