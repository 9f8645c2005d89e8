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

private:
    class Container;
    explicit Bundle(std::unique_ptr<const Container> container);
    static std::shared_ptr<const Bundle> Open(std::unique_ptr<Container> container, const std::string &name);

    const std::unique_ptr<const Container> container;
    std::map<std::string, std::span<const unsigned char>, std::less<>> files; // compressed
};

// Reads and writes whole files. Writing replaces the file completely or not at all.
bool ReadFile(const std::string &path, Bytes &bytes);
bool WriteFile(const std::string &path, const void *data, std::size_t size);
