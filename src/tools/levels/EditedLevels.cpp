/*
 * Lets edited maps replace packed ones. Each numbered file in the folder is loaded and checked
 * against the level rules, and its unchanged bytes go into the bundle only if no rule calls it
 * unplayable. Findings gather in one list of notes, whether or not the map is used.
 */
#include "tools/levels/EditedLevels.h"
#include "data/levels/MapData.h"
#include "engine/base/Parse.h"
#include "engine/base/Text.h"
#include "game/board/LevelCheckUtils.h"
#include "tools/levels/MapDataTools.h"
#include <filesystem>

namespace fs = std::filesystem;

// A map that cannot be loaded, be it by an exception or an empty optional, ends in the handler and
// counts as unplayable.
static bool IsPlayable(const std::string &folder, int number, std::vector<std::string> &notes)
try
{
    bool playable = true;
    for(const auto &[rule, text] : LevelCheckUtils::Check(MapDataTools::LoadMapData(folder, number).value()))
    {
        notes.push_back(Format("edited map {0}: {1}: {2}", number, rule->name, text));
        // Lighter findings are noted but do not keep the map out.
        playable &= rule->weight != LevelRule::Unplayable;
    }
    return playable;
}
catch(const std::exception &error)
{
    notes.push_back(Format("edited map {0}: {1}", number, error.what()));
    return false;
}

std::vector<std::string> PackEditedLevels(const std::string &folder, std::map<std::string, Bytes> &packed)
{
    std::vector<std::string> notes;
    // With an error code, a folder that does not exist gives an empty loop instead of an
    // exception.
    std::error_code noFolder;
    for(const fs::path &file : fs::directory_iterator(folder, noFolder))
    {
        const std::optional<int> number = Parse<int>(file.stem().string());
        if(!number || file != MapDataTools::PathOf(folder, *number))
            continue;
        if(Bytes bytes; IsPlayable(folder, *number, notes) && ReadFile(file, bytes))
            packed[Format("LevelData/{0}", *number)] = std::move(bytes);
        else
            notes.push_back(Format("edited map {0} cannot be played and is left out", *number));
    }
    return notes;
}
