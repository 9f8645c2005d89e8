#include "data/tables/Record.h"
#include <cassert>
#include <string_view>

template <class Value> static void Copy(const ColumnInfo &from, const void *source, const ColumnInfo &to, void *target)
{
    to.In<Value>(target) = from.In<Value>(source);
}

void CopySameNames(const RecordInfo &from, const void *source, const RecordInfo &to, void *target)
{
    static constexpr decltype(&Copy<int>) copies[] = {
        Copy<int>,
        Copy<float>,
        Copy<bool>,
        Copy<std::string>,
        Copy<std::vector<int>>,
        Copy<std::vector<long long>>,
        Copy<std::vector<float>>,
        Copy<std::vector<std::string>>,
    };
    for(const ColumnInfo &column : to.columns)
        for(const ColumnInfo &other : from.columns)
            if(std::string_view(column.name) == other.name)
            {
                assert(column.type == other.type);
                copies[int(column.type)](other, source, column, target);
            }
}
