#include "engine/gui/Data.h"
#include <cstring>
#include <type_traits>

namespace gui
{
namespace
{
constexpr std::uint32_t version = 2;        // raise it with every change of the structures

template<class T> concept Plain = std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, Vec2> || std::is_same_v<T, Rect> || std::is_same_v<T, Color>;

struct Writer
{
    std::vector<unsigned char> out;

    void Raw(const void *data, std::size_t size)
    {
        const auto *bytes = static_cast<const unsigned char *>(data);
        out.insert(out.end(), bytes, bytes + size);
    }
    void operator()(Plain auto &value) { Raw(&value, sizeof value); }
    void operator()(std::string &text)
    {
        std::uint32_t size = text.size();
        (*this)(size);
        Raw(text.data(), size);
    }
    template<class T> void operator()(std::vector<T> &list)
    {
        std::uint32_t size = list.size();
        (*this)(size);
        for(T &item : list)
            (*this)(item);
    }
    template<class T> requires requires(T &t) { t.Fields(); } void operator()(T &record)
    {
        std::apply([this](auto &...field) { ((*this)(field), ...); }, record.Fields());
    }
};

struct Reader
{
    const unsigned char *at, *end;
    bool good = true;

    bool Has(std::size_t size) { return good = good && std::size_t(end - at) >= size; }
    void operator()(Plain auto &value)
    {
        if(!Has(sizeof value))
            return;
        std::memcpy(&value, at, sizeof value);
        at += sizeof value;
    }
    void operator()(std::string &text)
    {
        std::uint32_t size = 0;
        (*this)(size);
        if(!Has(size))
            return;
        text.assign(reinterpret_cast<const char *>(at), size);
        at += size;
    }
    template<class T> void operator()(std::vector<T> &list)
    {
        std::uint32_t size = 0;
        (*this)(size);
        if(!Has(size))      // an item takes a byte at least
            return;
        list.resize(size);
        for(T &item : list)
            if(good)
                (*this)(item);
    }
    template<class T> requires requires(T &t) { t.Fields(); } void operator()(T &record)
    {
        std::apply([this](auto &...field) { ((*this)(field), ...); }, record.Fields());
    }
};
}

std::vector<unsigned char> Write(PackageData &package)
{
    Writer writer;
    std::uint32_t mark = version;
    writer(mark);
    writer(package);
    return std::move(writer.out);
}

bool Read(const std::vector<unsigned char> &bytes, PackageData &package)
{
    Reader reader{bytes.data(), bytes.data() + bytes.size()};
    std::uint32_t mark = 0;
    reader(mark);
    if(mark != version)
        return false;
    reader(package);
    return reader.good && reader.at == reader.end;
}
}
