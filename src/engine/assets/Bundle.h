#pragma once
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

using Bytes = std::vector<unsigned char>;

// A container of files that is loaded whole: a zip file whose first bytes are inverted, so that it is not taken for one. Its files are
// squeezed by themselves, in a way that is quicker to undo than that of zip. Knows nothing of what the files mean.
class Bundle
{
public:
    // Nothing, and a line in the log that names the file, when it is missing or damaged.
    static std::shared_ptr<const Bundle> Load(const std::string &path);
    static std::shared_ptr<const Bundle> Read(Bytes container, const std::string &name);
    static Bytes Pack(const std::map<std::string, Bytes> &files);
    static constexpr int Version = 2; // of what Pack writes: raise it with every change, so that nobody keeps older ones

    const Bytes *Find(std::string_view file) const;
    const std::map<std::string, Bytes, std::less<>> &Files() const { return files; }

private:
    static std::shared_ptr<const Bundle> Open(std::span<unsigned char> container, const std::string &name); // changes it
    std::map<std::string, Bytes, std::less<>> files;
};

// Whole files of the file system. Writing replaces the file at once or not at all.
bool ReadFile(const std::string &path, Bytes &bytes);
bool WriteFile(const std::string &path, const void *data, std::size_t size);
