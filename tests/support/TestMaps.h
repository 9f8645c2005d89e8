#pragma once
#include "data/levels/MapData.h"
#include "data/tables/ConfigFiles.h"
#include "data/tables/EncryptUtils.h"
#include "tools/levels/LevelRecipe.h"
#include "tools/levels/MapDrawing.h"
#include "tools/levels/RecipeFiles.h"
#include <map>
#include <stdexcept>

// Puts the maps of tests/support/levels in the place of the game's maps with the same numbers. For tests that need a certain cupboard:
// level designers may redraw any map of the game.
inline void UseTestMaps(ConfigFiles &files)
{
    static const auto maps = [] {
        std::map<std::string, std::string> drawn;
        std::vector<std::string> findings;
        for(const LevelRecipe &recipe : ReadRecipes(SOURCE_DIR "/tests/support/levels", findings))
            drawn[std::to_string(recipe.id)] = EncryptUtils::AESEncrypt(MapData_Json::ToMapData_Json(DrawMap(recipe)));
        if(!findings.empty())
            throw std::runtime_error(findings[0]);
        return drawn;
    }();
    files.updated = [before = files.updated](const std::string &name) {
        const auto map = maps.find(name);
        return map != maps.end() ? std::optional(map->second) : before ? before(name) : std::nullopt;
    };
}
