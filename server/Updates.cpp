/*
 * Serves published updates to games straight from a folder on disk. Every call reads the files
 * anew, so newly published files are offered without a restart. Tables and Bundles describe files
 * by name, size and hash, and File returns the bytes of one of them; Version decides whether
 * either list offers anything.
 */
#include "server/Updates.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "net/protocol/ServerKey.h"
#include "net/protocol/UpdateArchive.h"
#include <filesystem>
#include <nlohmann/json.hpp>

using nlohmann::json;
namespace fs = std::filesystem;

// A file that cannot be read gives the same empty string as an empty file.
static std::string Read(const fs::path &path)
{
    Bytes bytes;
    return ReadFile(path, bytes) ? std::string(bytes.begin(), bytes.end()) : "";
}

static json Describe(const std::string &name, const std::string &bytes)
{
    return {{"name", name}, {"size", bytes.size()}, {"sha256", Sha256(bytes)}};
}

// The test for an empty folder keeps "version" from being looked up in the working directory.
long long Updates::Version() const { return folder.empty() ? 0 : ToInteger(Read(fs::path(folder) / "version")); }

std::string Updates::Tables(long long installed) const
{
    const long long version = Version();
    if(version == 0)
        return json{{"version", 0}}.dump();
    if(version == installed)
        return "{}";
    const std::string archive = Read(fs::path(folder) / "tables.tar.gz");
    try
    {
        // Called only for its exceptions: an archive that cannot be read is logged and not
        // offered.
        ReadUpdateArchive(archive);
    }
    catch(const std::exception &problem)
    {
        Log::Error("{0}/tables.tar.gz: {1}", folder, archive.empty() ? "missing or empty" : problem.what());
        return "{}";
    }
    json reply = Describe("tables.tar.gz", archive);
    reply["version"] = version;
    return reply.dump();
}

std::string Updates::Bundles() const
{
    json list = json::array();
    // With an error code, a missing "bundles" folder gives an empty list instead of an exception.
    std::error_code error;
    if(Version() != 0) // without it the tables go back, and the screens belong to them
        for(const auto &file : fs::directory_iterator(fs::path(folder) / "bundles", error))
            list.push_back(Describe(file.path().filename(), Read(file)));
    return json{{"bundles", list}}.dump();
}

// The requested name is only compared with the files in the folder and never used as a path.
std::optional<std::string> Updates::File(const std::string &name) const
{
    std::error_code error;
    if(!folder.empty() && name == "tables.tar.gz")
        return Read(fs::path(folder) / name);
    if(!folder.empty())
        for(const auto &file : fs::directory_iterator(fs::path(folder) / "bundles", error))
            if(file.path().filename() == name)
                return Read(file);
    return std::nullopt;
}
