#include "data/levels/MapData.h"
#include "data/tables/EncryptUtils.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Text.h"
#include "game/board/LevelCheckUtils.h"
#include "tools/levels/EditedLevels.h"
#include "tools/levels/MapDataTools.h"
#include "tools/levels/MapDrawing.h"
#include "tools/levels/RecipeFiles.h"
#include <iostream>

// Builds the map of every recipe and packs them into levels.bundle. A file saved by the level editor replaces the map of the same number.
int main(int, char **arguments)
{
    const std::string source = std::string(arguments[1]) + "/levels", target = std::string(arguments[2]) + "/levels.bundle";
    std::vector<std::string> findings;
    std::map<std::string, Bytes> packed;

    std::vector<LevelRecipe> recipes;
    try
    {
        recipes = ReadRecipes(source, findings);
    }
    catch(const std::exception &error)
    {
        findings.push_back(error.what());
    }
    for(const LevelRecipe &recipe : recipes)
        try
        {
            const MapData map = DrawMap(recipe);
            for(const auto &[rule, text] : LevelCheckUtils::Check(map))
                findings.push_back(Format("content/levels: map {0}: {1}: {2}", recipe.id, rule->name, text));
            const std::string file = EncryptUtils::AESEncrypt(MapData_Json::ToMapData_Json(map));
            packed["LevelData/" + std::to_string(recipe.id)] = Bytes(file.begin(), file.end());
        }
        catch(const std::exception &error)
        {
            findings.push_back(std::string("content/levels: ") + error.what());
        }

    // Only a warning: the editor must still start after an unfinished level was saved.
    for(const std::string &note : PackEditedLevels(source + "/" + MapDataTools::editedFolder, packed))
        std::cerr << note << '\n';
    for(const std::string &finding : findings)
        std::cerr << finding << '\n';
    const Bytes bundle = Bundle::Pack(packed);
    return findings.empty() && WriteFile(target, bundle.data(), bundle.size()) ? 0 : 1;
}
