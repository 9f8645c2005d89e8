#pragma once
#include <string>

// Where the player's data lies: a folder that only its owner may read, and that belongs to one running game at a time. What is wrong with
// it is an exception with a sentence for the player.
class DataFolder
{
public:
    explicit DataFolder(const std::string &path = ""); // "": where the system keeps such things
    ~DataFolder();
    DataFolder(const DataFolder &) = delete;

    const std::string &Path() const { return path; }
    std::string operator/(const std::string &file) const { return path + "/" + file; }

private:
    std::string path;
    int lock = -1;
};
