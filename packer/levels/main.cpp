#include "data/levels/MapData.h"
#include "data/tables/Csv.h"
#include "data/tables/EncryptUtils.h"
#include "engine/assets/Bundle.h"
#include "tools/levels/LevelRecipe.h"
#include "tools/levels/MapDrawing.h"
#include <iostream>

// Draws the map of every recipe and puts them into levels.bundle.
int main(int, char **arguments)
{
    const std::string file = std::string(arguments[1]) + "/levels/LevelRecipes.csv", target = std::string(arguments[2]) + "/levels.bundle";
    std::vector<std::string> findings;
    std::map<std::string, Bytes> packed;

    Bytes text;
    if(!ReadFile(file, text))
        findings.push_back(file + ": cannot be read");
    for(const auto &recipe :
        Csv::Read<LevelRecipe>("LevelRecipes.csv", {reinterpret_cast<const char *>(text.data()), text.size()}, findings))
        try
        {
            const std::string map = EncryptUtils::AESEncrypt(MapData_Json::ToText(DrawMap(recipe)));
            packed["LevelData/" + std::to_string(recipe.id)] = Bytes(map.begin(), map.end());
        }
        catch(const std::exception &error)
        {
            findings.push_back(error.what());
        }

    for(const std::string &finding : findings)
        std::cerr << finding << '\n';
    const Bytes bundle = Bundle::Pack(packed);
    return findings.empty() && WriteFile(target, bundle.data(), bundle.size()) ? 0 : 1;
}
