#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

class Bundle;

// Finds the text files of tables and levels and deciphers them: an updated copy first, then the one that came with the game.
// Knows nothing of what they hold.
class ConfigFiles
{
public:
    explicit ConfigFiles(std::string folder); // of the packed bundles

    // Gives the updated copy of a file, or nothing. The hot update sets it.
    std::function<std::optional<std::string>(const std::string &name)> updated;

    // Hands the text of "Jsons/<name>" or "LevelData/<name>" to `take`, which throws when the text is no good: then the log names the
    // file and the reason, and the next copy is tried. Throws when none is left.
    void Read(const std::string &folder, const std::string &name, const std::function<void(const std::string &text)> &take);
    bool Has(const std::string &folder, const std::string &name);

private:
    std::optional<std::string> Packaged(const std::string &folder, const std::string &name);

    std::string path;
    std::map<std::string, std::shared_ptr<const Bundle>> bundles;
};
