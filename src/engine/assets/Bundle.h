#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<unsigned char>;

// A container of files that is loaded as a whole: a zip file whose first bytes are inverted. Its files are compressed separately, in a form
// that unpacks faster than that of zip.
class Bundle
{
public:
    // Logs and returns null if the file is missing or damaged.
    static std::shared_ptr<const Bundle> Load(const std::string &path);
    static std::shared_ptr<const Bundle> Read(Bytes container, const std::string &name);
    static Bytes Pack(const std::map<std::string, Bytes> &files);
    static constexpr int Version = 2; // of the format that Pack writes; raise it with every change, so that older files are packed again

    const Bytes *Find(std::string_view file) const;
    const std::map<std::string, Bytes, std::less<>> &Files() const { return files; }

private:
    static std::shared_ptr<const Bundle> Open(std::span<unsigned char> container, const std::string &name); // changes it
    std::map<std::string, Bytes, std::less<>> files;
};

// Reads and writes whole files. Writing replaces the file completely or not at all.
bool ReadFile(const std::string &path, Bytes &bytes);
bool WriteFile(const std::string &path, const void *data, std::size_t size);
