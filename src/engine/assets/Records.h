/*
 * Turns a structure into a flat run of bytes and back by visiting the members that Fields() lists,
 * in that order. Writer and Reader have matching overloads for plain values, texts, lists and
 * nested records, so a change to one needs the same change in the other. Texts and lists start
 * with a 32-bit count. Plain values are copied as they lie in memory, so byte order and padding
 * are the machine's.
 */
#pragma once
#include <concepts>
#include <cstdint>
#include <cstring>
#include <glm/fwd.hpp>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

// Converts structures to bytes and back, for packers and the game. A structure lists its members once, in Fields(); numbers, texts and
// lists need nothing. The bytes contain no types, so a format's version must be raised with every change.
namespace records
{
template <class T>
concept Record = requires(T &record)
{
    record.Fields();
};
template <class T> constexpr bool isVector = false;
template <int n, class T, glm::qualifier q> constexpr bool isVector<glm::vec<n, T, q>> = true;
// A structure with Fields() is excluded even if it could be copied whole, so that the overloads
// for Plain and Record never compete for it.
template <class T>
concept Plain = (std::is_trivially_copyable_v<T> || isVector<T>)&&!Record<T>;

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
    template <class T> void operator()(std::vector<T> &list)
    {
        std::uint32_t size = list.size();
        (*this)(size);
        if constexpr(Plain<T>)
            Raw(list.data(), size * sizeof(T));
        else
            for(T &item : list)
                (*this)(item);
    }
    void operator()(Record auto &record)
    {
        // The comma fold visits the fields from left to right, the order in which Reader fills
        // them.
        std::apply([this](auto &...field) { ((*this)(field), ...); }, record.Fields());
    }
};

struct Reader
{
    const unsigned char *at, *end;
    bool good = true;

    // Once good is false it stays false, so later reads do nothing and the result needs checking
    // only at the end.
    bool Has(std::size_t size) { return good = good && std::size_t(end - at) >= size; }
    void Raw(void *data, std::size_t size)
    {
        if(!size || !Has(size))
            return;
        std::memcpy(data, at, size);
        at += size;
    }
    void operator()(Plain auto &value) { Raw(&value, sizeof value); }
    void operator()(std::string &text)
    {
        std::uint32_t size = 0;
        (*this)(size);
        if(!Has(size))
            return;
        text.assign(reinterpret_cast<const char *>(at), size);
        at += size;
    }
    template <class T> void operator()(std::vector<T> &list)
    {
        std::uint32_t size = 0;
        (*this)(size);
        // Checked before resize, so a count that the remaining bytes cannot hold allocates
        // nothing. Five floats need 20 bytes; with 16 left, good becomes false and the list stays
        // as it was.
        if(!Has(Plain<T> ? size * sizeof(T) : size)) // any other item takes at least one byte
            return;
        list.resize(size);
        if constexpr(Plain<T>)
            Raw(list.data(), size * sizeof(T));
        else
            for(T &item : list)
                if(good)
                    (*this)(item);
    }
    void operator()(Record auto &record)
    {
        std::apply([this](auto &...field) { ((*this)(field), ...); }, record.Fields());
    }
};

template <class T> std::vector<unsigned char> Write(std::uint32_t version, T &record)
{
    Writer writer;
    writer(version);
    writer(record);
    return std::move(writer.out);
}

// Returns false if the bytes are damaged or were written by another version.
template <class T> bool Read(const std::vector<unsigned char> &bytes, std::uint32_t version, T &record)
{
    Reader reader{bytes.data(), bytes.data() + bytes.size()};
    std::uint32_t written = 0;
    reader(written);
    if(written != version)
        return false;
    reader(record);
    // Bytes left over count as damage too. After a failure the record may be partly filled.
    return reader.good && reader.at == reader.end;
}
}
