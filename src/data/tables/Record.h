/*
 * Describes row types at run time, so that code without templates can read, write and copy their
 * fields. InfoOf runs a row's Columns once and keeps the name, type and offset of each field in a
 * RecordInfo. ColumnInfo then finds a field in an untyped row by its offset, and Visit gives it
 * its type back. CopyInfoUtility and CloneAs build on this to copy between row types that share
 * column names.
 */
#pragma once
#include <cstddef>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

// Reflection for table rows. A row type lists its fields once, in the order of the table's columns:
//
//   static void Columns(auto &&column) { column("id", &PropInfo::id); column("icon", &PropInfo::icon); }

enum class CellType
{
    Int,
    Float,
    Bool,
    Text,
    // Lists start here. The table reader compares types with Ints to tell lists from single
    // values, so new single types belong above this line and new list types below.
    Ints,
    Longs,
    Floats,
    Texts
};

struct ColumnInfo
{
    // Only the pointer is kept, so the name must live as long as the RecordInfo; string literals
    // do.
    const char *name;
    CellType type;
    std::size_t offset; // of the field in the record

    // The cast is unchecked: Value must be the C++ type that belongs to this column's type.
    template <class Value> Value &In(void *record) const { return *reinterpret_cast<Value *>(static_cast<char *>(record) + offset); }
    template <class Value> const Value &In(const void *record) const
    {
        return *reinterpret_cast<const Value *>(static_cast<const char *>(record) + offset);
    }

    // Calls `visit` with the field in its own type.
    void Visit(const void *record, auto visit) const
    {
        // The type is known only at run time, so `visit` is compiled for all eight types and must
        // accept each of them.
        switch(type)
        {
        case CellType::Int:
            return visit(In<int>(record));
        case CellType::Float:
            return visit(In<float>(record));
        case CellType::Bool:
            return visit(In<bool>(record));
        case CellType::Text:
            return visit(In<std::string>(record));
        case CellType::Ints:
            return visit(In<std::vector<int>>(record));
        case CellType::Longs:
            return visit(In<std::vector<long long>>(record));
        case CellType::Floats:
            return visit(In<std::vector<float>>(record));
        case CellType::Texts:
            return visit(In<std::vector<std::string>>(record));
        }
    }
};

struct RecordInfo
{
    std::vector<ColumnInfo> columns;
    // Makes a row with its defaults; the pointer to void still destroys it as the type it was made
    // with.
    std::shared_ptr<void> (*create)();
};

template <class Value> constexpr CellType CellTypeOf()
{
    if constexpr(std::is_same_v<Value, int>)
        return CellType::Int;
    else if constexpr(std::is_same_v<Value, float>)
        return CellType::Float;
    else if constexpr(std::is_same_v<Value, bool>)
        return CellType::Bool;
    else if constexpr(std::is_same_v<Value, std::string>)
        return CellType::Text;
    else if constexpr(std::is_same_v<Value, std::vector<int>>)
        return CellType::Ints;
    else if constexpr(std::is_same_v<Value, std::vector<long long>>)
        return CellType::Longs;
    else if constexpr(std::is_same_v<Value, std::vector<float>>)
        return CellType::Floats;
    else
    {
        static_assert(std::is_same_v<Value, std::vector<std::string>>, "no column can hold this");
        return CellType::Texts;
    }
}

template <class Row> const RecordInfo &InfoOf()
{
    // Built at the first call and shared by later ones, so references and pointers to its columns
    // stay valid.
    static const RecordInfo info = [] {
        RecordInfo record{{}, [] { return std::shared_ptr<void>(std::make_shared<Row>()); }};
        const Row sample;
        // Owner can be a base of Row: GameInfo inherits Columns from LevelInfo, and
        // `sample.*field` still gives the offset within a GameInfo.
        Row::Columns([&]<class Value, class Owner>(const char *name, Value Owner::*field) {
            const auto offset = reinterpret_cast<const char *>(&(sample.*field)) - reinterpret_cast<const char *>(&sample);
            record.columns.push_back({name, CellTypeOf<Value>(), std::size_t(offset)});
        });
        return record;
    }();
    return info;
}

void CopySameNames(const RecordInfo &from, const void *source, const RecordInfo &to, void *target);

// Copies all columns that both row types have from `source` into `target`.
template <class To, class From> To &CopyInfoUtility(To &target, const From &source)
{
    CopySameNames(InfoOf<From>(), &source, InfoOf<To>(), &target);
    return target;
}

// The same into a new row.
template <class To, class From> To CloneAs(const From &row)
{
    To result;
    CopyInfoUtility(result, row);
    return result;
}
