/*
 * Packs named texts into a tar.gz in memory and unpacks them under strict limits. Both directions
 * map a name to an entry with ".txt" behind it. The reader throws at the first unsuitable entry,
 * and since the map is returned only at the end, a caller does not see part of an archive.
 */
#include "net/protocol/UpdateArchive.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <archive.h>
#include <archive_entry.h>
#include <memory>
#include <stdexcept>

// The limits hold for unpacked sizes, which the length of the compressed input says little about.
static constexpr la_int64_t largestFile = 8 << 20, largestWhole = 64 << 20;
static constexpr std::size_t mostFiles = 10'000;

bool IsPlainFileName(const std::string &name)
{
    // An empty name or one of more than 100 characters fails, as does any separator or dot. The
    // suffix must therefore be cut off before this test.
    return !name.empty() && name.size() <= 100 && std::all_of(name.begin(), name.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' || c == '(' || c == ')';
    });
}

std::map<std::string, std::string> ReadUpdateArchive(const std::string &bytes)
{
    const std::unique_ptr<archive, decltype(&archive_read_free)> reader(archive_read_new(), archive_read_free);
    archive_read_support_format_tar(reader.get());
    archive_read_support_filter_gzip(reader.get());
    // Zero and above is success, including ARCHIVE_EOF, which ends the loop below. Warnings are
    // negative and throw like errors.
    const auto check = [&](la_ssize_t result) {
        if(result < ARCHIVE_OK)
            throw std::runtime_error(Format("damaged: {0}", archive_error_string(reader.get())));
        return result;
    };
    check(archive_read_open_memory(reader.get(), bytes.data(), bytes.size()));

    std::map<std::string, std::string> files;
    la_int64_t whole = 0;
    for(archive_entry *entry = nullptr; check(archive_read_next_header(reader.get(), &entry)) != ARCHIVE_EOF;)
    {
        const char *const path = archive_entry_pathname(entry);
        std::string name = path ? path : "";
        if(name.ends_with(".txt"))
            name.resize(name.size() - 4);
        const la_int64_t size = archive_entry_size(entry);
        // Links, folders and devices are refused here, before anything is stored under the name.
        if(archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry) || !IsPlainFileName(name))
            throw std::runtime_error(Format("not a table or a level: {0}", name));
        // Testing the single size first keeps the sum from overflowing. With 10,000 files in the
        // map, a further entry throws.
        if(size < 0 || size > largestFile || (whole += size) > largestWhole || files.size() >= mostFiles)
            throw std::runtime_error(Format("too large with {0}", name));
        std::string &text = files[name];
        text.resize(size);
        // Fewer bytes than the header announced means that the entry was cut short.
        if(check(archive_read_data(reader.get(), text.data(), text.size())) != size)
            throw std::runtime_error(Format("incomplete: {0}", name));
    }
    return files;
}

std::string WriteUpdateArchive(const std::map<std::string, std::string> &files)
{
    // The output buffer cannot grow while the library writes, so it starts with spare room: an
    // empty text still counts 2048 bytes, and 64 KiB are added once.
    std::size_t room = 1 << 16, used = 0;
    for(const auto &[name, text] : files)
        room += text.size() + text.size() / 100 + 2048;
    std::string bytes(room, '\0');
    const std::unique_ptr<archive, decltype(&archive_write_free)> writer(archive_write_new(), archive_write_free);
    const std::unique_ptr<archive_entry, decltype(&archive_entry_free)> entry(archive_entry_new(), archive_entry_free);
    archive_write_set_format_ustar(writer.get());
    archive_write_add_filter_gzip(writer.get());
    // The library keeps the address of the count and updates it while writing, so the variable is
    // declared before the writer and outlives it.
    archive_write_open_memory(writer.get(), bytes.data(), bytes.size(), &used);
    for(const auto &[name, text] : files)
    {
        archive_entry_clear(entry.get());
        archive_entry_set_pathname(entry.get(), (name + ".txt").c_str());
        archive_entry_set_filetype(entry.get(), AE_IFREG);
        archive_entry_set_perm(entry.get(), 0644);
        // The header is written before the data and needs the exact length.
        archive_entry_set_size(entry.get(), la_int64_t(text.size()));
        archive_write_header(writer.get(), entry.get());
        archive_write_data(writer.get(), text.data(), text.size());
    }
    if(archive_write_close(writer.get()) != ARCHIVE_OK)
        throw std::runtime_error(Format("the archive cannot be written: {0}", archive_error_string(writer.get())));
    // Cuts off the unused room, which is possible only after closing has written the last bytes.
    bytes.resize(used);
    return bytes;
}
