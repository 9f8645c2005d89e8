#pragma once
#include <string>

// The folder of the player's data. Only its owner may read it, and only one running game may use it. Problems are exceptions with a
// sentence for the player.
class DataFolder
{
public:
    explicit DataFolder(const std::string &path = "");            // "": the system's default location
    DataFolder(const std::string &path, const std::string &part); // a folder in it, which can be used at the same time
    ~DataFolder();
    DataFolder(const DataFolder &) = delete;

    const std::string &Path() const { return path; }
    std::string operator/(const std::string &file) const { return path + "/" + file; }

private:
    std::string path;
    int lock = -1;
};
