/*
 * Finds and decrypts single map files by number, and rewrites a folder of decrypted ones in place.
 * Loading decrypts before it parses, whereas the conversion parses the text as it stands. Nothing
 * is kept between calls except the files themselves.
 */
#include "tools/levels/MapDataTools.h"
#include "data/levels/MapData.h"
#include "data/tables/EncryptUtils.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include <filesystem>
#include <map>
#include <stdexcept>

namespace fs = std::filesystem;

static std::string Read(const fs::path &file)
{
    Bytes bytes;
    if(!ReadFile(file, bytes))
        throw std::runtime_error(file.string() + ": cannot be read");
    return std::string(bytes.begin(), bytes.end());
}

std::string MapDataTools::PathOf(const std::string &folder, int levelNum) { return fs::path(folder) / (std::to_string(levelNum) + ".txt"); }

std::optional<MapData> MapDataTools::LoadMapData(const std::string &folder, int levelNum)
{
    const fs::path file = PathOf(folder, levelNum);
    if(!fs::exists(file))
        return std::nullopt;
    return MapData_Json::CreateFromJson(EncryptUtils::AESDecrypt(Read(file)));
}

void MapDataTools::Convert(const std::string &folder, bool SwitchSimple)
{
    // Holds all texts in memory, so that the check for encrypted files is over before the first
    // write.
    std::map<fs::path, std::string> files;
    for(const auto &entry : fs::recursive_directory_iterator(folder))
        if(entry.is_regular_file() && entry.path().extension() != ".meta")
            files[entry.path()] = Read(entry.path());
    for(const auto &[file, text] : files)
        if(text.find_first_of("{}") == std::string::npos)
            throw std::runtime_error(file.string() + ": 先解密文件再进行转化");
    for(const auto &[file, text] : files)
    {
        std::string converted;
        try
        {
            const MapData map = MapData_Json::CreateFromJson(text);
            converted = SwitchSimple ? MapData_Json::ToMapData_Json(map) : MapData_Json::ToFullText(map);
        }
        catch(const std::exception &error)
        {
            Log::Error("转换失败：{0}: {1}", file.string(), error.what());
            continue;
        }
        // Stands outside the try, so a failed write ends the run; files earlier in path order may
        // already be converted.
        if(!WriteFile(file, converted.data(), converted.size()))
            throw std::runtime_error(file.string() + ": cannot be written");
    }
}
