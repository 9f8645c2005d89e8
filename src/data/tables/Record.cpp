/*
 * Copies fields between two row types by column name; target fields without a namesake keep their
 * values.
 */
#include "data/tables/Record.h"
#include <cassert>
#include <string_view>

void CopySameNames(const RecordInfo &from, const void *source, const RecordInfo &to, void *target)
{
    for(const ColumnInfo &column : to.columns)
        for(const ColumnInfo &other : from.columns)
            if(std::string_view(column.name) == other.name)
            {
                // The value has the type of the source column, and In casts the target field to it
                // unchecked, so both must agree.
                assert(column.type == other.type);
                other.Visit(source, [&]<class Value>(const Value &value) { column.In<Value>(target) = value; });
            }
}
