/*
 * Turns an update archive into a map from names to texts and back, and decides whether a newer
 * bundle fits the game's code. Reading takes one entry at a time and tests its kind, name and size
 * before making room for its bytes; the first misfit throws, so a caller gets the complete map or
 * nothing. The bundle check compares file formats, then model names, then a text listing the
 * numbered parts of the UI package. The functions keep no state between calls.
 */
#include "net/UpdateArchive.h"
#include "engine/assets/Bundle.h"
#include "engine/assets/Records.h"
#include "engine/base/Text.h"
#include "engine/gui/Data.h"
#include "engine/scene/Data.h"
#include <algorithm>
#include <archive.h>
#include <archive_entry.h>
#include <memory>
#include <set>
#include <stdexcept>

// 8 MiB for a file and 64 MiB for the sum. Both count unpacked bytes, because a small gzip stream
// can expand to a very large one.
static constexpr la_int64_t largestFile = 8 << 20, largestWhole = 64 << 20;
static constexpr std::size_t mostFiles = 10'000;

bool IsPlainFileName(const std::string &name)
{
    // No dot, slash, backslash or colon passes, so "..", "a/b" and "C:x" are refused. The ranges
    // are written out because isalnum depends on the locale.
    return !name.empty() && name.size() <= 100 && std::all_of(name.begin(), name.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' || c == '(' || c == ')';
    });
}

std::map<std::string, std::string> ReadUpdateArchive(const std::string &bytes)
{
    const std::unique_ptr<archive, decltype(&archive_read_free)> reader(archive_read_new(), archive_read_free);
    archive_read_support_format_tar(reader.get());
    archive_read_support_filter_gzip(reader.get());
    // libarchive reports errors and warnings as negative numbers, so a mere warning is treated as
    // damage too. ARCHIVE_EOF and byte counts are positive and pass through to the caller.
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
        // The path can be null; it then becomes an empty name, which IsPlainFileName refuses.
        const char *const path = archive_entry_pathname(entry);
        std::string name = path ? path : "";
        // "12.txt" and "12" both become the key "12". If a key comes twice, the later entry
        // replaces the text.
        if(name.ends_with(".txt"))
            name.resize(name.size() - 4);
        const la_int64_t size = archive_entry_size(entry);
        // A hard link can be reported as a regular file, so it needs a test of its own. Folders
        // are refused as well.
        if(archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry) || !IsPlainFileName(name))
            throw std::runtime_error(Format("not a table or a level: {0}", name));
        // The size is tested alone before it is added, so the sum cannot overflow, and both tests
        // come before the resize, so a false header cannot claim much memory. Eight files of 8 MiB
        // reach exactly 64 MiB and pass; one byte more throws.
        if(size < 0 || size > largestFile || (whole += size) > largestWhole || files.size() >= mostFiles)
            throw std::runtime_error(Format("too large with {0}", name));
        std::string &text = files[name];
        text.resize(size);
        if(check(archive_read_data(reader.get(), text.data(), text.size())) != size)
            throw std::runtime_error(Format("incomplete: {0}", name));
    }
    return files;
}

std::string WriteUpdateArchive(const std::map<std::string, std::string> &files)
{
    // The library writes into a buffer of fixed size, so the room is estimated beforehand: 1% for
    // data that does not compress, 2048 bytes for a tar header and padding, and 64 KiB for the
    // archive's end. A text of 10,000 bytes adds 12,148.
    std::size_t room = 1 << 16, used = 0;
    for(const auto &[name, text] : files)
        room += text.size() + text.size() / 100 + 2048;
    std::string bytes(room, '\0');
    const std::unique_ptr<archive, decltype(&archive_write_free)> writer(archive_write_new(), archive_write_free);
    const std::unique_ptr<archive_entry, decltype(&archive_entry_free)> entry(archive_entry_new(), archive_entry_free);
    archive_write_set_format_ustar(writer.get());
    archive_write_add_filter_gzip(writer.get());
    archive_write_open_memory(writer.get(), bytes.data(), bytes.size(), &used);
    for(const auto &[name, text] : files)
    {
        // One entry object serves for all files; clearing it keeps fields of the previous file out
        // of the next header.
        archive_entry_clear(entry.get());
        archive_entry_set_pathname(entry.get(), (name + ".txt").c_str());
        archive_entry_set_filetype(entry.get(), AE_IFREG);
        archive_entry_set_perm(entry.get(), 0644);
        // The tar header precedes the data and contains its length, so the size must be set before
        // the header is written.
        archive_entry_set_size(entry.get(), la_int64_t(text.size()));
        archive_write_header(writer.get(), entry.get());
        archive_write_data(writer.get(), text.data(), text.size());
    }
    // Closing writes the end of the tar and flushes gzip, so the number of used bytes is final
    // only after it.
    if(archive_write_close(writer.get()) != ARCHIVE_OK)
        throw std::runtime_error(Format("the archive cannot be written: {0}", archive_error_string(writer.get())));
    bytes.resize(used);
    return bytes;
}

// The names and kinds of everything in a UI package that has a number. "" if the bundle holds no package.
static std::string PartsOf(const Bundle &bundle)
{
    gui::PackageData package;
    const auto bytes = bundle.Find("package");
    if(!bytes || !gui::Read(*bytes, package))
        return "";
    std::string parts = package.name;
    // The text follows the order of the lists, so swapping two elements makes a difference, just
    // as it changes their numbers. The source counts only for kinds up to ProgressBar; for later
    // kinds it may change unnoticed.
    for(const gui::ComponentData &component : package.components)
    {
        parts += Format("\n{0}:{1}", component.name, int(component.kind));
        for(const gui::ElementData &element : component.elements)
            parts += Format(" {0}:{1}:{2}", element.name, int(element.kind), element.kind <= gui::Kind::ProgressBar ? element.source : "");
        for(const gui::ControllerData &controller : component.controllers)
            parts += " " + controller.name;
        for(const gui::TransitionData &transition : component.transitions)
            parts += " " + transition.name;
    }
    return parts;
}

// Whether both bundles store this file in the same format, whose version comes first. True if the packaged one has no such file.
static bool HasSameFormat(const Bundle &packaged, const Bundle &newer, const char *file)
{
    constexpr std::size_t version = sizeof(std::uint32_t);
    // A file that the newer bundle lacks, or that is shorter than the four version bytes in either
    // bundle, counts as a different format.
    const auto own = packaged.Find(file), other = newer.Find(file);
    return !own || (other && own->size() >= version && other->size() >= version &&
                    std::equal(own->begin(), own->begin() + version, other->begin()));
}

// The set is sorted, as std::ranges::includes requires. A missing or unreadable file gives an
// empty set.
static std::set<std::string> ModelsOf(const Bundle &bundle)
{
    std::set<std::string> names;
    scene::ModelsData models;
    if(const auto bytes = bundle.Find("models"); bytes && records::Read(*bytes, scene::modelsVersion, models))
        for(const scene::ModelData &model : models.models)
            names.insert(model.node.name);
    return names;
}

bool HasSameParts(const Bundle &packaged, const Bundle &newer)
{
    // Models need only be included: with a and b packaged, a newer a, b, c passes, but a, c does
    // not. The UI parts must match exactly.
    return HasSameFormat(packaged, newer, "models") && HasSameFormat(packaged, newer, "effects") &&
           std::ranges::includes(ModelsOf(newer), ModelsOf(packaged)) && PartsOf(packaged) == PartsOf(newer);
}
