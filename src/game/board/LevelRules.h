#pragma once
#include <string>
#include <vector>

struct DealingRules;
struct EditLevelInfo;
struct GameInfo;
struct MapData;

// A rule that level files must keep.
struct LevelRule
{
    enum Weight
    {
        Warning,   // probably not what the designer meant
        Error,     // plays otherwise than drawn
        Unplayable // cannot be built, or never won
    };

    const char *name;
    Weight weight;
    const char *text; // with places for the finding's numbers
};

struct LevelFinding
{
    const LevelRule *rule;
    std::string text;
};

// Tells what is wrong with a level before anybody plays it. It changes nothing, and takes a few microseconds.
namespace LevelRules
{
std::vector<LevelFinding> CheckLayout(const EditLevelInfo &level); // what a designer sees in the editor
std::vector<LevelFinding> Check(const MapData &map);               // and all else that the file alone shows

// Throws a text with the name of the first rule that makes the level unplayable, by itself or with the goods of its row.
void RequirePlayable(const MapData &map, const GameInfo &levelInfo, const DealingRules &rules);
}
