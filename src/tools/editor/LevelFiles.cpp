/*
 * Loads and saves the editor's maps and finds out which levels play them. A saved file takes
 * precedence over the packed map of the same number. Saving checks the text, encrypts it and
 * writes it, then does the same for the level-test checkout if there is one. The constructor
 * indexes the main levels by map, and LevelOf uses that index to pick the level to test.
 */
#include "tools/editor/LevelFiles.h"
#include "data/tables/DailyLevelInfo.h"
#include "data/tables/DungeonLevelInfo.h"
#include "data/tables/EncryptUtils.h"
#include "data/tables/InstanceLevel.h"
#include "data/tables/LevelInfo.h"
#include "engine/assets/Bundle.h"
#include "tools/levels/MapDataTools.h"
#include <filesystem>

namespace GameEditor
{
static std::string LevelFolder(const std::string &dataFolder) { return dataFolder + "/" + MapDataTools::editedFolder; }

// The same folder in the level-test checkout, whose name differs from this one's in one word.
static std::string InTestProject(std::string folder)
{
    constexpr std::string_view master = "Pellago_Master";
    // Replaces every occurrence. The loop ends because the new name does not contain the one
    // searched for.
    for(std::size_t at; (at = folder.find(master)) != folder.npos;)
        folder.replace(at, master.size(), "Pellago_LevelTest");
    return folder;
}

static void Write(const std::string &path, const std::string &text)
{
    if(!WriteFile(path, text.data(), text.size()))
        throw std::runtime_error(path + ": cannot be written");
}

LevelFiles::LevelFiles(const std::string &content, std::string dataFolder) : tables(content), dataFolder(std::move(dataFolder))
{
    // Several levels may share one map, hence a list for each. The pointers lead into tables,
    // which must stay unchanged while they are in use.
    for(const auto &[id, row] : *tables.levelInfoDic)
        levelInfoDic[row.mapDataIndex].push_back(&row);
}

std::optional<MapData> LevelFiles::Load(int levelNum)
{
    if(std::optional<MapData> saved = MapDataTools::LoadMapData(LevelFolder(dataFolder), levelNum))
        return saved;
    if(tables.files.Has("LevelData", ToText(levelNum)))
        return MapData_Json::LoadLogicMapDataByIndex(tables.files, levelNum);
    return std::nullopt;
}

bool LevelFiles::Has(int levelNum) const
{
    return std::filesystem::exists(MapDataTools::PathOf(LevelFolder(dataFolder), levelNum)) ||
           tables.files.Has("LevelData", ToText(levelNum));
}

bool LevelFiles::IsPlayed(int levelNum) const
{
    // The four tables have different row types, so a generic lambda reads the one field they
    // share.
    const auto isIn = [levelNum](const auto &table) {
        return std::any_of(table->begin(), table->end(), [levelNum](const auto &entry) { return entry.second.mapDataIndex == levelNum; });
    };
    return isIn(tables.levelInfoDic) || isIn(tables.dungeonLevelInfoDic) || isIn(tables.InstanceLevelDic) || isIn(tables.dailyLevelInfoDic);
}

int LevelFiles::LevelOf(int levelNum) const
{
    const auto rows = levelInfoDic.find(levelNum);
    // Gives 0 both for a map that no main level plays and for one with too few levels for
    // nowLevelIndex.
    return rows != levelInfoDic.end() && nowLevelIndex < rows->second.size() ? rows->second[nowLevelIndex]->id : 0;
}

void LevelFiles::SaveToFile(int levelNum, const MapData &map) const
{
    std::filesystem::create_directories(LevelFolder(dataFolder));
    SaveToFile2(MapDataTools::PathOf(LevelFolder(dataFolder), levelNum), map);
    const std::string testFolder = InTestProject(dataFolder);
    // The names are equal if the folder's path lacks the word to replace. The test checkout's
    // level folder is never created here; without it only the first file is written.
    if(testFolder == dataFolder || !std::filesystem::is_directory(LevelFolder(testFolder)))
        return;
    SaveToFile2(MapDataTools::PathOf(LevelFolder(testFolder), levelNum), map);
    SaveTestLevel(levelNum, testFolder);
}

void LevelFiles::SaveToFile2(const std::string &path, const MapData &map)
{
    const std::string text = MapData_Json::ToMapData_Json(map);
    // Runs before Write, so a layout that fails leaves the existing file as it was.
    MapData_Json::CreateFromJson(text); // throws for a layout that could not be loaded again
    Write(path, EncryptUtils::AESEncrypt(text));
}

void LevelFiles::SaveTestLevel(int levelNum, const std::string &testFolder) const
{
    const int level = LevelOf(levelNum);
    // LevelOf reports no level as 0, which is written as -1; level 12 is written as 12.
    Write(testFolder + "/GameLevelConfig.cs", Format("using System.Collections.Generic;\n"
                                                     "namespace GameMain\n"
                                                     "{\n"
                                                     "\tpublic class GameLevelConfig {\n"
                                                     "\t\tpublic static int DefaltLevelTest = {0};  \n"
                                                     "\t}\n"
                                                     "}",
                                                     level ? level : -1));
}
}
