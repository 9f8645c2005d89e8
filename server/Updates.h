#pragma once
#include <optional>
#include <string>

// Updates published since the game was packaged: a folder with the file "version", the archive "tables.tar.gz" and the folder "bundles".
// Both lists contain the size and the hash of each file, so that the game can check its downloads.
class Updates
{
public:
    explicit Updates(std::string folder) : folder(std::move(folder)) {}
    long long Version() const;                     // 0: nothing is published
    std::string Tables(long long installed) const; // JSON: {} if that is the published version, and only "version": 0 if there is none
    std::string Bundles() const;                   // JSON
    std::optional<std::string> File(const std::string &name) const;

private:
    std::string folder;
};
