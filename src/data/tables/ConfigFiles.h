#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

class Bundle;

// Finds and decrypts table and level files. An updated copy takes precedence over the shipped one. It does not interpret their contents.
class ConfigFiles
{
public:
    explicit ConfigFiles(std::string folder); // of the packed bundles

    // Returns the updated copy of a file, if any. Set by the hot update.
    std::function<std::optional<std::string>(const std::string &name)> updated;

    // Passes the text of "Jsons/<name>" or "LevelData/<name>" to `take`. If `take` throws, the error is logged and the next copy is tried.
    // Throws if no copy is accepted.
    void Read(const std::string &folder, const std::string &name, const std::function<void(const std::string &text)> &take);
    bool Has(const std::string &folder, const std::string &name);

private:
    std::optional<std::string> Packaged(const std::string &folder, const std::string &name);

    std::string path;
    std::map<std::string, std::shared_ptr<const Bundle>> bundles;
};
