/*
 * Turns comma-separated text into records and collects a message for each mistake instead of
 * stopping at the first. Read refuses text that cannot be used at all, splits the rest into cells,
 * matches the header with the record's columns and then parses row by row. The parse functions
 * write straight into a fresh record, which is handed out only if its row brought no finding.
 * Columns are matched by name, so their order in the file is free.
 */
#include "data/tables/Csv.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>
#include <utility>

struct Cells : std::vector<std::string>
{
    // For a row with line breaks inside quotes, this is the line on which it starts.
    int line; // of the file, from 1
};

// Why nothing in the file can be read; empty if it can.
static std::string FindObstacle(std::string_view text)
{
    // U+FFFD is the usual replacement for bytes that cannot be decoded.
    if(const std::size_t at = ToCharacters(text).find(U'\xfffd'); at != std::u32string::npos)
        return "some letters are damaged or not in UTF-8; save it as \"CSV UTF-8\"";
    const std::string_view header = text.substr(0, text.find('\n'));
    // Applies only to a header without any comma: "id;Day" is refused, while the single column
    // "id" passes.
    for(const auto &[separator, name] : {std::pair{';', "semicolons"}, {'\t', "tabs"}})
        if(header.find(',') == header.npos && header.find(separator) != header.npos)
            return Format("the columns are separated by {0}; save it with commas between them", name);
    return {};
}

// Cells in quotes may hold commas, line breaks and doubled quotes.
static std::vector<Cells> ToCells(std::string_view text)
{
    std::vector<Cells> lines;
    bool quoted = false, fresh = true;
    int line = 1;
    for(std::size_t i = 0; i < text.size(); ++i)
    {
        // A row begins with its first character, not with the break before it, so a line break at
        // the end of the file adds no row.
        if(std::exchange(fresh, false))
            lines.push_back({{""}, line});
        std::string &cell = lines.back().back();
        const char c = text[i];
        line += c == '\n';
        // Has to be tested before the single quote. Inside quotes, "" adds one quote to the cell;
        // taken singly, the two would end and reopen the quoting and be lost.
        if(c == '"' && quoted && i + 1 < text.size() && text[i + 1] == '"')
            cell += text[++i];
        else if(c == '"')
            quoted = !quoted;
        else if(quoted)
            cell += c;
        else if(c == ',')
            lines.back().emplace_back();
        else if(c == '\n')
            fresh = true;
        else if(c != '\r')
            cell += c;
    }
    // Spreadsheet programs keep rows whose cells were emptied.
    std::erase_if(lines, [](const Cells &cells) { return std::ranges::all_of(cells, &std::string::empty); });
    return lines;
}

template <class Value> static bool Parse(const std::string &text, Value &value)
{
    if constexpr(std::is_same_v<Value, std::string>)
        value = text;
    else if constexpr(std::is_same_v<Value, bool>)
    {
        value = text == "1" || text == "true";
        return value || text == "0" || text == "false";
    }
    else
    {
        // The number has to fill the whole cell: for an int, "12" is accepted, but "12a", "3.5"
        // and a value out of range are not.
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return error == std::errc() && end == text.data() + text.size();
    }
    return true;
}

template <class Value> static bool ParseCell(const std::string &text, const ColumnInfo &column, void *row)
{
    // An empty cell is valid and leaves the record's default value.
    return text.empty() || Parse(text, column.In<Value>(row));
}

template <class Value> static bool ParseList(const std::string &text, const ColumnInfo &column, void *row)
{
    if(text.empty())
        return true;
    // "3|5" appends 3 and then 5. If a later entry fails, the earlier ones stay in the list, but
    // Read drops that row.
    for(const std::string &entry : Split(text, '|'))
    {
        Value value{};
        if(!Parse(entry, value))
            return false;
        column.In<std::vector<Value>>(row).push_back(std::move(value));
    }
    return true;
}

// The record's column for each cell of the header; null for an unknown one.
static std::vector<const ColumnInfo *> ToColumns(const std::string &file, const Cells &header, const RecordInfo &record,
                                                 std::vector<std::string> &findings)
{
    std::vector<const ColumnInfo *> columns;
    for(const std::string &name : header)
    {
        const auto column = std::find_if(record.columns.begin(), record.columns.end(), [&](const ColumnInfo &c) { return name == c.name; });
        if(column == record.columns.end())
            findings.push_back(Format("{0}: the record has no column {1}", file, name));
        // The null keeps the indexes of columns and cells equal, so that later cells do not shift.
        columns.push_back(column == record.columns.end() ? nullptr : &*column);
    }
    // Reports missing and repeated columns alike. These findings do not reject rows; a missing
    // column keeps its default.
    for(const ColumnInfo &column : record.columns)
        if(std::count(header.begin(), header.end(), column.name) != 1)
            findings.push_back(Format("{0}: the column {1} is expected once", file, column.name));
    return columns;
}

std::vector<std::shared_ptr<void>> Csv::Read(const std::string &file, std::string_view text, const RecordInfo &record,
                                             std::vector<std::string> &findings)
{
    // Indexed with the column's type, so the entries have to stay in the order of that
    // enumeration.
    static constexpr struct
    {
        const char *expected;
        bool (*parse)(const std::string &, const ColumnInfo &, void *);
    } types[] = {
        {"a whole number", ParseCell<int>},
        {"a number", ParseCell<float>},
        {"0 or 1", ParseCell<bool>},
        {"a text", ParseCell<std::string>},
        {"whole numbers with | between them", ParseList<int>},
        {"whole numbers with | between them", ParseList<long long>},
        {"numbers with | between them", ParseList<float>},
        {"texts with | between them", ParseList<std::string>},
    };
    // The mark takes three bytes in UTF-8. Left in, it would become part of the first column's
    // name.
    if(text.starts_with("\ufeff")) // spreadsheet programs write this mark
        text.remove_prefix(3);
    if(const std::string obstacle = FindObstacle(text); !obstacle.empty())
    {
        findings.push_back(file + ": " + obstacle);
        return {};
    }
    const std::vector<Cells> lines = ToCells(text);
    const std::vector<const ColumnInfo *> columns = ToColumns(file, lines.empty() ? Cells() : lines[0], record, findings);
    std::vector<std::shared_ptr<void>> rows;
    for(std::size_t line = 1; line < lines.size(); ++line)
    {
        const Cells &cells = lines[line];
        // A row is kept only if this count has not grown. Even with a wrong number of cells, the
        // cells that have a column are parsed, so all mistakes of a row are reported at once.
        const std::size_t before = findings.size();
        if(cells.size() != columns.size())
            findings.push_back(
                Format("{0}:{1}: row {2}: {3} cells are expected, {4} found", file, cells.line, cells[0], columns.size(), cells.size()));
        auto row = record.create();
        for(std::size_t i = 0; i < std::min(cells.size(), columns.size()); ++i)
            if(columns[i] && !types[int(columns[i]->type)].parse(cells[i], *columns[i], row.get()))
                findings.push_back(Format("{0}:{1}: row {2}: {3}: {4} is expected, not \"{5}\"", file, cells.line, cells[0],
                                          columns[i]->name, types[int(columns[i]->type)].expected, cells[i]));
        if(findings.size() == before)
            rows.push_back(std::move(row));
    }
    return rows;
}
