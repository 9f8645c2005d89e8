#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include <algorithm>
#include <archive.h>
#include <archive_entry.h>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <locale.h>
#include <zstd.h>

static constexpr std::size_t scrambled = 256; // bytes at the front
static constexpr std::size_t largest = std::size_t(1) << 30;

static void Scramble(Bytes &bytes)
{
    for(std::size_t i = 0; i < std::min(scrambled, bytes.size()); ++i)
        bytes[i] = ~bytes[i];
}

namespace
{
// The archive library converts file names by the locale of the thread; the game itself has none.
class Utf8Names
{
public:
    Utf8Names() : locale(newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr)), before(uselocale(locale)) {}
    ~Utf8Names()
    {
        uselocale(before);
        if(locale)
            freelocale(locale);
    }

private:
    locale_t locale, before;
};
}

bool ReadFile(const std::string &path, Bytes &bytes)
{
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if(!file)
        return false;
    const std::streamoff size = file.tellg(); // a folder has none
    if(size < 0 || size > std::streamoff(1) << 40)
        return false;
    bytes.resize(size);
    file.seekg(0);
    file.read(reinterpret_cast<char *>(bytes.data()), size);
    return bool(file);
}

bool WriteFile(const std::string &path, const void *data, std::size_t size)
{
    const std::string fresh = path + ".new";
    std::error_code error;
    {
        std::ofstream file(fresh, std::ios::binary);
        file.write(static_cast<const char *>(data), size);
        file.close();
        if(!file)
        {
            std::filesystem::remove(fresh, error);
            return false;
        }
    }
    std::filesystem::rename(fresh, path, error);
    return !error;
}

static Bytes Squeeze(const Bytes &bytes)
{
    Bytes squeezed(ZSTD_compressBound(bytes.size()));
    squeezed.resize(ZSTD_compress(squeezed.data(), squeezed.size(), bytes.data(), bytes.size(), 9));
    return squeezed;
}

static bool Unsqueeze(Bytes &bytes)
{
    const unsigned long long size = ZSTD_getFrameContentSize(bytes.data(), bytes.size());
    if(size > largest) // so are its error codes
        return false;
    Bytes whole(size);
    if(ZSTD_decompress(whole.data(), size, bytes.data(), bytes.size()) != size)
        return false;
    bytes.swap(whole);
    return true;
}

// The library verifies an entry's CRC only when it is read past its end.
static bool ReadEntry(archive *reader, Bytes &bytes)
{
    char extra = 0;
    return archive_read_data(reader, bytes.data(), bytes.size()) == la_ssize_t(bytes.size()) && archive_read_data(reader, &extra, 1) == 0;
}

std::shared_ptr<const Bundle> Bundle::Load(const std::string &path)
{
    Bytes bytes;
    if(ReadFile(path, bytes))
        return Read(std::move(bytes), path);
    Log::Error("{0}: cannot be read", path);
    return nullptr;
}

std::shared_ptr<const Bundle> Bundle::Read(Bytes container, const std::string &name)
{
    const Utf8Names names;
    Scramble(container);
    const std::unique_ptr<archive, decltype(&archive_read_free)> reader(archive_read_new(), archive_read_free);
    archive_read_support_format_zip(reader.get());
    const auto bundle = std::make_shared<Bundle>();
    int state = archive_read_open_memory(reader.get(), container.data(), container.size());
    for(archive_entry *entry = nullptr; state == ARCHIVE_OK && (state = archive_read_next_header(reader.get(), &entry)) == ARCHIVE_OK;)
    {
        const char *file = archive_entry_pathname_utf8(entry);
        const la_int64_t size = archive_entry_size(entry);
        if(!file || size < 0 || std::size_t(size) > largest)
        {
            state = ARCHIVE_FATAL;
            break;
        }
        Bytes &bytes = bundle->files[file];
        bytes.resize(size);
        if(!ReadEntry(reader.get(), bytes) || !Unsqueeze(bytes))
            state = ARCHIVE_FATAL;
    }
    if(state == ARCHIVE_EOF)
        return bundle;
    const char *reason = archive_error_string(reader.get());
    Log::Error("{0}: not a bundle, or damaged: {1}", name, reason ? reason : "a file in it is incomplete");
    return nullptr;
}

Bytes Bundle::Pack(const std::map<std::string, Bytes> &files)
{
    const Utf8Names names;
    std::size_t room = 1 << 16;
    for(const auto &[name, bytes] : files)
        room += ZSTD_compressBound(bytes.size()) + name.size() * 2 + 512;
    Bytes container(room);
    std::size_t used = 0;

    archive *writer = archive_write_new();
    archive_write_set_format_zip(writer);
    archive_write_set_options(writer, "compression=store,hdrcharset=UTF-8");
    archive_write_open_memory(writer, container.data(), container.size(), &used);
    archive_entry *entry = archive_entry_new();
    for(const auto &[name, whole] : files)
    {
        const Bytes bytes = Squeeze(whole);
        archive_entry_clear(entry);
        archive_entry_set_pathname_utf8(entry, name.c_str());
        archive_entry_set_size(entry, bytes.size());
        archive_entry_set_filetype(entry, AE_IFREG);
        archive_entry_set_perm(entry, 0644);
        archive_write_header(writer, entry);
        archive_write_data(writer, bytes.data(), bytes.size());
    }
    archive_entry_free(entry);
    const bool good = archive_write_close(writer) == ARCHIVE_OK;
    archive_write_free(writer);
    if(!good)
        return {};
    container.resize(used);
    Scramble(container);
    return container;
}

const Bytes *Bundle::Find(std::string_view file) const
{
    const auto at = files.find(file);
    return at == files.end() ? nullptr : &at->second;
}
