#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<unsigned char>;

// A container of files: a zip file whose first bytes are inverted. Its files are compressed separately, in a form that unpacks faster than
// that of zip. It stays on the disk; each file is read and unpacked when it is asked for. Can be used by several threads at once.
class Bundle
{
public:
    // Logs and returns null if the file is missing or damaged.
    static std::shared_ptr<const Bundle> Load(const std::string &path);
    static std::shared_ptr<const Bundle> Read(Bytes container, const std::string &name);
    static Bytes Pack(const std::map<std::string, Bytes> &files);
    static constexpr int Version = 2; // of the format that Pack writes; raise it with every change, so that older files are packed again

    bool Has(std::string_view file) const { return files.contains(file); }
    std::shared_ptr<const Bytes> Find(std::string_view file) const; // unpacks it with every call; null if there is none
    std::map<std::string, Bytes> Files() const;                     // unpacks all

    ~Bundle();
    Bundle(const Bundle &) = delete;

private:
    explicit Bundle(std::string name) : name(std::move(name)) {}
    bool Open(std::span<unsigned char> container);

    struct Part // of the container; compressed
    {
        std::size_t start = 0, size = 0;
    };
    std::map<std::string, Part, std::less<>> files;
    std::string name; // for messages
    Bytes memory;     // the container, unless it is a file
    int file = -1;    // Stays open, but not mapped: the system ends a program that reads a mapped file after it was shortened.
};

// Reads and writes whole files. Writing replaces the file completely or not at all.
bool ReadFile(const std::string &path, Bytes &bytes);
bool WriteFile(const std::string &path, const void *data, std::size_t size);
