/*
 * Packs named files into one zip container and gives them back singly. Pack compresses each file
 * with zstd, lets zip store the results as they are, and inverts the first 256 bytes of the whole.
 * Load and Read both lead to Open, which undoes the inversion, checks the container and notes
 * where each entry lies; Find later fetches and unpacks just that part. A container in memory
 * stays restored after Open, but one on the disk keeps its inverted front, so Find restores what
 * it reads from there.
 */
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include <archive.h>
#include <archive_entry.h>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <locale.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

static constexpr std::size_t scrambled = 256; // bytes at the front
static constexpr std::size_t largest = std::size_t(1) << 30;

// Inverting twice gives the original, so the same call hides and restores. A piece from the middle
// needs its true position: with start 250 and 10 bytes, the first 6 (250 to 255) are inverted and
// the other 4 stay.
static void Scramble(std::span<unsigned char> bytes, std::size_t start = 0) // of the first one, in the container
{
    for(; start < scrambled && !bytes.empty(); ++start, bytes = bytes.subspan(1))
        bytes.front() = ~bytes.front();
}

namespace
{
// The archive library converts file names by the locale of the calling thread. The game itself sets no locale.
class Utf8Names
{
public:
    // uselocale affects the calling thread alone and returns its previous locale, which the
    // destructor puts back.
    Utf8Names() : before(uselocale(Locale())) {}
    ~Utf8Names() { uselocale(before); }

private:
    static locale_t Locale()
    {
        static const locale_t locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr); // kept, because loading it is slow
        return locale;
    }
    const locale_t before;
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
    // The new content goes to a neighbour in the same folder, so that the rename at the end can
    // replace the old file in one step.
    const std::string fresh = path + ".new";
    std::error_code error;
    {
        std::ofstream file(fresh, std::ios::binary);
        file.write(static_cast<const char *>(data), size);
        // Closing writes what is still buffered, so a full disk may show only here, before the
        // check.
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

static Bytes Compress(const Bytes &bytes)
{
    Bytes compressed(ZSTD_compressBound(bytes.size()));
    compressed.resize(ZSTD_compress(compressed.data(), compressed.size(), bytes.data(), bytes.size(), 9));
    return compressed;
}

static bool Decompress(std::span<const unsigned char> bytes, Bytes &whole)
{
    const unsigned long long size = ZSTD_getFrameContentSize(bytes.data(), bytes.size());
    if(size > largest) // error codes are larger too
        return false;
    whole.resize(size);
    return ZSTD_decompress(whole.data(), size, bytes.data(), bytes.size()) == size;
}

// Entries are stored as they are, so the library hands out pieces of the container itself, which follow one another. At the end it
// verifies the entry's CRC.
static bool FindEntry(archive *reader, std::span<const unsigned char> &entry)
{
    const unsigned char *start = nullptr;
    std::size_t size = 0;
    for(int state = ARCHIVE_OK; state != ARCHIVE_EOF;)
    {
        const void *piece = nullptr;
        std::size_t length = 0;
        la_int64_t offset = 0;
        state = archive_read_data_block(reader, &piece, &length, &offset);
        if(state != ARCHIVE_OK && state != ARCHIVE_EOF)
            return false;
        if(!length)
            continue;
        if(!start)
            start = static_cast<const unsigned char *>(piece);
        // Only a start and a size are kept for an entry, so its pieces must join without a gap:
        // after 100 bytes the next one has to begin at start + 100.
        if(piece != start + size)
            return false;
        size += length;
    }
    entry = {start, size};
    // Turns away an entry without a zstd header, even an empty one, and one that would unpack to
    // more than 1 GiB. A packed empty file passes, because its frame still has a header.
    return ZSTD_getFrameContentSize(start, size) <= largest;
}

// An entry's CRC covers its content but not its name. The directory at the end of the file repeats the names in the same order.
static bool AreNamesIntact(std::span<const unsigned char> container, const std::vector<std::string> &names)
{
    static constexpr std::size_t endRecord = 22, header = 46; // sizes in the zip format
    // Reads little-endian numbers, last byte first: the bytes 34 12 (hexadecimal) give 0x1234.
    // Bytes past the end count as 0, so a wrong position never reads outside the container.
    const auto number = [&](std::size_t at, int length) {
        std::size_t value = 0;
        while(length--)
            value = value << 8 | (at + length < container.size() ? container[at + length] : 0);
        return value;
    };
    const std::string_view text(reinterpret_cast<const char *>(container.data()), container.size());
    if(text.size() < endRecord)
        return false;
    // Offset 16 of the end record tells where the directory starts. The record must be the last 22
    // bytes, with no zip comment after it.
    std::size_t entry = number(text.size() - endRecord + 16, 4);
    for(const std::string &name : names)
    {
        if(entry > text.size() || number(entry + 28, 2) != name.size() ||
           !text.substr(entry).substr(0, header + name.size()).ends_with(name))
            return false;
        // Steps over the name, the extra field and the comment: a name of 5 bytes and an extra
        // field of 9 make 46 + 5 + 9 + 0 = 60.
        entry += header + name.size() + number(entry + 30, 2) + number(entry + 32, 2);
    }
    return true;
}

static bool ReadAt(int file, std::size_t start, std::span<unsigned char> bytes)
{
    while(!bytes.empty())
    {
        // pread takes the position as an argument and leaves the shared file offset alone, so
        // threads can use one descriptor together. It may return less than asked, hence the loop;
        // 0 means the file ends too early.
        const ssize_t count = pread(file, bytes.data(), bytes.size(), off_t(start));
        if(count <= 0)
            return false;
        start += std::size_t(count);
        bytes = bytes.subspan(std::size_t(count));
    }
    return true;
}

Bundle::~Bundle()
{
    if(file >= 0)
        close(file);
}

std::shared_ptr<const Bundle> Bundle::Load(const std::string &path)
{
    const std::shared_ptr<Bundle> bundle(new Bundle(path));
    bundle->file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about
    {
    };
    void *start = MAP_FAILED; // only until it is checked: reading it as a whole would take three times as long
    // mmap refuses a length of 0. The mapping is private and writable because Open inverts the
    // front in place: the change stays in this process, and the file keeps its bytes.
    if(bundle->file >= 0 && fstat(bundle->file, &about) == 0 && S_ISREG(about.st_mode) && about.st_size > 0)
        start = mmap(nullptr, std::size_t(about.st_size), PROT_READ | PROT_WRITE, MAP_PRIVATE, bundle->file, 0);
    if(start != MAP_FAILED)
    {
        const bool good = bundle->Open({static_cast<unsigned char *>(start), std::size_t(about.st_size)});
        // The index holds offsets, not pointers, so it outlives the mapping.
        munmap(start, std::size_t(about.st_size));
        return good ? bundle : nullptr;
    }
    Log::Error("{0}: cannot be read", path);
    return nullptr;
}

std::shared_ptr<const Bundle> Bundle::Read(Bytes container, const std::string &name)
{
    const std::shared_ptr<Bundle> bundle(new Bundle(name));
    bundle->memory = std::move(container);
    return bundle->Open(bundle->memory) ? bundle : nullptr;
}

bool Bundle::Open(std::span<unsigned char> bytes)
{
    const Utf8Names locale;
    Scramble(bytes);
    const std::unique_ptr<archive, decltype(&archive_read_free)> reader(archive_read_new(), archive_read_free);
    archive_read_support_format_zip(reader.get());
    std::vector<std::string> names;
    int state = archive_read_open_memory(reader.get(), bytes.data(), bytes.size());
    // Ends with ARCHIVE_EOF only if each entry was accepted; a refused one sets ARCHIVE_FATAL,
    // which stops the loop before the next header.
    for(archive_entry *entry = nullptr; state == ARCHIVE_OK && (state = archive_read_next_header(reader.get(), &entry)) == ARCHIVE_OK;)
    {
        const char *const path = archive_entry_pathname_utf8(entry);
        std::span<const unsigned char> content;
        // The list of names keeps the container's order, which AreNamesIntact needs and the sorted
        // map loses.
        if(path && FindEntry(reader.get(), content))
            files[names.emplace_back(path)] = {std::size_t(content.data() - bytes.data()), content.size()};
        else
            state = ARCHIVE_FATAL;
    }
    if(state == ARCHIVE_EOF && AreNamesIntact(bytes, names))
        return true;
    const char *reason = archive_error_string(reader.get());
    Log::Error("{0}: not a bundle, or damaged: {1}", name, reason ? reason : "a file in it is incomplete");
    return false;
}

std::shared_ptr<const Bytes> Bundle::Find(std::string_view path) const
{
    const auto at = files.find(path);
    if(at == files.end())
        return nullptr;
    const auto &[start, size] = at->second;
    Bytes read(file < 0 ? 0 : size);
    std::span<const unsigned char> compressed;
    if(file < 0)
        compressed = std::span(memory).subspan(start, size);
    else if(ReadAt(file, start, read))
    {
        Scramble(read, start);
        compressed = read;
    }
    const auto whole = std::make_shared<Bytes>();
    // After a failed read the span is still empty, which Decompress rejects, so both failures end
    // in the same message.
    if(Decompress(compressed, *whole))
        return whole;
    Log::Error("{0}: {1} is damaged", name, path);
    return nullptr;
}

std::map<std::string, Bytes> Bundle::Files() const
{
    std::map<std::string, Bytes> all;
    for(const auto &[name, compressed] : files)
        if(const auto file = Find(name))
            all[name] = *file;
    return all;
}

Bytes Bundle::Pack(const std::map<std::string, Bytes> &files)
{
    const Utf8Names names;
    std::size_t room = 1 << 16;
    // The writer cannot enlarge the buffer, so this covers the worst compressed size, the name
    // twice (before the content and in the directory) and 512 bytes for headers.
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
        const Bytes bytes = Compress(whole);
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
    // Comes last, because the inversion goes by positions in the finished container.
    Scramble(container);
    return container;
}
