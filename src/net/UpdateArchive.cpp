#include "net/UpdateArchive.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "engine/gui/Data.h"
#include <algorithm>
#include <archive.h>
#include <archive_entry.h>
#include <memory>
#include <stdexcept>

static constexpr la_int64_t largestFile = 8 << 20, largestWhole = 64 << 20;
static constexpr std::size_t mostFiles = 10'000;

bool IsPlainFileName(const std::string &name)
{
    return !name.empty() && name.size() <= 100 && std::all_of(name.begin(), name.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' || c == '-' || c == '(' || c == ')';
    });
}

std::map<std::string, std::string> ReadUpdateArchive(const std::string &bytes)
{
    const std::unique_ptr<archive, decltype(&archive_read_free)> reader(archive_read_new(), archive_read_free);
    archive_read_support_format_tar(reader.get());
    archive_read_support_filter_gzip(reader.get());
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
        if(archive_entry_filetype(entry) != AE_IFREG || archive_entry_hardlink(entry) || !IsPlainFileName(name))
            throw std::runtime_error(Format("not a table or a level: {0}", name));
        if(size < 0 || size > largestFile || (whole += size) > largestWhole || files.size() >= mostFiles)
            throw std::runtime_error(Format("too large with {0}", name));
        std::string &text = files[name];
        text.resize(size);
        if(check(archive_read_data(reader.get(), text.data(), text.size())) != size)
            throw std::runtime_error(Format("incomplete: {0}", name));
    }
    return files;
}

// The names and kinds of everything in a UI package that has a number. "" if the bundle holds no package.
static std::string PartsOf(const Bundle &bundle)
{
    gui::PackageData package;
    const Bytes *bytes = bundle.Find("package");
    if(!bytes || !gui::Read(*bytes, package))
        return "";
    std::string parts = package.name;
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

bool HasSameParts(const Bundle &packaged, const Bundle &newer) { return PartsOf(packaged) == PartsOf(newer); }
