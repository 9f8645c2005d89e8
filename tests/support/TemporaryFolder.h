#pragma once
#include <cstdlib>
#include <filesystem>
#include <string>

// A temporary folder that is deleted at the end of the test.
class TemporaryFolder
{
public:
    TemporaryFolder()
    {
        std::string name = (std::filesystem::temp_directory_path() / "corner-shop-XXXXXX").string();
        path = mkdtemp(name.data());
    }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
    TemporaryFolder(const TemporaryFolder &) = delete;
    std::string operator/(const std::string &file) const { return path / file; }

    std::filesystem::path path;
};
